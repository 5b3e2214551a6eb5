/*
 * Builds the pages that don't belong to events, and holds the helpers that pages share. A page
 * usually calls ShowOnly, fills its labels from _result and hands a sequence to Play, which keeps
 * it in _currentSequence for the skip button and Next to complete. _clickBlock is lowered while a
 * page mustn't be left. Two flags link the pages: _isAlone makes the heroes step aside once, and
 * _hasCoinPage keeps the coins from being told twice. Advice and the end of the tutorial are
 * windows, and closing one acts like the next button.
 */
#include <algorithm>

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "framework/app/entities.h"
#include "framework/assets/template_factory.h"
#include "game/data/helpers/texts.h"
#include "game/data/master_helper.h"
#include "game/data/models/character.h"
#include "game/data/tables/growth_tables.h"
#include "game/quest/quest_helper.h"
#include "game/result/result_boss.h"
#include "game/result/result_menu.h"
#include "game/result/result_reward_dialog.h"
#include "game/result/score_text_animator.h"
#include "game/rules/items.h"
#include "game/rules/levels.h"
#include "game/run/losses.h"
#include "game/session/home_helper.h"
#include "game/sound/sound_player.h"
#include "game/state/gv.h"
#include "game/ui/character_node.h"
#include "game/ui/image_info_window.h"
#include "game/ui/message_box.h"
#include "game/ui/tips_ui.h"

// What each page of the result shows.
namespace Orvane {

namespace {

// In the tutorial nobody has been asked for his name yet, but who runs for him has one.
std::vector<ResultPlayerParam> NamedByHeroes(std::vector<ResultPlayerParam> players)
{
    // Works on its own copy, so the names in _result stay as they were. A player without a hero
    // keeps the name he has.
    for (auto& player : players) {
        const auto& heroes = player.Characters;
        const auto hero = heroes.empty() || !heroes[0] ? nullptr : heroes[0]->Character();
        if (hero) player.Name = hero->Name;
    }
    return players;
}

// Where the player stands on the way from one level to the next. At the last one the way is done.
struct Rank {
    int Level = 1;
    std::int64_t Done = 0;
    std::int64_t Length = 0;

    // A Length of 0 marks the last level, where the gauge stands full and nothing is divided by
    // zero.
    float Share() const { return Length > 0 ? static_cast<float>(Done) / static_cast<float>(Length) : 1; }
};

Rank RankAt(std::int64_t experience)
{
    const auto table = MasterHelper::GetMaster<Models::GrowthPlayerGroupCatalogue>("GPGCatalogue");
    const auto& levels = table->GrowthPlayerGroups;
    const int level = Rules::PlayerLevel(levels, experience);
    const auto next = static_cast<std::size_t>(level);
    if (next >= levels.size()) return {level, 0, 0};
    // Levels count from 1, so levels[next - 1] is the present one and levels[next] the one to
    // come. With thresholds 0, 100 and 250, level 2 and 130 points give Done 30 and Length 150, a
    // share of 0.2.
    return {level, experience - levels[next - 1].Experience, levels[next].Experience - levels[next - 1].Experience};
}

std::string Times(std::int64_t number) { return Format("×{0:N0}", number); }

}

void ResultMenu::ShowOnly(const Ref<Entity>& page)
{
    // An empty page matches none of them, so all are hidden.
    for (const auto& one : Pages) one->SetActive(one == page);
    // The exchange clears the flag, so the heroes step aside only for the first real page after a
    // run alone.
    if (page && std::exchange(_isAlone, false)) Heroes->Play("StepAside");
}

// A page moves until its end or until somebody is in a hurry, who then sees it as it ends.
void ResultMenu::Play(const Ptr<Sequence>& sequence, Function<void()> atEnd)
{
    _currentSequence = sequence;
    AnimationSkipButton->Self().SetActive(true);
    sequence->OnComplete([this, atEnd] {
        AnimationSkipButton->Self().SetActive(false);
        if (atEnd) atEnd();
    });
}

// What it comes to is seen before anybody goes on.
void ResultMenu::PlayToTheEnd(const Ptr<Sequence>& sequence)
{
    // Lowered before Play, so that the callback's true comes last even if the sequence ends at
    // once.
    _clickBlock.Set(false);
    Play(sequence, [this] { _clickBlock.Set(true); });
}

// The page can't be left before that.
void ResultMenu::HoldUntil(const Stream<Unit>& end)
{
    _clickBlock.Set(false);
    // Tied to _page, which Enter clears, so it can't outlast the page it holds.
    end.First().Subscribe([this](Unit) { _clickBlock.Set(true); }).AddTo(_page);
}

// ---- Who ran

void ResultMenu::ShowCharacters()
{
    ShowOnly({});
    AnimationSkipButton->Self().SetActive(false);
    Ribbon->SetStyle(_result->IsClear ? "ribbon-gold" : "ribbon-quiet");
    RibbonText->SetText(_result->IsClear ? "クリア！" : "おしい！");
    StageNameCompleted->SetText(_result->Quest->Name);
    const int seconds = _result->ClearTime;
    // 125 seconds read as 02:05. A lost run shows dashes, since its ClearTime may be a marker.
    ClearTime->SetText(_result->IsClear ? Format("{0:D2}:{1:D2}", seconds / 60, seconds % 60) : "--:--");
    TimeRow->SetActive(_result->IsClear);
    const auto& treasures = _result->TreasureHunterResult;
    ClearRankIcon->Self().SetActive(treasures.has_value());
    if (treasures && treasures->Rank() < static_cast<int>(ClearRankSprites.size())) {
        ClearRankIcon->SetPicture(ClearRankSprites[static_cast<std::size_t>(treasures->Rank())]);
    }
    const auto players = _result->IsTutorial ? NamedByHeroes(_result->Participants) : _result->Participants;
    for (std::size_t i = 0; i < PlayerInfos.size(); ++i) {
        PlayerInfos[i]->SetActive(i < players.size());
        if (i >= players.size()) continue;
        PlayerInfos[i]->Show(players[i], _result->IsClear, i == 0);
        if (players.size() == 1) continue;
        // Who has given up isn't listed here, and the others keep their colours.
        const auto place = std::clamp<std::size_t>(HomeHelper::GetPlayerIndex(players[i].Index), i, 3);
        // The clamp keeps the place at least i and at most 3: the second player with index 0 gets
        // colour 1, with index 2 he keeps 2. The bounds hold only while i is no more than 3.
        PlayerInfos[i]->ShowInTeam(HomeHelper::PlayerNameBadgeColor[place], players[i].Mine);
    }
    // Set after ShowOnly and used up by the next page that is shown.
    _isAlone = players.size() == 1;
    if (!_isAlone) return;
    Heroes->Play("Alone");
    const auto bosses = QuestHelper::BossesOf(*_result->Quest);
    if (bosses.empty()) return;
    // Replaces the pose just begun, to make room for the last boss of the quest.
    Heroes->Play("Beside");
    Boss->Show(*bosses.back(), _result->IsClear);
}

// ---- What he got

void ResultMenu::ShowRewards()
{
    ShowOnly(RewardPage);
    ShowRunner();
    TellOfCoins();
    const auto& reply = _result->Respond.QuestResult;
    auto others = reply.QuestMissionRewards;
    others.insert(others.end(), reply.NormalRewards.begin(), reply.NormalRewards.end());
    const auto sequence = Sequence::Make(this);
    // Append and Join let the experience rise while the items appear, so one Complete ends both.
    sequence->Append(RaiseExperience())
        ->Join(ResultRewardDialog->Show("入手アイテム", reply.AdditionalRewards, Rules::Gathered(others)));
    Play(sequence);
    if (reply.AnyOverLimitItem) TellOverLimit();
}

void ResultMenu::ShowRunner()
{
    const auto& state = gv::Instance();
    const auto& favorite = state.GetUserFavoriteCharacter();
    const bool isThere = state.HasUserCharacter(favorite);
    RunnerIcon->SetActive(isThere);
    if (isThere) RunnerIcon->Initialize(state.GetUserCharacter(favorite));
}

// The tutorial and the quests of bosses have no page that tells what has become of them.
void ResultMenu::TellOfCoins()
{
    const auto& reply = _result->Respond.QuestResult;
    // The first operand is widened, so the sum is reckoned in 64 bits and can't overflow as an
    // int.
    const std::int64_t worth = std::int64_t{reply.RedCoinReward} + reply.YellowCoinReward;
    Coins->SetActive(!_hasCoinPage && worth > 0);
    CoinsFound->SetText(FormatNumber(_result->NormalCoin, "N0"));
    RedCoinsFound->SetText(FormatNumber(_result->RedCoin, "N0"));
    CoinsWorth->SetText(Format("+{0:N0}", worth));
}

Ptr<Sequence> ResultMenu::RaiseExperience()
{
    auto& sound = SoundPlayer::Instance();
    const auto before = _result->PlayerLevel.Experience;
    const auto& status = _result->Respond.QuestResult.Status;
    // Without a status in the reply nothing was earned, and the label stays at +0.
    const auto after = status ? std::int64_t{status->EXP} : before;
    const auto earned = after - before;
    // Must come before ShowExperience, which compares with this level; an older, lower value would
    // set off a level-up at the start.
    _result->PlayerLevel.Level = RankAt(before).Level;
    RankUp->SetActive(false);
    ShowExperience(before);
    EarnedExperience->SetText("+0");
    sound.PlaySFX("se_ui_rank_up");
    if (earned > 0) {
        // The last argument is the sound's length over the length of the rise: 3 seconds over 1.5
        // give 2.
        sound.PlaySFX("se_ui_exp_bar_increase", 1, 0, sound.GetSoundLength("se_ui_exp_bar_increase") / TweenTime);
    }
    const auto sequence = Sequence::Make(this);
    sequence->Append(Count<std::int64_t>(this, 0, earned, TweenTime, [this, before](std::int64_t value) {
        EarnedExperience->SetText(Format("+{0:N0}", value));
        ShowExperience(before + value);
        if (value > 0) ScoreTextAnimator::Tick();
    }));
    return sequence;
}

void ResultMenu::ShowExperience(std::int64_t experience)
{
    const auto rank = RankAt(experience);
    // Keeps the new level and compares it with the old one, so a rise from 3 to 4 is celebrated
    // once, however many steps follow within 4. A single step from 3 to 5 is also celebrated once.
    if (rank.Level > std::exchange(_result->PlayerLevel.Level, rank.Level)) {
        SoundPlayer::Instance().PlaySFX("se_ui_rank_up");
        PlayerInfos.front()->PlayAnimation();
        RankUp->SetActive(false);  // each rises anew
        RankUp->SetActive(true);
    }
    RankText->SetText(rank.Level);
    ToNextRankText->SetText(rank.Length > 0 ? EtcHelper::ProgressText(rank.Done, rank.Length) : "最高レベル");
    NextRankGauge->SetValue(rank.Share());
}

void ResultMenu::TellOverLimit()
{
    MessageBox::Confirm("確認", "所持上限の為、メールボックスに送付しました").Subscribe().AddTo(this);
}

void ResultMenu::ShowMultiBonus()
{
    ShowOnly(ScoreRewardPage);
    // Borrows the page and dialog of the score rewards, under its own title.
    Play(ScoreRewardDialog->Show("マルチボーナス", {}, _result->Respond.QuestResult.MultiBonusRewards));
}

void ResultMenu::ShowCoins()
{
    ShowOnly(CoinPage);
    _hasCoinPage = true;
    const auto& reply = _result->Respond.QuestResult;
    const std::int64_t total = std::int64_t{reply.RedCoinReward} + reply.YellowCoinReward;
    NormalCoinCount->SetText(Times(_result->NormalCoin));
    RedCoinCount->SetText(Times(_result->RedCoin));
    NormalCoinReward->SetText(Times(reply.YellowCoinReward));
    RedCoinReward->SetText(Times(reply.RedCoinReward));
    TotalCoinReward->SetText(Times(0));
    CoinGroup->SetActive(reply.IsConsumedToken);
    NonCoinRewardText->Self().SetActive(!reply.IsConsumedToken);
    // The label already reads zero, so there is nothing to count up.
    if (total == 0) return;
    const auto sequence = Sequence::Make(this);
    sequence->AppendInterval(0.2f)->Append(Count<std::int64_t>(this, 0, total, TweenTime, [this](std::int64_t value) {
        TotalCoinReward->SetText(Times(value));
        ScoreTextAnimator::Tick();
    }));
    Play(sequence);
}

void ResultMenu::ShowChallenges()
{
    ShowOnly(ChallengePage);
    // Cleared first, so that the number of children matches the count.
    DestroyChildren(*ChallengeContentsParent);
    for (int i = 0; i < _result->ChallegneCount; ++i) {
        TemplateFactory::Clone(*ChallengeContentTemplate, {.parent = ChallengeContentsParent.Get()});
    }
    ChallengeCountText->SetText(Format("{0,2}/{1,2}", _result->ChallegneCount, _result->ChallengeMax));
}

// ---- What he is told

// About what he lost by. Whoever has just begun knows neither other leaders nor what gold is for.
void ResultMenu::ShowAdvice()
{
    constexpr int noTimeLeft = -2;
    std::vector<std::string> subjects{Own<Losses>().Worst(), _result->Quest->BossEnemyID};
    // The braced list copies subjects[0] before the vector is replaced. The order of these lines
    // is a ranking: running out of time outdoes the tutorial, which outdoes the usual pair.
    if (_result->IsTutorial) subjects = {"Beginning", subjects[0]};
    if (_result->ClearTime == noTimeLeft) subjects = {"Time"};
    const auto scene =
        _result->IsBossBattle ? Models::TipsSceneID::DefeatAtBoss : Models::TipsSceneID::DefeatBeforeBoss;
    TipsUI::ShowAdvice(scene, subjects)
        .Subscribe([this](const Ref<TipsUI>& tips) { GoOnAfter(tips->OnClose().ToUnit()); })
        .AddTo(this);
}

void ResultMenu::ShowTutorialEnd()
{
    ShowOnly({});
    const auto window = TemplateFactory::Clone<ImageInfoWindow>("Templates/UI/ImageInfoWindow");
    window->Initialize({Sprite{"tips_tutorialEnd.png"}},
                       "はじめての鐘が、鳴りました。\nつぎは、名前を教えてください。");
    window->SetCaption("おつかれさま！");
    window->Open().Subscribe().AddTo(this);
    GoOnAfter(window->OnClose().ToUnit());
}

// Who has closed the last window has nothing left to see here.
void ResultMenu::GoOnAfter(const Stream<Unit>& closed)
{
    // Goes through the same ButtonBlock as the buttons. From Advice and TutorialEnd, Next leads to
    // BackToHome, so closing the window leaves the result.
    closed.Subscribe([this](Unit) { ButtonBlock().Run({[this] { return Next(); }}); }).AddTo(this);
}

}
