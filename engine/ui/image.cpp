/*
 * Draws a panel, a picture and an icon over each other, in that order, or a plain colour if none
 * of them is named. A fill share below 1 clips them all. Setters store what Draw reads; a new
 * picture also asks for a layout, because the wanted size depends on it.
 */
#include "engine/ui/image.h"

#include <algorithm>

#include "engine/app/assets.h"
#include "engine/render/pictures.h"
#include "engine/ui/layout.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/selectable.h"

namespace engine {

FIELDS(Image, BASE(Graphic), _style, _icon, _picture, _fit, _round, _fill, _fillFrom, _partAt, _partSize, _look)

Vector2 Sprite::Size() const { return PictureSize(address); }

Asset<Sprite> AssetLoader<Sprite>::Load(const std::string& address)
{
    // A sprite holds only an address, so a missing picture is reported here, at loading.
    if (!HasPicture(address)) throw IOException("there is no picture \"" + address + "\"");
    return std::make_shared<Sprite>(Sprite{address});
}

void Image::SetStyle(std::string style) { _style = std::move(style); }
void Image::SetIcon(std::string icon) { _icon = std::move(icon); }

void Image::SetPicture(const Sprite& picture)
{
    // Setting the same picture again would cost a layout for nothing.
    if (picture.address == _picture) return;
    _picture = picture.address;
    NeedsLayout();
}

void Image::SetNativeSize()
{
    if (!_picture.empty()) Frame().SetSize(PictureSize(_picture));
}

void Image::SetFill(float share) { _fill = std::clamp(share, 0.0f, 1.0f); }

Vector2 Image::WantedSize(float width)
{
    // A picture of 400 by 200 wants 100 by 50 at a width of 100, and its full size at 600 or at 0,
    // which means free.
    if (_picture.empty()) return {};
    const Vector2 size = PictureSize(_picture);
    // Keeps its shape where it has less room.
    return width > 0 && width < size.x ? Vector2{width, size.y * width / size.x} : size;
}

void Image::Draw(Painter& painter, const Rect& area)
{
    const auto scope = painter.Keep();
    if (_fill < 1) {
        // The painter's y points down, so Top keeps the area's y and Bottom moves it. A share of
        // 0.25 from the right of a 200 wide area shows its last 50.
        const float width = area.width * _fill, height = area.height * _fill;
        switch (_fillFrom) {
            case Side::Left:
                painter.Clip({area.x, area.y, width, area.height});
                break;
            case Side::Right:
                painter.Clip({area.XMax() - width, area.y, width, area.height});
                break;
            case Side::Top:
                painter.Clip({area.x, area.y, area.width, height});
                break;
            case Side::Bottom:
                painter.Clip({area.x, area.YMax() - height, area.width, height});
                break;
        }
    }
    const auto* selectable = Frame().On().selectable;
    // A look of its own wins; Normal follows the selectable on the same object.
    const Look look = selectable && _look == Look::Normal ? selectable->CurrentLook() : _look;
    const auto color = Color();
    if (!_style.empty()) painter.Panel(_style, area, look, color);
    if (!_picture.empty()) painter.Picture(_picture, area, _fit, color, Part(), _round);
    if (!_icon.empty()) {
        // On a panel it leaves a rim.
        const float side = std::min(area.width, area.height) * (_style.empty() ? 1 : 0.68f);
        painter.Icon(_icon, {area.Center().x - side / 2, area.Center().y - side / 2, side, side}, look, color);
    }
    // Tests the stored colour, since Color() falls back to white: an image with nothing set stays
    // invisible.
    if (_style.empty() && _picture.empty() && _icon.empty() && _color) painter.Fill(area, color);
}

}
