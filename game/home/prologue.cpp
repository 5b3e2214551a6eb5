#include "game/home/prologue.h"

#include "engine/core/text.h"
#include "engine/rx/run_to_end.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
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

FIELDS(Prologue, UserName, OK, Words)

namespace {

constexpr const char* asked = "Prologue";
constexpr int shortest = 3;  // as the services count

}

bool Prologue::IsDue()
{
    return !PlayerPrefsStaticInstance::HasKey(asked) &&
           gv::Instance().CurrentUser.Name() == OrvaneAuthenticator::Starter_User_Name;
}

void Prologue::OnStart()
{
    UserName->SetFilter(&EtcHelper::OnValidateName);
    _question = Words->Text();
    UserName->Values().Subscribe([this](const std::string& name) { TellWhatIsMissing(name); }).AddTo(this);
    // The way home outlives this screen.
    Bind(OK, MenuButtonType::Ok, [this] { return RunToEnd(AsStream(Enter(UserName->Text()))); });
}

// The services refuse a short name, and not in the words of a welcome. Who is told while he writes hardly hears them.
void Prologue::TellWhatIsMissing(const std::string& name)
{
    const int missing = shortest - static_cast<int>(Utf16Length(name));
    OK->Get<Image>()->SetStyle(missing > 0 ? "button-quiet" : "button-main");
    OK->Get<Label>()->SetText(missing > 0 ? Format("あと{0}文字", missing) : "決定");
    if (missing <= 0) {
        Words->SetText("いい名前です！\nもう、手紙がとどきます。");
    } else {
        Words->SetText(missing == 1 ? Format("もうひと声！\n「{0}ちゃん」は、どうですか？", name) : _question);
    }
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
