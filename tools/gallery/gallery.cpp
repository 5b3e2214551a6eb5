/*
 * Paints a catalogue of the theme to a PNG: styles first, then icons, then figures in several
 * motions. Sheet works like a typewriter, with a cursor that Next moves from cell to cell and
 * Title moves to a new section. The sheet's length is known just after everything is placed, so
 * DrawGallery runs the same drawing twice, first to measure and then to keep.
 */
#include "tools/gallery/gallery.h"

#include <filesystem>

#include "engine/core/files.h"
#include "engine/render/canvas.h"
#include "engine/render/figure.h"
#include "engine/render/painter.h"
#include "engine/render/text_block.h"
#include "engine/render/theme.h"

namespace engine {

namespace {

constexpr float Width = 1500, Column = 230, Row = 130, Margin = 40;

std::vector<std::string> NamesIn(const std::string& folder)
{
    std::vector<std::string> names;
    // The stem drops folder and extension: "icons/coin.png" becomes "coin", the name by which the
    // painter is asked.
    for (const std::string& path : ListFiles(folder)) names.push_back(std::filesystem::path(path).stem());
    return names;
}

class Sheet {
public:
    explicit Sheet(Painter& painter) : _painter(painter) {}

    void Styles()
    {
        Title("Styles");
        for (const auto& [name, style] : Theme::Instance().Styles()) {
            // The screen's own style and names with a colon get no cell.
            if (name == "screen" || name.find(':') != name.npos) continue;
            const Rect area = Next(Column, Row);
            const Rect whole{area.x, area.y, area.width, 80};
            // A style without a fill has no panel to show, so it is presented by a sample text
            // instead.
            if (style.fill.empty()) {
                Text("空の王国 12", name, whole, Align::Start);
            } else {
                // Small ones show the other looks.
                static constexpr Look others[] = {Look::Pressed, Look::Disabled, Look::Selected};
                _painter.Panel(name, {area.x, area.y, area.width, 48});
                // Gauges are shown bare, without a word on them.
                if (!name.starts_with("gauge")) Text("王国", name, {area.x, area.y, area.width, 48}, Align::Middle);
                for (int i = 0; i < 3; ++i) _painter.Panel(name, {area.x + 74 * i, area.y + 56, 66, 28}, others[i]);
            }
            Text(name, "text-small", {area.x, area.y + 88, area.width, 30}, Align::Start);
        }
    }

    void Icons()
    {
        Title("Icons");
        for (const std::string& name : NamesIn("content/theme/icons")) {
            // With 1420 between the margins, ten cells of 142 fit in a row.
            const Rect area = Next(142, Row);
            _painter.Icon(name, {area.x, area.y, 80, 80});
            _painter.Icon(name, {area.x + 86, area.y + 32, 48, 48});
            Text(name, "text-small", {area.x, area.y + 84, area.width, 30}, Align::Start);
        }
    }

    void Figures()
    {
        Title("Figures");
        for (const std::string& name : NamesIn("content/figures")) {
            const Rect area = Next(470, 240);
            _painter.Figure(FigurePose(name, "idle", 0), {area.x + 80, area.y + 190}, 140);
            float x = area.x + 190;
            for (const char* motion : {"run", "jump", "win", "damage"}) {
                // Taken a little way into each motion, while the large figure stands at the very
                // start of "idle".
                _painter.Figure(FigurePose(name, motion, 0.12f), {x, area.y + 190}, 56);
                x += 74;
            }
            Text(name, "text-small", {area.x, area.y + 200, area.width, 30}, Align::Start);
        }
    }

    // _y is the top of the current row, so that row's height must be added. Right only after the
    // last section has been drawn.
    float Height() const { return _y + _rowHeight + Margin; }

private:
    void Title(const char* text)
    {
        // Ends the last row of the section before. At the first title both are 0, so it stands at
        // 40, the margin.
        _y += _rowHeight + Margin;
        Text(text, "title", {Margin, _y, 600, 60}, Align::Start);
        _x = Margin;
        _y += 80;
        _rowHeight = 0;
    }

    Rect Next(float width, float height)
    {
        // A cell that ends exactly at the margin still fits. Cells of 230 start at 40, so six fit
        // and the seventh, which would end at 1650, opens a new row.
        if (_x + width > Width - Margin) {
            _x = Margin;
            _y += _rowHeight;
        }
        // The last cell decides the row's height, so the cells of one section must be equally
        // high.
        _rowHeight = height;
        // The gap of 16 is taken out of the cell itself, so the cursor can move on by the full
        // width.
        const Rect area{_x, _y, width - 16, height - 16};
        _x += width;
        return area;
    }

    void Text(const std::string& text, const std::string& style, const Rect& area, Align across)
    {
        const TextFormat format{
            .style = style, .box = area.Size(), .across = across, .down = Align::Middle, .wrap = false, .smallest = 12};
        _painter.Text(TextBlock(text, format), area.Position());
    }

    Painter& _painter;
    float _x = Margin, _y = 0, _rowHeight = 0;
};

// The height returned comes from the cursor alone and not from the canvas, so a canvas one pixel
// high measures as well as a full one.
float DrawSheet(Canvas& canvas)
{
    canvas.Begin(Theme::Instance().ColorOf("horizon"));
    Painter painter(canvas, 1);
    Sheet sheet(painter);
    sheet.Styles();
    sheet.Icons();
    sheet.Figures();
    return sheet.Height();
}

}

void DrawGallery(const std::string& pngPath)
{
    // A first, small sheet tells how long it gets.
    const float height = DrawSheet(*Canvas::InMemory(int(Width), 1));
    const auto canvas = Canvas::InMemory(int(Width), int(height));
    DrawSheet(*canvas);
    WritePng(canvas->Read(), pngPath);
}

}
