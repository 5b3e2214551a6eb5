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
inline constexpr Menu Menus[] = {
    {"Quest", "クエスト"},          {"Gacha", "ガチャ"},
    {"Mission", "ミッション"},      {"Character", "キャラクター"},
    {"Shop", "ショップ"},           {"Profile", "プロフィール"},
    {"SeasonPass", "ランナーパス"}, {"Mail", "メール"},
    {"Friend", "フレンド"},         {"BossBattle", "ボスバトル"},
    {"Challenge", "チャレンジ"},    {"TreasureHunter", "宝さがし"},
    {"TrialTower", "試練の塔"},     {"TeamDetailInformation", "チーム"},
};

inline Stream<Unit> InitializePurchases() { return ReturnUnit(); }  // PurchaseManager
inline Stream<Unit> ProcessPendingOrder() { return ReturnUnit(); }  // PurchaseManager
Stream<Unit> OpenLegalNotation();                                   // LegalNotationDialog
Stream<Unit> OpenInvitationDialogLobby();                           // Matching and its InvitationDialogLobby
// HomeInvitation, which shows who invites the player, has no place in the home scene yet. HomeCourseEditor::Show
// yields at once; until there is a course, its scene shows the sky alone.

void AddMenus();  // all of the above, into the scene that is being made

}

// Says that it opens one day.
class ComingLaterMenu : public ExclusiveButtonBlockUI, public ILoadableMenu {};

}
