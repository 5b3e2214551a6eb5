/*
 * Lists the fields of the player's record structs and converts one of their dates. Of the two
 * success times in a quest record only the latest has a converter here; it works from the stored
 * value on each call and leaves that as it is.
 */
#include "game/data/user/user_records.h"

#include "game/rules/game_time.h"

namespace Orvane {

FIELDS(UserQuestMission, ID, Status)
FIELDS(UserQuestRecord, StartCount, ClearCount, BestClearTime, FirstSuccededTimeStamp, LatestSuccededTimeStamp,
       QuestMissions)
FIELDS(UserQuest, EntryQuestID, QuestRecords)
FIELDS(UserHighScore, Scores)
FIELDS(UserScore, TotalScores, HighScores)
FIELDS(UserGachaDrawCount, Draw1Count, Draw10Count, Draw1FreeCount, Draw10FreeCount)
FIELDS(UserGacha, LimitPoint, DrawCounts)
FIELDS(UserLoginBonus, Indexes, LastReceivedDate)
FIELDS(UserHomeStage, SelectedStageID, LastRewardAcquisitionTime)
FIELDS(UserRouletteBingo, ID, DrawCount, OpenedPanelPositions, OpenedBingoLineCount, SheetCount)

DateTime UserQuestRecord::ParseLatestSuccededTimeStamp() const { return Rules::ToFakeJST(LatestSuccededTimeStamp); }

}
