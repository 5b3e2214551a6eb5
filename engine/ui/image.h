#pragma once

#include <string>

#include "engine/render/painter.h"
#include "engine/ui/graphic.h"

namespace engine {

// A picture of content/pictures, by its address. One that is missing shows a sign for it.
struct Sprite {
    std::string address;

    Vector2 Size() const;  // that it was made for
    explicit operator bool() const { return !address.empty(); }
    bool operator==(const Sprite&) const = default;

    // How records keep it.
    friend const std::string& ToText(const Sprite& sprite) { return sprite.address; }
    friend bool FromText(std::string_view text, Sprite& sprite)
    {
        sprite.address = text;
        return true;
    }
};

ENUM(Side, Left, Right, Top, Bottom)

// Shows a panel of the theme, an icon, a picture or a plain colour.
class Image : public Graphic {
public:
    const std::string& Style() const { return _style; }
    void SetStyle(std::string style);
    const std::string& Icon() const { return _icon; }
    void SetIcon(std::string icon);
    Sprite Picture() const { return {_picture}; }
    void SetPicture(const Sprite& picture);  // an empty one shows nothing
    void SetPicture(std::string address) { SetPicture(Sprite{std::move(address)}); }

    void SetFit(Fit fit) { _fit = fit; }
    void SetRound(float radius) { _round = radius; }  // the picture's corners
    void SetNativeSize();                             // that of the picture

    // How much of it shows, from 0 to 1.
    float Fill() const { return _fill; }
    void SetFill(float share);

    // Which part of the picture shows, as shares of it. Beyond 0 to 1 it repeats: move it for a running backdrop.
    Rect Part() const { return {_partAt.x, _partAt.y, _partSize.x, _partSize.y}; }
    void SetPart(const Rect& part) { _partAt = part.Position(), _partSize = part.Size(); }

    void Draw(Painter& painter, const Rect& area) override;
    Vector2 WantedSize(float width) override;

private:
    std::string _style;
    std::string _icon;
    std::string _picture;
    Fit _fit = Fit::Stretch;
    float _round = 0;
    float _fill = 1;
    Side _fillFrom = Side::Left;
    Vector2 _partAt;
    Vector2 _partSize{1, 1};
    Look _look = Look::Normal;
};

}
