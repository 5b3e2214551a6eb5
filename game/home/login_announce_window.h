#pragma once

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/toggle.h"
#include "game/home/current_banners.h"
#include "game/ui/dialog_base.h"

namespace Orvane {

// Announcements as pictures, one after another with each tap. Where one leads somewhere the player may go there at
// once; the next opening goes on with those that he hasn't seen.
class LoginAnnounceWindow : public DialogBase {
public:
    Stream<Unit> Open(Function<void()> completeAction);            // yields when it shows, or nothing is left to show
    Stream<Unit> OnCompleteAction() const { return _onComplete; }  // all have been seen

protected:
    void OnStart() override;

private:
    using DialogBase::Close;
    using DialogBase::Open;

    const Models::LoginAnnounceData& Current() const { return *_announceData[_currentAnnounceId]; }
    void LeaveOneForNewcomer();
    void ShowCurrent();
    Stream<Unit> LeaveCurrent();
    void HideForGoodIfAsked();
    Stream<Unit> FollowLink();
    Stream<Unit> Finish();

    Ref<Button> WindowButton;
    Ref<Image> DisplayImage;
    Ref<Button> TransitionButton;
    Ref<Label> TransitionText;
    Ref<Toggle> CheckBox;

    std::vector<LoginAnnouncePtr> _announceData;
    std::size_t _currentAnnounceId = 0;
    int _currentAnnounceNumber = 0;  // of those that are due, how many were passed in earlier openings and this one
    bool _hasShown = false;
    Function<void()> _completeAction;
    Subject<Unit> _onComplete;
};

}
