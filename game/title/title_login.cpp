// The way from the first tap to the game's server: the terms, the login, and taking over an account of another device.

#include "engine/core/text.h"
#include "game/data/due_news.h"
#include "game/server/backend_api.h"
#include "game/server/error_handler.h"
#include "game/server/exceptions.h"
#include "game/server/orvane_authenticator.h"
#include "game/server/server_api.h"
#include "game/server/tracking_manager.h"
#include "game/state/gv.h"
#include "game/state/user_config.h"
#include "game/title/title.h"
#include "game/ui/layout_viewer.h"
#include "game/ui/message_box.h"
#include "game/ui/navigation.h"
#include "game/ui/orvane_loading.h"

namespace Orvane {

namespace {

constexpr int wrongAccount = 21001;

bool IsMaintenance(const std::exception_ptr& error)
{
    constexpr Server::Refusal general{-2112618489};  // as any server of the maker's says it
    const auto why = RefusalOf(error);
    return why == Server::Refusal::Maintenance || why == general;
}

const OthersData& Terms() { return gv::Instance().GetOthersData(OthersCategory::TermOfService); }

Stream<Server::LoginResponse> LogInToServer()
{
    return ServerAPI::LoginAsObservable({BackendAPI::Current().SessionTicket});
}

// Ids and passwords have capitals alone. What is pasted often brings a blank along.
std::string KeyPart(const Ref<InputField>& field) { return ToUpper(Trim(field->Text())); }

}

Flow<Unit> Title::TryLogin()
{
    co_await DownloadOthersData();
    if (UserConfig::IsTermOfServiceAgreed() && !OthersDataVersions::IsUpdateTermOfService(Terms().UpdateDate)) {
        co_await Login();
    } else {
        AskForAgreement();
    }
}

Flow<Unit> Title::DownloadOthersData()
{
    const auto json = co_await HandleExceptionNext(EtcHelper::GetTitleDataJSON("OTHERS_JSON"));
    gv::Instance().SetOthersData(AllTitleDataBase::GetDataByJson<OthersData>(json));
}

// ---- Terms

void Title::AskForAgreement()
{
    std::string text =
        "ゲームをプレイするには利用規約に同意していただく必要があります。\n\n"
        "利用規約をご確認のうえ「同意する」をタップしてください。";
    if (!OthersDataVersions::IsFirstTimeTermOfService()) text = "利用規約が更新されました。\n" + text;
    TermOfServiceCheckText->SetText(text);
    TermOfServiceDialog->SetActive(true);
}

Flow<Unit> Title::AgreeToTerms()
{
    OthersDataVersions::UpdateTermOfService(Terms().UpdateDate);
    TermOfServiceDialog->SetActive(false);
    UserConfig::AgreeTermsOfService();
    ShowID();
    co_await Login();
}

Flow<Unit> Title::ReadTerms()
{
    TermOfServiceCheckDialog->SetActive(true);
    co_await TermOfServiceCheckViewer->CreateLayout(Terms().Article);
    TermOfServiceDialog->SetActive(false);
}

// ---- Login

Flow<Unit> Title::Login()
{
    std::optional<Server::LoginResponse> reply;
    try {
        const Scoped overlay{OrvaneLoading::Show()};
        reply = co_await LogInToServer();
    } catch (const Exception&) {
        if (!IsMaintenance(std::current_exception())) throw;
    }
    if (!reply) co_return co_await OpenMaintenanceDialog();

    _tutorialReply.reset();  // of an earlier try, maybe of another player
    TrackingManager::Instance().Login(BackendAPI::Current().PlayerID);
    co_await gv::Instance().Store(*reply);
    co_await Proceed(gv::Instance().CurrentUser.Status.TutorialStep);
}

Flow<Unit> Title::OpenMaintenanceDialog()
{
    const std::vector<std::string> keys{"MAINTENANCE_TITLE", "MAINTENANCE_END_DATE"};
    auto texts = co_await HandleExceptionNext(EtcHelper::GetTitleDataJSON(keys));
    MaintenanceTitle->SetText(texts[keys[0]]);
    MaintenanceEndTime->SetText(texts[keys[1]]);
    MaintenanceDialog->SetActive(true);
}

// ---- An account of another device

Flow<Unit> Title::ConnectAccount()
{
    bool isConnected = false;
    try {
        const Scoped overlay{OrvaneLoading::Show()};
        co_await BackendRethrow(gv::Instance().Authenticator().Transfer(KeyPart(AccountID), KeyPart(AccountPassword)));
        // The player comes back through the title. Nothing of it is kept but what he has still to be told.
        DueNews::Add(co_await LogInToServer());
        isConnected = true;
    } catch (const OrvaneClientBaseException& error) {
        if (error.Code != ErrorMessages::AccountNotFound && error.Code != ErrorMessages::InvalidAccount) throw;
    }
    if (!isConnected) {
        co_return co_await MessageBox::Confirm("データ引き継ぎ失敗", ErrorMessages::Get(wrongAccount).Message);
    }

    ID->SetText("プレイヤーID: " + BackendAPI::Current().PlayerID);
    co_await MessageBox::Confirm("データ引き継ぎ完了", "データの引き継ぎが完了しました。\nタイトルへ戻ります。");
    AccountID->SetText("");
    AccountPassword->SetText("");
    UserConfig::ResetTermOfServiceAgreed();
    AccountConnectDialog->SetActive(false);
    MenuDialog->SetActive(false);  // below it, and above what he taps next
}

}
