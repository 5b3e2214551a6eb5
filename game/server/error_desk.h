#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/rx/flow.h"
#include "engine/rx/subject.h"
#include "game/ui/message_box.h"
#include "game/ui/navigation.h"

namespace Orvane {

// Where errors wait to be shown. Only one box is open at a time, errors with the same words share it, and there is one
// way back to the title, however many failures lead there. It lives as long as the process: what a box promises happens
// even if the screen that had the failure is gone by then.
class ErrorDesk {
public:
    struct Notice {
        std::string Message;
        std::string Title;
        Function<void()> Leave;  // run before the way back to the title; none: the player stays where he is
    };
    using Box = Function<Stream<Unit>(const std::string& message, const std::string& title)>;

    // True when the player has read it and stays; false when he has been taken to the title.
    Stream<bool> Show(Notice notice);

    // Tests have their own.
    Box OpenBox = [](const std::string& message, const std::string& title) {
        return MessageBox::Error(message, title);
    };
    Function<Stream<Unit>()> GoToTitle = &EtcHelper::TransitionToTitle;

    Life life;

private:
    struct Waiting {
        ErrorDesk::Notice Notice;
        ResultSubject<bool> End;
    };
    using Group = std::vector<std::shared_ptr<Waiting>>;

    Flow<Unit> Work();
    Flow<Unit> ReturnToTitle();
    void Tell(const Group& group, bool stays);
    void TellAll(bool stays);

    Group _waiting;
    bool _isWorking = false;
};

}
