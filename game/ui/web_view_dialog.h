#pragma once

#include "game/ui/dialog_base.h"

namespace Orvane {

class WebViewObject;

// A page that comes with the game: its template holds it.
class WebViewDialog : public DialogBase {
protected:
    void OnStart() override;

private:
    Ref<Button> CloseButton;
    Ref<WebViewObject> WebView;
    std::string Html;
};

}
