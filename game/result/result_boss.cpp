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

FIELDS(ResultBoss, Stand, Bubble, Words, Leavers)

void ResultBoss::Show(const Models::Enemy& boss, bool isClear)
{
    Words->SetText(isClear ? LinesOf(boss).Thanks : LinesOf(boss).Meeting);
    Bubble->SetActive(false);
    Self().SetActive(true);
    const bool staysGlad = isClear && std::ranges::count(Leavers, boss.TemplateID) == 0;
    CharacterAssetLoader::LoadUITemplate(boss.TemplateID)
        .Subscribe([this, staysGlad](const Asset<Entity>& figure) {
            auto& shown = TemplateFactory::Clone(*figure, {.parent = Stand.Get()});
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
