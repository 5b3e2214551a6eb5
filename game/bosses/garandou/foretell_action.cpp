#include <algorithm>

#include "engine/core/random.h"
#include "engine/rx/time.h"
#include "game/bosses/actions/lane_attack_action.h"
#include "game/bosses/actions/perform.h"
#include "game/enemies/ai/customizable_behaviour.h"
#include "game/motions/motion_controller_base.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

namespace {

struct ForetellParam {
    std::int16_t Melody = 0;
    bool Turns = false;
};
void Write(net::Writer& writer, const ForetellParam& param)
{
    writer.Int16(param.Melody);
    writer.Bool(param.Turns);
}
void Read(net::Reader& reader, ForetellParam& param)
{
    param.Melody = reader.Int16();
    param.Turns = reader.Bool();
}

// A note is a side of the road, as one sees it.
std::vector<int> LanesOf(char note)
{
    switch (note) {
        case 'l':
            return {0, 1};
        case 'r':
            return {2, 3};
        case 'o':
            return {0, 3};  // the outer ones
        default:
            return {1, 2};  // m: the middle
    }
}

}

// ガランドウ sings all that he is going to strike, note by note. Then he strikes it, in the same order: who has
// listened knows where to stand before the ground turns red, and whoever isn't hit at all has been a good listener. If
// he turns round first, he begins with the last note. So he may do with each song that one has heard once: none is ever
// danced twice.
class ForetellAction final : public AttackAction {
public:
    ParamCreator CreateParamCreator(const Models::EnemySkillData*) override;

private:
    Stream<bool> SkillAction(const ActionParam& param, const Models::SkillData&) override;
    int DrawOther() const;
    Flow<bool> Play(std::string melody, bool turns);
    Scoped ShowReminders() const;
    void Remind(char note, bool isDue) const;
    Scoped HideNotesAfterwards() const;
    void Note(const std::string& melody, std::size_t index) const;
    void StrikeOut(std::size_t index) const;

    std::vector<std::string> Melodies;  // of l, m, r and o
    std::string TellActionName;         // to which the note is added,
    std::string StrikeActionName;       // and here
    std::string TurnActionName;         // before he plays it backwards,
    bool TurnsNextTime = false;         // only when it is the one before once more: every second time
    std::string HeardActionName;        // somebody has listened to the end,
    std::string MissedActionName;       // or was hit, and gets nothing
    Ref<LaneAttackAction> Blow;
    Ref<LaneAttackAction> LastBlow;   // if there is one, his tune ends with it
    Ref<LaneAttackAction> FirstBlow;  // if there is one, it is all that he strikes the first time
    Ref<EnemySkillAction> Thanks;
    Ref<Entity> Notes;           // if there are any: each shows its sides from when it is told until it is struck
    Ref<Entity> Reminders;       // called after their notes. The first time each lies there until its blow is red,
    bool RemindsOfNext = false;  // or only as soon as the one before it is over
    float TellTime = 0.7f;       // of each note
    float RestTime = 0.3f;       // before the first blow
    float RedTime = 0.2f;        // from red ground until he swings,
    float NewRedTime = 0;        // and so much longer the first time
    float StrikeTime = 1.3f;     // from one blow to the next
    int _melody = -1;            // the last one
};

FIELDS(ForetellAction, BASE(AttackAction), Melodies, TellActionName, StrikeActionName, TurnActionName, TurnsNextTime,
       HeardActionName, MissedActionName, Blow, LastBlow, FirstBlow, Thanks, Notes, Reminders, RemindsOfNext, TellTime,
       RestTime, RedTime, NewRedTime, StrikeTime)

ParamCreator ForetellAction::CreateParamCreator(const Models::EnemySkillData*)
{
    return [this] {
        const bool isAgain = TurnsNextTime && _melody >= 0 && TimesDone() % 2 == 1;
        if (!isAgain) _melody = DrawOther();
        return ActionParam::Of(
            ForetellParam{static_cast<std::int16_t>(_melody), !TurnActionName.empty() && (isAgain || !TurnsNextTime)});
    };
}

int ForetellAction::DrawOther() const
{
    const int all = static_cast<int>(Melodies.size());
    if (_melody < 0 || all < 2) return SharedRandom().Range(0, all);
    return (_melody + SharedRandom().Range(1, all)) % all;
}

Stream<bool> ForetellAction::SkillAction(const ActionParam& bytes, const Models::SkillData&)
{
    const auto param = bytes.Read<ForetellParam>();
    const auto melody = static_cast<std::size_t>(param.Melody);
    return melody < Melodies.size() ? Stream<bool>(Play(Melodies[melody], param.Turns)) : Return(false);
}

// Who meets him for the first time would take it for a light that does nothing. They also go if he is stunned.
Scoped ForetellAction::ShowReminders() const
{
    if (!Reminders || TimesDone() > 1) return {};
    Reminders->SetActive(true);
    return Scoped(Subscription::Of([shown = Reminders] {
        if (shown) shown->SetActive(false);
    }));
}

void ForetellAction::Remind(char note, bool isDue) const
{
    if (const auto reminder = Reminders ? Reminders->Find(std::string(1, note)) : Ref<Entity>())
        reminder->SetActive(isDue);
}

Scoped ForetellAction::HideNotesAfterwards() const
{
    return Scoped(Subscription::Of([notes = Notes] {
        if (!notes) return;
        for (auto* note : notes->Children()) note->SetActive(false);
    }));
}

// Side by side, in the middle over him however many there are.
void ForetellAction::Note(const std::string& melody, std::size_t index) const
{
    if (!Notes || index >= Notes->Children().size()) return;
    constexpr float apart = 1.6f;
    auto& note = *Notes->Children()[index];
    for (auto* sides : note.Children()) sides->SetActive(false);
    if (const auto sides = note.Find(std::string(1, melody[index]))) sides->SetActive(true);
    note.place.position.x = apart * (static_cast<float>(index) - static_cast<float>(melody.size() - 1) / 2);
    note.SetActive(true);
}

void ForetellAction::StrikeOut(std::size_t index) const
{
    if (Notes && index < Notes->Children().size()) Notes->Children()[index]->SetActive(false);
}

Flow<bool> ForetellAction::Play(std::string melody, bool turns)
{
    const auto reminders = ShowReminders();
    const auto notes = HideNotesAfterwards();
    for (std::size_t i = 0; i < melody.size(); ++i) {
        const char note = melody[i];
        PlayAttackSFX(ActionSFXParam);
        Note(melody, i);
        if (!RemindsOfNext) Remind(note, true);
        View()->PlayAction(TellActionName + note, 1);
        co_await Timer(TellTime);
    }
    if (turns) {
        std::ranges::reverse(melody);
        co_await PlayAndWait(TurnActionName, 1);
    }
    if (RemindsOfNext) Remind(melody.front(), true);
    const bool isFirst = TimesDone() == 1;
    const bool isSlow = RemindsOfNext && isFirst;  // one has time to look at them
    const float longer = isFirst ? NewRedTime : 0;
    co_await Timer(RestTime);
    const auto& life = RunCoordinator::Instance().Hp;
    const int before = life.Value();
    SerialSubscription blow;
    for (std::size_t i = 0; i < melody.size(); ++i) {
        const char note = melody[i];
        const bool isLast = i + 1 == melody.size();
        Remind(note, false);
        const auto& strike = isFirst && FirstBlow ? FirstBlow : isLast && LastBlow ? LastBlow : Blow;
        blow = strike->StrikeLanes(LanesOf(note), longer).Subscribe([](bool) {});
        co_await Timer(RedTime + longer);
        View()->PlayAction(StrikeActionName + note, 1);
        co_await Timer(StrikeTime - RedTime);
        StrikeOut(turns ? melody.size() - 1 - i : i);
        if (!isSlow || isLast) continue;
        Remind(melody[i + 1], true);
        constexpr float look = 0.35f;
        co_await Timer(look);
    }
    if (life.Value() < before) {
        co_await PlayAndWait(MissedActionName, 1);
        co_return true;
    }
    View()->PlayAction(HeardActionName, 1);
    co_await Perform(*Thanks);
    co_return true;
}

}
