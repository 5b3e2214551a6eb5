#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/rx/time.h"
#include "game/bosses/actions/brew_pieces.h"
#include "game/bosses/actions/perform.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/bosses/weakness_point.h"
#include "game/enemies/actions/line_attack_action.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/ranges/range_settings.h"
#include "game/motions/motion_controller_base.h"

namespace Orvane {

// Something gathers over a boss that will be too much, and from that nobody can flee. But blows on his shields take it
// away piece by piece. Whoever has struck off all of it has stopped him, and so has whoever is through with his
// shields. What is left comes over the party wherever that is: each party answers for itself.
class BrewAction final : public AttackAction {
private:
    Stream<bool> SkillAction(const ActionParam&, const Models::SkillData&) override { return Brew(); }
    Flow<bool> Brew();
    Flow<Unit> Distract(float after);
    Flow<Unit> ComeDown(int left);
    Stream<bool> Strike(int left) const;
    void Compare(int left);
    void End();

    Ref<Entity> Call;                     // what there is to do, said at the beginning
    Ref<Entity> Hurry;                    // and at the end, if there is such a thing
    Ref<EnemySkillAction> Meanwhile;      // from the second time on: then one has to choose
    Ref<AttackAction> Little, Much;       // what comes of it, by how much is left
    Ref<Entity> Almost, Nearer, Farther;  // what he says of it: at first, with less left than the last time, with more
    std::string StoppedActionName;
    std::vector<SFXParam> PieceSFXParams;  // when the first one goes, the second and so on
    float CallTime = 1.6f;                 // that it is said
    float BrewTime = 5;
    float Apart = 0;             // seconds from one that goes to the next: one sees each of them
    int Blows = 22;              // that take all of it away
    bool ChoosesAtOnce = false;  // the first time too, as soon as one knows what there is to do
    float ChoosesAfter = 1.6f;   // then,
    int Lane = -1;               // of players', below the pieces: there one strikes them off. Below 0: anywhere
    BrewPieces _pieces;
    int _begun = 0;
    int _lastLeft = 0;
};

FIELDS(BrewAction, BASE(AttackAction), Call, Hurry, Meanwhile, Little, Much, Almost, Nearer, Farther, StoppedActionName,
       PieceSFXParams, CallTime, BrewTime, Blows, ChoosesAtOnce, ChoosesAfter, Lane, Apart, _pieces)

Flow<bool> BrewAction::Brew()
{
    constexpr float last = 1.3f;
    auto& shields = GetInParent<BossCustomizableBehaviour>()->Shields();
    if (shields.AreStruckThrough()) co_return true;  // over before anybody has seen it
    const bool isNew = ++_begun == 1;
    const Scoped end(Subscription::Of([this] { End(); }));
    shields.DropGuard();  // or nobody could stop him
    const Scoped stay = shields.StayPut();
    const int all = _pieces.Count();
    int left = all, struck = 0;
    Life blows;
    for (const auto& shield : shields.All()) {
        shield->Struck()
            .Subscribe([&](Unit) {
                ++struck;
                if (left > 0) _pieces.ShowBlow(left - 1);
            })
            .AddTo(blows);
    }
    PlayAttackSFX(ActionSFXParam);
    View()->PlayAction(ActionName, 1);
    SerialSubscription meanwhile;
    if (IsOther(Meanwhile) && (!isNew || ChoosesAtOnce)) {
        meanwhile = Distract(isNew ? ChoosesAfter : 0).Subscribe([](Unit) {});
    }
    float next = 0;
    for (float since = 0; left > 0 && (since < BrewTime || struck >= Blows); since += Time().delta) {
        if (shields.AreStruckThrough()) struck = Blows;
        if (Lane >= 0) shields.ComeTo(Lane);
        if (struck >= Blows) meanwhile.Clear();  // nothing of it is left either
        const float share = std::max(0.0f, 1 - static_cast<float>(struck) / static_cast<float>(Blows));
        const float rest = static_cast<float>(all) * share;
        const auto isLate = [&] { return static_cast<float>(left) >= rest + 1; };  // more is struck off than has gone
        while (isLate() && since >= next) {
            const auto gone = static_cast<std::size_t>(all - left);
            if (gone < PieceSFXParams.size()) PlayAttackSFX(PieceSFXParams[gone]);
            _pieces.ShowGone(--left);
            next = since + Apart;
        }
        _pieces.ShowLeft(isLate() ? static_cast<float>(left) : rest, std::min(since / BrewTime, 1.0f), BrewTime);
        Call->SetActive(isNew && since < CallTime);
        if (Hurry) Hurry->SetActive(since > BrewTime - last);
        co_await NextFrame();
    }
    blows.Clear();
    if (left == 0) {
        End();
        co_await PlayAndWait(StoppedActionName, 1);
    } else {
        Compare(left);
        co_await Together({ComeDown(left), Strike(left).ToUnit()});
    }
    co_return true;
}

Flow<Unit> BrewAction::Distract(float after)
{
    co_await Timer(after);
    bool isOver = false;
    const Scoped end(Subscription::Of([this, &isOver] {
        const auto attack = dynamic_cast<AttackAction*>(Meanwhile.Get());
        if (attack && !isOver) attack->CallOff();
    }));
    co_await Perform(*Meanwhile);
    isOver = true;
}

// Where the pieces that have gone free their lanes, the blow has a way for each number of those that are left.
Stream<bool> BrewAction::Strike(int left) const
{
    auto& blow = 2 * left > _pieces.Count() ? *Much : *Little;
    const auto lines = dynamic_cast<const LineAttackAction*>(&blow);
    if (!lines || !_pieces.FreesLanes()) return Perform(blow);
    const auto ways = blow.Self().GetAllInChildren<LineAttackRangeSettingProvider>();
    return Perform(blow, lines->CreateParam(ways.at(static_cast<std::size_t>(left - 1))->Create(LaneMovement())));
}

Flow<Unit> BrewAction::ComeDown(int left)
{
    const float seconds = _pieces.FallsFor();
    for (float since = 0; since < seconds; since += Time().delta) {
        _pieces.Fall(left, since / seconds);
        co_await NextFrame();
    }
    End();
}

void BrewAction::Compare(int left)
{
    const int before = std::exchange(_lastLeft, left);
    if (!Almost || !Nearer || !Farther) return;
    Nearer->SetActive(before > 0 && left < before);
    Farther->SetActive(before > 0 && left > before);
    Almost->SetActive(before == 0 || left == before);
}

void BrewAction::End()
{
    _pieces.Hide();
    Call->SetActive(false);
    if (Hurry) Hurry->SetActive(false);
}

}
