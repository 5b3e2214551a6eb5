#pragma once

#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "game/data/user/user_mail.h"
#include "game/ui/dialog_base.h"

namespace Orvane {

// One letter, with what lies in it.
class MailDialog : public DialogBase {
public:
    void Show(const UserMail& mail, Function<Stream<Unit>()> receive);

protected:
    void OnCreate() override;

private:
    Ref<Label> Caption, BodyText, ReceivedDate, ExpiredDate;
    Ref<ScrollView> TextScrollRect;
    Ref<Entity> ItemScrollRect, RewardParent, GiftTemplate;
    Ref<Button> CloseButton, BottomButton;
    Ref<Label> ButtonText;

    Function<Stream<Unit>()> _press;  // takes what lies in it, or closes it
    Property<bool> _canPress{true};
};

}
