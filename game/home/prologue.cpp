/*
 * Asks a new player for his display name and then takes him home. Each change of the input field
 * recolours the button and rewrites the words; the button hands the name to Enter, which saves it,
 * marks the question as asked and changes to the Home scene. The hint and the button both pass the
 * text through Completed, so the name he is shown is the one that is sent.
 */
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

// Zero or less once the name is long enough. Utf16Length counts UTF-16 units, in which many emoji
// take two.
int Missing(const std::string& name) { return shortest - static_cast<int>(Utf16Length(name)); }

// Who is called ミカ needn't write any more.
std::string Completed(const std::string& name) { return Missing(name) == 1 ? name + "ちゃん" : name; }

}

bool Prologue::IsDue()
{
    // Only the presence of the key matters, so the 0 that Enter stores there is enough.
    return !PlayerPrefsStaticInstance::HasKey(asked) &&
           gv::Instance().CurrentUser.Name() == OrvaneAuthenticator::Starter_User_Name;
}

void Prologue::OnStart()
{
    UserName->SetFilter(&EtcHelper::OnValidateName);
    // Kept before the subscription, whose handler writes over it.
    _question = Words->Text();
    UserName->Values().Subscribe([this](const std::string& name) { TellWhatIsMissing(name); }).AddTo(this);
    // The way home outlives this screen.
    Bind(OK, MenuButtonType::Ok, [this] { return RunToEnd(AsStream(Enter(Completed(UserName->Text())))); });
}

// The services refuse a short name, and not in the words of a welcome. Who is told while he writes hardly hears them.
void Prologue::TellWhatIsMissing(const std::string& name)
{
    // ミカ lacks one, becomes ミカちゃん with five and gives -2, so he may go on; ミ lacks two, stays as
    // it is and is told so.
    const int missing = Missing(Completed(name));
    OK->Get<Image>()->SetStyle(missing > 0 ? "button-quiet" : "button-main");
    OK->Get<Label>()->SetText(missing > 0 ? Format("あと{0}文字", missing) : "決定");
    if (missing > 0) {
        Words->SetText(_question);
    } else {
        Words->SetText(Completed(name) == name ? "いい名前です！\nもう、手紙がとどきます。"
                                               : Format("3文字からです。\n「{0}」で、いいですか？", Completed(name)));
    }
}

Flow<Unit> Prologue::Enter(std::string name)
{
    std::exception_ptr failure;
    try {
        co_await UserConfig::UpdateDisplayName(gv::Instance().CurrentUser.UserID(), name);
    } catch (...) {
        // A catch block can't co_await, so the error is carried out of it to the message box.
        failure = std::current_exception();
    }
    if (failure) {
        co_await MessageBox::Confirm("ERROR", "ERROR=" + GetRootCauseMessage(failure));
        // Leaves before the key is set, so he stays on this screen and can try again.
        co_return;
    }
    PlayerPrefsStaticInstance::SetInt(asked, 0);
    co_await SceneTransitionController::Transition("Home", std::make_shared<TitleToHomeTransition>());
    UserConfig::AgreeTermsOfService();
}

}
