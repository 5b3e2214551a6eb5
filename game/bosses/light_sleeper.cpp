#include <algorithm>
#include <functional>
#include <utility>

#include "engine/rx/time.h"
#include "engine/scenery/world_figure.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/bosses/interlude.h"
#include "game/bosses/weakness_point.h"
#include "game/motions/skeleton_animation_controller.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

// Whoever is quiet while more than one of his shields stands, and until his trick is over, lulls who sleeps on him. He
// is so relieved that a shield falls, but never the last one. Only noise before he begins with that spoils it.
class ThanksForQuiet {
public:
    using LendsItsFields = void;

    void Count(const Ref<BossCustomizableBehaviour>& boss, bool isQuiet, std::function<void()> begins)
    {
        const bool counts = QuietTime > 0 && isQuiet && !_thanking.IsRunning() && boss->Shields().Spare();
        _quiet = counts ? _quiet + Time().delta : 0;
        if (!counts || _quiet < QuietTime) return;
        _quiet = 0;
        const Stream<Unit> thanks = PlayInterlude(boss, 0, RelievedMotion, [this, boss, begins] {
            boss->Shields().DropGuard();
            begins();
            _gift = Timer(ReliefTime).Subscribe([boss](std::int64_t) {
                if (const auto shield = boss->Shields().Spare()) shield->ForceAddValue(shield->Left());
            });
        });
        _thanking = thanks.Subscribe([](Unit) {});
    }
    void Spoil()
    {
        _quiet = 0;
        _thanking.Clear();
    }

private:
    float QuietTime = 0;         // before his shields that he thanks for; 0: none
    std::string RelievedMotion;  // with this,
    float ReliefTime = 0;        // and so long into it a shield falls
    float _quiet = 0;            // seconds
    SerialSubscription _thanking, _gift;
};

// Somebody sleeps on him, but lightly. A hero's skill is loud, and so is who gets struck. The first time it opens one
// eye and listens; the next time it is awake, and he must hush it before he does anything else. That is the party's
// moment: his shields stand meanwhile. Then it sleeps again. From far away, and before he has shown what he does and
// what he keeps for last, it only listens. Where his hushing doesn't help it stays awake until it has been quiet for an
// AwakeTime.
class LightSleeper final : public BrindleBehaviour {
private:
    void OnStart() override
    {
        _figure = GetInParent<WorldFigure>();
        _asleep = _figure->Figure;
        RunCoordinator::Instance()
            .Events.DamageEvent.Filter([](const InGameEvents::DamageEventParam& hit) { return hit.Damage > 0; })
            .Subscribe([this](const InGameEvents::DamageEventParam&) { Hear(StruckMotion); })
            .AddTo(this);
    }
    void OnUpdate() override
    {
        const bool wasLoud = std::exchange(_isLoud, IsLoud());
        if (_isLoud && !wasLoud) Startle();
        if (wasLoud && !_isLoud) Hear(SkillMotion);
        if (_staysAwake) Calm();
        if (IsDozing()) return _thanks.Spoil();
        _thanks.Count(GetInParent<BossCustomizableBehaviour>(), !_isLoud && !_isAwake, [this] { Sleep(); });
    }

    // Whoever sleeps himself neither thanks nor hushes anybody.
    bool IsDozing() const
    {
        const auto track = GetInParent<SkeletonAnimationController>()->CurrentTrack().Value();
        return track && std::ranges::count(DozingMotions, track->name) > 0;
    }

    static bool IsLoud()
    {
        return std::ranges::any_of(RunCoordinator::Instance().Players(), [](const auto& party) {
            return party && party->CurrentCharacter().IsActivatingSkill().Value();
        });
    }

    // An eye opens at once. What comes of it waits until the hero can step aside again.
    void Startle()
    {
        _thanks.Spoil();
        if (!_isAwake) Show(ListeningFigure);
    }

    void Hear(const std::string& motion)
    {
        _thanks.Spoil();
        const auto boss = GetInParent<BossCustomizableBehaviour>();
        _calm = 0;
        if (!boss || _isAwake) return;
        const bool isNear = boss->CurrentState().Value() == BehaviourState::Infight;
        const bool minds = isNear && boss->Tricks().HasBegun() && !boss->Tricks().IsToOpenMad() && !IsDozing();
        if (!std::exchange(_listens, true) || !minds) return Show(ListeningFigure);
        _isAwake = true;
        Show(AwakeFigure);
        const bool sings = _times % 2 == 1 && !LullabyMotion.empty();
        const Stream<Unit> hushing = PlayInterlude(boss, 0, sings ? LullabyMotion : motion, [=, this] {
            ++_times;
            _staysAwake = AwakeTime > 0;
            if (Awake) Awake->SetActive(_staysAwake);
            _open = Timer(sings ? LullabyTime : 0).Subscribe([boss](std::int64_t) { boss->Shields().DropGuard(); });
        });
        _hushing = hushing
                       .Finally([this] {
                           if (!_staysAwake) Sleep();
                       })
                       .Subscribe([](Unit) {});
    }

    // Away from the party it sleeps at once.
    void Calm()
    {
        const bool isNear = GetInParent<BossCustomizableBehaviour>()->CurrentState().Value() == BehaviourState::Infight;
        _calm = _isLoud || _hushing.IsRunning() ? 0 : _calm + Time().delta;
        if (!isNear || _calm >= AwakeTime) Sleep();
    }

    void Sleep()
    {
        _isAwake = _listens = _staysAwake = false;
        if (Awake) Awake->SetActive(false);
        Show(_asleep);
    }

    void Show(const std::string& drawn)
    {
        if (_figure && !drawn.empty()) _figure->Figure = drawn;
    }

    std::string SkillMotion, StruckMotion;
    std::string LullabyMotion;                          // every second time instead, if there is one
    float LullabyTime = 0;                              // of it, until his last shield may break
    float AwakeTime = 0;                                // of quiet, until it sleeps again; 0: he hushes it well
    Ref<Entity> Awake;                                  // what one sees until then
    std::vector<std::string> DozingMotions;             // in which he sleeps as well
    std::string ListeningFigure, AwakeFigure, _asleep;  // how he is drawn meanwhile
    Ref<WorldFigure> _figure;
    int _times = 0;
    bool _isLoud = false, _listens = false, _isAwake = false, _staysAwake = false;
    float _calm = 0;  // seconds
    ThanksForQuiet _thanks;
    SerialSubscription _hushing, _open;
};

FIELDS(ThanksForQuiet, QuietTime, RelievedMotion, ReliefTime)
FIELDS(LightSleeper, SkillMotion, StruckMotion, LullabyMotion, LullabyTime, AwakeTime, Awake, DozingMotions,
       ListeningFigure, AwakeFigure, _thanks)

}
