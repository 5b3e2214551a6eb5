/*
 * Runs the logo and notice sequence while logging in, then moves to the title. OnStart begins Run,
 * which awaits Show; Show logs in first and then races each step against a tap through UntilTap.
 * ToTitle passes on whether the last step was cut short, so that Uncover knows how to reveal the
 * new scene. A failure on the way is logged and still leads to the title.
 */
#include "game/title/caution.h"

#include "engine/core/log.h"
#include "engine/rx/combine.h"
#include "engine/ui/button.h"
#include "framework/clock/backend_chrono.h"
#include "framework/rx/observable.h"
#include "game/server/error_handler.h"
#include "game/server/orvane_authenticator.h"
#include "game/sound/sound_player.h"
#include "game/state/gv.h"
#include "game/ui/fade_controller.h"
#include "game/ui/navigation.h"

namespace Orvane {

FIELDS(Caution, BlackMask, LogoObject, LogoBackground, TapToSkip)

namespace {

constexpr double logoTime = 0.5;
constexpr double logoTimeAgain = 0.1;  // for who has read the notice before
constexpr double noticeTime = 2;
constexpr double clockTime = 10;

Stream<Unit> NoChangeOfScene() { return Observable::WaitForFalse(&SceneTransitionController::IsInTransition).First(); }

// The old scene has covered the screen already, or was left by a tap.
struct Uncover : ITransition {
    // With fades true the title fades in; otherwise the cover is dropped at once.
    explicit Uncover(bool fades) : fades(fades) {}
    Stream<Unit> Leave() override { return ReturnUnit(); }
    Stream<Unit> Entry() override
    {
        if (fades) return FadeController::Instance().FadeInWithSkipped();
        FadeController::Instance().Skip(0);
        return ReturnUnit();
    }
    bool fades;
};

}

void Caution::OnStart()
{
    BlackMask->SetActive(gv::Instance().ReadedCaution);
    if (SoundPlayer::Instance().IsPlayingBGM()) SoundPlayer::Instance().StopBGM();
    Bind(TapToSkip, MenuButtonType::Common, [this] { _tapped.OnNext(); });  // nobody listens before the login is done
    Run().Subscribe().AddTo(this);
}

Flow<Unit> Caution::Run()
{
    // A coroutine can't await inside a catch block, so success returns from within the try and the
    // failure path goes on below it.
    try {
        co_await Show();
        co_return;
    } catch (const std::exception&) {
        LogError("after the caution", std::current_exception());  // the player has read it
    }
    // The failure may have come during a change of scene, so that has to end before another one
    // starts.
    co_await NoChangeOfScene();
    co_await EtcHelper::TransitionToTitle();
}

Flow<Unit> Caution::Show()
{
    co_await Timer(gv::Instance().ReadedCaution ? logoTimeAgain : logoTime, Clock::Real);
    // Nothing listens to taps until this is done, so the login can't be skipped.
    co_await LogIn();

    auto& fader = FadeController::Instance();
    bool wasTapped = co_await UntilTap(NoChangeOfScene().Then([&fader](Unit) { return fader.FadeOutWithSkipped(); }));
    // The logo goes once the screen is covered, or at once after a tap.
    LogoObject->SetActive(false);
    LogoBackground->SetActive(false);
    if (wasTapped) {
        fader.Skip(0);
        // A tap on the logo skips only the logo and the fade-in. It is forgotten here, so the
        // notice still gets its full time.
        wasTapped = false;
    } else {
        wasTapped = co_await UntilTap(fader.FadeInWithSkipped());
    }

    // A tap during the fade-in or the notice skips all that is left, because the right-hand sides
    // are not run once wasTapped is true.
    wasTapped = wasTapped || co_await UntilTap(Timer(noticeTime, Clock::Real).ToUnit());
    wasTapped = wasTapped || co_await UntilTap(fader.FadeOutWithSkipped());
    co_await ToTitle(!wasTapped);
}

Flow<Unit> Caution::LogIn()
{
    auto& state = gv::Instance();
    co_await HandleExceptionNext(state.Authenticator().Authenticate(BackendAuthService::DefaultInfoRequestParams));

    const std::vector<std::string> keys{"ASKUS_URL", "FAQ_URL", "PRIVACY_POLICY_URL"};
    co_await HandleExceptionNext(
        EtcHelper::GetTitleDataJSON(keys).Do([&state](const std::map<std::string, std::string>& data) {
            // A missing key throws from at, which fails the login and takes the path in Run that
            // leads to the title.
            state.ContactUsURL = data.at("ASKUS_URL");
            state.FAQURL = data.at("FAQ_URL");
            state.PrivacyPolicyURL = data.at("PRIVACY_POLICY_URL");
        }));
    // Events and days go by the service's clock, which is asked for the time after the login.
    const auto isClockSet = [] { return BackendChrono::UtcNow().Year() > 1; };
    // An unset clock reads as year 1, so a later year means that the time has arrived. The wait is
    // limited to clockTime, 10 seconds.
    co_await HandleExceptionNext(Observable::WaitForTrue(isClockSet).First().Timeout(clockTime));
}

// True if a tap has cut the step short.
Stream<bool> Caution::UntilTap(const Stream<Unit>& step) { return Merge(step.To(false), _tapped.To(true)).First(); }

Flow<Unit> Caution::ToTitle(bool fades)
{
    gv::Instance().TitleTransitionOption = {TitleRoll::Title};
    co_await SceneTransitionController::Transition("Title", std::make_shared<Uncover>(fades));
}

}
