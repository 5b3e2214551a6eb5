#pragma once

#include "engine/ui/input_field.h"
#include "game/ui/dialog_base.h"

namespace Orvane {

// Gives the current party another name, once the server has seen nothing wrong with it.
class PartyNameDialog : public DialogBase {
public:
    using DialogBase::Open;
    Stream<Unit> Open() override;
    Stream<Unit> BackEvent() const { return _backEvent; }  // it has another name

protected:
    void OnCreate() override;

private:
    void Refresh();
    void Withdraw();
    Flow<Unit> Check(std::string text);

    Ref<Button> OkButton, CloseButton, CrossButton;
    Ref<InputField> NameField;
    Ref<Entity> ErrorText;

    Property<bool> _isApproved{false};
    Subject<Unit> _backEvent;
};

}
