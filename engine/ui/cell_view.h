#pragma once

#include <memory>
#include <vector>

#include "engine/object/component.h"

// A row of items that is shown by a few cells, which are filled anew as they come into view:
//
//     class BannerView : public CellView<BannerData, BannerContext> {
//         Ref<Entity> CellTemplate() override { return OriginalTemplate; }
//         void Initialize() override
//         {
//             Scroller->OnPositionChanged().Subscribe([this](float at) { UpdatePosition(at); }).AddTo(this);
//         }
//     };
//
// Each cell is told where along the view it is, from 0 to 1, and may look as it likes there. All cells share a context.

namespace engine {

class Rectangle;

class CellBase : public Component {
public:
    int Index() const { return _index; }

    virtual bool IsVisible() const;
    virtual void Initialize() {}  // once, with the context set
    virtual void SetVisible(bool visible);
    virtual void UpdatePosition(float position);  // by itself a cell stands on the line from one end to the other

private:
    friend class CellViewBase;
    int _index = -1;
};

template<class Item, class Context> class Cell : public CellBase {
public:
    virtual void SetContext(const std::shared_ptr<Context>& context) { _context = context; }
    virtual void UpdateContent(const Item& item) = 0;

protected:
    const std::shared_ptr<Context>& SharedContext() const { return _context; }

private:
    std::shared_ptr<Context> _context;
};

class CellViewBase : public Component {
public:
    virtual void Refresh();  // the contents have changed
    virtual void UpdatePosition(float position);
    Ref<CellBase> FindCell(int index) const;  // the cell that shows the item, if one does

protected:
    virtual Ref<Entity> CellTemplate() = 0;
    virtual void Initialize() {}  // before the first contents

    virtual void Prepare(CellBase& cell) = 0;
    virtual void Fill(CellBase& cell, int index) = 0;
    void SetCount(int count);

    float _cellInterval = 0.2f;  // from one cell to the next, as a share of the view
    float _scrollOffset = 0.5f;  // where the present item stands
    bool _loop = false;
    Ref<Entity> CellContainer;  // none: this object

private:
    void Update(float position, bool withContents);
    void Grow(int cells);

    std::vector<Ref<CellBase>> _pool;
    int _count = 0;
    float _position = 0;
    bool _initialized = false;
};

template<class Item, class Context> class CellView : public CellViewBase {
public:
    virtual void UpdateContents(std::vector<Item> items)
    {
        _items = std::move(items);
        SetCount(static_cast<int>(_items.size()));
    }
    const std::vector<Item>& Items() const { return _items; }
    Context& SharedContext() { return *_context; }

private:
    using CellOfItem = Cell<Item, Context>;
    void Prepare(CellBase& cell) override { dynamic_cast<CellOfItem&>(cell).SetContext(_context); }
    void Fill(CellBase& cell, int index) override
    {
        dynamic_cast<CellOfItem&>(cell).UpdateContent(_items[static_cast<std::size_t>(index)]);
    }

    std::vector<Item> _items;
    std::shared_ptr<Context> _context = std::make_shared<Context>();
};

}
