#pragma once

#include "engine/rx/flow.h"
#include "engine/ui/input_field.h"
#include "engine/ui/label.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

// A new player says what he is called. The way from the title to home leads through here once.
class Prologue : public ExclusiveButtonBlockUI {
public:
    static bool IsDue();  // he still has the name that every account begins with, and hasn't been asked

protected:
    void OnStart() override;

private:
    void TellWhatIsMissing(const std::string& name);
    static Flow<Unit> Enter(std::string name);

    Ref<InputField> UserName;
    Ref<Button> OK;
    Ref<Label> Words;  // of who asks
    std::string _question;
};

}
