/*
 * Puts a boss's figure on the result screen with one line of speech. The words and the place are
 * settled at once, but the figure comes later through a subscription, so the bubble stays hidden
 * until there is somebody to speak.
 */
#include "game/result/result_boss.h"

#include <algorithm>

#include "engine/ui/label.h"
#include "engine/ui/paper_figure.h"
#include "framework/assets/template_factory.h"
#include "game/bosses/boss_lines.h"
#include "game/data/models/enemy.h"
#include "game/motions/skeleton_graphic_animation_controller.h"
#include "game/ui/icon_loaders.h"

namespace Orvane {

FIELDS(ResultBoss, Stand, UnderUmbrella, Bubble, Words, Leavers, Sheltered)

void ResultBoss::Show(const Models::Enemy& boss, bool isClear)
{
    Words->SetText(isClear ? LinesOf(boss).Thanks : LinesOf(boss).Meeting);
    Bubble->SetActive(false);
    Self().SetActive(true);
    const auto isAmong = [&boss](const auto& ids) { return std::ranges::count(ids, boss.TemplateID) > 0; };
    const bool staysGlad = isClear && !isAmong(Leavers);
    // Both conditions are needed: a boss in Sheltered who is also in Leavers gets Stand, and so
    // does any boss after a lost run.
    const auto place = staysGlad && isAmong(Sheltered) ? UnderUmbrella : Stand;
    CharacterAssetLoader::LoadUITemplate(boss.TemplateID)
        .Subscribe([this, staysGlad, place](const Asset<Entity>& figure) {
            auto& shown = TemplateFactory::Clone(*figure, {.parent = place.Get()});
            if (staysGlad) {
                shown.Get<engine::PaperFigure>()->Motions().Set("dead", false);
            } else {
                shown.Get<SkeletonGraphicAnimationController>()->PlayAction("idle_L", 0);
            }
            Bubble->SetActive(!Words->Text().empty());
        })
        .AddTo(this);
}

}
