#include <algorithm>
#include <cmath>

#include "engine/animation/ease.h"
#include "engine/core/numbers.h"
#include "engine/rx/time.h"
#include "game/bosses/actions/perform.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/bosses/weakness_point.h"
#include "game/enemies/actions/attack_action.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/ranges/enemy_attack_range.h"
#include "game/motions/effect_manager.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

// Something gathers over him that will be too much, and from that nobody can flee. But blows on his shields take it
// away piece by piece. Whoever has struck off all of it has stopped him, and so has whoever is through with his
// shields. What is left comes over the party wherever that is: each party answers for itself.
class BrewAction final : public AttackAction {
private:
    Stream<bool> SkillAction(const ActionParam&, const Models::SkillData&) override { return Brew(); }
    Flow<bool> Brew();
    Flow<Unit> ComeDown(int left);
    Flow<Unit> Distract(float after);
    void ShowLeft(float left, float share) const;
    void ShowBlow(int piece) const;
    void ShowGone(int piece) const;
    void End() const;

    Ref<Entity> Pieces;               // the last goes first
    Ref<Entity> Call;                 // what there is to do, said at the beginning
    Ref<Entity> Hurry;                // and at the end, if there is such a thing
    Ref<Entity> Gone;                 // what one sees where a piece went,
    Ref<Entity> EachGone;             // or a child for each piece
    Ref<EnemySkillAction> Meanwhile;  // from the second time on: then one has to choose
    Ref<AttackAction> Little, Much;   // what comes of it, by how much is left
    std::string StoppedActionName;
    std::vector<SFXParam> PieceSFXParams;  // when the first one goes, the second and so on
    float BrewTime = 5;
    int Blows = 22;              // that take all of it away
    bool ChoosesAtOnce = false;  // the first time too, as soon as one knows what there is to do
    float ChoosesAfter = 1.6f;   // then,
    float Grown = 1.5f;          // a piece at last
    float Sinks = 0;             // so far under them, until he can't carry them any more
    float FallTime = 0.5f;       // in which the rest comes down. 0: it is seen otherwise
    int _begun = 0;
};

FIELDS(BrewAction, BASE(AttackAction), Pieces, Call, Hurry, Gone, EachGone, Meanwhile, Little, Much, StoppedActionName,
       PieceSFXParams, BrewTime, Blows, ChoosesAtOnce, ChoosesAfter, Grown, Sinks, FallTime)

Flow<bool> BrewAction::Brew()
{
    constexpr float called = 1.6f, last = 1.3f;
    auto& shields = GetInParent<BossCustomizableBehaviour>()->Shields();
    if (shields.AreStruckThrough()) co_return true;  // over before anybody has seen it
    const bool isNew = ++_begun == 1;
    const Scoped end(Subscription::Of([this, boss = GetInParent<BossCustomizableBehaviour>()] {
        End();
        if (boss) boss->Shields().StayPut(false);
    }));
    shields.DropGuard();  // or nobody could stop him
    shields.StayPut(true);
    const int all = static_cast<int>(Pieces->Children().size());
    int left = all, struck = 0;
    Life blows;
    for (const auto& shield : shields.All()) {
        shield->Struck()
            .Subscribe([&](Unit) {
                ++struck;
                if (left > 0) ShowBlow(left - 1);
            })
            .AddTo(blows);
    }
    PlayAttackSFX(ActionSFXParam);
    View()->PlayAction(ActionName, 1);
    SerialSubscription meanwhile;
    if (IsOther(Meanwhile) && (!isNew || ChoosesAtOnce)) {
        meanwhile = Distract(isNew ? ChoosesAfter : 0).Subscribe([](Unit) {});
    }
    for (float since = 0; since < BrewTime && left > 0; since += Time().delta) {
        if (shields.AreStruckThrough()) struck = Blows;
        const float share = std::max(0.0f, 1 - static_cast<float>(struck) / static_cast<float>(Blows));
        const float rest = static_cast<float>(all) * share;
        for (const int now = static_cast<int>(std::ceil(rest)); left > now; --left) {
            const auto gone = static_cast<std::size_t>(all - left);
            if (gone < PieceSFXParams.size()) PlayAttackSFX(PieceSFXParams[gone]);
            ShowGone(left - 1);
        }
        ShowLeft(rest, since / BrewTime);
        Call->SetActive(isNew && since < called);
        if (Hurry) Hurry->SetActive(since > BrewTime - last);
        co_await NextFrame();
    }
    blows.Clear();
    if (left == 0) {
        meanwhile.Clear();  // nothing of it is left either
        End();
        co_await PlayAndWait(StoppedActionName, 1);
    } else {
        co_await Together({ComeDown(left), Perform(2 * left > all ? *Much : *Little).ToUnit()});
    }
    co_return true;
}

Flow<Unit> BrewAction::Distract(float after)
{
    co_await Timer(after);
    co_await Perform(*Meanwhile);
}

// They come one after another and grow, and sway more and more. The one that is struck gives way with each blow.
void BrewAction::ShowLeft(float left, float share) const
{
    constexpr float coming = 0.15f, weak = 0.5f, sways = 14, quick = 22;
    const auto& pieces = Pieces->Children();
    if (Sinks > 0) {
        for (const auto& all : {Pieces, EachGone})
            if (all) all->place.position.y = -Sinks * share;
    }
    const float sway = sways * share * share * std::sin(quick * share * share * BrewTime);
    for (std::size_t i = 0; i < pieces.size(); ++i) {
        const auto place = static_cast<float>(i);
        const float whole = Clamp01(left - place);
        const float size = Lerp(1.0f, Grown, share * share) * Lerp(weak, 1.0f, whole);
        pieces[i]->SetActive(whole > 0 && share * static_cast<float>(pieces.size()) >= coming * place);
        pieces[i]->place.scale = {size, size, size};
        pieces[i]->place.rotation = Quaternion::Euler(0, 0, i % 2 == 0 ? sway : -sway);
    }
}

// One strikes below, and sees above what it does.
void BrewAction::ShowBlow(int piece) const
{
    EffectManager::Instance().PlayHitEffect(Pieces->Children()[static_cast<std::size_t>(piece)]->place.WorldPosition());
}

void BrewAction::ShowGone(int piece) const
{
    const auto index = static_cast<std::size_t>(piece);
    const auto show = [](Entity& gone) {
        gone.SetActive(false);
        gone.SetActive(true);
    };
    if (EachGone) show(*EachGone->Children().at(index));
    if (!Gone) return;
    Gone->place.position = Pieces->Children()[index]->place.position;
    show(*Gone);
}

// Nobody shall think that it is gone: it is on its way, a piece for each lane.
Flow<Unit> BrewAction::ComeDown(int left)
{
    const auto party = RunCoordinator::Instance().MyPlayer();
    if (FallTime > 0 && party) {
        std::vector<Vector3> places;
        for (const auto* piece : Pieces->Children()) places.push_back(piece->place.position);
        const Scoped back(Subscription::Of([self = Ref<BrewAction>(this), places] {
            for (std::size_t i = 0; self && i < places.size(); ++i)
                self->Pieces->Children()[i]->place.position = places[i];
        }));
        std::vector<Vector3> from;
        for (const auto* piece : Pieces->Children()) from.push_back(piece->place.WorldPosition());
        for (float since = 0; since < FallTime; since += Time().delta) {
            const float share = Eased(Ease::InExpo, since / FallTime);
            for (int i = 0; i < left; ++i) {
                const auto index = static_cast<std::size_t>(i);
                const float lane = (static_cast<float>(i % 4) - 1.5f) * LaneWidth;
                const Vector3 to{lane, party->Place().WorldPosition().y + 1, party->Place().WorldPosition().z};
                Pieces->Children()[index]->place.SetWorldPosition(Lerp(from[index], to, share));
            }
            co_await NextFrame();
        }
    }
    End();
}

void BrewAction::End() const
{
    for (auto* piece : Pieces->Children()) piece->SetActive(false);
    Call->SetActive(false);
    if (Hurry) Hurry->SetActive(false);
}

}
