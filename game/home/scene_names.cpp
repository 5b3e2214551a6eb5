/*
 * Turns a scene into the words of a button that leads there; related scenes share one text, such
 * as the four events that give イベントへ.
 */
#include "game/home/scene_names.h"

namespace Orvane {

std::optional<std::string> ConvertToTransitionName(SceneType type)
{
    switch (type) {
        case SceneType::Home:
        case SceneType::Invitation:
            return "ホームヘ";
        case SceneType::Quest:
            return "クエストへ";
        case SceneType::CharacterList:
        case SceneType::CharacterEdit:
            return "キャラクターへ";
        case SceneType::Shop:
        case SceneType::EventShop:
            return "ショップへ";
        case SceneType::Gacha:
            return "ガチャへ";
        case SceneType::Mission:
            return "ミッションへ";
        case SceneType::Friend:
            return "フレンドへ";
        case SceneType::Option:
            return "オプションへ";
        case SceneType::BossBattleEvent:
        case SceneType::ChallengeEvent:
        case SceneType::TreasureHunterEvent:
        case SceneType::TrialTowerEvent:
            return "イベントへ";
        case SceneType::Profile:
            return "プロフィールへ";
        // Listed by name without a default label, so compilers can warn when SceneType gains a
        // value that has no case here.
        case SceneType::NoTransition:
        case SceneType::Account:
            break;
    }
    // Callers must check for this before they use the text.
    return std::nullopt;
}

}
