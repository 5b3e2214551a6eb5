#include "game/bosses/slumber.h"

#include <algorithm>

#include "engine/scenery/world_figure.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/motions/skeleton_animation_controller.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(Slumber, Signs, Startled, SignTime, StartledTime, WakingMotions, NoddingFigure, AwakeFigure)

void Slumber::OnStart()
{
    _figure = GetInParent<engine::WorldFigure>();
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
    } else if (_isUp || IsAwake() || boss->CurrentState().Value() != BehaviourState::Infight) {
        Wake(false);
    } else {
        _quiet += Time().delta;
    }
    ShowSigns();
    Nod();
}

bool Slumber::IsFast() const { return _quiet >= SignTime * static_cast<float>(Signs->Children().size()); }

bool Slumber::IsAwake() const { return _figure && _figure->Figure == AwakeFigure; }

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

// What has opened an eye shuts it again. Who hears the noise still knows of it.
void Slumber::Nod()
{
    const bool nods = _quiet >= SignTime, isDrawnSo = _figure->Figure == NoddingFigure;
    if (nods == isDrawnSo) return;
    if (nods) _usual = _figure->Figure;
    _figure->Figure = nods ? NoddingFigure : _usual;
}

}
