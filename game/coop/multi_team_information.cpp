/*
 * Reads the parties of a session's members into a fixed row of places and works out the bonus for
 * their difference in strength. The constructor follows the current session; what changes there
 * runs through PartiesIn to Rebuild, which refills the row and then announces it. Sums and bonus
 * are computed from the row when asked, so a caller who keeps a result must ask again after
 * OnUpdated.
 */
#include "game/coop/multi_team_information.h"

#include <algorithm>

#include "game/data/master_helper.h"
#include "game/data/models/quest.h"
#include "game/rules/team_bonus.h"
#include "game/session/home_helper.h"
#include "game/session/session_manager.h"
#include "game/state/gv.h"

namespace Orvane {

namespace {

// A character that this device doesn't know can't be shown, and counts for nothing.
OwnedCharacter Known(const OwnedCharacter& character)
{
    return character && character->Character() ? character : nullptr;
}

Stream<std::vector<PropertyTable>> PartiesIn(const SessionPtr& session)
{
    if (!session) return Return(std::vector<PropertyTable>());
    return session->Members().Count().SwitchMap([session](int) {
        std::vector<Stream<PropertyTable>> all;
        // The empty first table lets CombineLatest emit before everyone has written; otherwise one
        // silent member would hold back the whole team. Places follow the order of the items, not
        // the number.
        for (const auto& [number, member] : session->Members().Items()) {
            all.push_back(HomeHelper::PartyOf(*member).StartWith({}));
        }
        return CombineLatest(std::move(all));
    });
}

MultiPlayerInformationForTeam Read(const PropertyTable& party, int place)
{
    MultiPlayerInformationForTeam player;
    player.LeaderCharacter = Known(HomeHelper::GetMainCharacter(party));
    player.Assist1Character = Known(HomeHelper::GetAssist1Character(party));
    player.Assist2Character = Known(HomeHelper::GetAssist2Character(party));
    player.PlayerName = HomeHelper::GetPlayerName(party);
    player.PlayerID = HomeHelper::GetPlayerID(party);
    player.PlayerNo = place;
    return player;
}

}

MultiMatchingBonus::MultiMatchingBonus(int totalSubCP, const std::string& questID)
{
    const auto steps = MasterHelper::GetMaster<Models::MultiBonusCatalogue>("MLBCatalogue");
    const auto* step = Rules::TeamBonus(*steps, questID, totalSubCP);
    // Without a step both values stay 0 and HasBonus is false.
    if (!step) return;
    BonusRate = static_cast<float>(step->Rate);
    BonusDrop = step->DropBonus;
}

MultiTeamInformation::MultiTeamInformation()
{
    SessionManager::Instance()
        .CurrentSession()
        .SwitchMap(&PartiesIn)
        .Subscribe([this](const std::vector<PropertyTable>& parties) { Rebuild(parties); })
        .AddTo(this);
}

void MultiTeamInformation::Rebuild(const std::vector<PropertyTable>& parties)
{
    // Emptied first, so that the places of those who left don't keep their old party.
    _playerInformations = {};
    for (std::size_t i = 0; i < std::min(parties.size(), _playerInformations.size()); ++i) {
        _playerInformations[i] = Read(parties[i], static_cast<int>(i));
    }
    _updated.OnNext();
}

int MultiTeamInformation::TotalCP() const
{
    int total = 0;
    for (const auto& player : _playerInformations) total += player.TotalCP();
    return total;
}

// Adds up the differences to the others: 500 against 300 and 450 gives 200 + 50 = 250, and the
// player's own entry adds 0. If he isn't found his strength is 0, which gives -750 for the same
// two.
int MultiTeamInformation::GetTotalSubCP() const
{
    const auto id = gv::Instance().CurrentUser.UserID();
    const auto own = std::ranges::find(_playerInformations, id, &MultiPlayerInformationForTeam::PlayerID);
    const int strength = own == _playerInformations.end() ? 0 : own->TotalCP();
    int gap = 0;
    for (const auto& player : _playerInformations) {
        // A strength of 0 is left out, or a free place would add the player's whole 500.
        if (const int other = player.TotalCP()) gap += strength - other;
    }
    return gap;
}

MultiMatchingBonus MultiTeamInformation::GetMultiMatchingBonus() const
{
    const auto& quest = gv::Instance().SelectedQuest;
    return {GetTotalSubCP(), quest ? quest->ID : ""};
}

}
