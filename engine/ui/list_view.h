#pragma once

#include <iterator>
#include <utility>
#include <vector>

#include "engine/ui/layout_group.h"

namespace engine {

class ScrollView;

// A list whose rows are made from a template. In a scroll view only those exist that can be seen: one that leaves at
// the top is filled anew and comes in at the bottom, so that a thousand rows cost as much as ten.
//
//     Ref<ListView> Mails;   // { "name": "Mails", "list": "Home/MailRow", "spacing": 16 }
//
//     Mails->Show<MailRow>(mails, [](MailRow& row, const UserMail& mail) { row.Initialize(mail); });
//
// All rows are as high as the template. Those that have a width of their own stand side by side, as many as fit.
//
// A row is nobody's for long: what the player has chosen or opened in it belongs into the items. `fill` may capture the
// screen that the list belongs to.
class ListView final : public LayoutGroup {
public:
    template<class T, class Items, class F> void Show(Items items, F fill)
    {
        const int count = static_cast<int>(std::size(items));
        ShowRows(count, [items = std::move(items), fill = std::move(fill)](Entity& row, int index) {
            fill(*row.Get<T>(), items[static_cast<std::size_t>(index)]);
        });
    }
    void Refresh();  // the items look different now
    int Count() const { return _count; }

    void SetRow(const Entity* original) { _row = const_cast<Entity*>(original); }

    // Later than the scroll view, which moves it.
    static constexpr int executionOrder = 100;
    Vector2 WantedSize(float width) const override;
    void Arrange(Vector2 size) const override;

protected:
    void OnLateUpdate() override;

private:
    using Fill = Function<void(Entity& row, int index)>;
    struct Grid {
        Vector2 cell;
        int columns = 1;
    };
    struct Shown {
        Ref<Entity> row;
        int index = -1;  // none: it waits for its next use
    };

    void ShowRows(int count, Fill fill);
    Grid GridIn(float width) const;
    Vector2 LengthOf(const Grid& grid) const;
    std::pair<int, int> InView() const;  // the first, and the one behind the last
    Shown& Free();

    Ref<Entity> _row;
    Fill _fill;
    int _count = 0;
    bool _isNew = false;
    std::vector<Shown> _shown;
};

}
