/*
 * Fills the page of a single notice and reports through two streams whether the player goes back
 * or follows its link. Initialize keeps the target that FollowLink later opens.
 */
#include "game/home/detail_notice.h"

#include "engine/ui/button.h"
#include "game/home/scene_names.h"
#include "game/state/scene_parameter.h"
#include "game/ui/web_view_object.h"

namespace Orvane {

FIELDS(DetailNotice, WebView, Title, Head, TransitionButton, TransitionText, BackButton)

void DetailNotice::OnCreate()
{
    Bind(BackButton, MenuButtonType::CloseWindow, [this] { _back.OnNext(); });
    Bind(TransitionButton, MenuButtonType::Common, [this] { return FollowLink(); });
}

void DetailNotice::Initialize(const Server::GetInformationDetailResponse& notice)
{
    Title->SetText(notice.Title);
    Head.Show(notice.InformationType, notice.StartDate);
    _target = notice.SceneType;
    _parameter = notice.SceneParameter;
    const auto name = ConvertToTransitionName(_target);
    // A scene type without a transition name leads nowhere, so its button disappears.
    TransitionButton->Self().SetActive(name.has_value());
    TransitionText->SetText(name.value_or(""));
    WebView->LoadHTML(notice.Body);
}

Stream<Unit> DetailNotice::FollowLink()
{
    // Listeners hear of the leaving before the scene change is asked for.
    _left.OnNext();
    return SceneParameter::ChangeTargetScene(_target, _parameter);
}

}
