#include "game/server/error_desk.h"

#include <algorithm>

#include "engine/rx/time.h"
#include "framework/app/scenes.h"
#include "framework/core/logging.h"
#include "game/data/helpers/navigation.h"
#include "game/ui/message_box.h"

namespace Orvane {

ErrorDesk::ErrorDesk() : OpenBox(&MessageBox::Error) {}

Stream<bool> ErrorDesk::Show(Notice notice)
{
    const auto waiting = std::make_shared<Waiting>();
    waiting->Notice = std::move(notice);
    _waiting.push_back(waiting);
    if (!std::exchange(_isWorking, true)) Work().Subscribe().AddTo(life);
    return waiting->End;
}

Flow<Unit> ErrorDesk::Work()
{
    while (!_waiting.empty()) {
        const auto notice = _waiting.front()->Notice;
        // However the box ends, the player has seen it: it must not keep the next ones back.
        co_await OpenBox(notice.Message, notice.Title)
            .DoOnError([](const std::exception_ptr& error) { Logging::LogException(error); })
            .Catch([] { return ReturnUnit(); })
            .DefaultIfEmpty({});

        Group read;
        std::ranges::copy_if(_waiting, std::back_inserter(read), [&](const auto& one) {
            return one->Notice.Message == notice.Message && one->Notice.Title == notice.Title;
        });
        bool leaves = false;
        for (const auto& one : read) {
            if (!one->Notice.Leave) continue;
            one->Notice.Leave();
            leaves = true;
        }
        if (leaves) {
            co_await ReturnToTitle();
        } else {
            Tell(read, true);
        }
    }
    _isWorking = false;
}

Flow<Unit> ErrorDesk::ReturnToTitle()
{
    // A change of scene that is under way may itself wait for what has failed: it has to hear of the end first.
    while (SceneTransitionController::IsInTransition()) {
        TellAll(false);
        co_await NextFrame();
    }
    // What fails in the new scene is no longer part of this.
    const Scoped atNewScene{
        SceneController::OnSceneLoaded().First().Subscribe([this](const auto&) { TellAll(false); })};
    co_await EtcHelper::TransitionToTitle()
        .DoOnError([this](const std::exception_ptr& error) {
            Logging::LogException(error);
            TellAll(false);
        })
        .Catch([] { return ReturnUnit(); })
        .DefaultIfEmpty({});
}

void ErrorDesk::Tell(const Group& group, bool stays)
{
    std::erase_if(_waiting, [&](const auto& one) { return std::ranges::count(group, one) > 0; });
    for (const auto& one : group) one->End.OnNext(stays);
}

void ErrorDesk::TellAll(bool stays) { Tell(Group(_waiting), stays); }

}
