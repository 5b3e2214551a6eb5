/*
 * Fills the band with the hero's name, skill and pictures, slides it in and lets dusk fall for
 * DuskTime seconds. Prepare asks for the same cut-in picture beforehand, in the size of the plate
 * that Show puts it on.
 */
#include "game/ingame/action_skill_cut_in.h"

#include "engine/animation/animator.h"
#include "engine/rx/time.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/rectangle.h"
#include "game/data/models/character.h"
#include "game/ingame/rush/dusk_sky.h"
#include "game/player/character.h"
#include "game/player/member_color.h"
#include "game/run/run_coordinator.h"
#include "game/ui/icon_loaders.h"
#include "game/ui/screen_drawings.h"

namespace Orvane {

FIELDS(ActionSkillCutIn, Animator, Edge, Plate, Icon, CharacterName, SkillName, Dusk, DuskTime)

void ActionSkillCutIn::Prepare(const Character& character) const
{
    PreparePicture(CharacterIconSettings(character.Master()->ID, CharacterAssetType::CutIn).SpriteName,
                   Plate->Frame().Size());
}

void ActionSkillCutIn::Show(const Character& character)
{
    Self().SetActive(true);
    const auto& master = *character.Master();
    // The colour tells members apart, which a player alone doesn't need.
    Edge->Self().SetActive(RunCoordinator::Instance().Players().size() > 1);
    Edge->SetColor(MemberColorOf(character.Parent()));
    CharacterName->SetText(master.Name);
    SkillName->SetText(character.ActionSkill() ? character.ActionSkill()->Name : "");
    CharacterAssetLoader::LoadAndSetIcon(master.ID, Plate, CharacterAssetType::CutIn);
    SkillAssetLoader::LoadAndSetIcon(character.ActionSkill(), Icon);
    Animator->Play("SlideIn");
    constexpr float fallTime = 0.12f;
    Dusk->Begin(fallTime, DuskSky::Mood::Tense);
    // Finally runs when the timer is dropped as well as when it ends, so the dusk doesn't stay if
    // the band goes early. The sky is captured itself and checked, as it may be gone by then.
    _dusk = Timer(DuskTime)
                .Finally([dusk = Dusk] {
                    if (dusk) dusk->End();
                })
                .Subscribe();
}

}
