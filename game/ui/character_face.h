#pragma once

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "framework/app/behaviour.h"

namespace Orvane {

namespace Models {
struct Character;
}

// What every icon of a character shows: who it is, the attribute, the rarity, the level and a star for each evolution.
class CharacterFace : public BrindleBehaviour {
public:
    void Show(const std::shared_ptr<const Models::Character>& character, int level, int evolution);
    void ShowGrowth(int level, int evolution);

private:
    Ref<Image> Attribute;
    Ref<Image> Character;
    Ref<Image> Rarity;
    Ref<Image> RarityFrame;
    Ref<Image> RarityBG;
    Ref<Label> LevelText;
    std::vector<Ref<Entity>> EvolveStar;
};

}
