#pragma once

#include <optional>
#include <vector>

#include "framework/app/behaviour.h"
#include "game/run/challenge_quest_settings.h"
#include "game/run/in_game_events.h"

namespace engine {
class Animator;
class Image;
namespace net {
struct EventRaised;
}
}

namespace Orvane {

class ChallengeUI;
class RunCoordinator;

// Up to three times in a run, three small challenges at once. The host draws them when the party reaches a section that
// was laid for them, and decides how each ends; every member counts for himself meanwhile.
class ChallengeQuestManager final : public BrindleBehaviour {
public:
    int AchieveCount() const { return _achieveCount; }

private:
    struct Running {
        ChallengeQuestSettings::TypeAndNorma what;
        int now = 0;
        bool isDecided = false;  // the host has told everybody
    };

    void OnStart() override;
    void OnUpdate() override;

    void Begin();  // once the members can be heard
    void WatchParty();
    void Count(ChallengeType type, int more);
    void WatchSection();
    void Draw();
    void EndIfOver();
    void Decide(std::size_t slot, bool isAchieved);

    void StartWave(const net::EventRaised& event);
    void EndChallenge(const net::EventRaised& event);

    std::vector<Ref<ChallengeUI>> UIList;
    Ref<Image> LimitImage;  // what is left of the way
    Ref<Animator> ChallengeAnimator;
    Ref<Entity> BaseObject;
    float _resultTime = 2;  // seconds for which a result is shown

    std::vector<std::optional<Running>> _slots;
    std::optional<InGameEvents::LotteryBlocks> _prepared;  // the host's next section
    bool _hasBegun = false;
    int _waves = 0;
    int _achieveCount = 0;
    int _finishCount = 0;
    float _startPosition = 0;
    float _length = 0;  // of the present wave
};

}
