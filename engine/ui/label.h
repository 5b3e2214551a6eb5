#pragma once

#include <string>

#include "engine/render/text_block.h"
#include "engine/ui/graphic.h"

namespace engine {

// A text, with tags if it has any: <b>, <size=36>, <color=#FF6B57>, <link=NAME>.
class Label : public Graphic {
public:
    Label() { _touch = false; }

    const std::string& Text() const { return _text; }
    void SetText(std::string text);
    void SetText(std::int64_t number) { SetText(std::to_string(number)); }

    const std::string& Style() const { return _style; }
    void SetStyle(std::string style);
    float FontSize() const;
    void SetFontSize(float size);
    Align Alignment() const { return _align; }
    Align AlignmentDown() const { return _alignDown; }
    void SetAlignment(Align across);
    void SetAlignment(Align across, Align down);
    void SetWrap(bool wrap);
    void SetReadsTags(bool readsTags);
    void SetShowsEnd(bool showsEnd);
    void SetInset(float inset);
    void SetSmallestSize(float size);  // above 0 the type shrinks down to this until the text fits

    engine::Color Color() const override;  // the style's, until somebody sets one
    void SetColor(const engine::Color& color) override;

    Vector2 TextSize();                       // what it covers at its present width
    std::string LinkAt(Vector2 screenPoint);  // the NAME of the link there, or nothing

    void Draw(Painter& painter, const Rect& area) override;
    Vector2 WantedSize(float width) override;

private:
    // What was shaped last for the rectangle, and to be measured.
    struct Shaped {
        TextBlock block;
        Vector2 box;
        bool isFresh = false;
    };
    const TextBlock& Shape(Shaped& as, Vector2 box);
    Rect Inner(const Rect& area) const;
    void Changed();

    std::string _text;
    std::string _style = "text";
    float _size = 0;  // 0: the style's
    Align _align = Align::Start;
    Align _alignDown = Align::Middle;
    bool _wrap = true;
    bool _readsTags = true;
    bool _showsEnd = false;  // what is too wide is cut off at its beginning, as where somebody writes
    float _smallest = 0;
    float _inset = 0;  // free room at both sides

    Shaped _shown;
    Shaped _measured;
};

}
