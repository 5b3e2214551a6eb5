/*
 * Draws a growth board from two pools, one of nodes and one of lines, which grow on demand and
 * don't shrink. SetBoard places a node for each panel, adds a line where the panel before it is on
 * the board too, and hides what is left over. ReleasePanels keeps that layout and changes only the
 * looks, with an effect on the panels just released. Nodes and lines find their panels by id in
 * _data, so new data has to be stored before they are refreshed.
 */
#include "game/characters/growth/growth_board.h"

#include <algorithm>

#include "framework/assets/template_factory.h"
#include "game/sound/sound_player.h"

namespace Orvane {

FIELDS(GrowthBoardLine, Pieces)
FIELDS(GrowthBoard, NodeParent, NodeTemplate, LineParent, LineTemplate, Scroll, ScrollContent)

// ---- Lines

// Between the edges of the two panels, or straight down to one below.
void GrowthBoardLine::Connect(Vector2 from, Vector2 to)
{
    constexpr float thickness = 10;
    constexpr float halfPanel = 67;
    if (from.x < to.x) from.x += halfPanel, to.x -= halfPanel;
    // Centres at 85 and 255 move to 152 and 188, and the bend falls at 170. Within one column
    // nothing moves, and the outer pieces have only their thickness, 10 by 10.
    const float bend = (from.x + to.x) / 2;
    const Vector2 corners[] = {from, {bend, from.y}, {bend, to.y}, to};
    // The four corners serve three pieces at most.
    for (std::size_t i = 0; i < Pieces.size(); ++i) {
        const auto start = corners[i];
        const auto end = corners[i + 1];
        const auto place = Pieces[i]->Get<Rectangle>();
        place->SetSize({std::abs(end.x - start.x) + thickness, std::abs(end.y - start.y) + thickness});
        place->SetAnchoredPosition((start + end) * 0.5f);
    }
}

void GrowthBoardLine::Show(const GrowthDetail& destination)
{
    _destination = destination.ID();
    const bool isReached = destination.Condition.IsReachedLine();
    // A closed way comes first, even if the destination itself is released.
    const char* style = !isReached ? "way-closed" : destination.IsReleased() ? "way-done" : "way-open";
    for (const auto& piece : Pieces) piece->SetStyle(style);
}

// ---- The board

Vector2 GrowthBoard::CentreOf(const GrowthDetail& panel)
{
    // Position 7 is column 1, row 1, and so lies at 255, -260; y falls from row to row.
    return {(static_cast<float>(panel.PositionCol()) + 0.5f) * NODE_WIDTH,
            -(static_cast<float>(panel.PositionRow()) + 0.5f) * NODE_HEIGHT - NODE_START_Y};
}

void GrowthBoard::SetBoard(GrowthBoradData data)
{
    _data = std::move(data);
    std::size_t nodes = 0;
    std::size_t lines = 0;
    int columns = 1;
    for (const auto& panel : _data.Details) {
        columns = std::max(columns, panel.PositionCol() + 1);
        auto& node = FreeNode(nodes++);
        node.SetData(panel);
        node.Self().SetName(panel.ID());
        node.Get<Rectangle>()->SetAnchoredPosition(CentreOf(panel));
        if (const auto* before = _data.Find(panel.Master->PrePanelID)) {
            auto& line = FreeLine(lines++);
            line.Connect(CentreOf(*before), CentreOf(panel));
            line.Show(panel);
        }
    }
    // Both counters go on from the first unused entry, so a smaller board leaves no old panels
    // visible.
    for (; nodes < _nodes.size(); ++nodes) _nodes[nodes]->SetActive(false);
    for (; lines < _lines.size(); ++lines) _lines[lines]->SetActive(false);
    ScrollContent->SetWidth(static_cast<float>(columns) * NODE_WIDTH);
}

GrowthNode& GrowthBoard::FreeNode(std::size_t index)
{
    if (index == _nodes.size()) {
        _nodes.push_back(TemplateFactory::Clone<GrowthNode>(*NodeTemplate, {.parent = NodeParent.Get()}));
        // Subscribed once, when the node is made. The filter looks the panel up at the click, so
        // it also fits a node that has since been given another panel.
        _nodes.back()
            ->OnClick()
            .Filter(
                [this](const std::string& id) { return _data.Find(id)->Master->PanelType != Models::PanelType::Start; })
            .Subscribe([this](const std::string& id) { _clickPanel.OnNext(id); })
            .AddTo(this);
    }
    _nodes[index]->SetActive(true);
    return *_nodes[index];
}

GrowthBoardLine& GrowthBoard::FreeLine(std::size_t index)
{
    if (index == _lines.size()) {
        _lines.push_back(TemplateFactory::Clone<GrowthBoardLine>(*LineTemplate, {.parent = LineParent.Get()}));
    }
    _lines[index]->SetActive(true);
    return *_lines[index];
}

void GrowthBoard::PositionInit() { Scroll->SetHorizontalPosition(0); }

// The new ones hop, one after another along the ropes; whatever else has changed looks so at once.
void GrowthBoard::ReleasePanels(const std::vector<std::string>& panelIDs, GrowthBoradData data)
{
    ReturnUnit().Delay(0.2).Subscribe([](Unit) { SoundPlayer::Instance().PlaySFX("se_ui_rank_up"); }).AddTo(this);
    constexpr float apart = 0.04f;
    _data = std::move(data);
    UpdateLines();
    float delay = 0;
    for (const auto& node : _nodes) {
        const auto* panel = _data.Find(node->ID());
        // A hidden node still has the id of its last panel and could match by chance.
        if (!panel || !node->Self().IsActiveSelf()) continue;
        if (std::ranges::count(panelIDs, panel->ID()) == 0) {
            node->SetData(*panel);
            continue;
        }
        // Looks the panel up again when the effect calls it, since a pointer kept from now would
        // dangle once _data is replaced.
        const auto look = [this, node] {
            if (const auto* now = _data.Find(node->ID())) node->SetData(*now);
        };
        // Passes on the old delay and stores the next: 0, 0.04, 0.08 and so on.
        node->ShowEffect(look, std::exchange(delay, delay + apart));
    }
}

void GrowthBoard::UpdateLines()
{
    for (const auto& line : _lines) {
        const auto* panel = _data.Find(line->Destination());
        if (panel && line->Self().IsActiveSelf()) line->Show(*panel);
    }
}

}
