/*
 * Hands text to a label, which must be there, and switches a background, which may be unset.
 */
#include "game/ui/loading_content.h"

#include "engine/ui/label.h"

namespace Orvane {

FIELDS(LoadingContent, Content, BackgroundImage)

void LoadingContent::SetString(const std::string& content) { Content->SetText(content); }

void LoadingContent::SetActiveBackground(bool isActive)
{
    if (BackgroundImage) BackgroundImage->SetActive(isActive);
}

}
