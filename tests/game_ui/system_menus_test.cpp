/*
 * Walks through the menus of settings, help, accounts and articles as a player would and checks
 * where they lead and what they keep. The fixture builds a Home scene with these menus, sets the
 * articles and addresses in the global state and catches each address the game wants to open.
 * Settings are written to the player's preferences before a menu opens and read again after it is
 * left, because the menu loads them on the way in and saves them on the way out.
 */
#include <gtest/gtest.h>

#include "engine/app/content.h"
#include "engine/app/open_address.h"
#include "engine/core/log.h"
#include "engine/ui/button.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "framework/prefs/player_prefs.h"
#include "game/server/backend_api.h"
#include "game/server/orvane_authenticator.h"
#include "game/server/server_settings.h"
#include "game/state/gv.h"
#include "game/ui/help_menu.h"
#include "game/ui/menu_dialog.h"
#include "game/ui/menu_transition_controller.h"
#include "service/embedded/in_process.h"
#include "tests/support/log_lines.h"
#include "tests/support/test_stage.h"

using namespace Orvane;
namespace Prefs = PlayerPrefsStaticInstance;

namespace {

// The menus as home holds them, over an empty home.
struct SystemMenus : testing::Test {
    // Declared before the stage and so destroyed after it: an address opened while the stage is
    // taken down still finds a living string.
    std::string opened;
    TestStage stage;

    SystemMenus()
    {
        // Built inside the callback so that the objects belong to the new scene.
        stage.World().LoadScene("Home", LoadMode::Single, [this] {
            auto& home = stage.World().NewEntity("Menu_Home");
            home.Add<HelpMenu>();
            // The dialog hangs below Menu_Home, while the menus in the loop become roots of the
            // scene.
            Instantiate("Home/MenuDialog", &home);
            for (const auto* name : {"OptionMenu", "OthersMenu", "HelpMenu", "DeleteAccountDialog", "SystemMenu"}) {
                Instantiate(std::string("Home/") + name);
            }
        });
        SetAddressOpener([this](const std::string& address) { opened = address; });
        auto articles = AllTitleDataBase::GetDataByJson<OthersData>(ReadContent("settings", "TitleData/OTHERS_JSON"));
        // Takes this article out, so that one page has nothing to show. ShowArticlesAndPurchases
        // relies on it.
        std::erase_if(articles, [](const OthersData& one) { return one.Category == OthersCategory::FundSettlement; });
        gv::Instance().SetOthersData(articles);
        gv::Instance().FAQURL = "https://example.com/faq";
        gv::Instance().ContactUsURL = "https://example.com/support";
    }
    // Waits until the opening is over, so that the taps that follow meet the dialog in its place.
    void OpenMenu()
    {
        stage.Run(stage.World().Find<MenuDialog>()->Open());
        stage.Pass(0.6s);
    }
    void Shoot(const char* name)
    {
        stage.Pass(0.6s);
        stage.hand.Shoot(std::string("build/") + name + ".png");
    }
    bool Shows(const char* name) { return bool(stage.World().FindByName(name)); }
    // Reaches the settings by the scene's parameter, as a link from another place would, and not
    // through the menu dialog.
    void Jump(const std::string& page) { stage.Run(SceneParameter::ChangeTargetScene(SceneType::Option, page)); }
};

}

TEST_F(SystemMenus, ComeBackToTheDialogThatLedToThem)
{
    OpenMenu();
    Shoot("menu_dialog");
    // The dialog gives way to the settings. Their back button must bring it up again, whereas the
    // home button of the others leads to Home without it.
    stage.hand.Tap("OptionsButton");
    EXPECT_FALSE(Shows("MenuDialog"));
    stage.hand.Tap("Menu_Option/BackButton");
    EXPECT_TRUE(Shows("MenuDialog"));
    stage.hand.Tap("OthersButton");
    stage.hand.Tap("Menu_Other/HomeButton");
    EXPECT_TRUE(Shows("Menu_Home"));
    EXPECT_FALSE(Shows("MenuDialog"));
}

TEST_F(SystemMenus, LeadOutOfTheGameOnlyAfterAQuestion)
{
    OpenMenu();
    stage.hand.Tap("FAQButton");
    stage.hand.Tap("No");
    stage.hand.Tap("FAQButton");
    // Checked with the second question still open: neither "No" nor the question itself may open
    // the page.
    EXPECT_EQ(opened, "");
    stage.hand.Tap("Yes");
    stage.Pass(0.5s);
    EXPECT_EQ(opened, "https://example.com/faq");

    stage.hand.Tap("DeleteAccountButton");
    Shoot("delete_account");
    stage.hand.Tap("ComfirmButton");
    // Takes the address and empties `opened` in one step. If the click below sent a second
    // request, it would be seen there.
    const auto request = std::exchange(opened, "");
    stage.World().FindByName("ComfirmButton")->Get<Button>()->Click();  // while the dialog closes
    stage.Pass(0.5s);
    EXPECT_EQ(opened, "");
    // The form is chosen by a parameter added to the contact address, and the subject goes along
    // percent-encoded.
    EXPECT_TRUE(request.starts_with("https://example.com/support?ticket_form_id=")) << request;
    EXPECT_NE(request.find("&tf_subject=%E3%82%A2%E3%82%AB"), std::string::npos) << request;
    EXPECT_EQ(request.find("&p="), std::string::npos) << request;

    // Nobody shall believe to have applied where no page opens.
    const LogLines expected;
    gv::Instance().ContactUsURL = "";
    stage.hand.Tap("DeleteAccountButton");
    stage.hand.Tap("ComfirmButton");
    // With no page to open, the player is told so in a message, which has to be confirmed before
    // the menu can go on.
    stage.hand.Expect("ブラウザを開けませんでした", "Message");
    stage.hand.Tap("OK");

    stage.hand.Tap("TitleButton");
    stage.hand.Tap("No");
    stage.Pass(0.5s);
    // Refusing to return to the title leaves this flag set and the dialog open.
    EXPECT_TRUE(gv::Instance().NoCheckLeaveHome);
    EXPECT_TRUE(Shows("MenuDialog"));
}

TEST_F(SystemMenus, SlideInAndOut)
{
    // The menu is still inactive, so it is picked from the roots of the scene and switched on by
    // hand.
    for (auto* root : stage.World().ActiveScene().Roots()) {
        if (root->Name() == "SystemMenu") root->SetActive(true);
    }
    Shoot("system_menu");
    stage.hand.Tap("SystemMenu/CloseButton");
    // The menu slides out first and is gone only after that.
    stage.Pass(0.5s);
    EXPECT_FALSE(Shows("SystemMenu"));
}

TEST_F(SystemMenus, KeepVolumesAndSteeringWhenTheyAreLeft)
{
    // Stored before the jump, since the menu takes its state from the preferences when it opens.
    Prefs::SetFloat("BGM_Volume", 7);
    Prefs::SetBool("BGM_Toggle", true);
    Prefs::SetFloat("VOICE_Volume", 3);  // without its toggle: off
    Jump("");
    Shoot("option_1");
    const auto part = [this](const char* path) { return stage.World().FindByName(path); };
    EXPECT_EQ(part("BGM/Slider")->Get<Slider>()->Value(), 7);
    // The stored volume of 3 doesn't matter here: a voice that is off locks its slider.
    EXPECT_FALSE(part("Voice/Slider")->Get<Slider>()->IsInteractable());

    stage.hand.Tap("BGM/Toggle");
    stage.hand.Tap("SFX/Slider");
    stage.hand.Tap("Controls/Tap");
    // The toggle has been tapped, but the preference still holds the old value. Changes are shown
    // at once and saved only when the menu is left.
    EXPECT_TRUE(Prefs::GetBool("BGM_Toggle"));
    EXPECT_TRUE(Shows("Tap/CheckImage"));
    EXPECT_FALSE(Shows("ButtonMove/CheckImage"));
    stage.hand.Tap("Menu_Option/BackButton");
    EXPECT_FALSE(Prefs::GetBool("BGM_Toggle"));
    // Switching the music off keeps its volume of 7, so it comes back as loud as before.
    EXPECT_EQ(Prefs::GetFloat("BGM_Volume"), 7);
    // The tap on the slider has set 5, although nothing was stored for the effects beforehand.
    EXPECT_EQ(Prefs::GetFloat("SFX_Volume"), 5);
    EXPECT_EQ(Prefs::GetInt(gv::ControlTypeKey), 1);
}

TEST_F(SystemMenus, OpenOnTheAskedPageOfTheSettingsAndLeaveTheOthersAlone)
{
    Prefs::SetFloat("BGM_Volume", 9);
    // Names the page to open. The jumps below go from page to page without leaving the settings by
    // a button.
    Jump(SceneParameter::Option_Data);
    Shoot("option_2");
    EXPECT_TRUE(Shows("DownloadButton"));
    stage.hand.Tap("DownloadButton");  // all content is here already
    stage.hand.Tap("OK");
    stage.Pass(0.5s);
    Jump(SceneParameter::Option_Account);
    EXPECT_TRUE(Shows("AccountConnect"));
    // An unknown name falls back to the environment page instead of failing.
    Jump("nonsense");
    EXPECT_TRUE(Shows("EnvironmentSettingTab"));
    stage.hand.Tap("Menu_Option/HomeButton");
    // The volume was not touched, so opening several pages and leaving must save it as it was.
    EXPECT_EQ(Prefs::GetFloat("BGM_Volume"), 9);
}

TEST_F(SystemMenus, ShowTheAccountsKeysAndMakeANewPassword)
{
    // Requests to the server's address are answered inside this process, so login and the change
    // of password need no network. It must stand before Authenticate, which sends the first
    // request.
    service::AnswerInProcess(Own<ServerSettings>().Address, std::make_shared<service::Services>());
    BackendAPI::Current().TitleID = Accounts::TitleID;
    auto& login = gv::Instance().Authenticator();
    stage.Run(login.Authenticate(BackendAuthService::DefaultInfoRequestParams));
    // Kept from before the change, to compare with what the server hands out later.
    const auto former = login.AccountPassword();

    Jump(SceneParameter::Option_Account);
    Shoot("option_3");
    stage.hand.Expect(login.AccountID(), "AccountID");
    stage.hand.Expect(former, "AccountPassword");
    stage.hand.Tap("PasswordCopyButton");
    stage.hand.Expect("引き継ぎパスワードをコピーしました", "Message");
    stage.hand.Tap("OK");

    stage.hand.Tap("AccountConnect");
    stage.hand.Tap("No");
    // Refusing the question must leave the password alone, for a new one takes the place of the
    // old.
    EXPECT_EQ(login.AccountPassword(), former);
    stage.hand.Tap("AccountConnect");
    stage.hand.Tap("Yes");
    stage.hand.Expect("更新しました", "Message");
    EXPECT_NE(login.AccountPassword(), former);
    // The open page must show the new password too, not only the authenticator hold it.
    stage.hand.Expect(login.AccountPassword(), "AccountPassword");
}

TEST_F(SystemMenus, ShowArticlesAndPurchases)
{
    // No paid orbs are set, so the page shows 0. Bonus and free orbs are counted together: 5 and 7
    // make 12.
    gv::Instance().CurrentUser.Orb = {.Bonus = 5, .Free = 7};
    stage.Run(MenuTransitionController::Instance().Transition("Other"));
    Shoot("others_1");
    EXPECT_TRUE(Shows("RightsNotatiaonInformationTab/Viewer/Text"));
    stage.hand.Tap("PurchaseInformationButton");
    Shoot("others_2");
    stage.hand.Expect("0個", "PaidOrb");
    stage.hand.Expect("12個", "FreeOrb");
    const LogLines expected;
    // The fixture removed this article. The tab must open all the same, and `expected` is there
    // for the log lines.
    stage.hand.Tap("FundSettlementActSelectedButton");  // has no article
    stage.Pass(0.2s);
    EXPECT_TRUE(Shows("FundSettlementActSelectedTab"));
    // Help is reached from the settings here, so the test leaves the articles for them first.
    Jump("");
    stage.hand.Tap("HelpButton");
    Shoot("help");
    EXPECT_TRUE(Shows("Menu_Help"));
}
