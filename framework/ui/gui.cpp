#include "framework/ui/gui.h"

#include <limits>
#include <map>

#include "engine/app/engine.h"
#include "engine/ui/button.h"
#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/ui_canvas.h"

namespace Brindle::Host {

namespace {

struct Shown {
    Ref<Entity> object;
    std::int64_t frame = 0;  // in which it was said last
    bool clicked = false;
};

class Buttons {
public:
    Buttons()
    {
        EveryFrame()
            .Subscribe([this](Unit) {
                for (const auto& [label, shown] : _shown) {
                    if (shown.object && shown.frame < Time().frame - 1) shown.object->Destroy();
                }
            })
            .AddTo(_life);
    }

    Shown& Show(const Rect& area, const std::string& label)
    {
        auto& shown = _shown[label];
        shown.frame = Time().frame;
        if (!shown.object) shown.object = &Make(area, label, shown.clicked);
        return shown;
    }

private:
    static Entity& Make(const Rect& area, const std::string& label, bool& clicked)
    {
        auto& canvas = World::Current().NewEntity(label);
        canvas.Add<Rectangle>();
        canvas.Add<UICanvas>()->SetOrder(std::numeric_limits<int>::max());
        auto& object = World::Current().NewEntity("Button", &canvas);
        const auto place = object.Add<Rectangle>();
        place->SetAnchors({area.x, 1 - area.YMax()}, {area.XMax(), 1 - area.y});
        place->SetSizeOffset({0, 0});
        object.Add<Image>()->SetStyle("button");
        const auto text = object.Add<Label>();
        text->SetStyle("button");
        text->SetAlignment(Align::Middle, Align::Middle);
        text->SetText(label);
        object.Add<engine::Button>()->OnClick().Subscribe([&clicked](Unit) { clicked = true; }).AddTo(object);
        return canvas;
    }

    std::map<std::string, Shown> _shown;
    Life _life;
};

}

Rect GUIExtention::MakeRect(float x, float y, float width, float height)
{
    const Vector2 pixels = Display::Current().Pixels();
    return {x * pixels.x, y * pixels.y, width * pixels.x, height * pixels.y};
}

bool GUIExtention::Button(const Rect& area, const std::string& label)
{
    return std::exchange(Own<Buttons>().Show(area, label).clicked, false);
}

}
