#include "game/ingame/spoken_words.h"

#include "engine/object/world.h"
#include "engine/scenery/camera_rig.h"
#include "engine/scenery/world_text.h"
#include "engine/ui/display.h"
#include "engine/ui/label.h"
#include "engine/ui/rectangle.h"
#include "game/combat/damage_display.h"
#include "game/ingame/boss_lines.h"

namespace Orvane {

FIELDS(SpokenWords, Labels)

namespace {

constexpr const char* To_Himself = "murmur";  // what a hero is told about himself

bool IsSpoken(const WorldText& text)
{
    const bool isWord = text.Style == "shout" || text.Style == "boom" || text.Style == To_Himself;
    return isWord && !text.IsSilent() && !text.GetInParent<DamageDisplay>() && !text.GetInParent<WorldBubble>();
}

// Of two at once, a noise tells less.
bool IsOutdone(const WorldText& one, const WorldText& by)
{
    const bool isTold = one.Style == To_Himself, isOtherTold = by.Style == To_Himself;
    return isTold == isOtherTold ? one.Since() < by.Since() : isOtherTold;
}

}

void SpokenWords::OnLateUpdate()
{
    Gather();
    if (_words.empty()) return;
    const auto taken = Taken();
    for (auto& word : _words) StepOff(word, taken);
    KeepTheNewest();
}

void SpokenWords::Gather()
{
    _words.clear();
    const auto eye = CameraBrain::Main();
    if (!eye) return;
    for (const auto& text : World::Current().FindAll<WorldText>(false)) {
        if (!text->IsEnabled() || !IsSpoken(*text)) continue;
        text->Shift = {};
        const Vector3 at = text->ShownAt(), foot = eye->ToScreen(at);
        const float perUnit = eye->ToScreen(at + Vector3{1, 0, 0}).x - foot.x;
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
    for (const auto& label : Labels) {
        if (!label || !label->Self().IsActive()) continue;
        const Rect all = label->Get<Rectangle>()->ScreenArea();
        const float width = label->TextSize().x * Display::Current().PixelsPerUnit();
        taken.push_back({all.Center().x - width / 2, all.y, width, all.height});
    }
    return taken;
}

void SpokenWords::StepOff(Word& word, const std::vector<Rect>& taken)
{
    const float middle = Display::Current().Pixels().y / 2;
    for (const auto& place : taken) {
        if (!word.Place.Overlaps(place)) continue;
        const float way = place.Center().y > middle ? place.y - word.Place.YMax() : place.YMax() - word.Place.y;
        word.Place.y += way;
        word.Text->Shift = word.Text->Shift + Vector3::Up * (way / word.PerUnit);
    }
}

void SpokenWords::KeepTheNewest()
{
    for (const auto& one : _words) {
        for (const auto& other : _words) {
            if (one.Place.Overlaps(other.Place) && IsOutdone(*one.Text, *other.Text)) one.Text->FallSilent();
        }
    }
}

}
