#pragma once

#include <vector>

#include "engine/ui/selectable.h"

namespace engine {

class Label;

// Shows one of several texts; a tap opens the list of them.
class Dropdown : public Selectable {
public:
    const std::vector<std::string>& Options() const { return _options; }
    void SetOptions(std::vector<std::string> options);  // the index is kept as far as it fits
    int Value() const { return _value; }                // the index
    void SetValue(int index);
    void SetValueSilently(int index);
    std::string SelectedText() const;  // empty if there are no options

    Stream<int> OnValueChanged() const { return _changed; }  // the changes to come
    Stream<int> Values();                                    // the present index first

    void Open();
    void Close();
    bool IsOpen() const { return bool(_list); }

    void PointerClick(const PointerEvent& event) override;
    void Draw(Painter& painter, const Rect& area) override;

protected:
    void OnCreate() override;
    void OnSwitchedOff() override;

private:
    std::vector<std::string> _options;
    int _value = 0;
    std::string _style = "row";
    Ref<Label> _label;  // on the same object
    Ref<Entity> _list;  // while it is open
    Subject<int> _changed;
};

}
