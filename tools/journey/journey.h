#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/json.h"
#include "tools/journey/hand.h"
#include "tools/journey/recorder.h"

namespace tools {

// A written journey through the game: a JSON list of steps with one verb each.
//
//     [{"tap": "TapToStart"}, {"wait": "Menu_Home", "seconds": 30}, {"shot": "home.png"}]
//
//     wait NAME, gone NAME                   until an active object of that name is there, or none is
//     tap NAME, hold NAME                    "seconds" says how long to try, or to hold
//     tap NAME                               "until": NAME, again and again until an object of that name is there
//     swipe left|right|up|down               "on": NAME, else across the screen
//     run NAME                               plays a run until an object of that name is there
//     type TEXT, expect TEXT                 "in": NAME
//     key escape|return|backspace            escape is the phone's back key
//     seconds NUMBER
//     shot FILE                              a picture, in the folder for pictures
//     evening NUMBER                         from home on: so many runs, and between them whatever the game suggests
//     film NAME                              "every": SECONDS, a picture NAME-0001.png and so on; "film": "" ends it
//     listen FILE                            what is heard, in the folder for pictures; "listen": "" ends it and tells
//                                            how loud it was. Without a window only
//     screen WIDTHxHEIGHT                    another device
//     memory NUMBER                          at most so many MB more are in use than at the first such step
//     frames NAME                            tells how long the processor worked for the frames since the last such
//                                            step, under this name. From the first one on each is drawn
//     journey FILE                           all steps of another journey, which lies beside this one; "times" as often
class Journey {
public:
    Journey(const std::string& path, std::string shots);  // a folder for pictures; none are drawn if it is empty

    // Plays until the end or the first step that fails. Tells each failure on the console, and at last
    // "N passed, N failed". True when all passed.
    bool Play(Hand& hand);

private:
    void Do(const engine::Json& step, Hand& hand);
    void ExpectMemory(double more);
    void TellFrames(const std::string& name);
    void Shoot(Hand& hand, const std::string& name) const;

    std::vector<engine::Json> _steps;
    std::string _shots;
    std::unique_ptr<Recorder> _recorder;
    double _memory = 0;  // in MB, at the first step that asked

    struct Frame {
        Hand::FrameTime time;
        std::string during;  // this step
    };
    bool _areFramesTimed = false;
    std::vector<Frame> _frames;
};

}
