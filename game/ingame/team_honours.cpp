/*
 * Fills one card for each present player with his colour, name and best feat, then shows the
 * whole. The feats are worked out for all members together before any card is written.
 */
#include "game/ingame/team_honours.h"

#include <algorithm>

#include "engine/app/engine.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/player/member_color.h"
#include "game/run/run_coordinator.h"
#include "game/run/team_feats.h"

namespace Orvane {

FIELDS(TeamHonours, Cards)

void TeamHonours::Show(const RunCoordinator& run)
{
    std::vector<int> members;
    for (const auto& player : run.Players()) {
        if (player) members.push_back(player->PlayerNum());
    }
    const auto honours = Own<TeamFeats>().HonoursOf(members);
    for (const auto& player : run.Players()) {
        // An empty seat gets a place past the last card, so one check skips it along with members
        // who have no card.
        const auto place = player ? static_cast<std::size_t>(player->MemberIndex()) : Cards.size();
        if (place >= Cards.size()) continue;
        const auto& card = *Cards[place];
        card.Find("Color")->Get<Image>()->SetColor(MemberColorOf(*player));
        card.Find("Own")->SetActive(!player->IsRemote());
        card.Find("Name")->Get<Label>()->SetText(player->Name());
        card.Find("Feat")->Get<Label>()->SetText(TextOf(honours.at(player->PlayerNum())));
        Cards[place]->SetActive(true);
    }
    SetActive(true);
}

}
