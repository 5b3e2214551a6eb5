#pragma once

#include <algorithm>
#include <memory>
#include <string>

#include "engine/rx/subject.h"
#include "framework/app/scenes.h"
#include "game/server/error_desk.h"
#include "tests/support/test_stage.h"

// Stands for the error boxes, which the test reads and closes, and for the fades on the way to the title. The stage's
// content is tests/server/content.
class ErrorBoxes {
public:
    ErrorBoxes()
    {
        engine::Own<Orvane::ErrorDesk>().GoToTitle = [] {
            return Brindle::SceneTransitionController::Transition("Caution");
        };
        engine::Own<Orvane::ErrorDesk>().OpenBox = [this](const std::string& message, const std::string& title) {
            most = std::max(most, ++_open);
            _text = title + ": " + message;
            _closed = std::make_shared<engine::ResultSubject<engine::Unit>>();
            return engine::Stream<engine::Unit>(*_closed);
        };
    }

    // What the open box says; it is closed then. Nothing if there is none.
    std::string Read()
    {
        const auto closed = std::exchange(_closed, {});
        if (!closed) return "";
        --_open;
        const auto text = std::exchange(_text, "");
        closed->OnNext({});
        return text;
    }

    int most = 0;  // boxes at once

private:
    int _open = 0;
    std::string _text;
    std::shared_ptr<engine::ResultSubject<engine::Unit>> _closed;
};
