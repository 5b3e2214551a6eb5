#pragma once

#include "engine/ui/rectangle.h"
#include "engine/ui/scroll_view.h"
#include "game/characters/growth/growth_node.h"

namespace Orvane {

// The rope from one panel to the next, in three pieces: along, up or down, along. It has the colour of where it leads.
class GrowthBoardLine : public UIBase {
public:
    void Connect(Vector2 from, Vector2 to);
    void Show(const GrowthDetail& destination);

    const std::string& Destination() const { return _destination; }

private:
    std::vector<Ref<Image>> Pieces;

    std::string _destination;
};

// All panels of a character, in columns of five that scroll sideways.
class GrowthBoard : public UIBase {
public:
    static constexpr float NODE_START_Y = 5;
    static constexpr float NODE_HEIGHT = 170;
    static constexpr float NODE_WIDTH = 170;

    void SetBoard(GrowthBoradData data);
    void PositionInit();  // back to the first panel
    void ReleasePanels(const std::vector<std::string>& panelIDs, GrowthBoradData data);

    const GrowthBoradData& GrowthData() const { return _data; }
    Stream<std::string> OnClickPanel() const { return _clickPanel; }  // with the panel's id

private:
    static Vector2 CentreOf(const GrowthDetail& panel);
    GrowthNode& FreeNode(std::size_t index);
    GrowthBoardLine& FreeLine(std::size_t index);
    void UpdateLines();

    Ref<Entity> NodeParent, NodeTemplate, LineParent, LineTemplate;
    Ref<ScrollView> Scroll;
    Ref<Rectangle> ScrollContent;

    GrowthBoradData _data;
    std::vector<Ref<GrowthNode>> _nodes;  // the first ones are in use, the others wait
    std::vector<Ref<GrowthBoardLine>> _lines;
    Subject<std::string> _clickPanel;
};

}
