#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/core/exception.h"
#include "engine/core/json.h"
#include "service/game/call.h"

namespace service {

// A function of the game server under its address. Each has a file of its own, which says behind the function itself:
//
//     const GameFunction recoverToken("/api/RecoverToken", RecoverToken);
class GameFunction {
public:
    // A question changes nothing by itself, so it may be carried out again where a repeated call must not be.
    enum class Kind { Change, Question };

    template<class Asked, class Answer>
    GameFunction(const char* path, Answer (*function)(Call&, const Asked&), Kind kind = Kind::Change)
        : GameFunction(path, kind, [function](Call& call, const std::string& body) {
              auto answer = function(call, Read<Asked>(body));
              answer.Version = "1.0";
              return ToJson(answer);
          })
    {
    }

    static const GameFunction* Find(std::string_view path);  // none for an unknown one

    std::string Run(Call& call, const std::string& body) const { return _run(call, body); }
    bool IsQuestion() const { return _kind == Kind::Question; }

    template<class Record> static Record Read(const std::string& body)
    {
        try {
            return FromJson<Record>(body);
        } catch (const FormatException&) {  // its text may quote a secret
            throw Refusal::NotUnderstood;
        }
    }

private:
    using Runner = std::function<std::string(Call&, const std::string& body)>;
    GameFunction(const char* path, Kind kind, Runner run);

    Kind _kind;
    Runner _run;
};

}
