#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/data/item.h"
#include "game/data/models/quest.h"

namespace Orvane {

namespace Models {
struct Enemy;
struct GameEvent;
enum class GameEventType : std::int32_t;
}

// What the quest screens show, worked out for the player once: nothing in these changes afterwards. The rows that they
// are made from keep their own namespace, which the screens call `Master`.
namespace Quest {

namespace Master = Orvane::Models;

namespace Models {

struct QuestBanner {
    static QuestBanner Create(const Master::Quest& quest, bool isUnlocked, std::vector<bool> isClears);

    std::string ImageName;
    std::string RemainingTime;   // "-" when it stays
    std::vector<bool> IsClears;  // of its missions
    bool IsLock = false;
    bool IsMulti = false;
    bool IsNew = false;  // open, and never run

    bool IsLimitedTime() const { return RemainingTime != "-"; }
};

struct QuestBossInformation {
    explicit QuestBossInformation(const Master::Enemy& enemy);

    std::string ID;
    std::string Name;
    std::vector<Master::Attributes> WeakElements;  // in the order in which it changes its own
};

struct QuestInformations {
    std::vector<QuestBossInformation> Bosses;
    int NeedStamina = 0;
    int NeedCP = 0;
};

struct ReleaseConditions {
    explicit ReleaseConditions(const Master::Quest& quest);

    bool IsUnlocked = false;
    std::string Text;  // a line for each, met or not
};

struct Reward {
    enum class Type { First, Drop, Mission };

    std::string ItemID;
    Orvane::ItemType ItemType = Orvane::ItemType::NoneItem;
    int Amount = 0;
    bool IsReceived = false;
    Type RewardType = Type::First;
};

struct RewardGroup {
    explicit RewardGroup(const Master::Quest& quest);

    std::vector<Reward> Rewards;  // those of the first time, then those that drop

    std::vector<Reward> FirstRewards() const { return Of(Reward::Type::First); }
    std::vector<Reward> DropRewards() const { return Of(Reward::Type::Drop); }

private:
    std::vector<Reward> Of(Reward::Type type) const;
};

struct Mission {
    Models::Reward Reward;
    std::string Description;

    bool IsClear() const { return Reward.IsReceived; }
};

struct MissionGroup {
    explicit MissionGroup(const Master::Quest& quest);

    std::vector<Mission> Missions;
};

struct Quest {
    explicit Quest(Master::QuestPtr quest);

    Master::QuestPtr Master;
    Models::ReleaseConditions ReleaseConditions;
    QuestInformations Informations;
    Models::MissionGroup MissionGroup;
    Models::RewardGroup RewardGroup;
    QuestBanner Banner;
};

using QuestPtr = std::shared_ptr<const Quest>;

// What the button of a running event leads to.
struct EventQuest {
    EventQuest() = default;
    explicit EventQuest(const Master::GameEvent& event);

    std::vector<Master::QuestPtr> Quests;  // none where the event has a screen of its own
    std::string EventBannerName;
    Master::GameEventType EventType = {};
};

}

}

}
