/*
 * Turns the skills that the party starts into signs lost, and the signs left into what is seen and
 * what a rush is worth. OnUpdate hands each newly counted skill to Listen, which waits briefly,
 * then takes a sign through Hear or shows that his own noise has covered it. At zero, Hush runs
 * until the boss has played an interlude, and Comfort starts the action whose laughing faces bring
 * signs back. Only Show changes _left, so text, figure and multiplier follow it together.
 */
#include "game/bosses/gorobe/slumber.h"

#include <algorithm>
#include <utility>

#include "engine/scenery/world_figure.h"
#include "engine/scenery/world_text.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/bosses/interlude.h"
#include "game/bosses/rush_gift.h"
#include "game/enemies/ai/enemy_action.h"
#include "game/enemies/enemy_controller.h"
#include "game/motions/skeleton_animation_controller.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(Slumber, Signs, AtFirst, Startled, Undisturbed, StartledTime, Awake, Thanks, Each, EachAtFirst, Worth,
       HushMotion, LullabyMotion, LullabyTime, Comforter, Laughs, Comforted, DozingMotions, FiguresByDepth)

void Slumber::OnStart()
{
    _figure = GetInParent<engine::WorldFigure>();
    Show(AtFirst);
    GetInParent<BossCustomizableBehaviour>()
        ->CurrentState()
        .Subscribe([this, wasRushed = false](BehaviourState state) mutable {
            const bool isRushed = state == BehaviourState::Stun;
            // Cutting the comfort short runs its Finally, which lets the last shield go and ends
            // the waiting loop in Hush.
            if (isRushed) _comforting.Clear();
            Signs->SetActive(!isRushed && state > BehaviourState::Ready);
            Worth->Self().SetActive(Signs->IsActiveSelf());
            Awake->SetActive(!isRushed && IsAwake());
            Thanks->Self().SetActive(isRushed && !IsAwake());
            // Goes on only when Stun has just been left: the exchange yields the previous value,
            // which must be true while the new one is false.
            if (!std::exchange(wasRushed, isRushed) || isRushed) return;
            _isRocked = true;
            Show(Signs->Children().size());
        })
        .AddTo(this);
}

void Slumber::OnUpdate()
{
    if (GetInParent<BossCustomizableBehaviour>()->EnemyController().IsDead()) return Self().SetActive(false);
    const auto& parties = RunCoordinator::Instance().Players();
    const auto loud = static_cast<std::size_t>(
        std::ranges::count_if(parties, [](const auto& party) { return party && party->IsUsingSkill(); }));
    // Only a rise is heard: from one skill to three calls Listen twice.
    for (std::size_t before = std::exchange(_loud, loud); before < loud; ++before) Listen();
    const auto laughs = [](const Ref<Entity>& face) { return face && face->IsActive(); };
    if (IsAwake() && std::ranges::any_of(Laughs, laughs)) Show(Comforted);
}

void Slumber::DrownOut(float seconds) { _noisyUntil = std::max(_noisyUntil, Time().game + seconds); }

// Whoever is a little early has still met his noise.
void Slumber::Listen()
{
    constexpr float early = 0.3f;
    Timer(early)
        .Subscribe([this, since = Time().game](std::int64_t) {
            // Asked after the delay, because another skill may have taken the last sign meanwhile,
            // and _left - 1 would wrap around below zero.
            if (IsAwake() || !Signs->IsActiveSelf()) return;
            // A skill begun at 10 is judged at 10.3. If his noise began at 10.2 and lasts until
            // 11.2, that isn't before 10, so no sign goes.
            _noisyUntil < since ? Hear() : Stir(Undisturbed);
        })
        .AddTo(this);
}

void Slumber::Hear()
{
    Show(_left - 1);
    if (IsAwake()) {
        _hushing = Hush().Subscribe([](Unit) {});
        return;
    }
    // Must follow Show, which hides both signs and clears their timer.
    Stir(Startled);
}

void Slumber::Stir(const Ref<Entity>& sign)
{
    for (const auto& other : {Startled, Undisturbed}) other->SetActive(false);
    sign->SetActive(true);
    // Replacing the earlier timer keeps it from hiding a sign that has just been shown again.
    _startled = Timer(StartledTime).Subscribe([sign](std::int64_t) { sign->SetActive(false); });
}

// Who sleeps himself doesn't notice before he wakes, and who hasn't yet shown what he does goes on with that.
bool Slumber::Minds(BossCustomizableBehaviour& boss) const
{
    const auto track = GetInParent<SkeletonAnimationController>()->CurrentTrack().Value();
    const bool isDozing = track && std::ranges::count(DozingMotions, track->name) > 0;
    const bool isNear = boss.CurrentState().Value() == BehaviourState::Infight;
    return !isDozing && isNear && boss.Tricks().HasBegun() && !boss.Tricks().IsToOpenMad();
}

Flow<Unit> Slumber::Hush()
{
    if (HushMotion.empty()) co_return;
    const Ref<BossCustomizableBehaviour> boss = GetInParent<BossCustomizableBehaviour>();
    // One hush for each waking: the interlude's callback raises _hushes, which ends the loop.
    // Until then it tries again each frame.
    for (const int before = _hushes; boss && IsAwake() && _hushes == before;) {
        const bool sings = _hushes % 2 == 1 && !LullabyMotion.empty();
        if (Minds(*boss)) {
            co_await PlayInterlude(boss, 0, sings ? LullabyMotion : HushMotion, [=, this] {
                ++_hushes;
                Comfort(boss);
                _open = Timer(sings ? LullabyTime : 0).Subscribe([boss](std::int64_t) { boss->Shields().DropGuard(); });
            });
            // Nothing strikes where it has just been played with.
            for (; boss && _isComforted; co_await NextFrame()) boss->Distract(true);
            if (boss) boss->Distract(false);
        }
        co_await NextFrame();
    }
}

void Slumber::Comfort(Ref<BossCustomizableBehaviour> boss)
{
    if (!Comforter) return;
    _comforting.Clear();  // its end would take along what the next one holds
    // Set before the action starts, so that its Finally still resets both if it ends at once.
    _isComforted = true;
    _spared = boss->Shields().SpareLast();
    _comforting = Comforter->Action(EnemySkillActionParam{}.Pack())
                      .Finally([this] {
                          _isComforted = false;
                          _spared = {};
                      })
                      .Subscribe([](bool) {});
}

void Slumber::Show(std::size_t left)
{
    _left = left;
    const auto& signs = Signs->Children();
    for (std::size_t i = 0; i < signs.size(); ++i) signs[i]->SetActive(i < left);
    // With Each at 0.5 and three signs left this is 1 + 0.5 * 3 = 2.5; with none it is 1.
    Thanks->Times = 1 + (_isRocked ? Each : EachAtFirst) * static_cast<float>(left);
    Worth->Text = IsAwake() ? "" : Thanks->Sign();
    _startled.Clear();
    for (const auto& sign : {Startled, Undisturbed}) sign->SetActive(false);
    Awake->SetActive(left == 0);
    // More signs than figures keep the last one: five signs and three entries give index 2. The
    // list needs at least one entry.
    _figure->Figure = FiguresByDepth[std::min(left, FiguresByDepth.size() - 1)];
}

}
