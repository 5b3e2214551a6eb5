#include "game/home/prologue.h"

#include "engine/rx/run_to_end.h"
#include "engine/ui/button.h"
#include "framework/app/scenes.h"
#include "framework/core/exceptions.h"
#include "framework/prefs/player_prefs.h"
#include "game/data/helpers/texts.h"
#include "game/home/home_transitions.h"
#include "game/server/orvane_authenticator.h"
#include "game/state/gv.h"
#include "game/state/user_config.h"
#include "game/ui/message_box.h"

namespace Orvane {

FIELDS(Prologue, UserName, OK)

namespace {

constexpr const char* asked = "Prologue";

}

bool Prologue::IsDue()
{
    return !PlayerPrefsStaticInstance::HasKey(asked) &&
           gv::Instance().CurrentUser.Name() == OrvaneAuthenticator::Starter_User_Name;
}

void Prologue::OnStart()
{
    UserName->SetFilter(&EtcHelper::OnValidateName);
    // The way home outlives this screen.
    Bind(OK, MenuButtonType::Ok, [this] { return RunToEnd(AsStream(Enter(UserName->Text()))); });
}

Flow<Unit> Prologue::Enter(std::string name)
{
    std::exception_ptr failure;
    try {
        co_await UserConfig::UpdateDisplayName(gv::Instance().CurrentUser.UserID(), name);
    } catch (...) {
        failure = std::current_exception();
    }
    if (failure) {
        co_await MessageBox::Confirm("ERROR", "ERROR=" + GetRootCauseMessage(failure));
        co_return;
    }
    PlayerPrefsStaticInstance::SetInt(asked, 0);
    co_await SceneTransitionController::Transition("Home", std::make_shared<TitleToHomeTransition>());
    UserConfig::AgreeTermsOfService();
}

}
