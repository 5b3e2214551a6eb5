#include "game/ui/image_info_window.h"

#include "engine/ui/button.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rectangle.h"

namespace Orvane {

FIELDS(ImageInfoWindow, BASE(DialogBase), CloseButton, PrevButton, NextButton, CloseText, NextText, DisplayImage,
       Caption, Words)

void ImageInfoWindow::Initialize(std::vector<Sprite> sprites, const std::string& words)
{
    Words->SetText(words);
    _sprites = std::move(sprites);
    _currentSpriteIndex = 0;
    Turn(0);
}

void ImageInfoWindow::ShowOnly(float size, Vector2 at)
{
    constexpr float large = 76;
    for (const auto& button : {CloseButton, PrevButton, NextButton}) button->Self().SetActive(false);
    Self().Find("Veil")->SetActive(false);
    Caption->SetText("");
    DisplayImage->SetCatchesTouches(false);
    const auto panel = Words->Self().Parent()->Get<engine::Graphic>();
    panel->SetColor({1, 1, 1, 0});
    panel->SetCatchesTouches(false);
    panel->Frame().SetAnchoredPosition(at);
    panel->Place().scale = {size, size, 1};
    Words->SetStyle("shout");
    Words->SetFontSize(large);
    Words->SetSmallestSize(36);
    Words->SetWrap(false);
}

void ImageInfoWindow::Turn(int pages)
{
    _currentSpriteIndex += pages;
    PrevButton->Self().SetActive(_currentSpriteIndex > 0);
    NextButton->Self().SetActive(!IsLast());
    CloseText->SetActive(IsLast());
    NextText->SetActive(!IsLast());
    if (_sprites.empty()) return;
    DisplayImage->SetPicture(_sprites[static_cast<std::size_t>(_currentSpriteIndex)]);
    DisplayImage->SetNativeSize();
}

void ImageInfoWindow::OnStart()
{
    Bind(CloseButton, IsLast() ? MenuButtonType::CloseWindow : MenuButtonType::Common, [this] {
        if (IsLast()) return Close(Cause::Close);
        Turn(1);
        return ReturnUnit();
    });
    Bind(PrevButton, MenuButtonType::Common, [this] { Turn(-1); });
    Bind(NextButton, MenuButtonType::Common, [this] { Turn(1); });
}

}
