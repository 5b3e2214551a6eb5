/*
 * Tests smaller pieces of the interface, each on a stage of its own where it needs one: the text
 * made from HTML pages, the web view with its links, a window of pictures, a full-screen window
 * and the safe area. Taps go through the stage's hand, as a player's would, and the tests compare
 * texts, events and positions on the screen.
 */
#include <gtest/gtest.h>

#include "engine/app/open_address.h"
#include "engine/ui/display.h"
#include "engine/ui/rectangle.h"
#include "framework/assets/template_factory.h"
#include "game/ui/full_screen_tap_window.h"
#include "game/ui/image_info_window.h"
#include "game/ui/page_text.h"
#include "game/ui/safe_area_canvas.h"
#include "game/ui/web_view_dialog.h"
#include "game/ui/web_view_object.h"
#include "tests/support/test_stage.h"

using namespace Orvane;

TEST(PageText, ReadsWhatAPageSays)
{
    const struct {
        // Among the cases: a line break inside a paragraph becomes a space, a comment may contain
        // ">", and a script without an end swallows the rest of the page.
        const char* html;
        // A "<" from the page's text comes out full-width, so "&#x3C;size=900&#62;" is shown as
        // words and can't act as a rich text tag. Entities without their semicolon stay as they
        // are.
        const char* text;
    } pages[] = {
        {"<h2>題</h2><p>一\n  行目</p><p>二</p>", "<size=36><b>題</b></size>\n\n一 行目\n\n二"},
        {"<head><title>x</title></head>a<br>b<!-- c > --><ul><li>一</li><li>二</li></ul>", "a\nb\n・一\n・二"},
        {"<a class='x' href=\"https://e.com/?a=1&amp;b=2\">ここ</a>へ",
         "<link=https://e.com/?a=1&b=2><color=blue>ここ</color></link>へ"},
        {"1 &lt; 2 &#x3C;size=900&#62; &copy &amp", "1 ＜ 2 ＜size=900> &copy &amp"},
        {"<script>alert('</p>')</script>残り<script>", "残り"},
        {"壊れた<b", "壊れた<b>"},
        {"", ""},
    };
    for (const auto& [html, text] : pages) EXPECT_EQ(PageText(html), text);
}

TEST(WebView, OpensItsLinksOutsideAfterAskingAndNothingElse)
{
    TestStage stage;
    std::string opened;
    // Catches the address instead of handing it to the platform, so the test can compare it.
    SetAddressOpener([&](const std::string& address) { opened = address; });
    const auto dialog = stage.Clone<WebViewDialog>("Templates/UI/WebViewDialog");
    stage.Run(dialog->Open());
    stage.Pass(0.6s);
    stage.hand.Shoot("build/web_view.png");
    const auto view = dialog->GetInChildren<WebViewObject>();
    // The long link text fills the view, so that a tap on the text is sure to meet the link.
    view->LoadHTML("<a href='https://example.com'>" + std::string(600, 'x') + "</a>");
    stage.Frames(2);
    stage.hand.Tap("WebView/Text");
    stage.hand.Tap("Yes");
    stage.Pass(0.5s);
    EXPECT_EQ(opened, "https://example.com");
    // An address of another scheme must not even raise the question, so no message box may appear.
    view->LoadHTML("<a href='market://x'>" + std::string(600, 'x') + "</a>");
    stage.Frames(2);
    stage.hand.Tap("WebView/Text");
    stage.Pass(0.5s);
    EXPECT_FALSE(stage.World().FindByName("MessageBox"));
}

TEST(ImageInfoWindow, LeafsThroughAndClosesOnTheLastPicture)
{
    TestStage stage;
    const auto window = stage.Clone<ImageInfoWindow>("Templates/UI/ImageInfoWindow");
    window->Initialize(
        {{"CHR1008001_select_square.png"}, {"CHR1071003_select_square.png"}, {"CHR1072001_select_square.png"}});
    std::string log;
    window->OnClose().Subscribe([&](DialogCause) { log += "closed"; }).AddTo(stage);
    stage.Run(window->Open());
    stage.Pass(0.6s);
    EXPECT_FALSE(stage.World().FindByName("PrevButton"));
    // Until the last picture, CloseButton only leafs on. From 1 it leads to 2, NextButton to 3,
    // PrevButton back to 2 and CloseButton to 3 again. Only the next CloseButton, on the last
    // picture, closes the window.
    stage.hand.Tap("CloseButton");
    stage.Frames(2);
    stage.hand.Shoot("build/image_info.png");
    stage.hand.Tap("NextButton");
    EXPECT_FALSE(stage.World().FindByName("NextButton"));
    stage.hand.Tap("PrevButton");
    stage.hand.Tap("CloseButton");
    // Still empty after two taps on CloseButton, as neither was made on the last picture.
    EXPECT_EQ(log, "");
    stage.hand.Tap("CloseButton");
    stage.Pass(0.6s);
    EXPECT_EQ(log, "closed");
}

TEST(FullScreenTapWindow, GoesWithATap)
{
    TestStage stage;
    int taps = 0;
    for (const bool isAwaited : {true, false}) {
        // Stands for the screen that waits for the tap: the subscription ends with it.
        Life screen;
        FullScreenTapWindow::Open({"CHR1008001_InGame_CutIn.png"}).Subscribe([&](Unit) { ++taps; }).AddTo(screen);
        stage.Frames(3);
        stage.hand.Shoot("build/full_screen_tap.png");
        // The second time nobody listens any more. The window must still go with the tap, while
        // `taps` stays at 1 from the first round.
        if (!isAwaited) screen.Dispose();
        stage.hand.Tap("WindowButton");
        stage.Frames(2);
        EXPECT_EQ(taps, 1);
        EXPECT_FALSE(stage.World().FindByName("FullScreenTapWindow"));
    }
}

TEST(SafeArea, KeepsItsObjectClearAndItsBackdropWhole)
{
    TestStage stage;
    // Set before the menu is made. The screen is 1500 high and its safe part runs from 60 to 1400,
    // which leaves 60 at one end and 100 at the other.
    Display::Current().SetDevice({750, 1500}, {0, 60, 750, 1340}, 160);
    auto& menu = Instantiate("Home/HelpMenu");
    menu.SetActive(true);
    stage.Frames(2);
    EXPECT_EQ(menu.Get<Rectangle>()->ScreenArea(), Rect(0, 60, 750, 1340));
    // The backdrop belongs to the menu, which is cut to the safe part, so it must reach beyond its
    // parent to cover 0 to 1500.
    const Rect backdrop = menu.Find("Backdrop")->Get<Rectangle>()->ScreenArea();
    EXPECT_NEAR(backdrop.y, 0, 0.01);
    EXPECT_NEAR(backdrop.YMax(), 1500, 0.01);
}
