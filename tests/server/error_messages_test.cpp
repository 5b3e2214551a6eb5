/*
 * Looks error codes up, given as numbers or as text, and compares the title, message and severity
 * that come back. One table covers lookups with and without an override pair, and two last lines
 * pick out a title and a severity that differ from those in the table.
 */
#include "game/server/error_messages.h"

#include <gtest/gtest.h>

using namespace Orvane;
using ErrorMessages::Get;

TEST(ErrorMessages, SayWhatHappenedAndWhereItLeads)
{
    // The pair swaps the text for 63002. Passed with 1000, it takes away the line about the return
    // to the title, though the severity stays UnRecoverable.
    constexpr ErrorMessages::Overrider takenOver{63002, 61010};
    const std::string unexpected = "予期せぬエラーが発生しました";
    const std::string toTitle = "\nタイトル画面に戻ります";
    // The unlisted 12345 and the text "no code" both come out as 90000, printed code included,
    // while " 14006 " is understood in spite of its blanks.
    const struct {
        ErrorMessages::ErrorInfomation got;
        std::string message;
        ErrorServerity serverity;
    } cases[] = {
        {Get(1000), "ネットワークに接続できません" + toTitle + "\nエラーコード1000", ErrorServerity::UnRecoverable},
        {Get(11000), "日付が変わりました" + toTitle, ErrorServerity::UnRecoverable},
        {Get(14005), "ガチャチケットが不足しています", ErrorServerity::Recoverable},
        {Get(14022), unexpected + "\nエラーコード14022", ErrorServerity::Recoverable},
        {Get(-999997), unexpected + toTitle + "\nエラーコード-999997", ErrorServerity::UnRecoverable},
        {Get(90000), unexpected + "\nエラーコード90000", ErrorServerity::UnHandled},
        {Get(12345), unexpected + "\nエラーコード90000", ErrorServerity::UnHandled},
        {Get("no code"), unexpected + "\nエラーコード90000", ErrorServerity::UnHandled},
        {Get(" 14006 "), "ポイントが不足しています", ErrorServerity::Recoverable},
        {Get(63002, takenOver),
         "このアカウントはすでに別の端末に引き継ぎが完了しています。\n新しくゲームを始めるにはアプリを削除し\n"
         "もう一度ダウンロードしてください",
         ErrorServerity::UnRecoverable},
        {Get(1000, takenOver), "ネットワークに接続できません\nエラーコード1000", ErrorServerity::UnRecoverable},
    };
    for (const auto& [got, message, serverity] : cases) {
        EXPECT_EQ(got.Message, message);
        EXPECT_EQ(got.Serverity, serverity) << message;
        EXPECT_EQ(got.Title, "エラー");
    }
    EXPECT_EQ(Get(15015).Title, "メンテナンス");
    EXPECT_EQ(Get(40000).Serverity, ErrorServerity::CashClearAndRebootRequired);
}
