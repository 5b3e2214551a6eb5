#pragma once

#include "engine/ui/input_field.h"
#include "game/ui/dialog_base.h"

namespace Orvane {

// Asks for a name, and takes it only once the server has seen nothing wrong with it.
class NameDialog : public DialogBase {
public:
    using DialogBase::Open;
    Stream<Unit> Open() override;

protected:
    void OnCreate() final;
    virtual Stream<Unit> Keep(const std::string& name) = 0;  // then the dialog closes

private:
    void Withdraw();
    Flow<Unit> Check(std::string text);

    Ref<Button> OkButton, CloseButton, CrossButton;
    Ref<InputField> NameField;
    Ref<Entity> ErrorText;
    int ShortestName = 1;

    std::string _approvalText;  // as the server gave it back
    Property<bool> _isApproved{false};
};

}
