#pragma once

#include "engine/core/fields.h"
#include "framework/names.h"

// The kinds of things that the tables name. Kinds that the player's records name too stand with those.
namespace Orvane::Models {

// ---- Characters and enemies

ENUM(Attributes, Fire = 0, Water = 1, Tree = 2, Light = 3, Darkness = 4, Nothing = 5)
ENUM(WeaponType, None = 0, Slash = 1, Strike = 2, Thrust = 3, Magical = 4)

ENUM(PanelType, Start, HpUp_S, AttackUp_S, DefenseUp_S, HpUp_M, AttackUp_M, DefenseUp_M, HpUp_L, AttackUp_L,
     DefenseUp_L, PlayerCTDown, ActionSkillCTDown, ActionSkillUp, PassiveSkillUp, BossSkillUp, Evolution, Voice)
ENUM(GrowthBoardRewardType, None, Evolution, HpUp, AttackUp, DefenseUp, ActionSkillUp, Passive1Up, Passive2Up,
     Passive3Up, PlayerCTDown, ActionSkillCTDown, BossSkillUp, Voice)

// What an awakened character has more of.
ENUM(AwakeningType, HP = 0, ATK = 1, DEF = 2, ActionSkillCT = 3, CharacterChangeCT = 4)

// ---- Quests and events

ENUM(QuestType, None = 0, Special = 1, Boss = 2, TreasureHunter = 3, Material = 4, Normal = 5, TrialTower = 6, Home = 7,
     BossCycle = 8)
ENUM(GameEventType, TreasureHunter = 0, Challenge = 1, BossBattle = 2, TrialTower = 3)

// What raises the score of a boss battle, and how.
ENUM(ChallengeType, Party_Rarity_R, Party_Rarity_SR, Party_Rarity_SSR, Party_Attribute_Fire, Party_Attribute_Water,
     Party_Attribute_Tree, Party_Attribute_Ligth, Party_Attribute_Darkness, CP_Limit, NoDamage, Remaining_HP)
ENUM(ChallengeScoreBonusType, Add = 0, Multiply = 1)

// How a section of the course picks its next block.
ENUM(LotteryType, FirstFree = 0, Weighted = 1, InTurn = 2)

// ---- Home

ENUM(MissionType, Daily = 1, Weekly = 2, Achievement = 3, Event = 4, Campaign = 5, LimitedCampaign = 6,
     ChallengeEvent = 7, BossBattleEvent = 8)
ENUM(LoginBonusType, None = 0, Normal = 1, LimitedTime = 2)

// Where a tip is shown, and during which events.
ENUM(TipsSceneID, None = 0, CharacterScene = 10100, CharacterEdit = 10101, CharacterSkill = 10102,
     CharacterBurst = 10103, CharacterList = 10104, MultiMatchingDialog = 10108, Mission = 10109, SeasonPass = 10200,
     QuestSelect = 10300, BossBattleEvent = 10400, ChallangeEvent = 10401, TreasureHunterEvent = 10403,
     TrialTowerEvent = 10404, DefeatAtBoss = 20200, DefeatBeforeBoss = 20201)
ENUM(TipsEventType, TreasureHunter = 0, Challenge = 1, BossBattle = 2, TrialTower = 3, None = 4)

// ---- Gacha, shop and passes

ENUM(GachaType, Free = 0, FreeOrb = 1, PaidOrb = 2, GachaTicket = 3, FreeAndFreeOrb = 4)
ENUM(GachaDrawableType, Single = 0, Ten = 1, Both = 2)
ENUM(ShopMainCategoryType, Recommend = -1, None = 0, Orb = 1, Pass = 2, Pack = 3, Exchange = 4)
ENUM(ShopType, SeasonPass = 0, PaidOrb = 1, Gacha = 2, CharaBurstItem = 3, GenericBurstItem = 4)
ENUM(ResetType, NoReset = 0, Weekly = 1, Monthly = 2, Daily = 3)  // when an item can be bought anew
ENUM(SeasonPassType, Normal = 0, Event = 1, None = 2)

}
