/*
 * Builds a row of page dots and lights one of them.
 */
#include "game/ui/data_download_pager.h"

#include "framework/app/entities.h"
#include "framework/assets/template_factory.h"

namespace Orvane {

FIELDS(DataDownloadPager, RootOn, RootOff)

void DataDownloadPager::SetIsOn(bool isOn)
{
    RootOn->SetActive(isOn);
    RootOff->SetActive(!isOn);
}

Function<void(int)> ShowPagers(const Ref<Entity>& original, const Ref<Entity>& parent, std::size_t pages)
{
    DestroyChildren(*parent);
    std::vector<Ref<DataDownloadPager>> dots;
    for (std::size_t i = 0; i < pages; ++i) {
        dots.push_back(TemplateFactory::Clone<DataDownloadPager>(*original, {.parent = parent.Get()}));
    }
    // Keeps its own list of the dots and sets each one on every call, so the former light goes
    // out. A page outside the range lights none.
    return [dots](int page) {
        for (std::size_t i = 0; i < dots.size(); ++i) dots[i]->SetIsOn(static_cast<int>(i) == page);
    };
}

}
