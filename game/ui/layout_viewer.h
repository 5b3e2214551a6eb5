#pragma once

#include "game/ui/exclusive_button_block_ui.h"
#include "game/ui/layout_data.h"

namespace Orvane {

// Shows an article that comes as data: texts, pictures, pictures that lead to a page, and coloured sections around
// them. It stands in a column, mostly the content of a scroll view.
class LayoutViewer : public ExclusiveButtonBlockUI {
public:
    Stream<Unit> CreateLayout(const LayoutData& article);  // in place of the former one; a damaged one is an error
    void Clear();

private:
    void Add(const std::vector<std::string>& values, std::vector<Entity*>& open);  // the innermost section last
    void AddText(const std::vector<std::string>& values, Entity& parent);
    Entity& AddPicture(const Entity& original, const std::vector<std::string>& values, Entity& parent);
    Entity& AddSection(const std::vector<std::string>& values, Entity& parent);

    Ref<Entity> SectionTemplate;
    Ref<Entity> TextTemplate;
    Ref<Entity> ImageTemplate;
    Ref<Entity> LinkTemplate;
};

}
