#include "game/ingame/run_display.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/animator.h"
#include "engine/animation/particle_system.h"
#include "engine/core/text.h"
#include "engine/render/theme.h"
#include "engine/rx/combine.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/data/models/character.h"
#include "game/data/models/event.h"
#include "game/data/models/quest.h"
#include "game/ingame/action_skill_cut_in.h"
#include "game/ingame/boss_display.h"
#include "game/ingame/coin_flight.h"
#include "game/ingame/damage_vignette.h"
#include "game/ingame/gauge.h"
#include "game/ingame/life_at_heels.h"
#include "game/ingame/my_player_info.h"
#include "game/ingame/next_step.h"
#include "game/ingame/other_player_info.h"
#include "game/ingame/pause_menu.h"
#include "game/ingame/skill_cut_in_manager.h"
#include "game/ingame/treasure_hunter_mission_text.h"
#include "game/player/character.h"
#include "game/player/leap_guide.h"
#include "game/player/operation.h"
#include "game/player/player_controller.h"
#include "game/run/first_run.h"
#include "game/run/run_coordinator.h"
#include "game/state/gv.h"
#include "game/ui/image_asset.h"

namespace Orvane {

FIELDS(RunDisplay, HpUpdateSpeed, PlayerHpGauge, LifeAtHeels, DamageVignette, Clock, TimeLimit, Coins, Treasures,
       CoinCount, RedCoinCount, CoinIcon, RedCoinIcon, RedCoinParticle, CoinFlight, Score, ScoreCounter, BossUI, Ring,
       Players, SkillCutIns, ActionSkill, ActionSkillBoss, Mission, JumpKey, MoveKeys, OpenHUDAnimation, PauseMenu)

namespace {

constexpr int Pinch = 60;  // seconds that are left when the clock begins to warn

std::string ClockText(int seconds) { return Format("{0:00}:{1:00}", seconds / 60, seconds % 60); }

}

void RunDisplay::Bind(RunCoordinator& run)
{
    _run = &run;
    for (const auto& gauge : {PlayerHpGauge, Ref<Gauge>(LifeAtHeels)}) {
        gauge->Initialize(run.Hp, run.MaxHp, HpUpdateSpeed, 1).AddTo(this);
    }
    CombineLatest<int, int>(run.Hp, run.MaxHp)
        .Subscribe([this](const std::tuple<int, int>& life) {
            const auto [now, most] = life;
            DamageVignette->SetLife(most > 0 ? static_cast<float>(now) / static_cast<float>(most) : 1);
        })
        .AddTo(this);
    BindTime();
    const auto type = gv::Instance().SelectedQuest->Type;
    type == Models::QuestType::TreasureHunter ? BindTreasures() : BindCoins();
    if (type == Models::QuestType::Boss || type == Models::QuestType::TrialTower) BindScore();
    BindPlayers();
    Mission->Initialize(run);
    PauseMenu->Initialize(run);
    Clock->OnClick().SwitchMap([this](Unit) { return PauseMenu->Open(); }).Subscribe().AddTo(this);
    BindKeys();
}

void RunDisplay::Open()
{
    Self().SetActive(true);
    OpenHUDAnimation->Play("HUD");
}

void RunDisplay::ShowBoss(EnemyController& boss)
{
    BossUI->Bind(boss, *_run, HpUpdateSpeed);
    ShowWhoRunsAlone(false);
}

void RunDisplay::HideBoss()
{
    BossUI->Clear();
    ShowWhoRunsAlone(true);
}

// He knows his own name, and what a boss says and counts stands there.
void RunDisplay::ShowWhoRunsAlone(bool isShown) const
{
    if (_run->Players().size() == 1) Players.front()->SetActive(isShown);
}

// ---- Numbers ----

void RunDisplay::BindTime()
{
    _run->TimeLimit.Map([](float left) { return static_cast<int>(std::ceil(left)); })
        .DistinctUntilChanged()
        .Subscribe([this](int seconds) {
            TimeLimit->SetText(ClockText(seconds));
            TimeLimit->SetColor(Theme::Instance().ColorOf(seconds > Pinch ? "white" : "gold"));
        })
        .AddTo(this);
}

void RunDisplay::Count(const Stream<int>& count, const Ref<Label>& label, const Ref<Animator>& icon)
{
    count
        .Subscribe([label, icon, shown = 0](int now) mutable {
            label->SetText(now);
            if (now > std::exchange(shown, now)) icon->Play("Icon");
        })
        .AddTo(this);
}

void RunDisplay::BindCoins()
{
    const auto arrived = [](const Property<int>& all, const Property<int>& missing) {
        return CombineLatest<int, int>(all, missing).Map([](const std::tuple<int, int>& counts) {
            return std::max(std::get<0>(counts) - std::get<1>(counts), 0);
        });
    };
    Count(arrived(_run->Tallies.CoinCount, CoinFlight->Missing(false)), CoinCount, CoinIcon);
    const auto red = arrived(_run->Tallies.RedCoinCount, CoinFlight->Missing(true));
    Count(red, RedCoinCount, RedCoinIcon);
    red.Pairwise()
        .Filter([](const std::pair<int, int>& change) { return change.second > change.first; })
        .Subscribe([this](const std::pair<int, int>&) { RedCoinParticle->Restart(); })
        .AddTo(this);
}

void RunDisplay::BindTreasures()
{
    Coins->SetActive(false);
    Treasures->SetActive(true);
    const auto event = gv::Instance().CurrentTreHunEvent();
    if (!event) return;
    const auto& hunt = event->TreasureHunterEvent;
    const auto& tallies = _run->Tallies;
    const struct {
        const char* place;
        const std::string& item;
        const Stream<int>& count;
    } kinds[] = {{"Large", hunt.GoldItemID, tallies.LargeItemCount},
                 {"Medium", hunt.SilverItemID, tallies.MediumItemCount},
                 {"Small", hunt.BronzeItemID, tallies.SmallItemCount}};
    for (const auto& [place, item, count] : kinds) {
        const auto counter = Treasures->Find(place);
        ImageAsset::LoadAndSet(counter->Find("Image")->Get<Image>(), item + "_icon.png", LoadingSizeRate::Small);
        Count(count, counter->Find("Counter")->Get<Label>(), counter->Find("Image")->Get<Animator>());
    }
}

void RunDisplay::BindScore()
{
    Score->SetActive(true);
    _run->Tallies.Score.Subscribe([this](int score) { ScoreCounter->SetText(Format("{0:00000000,#}", score)); })
        .AddTo(this);
}

// ---- Who runs ----

void RunDisplay::BindPlayers()
{
    for (const auto& player : _run->Players()) {
        const auto index = static_cast<std::size_t>(player->MemberIndex());
        if (index < Players.size()) Players[index]->Bind(*player);
    }
    EveryFrame()
        .Subscribe([this](Unit) {
            if (_run->IsAllCompleted.Value()) return;
            int lane = -1;
            const bool isTogether = std::ranges::all_of(_run->Players(), [&](const auto& player) {
                const int before = player ? std::exchange(lane, player->CurrentLaneIndex()) : lane;
                return before < 0 || before == lane;
            });
            _run->Events.UpdateSynchroCrossStateEvent.Set(isTogether);
        })
        .AddTo(this);
    const auto mine = _run->MyPlayer();
    Ring->Bind(*mine);
    LifeAtHeels->Bind(*mine);
    BindSkills(*mine);
    DashOnToShields(*mine).AddTo(this);
}

// Two taps fire the skill and throw what is carried. With buttons it flies off by itself, near its target.
void RunDisplay::BindSkills(PlayerController& mine)
{
    auto& events = _run->Events;
    const Ref<PlayerController> player = &mine;
    for (const auto& operation : World::Current().FindAll<IOperation>()) {
        operation->SkillTouchEvent
            .Subscribe([this, player](Unit) {
                if (_run->WasRunning.Value() && !_run->IsPause.Value() && player) Ring->ShowPress(false);
            })
            .AddTo(this);
    }
    events.SkillEvent
        .Subscribe([this, player](Unit) {
            if (!_run->WasRunning.Value() || !player) return;
            Ring->ShowPress(true);
            if (Ring->CanFire()) _run->Events.ActivateSkillEvent.OnNext();
            if (!_run->Controls.IsOperationButtonMode()) _run->Events.ActivateThrowEvent.OnNext();
        })
        .AddTo(this);
    for (const auto& character : mine.AllCharacter()) ActionSkill->Prepare(*character);
    mine.OnAction()
        .Subscribe([this, player](ActionType action) {
            if (action == ActionType::ActionSkill) AnnounceSkill(player->CurrentCharacter());
        })
        .AddTo(this);
    // In the first run nobody knows yet what that would be.
    events.PassiveSkillEvent.Filter([](const auto&) { return !IsFirstRun(); })
        .Subscribe([this](const auto& skill) { SkillCutIns->Show(skill); })
        .AddTo(this);
    events.EventSkillEvent.Subscribe([this](const auto& skill) { SkillCutIns->Show(skill); }).AddTo(this);
    events.StartRushAttack.Subscribe([this](const auto&) { SkillCutIns->Clear(); }).AddTo(this);
    events.OnEndQuest.Subscribe([this](bool) { SkillCutIns->Self().SetActive(false); }).AddTo(this);
}

void RunDisplay::AnnounceSkill(const Character& hero)
{
    (_run->IsBossBattle.Value() ? ActionSkillBoss : ActionSkill)->Show(hero);
}

// A key gives way with the touch, also where the party can't do what it says.
void RunDisplay::BindKeys()
{
    using enum InGameEvents::InputDirection;
    JumpKey->SetActive(_run->Controls.IsOperationButtonMode());
    MoveKeys->SetActive(_run->Controls.OperationType() == GameConfig::ControlType::ButtonMove);
    const auto press = [](const Ref<Entity>& key) {
        if (key->IsActive()) key->Get<Animator>()->Play("Pressed");
    };
    _run->Events.JumpEvent.Subscribe([this, press](Unit) { press(JumpKey); }).AddTo(this);
    const auto guide = _run->MyPlayer()->Get<LeapGuide>();
    EveryFrame()
        .Subscribe([guide, light = JumpKey->Find("Lit")](Unit) { light->SetActive(guide && guide->IsNow()); })
        .AddTo(this);
    _run->Events.SwipeEvent
        .Subscribe([this, press](InGameEvents::InputDirection way) {
            if (way == Up) press(MoveKeys->Find("Up"));
            if (way == Down) press(MoveKeys->Find("Down"));
        })
        .AddTo(this);
}

}
