#pragma once

#include "game/ui/exclusive_button_block_ui.h"
#include "game/ui/loadable_menu.h"

// Where home leads and nobody has built anything yet. Each answers at once. Who builds one takes its line away here and
// puts the real one in its place; the last one takes this file.
namespace Orvane {

namespace ComingLater {

struct Menu {
    const char* Name;   // by which the others open it
    const char* Title;  // that the player reads
};
// clang-format off
inline constexpr Menu Menus[] = {
    {"Shop", "ショップ"},
    {"SeasonPass", "ランナーパス"},
    {"BossBattle", "ボスバトル"},
    {"Challenge", "チャレンジ"},
    {"TreasureHunter", "宝さがし"},
    {"TrialTower", "試練の塔"},
};
// clang-format on

inline Stream<Unit> InitializePurchases() { return ReturnUnit(); }  // PurchaseManager
inline Stream<Unit> ProcessPendingOrder() { return ReturnUnit(); }  // PurchaseManager

// One has no call here yet: the course behind home, whose HomeCourseEditor::Show yields at once before a still sky. And
// the ItemListDialog waits for the window in which characters grow, whose button opens it.

void AddMenus();  // into the scene that is being made

}

// Says that it opens one day.
class ComingLaterMenu : public ExclusiveButtonBlockUI, public ILoadableMenu {};

}
