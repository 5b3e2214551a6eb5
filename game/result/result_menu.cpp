/*
 * Drives the result screen as a chain of pages. _currentResultStatus names the page, and a change
 * to it runs Enter, which has that page built. NextButton calls Next, which ends a running
 * animation and picks the following status from the present one and from _result. Where nothing
 * follows, BackToHome chooses the way out: the tutorial goes to the title, a lone player goes home
 * by himself, and a team goes through its session once its members are back. _result must be set
 * before the first Enter, since the pages read it without asking again.
 */
#include "game/result/result_menu.h"

#include <algorithm>

#include "engine/rx/combine.h"
#include "engine/ui/button.h"
#include "framework/assets/template_factory.h"
#include "framework/rx/observable.h"
#include "game/data/models/character.h"
#include "game/home/home_transitions.h"
#include "game/motions/skeleton_graphic_animation_controller.h"
#include "game/quest/view/quest_bg.h"
#include "game/result/result_boss.h"
#include "game/result/result_player_information.h"
#include "game/result/result_quest_mission_dialog.h"
#include "game/result/result_reward_dialog.h"
#include "game/result/treasure_hunt_star_result.h"
#include "game/result/trial_tower_results.h"
#include "game/server/orvane_assets_downloader.h"
#include "game/session/home_helper.h"
#include "game/session/session_manager.h"
#include "game/sound/character_voice.h"
#include "game/sound/sound_player.h"
#include "game/state/gv.h"
#include "game/ui/character_node.h"
#include "game/ui/fade_controller.h"
#include "game/ui/icon_loaders.h"
#include "game/ui/message_box.h"

namespace Orvane {

FIELDS(ResultPlayerInfo, NameColor, Name, CharacterPosition, PlayAnimationButton)
FIELDS(ResultMenu, NextButton, FollowButton, AnimationSkipButton, ResultPlayerInformation, Ribbon, RibbonText,
       StageNameCompleted, ClearTime, TimeRow, ClearRankIcon, ClearRankSprites, WinBackground, LoseBackground, Seat,
       PlayerInfos, Heroes, Boss, Pages, RewardPage, CoinPage, MissionPage, BossPage, ScoreRewardPage, ChallengePage,
       TreasurePage, TowerPage, DamagePage, EarnedExperience, ToNextRankText, RankText, NextRankGauge, RunnerIcon,
       RankUp, TweenTime, ResultRewardDialog, ScoreRewardDialog, ResultQuestMissionDialog, Coins, CoinsFound,
       RedCoinsFound, CoinsWorth, CoinGroup, NormalCoinCount, RedCoinCount, NormalCoinReward, RedCoinReward,
       TotalCoinReward, NonCoinRewardText, ScoreText, TimeBonusText, DifficultyText, TotalText, NewRecordObject,
       RankImage, RankSprites, ChallengeContentsParent, ChallengeContentTemplate, ChallengeCountText,
       TreasureHuntStarResult, TrialTowerScoreResult, TrialTowerDamageResult)

using Models::QuestType;

// ---- Who took part

void ResultPlayerInfo::OnStart()
{
    PlayAnimationButton->OnClick().Subscribe([this](Unit) { PlayAnimation(); }).AddTo(this);
}

// The name is set first, so a player with no characters, or with a null leader, still shows that
// much. The figure comes later through the subscription, and until then PlayAnimation finds
// _figure empty and returns.
void ResultPlayerInfo::Show(const ResultPlayerParam& player, bool isClear, bool isFirst)
{
    _isClear = isClear;
    SetActive(true);
    Name->SetText(player.Name);
    if (player.Characters.empty() || !player.Characters[0]) return;
    CharacterAssetLoader::LoadUITemplate(player.Characters[0]->ID)
        .Subscribe([this, isFirst](const Asset<Entity>& figure) {
            const float scale = isFirst ? 0.35f : 0.3f;
            _figure = &TemplateFactory::Clone(*figure, {.parent = CharacterPosition.Get()});
            _figure->place.scale = {scale, scale, 1};
            PlayAnimation();
        })
        .AddTo(this);
}

// Has to follow Show, which writes player.Name and would overwrite the player's own label set
// here.
void ResultPlayerInfo::ShowInTeam(const Color& color, bool isOwn)
{
    if (isOwn) Name->SetText(HomeHelper::OwnName);
    NameColor->Self().SetActive(true);
    NameColor->SetColor(color);
}

// While _isPlaying is set, further taps do nothing. It is set only after PlayAction has given an
// action, so a failed start doesn't lock the figure for good.
void ResultPlayerInfo::PlayAnimation()
{
    if (_isPlaying || !_figure) return;
    const auto motions = _figure->Get<SkeletonGraphicAnimationController>();
    if (!_isClear) motions->ChangeSkin("sad");
    const auto action = motions->PlayAction(_isClear ? "ResultUI_Win" : "ResultUI_Lose", 0);
    if (!action) return;
    _isPlaying = true;
    action->IsCompleted.IsTrue().First().Subscribe([this](bool) { _isPlaying = false; }).AddTo(this);
}

// ---- The start

void ResultMenu::OnStart()
{
    _result = gv::Instance().QuestResultParam;
    // Without a result there is nothing to fill a page with, so this leaves before any button is
    // bound.
    if (!_result) {  // somebody opened the scene by itself
        BackAlone().Subscribe().AddTo(this);
        return;
    }
    WaitForMembers();
    GreetPlayer();
    Bind(NextButton, _clickBlock, MenuButtonType::Common, [this] { return Next(); });
    AnimationSkipButton->OnClick()
        .Subscribe([this](Unit) {
            // Only the animation is ended here; the status stays, and so does the page.
            if (const auto running = _currentSequence) running->Complete();
        })
        .AddTo(this);
    OfferToFollow();
    // Comes last because Enter needs _result and the bound buttons. The status starts as Character
    // and nothing here sets that value, so this subscription is what brings up the first page.
    _currentResultStatus.Subscribe([this](Status status) { Enter(status); }).AddTo(this);
}

void ResultMenu::OfferToFollow()
{
    const auto& all = _result->Participants;
    const bool hasOthers = std::ranges::any_of(all, [](const auto& one) { return !one.Mine; });
    FollowButton->Self().SetActive(hasOthers);
    if (!hasOthers) return;
    ResultPlayerInformation->SetParameter(all);
    Bind(FollowButton, _clickBlock, MenuButtonType::Common, [this] { return ResultPlayerInformation->Open(); });
}

// A team leaves together.
void ResultMenu::WaitForMembers()
{
    const auto& rooms = SessionManager::Instance().CurrentSession();
    // Subscribed before the returns below, so that losing any session, team or not, clears
    // IsTeamPlay and ends the wait. Otherwise ReturnWithAll could wait for members of a session
    // that is gone.
    rooms.Filter([](const SessionPtr& session) { return !session; })
        .Subscribe([this](const SessionPtr&) {
            gv::Instance().IsTeamPlay = false;
            _isWaitMember.Set(false);
        })
        .AddTo(this);
    const auto& session = rooms.Value();
    if (!session) return;
    if (!session->IsTeamSession()) return;
    session->ContinueTeamSession();
    // The reason is only kept here; BackAlone shows it when the player leaves. Every cause but
    // LeftHost is told as a communication error.
    session->OnDestroySession()
        .Subscribe([this](Session::DestroyCause cause) {
            _teamEnd = cause == Session::DestroyCause::LeftHost ? "チームが解散されました" : "通信エラーが発生しました";
        })
        .AddTo(this);
    // Set before the subscription below, so that its false comes last even if the members already
    // agree.
    _isWaitMember.Set(true);
    session->OfAllMembers(&SessionMember::CurrentScene)
        .First([](const std::vector<std::string>& scenes) {
            // The wait ends the first time all members are in the same scene: {A, A, B} goes on
            // waiting, {A, A, A} ends it. An empty list passes too, without scenes[0] being read.
            return std::ranges::all_of(scenes, [&](const auto& scene) { return scene == scenes[0]; });
        })
        .Subscribe([this](const auto&) { _isWaitMember.Set(false); })
        .AddTo(this);
}

void ResultMenu::GreetPlayer()
{
    using Names = std::vector<std::string>;
    const bool isClear = _result->IsClear;
    auto& sound = SoundPlayer::Instance();
    sound.PlaySFX(isClear ? "se_ui_quest_clear" : "se_ui_quest_failed");
    sound.PlayBGM(isClear ? "bgm_resultwin" : "bgm_Lose");
    sound.LoadAudios(Names{"se_ui_exp_bar_increase"}, Names())
        .Subscribe()
        .AddTo(this);  // its length must be known when the bar rises
    WinBackground->SetActive(isClear);
    WinBackground->Get<Quest::View::QuestBG>()->Show(_result->Quest);
    LoseBackground->SetActive(!isClear);
    Seat->SetActive(!isClear);
    // No entry of his own, no characters or a null leader all mean silence; the order of the
    // checks keeps each access valid.
    const auto own = std::ranges::find(_result->Participants, true, &ResultPlayerParam::Mine);
    if (own == _result->Participants.end() || own->Characters.empty() || !own->Characters[0]) return;
    using Lines = Models::CharacterVoiceNames;
    CharacterVoice(own->Characters[0]->Character())
        .Play(isClear ? &Lines::ResultWinVoiceName : &Lines::QuestFailedVoiceName);
}

// ---- From page to page

void ResultMenu::Enter(Status status)
{
    // Drops what HoldUntil tied to the page before, so that a late timer can't act on the new one.
    _page.Clear();
    switch (status) {
        case Status::Character:
            return ShowCharacters();
        case Status::Reward:
            return ShowRewards();
        case Status::Coin:
            return ShowCoins();
        case Status::Advice:
            return ShowAdvice();
        case Status::BossBattleResult:
            return ShowBossScore();
        case Status::BossBattleHighScoreReward:
            return ShowScoreRewards("ランク報酬", _result->BossResult->HighScoreReward,
                                    Status::BossBattleTotalScoreReward);
        case Status::BossBattleTotalScoreReward:
            return ShowScoreRewards("累計スコア報酬", _result->BossResult->TotalScoreReward, Status::Reward);
        case Status::ChallengeReward:
            return ShowChallenges();
        case Status::TreasureHunterReward:
            return ShowTreasures();
        case Status::TutorialEnd:
            return ShowTutorialEnd();
        case Status::TrialTowerScoreResult:
            return ShowTowerScore();
        case Status::TrialTowerDamageResult:
            return ShowTowerDamage();
        case Status::QuestMission:
            ShowOnly(MissionPage);
            return ResultQuestMissionDialog->Show(*_result->Quest, _result->BeforeUserQuestMissions,
                                                  _result->AfterUserQuestMissions);
        case Status::MultiBonusReward:
            return ShowMultiBonus();
    }
}

// The page itself is built by the subscription in OnStart; the stream is there so that every
// branch of Next returns the same type.
Stream<Unit> ResultMenu::Go(Status status)
{
    _currentResultStatus.Set(status);
    return ReturnUnit();
}

Stream<Unit> ResultMenu::Next()
{
    // Taken out of the field before it is completed, so _currentSequence is already empty when the
    // completion callback runs.
    if (const auto running = std::exchange(_currentSequence, {})) running->Complete();
    const auto type = _result->Quest->Type;
    switch (_currentResultStatus.Value()) {
        case Status::Character:
            return AfterCharacter();
        case Status::QuestMission:
            // Treasure hunts have no coin page, so TellOfCoins counts their coins among the
            // rewards instead.
            return Go(type == QuestType::TreasureHunter ? Status::Reward : Status::Coin);
        case Status::Coin:
            return Go(_result->ChallegneCount > 0 ? Status::ChallengeReward : Status::Reward);
        case Status::BossBattleResult:
            return Go(Status::BossBattleHighScoreReward);
        case Status::BossBattleHighScoreReward:
            return Go(Status::BossBattleTotalScoreReward);
        case Status::BossBattleTotalScoreReward:
        case Status::ChallengeReward:
            return Go(Status::Reward);
        case Status::Reward:
            // Rewards may lead to the multi bonus page, but that page passes false, or it would
            // lead to itself again and again.
            return AfterRewards(true);
        case Status::MultiBonusReward:
            return AfterRewards(false);
        case Status::TrialTowerScoreResult:
            return Go(Status::TrialTowerDamageResult);
        // These are the last pages; each falls through to BackToHome.
        case Status::Advice:
        case Status::TreasureHunterReward:
        case Status::TutorialEnd:
        case Status::TrialTowerDamageResult:
            break;
    }
    return BackToHome();
}

Stream<Unit> ResultMenu::AfterCharacter()
{
    // After a lost run ClearTime can hold a marker instead of seconds. With -3 the player goes
    // straight home, and with any other value he gets advice first.
    constexpr int retired = -3;
    if (!_result->IsClear) return _result->ClearTime == retired ? BackToHome() : Go(Status::Advice);
    const bool hasMissions = !_result->AfterUserQuestMissions.empty();
    switch (_result->Quest->Type) {
        case QuestType::TreasureHunter:
            return Go(hasMissions ? Status::QuestMission : Status::Reward);
        case QuestType::Boss:
            return Go(Status::BossBattleResult);
        default:
            // Asked only in the default case, so the kinds above keep their own way even in a
            // tutorial. Other tutorial quests skip both missions and coins.
            if (_result->IsTutorial) return Go(Status::Reward);
            return Go(hasMissions ? Status::QuestMission : Status::Coin);
    }
}

// The first condition that holds wins, so the order matters. A tower run with bonus rewards goes
// to MultiBonusReward first, then comes back with withMultiBonus false and goes on to
// TrialTowerScoreResult.
Stream<Unit> ResultMenu::AfterRewards(bool withMultiBonus)
{
    if (withMultiBonus && !_result->Respond.QuestResult.MultiBonusRewards.empty()) return Go(Status::MultiBonusReward);
    if (_result->IsTutorial) return Go(Status::TutorialEnd);
    if (_result->TowerResult) return Go(Status::TrialTowerScoreResult);
    if (_result->TreasureHunterResult) return Go(Status::TreasureHunterReward);
    return BackToHome();
}

// ---- The way home

namespace {

// A failed leave is turned into a plain Unit, and an empty stream gets a default one, so whoever
// awaits this still goes on to change the scene.
Stream<Unit> LeaveRoom()
{
    return SessionManager::Instance()
        .LeaveSession(Session::DestroyCause::LeftSelf)
        .ToUnit()
        .CatchAll([](const std::exception_ptr&) { return std::optional(ReturnUnit()); })
        .DefaultIfEmpty({});
}

std::shared_ptr<ITransition> HomeTransition()
{
    return std::make_shared<ToHomeTransitionController>([] { OrvaneAssetsDownloader::ClearUnusedAssets(); },
                                                        std::make_shared<FadeAnimationTransitionController>());
}

}

Stream<Unit> ResultMenu::BackToHome()
{
    if (_result->IsTutorial) return BackToTitle();
    const auto& session = SessionManager::Instance().CurrentSession().Value();
    // A session that isn't a team's has nobody to wait for; BackAlone leaves it on the way.
    if (!session || !session->IsTeamSession()) return BackAlone();
    return _isWaitMember.Value() ? ReturnWithAll() : BackWithTeam();
}

// Who has given up is here before the others. He may look around once more meanwhile.
Flow<Unit> ResultMenu::ReturnWithAll()
{
    const auto areAllHere = _isWaitMember.IsFalse().ToUnit();
    const auto staysHere = MessageBox::Cancel(
        "みんなを待っています", "みんなは、まだ走っています。\nもどったら、いっしょに帰ります。", areAllHere);
    // If he cancels, nothing happens and he stays on the page, where he can press again. Otherwise
    // BackToHome decides anew instead of going straight to BackWithTeam, because _isWaitMember
    // also turns false when the session is lost, and then he has to go alone.
    if (co_await Race<bool>({areAllHere.To(true), staysHere.To(false)})) co_await BackToHome();
}

Flow<Unit> ResultMenu::BackToTitle()
{
    // Set before the transition, since the title scene is entered with it.
    gv::Instance().TitleTransitionOption = {_result->IsClear ? TitleRoll::TutorialComplete : TitleRoll::Title};
    co_await LeaveRoom();
    co_await SceneTransitionController::Transition("Title", std::make_shared<FadeAnimationTransitionController>());
}

Flow<Unit> ResultMenu::BackAlone()
{
    // Awaited, so the reason is read before the scene changes. It is empty unless the team's
    // session was destroyed.
    if (!_teamEnd.empty()) co_await MessageBox::Error(_teamEnd, "エラー");
    gv::Instance().IsPrevSceneInGame = true;
    if (SessionManager::Instance().CurrentSession().Value()) co_await LeaveRoom();
    co_await SceneTransitionController::Transition("Home", HomeTransition());
}

Flow<Unit> ResultMenu::BackWithTeam()
{
    const auto transition = HomeTransition();
    gv::Instance().IsPrevSceneInGame = true;
    co_await transition->Leave();
    // Both flags must have fallen before the team loads a scene again. A lost session ends the
    // wait as well, or the player would be stuck behind the transition he has already begun.
    co_await Observable::WaitForTrue([] {
        const auto& session = SessionManager::Instance().CurrentSession().Value();
        return !session || (!session->IsQuestStart().Value() && !session->IsAllReadied().Value());
    });
    // Read again because it may have changed during the wait, and copied so that this one stays in
    // hand while LoadSceneAsync is awaited.
    const auto session = SessionManager::Instance().CurrentSession().Value();
    if (!session) co_return co_await BackAlone();  // it was lost on the way
    co_await session->LoadSceneAsync("Home");
}

}
