#pragma once

#include "engine/ui/input_field.h"
#include "game/coop/matching.h"
#include "game/ui/dialog_base.h"

namespace Orvane {

// The player types the code of a team. He enters it only after its host has agreed.
class EnterTeamCodeDialog : public DialogBase {
public:
    void Initialize(const std::shared_ptr<Matching>& matching) { _matching = matching; }
    Stream<Unit> Close(Cause cause) override;

protected:
    void OnStart() override;

private:
    enum class Answer { Yes, No, Silence, Withdrawn };

    Flow<Unit> Ask(std::string teamCode);
    Flow<Unit> Join(std::string teamCode);
    static Flow<Answer> AwaitAnswer(std::string teamCode);
    static Flow<Unit> Enter(std::shared_ptr<Matching> matching, std::string teamCode);

    Ref<Button> CloseButton, JoinByCodeButton;
    Ref<InputField> InputCodeField;
    std::shared_ptr<Matching> _matching;
    SerialSubscription _cancleJoining;
};

}
