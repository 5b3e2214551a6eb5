#include <algorithm>
#include <utility>
#include <vector>

#include "engine/rx/time.h"
#include "engine/scenery/world_figure.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/bosses/boss_lines.h"
#include "game/bosses/interlude.h"
#include "game/bosses/kaerazu/first_thing.h"
#include "game/bosses/rush_wonder.h"
#include "game/enemies/ai/customizable_behaviour.h"
#include "game/enemies/enemy_controller.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"
#include "game/sound/sfx_param.h"

namespace Orvane {

// A light that a boss carries. The skill of a hero of water puts it out at once, whatever he does. He begins nothing
// new then; as soon as he has ended what he does, he sees it, and has nothing else in mind until it burns again: not
// even his shields. From far away he comes for it, so that whoever has let it rain finds them before him: only there
// does he say what he thinks of it, and only then does the time count.
//
// The last shield breaks when he has said what he thinks of it, but not before he has done something since the last
// rush: else nobody would ever see what. Then it stays dark for the whole rush.
//
// What comes down on him in his first rush blows it out, too; so if it was out before, it burns again first. He sits
// there in the dark for a moment then, and the last of it goes out only when he leaves.
//
// As soon as he has lit it again he first does what is named under Back: nobody strikes him in peace for long because
// of some rain. After such a rush he does what he does after any other.
class Candle final : public BrindleBehaviour {
private:
    void OnUpdate() override
    {
        const bool rainedBefore = std::exchange(_rains, Rains());
        if (_rains && !rainedBefore && !_isOut) _seeing = SeeIt().Subscribe([](Unit) {});
        const auto boss = GetInParent<BossCustomizableBehaviour>();
        if (!boss) return;
        if (boss->EnemyController().IsDead()) return LeaveLast();
        const bool isStunned = boss->CurrentState().Value() == BehaviourState::Stun;
        if (_isTold && (isStunned || boss->Tricks().HasPlayed())) {
            _isTold = false;
            _spared = {};
        }
        if (isStunned && !_isOut && Blow && Blow->IsDown()) BeBlownOut();
        if (isStunned && _isOut && !_staysOut) BeRushed(boss);
        _wasRushed |= std::exchange(_isRushed, isStunned) && !isStunned;
    }

    void BeBlownOut()
    {
        _isOut = true;
        First->Wait(true);
        _lit = std::exchange(Get<WorldFigure>()->Figure, OutFigure);
        PlaySFX(OutSFXParam, life);
    }

    // Also who was rushed in the dark is seen to have a last bit of it.
    void LeaveLast()
    {
        const auto figure = Get<WorldFigure>();
        if (figure->Figure == OutFigure) figure->Figure = _lit;
    }

    // In the dark, unless the rain hasn't come down yet.
    void BeRushed(Ref<BossCustomizableBehaviour> boss)
    {
        _staysOut = Get<WorldFigure>()->Figure == OutFigure;
        for (auto* running : {&_seeing, &_again, &_told}) running->Clear();
        if (!_staysOut) return;
        _seeing = LightAfterRush(boss).Subscribe([](Unit) {});
        if (Blow && !Blow->IsDown() && !_wasRushed) _again = LightForBlow(boss).Subscribe([](Unit) {});
    }

    Flow<Unit> LightForBlow(Ref<BossCustomizableBehaviour> boss)
    {
        co_await Timer(BlowLitTime);
        if (!boss || boss->CurrentState().Value() != BehaviourState::Stun) co_return;
        _seeing.Clear();
        _isOut = _staysOut = false;
        First->Wait(false);
        Light(RushFlare);
    }

    void Light(const Ref<Entity>& flare)
    {
        Get<WorldFigure>()->Figure = _lit;
        PlaySFX(LitSFXParam, life);
        if (flare) flare->SetActive(false);
        if (flare) flare->SetActive(true);
    }

    Flow<Unit> LightAfterRush(Ref<BossCustomizableBehaviour> boss)
    {
        while (boss && boss->CurrentState().Value() == BehaviourState::Stun) co_await NextFrame();
        if (boss) boss->Distract(true);
        Hush(true);
        _isOut = _staysOut = false;  // whoever lets it rain now is first
        co_await Timer(RelightTime);
        if (!boss || boss->EnemyController().IsDead()) co_return;
        Light(Flare);
        _isTold = false;
        boss->Distract(false);
        First->Wait(false);
        co_await Timer(HeardTime);
        Hush(false);
    }

    // He says what he thinks of a rush when it burns again.
    static void Hush(bool isDark)
    {
        for (const auto& speech : World::Current().FindAll<BossSpeech>()) speech->Wait(isDark);
    }

    Flow<Unit> SeeIt()
    {
        const Scoped end(Subscription::Of([] { Hush(false); }));
        const bool burnsAgain = co_await GoOut();
        if (!burnsAgain) co_return;
        _isTold = false;
        First->Wait(false);
        First->Do(Back);
        _spared = {};  // from now on that sees to it
    }

    static bool Rains()
    {
        return std::ranges::any_of(RunCoordinator::Instance().Players(), [](const auto& party) {
            return party && party->IsUsingSkill() &&
                   party->CurrentCharaAttribute().Value() == Models::Attributes::Water;
        });
    }

    // Whether he has lit it again himself.
    Flow<bool> GoOut()
    {
        _isOut = true;
        First->Wait(true);
        const auto boss = GetInParent<BossCustomizableBehaviour>();
        const auto figure = Get<WorldFigure>();
        if (figure->Figure != OutFigure) _lit = figure->Figure;
        const auto burn = [this, boss, figure, lit = _lit](bool burns) {
            if (figure) figure->Figure = burns ? lit : OutFigure;
            _defenceless = burns || !boss ? Scoped() : boss->Shields().BeDefenceless();
            _offBalance = burns || !boss ? Scoped() : boss->Shields().BeOffBalance(DarkBlows);
        };
        const Scoped end(Subscription::Of([this, burn] {
            _isOut = _staysOut;
            if (First) First->Wait(_staysOut);
            if (!_staysOut) burn(true);
            _defenceless = {};
            _offBalance = {};
            _isTold = true;
        }));
        _spared = boss->Shields().SpareLast();
        _isTold = false;
        const Scoped out(Timer(FallTime).Subscribe([this, burn](std::int64_t) {
            burn(false);
            PlaySFX(OutSFXParam, life);
            for (const auto& speech : World::Current().FindAll<BossSpeech>(false)) speech->FallSilent();
        }));
        const auto& motion = Motions[static_cast<std::size_t>(_times) % Motions.size()];
        const double began = Time().game;
        const Scoped minded(Subscription::Of([boss] {
            if (boss) boss->Distract(false);
        }));
        // What he has begun in his anger comes to its end first.
        while (boss && boss->CurrentState().Value() == BehaviourState::Anger && Time().game < began + AngerTime) {
            boss->Distract(true);
            co_await NextFrame();
        }
        if (!boss) co_return false;
        const double near = Time().game;
        const int before = _times;
        // On his way he doesn't lose his temper, not even over the blow of that skill: he'd forget his candle.
        if (boss->CurrentState().Value() == BehaviourState::Outrange) _defenceless = boss->Shields().BeDefenceless();
        boss->ComeNear();
        while (boss && !boss->IsInReach() && Time().game < near + ComeTime) {
            boss->Distract(!boss->IsNear());  // he may have had something else in mind, and wouldn't walk
            co_await NextFrame();
        }
        if (!boss) co_return false;
        const float left = SeeTime - static_cast<float>(Time().game - began);
        co_await PlayInterlude(boss, std::max(0.0f, left), motion, [this, boss, burn, motion] {
            ++_times;
            const float dark = boss->MotionController()->GetActionDuration(motion) - FlareTime;
            _again = Timer(dark).Subscribe([burn](std::int64_t) { burn(true); });
            _told = Timer(ToldTime).Subscribe([this](std::int64_t) { _isTold = true; });
        });
        co_return boss&& _times > before && !_staysOut;
    }

    std::vector<std::string> Motions{""};  // in turn
    SFXParam OutSFXParam, LitSFXParam;
    std::string OutFigure, _lit;
    Ref<Entity> Flare;      // when he has lit it again after a rush,
    Ref<Entity> RushFlare;  // and in one
    Ref<FirstThing> First;
    Ref<EnemySkillAction> Back;
    Ref<RushWonder> Blow;      // what blows it out in a rush
    float FallTime = 0.4f;     // from a skill's beginning until its rain is there,
    float SeeTime = 0.9f;      // and until nobody looks at the skill any more
    float ComeTime = 1.4f;     // at most, from far away,
    float AngerTime = 4;       // and out of his anger
    float FlareTime = 0.6f;    // of its motions: so long before they end it burns again
    float ToldTime = 1.3f;     // and so long after they begin everybody has read what he says
    float RelightTime = 0.4f;  // after a rush
    float BlowLitTime = 1.9f;  // in his first rush: now all look at him
    float HeardTime = 0.35f;   // until he says anything after that
    float DarkBlows = 2;       // how often each counts on his shields while it is out
    int _times = 0;
    bool _rains = false, _isOut = false;
    bool _isRushed = false, _wasRushed = false;
    bool _isTold = false;    // what he thinks of it
    bool _staysOut = false;  // he is rushed in the dark
    Scoped _spared, _defenceless, _offBalance;
    SerialSubscription _seeing, _again, _told;
};

FIELDS(Candle, Motions, OutSFXParam, LitSFXParam, OutFigure, First, Flare, Back, FallTime, SeeTime, ComeTime, AngerTime,
       FlareTime, ToldTime, RelightTime, HeardTime, DarkBlows, Blow, RushFlare, BlowLitTime)

}
