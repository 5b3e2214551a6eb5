#include "game/run/timeline_kinds.h"

#include "engine/animation/particle_system.h"
#include "engine/core/numbers.h"
#include "engine/scenery/camera_rig.h"
#include "engine/scenery/scenic.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/graphic.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/enemy_manager.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"
#include "game/run/time_scaler.h"
#include "game/sound/sound_player.h"

namespace Orvane {

FIELDS(TimeScaleClip, Start, End)
FIELDS(CameraRigDollyPositionClip)
FIELDS(CameraRigZoomClip, Start, End)
FIELDS(ImageColorClip, StartColor, EndColor)
FIELDS(FadeTimelineAsset, FadeType)
FIELDS(TransformMoveToClip, LocalPosition, PlaybackState)
FIELDS(TransformRotateToClip, LocalRotation, PlaybackState)
FIELDS(TimeScaleChangeMarker, Scale)
FIELDS(PlayerControllFobidMarker, IsForbid)
FIELDS(VisibilityMarker, IsVisible)
FIELDS(PlayBossVoiceMarker)
FIELDS(ShotSESignal, SEName, StopSEName)
FIELDS(BossActionSpeedChangeMarker, Speed)
FIELDS(PlayerActionSpeedChangeMarker, Speed)
FIELDS(CharacterActionSignal, PlayerIndex)
FIELDS(InGameEvents::FadeParameter, FadeColor, FadeInTime, FadeOutTime)
FIELDS(FlashSignal, Param)
FIELDS(RunMarkerReceiver)

namespace {

[[maybe_unused]] const bool areKnown =
    AddKind<ClipBehaviour, TimeScaleClip>("TimeScaleClip") &&
    AddKind<ClipBehaviour, CameraRigDollyPositionClip>("CameraRigDollyPositionClip") &&
    AddKind<ClipBehaviour, CameraRigZoomClip>("CameraRigZoomClip") &&
    AddKind<ClipBehaviour, ImageColorClip>("ImageColorClip") &&
    AddKind<ClipBehaviour, FadeTimelineAsset>("FadeTimelineAsset") &&
    AddKind<ClipBehaviour, TransformMoveToClip>("TransformMoveToClip") &&
    AddKind<ClipBehaviour, TransformRotateToClip>("TransformRotateToClip") &&
    AddKind<Marker, TimeScaleChangeMarker>("TimeScaleChangeMarker") &&
    AddKind<Marker, PlayerControllFobidMarker>("PlayerControllFobidMarker") &&
    AddKind<Marker, VisibilityMarker>("VisibilityMarker") &&
    AddKind<Marker, PlayBossVoiceMarker>("PlayBossVoiceMarker") && AddKind<Marker, ShotSESignal>("ShotSESignal") &&
    AddKind<Marker, BossActionSpeedChangeMarker>("BossActionSpeedChangeMarker") &&
    AddKind<Marker, PlayerActionSpeedChangeMarker>("PlayerActionSpeedChangeMarker") &&
    AddKind<Marker, CharacterActionSignal>("CharacterActionSignal") && AddKind<Marker, FlashSignal>("FlashSignal");

float Between(float start, float end, float share) { return start + (end - start) * Clamp01(share); }

// What the clip is meant for, if it is there.
template<class T> Ref<T> On(const ClipBehaviour::Moment& moment)
{
    return moment.object ? moment.object->Get<T>() : Ref<T>();
}

}

// ---- Clips ----

void TimeScaleClip::OnFrame(const Moment& moment) { TimeScaler::SetInGameSpeed(Between(Start, End, moment.share)); }
void TimeScaleClip::OnEnd(const Moment&) { TimeScaler::SetInGameSpeed(1); }

void CameraRigDollyPositionClip::OnFrame(const Moment& moment)
{
    if (const auto camera = On<VirtualCamera>(moment)) camera->PathPosition = Clamp01(moment.share);
}

void CameraRigZoomClip::OnFrame(const Moment& moment)
{
    if (const auto camera = On<VirtualCamera>(moment)) camera->Width = Between(Start, End, moment.share);
}

void ImageColorClip::OnFrame(const Moment& moment)
{
    if (const auto image = On<Graphic>(moment)) image->SetColor(Lerp(StartColor, EndColor, Clamp01(moment.share)));
}

void FadeTimelineAsset::OnFrame(const Moment& moment)
{
    const float share = Clamp01(moment.share);
    if (const auto group = On<CanvasGroup>(moment))
        group->SetAlpha(FadeType == TimelineFadeType::FadeOut ? 1 - share : share);
}

void TransformMoveToClip::OnStart(const Moment& moment)
{
    _moved = moment.object;
    if (_moved) _before = std::exchange(_moved->place.position, LocalPosition);
}

TransformMoveToClip::~TransformMoveToClip()
{
    if (_moved && PlaybackState == PostPlaybackState::Revert) _moved->place.position = _before;
}

void TransformRotateToClip::OnStart(const Moment& moment)
{
    _turned = moment.object;
    if (!_turned) return;
    _before = _turned->place.rotation;
    _turned->place.rotation = _before * Quaternion::Euler(LocalRotation);
}

TransformRotateToClip::~TransformRotateToClip()
{
    if (_turned && PlaybackState == PostPlaybackState::Revert) _turned->place.rotation = _before;
}

// ---- Marks ----

void ShotSESignal::Play() const
{
    RunCoordinator::Instance().PlaySFX(SEName);
    if (!StopSEName.empty()) SoundPlayer::Instance().StopSFX(StopSEName);
}

void RunMarkerReceiver::OnNotify(const Marker& marker)
{
    auto& run = RunCoordinator::Instance();
    const auto isLeading = [&run] { return run.Netplay().IsHost(); };
    if (const auto* time = dynamic_cast<const TimeScaleChangeMarker*>(&marker)) {
        TimeScaler::SetInGameSpeed(time->Scale);
    } else if (const auto* control = dynamic_cast<const PlayerControllFobidMarker*>(&marker)) {
        run.PlayerControlForbid(RunHolder::Staging, control->IsForbid);
        control->IsForbid ? run.Pause(RunHolder::Staging) : run.Resume(RunHolder::Staging);
    } else if (const auto* sight = dynamic_cast<const VisibilityMarker*>(&marker)) {
        for (const auto& player : run.Players()) {
            if (player) player->SetVisible(sight->IsVisible);
        }
        for (const auto& thing : World::Current().FindByTag("Liftable")) {
            for (const auto& shown : thing->GetAllInChildren<Scenic>()) shown->SetEnabled(sight->IsVisible);
        }
        for (const auto& effect : World::Current().FindByTag("Effect")) {
            if (const auto particles = effect->GetInChildren<ParticleSystem>())
                sight->IsVisible ? particles->Restart() : particles->Stop();
            for (const auto& shown : effect->GetAllInChildren<Scenic>()) shown->SetEnabled(sight->IsVisible);
        }
    } else if (const auto* sound = dynamic_cast<const ShotSESignal*>(&marker)) {
        sound->Play();
    } else if (dynamic_cast<const PlayBossVoiceMarker*>(&marker)) {
        EnemyManager::Instance().PlayBossVoice(BossVoiceType::StartBattle);
    } else if (const auto* boss = dynamic_cast<const BossActionSpeedChangeMarker*>(&marker)) {
        const auto target = EnemyManager::Instance().Target.Value();
        if (target && isLeading()) target->SetActionSpeed(boss->Speed);
    } else if (const auto* parties = dynamic_cast<const PlayerActionSpeedChangeMarker*>(&marker)) {
        for (const auto& player : run.Players()) {
            if (player && isLeading()) player->SetActionSpeed(parties->Speed);
        }
    } else if (const auto* entry = dynamic_cast<const CharacterActionSignal*>(&marker)) {
        for (const auto& player : run.Players()) {
            if (player && player->MemberIndex() == entry->PlayerIndex) player->Appear();
        }
    }
}

}
