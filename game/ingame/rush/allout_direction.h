#pragma once

#include <optional>

#include "engine/animation/staging.h"
#include "engine/scenery/camera_rig.h"
#include "framework/app/unique_component.h"
#include "game/ingame/rush/rush_manner.h"
#include "game/player/player_controller.h"
#include "game/run/in_game_events.h"

namespace engine {
class Animator;
class ImpulseSource;
class ParticleRenderer;
class ParticleSystem;
class Timeline;
class WorldFigure;
}

namespace Orvane {

class BossRushFinishDirection;
class BossRushWindow;
class DuskSky;
class EnemyController;
class RushFinery;
class RushFriends;
class RushStartPartDirection;
class RushGift;
class RushWonder;
class TapRings;

ENUM(AlloutRushState, Start = 0, Rush = 1, Finish = 2, End = 3)

// The great moment of a boss fight: all his shields are broken, and the whole team rushes at him.
//
//     Start   staged by a timeline: dusk falls, who rushes is announced, they leap at the boss
//     Rush    each member taps as fast as he can; one last tap lets fall what then hangs over the boss
//     Finish  when all have: the sum is counted up, the boss takes it at one blow, under white light
//     End     when all have seen that: the run goes on; or, if the boss fell, it waits for the next act to close it
//
// Only the first one on a boss whom one hasn't met before is announced. Later ones are shorter, and each tap does more.
// The one that fells him gets the time of the first: it is the greatest of all, and so is its sum. That tells what was
// tapped: neither how much he had left, nor how many rushes it took.
// Every few taps one more thing is hung on him; if all of it hangs in time, what falls on him is bigger, for the same
// damage. How he is thrown about, what flies off him and what falls on him at the end may be his own, and is another in
// each.
//
// Every member stages it by himself. What they tell each other are their damage and how far they are; the host alone
// hurts the boss. Who leaves, or isn't heard of for long, holds nobody up.
class AlloutDirection : public UniqueComponent<AlloutDirection>, public MarkerReceiver {
public:
    using RushState = AlloutRushState;

    // When all have come. The two things of the display that give way to it may be none.
    void Initialize(const Ref<Animator>& hud, const Ref<Animator>& letterBox);

    Stream<Unit> Play(InGameEvents::AlloutParameter param);  // a unit when its timeline has ended
    void StopRush();                                         // as if it had never been, from any state
    void HoldTime();                                         // the boss has fallen, by a rush or by a blow
    void Close(bool isEnemyDeath);                           // back to the run
    void CloseFinishDirection() const;
    void SetKnown(bool isKnown) { _isKnown = isKnown; }  // the boss, to whoever plays

    bool IsRush() const { return _isRush; }
    RushState GetRushState() const { return _rushState; }
    const Property<bool>& WasSuspend() const { return _wasSuspend; }  // the boss fell; it waits to be closed
    float GetAttackRateOneTap() const;
    const RushThumb& Thumb() const { return _thumb; }  // what is asked of whoever plays

    // ---- What its timeline asks for
    void OnNotify(const Marker& marker) override;
    void SetOut();
    void MoveToBoss(float progress, float height, float before = 0) const;
    void ReachBoss() const;
    void StartRushTap();
    void DamageBoss();  // once in a rush, whoever comes first

protected:
    void OnUpdate() override;
    void OnEnd() override;

private:
    // ---- All of it, in order
    void Begin(const InGameEvents::AlloutParameter& param);
    Flow<Unit> Finish();
    Flow<Unit> WaitForAll(RushPunState state);
    void EndStaging();
    Flow<Unit> ReturnToRun();

    // ---- Taps
    void ListenToThumbs();
    void Count(const RushBlow& blow, Vector2 at);
    void HangMore(float worth);
    void ShowThumb();
    void TellWhen() const;
    void LearnRelease() const;
    std::string Call() const;  // to whoever taps
    void CountDown();
    void EndTaps(bool isSkipped);
    void StrikeInTurn();
    void Strike(const PlayerController& player);
    void Answer(int taps) const;
    float Pitch() const;  // of a tap
    void StrikeAt(float x) const;
    void ThrowAbout();
    void HangWonder();
    void LetFall();
    void RaiseWonder();

    // ---- What one sees
    void ChangeCamera(int index, BlendStyle style);
    void RestoreCamera();
    void TipCamera();
    void ReturnCamera();
    void RestoreBlend();
    void SetDusk(bool isDusk);
    void ClearView();
    Ref<RushWonder> NextWonder() const;
    Ref<RushGift> Gift() const;
    const RushManner& Manner() const;
    const RushManner::Bout& Bout() const;
    void MakeDrawings() const;
    void ShowIcons(bool areShown) const;
    Vector3 StandOf(std::size_t place, std::size_t count) const;  // of somebody who strikes the boss

    static constexpr int Greatest = 2;  // rushes on him after which a tap does the most
    bool IsLater() const { return _rushes > 0; }
    float TapSeconds() const { return IsLater() && !_isLast ? LaterTapTime * Longer() : TapTime; }
    float Longer() const;  // than usual, a later one
    Ref<EnemyController> Boss() const;
    int BossHP() const;            // 0 also when there is none
    int Damage() const;            // that he will take
    float Weariness() const;       // what he takes for one that was dealt
    int Feat() const;              // what all have done, as they are told
    int KeptLife() const;          // that no rush takes for now
    bool Fells(int damage) const;  // nobody fights on with an empty bar
    void GoOnToTheLast();

    // ---- What content sets; all times are seconds
    Ref<Timeline> Director;
    Ref<Timeline> Again;  // directs the later ones
    Ref<RushStartPartDirection> StartPart;
    Ref<Orvane::BossRushWindow> BossRushWindow;
    Ref<BossRushFinishDirection> FinishDirection;
    std::vector<Ref<VirtualCamera>> Cameras;
    Ref<VirtualCamera> FinishCamera;
    Ref<ImpulseSource> AlloutShakeSource;
    Ref<Entity> BoccoEffect;     // at the boss while all strike him
    Ref<ParticleRenderer> Bits;  // that fly off him at each blow
    Ref<TapRings> Rings;
    Ref<RushFinery> Finery;
    Ref<RushFriends> Friends;
    Ref<ParticleSystem> Cheer;  // when all hung on him
    Ref<RushWonder> FinishWonder;
    Ref<DuskSky> Dusk;
    float TapTime = 3;
    float LaterTapTime = 1.83f;
    float SeeTime = 1;             // at most, before the first ones begin: until somebody does as the hand shows
    float addTapTime = 0.6f;       // for the last tap; without one it falls by itself
    float LastTapLock = 0.25f;     // of that, so that it isn't one of those before
    float ChangeShakeTime = 1.5f;  // before they end
    float DestroyTapEffectTime = 0.7f;
    Vector2 RandamPositionRate{0.62f, 0.36f};
    int LimitTapAmount = 50;
    int SkipTapAmount = 8;
    float AttackRateOneTap = 0.5f;
    float RateGrowth = 1.9f;  // from one rush on a boss to the next
    float StartFinishTime = 0.03f;
    float FinishWindowTime = 0.28f;     // from there to the team's sum,
    float FinishFadeStartTime = 0.78f;  // from that to the white light,
    float LaterFadeStartTime = 0.62f, LastFadeStartTime = 1.15f;
    float FinishFadeInTime = 0.25f;  // which comes in this time
    float FinishFadeOutTimeLiveBoss = 0.45f;
    float FinishCameraRotateTime = 0.4f;
    float RetunrGameCameraTime = 0.5f;
    BlendStyle ReturnGameCameraStyle = BlendStyle::EaseInOut;
    float CanAttackTime = 0.2f;
    float FinishRushRoundPlayerSpeed = 3;
    float LongestWait = 3;  // for somebody whose taps aren't over when all others' are

    Ref<Animator> _hud, _letterBox;
    bool _isRush = false;
    bool _isRushTap = false;
    bool _hasDealt = false;
    std::vector<Ref<PlayerController>> _awaited;  // by the others, before the rush goes on
    RushState _rushState = RushState::Start;
    Property<bool> _wasSuspend{false};
    Vector3 _alloutTargetPosition;
    std::vector<Vector3> _setOut;  // where each member's hero began his leap
    Ref<EnemyController> _struck;  // by the last rush
    int _rushes = 0;               // on him before this one
    Ref<WorldFigure> _bossFigure;
    Ref<RushWonder> _wonder;          // of this rush
    std::vector<Ref<Entity>> _taken;  // out of the view
    BeatenBoss _beaten;
    bool _isKnown = false;

    int _taps = 0;
    float _worth = 0;  // of them, for what hangs on him
    RushThumb _thumb;
    int _finger = 0;  // that came down last
    Vector2 _touched;
    int _rushDamage = 0;     // of the own taps
    bool _isLast = false;    // they have felled him,
    bool _isDoomed = false;  // and it was clear before the first tap
    float _progressTime = 0;
    float _toSee = 0;        // seconds left for that
    float _sinceStrike = 0;  // of the others

    Ref<VirtualCamera> _targetCamera;
    int _targetCameraPriority = 0;
    std::optional<float> _blendTime;  // of the run's camera, while the rush has its own
    bool _isDusk = false;
    SerialSubscription _course;  // what comes after the taps, or the way back
    Life _tapping;
};

}
