#pragma once

#include "game/data/server/account.h"
#include "game/data/server/events.h"
#include "game/data/server/follow.h"
#include "game/data/server/gacha.h"
#include "game/data/server/growth.h"
#include "game/data/server/home_stage.h"
#include "game/data/server/information.h"
#include "game/data/server/invite.h"
#include "game/data/server/mail.h"
#include "game/data/server/run.h"
#include "game/data/server/shop.h"

// Every function of the game server by its name. `Run` is asked with a RunRequest and answers a RunResponse.
// clang-format off
#define GAME_FUNCTIONS(X) \
    X(Login) X(SetAgeZone) X(UpdateProfile) X(UpdateTutorialStep) \
    X(Draw1) X(Draw10) X(Draw1Free) X(Draw10Free) X(Draw1Paid) X(Draw10Paid) X(DrawGachaTicket) X(GetGacha) \
    X(GetAssist) X(Run) X(Finish) X(FinishBoss) X(FinishTower) X(FinishTreHun) \
    X(Edit) X(Strengthen) X(Evolve) X(Burst) X(StrengthenForSkill) X(ReleasePanel) \
    X(Buy) X(RecoverToken) X(ReceivePassReward) X(ReceivePassRewardAll) X(SkipPassTier) \
    X(ReceiveMission) X(ReceiveMailAttachment) X(ReceiveMailAttachmentAll) X(ReadMail) X(DeleteMailAll) \
    X(Follow) X(GetFollow) X(GetFollowAndFollowerList) X(Unfollow) \
    X(GetInformationList) X(GetInformationDetail) \
    X(UpdateHomeStage) X(ReceiveHomeStageReward) X(GetTowerRanking) X(GetRouletteBingo) X(DrawRoulette)

// Those that bring teams together have an address of their own.
#define INVITE_FUNCTIONS(X) \
    X(Create) X(Request) X(Accept) X(Reject) X(Get) X(GetInviteTeam) X(RequestInviteTeam) X(RejectInviteTeam)
// clang-format on
