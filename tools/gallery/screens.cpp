#include "tools/gallery/screens.h"

#include <algorithm>
#include <filesystem>

#include "engine/app/engine.h"
#include "engine/object/template.h"
#include "engine/render/painter.h"
#include "engine/render/screen.h"
#include "engine/ui/display.h"
#include "engine/ui/label.h"
#include "engine/ui/rectangle.h"

namespace tools {

using namespace engine;

namespace {

// The platform's components alone: what a thing looks like, without what it does.
Entity& CopyLook(const Entity& from, Entity* parent)
{
    auto& copy = World::Current().NewEntity(from.Name(), parent);
    copy.SetActive(false);
    copy.place.rotation = from.place.rotation;
    copy.place.scale = from.place.scale;
    for (const auto& component : from.Components()) {
        const auto& type = component->Class();
        if (!type.name.starts_with("engine::")) continue;
        auto& twin = copy.AddComponent(type);
        for (const auto& field : type.fields().All()) {
            field.type().copy(field.In(dynamic_cast<void*>(&twin)), field.In(dynamic_cast<void*>(component.get())));
        }
        twin.SetEnabled(component->IsEnabled());
    }
    for (const auto* child : from.Children()) CopyLook(*child, &copy);
    const auto label = copy.Get<Label>();
    if (label && label->Text().empty()) label->SetText(label->Style() == "number" ? "123" : "サンプル");
    copy.SetActive(from.IsActiveSelf());
    return copy;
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
    std::ranges::sort(files);
    for (const auto& file : files) {
        const std::string address = file.substr(0, file.size() - 5);
        Engine engine;
        const auto* original = FindTemplate(address);
        if (!original || !original->Get<Rectangle>()) continue;
        CopyLook(*original, nullptr).SetActive(true);
        for (int i = 0; i < 3; ++i) engine.Tick(1.0 / 60);
        auto& painter = screen->Begin(Color::Black);
        painter.Panel("screen", {0, 0, 750, 1334});
        Display::Current().DrawTo(painter);
        const auto picture = std::filesystem::path(folder) / (address + ".png");
        std::filesystem::create_directories(picture.parent_path());
        screen->SavePng(picture);
        screen->End();
    }
}

}
