/*
 * Works out the tokens from the last stored count and recovery time plus the current clock,
 * without changing the stored status.
 */
#include "game/state/stamina_view.h"

#include "game/data/helpers/orvane_date_time.h"
#include "game/rules/stamina.h"
#include "game/state/gv.h"

namespace Orvane {

int StaminaView::Token() const
{
    const auto& status = gv::Instance().CurrentUser.Status;
    return status.Token + Rules::RecoveredTokens(status.Token, status.ParsedTokenRecoverTime(), OrvaneDateTime::Now());
}

int StaminaView::TokenRecoverTime() const
{
    // Tests the recovered count, not the stored one, which may lag behind.
    if (Token() >= Rules::MaxToken) return 0;
    const auto& status = gv::Instance().CurrentUser.Status;
    return Rules::SecondsToNextToken(status.Token, status.ParsedTokenRecoverTime(), OrvaneDateTime::Now());
}

}
