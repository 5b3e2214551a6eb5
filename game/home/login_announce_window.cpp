#include "game/home/login_announce_window.h"

#include "engine/ui/button.h"
#include "game/home/newcomer.h"
#include "game/home/scene_names.h"
#include "game/state/gv.h"
#include "game/state/user_config.h"
#include "game/ui/icon_loaders.h"

namespace Orvane {

FIELDS(LoginAnnounceWindow, BASE(DialogBase), WindowButton, DisplayImage, TransitionButton, TransitionText, CheckBox)

void LoginAnnounceWindow::OnStart()
{
    Bind(WindowButton, MenuButtonType::Common, [this] { return LeaveCurrent(); });
    Bind(TransitionButton, MenuButtonType::Common,
         [this] { return Current().TransitionType == SceneType::NoTransition ? LeaveCurrent() : FollowLink(); });
}

Stream<Unit> LoginAnnounceWindow::Open(Function<void()> completeAction)
{
    return Defer([this, completeAction] {
        _completeAction = completeAction;
        _announceData = DueAnnouncements();
        const auto passed = std::min(_currentAnnounceNumber, static_cast<int>(_announceData.size()));
        _announceData.erase(_announceData.begin(), _announceData.begin() + passed);
        LeaveOneForNewcomer();
        if (_announceData.empty()) return Finish();
        _currentAnnounceId = 0;
        ShowCurrent();
        return DialogBase::Open();
    });
}

// Who has just begun and closes one window after another reads none of them. And who comes back from where the first
// one led has something in mind.
void LoginAnnounceWindow::LeaveOneForNewcomer()
{
    if (!IsNewcomer()) return;
    const std::size_t most = std::exchange(_hasShown, true) ? 0 : 1;
    _announceData.resize(std::min(_announceData.size(), most));
}

void LoginAnnounceWindow::ShowCurrent()
{
    ImageAsset::LoadAndSet(DisplayImage, PictureOf(Current()), LoginAnnounceAssetSetting);
    TransitionText->SetText(ConvertToTransitionName(Current().TransitionType).value_or("次へ"));
    CheckBox->SetIsOn(false);
}

Stream<Unit> LoginAnnounceWindow::LeaveCurrent()
{
    HideForGoodIfAsked();
    ++_currentAnnounceId;
    ++_currentAnnounceNumber;
    if (_currentAnnounceId >= _announceData.size()) return Finish();
    ShowCurrent();
    return ReturnUnit();
}

void LoginAnnounceWindow::HideForGoodIfAsked()
{
    if (!CheckBox->IsOn()) return;
    UserConfig::SetNonShowAnnounce(Current().ID);
    --_currentAnnounceNumber;  // it is no longer among those that are due
}

// The window hides, but isn't done: home shows it again when the player comes back.
Stream<Unit> LoginAnnounceWindow::FollowLink()
{
    const auto type = Current().TransitionType;
    const auto parameter = Current().SceneParameter;
    HideForGoodIfAsked();
    ++_currentAnnounceNumber;
    SetActive(false);
    return SceneParameter::ChangeTargetScene(type, parameter);
}

Stream<Unit> LoginAnnounceWindow::Finish()
{
    _currentAnnounceId = 0;
    _currentAnnounceNumber = 0;
    if (_completeAction) _completeAction();
    _onComplete.OnNext();
    return Close(Cause::Close);
}

}
