#pragma once

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/coop/matching.h"
#include "game/session/session_lobby.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

class CharacterNode;

// One place of a team that the lobby lists.
class RoomPlayer : public UIBase {
public:
    void SetData(const IPlayerInformation& player);

private:
    Ref<Entity> EmptyObject;
    Ref<Label> Name;
    Ref<CharacterNode> LeaderCharacter;
    Ref<Image> PlayerColor;
};

// A team that anybody may join: who is there, and what they are about to play.
class RoomCell : public UIBase {
public:
    void Initialize(Orvane::ButtonBlock& buttonBlock, const RoomInformation& room,
                    const std::shared_ptr<Matching>& matching);

private:
    void ShowQuest(const std::string& questID);

    std::vector<Ref<RoomPlayer>> RoomPlayers;
    Ref<Label> QuestName, TeamCPText, NeedTokenText;
    Ref<Image> QuestBanner;
    Ref<Entity> UnSelectBanner;  // the player doesn't know the quest
    Ref<Entity> RemainingLabel;
    Ref<Label> RemainingTime;
    Ref<Button> JoinButton;
};

}
