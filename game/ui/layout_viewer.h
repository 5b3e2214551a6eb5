#pragma once

#include "game/data/layout_data.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

// Shows an article that comes as data: texts, pictures, pictures that lead to a page, and coloured sections around
// them. It stands in a column, mostly the content of a scroll view.
class LayoutViewer : public ExclusiveButtonBlockUI {
public:
    // In place of the former one. Yields when all of its pictures are there; a damaged article is an error.
    Stream<Unit> CreateLayout(const LayoutData& article);
    void Clear();

private:
    struct Building {
        std::vector<Entity*> open;  // the sections around what comes next, the innermost last
        std::vector<Stream<Unit>> pictures;
    };
    void Add(const std::vector<std::string>& values, Building& article);
    void AddText(const std::vector<std::string>& values, Entity& parent);
    Entity& AddPicture(const Entity& original, const std::vector<std::string>& values, Building& article);
    Entity& AddSection(const std::vector<std::string>& values, Entity& parent);

    Ref<Entity> SectionTemplate;
    Ref<Entity> TextTemplate;
    Ref<Entity> ImageTemplate;
    Ref<Entity> LinkTemplate;
};

}
