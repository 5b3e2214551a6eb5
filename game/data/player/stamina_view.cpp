/*
 * Works out the tokens of this moment from the stored count, the stored recovery time and the
 * clock, without writing anything back.
 */
#include "game/data/player/stamina_view.h"

#include "game/data/gv.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/rules/stamina.h"

namespace Orvane {

int StaminaView::Token() const
{
    const auto& status = gv::Instance().CurrentUser.Status;
    return status.Token + Rules::RecoveredTokens(status.Token, status.ParsedTokenRecoverTime(), OrvaneDateTime::Now());
}

int StaminaView::TokenRecoverTime() const
{
    // Asks Token(), not the stored count, which lacks the tokens recovered since.
    if (Token() >= Rules::MaxToken) return 0;
    const auto& status = gv::Instance().CurrentUser.Status;
    return Rules::SecondsToNextToken(status.Token, status.ParsedTokenRecoverTime(), OrvaneDateTime::Now());
}

}
