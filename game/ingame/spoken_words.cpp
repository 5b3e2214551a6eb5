/*
 * Keeps texts from covering each other, once a frame. Bubbles are first moved off the names of
 * skills; then the spoken words of the world are gathered with their places in pixels, shifted off
 * bubbles, boss speeches, life displays, labels and names, and thinned out where two still
 * overlap. Bubbles move before their places are asked for, so words step off where bubbles end up.
 * The list of words is built anew in each pass.
 */
#include "game/ingame/spoken_words.h"

#include <cmath>

#include "engine/object/world.h"
#include "engine/scenery/camera_rig.h"
#include "engine/scenery/world_text.h"
#include "engine/ui/display.h"
#include "engine/ui/label.h"
#include "engine/ui/rectangle.h"
#include "game/bosses/boss_lines.h"
#include "game/combat/damage_display.h"
#include "game/ingame/life_at_heels.h"
#include "game/ingame/skill_cut_in.h"

namespace Orvane {

FIELDS(SpokenWords, Labels)

namespace {

constexpr const char* To_Himself = "murmur";  // what a hero is told about himself

bool IsSpoken(const WorldText& text)
{
    // Damage numbers and texts in bubbles share the same text type, so they are told apart by what
    // they hang under.
    const bool isWord = text.Style == "shout" || text.Style == "boom" || text.Style == To_Himself;
    return isWord && !text.IsSilent() && !text.GetInParent<DamageDisplay>() && !text.GetInParent<WorldBubble>();
}

// Of two at once, a noise tells less.
bool IsOutdone(const WorldText& one, const WorldText& by)
{
    const bool isTold = one.Style == To_Himself, isOtherTold = by.Style == To_Himself;
    // The smaller Since() loses among equals, while a murmur beats a shout or boom whatever their
    // times. On a tie neither is outdone, which also keeps a word from silencing itself when it is
    // compared with itself.
    return isTold == isOtherTold ? one.Since() < by.Since() : isOtherTold;
}

std::vector<Rect> NamesOfSkills()
{
    std::vector<Rect> places;
    for (const auto& name : World::Current().FindAll<SkillCutIn>(false)) places.push_back(name->OnScreen());
    return places;
}

// Towards the middle of the picture, up and down or aside, whichever is shorter.
Vector2 WayOff(const Rect& what, const std::vector<Rect>& taken)
{
    const Vector2 middle = Display::Current().Pixels() / 2;
    Rect now = what;
    for (const auto& place : taken) {
        // Places are taken in turn and each step starts from where the last one ended. A step may
        // lead back onto an earlier place, which isn't looked at again.
        if (!now.Overlaps(place)) continue;
        // With the middle at 540, a place from 600 to 800 lies to the right, so a text from 700 to
        // 900 goes 300 to the left and ends at 600.
        const float aside = place.Center().x > middle.x ? place.x - now.XMax() : place.XMax() - now.x;
        const float down = place.Center().y > middle.y ? place.y - now.YMax() : place.YMax() - now.y;
        std::abs(aside) < std::abs(down) ? now.x += aside : now.y += down;
    }
    return now.Position() - what.Position();
}

}

void SpokenWords::OnLateUpdate()
{
    const auto names = NamesOfSkills();
    for (const auto& bubble : World::Current().FindAll<WorldBubble>(false)) {
        const auto place = bubble->OnScreen();
        if (place.width > 0) bubble->MoveAside(WayOff(place, names));
    }
    Gather();
    if (_words.empty()) return;
    auto taken = Taken();
    taken.insert(taken.end(), names.begin(), names.end());
    for (auto& word : _words) {
        const Vector2 way = WayOff(word.place, taken);
        word.place = {word.place.x + way.x, word.place.y + way.y, word.place.width, word.place.height};
        // The way is in pixels and Shift in world units: 50 pixels at 100 a unit make 0.5.
        word.text->Shift = Vector3{way.x, way.y, 0} / word.perUnit;
    }
    KeepTheNewest();
}

void SpokenWords::Gather()
{
    _words.clear();
    const auto eye = CameraBrain::Main();
    if (!eye) return;
    for (const auto& text : World::Current().FindAll<WorldText>(false)) {
        if (!text->IsEnabled() || !IsSpoken(*text)) continue;
        // Last frame's shift is dropped before measuring, or it would add to the new one.
        text->Shift = {};
        const Vector3 at = text->ShownAt(), foot = eye->ToScreen(at);
        const float perUnit = eye->ToScreen(at + Vector3{1, 0, 0}).x - foot.x;
        // What lies behind the camera has no place in the picture, and perUnit is a divisor later,
        // so it must be above zero.
        if (foot.z <= 0 || perUnit <= 0) continue;
        const float half = perUnit * text->HalfWidth(), letter = perUnit * text->LetterSize();
        constexpr float below = 0.25f;  // a letter's foot
        _words.push_back({text, {foot.x - half, foot.y + below * letter, 2 * half, letter}, perUnit});
    }
}

std::vector<Rect> SpokenWords::Taken() const
{
    std::vector<Rect> taken;
    for (const auto& bubble : World::Current().FindAll<WorldBubble>(false)) {
        if (const auto place = bubble->OnScreen(); place.width > 0) taken.push_back(place);
    }
    for (const auto& speech : World::Current().FindAll<BossSpeech>(false)) taken.push_back(speech->OnScreen());
    for (const auto& life : World::Current().FindAll<LifeAtHeels>(false)) {
        if (const auto place = life->OnScreen(); place.width > 0) taken.push_back(place);
    }
    for (const auto& label : Labels) {
        if (!label || !label->Self().IsActive()) continue;
        const Rect all = label->Get<Rectangle>()->ScreenArea();
        // A label claims the width of its text around the middle of its rectangle, not the whole
        // rectangle, which may be much wider.
        const float width = label->TextSize().x * Display::Current().PixelsPerUnit();
        taken.push_back({all.Center().x - width / 2, all.y, width, all.height});
    }
    return taken;
}

void SpokenWords::KeepTheNewest()
{
    // A word silenced here stays in the list and can still silence an older one that it touches.
    for (const auto& one : _words) {
        for (const auto& other : _words) {
            if (one.place.Overlaps(other.place) && IsOutdone(*one.text, *other.text)) one.text->FallSilent();
        }
    }
}

}
