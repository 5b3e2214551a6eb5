#pragma once

#include "engine/rx/stream.h"
#include "game/ui/turning_view.h"

namespace Orvane {

// A carousel that fetches its banners by itself. They turn on their own, follow a finger and come to rest on a page.
template<class Banner, class Context> class BannerBase : public TurningView<Banner, Context> {
public:
    // Called by nobody yet.
    Stream<Unit> SetupBanner()
    {
        return LoadContents().Map([this](const std::vector<Banner>& banners) {
            this->UpdateData(banners);
            return Unit{};
        });
    }

    const std::vector<Banner>& HomeEventBanner() const { return this->Items(); }
    const Banner* CurrentBanner()  // none before there are any
    {
        const auto index = static_cast<std::size_t>(this->SelectedIndex());
        return index < HomeEventBanner().size() ? &HomeEventBanner()[index] : nullptr;
    }

    // False where there is no page in that direction.
    bool ToNext() { return CurrentBanner() && Turn(this->SelectedIndex() + 1); }
    bool ToPrevious() { return CurrentBanner() && Turn(this->SelectedIndex() - 1); }
    void SetNextBanner() { this->OnNext(); }  // behind the last comes the first; called by nobody yet

protected:
    virtual Stream<std::vector<Banner>> LoadContents() = 0;

private:
    bool Turn(int index)
    {
        if (index < 0 || index >= static_cast<int>(HomeEventBanner().size())) return false;
        index > this->SelectedIndex() ? this->OnNext() : this->OnPrev();
        return true;
    }
};

}
