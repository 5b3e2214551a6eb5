#pragma once

#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "game/data/user/user_mail.h"
#include "game/home/gift.h"
#include "game/ui/dialog_base.h"

namespace Orvane {

// One letter, with what lies in it.
class MailDialog : public DialogBase {
public:
    void Show(const UserMail& mail);
    Stream<std::string> OnReceive() const { return _received; }  // the id of the mail that the player empties

protected:
    void OnCreate() override;

private:
    Ref<Label> Caption, BodyText, ReceivedDate, ExpiredDate;
    Ref<ScrollView> TextScrollRect;
    Ref<Entity> ItemScrollRect, RewardParent, GiftTemplate;
    Ref<Button> CloseButton, BottomButton;
    Ref<Label> ButtonText;

    UserMail _currentMail;
    Property<bool> _canPress{true};
    Subject<std::string> _received;
};

}
