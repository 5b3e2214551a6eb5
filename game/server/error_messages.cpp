// The table of all messages by code. Neighbours with the same message share a row.

#include "game/server/error_messages.h"

#include <algorithm>

#include "engine/core/text.h"

namespace Orvane::ErrorMessages {

namespace {

// A range of codes with both ends included: {14000, 14004} covers 14004, and 14005 needs a row of
// its own. With first above last it would match nothing.
struct Codes {
    // Not explicit, so that a row for a single code can start with the bare number, as in {1000,
    // ...}. It becomes the range from 1000 to 1000.
    constexpr Codes(int one) : first(one), last(one) {}
    constexpr Codes(int first, int last) : first(first), last(last) {}
    int first;
    int last;
};

// The fields stand in the order in which the table lists them, and the rows are filled by
// position. The message is the bare text; Get adds the lines about the title and the code, so a
// row shouldn't contain them.
struct Row {
    Codes codes;
    ErrorServerity serverity;
    ErrorCodeDisplayType displayType;
    const char* message;
};

using enum ErrorServerity;
using enum ErrorCodeDisplayType;

// Get compares with this code to choose the title, so it has to stay equal to the code of the row
// that it belongs to.
constexpr int maintenanceOfTheShop = 15015;
// Shared by many rows that differ only in code and serverity. Most of these have Show, so the
// number below the text is what tells them apart.
constexpr const char* unexpected = "予期せぬエラーが発生しました";
constexpr const char* banned = "お客様のアカウントはご利用を制限されています";

// clang-format off
constexpr Row table[] = {
    {1000, UnRecoverable, Show, "ネットワークに接続できません"},
    {10000, UnHandled, Show, unexpected},
    {11000, UnRecoverable, Hide, "日付が変わりました"},
    {11001, UnRecoverable, Hide, "別の端末でログインしました"},
    {{11002, 11003}, UnRecoverable, Show, unexpected},
    {11004, UnRecoverable, Show, "新しいデータがあります"},
    {{11005, 11006}, UnRecoverable, Show, unexpected},
    {11008, Recoverable, Hide, "年齢帯設定は翌月の午前4時まで変更できません"},
    {11009, Recoverable, Hide, "ユーザーが見つかりません"},
    {11010, UnRecoverable, Hide, "新しいデータがあります"},
    {11011, UnRecoverable, Hide, "データが更新されました"},
    {11012, UnRecoverable, Hide, "この端末の日付が、ずれているようです。\nなおして、もう一度ひらいてください。"},
    {{12000, 12003}, UnRecoverable, Show, unexpected},
    {{13000, 13004}, UnRecoverable, Show, unexpected},
    {{14000, 14004}, UnRecoverable, Show, unexpected},
    {14005, Recoverable, Hide, "ガチャチケットが不足しています"},
    {14006, Recoverable, Hide, "ポイントが不足しています"},
    {14007, Recoverable, Hide, "アイテムが不足しています"},
    {14008, Recoverable, Hide, "Lvが上限に達しています"},
    {14009, Recoverable, Hide, "進化が上限に達しています"},
    {14010, Recoverable, Hide, "進化するにはLvを最大まで上げてください"},
    {14011, Recoverable, Hide, "覚醒段階が上限に達しています"},
    {14012, Recoverable, Hide, "スキルLvが上限に達しています"},
    {{14013, 14017}, UnRecoverable, Show, unexpected},
    {14018, Recoverable, Hide, "文字制限を超えています"},
    {14019, Recoverable, Hide, "ゴールドが不足しています"},
    {{14020, 14021}, Recoverable, Hide, "オーブが不足しています"},
    {14022, Recoverable, Show, unexpected},
    {{14023, 14025}, UnRecoverable, Show, unexpected},
    {{15000, 15002}, UnRecoverable, Show, unexpected},
    {{15004, 15006}, Recoverable, Hide, "既に購入済みです"},
    {15007, Recoverable, Hide, "これ以上進行できません"},
    {{15008, 15009}, UnRecoverable, Show, unexpected},
    {15010, Recoverable, Hide, "これ以上購入することはできません"},
    {15011, Recoverable, Hide, "今月の課金上限に達しました"},
    {{15012, 15013}, Recoverable, Hide, "アイテムが不足しています"},
    {15014, Recoverable, Hide, "購入可能なプレイヤーLvに達してません"},
    {15015, Recoverable, Hide, "現在メンテナンス中です"},
    {15016, Recoverable, Hide, "所持上限に達しているアイテムがあります\n所持数を減らしてから再度お試しください"},
    {{16000, 16004}, UnRecoverable, Show, unexpected},
    {16005, Recoverable, Hide, "クエストの参加条件を満たしていない\nプレイヤーがいます"},
    {16006, UnRecoverable, Hide, "参加できないクエストです"},
    {18000, Recoverable, Hide, "チームの作成に失敗しました"},
    {18001, Recoverable, Hide, "そのチームは存在しません"},
    {{18002, 18006}, UnRecoverable, Show, unexpected},
    {18007, Recoverable, Hide, "既にフォロー済みです"},
    {18008, Recoverable, Hide, "フォロー上限のためフォローできません"},
    {18009, Recoverable, Hide, "申請相手がフォロワー上限のためフォローできません"},
    {18010, UnRecoverable, Show, unexpected},
    {18011, Recoverable, Hide, "そのプレイヤーIDは存在しません"},
    {18012, Recoverable, Hide, "いまは、声がとどきません。\n少し待って、もう一度どうぞ。"},
    {{19000, 19006}, UnRecoverable, Show, unexpected},
    {20000, UnHandled, Show, unexpected},
    {21000, Recoverable, Hide, "タイムアウトしました"},
    {21001, Recoverable, Hide, "プレイヤーIDが一致しませんでした。\n入力された情報に間違いがないかご確認ください。"},
    {24000, Recoverable, Hide, "Lvが上限に達しています"},
    {24001, Recoverable, Hide, "進化が上限に達しています"},
    {24002, Recoverable, Hide, "未習得のスキルです"},
    {24003, Recoverable, Hide, "スキルLvが上限に達しています"},
    {24004, Recoverable, Hide, "このキャラクターを獲得していません"},
    {24005, Recoverable, Hide, "覚醒段階が上限に達しています"},
    {24006, Recoverable, Hide, "進化Lv2でスキル極化が可能です"},
    {24007, Recoverable, Hide, "同じキャラクターが編成中のため選択できません"},
    {24008, Recoverable, Hide, "名前は10文字まで入力出来ます"},
    {24009, Recoverable, Hide, "名前が入力されていません"},
    {24010, Recoverable, Hide, "受け取れるメールがありません"},
    {{25000, 25001}, Recoverable, Hide, "オーブが不足しています"},
    {25002, Recoverable, Hide, "ガチャチケットが不足しています"},
    {26000, Recoverable, Hide, "解放されていないクエストの為、参加画面から離脱します"},
    {26001, Recoverable, Hide, "このクエストは未開放です"},
    {26002, Recoverable, Hide, "参加申請がキャンセルされました"},
    {26003, Recoverable, Hide, "クエストの参加条件を満たしていないユーザーが離脱しました"},
    {26004, Recoverable, Hide, "チャレンジ機能を使える条件を満たしていません"},
    {26005, Recoverable, Hide, "いまは、返事がありません。\n走っている友だちは、もうすぐもどります。"},
    {26006, Recoverable, Hide, "既にこのプレイヤーは参加しています"},
    {26007, Recoverable, Hide, "既に参加済みのチームです"},
    {28000, Recoverable, Hide, "これはあなたの ID です"},
    {28001, Recoverable, Hide, "このプレイヤーはフォロー済です"},
    {28002, Recoverable, Hide, "フォロー上限のためフォローできません"},
    {30000, UnHandled, Show, unexpected},
    {36000, Recoverable, Hide, "ホストとの通信が切断されました"},
    {36001, UnRecoverable, Hide, "通信が切断されました"},
    {36002, Recoverable, Show, unexpected},
    {36003, Recoverable, Hide, "チームが解散されました"},
    {36004, Recoverable, Hide, "入室に失敗しました\nチームが解散された可能性があります"},
    {36005, Recoverable, Hide, "満員のためチームに参加できませんでした"},
    {36006, Recoverable, Hide, "入室に失敗しました\nチームが解散された可能性があります"},
    {36007, Recoverable, Hide, "チームは、もう出発しています。\n走っている友だちは、もうすぐもどります。"},
    {36008, Recoverable, Hide, "サーバーが満員です\nしばらくしてから再度お試しください"},
    {40000, CashClearAndRebootRequired, Show, "データのダウンロードに失敗しました\nデータが破損している可能性があります\nアプリの再起動をお試しください"},
    {41000, UnRecoverable, Hide, "空き容量が不足しています"},
    {41001, UnRecoverable, Hide, "タイムアウトしました"},
    {{41002, 41004}, UnRecoverable, Hide, "データの受信に失敗しました"},
    {41005, Recoverable, Show, unexpected},
    {{42000, 42001}, CashClearAndRebootRequired, Show, "データのダウンロードに失敗しました\nデータが破損している可能性があります\nアプリを再起動かキャッシュクリアをお試しください"},
    {50000, UnHandled, Show, "購入がキャンセルされました"},
    {55000, UnRecoverable, Show, "前回の決済処理が完了してしていません"},
    {55001, Recoverable, Show, unexpected},
    {55002, Recoverable, Show, "前回の決済処理が完了してしていません"},
    {{55003, 55004}, Recoverable, Show, unexpected},
    {55005, Recoverable, Hide, "購入をキャンセルしました"},
    {55006, Recoverable, Show, unexpected},
    {55007, UnRecoverable, Show, "購入は既に完了しています"},
    {60000, UnHandled, Show, unexpected},
    {{61000, 61003}, UnRecoverable, Show, "データの受信に失敗しました"},
    {61004, UnRecoverable, Show, unexpected},
    {61005, Recoverable, Hide, "入力したIDかパスワードが間違っています"},
    {61006, Recoverable, Hide, "検索したIDのプレイヤーは見つかりませんでした"},
    {61007, UnRecoverable, Show, "通信エラーが起こりました\n電波の良い所で再度試してください"},
    {61008, UnRecoverable, Hide, "Backend認証に失敗しました。\n再度このシーンを読み込みます。"},
    {61009, UnRecoverable, Hide, "データ取得に失敗しました。\n再度このシーンを読み込みます。"},
    {61010, UnRecoverable, Hide, "このアカウントはすでに別の端末に引き継ぎが完了しています。\n新しくゲームを始めるにはアプリを削除し\nもう一度ダウンロードしてください"},
    {61011, UnRecoverable, Show, unexpected},
    {{62000, 62006}, Recoverable, Show, unexpected},
    {62007, UnRecoverable, Show, "通信エラーが起こりました\n電波の良い所で再度試してください"},
    {63000, UnRecoverable, Hide, banned},
    {63001, UnRecoverable, Show, unexpected},
    {63002, Recoverable, Hide, "指定したアカウントが存在しません"},
    {{63003, 63004}, UnRecoverable, Show, unexpected},
    {63005, Recoverable, Hide, "無効な値が入力されました"},
    {{63006, 63013}, UnRecoverable, Show, unexpected},
    {63014, UnRecoverable, Show, "通信エラーが発生しました"},
    {{64000, 64003}, UnRecoverable, Show, unexpected},
    {64004, UnRecoverable, Show, "ユーザー認証が正常に行われませんでした。\nしばらくしてから再度お試しください。"},
    {64005, UnRecoverable, Show, unexpected},
    {90000, UnHandled, Show, unexpected},
    {{91000, 91003}, UnRecoverable, Show, unexpected},
    {-2112618490, UnRecoverable, Hide, banned},
    {-999997, UnRecoverable, Show, unexpected},
    {-999993, UnRecoverable, Hide, "ただいまメンテナンス中です\n完了までしばらくお待ちください\n詳細については公式サイトのお知らせをご覧ください"},
};
// clang-format on

const Row* Find(int code)
{
    // Goes through the rows from the top, so their order doesn't matter and the negative codes can
    // stand at the end. Should two ranges overlap, the upper row wins.
    const auto* found = std::ranges::find_if(
        table, [code](const Row& row) { return row.codes.first <= code && code <= row.codes.last; });
    // Gaps between the ranges are normal: 11007 and 15003 have no row and give null. The pointer
    // leads into the constant table, so nobody has to free it.
    return found == std::end(table) ? nullptr : found;
}

}

// Builds the message in fixed order: text, line about the title, line with the code. Get(1000)
// gives "ネットワークに接続できません", then "タイトル画面に戻ります", then "エラーコード1000". Get(14005) gives its text alone,
// being Recoverable and Hide.
ErrorInfomation Get(int code, std::optional<Overrider> overrider)
{
    // Replaces the code before the lookup, so text, serverity, title and the number shown all come
    // from the other code. With {14005, 25002}, a 14005 is reported as 25002 throughout, and the
    // caller finds 25002 in Code.
    if (overrider && code == overrider->BaseCode) code = overrider->OverrideCode;
    const auto* row = Find(code);
    // Calls itself without the overrider. One that maps 90000 to a code without a row would
    // otherwise lead back here without end. The row of Unexpected must therefore stay in the
    // table. The result carries 90000, not the code that was asked for.
    if (!row) return Get(Unexpected);

    std::string message = row->message;
    // Only UnRecoverable gets this line. CashClearAndRebootRequired and UnHandled also lead to the
    // title, but their messages don't announce it. An overrider drops the line by its mere
    // presence, whether or not its BaseCode was the one met.
    if (row->serverity == UnRecoverable && !overrider) message += "\nタイトル画面に戻ります";
    // Comes last, below the line about the title. Get(90000) gives "予期せぬエラーが発生しました" and
    // "エラーコード90000", with nothing in between since 90000 is UnHandled. After an override the
    // number is that of the new code.
    if (row->displayType == Show) message += "\nエラーコード" + std::to_string(code);
    // The code is compared after the override, so a code that is turned into 15015 gets the title
    // of the maintenance as well. DisplayType is passed on although the message already contains
    // its effect.
    return {message, row->serverity, row->displayType, code == maintenanceOfTheShop ? "メンテナンス" : "エラー", code};
}

ErrorInfomation Get(std::string_view code, std::optional<Overrider> overrider)
{
    // Starts as Unexpected and relies on keeping that value if the text is no number. "14005"
    // finds its row, while "abc" ends up as 90000.
    int number = Unexpected;
    TryParseNumber(code, number);
    // The overrider sees the number after parsing, so one with the BaseCode 90000 also catches
    // texts that are no number.
    return Get(number, overrider);
}

}
