#pragma once

#include "game/home/notice_list_cell.h"

namespace Orvane {

class WebViewObject;

// One notice in full, with a button if it leads somewhere.
class DetailNotice : public ScreenPart {
public:
    void Initialize(const Server::GetInformationDetailResponse& notice);

    Stream<Unit> OnBack() const { return _back; }
    Stream<Unit> OnLeave() const { return _left; }  // the player follows the notice; another menu is about to open

protected:
    void OnCreate() override;

private:
    Stream<Unit> FollowLink();

    Ref<WebViewObject> WebView;
    Ref<Label> Title;
    NoticeHead Head;
    Ref<Button> TransitionButton;
    Ref<Label> TransitionText;
    Ref<Button> BackButton;

    SceneType _target = {};
    std::string _parameter;
    Subject<Unit> _back, _left;
};

}
