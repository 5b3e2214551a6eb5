#include "game/bosses/boss_lines.h"

#include "engine/animation/animator.h"
#include "engine/app/content.h"
#include "engine/rx/combine.h"
#include "engine/scenery/camera_rig.h"
#include "engine/scenery/world_sprite.h"
#include "engine/scenery/world_text.h"
#include "engine/ui/label.h"
#include "engine/ui/rectangle.h"
#include "framework/rx/observable.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/combat/damage_display.h"
#include "game/data/models/enemy.h"
#include "game/data/who_is.h"
#include "game/enemies/enemy_controller.h"
#include "game/run/in_picture.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

namespace {

struct BossLinesSettings {
    std::map<std::string, BossLines> Bosses;  // by who they are
};

bool IsStillToRage(const BossCustomizableBehaviour& boss)
{
    return boss.AngerRateValue() >= 1 && boss.CurrentState().Value() != BehaviourState::Anger;
}

}

FIELDS(BossLines, Meeting, Anger, Defeat, Silence, Finale, Rushed, Thanks, Music)
FIELDS(BossLinesSettings, Bosses)
FIELDS(BossSpeech, Words, Bubble)
FIELDS(WorldBubble, HalfWidth)

const BossLines& LinesOf(const Models::Enemy& boss)
{
    static const BossLines silence;
    const auto& all = Settings<BossLinesSettings>("Configurations/BossLines").Bosses;
    const auto lines = all.find(WhoIs(boss.ID));
    return lines == all.end() ? silence : lines->second;
}

// His middle line comes when he gets angry. Who never does says it when half of his life is gone. It waits for the band
// of the skill that has hurt him, for the end of a rush, whose count it would cover, and until he has nothing else in
// mind: the trick that he still plays has words of its own. A rush leaves him with a thought, unless it has cost him
// his temper.
void BossSpeech::Listen(EnemyController& boss, RunCoordinator& run)
{
    constexpr float untilBandIsGone = 1.2f, untilLightIsGone = 0.7f;
    _fight.Clear();
    _isLosingTemper = _waits = false;
    _rushes = 0;
    const auto& lines = LinesOf(*boss.Emy());
    const auto isUp = [he = Ref<EnemyController>(&boss)](Unit) { return he && !he->IsDead(); };
    const auto isAngry = run.Events.AngerValueUpdateEvent.Filter([](float anger) { return anger >= 1; }).ToUnit();
    const auto isHurt =
        run.Events.OffAngerGageEvent
            .SwitchMap([life = Stream<EnemyController*>(run.Events.BossHpUpdateEvent)](Unit) { return life; })
            .Filter([](const EnemyController* he) { return he->HP() <= he->GetMaxHP() / 2; })
            .ToUnit();
    Merge(isAngry, isHurt)
        .First()
        .Do([this, &lines](Unit) { _isLosingTemper = !lines.Anger.empty(); })
        .Delay(untilBandIsGone)
        .SwitchMap([&run, he = Ref<EnemyController>(&boss)](Unit) {
            return Observable::WaitForTrue([&run, he] {
                const auto mind = he ? he->Get<BossCustomizableBehaviour>() : Ref<BossCustomizableBehaviour>();
                const bool isBusy = mind && (mind->IsDistracted() || IsStillToRage(*mind));
                return !run.IsControlForbiddenBy(RunHolder::Rush) && !isBusy;
            });
        })
        .First()
        .Filter(isUp)
        .Subscribe([this, &lines](Unit) {
            _isLosingTemper = false;
            Say(lines.Anger);
        })
        .AddTo(_fight);
    run.Events.EndRushAttack.Delay(untilLightIsGone)
        .SwitchMap([this](Unit) { return Observable::WaitForFalse([this] { return _waits; }).First(); })
        .Filter(isUp)
        .Filter([this, &lines](Unit) { return !_isLosingTemper && !lines.Rushed.empty(); })
        .Subscribe([this, &lines](Unit) { Say(lines.Rushed[_rushes++ % lines.Rushed.size()]); })
        .AddTo(_fight);
}

namespace {

// In two rows there is room beside his head, where the joke often sits.
std::string InRows(std::string line)
{
    constexpr std::size_t shortLine = 7 * std::string_view("あ").size();
    if (line.size() <= shortLine) return line;
    for (const std::string_view pause : {"、", "。", "……"}) {
        const auto end = line.find(pause) + pause.size();
        if (line.find(pause) == line.npos || end >= line.size()) continue;
        return line.insert(end, "\n");
    }
    return line;
}

}

void BossSpeech::Say(const std::string& line)
{
    if (line.empty()) return;
    for (const auto& other : World::Current().FindAll<WorldBubble>(false)) other->Close();
    Words->SetText(InRows(line));
    Self().SetActive(true);
    Bubble->Play("Say");
}

void BossSpeech::FallSilent()
{
    Self().SetActive(false);  // at once: what comes instead lies at the same place
}

Rect BossSpeech::OnScreen() const { return Bubble->Get<Rectangle>()->ScreenArea(); }

void WorldBubble::OnEnable()
{
    Show(true);
    if (const auto words = Get<WorldText>(); words && words->Text.empty()) return;
    for (const auto& other : World::Current().FindAll<WorldBubble>(false)) {
        if (other.Get() != this) other->Close();
    }
    for (const auto& speech : World::Current().FindAll<BossSpeech>(false)) speech->FallSilent();
}

void WorldBubble::Close() { Show(false); }

void WorldBubble::Show(bool isShown)
{
    for (const auto& piece : Self().GetAllInChildren<Scenic>()) piece->SetEnabled(isShown);
}

namespace {

constexpr float High = 2.2f;  // a bubble's paper

}

float WorldBubble::Half() const
{
    constexpr float halfOfPicture = 2.2f;
    const auto paper = Get<WorldSprite>();
    if (paper) return halfOfPicture * paper->Size;
    const auto words = Get<WorldText>();
    return HalfWidth > 0 || !words ? HalfWidth : words->HalfWidth();
}

void WorldBubble::MoveAside(Vector2 pixels)
{
    const auto eye = CameraBrain::Main();
    if (!eye || pixels == Vector2{}) return;
    const Vector3 at = Place().WorldPosition();
    const Vector3 way = Vector3{pixels.x, pixels.y, 0} / (eye->ToScreen(at + Vector3{1, 0, 0}).x - eye->ToScreen(at).x);
    for (const auto& piece : Self().GetAllInChildren<Scenic>()) piece->Shift = piece->Shift + way;
}

Rect WorldBubble::OnScreen() const
{
    const auto shown = Get<Scenic>();
    const auto eye = CameraBrain::Main();
    if (!shown || !shown->IsEnabled() || !eye) return {};
    const auto words = Get<WorldText>();
    if (words && words->IsSilent()) return {};
    const float height = words ? words->LetterSize() : High;
    const Vector3 from = eye->ToScreen(shown->ShownAt() - Vector3{Half(), 0, 0});
    const Vector3 to = eye->ToScreen(shown->ShownAt() + Vector3{Half(), height, 0});
    return {from.x, from.y, to.x - from.x, to.y - from.y};
}

void WorldBubble::OnLateUpdate()
{
    const Vector3 at = Place().WorldPosition(), shift = InPicture(at, Half()) - at;
    for (const auto& piece : Self().GetAllInChildren<Scenic>()) piece->Shift = shift;
    CenterWords();
    PushNumbers();
}

// Small ones would hang at the lower edge of the paper.
void WorldBubble::CenterWords() const
{
    constexpr float middle = 1.02f, halfLine = 0.26f;  // above their places, at a size of 1
    const auto paper = Get<WorldSprite>();
    if (!paper) return;
    for (const auto& words : Self().GetAllInChildren<WorldText>()) {
        const float above = words->Place().WorldPosition().y - Place().WorldPosition().y;
        words->Shift.y += middle * paper->Size - halfLine * words->Size - above;
    }
}

// What somebody says has to be read: they go the shortest way off it.
void WorldBubble::PushNumbers() const
{
    const auto shown = Get<Scenic>();
    if (!shown || !shown->IsEnabled()) return;
    for (const auto& number : World::Current().FindAll<DamageDisplay>(false)) {
        const Vector3 way = number->Place().WorldPosition() - shown->ShownAt();
        const float aside = Half() + number->HalfWidth() - std::abs(way.x), down = way.y + number->Height();
        if (aside <= 0 || way.y >= High || down <= 0) continue;
        number->MoveAside(aside < down ? Vector3{way.x < 0 ? -aside : aside, 0, 0} : Vector3{0, -down, 0});
    }
}

}
