#include <algorithm>

#include "engine/core/numbers.h"
#include "engine/rx/time.h"
#include "game/bosses/actions/perform.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/bosses/weakness_point.h"
#include "game/enemies/actions/attack_action.h"
#include "game/enemies/ai/customizable_behaviour.h"
#include "game/enemies/enemy_controller.h"
#include "game/motions/motion_controller_base.h"

namespace Orvane {

// Something gathers over him that will be too much, and from that nobody can flee. But every few blows on his shields
// take a piece of it away. Whoever has struck off all of it has stopped him, and what is left comes over the party
// wherever that is: each party answers for itself.
class BrewAction final : public AttackAction {
private:
    Stream<bool> SkillAction(const ActionParam&, const Models::SkillData&) override { return Brew(); }
    Flow<bool> Brew();
    void ShowLeft(float left, float share) const;
    void ShowGone(int piece) const;
    void End() const;

    Ref<Entity> Pieces;              // the last goes first
    Ref<Entity> Call;                // what there is to do, said at the beginning
    Ref<Entity> Gone;                // what one sees where a piece went,
    Ref<Entity> EachGone;            // or a child for each piece
    Ref<AttackAction> Little, Much;  // what comes of it, by how much is left
    std::string StoppedActionName;
    std::vector<SFXParam> PieceSFXParams;  // when the first one goes, the second and so on
    float BrewTime = 5;
    int BlowsEach = 3;   // that take one piece
    float Grown = 1.5f;  // a piece at last
};

FIELDS(BrewAction, BASE(AttackAction), Pieces, Call, Little, Much, StoppedActionName, PieceSFXParams, BrewTime,
       BlowsEach, Gone, EachGone, Grown)

Flow<bool> BrewAction::Brew()
{
    constexpr float called = 1.6f;
    const Scoped end(Subscription::Of([this] { End(); }));
    const bool isNew = TimesDone() == 1;
    if (const auto boss = Parent().Get<BossCustomizableBehaviour>())
        boss->Shields().DropGuard();  // or nobody could stop him
    int struck = 0;
    Life blows;
    for (const auto& shield : Enemy().Self().GetAllInChildren<WeaknessPoint>()) {
        shield->Struck().Subscribe([&struck](Unit) { ++struck; }).AddTo(blows);
    }
    PlayAttackSFX(ActionSFXParam);
    View()->PlayAction(ActionName, 1);
    const int all = static_cast<int>(Pieces->Children().size());
    int left = all;
    for (float since = 0; since < BrewTime && left > 0; since += Time().delta) {
        for (const int now = all - struck / BlowsEach; left > std::max(0, now); --left) {
            const auto gone = static_cast<std::size_t>(all - left);
            if (gone < PieceSFXParams.size()) PlayAttackSFX(PieceSFXParams[gone]);
            ShowGone(left - 1);
        }
        ShowLeft(static_cast<float>(all) - static_cast<float>(struck) / static_cast<float>(BlowsEach),
                 since / BrewTime);
        Call->SetActive(isNew && since < called);
        co_await NextFrame();
    }
    blows.Clear();
    End();
    if (left == 0) {
        co_await PlayAndWait(StoppedActionName, 1);
    } else {
        co_await Perform(2 * left > all ? *Much : *Little);
    }
    co_return true;
}

// They come one after another and grow. The one that is struck gives way with each blow.
void BrewAction::ShowLeft(float left, float share) const
{
    constexpr float coming = 0.15f, weak = 0.5f;
    const auto& pieces = Pieces->Children();
    for (std::size_t i = 0; i < pieces.size(); ++i) {
        const auto place = static_cast<float>(i);
        const float whole = Clamp01(left - place);
        const float size = Lerp(1.0f, Grown, share * share) * Lerp(weak, 1.0f, whole);
        pieces[i]->SetActive(whole > 0 && share * static_cast<float>(pieces.size()) >= coming * place);
        pieces[i]->place.scale = {size, size, size};
    }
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

void BrewAction::End() const
{
    for (auto* piece : Pieces->Children()) piece->SetActive(false);
    Call->SetActive(false);
}

}
