#include <algorithm>

#include "game/data/server/run.h"
#include "game/rules/stamina.h"
#include "service/game/event_of_quest.h"
#include "service/game/game_function.h"
#include "service/game/lending.h"
#include "service/game/period.h"

namespace service {

namespace {

// Quests of the weekly timetable are open in their hours only.
bool IsInItsHours(Call& call, const std::string& questID)
{
    const auto& timetable = call.Table<Models::BossCycleQuest>();
    const auto isIt = [&](const Models::BossCycleQuestData* slot) { return slot->QuestID == questID; };
    return std::ranges::none_of(timetable.BossCycleQuests, [&](const auto& slot) { return isIt(&slot); }) ||
           std::ranges::any_of(timetable.GetIsInRangeDateTime(call.Now), isIt);
}

bool IsOpen(Call& call, const QuestRow& quest)
{
    if (quest.QuestType == Models::QuestType::Home) return false;  // a place to live, not a run
    if (quest.ID == call.Game.TutorialQuestID && call.Caller.Status.TutorialStep != TutorialStep::Run) return false;
    if (quest.QuestType == Models::QuestType::TrialTower && !EventOf(call, quest.ID, call.Now)) return false;
    return IsRunning(quest.ID, quest.StartDate, quest.EndDate, call.Now) && IsInItsHours(call, quest.ID);
}

bool IsUnlocked(const Player& player, const QuestRow& quest)
{
    if (player.Status.LV < quest.ReleaseConditionLevel) return false;
    if (Models::IsNone(quest.ReleaseConditionQuestID)) return true;
    const auto before = player.Quest.QuestRecords.find(quest.ReleaseConditionQuestID);
    return before != player.Quest.QuestRecords.end() && before->second.ClearCount > 0;
}

// The tutorial is run again by who closed the game before it was noted as done, or by whoever likes to stay there.
bool MayEarn(const Call& call, const QuestRow& quest)
{
    if (quest.ID != call.Game.TutorialQuestID) return true;
    const auto before = call.Caller.Quest.QuestRecords.find(quest.ID);
    return before == call.Caller.Quest.QuestRecords.end() || before->second.ClearCount == 0;
}

bool PayTokens(Call& call, int cost)
{
    auto& status = call.Caller.Status;
    Rules::SettleTokens(status.Token, status.TokenRecoverTime, call.Now);
    if (status.Token < cost) return false;
    status.Token -= cost;
    return true;
}

// Whoever has won it may have found nobody to tell, and plays on. It was over by now.
void SetAside(PlayerNotes& notes, DateTime now)
{
    constexpr std::size_t most = 10;
    if (!notes.Run || notes.Run->ID.empty()) return;
    auto& former = notes.FormerRuns;
    former.push_back(std::move(*notes.Run));
    former.back().Until = now;
    if (former.size() > most) former.erase(former.begin());
}

Server::RunResponse Run(Call& call, const Server::RunRequest& asked)
{
    auto& player = call.Caller;
    const auto* quest = call.Table<Models::QuestMasterCatalogue>().GetMaster(asked.QuestID);
    if (!quest || !IsOpen(call, *quest)) throw Refusal::QuestOver;
    if (!IsUnlocked(player, *quest)) throw Refusal::QuestLocked;

    const auto& party = player.Parties.Groups.at(player.Parties.Selected).CharacterIDs;
    const auto owner = call.Players.Show(asked.AssistUserID);
    const auto lent = owner ? LentBy(*owner) : nullptr;
    // Who has too few tokens may run all the same, for nothing.
    const bool isPaid = MayEarn(call, *quest) && PayTokens(call, quest->Cost);
    SetAside(player.Notes, call.Now);
    player.Notes.Run = {call.RequestID, quest->ID, isPaid, call.Now, party, lent ? lent->ID : ""};
    player.Quest.EntryQuestID = quest->ID;
    ++player.Quest.QuestRecords[quest->ID].StartCount;
    return WithParts<Server::RunResponse>(call);
}

const GameFunction run("/api/Run", Run);

}

}
