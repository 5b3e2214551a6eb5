/*
 * Follows labels and images by the ID of their entity from the look that first sees them to the
 * one that misses them. What leaves is either counted as a flash or gathered under the time it
 * came, and each look ends by telling these groups. End() must be called last, as it treats all
 * that is still there as leaving.
 */
#include "tests/told/screen_news.h"

#include "engine/core/text.h"
#include "engine/object/world.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

using namespace engine;

namespace {

bool IsSeen(const Graphic& graphic)
{
    if (graphic.Alpha() <= 0) return false;
    // One see-through group or one x scale of 0 anywhere above hides the graphic, so the whole
    // chain of parents is walked.
    for (const auto* one = &graphic.Self(); one; one = one->Parent()) {
        const auto group = one->Get<CanvasGroup>();
        if ((group && group->Alpha() <= 0) || one->place.scale.x == 0) return false;
    }
    return true;
}

// An empty text would pass too; both callers rule it out.
bool IsNumber(const std::string& text) { return text.find_first_not_of("0123456789:.,-+/% ") == std::string::npos; }

}

void ScreenNews::Look()
{
    for (auto& [who, sight] : _sights) sight.isThere = false;
    for (const auto& label : World::Current().FindAll<Label>(false)) {
        const auto& text = label->Text();
        if (text.empty() || !IsSeen(*label)) continue;
        const bool isNumber = IsNumber(text);
        // Numbers go by the label's name, so a running counter stays one sight instead of a new
        // one at each change.
        See(label->Self().InstanceID(), isNumber ? label->Self().Name() : "\"" + Replace(text, "\n", " ") + "\"");
    }
    for (const auto& image : World::Current().FindAll<Image>(false)) {
        const auto what = image->Picture().address + image->Icon();
        if (!what.empty() && IsSeen(*image)) See(image->Self().InstanceID(), what);
    }
    std::erase_if(_sights, [this](const auto& one) {
        if (!one.second.isThere) Leave(one.second);
        return !one.second.isThere;
    });
    TellWhatHasGone();
}

void ScreenNews::End()
{
    for (const auto& [who, sight] : _sights) Leave(sight);
    TellWhatHasGone();
    _diary.Tell("flashed: " + Listed(_flashes));
}

void ScreenNews::See(std::int32_t who, const std::string& what)
{
    auto& sight = _sights[who];
    // The same entity may show something else: the old sight leaves with its own time, and the new
    // one starts now.
    if (sight.what != what) {
        if (!sight.what.empty()) Leave(sight);
        sight = {what, _diary.Now()};
    }
    sight.isThere = true;
}

void ScreenNews::Leave(const Sight& sight)
{
    // With a look every 0.25 s, 0.75 s is still a flash and 1 s gets a line.
    if (_diary.Now() - sight.since < 0.8f) {
        ++_flashes[sight.what];
    } else {
        _gone[sight.since].push_back(sight.what);
    }
}

// The display as a whole comes and goes often.
void ScreenNews::TellWhatHasGone()
{
    for (const auto& [since, all] : _gone) {
        auto what = Listed(all);
        const auto [told, isNew] = _told.try_emplace(what, _diary.Now());
        // A group of more than three that was told before is shortened: five things become the
        // first "and 4 more", with the time of the first telling.
        if (!isNew && all.size() > 3)
            what = Format("{0} and {1} more as at {2:F1}", all[0], all.size() - 1, told->second);
        _diary.Tell(Format("seen for {0:F1} s: {1}", _diary.Now() - since, what));
    }
    _gone.clear();
}

std::string ScreenNews::Numbers() const
{
    std::string all;
    for (const auto& label : World::Current().FindAll<Label>(false)) {
        const auto& text = label->Text();
        if (!text.empty() && IsNumber(text) && IsSeen(*label)) all += ", " + label->Self().Name() + " " + text;
    }
    return all;
}
