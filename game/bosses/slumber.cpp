#include "game/bosses/slumber.h"

#include <algorithm>

#include "engine/scenery/world_figure.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/motions/skeleton_animation_controller.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(Slumber, Signs, Startled, SignTime, StartledTime, WakingMotions, NoddingFigure)

void Slumber::OnStart()
{
    _figure = GetInParent<engine::WorldFigure>();
    _usual = _figure->Figure;
    RunCoordinator::Instance()
        .Events.DamageEvent.Filter([](const InGameEvents::DamageEventParam& hit) { return hit.Damage > 0; })
        .Subscribe([this](const InGameEvents::DamageEventParam&) { Wake(true); })
        .AddTo(this);
    GetInParent<SkeletonAnimationController>()
        ->CurrentTrack()
        .Subscribe([this](const MotionTrack::Entry& entry) {
            _isUp = entry && std::ranges::count(WakingMotions, entry->name) > 0;
        })
        .AddTo(this);
}

void Slumber::OnUpdate()
{
    const auto boss = GetInParent<BossCustomizableBehaviour>();
    const bool isLoud = std::ranges::any_of(RunCoordinator::Instance().Players(), [](const auto& party) {
        return party && party->CurrentCharacter().IsActivatingSkill().Value();
    });
    if (isLoud) {
        Wake(true);
    } else if (_isUp || boss->CurrentState().Value() != BehaviourState::Infight) {
        Wake(false);
    } else {
        _quiet += Time().delta;
    }
    ShowSigns();
    Nod();
}

bool Slumber::IsFast() const { return _quiet >= SignTime * static_cast<float>(Signs->Children().size()); }

void Slumber::Wake(bool isStartled)
{
    if (isStartled && _quiet >= SignTime) {
        Startled->SetActive(true);
        _startled = Timer(StartledTime).Subscribe([this](std::int64_t) { Startled->SetActive(false); });
    }
    _quiet = 0;
}

void Slumber::ShowSigns() const
{
    float needed = 0;
    for (auto* sign : Signs->Children()) sign->SetActive(_quiet >= (needed += SignTime));
}

// Who listens or is awake is drawn so by whoever hears the noise.
void Slumber::Nod() const
{
    if (NoddingFigure.empty()) return;
    const bool nods = _quiet >= SignTime;
    if (nods && _figure->Figure == _usual) _figure->Figure = NoddingFigure;
    if (!nods && _figure->Figure == NoddingFigure) _figure->Figure = _usual;
}

}
