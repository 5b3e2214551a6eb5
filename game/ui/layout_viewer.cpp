/*
 * Builds an article out of nodes, each a row of strings whose first value names its kind.
 * CreateLayout empties the column and then passes the nodes in order to Add, which clones the
 * fitting template into the innermost open section. Building carries the state of one run: the
 * stack of sections and the streams of the pictures. Texts and sections are complete at once,
 * while pictures fill in as they load, and the stream waits for all of them.
 */
#include "game/ui/layout_viewer.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/rx/combine.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/rectangle.h"
#include "framework/app/entities.h"
#include "framework/assets/template_factory.h"
#include "game/ui/common_sprite.h"
#include "game/ui/image_asset.h"
#include "game/ui/outside_pages.h"

namespace Orvane {

FIELDS(LayoutViewer, SectionTemplate, TextTemplate, ImageTemplate, LinkTemplate)

namespace {

const std::string& At(const std::vector<std::string>& values, std::size_t index)
{
    // The first value can be quoted because CreateLayout passes over nodes without values. For
    // {"Text", "Hello"} index 1 is fine and index 2 throws.
    if (index >= values.size()) throw FormatException("a \"" + values[0] + "\" of an article says too little");
    return values[index];
}

int NumberAt(const std::vector<std::string>& values, std::size_t index) { return ParseNumber<int>(At(values, index)); }

Align AlignmentOf(int number) { return number == 0 ? Align::Start : number == 1 ? Align::Middle : Align::End; }

}

void LayoutViewer::Clear() { DestroyChildren(Self()); }

Stream<Unit> LayoutViewer::CreateLayout(const LayoutData& article)
{
    // Runs at the call itself, while the building waits for a subscriber. The article is copied
    // into the closure so that it is still there by then.
    Clear();
    return Defer([this, article] {
        Building building{{&Self()}, {}};
        for (const auto& node : article.Layout) {
            if (!node.Values.empty()) Add(node.Values, building);
        }
        return WaitAll(std::move(building.pictures));
    });
}

void LayoutViewer::Add(const std::vector<std::string>& values, Building& article)
{
    // The bottom of the stack is the viewer itself and has to stay, so a surplus Close does
    // nothing. An unknown kind is passed over as well.
    auto& open = article.open;
    auto& parent = *open.back();
    const auto& kind = values[0];
    if (kind == "Text") {
        AddText(values, parent);
    } else if (kind == "Image") {
        AddPicture(*ImageTemplate, values, article);
    } else if (kind == "LinkImage") {
        const auto link = AddPicture(*LinkTemplate, values, article).GetInChildren<Button>();
        // The address is read while the article is built, so a node that lacks it fails then and
        // not at the press. Values 1 to 3 mean the same as for "Image".
        Bind(link, MenuButtonType::OpenWindow, [address = At(values, 4)] { return OpenOutside(address); });
    } else if (kind == "Open") {
        open.push_back(&AddSection(values, parent));
    } else if (kind == "Close" && open.size() > 1) {
        open.pop_back();
    }
}

void LayoutViewer::AddText(const std::vector<std::string>& values, Entity& parent)
{
    const auto label = TemplateFactory::Clone(*TextTemplate, {.parent = &parent}).GetInChildren<Label>();
    label->SetFontSize(static_cast<float>(NumberAt(values, 2)));
    label->SetAlignment(AlignmentOf(NumberAt(values, 3)));
    label->SetText(At(values, 1));
}

// It has its place at once, and its size with the picture. One that can't be had is no reason to withhold the text.
Entity& LayoutViewer::AddPicture(const Entity& original, const std::vector<std::string>& values, Building& article)
{
    const auto& address = At(values, 1);
    const float share = static_cast<float>(NumberAt(values, 2)) / 100;
    const float offset = static_cast<float>(NumberAt(values, 3));
    auto& made = TemplateFactory::Clone(original, {.parent = article.open.back()});
    // The room is the width of the viewer, not of the section around the picture, and is measured
    // before the picture loads. With a room of 600, a share of 0.5, an offset of 1 and a picture
    // of 200 by 100, the width is 300, the height 100 * 300 / 200 = 150 and x is (600 - 300) / 2 *
    // 1 = 150. An offset of 0 gives 0, and -1 gives -150.
    const auto show = [frame = made.Get<Rectangle>(), image = made.GetInChildren<Image>(),
                       room = Get<Rectangle>()->Width(), share, offset](const Sprite& picture) {
        if (!image) return;  // another article has taken its place
        const Vector2 size = picture.Size();
        const float width = room * share, height = size.y * width / size.x;
        image->SetPicture(picture);
        image->Frame().SetSize({width, height});
        image->Frame().SetAnchoredPosition({(room - width) / 2 * offset, 0});
        frame->SetHeight(height);
    };
    // Catch stands before Do, so the error icon passes through the same sizing as a real picture,
    // and WaitAll sees no failure when a picture can't be loaded.
    article.pictures.push_back(ImageAsset::Load(address)
                                   .Catch([address](const std::exception& error) {
                                       LogWarning("An article goes without " + address + ": " + error.what());
                                       return Return(CommonSprite::GetErrorIcon());
                                   })
                                   .Do(show)
                                   .ToUnit());
    return made;
}

Entity& LayoutViewer::AddSection(const std::vector<std::string>& values, Entity& parent)
{
    auto& section = TemplateFactory::Clone(*SectionTemplate, {.parent = &parent});
    const auto panel = section.Get<Image>();
    panel->SetColor(Color::Parse(At(values, 1), panel->Color()));
    return section;
}

}
