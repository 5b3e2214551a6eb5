#pragma once

#include <memory>

#include "framework/app/behaviour.h"
#include "game/data/server/home_stage.h"
#include "game/run/quiet_director.h"
#include "game/run/stage_environment_settings.h"

namespace engine {
class MixingCamera;
}

namespace Orvane {

namespace Models {
struct HomeStageData;
struct Quest;
}
class InGameLoader;
class PlayerController;
class RunCoordinator;
class RunView;

// What was picked up since the last claim.
struct AutoPlayRewards {
    static constexpr int Most_Coins = 9999;
    static constexpr int Most_Items = 99;

    int _coinCount = 0;
    int _itemCount = 0;
};

// The stroll behind home: three parties of the same heroes, each led by another one, run through the stage that the
// player has chosen, and nobody steers them. It is the course of a run, in a scene of its own and without a room.
//
// What they pick up is counted here until it is claimed, also while the game is closed. A stroll lasts as long as the
// clock of a run: then OnEnded asks for a new scene. So no hour of it is longer than the first.
class HomeCourseEditor : public BrindleBehaviour, public QuietDirector {
public:
    static constexpr const char* SceneName = "HomeCourseEditor";
    static constexpr int Player_Count = 3;

    // Begins the stroll, if need be in a new scene in place of the present one. Yields as soon as they run.
    static Flow<Ref<HomeCourseEditor>> LoadAnew();
    Flow<Unit> Show();  // once

    bool IsCurrent() const;  // it runs, with the player's present party and through his present stage
    void SetEnable(bool enabled) { SetActive(enabled); }  // while it is off, nobody gets on
    Stream<Unit> OnEnded() const { return _ended; }

    // What was picked up and the gifts for the time away go to the player. A failed claim leaves them for the next.
    Flow<Server::ReceiveHomeStageRewardResponse> ReceiveRewards();
    Flow<Server::UpdateHomeStageResponse> ChangeStage(std::string stageID);  // the next scene shows it

    const std::vector<Ref<PlayerController>>& Players() const { return _players; }

protected:
    void OnCreate() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    Flow<Unit> ChooseFirstStage();
    const Models::Quest& FindStage();
    void SpawnRunners();
    void Begin();
    void WatchCourse();
    void Save() const;
    template<class Reply, class Ask> Flow<Reply> Claim(Ask ask);

    Ref<RunCoordinator> Coordinator;
    Ref<RunView> View;
    Ref<DirectionalLight> Sun;
    Ref<WorldBendController> WorldBend;
    Ref<MixingCamera> MixedCamera;  // the second looks on while they wait at a gate

    std::unique_ptr<InGameLoader> _loader;
    std::shared_ptr<StageEnvironmentSettings::EnvironmentApplier> _environmentApplier;
    const Models::HomeStageData* _currentHomeStage = nullptr;
    std::vector<std::string> _party;  // none before they run
    bool _hasBegun = false;
    bool _isOver = false;
    std::vector<Ref<PlayerController>> _players;
    AutoPlayRewards _rewards;
    Subject<Unit> _ended;
};

}
