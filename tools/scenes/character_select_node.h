#pragma once

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "framework/app/behaviour.h"

namespace Orvane {

// The id of a character in a list of which one is selected at a time.
class CharacterSelectNode : public BrindleBehaviour {
public:
    void SetCharacter(const std::string& characterID) { CharacterID->SetText(characterID); }
    void Select() { BackImage->SetColor(SelectedColor); }
    void Deselect() { BackImage->SetColor(DefaultColor); }
    Stream<std::string> OnClickAsObservable() const
    {
        return SelectButton->OnClick().Map([this](engine::Unit) { return CharacterID->Text(); });
    }

private:
    Ref<engine::Button> SelectButton;
    Ref<engine::Image> BackImage;
    Ref<engine::Label> CharacterID;
    engine::Color SelectedColor = engine::Color::White;
    engine::Color DefaultColor = engine::Color::White;
};

}
