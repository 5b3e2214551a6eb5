#pragma once

#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/data/user/user_mail.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

// A letter in the list: golden while something lies in it, pale when it is done with.
class MailNode : public ScreenPart {
public:
    void Initialize(const UserMail& mail, Function<Stream<Unit>()> open);

protected:
    void OnStart() override;

private:
    Ref<Image> Paper;
    Ref<CanvasGroup> Whole;
    Ref<Image> Sign;
    Ref<Label> TitleText, ExpiredDate, ExpiredTime;
    Ref<Entity> ReadedShow;
    Ref<Button> SelfButton, ReceiveButton;
    Function<Stream<Unit>()> _open;
};

}
