#pragma once

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/ui/dialog_base.h"

namespace Orvane {

// Pictures to leaf through, over a few words. On the last one the button that leads on closes the window.
class ImageInfoWindow : public DialogBase {
public:
    void Initialize(std::vector<Sprite> sprites, const std::string& words = {});  // starts with the first
    void ShowOnly(float size, Vector2 at);  // only the picture and a shout, over what goes on
    void SetCaption(const std::string& caption) { Caption->SetText(caption); }  // if it isn't about how to play

protected:
    void OnStart() override;

private:
    void Turn(int pages);
    bool IsLast() const { return _currentSpriteIndex + 1 >= static_cast<int>(_sprites.size()); }

    Ref<Button> CloseButton, PrevButton, NextButton;
    Ref<Entity> CloseText, NextText;
    Ref<Image> DisplayImage;
    Ref<Label> Caption, Words;
    std::vector<Sprite> _sprites;
    int _currentSpriteIndex = 0;
};

}
