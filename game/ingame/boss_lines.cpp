/*
 * Finds a boss's lines in the settings and shows them in his bubble. Listen follows his anger for
 * one fight and says the line for it when the value first reaches 1; Say takes a given line and
 * holds it back while the skill band is shown.
 */
#include "game/ingame/boss_lines.h"

#include "engine/animation/animator.h"
#include "engine/app/content.h"
#include "engine/ui/label.h"
#include "framework/rx/observable.h"
#include "game/data/models/enemy.h"
#include "game/enemies/enemy_controller.h"
#include "game/ingame/action_skill_cut_in.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

namespace {

struct BossLinesSettings {
    std::map<std::string, BossLines> Bosses;  // by the first seven letters of their ids: one boss, however strong
};

}

FIELDS(BossLines, Meeting, Anger, Defeat, Thanks)
FIELDS(BossLinesSettings, Bosses)
FIELDS(BossSpeech, Words, Bubble, SkillBand)

const BossLines& LinesOf(const Models::Enemy& boss)
{
    static const BossLines silence;
    const auto& all = Settings<BossLinesSettings>("Configurations/BossLines").Bosses;
    // Ids abcdefg1 and abcdefg2 both look up abcdefg; a shorter id is taken whole.
    const auto lines = all.find(boss.ID.substr(0, 7));
    return lines == all.end() ? silence : lines->second;
}

void BossSpeech::Listen(EnemyController& boss, RunCoordinator& run)
{
    _fight.Clear();
    _wasAngry = false;
    const auto& lines = LinesOf(*boss.Emy());
    // The handler keeps a reference to the lines, so the settings must stay loaded as long as it
    // listens.
    run.Events.AngerValueUpdateEvent
        .Subscribe([this, &lines](float anger) {
            if (anger >= 1 && !std::exchange(_wasAngry, true)) Say(lines.Anger);
        })
        .AddTo(_fight);
}

void BossSpeech::Say(const std::string& line)
{
    if (line.empty()) return;
    // Without a band this is false at once, and the line isn't held back.
    _line = Observable::WaitForFalse([this] { return SkillBand && SkillBand->IsShown(); })
                .First()
                .Subscribe([this, line](Unit) {
                    Words->SetText(line);
                    Self().SetActive(true);
                    Bubble->Play("Say");
                });
}

}
