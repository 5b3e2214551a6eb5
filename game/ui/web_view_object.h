#pragma once

#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "framework/app/behaviour.h"

namespace Orvane {

// Shows an HTML page: its text, whose links open outside the game. Pages come from outside, so there is nothing in them
// that runs, loads or reads anything here.
class WebViewObject : public BrindleBehaviour {
public:
    void LoadHTML(const std::string& html);
    Stream<Unit> LoadURL(const std::string& url);  // yields when the page shows; called by nobody yet

private:
    Ref<Label> Text;
    Ref<ScrollView> View;
};

}
