#pragma once

#include "engine/animation/animator.h"
#include "engine/animation/tween.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "game/result/quest_result_params.h"
#include "game/ui/exclusive_button_block_ui.h"
#include "game/ui/loadable_menu.h"

namespace Orvane {

class CharacterNode;
class ResultBoss;
class ResultPlayerInformation;
class ResultQuestMissionDialog;
class ResultRewardDialog;
class TreasureHuntStarResult;
class TrialTowerDamageResult;
class TrialTowerScoreResult;

ENUM(ResultShowStatus, Character = 0, Reward = 1, Coin = 2, Advice = 3, BossBattleResult = 4,
     BossBattleHighScoreReward = 5, BossBattleTotalScoreReward = 6, ChallengeReward = 7, TreasureHunterReward = 8,
     TutorialEnd = 9, TrialTowerScoreResult = 10, TrialTowerDamageResult = 11, QuestMission = 12, MultiBonusReward = 13)

// One who took part: his leader, who is glad or sorry, and again when he is tapped.
class ResultPlayerInfo : public UIBase {
public:
    void Show(const ResultPlayerParam& player, bool isClear, bool isFirst);
    void ShowInTeam(const Color& color, bool isOwn);
    void PlayAnimation();

protected:
    void OnStart() override;

private:
    Ref<Image> NameColor;
    Ref<Label> Name;
    Ref<Entity> CharacterPosition;
    Ref<Button> PlayAnimationButton;
    Ref<Entity> _figure;
    bool _isClear = false;
    bool _isPlaying = false;
};

// What has come of a run, page after page, each left by the same button: who ran, what he has reached and what he got.
// Which pages there are depends on the quest's kind. The last one leads home, or from the tutorial to the title.
class ResultMenu : public ExclusiveButtonBlockUI, public ILoadableMenu {
public:
    using QuestResultParams = Orvane::QuestResultParams;
    using PlayerParam = ResultPlayerParam;
    using PlayerLevel = ResultPlayerLevel;

protected:
    void OnStart() override;

private:
    using Status = ResultShowStatus;

    // ---- The way (result_menu.cpp)
    void WaitForMembers();
    Flow<Unit> ReturnWithAll();
    void OfferToFollow();
    void GreetPlayer();
    void Enter(Status status);
    Stream<Unit> Next();
    Stream<Unit> Go(Status status);
    Stream<Unit> AfterCharacter();
    Stream<Unit> AfterRewards(bool withMultiBonus);
    Stream<Unit> BackToHome();
    Flow<Unit> BackToTitle();
    Flow<Unit> BackWithTeam();
    Flow<Unit> BackAlone();

    // ---- The pages (result_menu_panels.cpp)
    void ShowOnly(const Ref<Entity>& page);
    void Play(const Ptr<Sequence>& sequence, Function<void()> atEnd = {});
    void PlayToTheEnd(const Ptr<Sequence>& sequence);
    void HoldUntil(const Stream<Unit>& end);
    void ShowCharacters();
    void ShowRewards();
    void ShowRunner();
    void TellOfCoins();
    Ptr<Sequence> RaiseExperience();
    void ShowExperience(std::int64_t experience);
    void TellOverLimit();
    void ShowCoins();
    void ShowMultiBonus();
    void ShowChallenges();
    void ShowAdvice();
    void ShowTutorialEnd();
    void GoOnAfter(const Stream<Unit>& closed);

    // ---- Those of events (result_menu_events.cpp)
    void ShowBossScore();
    int RankOf(std::int64_t total) const;
    void ShowScoreRewards(const char* title, const std::vector<AnyItem>& rewards, Status next);
    void ShowTreasures();
    void ShowTowerScore();
    void ShowTowerDamage();

    Ref<Button> NextButton, FollowButton, AnimationSkipButton;
    Ref<Orvane::ResultPlayerInformation> ResultPlayerInformation;
    Ref<Image> Ribbon;
    Ref<Label> RibbonText, StageNameCompleted, ClearTime;
    Ref<Entity> TimeRow;
    Ref<Image> ClearRankIcon;
    std::vector<Sprite> ClearRankSprites;
    Ref<Entity> WinBackground, LoseBackground;
    Ref<Entity> Seat;  // of who has lost
    std::vector<Ref<ResultPlayerInfo>> PlayerInfos;
    Ref<Animator> Heroes;  // all of them; who ran alone has the screen for himself at first
    Ref<ResultBoss> Boss;  // stands beside one who ran alone

    std::vector<Ref<Entity>> Pages;
    Ref<Entity> RewardPage, CoinPage, MissionPage, BossPage, ScoreRewardPage, ChallengePage, TreasurePage, TowerPage,
        DamagePage;
    Ref<Label> EarnedExperience, ToNextRankText, RankText;
    Ref<Slider> NextRankGauge;
    Ref<CharacterNode> RunnerIcon;  // the player's favourite
    Ref<Entity> RankUp;
    float TweenTime = 1;
    Ref<Orvane::ResultRewardDialog> ResultRewardDialog, ScoreRewardDialog;
    Ref<Orvane::ResultQuestMissionDialog> ResultQuestMissionDialog;
    Ref<Entity> Coins;  // among the rewards
    Ref<Label> CoinsFound, RedCoinsFound, CoinsWorth;
    Ref<Entity> CoinGroup;
    Ref<Label> NormalCoinCount, RedCoinCount, NormalCoinReward, RedCoinReward, TotalCoinReward, NonCoinRewardText;
    Ref<Label> ScoreText, TimeBonusText, DifficultyText, TotalText;
    Ref<Entity> NewRecordObject;
    Ref<Image> RankImage;
    std::vector<Sprite> RankSprites;
    Ref<Entity> ChallengeContentsParent, ChallengeContentTemplate;
    Ref<Label> ChallengeCountText;
    Ref<Orvane::TreasureHuntStarResult> TreasureHuntStarResult;
    Ref<Orvane::TrialTowerScoreResult> TrialTowerScoreResult;
    Ref<Orvane::TrialTowerDamageResult> TrialTowerDamageResult;

    std::shared_ptr<QuestResultParams> _result;
    Property<Status> _currentResultStatus{Status::Character};
    Property<bool> _clickBlock{true};  // true: the page may be left
    Property<bool> _isWaitMember{false};
    std::string _teamEnd;   // why the player goes home without his team
    bool _isAlone = false;  // and stands in the middle
    bool _hasCoinPage = false;
    Ptr<Sequence> _currentSequence;
    Life _page;
};

}
