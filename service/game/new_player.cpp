/*
 * Fills in a new player from the settings: characters, level, stamina, parties and the times from
 * which later rewards are reckoned. The start gift goes out by mail, at once for who skips the
 * tutorial, and a flag in his notes keeps it from being sent twice.
 */
#include "service/game/new_player.h"

#include "engine/core/text.h"
#include "game/rules/stamina.h"
#include "service/game/growth.h"
#include "service/game/items.h"

namespace service {

void Begin(Call& call, TutorialStep step)
{
    auto& player = call.Caller;
    const auto& settings = call.Game.Settings;
    for (const auto& id : settings.StartCharacters) GiveCharacter(call, id);

    player.Status.LV = 1;
    player.Status.Token = Rules::MaxToken;
    player.Status.TokenRecoverTime = call.Now;
    player.Status.TutorialStep = step;
    // The settings must name at least two start characters, or at() throws.
    player.Status.FavoriteCharacterID = settings.StartCharacters.at(0);
    player.Status.FavoriteCharacterID2 = settings.StartCharacters.at(1);
    // Parties are numbered from 1 in their names, and all begin with the same characters.
    for (int i = 1; i <= settings.PartyCount; ++i) {
        player.Parties.Groups.push_back({Format(settings.PartyName, i), settings.StartCharacters});
    }
    player.HomeStage.LastRewardAcquisitionTime = call.Now;
    player.CreationDate = player.Notes.LastPrizes = call.Now;
    if (step == TutorialStep::Skip) GiveStartGift(call);
}

void GiveStartGift(Call& call)
{
    // Sets the flag and reads its former value in one step.
    if (std::exchange(call.Caller.Notes.HasStartGift, true)) return;
    const auto& gift = call.Game.Settings.StartGift;
    constexpr int aLifetime = 36500;  // it waits for who comes back after a year
    SendMail(call, gift.Subject, gift.Body, gift.Attachments, aLifetime);
}

}
