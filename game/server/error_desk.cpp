#include "game/server/error_desk.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/rx/time.h"
#include "framework/app/scenes.h"

namespace Orvane {

namespace {

// A unit however it ends: one box or change of scene that goes wrong must not keep back all that follow.
Stream<Unit> Ended(const Stream<Unit>& stream)
{
    return stream.DoOnError([](const std::exception_ptr& error) { LogError("after an error", error); })
        .Catch([] { return ReturnUnit(); })
        .DefaultIfEmpty({});
}

}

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
        co_await Ended(OpenBox(notice.Message, notice.Title));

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
    // Whatever else fails until the title is there ends with the old scene. What fails in the new one is news again.
    const Group leaving = _waiting;
    const Scoped atTitle{SceneController::OnSceneLoaded().First().Subscribe([this](const auto&) { TellAll(false); })};
    co_await Ended(GoToTitle());
    Tell(leaving, false);
}

void ErrorDesk::Tell(const Group& group, bool stays)
{
    std::erase_if(_waiting, [&](const auto& one) { return std::ranges::count(group, one) > 0; });
    for (const auto& one : group) one->End.OnNext(stays);
}

void ErrorDesk::TellAll(bool stays) { Tell(Group(_waiting), stays); }

}
