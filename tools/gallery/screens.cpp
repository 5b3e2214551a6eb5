/*
 * Turns the templates under content/templates into PNG pictures. DrawScreens gathers the .json
 * files, starts an Engine for one after the other, finds the template and passes it to Draw, which
 * copies its look, lets three frames pass and saves what the display shows. One screen in memory,
 * 750 by 1334, serves for them all. The template itself is left as it is: samples and opened
 * dialogs go into the copy, which is destroyed after its picture.
 */
#include "tools/gallery/screens.h"

#include <algorithm>
#include <filesystem>

#include "engine/animation/animator.h"
#include "engine/app/engine.h"
#include "engine/object/template.h"
#include "engine/render/painter.h"
#include "engine/render/screen.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/display.h"
#include "engine/ui/label.h"
#include "engine/ui/rectangle.h"

namespace tools {

using namespace engine;

namespace {

// The platform's components alone: what a thing looks like when it is open, without what it does.
Entity& CopyLook(const Entity& from, Entity* parent)
{
    auto& copy = World::Current().NewEntity(from.Name(), parent);
    // Inactive while it is being filled. The original's own state comes back at the end, when
    // fields and children are in place.
    copy.SetActive(false);
    copy.place.rotation = from.place.rotation;
    copy.place.scale = from.place.scale;
    for (const auto& component : from.Components()) {
        const auto& type = component->Class();
        // Classes are told apart by the prefix of their full name. An Animator has that prefix
        // too, but is left out as well.
        if (!type.name.starts_with("engine::") || dynamic_cast<const Animator*>(component.get())) continue;
        auto& twin = copy.AddComponent(type);
        for (const auto& field : type.fields().All()) {
            // dynamic_cast to void* gives the address of the complete object, whichever base the
            // pointer has, so both sides are reached from the same starting point.
            field.type().copy(field.In(dynamic_cast<void*>(&twin)), field.In(dynamic_cast<void*>(component.get())));
        }
        twin.SetEnabled(component->IsEnabled());
    }
    for (const auto* child : from.Children()) CopyLook(*child, &copy);
    // A group that starts fully transparent, to be faded in later, would leave nothing to see.
    if (const auto group = copy.Get<CanvasGroup>(); group && group->Alpha() == 0) group->SetAlpha(1);
    const auto label = copy.Get<Label>();
    if (label && label->Text().empty()) label->SetText(label->Style() == "number" ? "123" : "サンプル");
    copy.SetActive(from.IsActiveSelf());
    return copy;
}

void Draw(const Entity& original, const std::string& open, Screen& screen, const std::filesystem::path& picture)
{
    auto& copy = CopyLook(original, nullptr);
    // The root is shown even if the template is inactive, since CopyLook has just restored that
    // state.
    copy.SetActive(true);
    if (const auto child = copy.Find(open)) child->SetActive(true);
    for (int i = 0; i < 3; ++i) Engine::Current().Tick(1.0 / 60);
    auto& painter = screen.Begin(Color::Black);
    painter.Panel("screen", {0, 0, 750, 1334});
    Display::Current().DrawTo(painter);
    std::filesystem::create_directories(picture.parent_path());
    screen.SavePng(picture);
    screen.End();
    // The next picture of this template is drawn in the same engine, where this copy would still
    // be on the display.
    copy.DestroyNow();
}

}

void DrawScreens(const std::string& folder)
{
    const std::filesystem::path root = "content/templates";
    const auto screen = Screen::InMemory(750, 1334);
    std::vector<std::string> files;
    for (const auto& file : std::filesystem::recursive_directory_iterator(root)) {
        if (file.path().extension() == ".json") files.push_back(std::filesystem::relative(file.path(), root));
    }
    // The directory iterator promises no order.
    std::ranges::sort(files);
    for (const auto& file : files) {
        // Cuts off the five characters of ".json": "menu/home.json" becomes "menu/home".
        const std::string address = file.substr(0, file.size() - 5);
        // Lives for one round of the loop, and so does what the template search returns under it.
        Engine engine;
        const auto* original = FindTemplate(address);
        if (!original || !original->Get<Rectangle>()) continue;
        const std::string picture = folder + "/" + address;
        Draw(*original, "", *screen, picture + ".png");
        // What is closed at first, such as the dialogs of a menu, gets a picture of its own.
        for (const auto* child : original->Children()) {
            // A closed child "Help" of "menu/home" is drawn to menu/home/Help.png, beside
            // menu/home.png. Direct children alone are looked at, not what is closed further down.
            if (!child->IsActiveSelf()) Draw(*original, child->Name(), *screen, picture + "/" + child->Name() + ".png");
        }
    }
}

}
