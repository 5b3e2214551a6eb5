/*
 * Keeps a count of signs that stands for how deeply something on the boss sleeps. Each skill that
 * begins in a party takes one sign away through Hear, and the last one gone leads to Hush, which
 * may play an interlude that ends in the boss dropping his guard. Show is the one place that sets
 * the count with all that hangs on it, and the end of a stun restores every sign.
 */
#include "game/bosses/slumber.h"

#include <algorithm>
#include <utility>

#include "engine/scenery/world_figure.h"
#include "engine/scenery/world_text.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/bosses/interlude.h"
#include "game/bosses/rush_gift.h"
#include "game/enemies/enemy_controller.h"
#include "game/motions/skeleton_animation_controller.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(Slumber, Signs, AtFirst, Startled, StartledTime, Awake, Thanks, Each, Worth, HushMotion, LullabyMotion,
       LullabyTime, DozingMotions, FiguresByDepth)

void Slumber::OnStart()
{
    _figure = GetInParent<engine::WorldFigure>();
    Show(AtFirst);
    GetInParent<BossCustomizableBehaviour>()
        ->CurrentState()
        .Subscribe([this, wasRushed = false](BehaviourState state) mutable {
            const bool isRushed = state == BehaviourState::Stun;
            Signs->SetActive(!isRushed && state > BehaviourState::Ready);
            Worth->Self().SetActive(Signs->IsActiveSelf());
            Awake->SetActive(!isRushed && IsAwake());
            Thanks->Self().SetActive(isRushed && !IsAwake());
            // The exchange has to run at each change of state, so it stands first. Only the step
            // out of the stun brings the signs back.
            if (std::exchange(wasRushed, isRushed) && !isRushed) Show(Signs->Children().size());
        })
        .AddTo(this);
}

void Slumber::OnUpdate()
{
    if (GetInParent<BossCustomizableBehaviour>()->EnemyController().IsDead()) return Self().SetActive(false);
    const auto& parties = RunCoordinator::Instance().Players();
    const auto loud = static_cast<std::size_t>(std::ranges::count_if(
        parties, [](const auto& party) { return party && party->CurrentCharacter().IsActivatingSkill().Value(); }));
    // Only a rise is heard: from one party with a skill to three calls Hear twice, while a skill
    // that goes on or ends calls nothing.
    for (std::size_t before = std::exchange(_loud, loud); before < loud; ++before) Hear();
}

void Slumber::Hear()
{
    if (IsAwake()) return;
    Show(_left - 1);
    if (IsAwake()) return Hush();
    Startled->SetActive(true);
    // Show has just cleared the former timer, so a second noise is seen for its full time.
    _startled = Timer(StartledTime).Subscribe([this](std::int64_t) { Startled->SetActive(false); });
}

// Who sleeps himself doesn't notice, and who hasn't yet shown what he does goes on with that.
void Slumber::Hush()
{
    const auto boss = GetInParent<BossCustomizableBehaviour>();
    const auto track = GetInParent<SkeletonAnimationController>()->CurrentTrack().Value();
    const bool isDozing = track && std::ranges::count(DozingMotions, track->name) > 0;
    const bool isNear = boss->CurrentState().Value() == BehaviourState::Infight;
    // Hear comes here only with the noise that takes the last sign. If he can't hush then, it
    // isn't tried again before the signs have been restored.
    if (isDozing || !isNear || !boss->Tricks().HasBegun() || boss->Tricks().IsToOpenMad()) return;
    // The first hush is the plain one, the second the lullaby, and so on in turn; without a
    // lullaby motion all are plain.
    const bool sings = _hushes % 2 == 1 && !LullabyMotion.empty();
    _hushing = PlayInterlude(boss, 0, sings ? LullabyMotion : HushMotion, [=, this] {
                   ++_hushes;
                   _open =
                       Timer(sings ? LullabyTime : 0).Subscribe([boss](std::int64_t) { boss->Shields().DropGuard(); });
               }).Subscribe([](Unit) {});
}

void Slumber::Show(std::size_t left)
{
    _left = left;
    const auto& signs = Signs->Children();
    for (std::size_t i = 0; i < signs.size(); ++i) signs[i]->SetActive(i < left);
    // With an Each of 0.1 and three signs left this is 1.3; with none left it is 1.
    Thanks->Times = 1 + Each * static_cast<float>(left);
    Worth->Text = IsAwake() ? "" : Thanks->Sign();
    _startled.Clear();
    Startled->SetActive(false);
    Awake->SetActive(left == 0);
    // Figures are ordered from awake to deepest, and counts beyond the last share it. The list
    // needs at least one entry, or the subtraction wraps round.
    _figure->Figure = FiguresByDepth[std::min(left, FiguresByDepth.size() - 1)];
}

}
