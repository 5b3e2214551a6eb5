/*
 * Declares an editor that holds an article as an ordered list of layout nodes, each paired with
 * the row that stands for it. A row carries a name and two buttons whose actions come from its
 * owner, so the row needs no knowledge of the article. The editor's methods act on the element
 * list and on the row that is selected in it.
 */
#pragma once

#include "engine/ui/button.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "engine/ui/label.h"
#include "engine/ui/rectangle.h"
#include "game/ui/layout_viewer.h"

namespace Orvane {

// A row for one element of an article.
class JSONLayoutSelect : public ScreenPart {
public:
    void SetName(const std::string& name) { Name->SetText(name); }
    void Select(bool isSelected);
    // The action is moved on into Bind and not kept in a field of the row; what a tap does is
    // decided by whoever builds the row.
    void BindToOnClickSelect(ButtonAction action) { Bind(SelectButton, MenuButtonType::Common, std::move(action)); }
    void BindToOnClickDelete(ButtonAction action) { Bind(DeleteButton, MenuButtonType::Common, std::move(action)); }

private:
    Ref<Button> SelectButton, DeleteButton;
    Ref<engine::Label> Name;
    Ref<engine::Image> Image;
};

// Writes articles that come as data: element by element, seen as the player will see them, kept as files.
class JSONLayoutEditor : public ExclusiveButtonBlockUI {
public:
    static constexpr const char* Folder = "content/settings/LayoutData/";

protected:
    void OnStart() override;

private:
    // Keeps node and row in one entry, so that reordering or erasing can't part them.
    struct Element {
        LayoutNode node;
        Ref<JSONLayoutSelect> row;
    };

    void Append(LayoutNode node);
    void Select(const Ref<JSONLayoutSelect>& row);
    void Delete(const Ref<JSONLayoutSelect>& row);
    void Move(int by);
    void SetValue(std::size_t place, const std::string& value);
    // The iterator points into _elements, so don't hold on to it once an entry has been added or
    // removed there.
    std::vector<Element>::iterator Selected();
    void ShowValues();
    void ShowAt(int place);

    Flow<Unit> Refresh();
    Flow<Unit> Save();
    void ToggleLoadList();
    Flow<Unit> Load(std::string name);

    Ref<LayoutViewer> Viewer;
    Ref<Entity> SelectParent, SelectTemplate, TemplateParent, LoadTemplate, LoadListPanel, SelectListPanel;
    Ref<engine::InputField> StringInput, SizeInput, LinkStringInput, FileNameInput;
    Ref<engine::Dropdown> PivotDropdown;
    Ref<engine::Dropdown> PlaceDropdown;  // in which players will read it
    std::vector<std::string> Places;
    std::vector<float> PlaceWidths;
    Ref<engine::Rectangle> Article;
    Ref<Button> ImageButton, TextButton, LinkButton, SectionButton, CloseButton, RefreshUI, SaveButton,
        ShowLoadListButton, MoveUpButton, MoveDownButton;
    std::vector<Element> _elements;
    // Names the chosen element by its row, which stays right when entries change places; an index
    // would have to be corrected each time.
    Ref<JSONLayoutSelect> _selected;
};

}
