#pragma once

#include "game/events/treasurehunter/bingo/roulette_data.h"
#include "game/events/treasurehunter/bingo/roulette_spinner.h"

namespace Orvane {

class SpriteChanger;

class RouletteSectionCell : public UIBase {
public:
    void SetData(const RouletteItem& item, const std::string& resourceID);

private:
    Ref<GiftSlot> ItemIcon;
    Ref<SpriteChanger> RankSpriteChanger;
};

// The wheel. Its best prize stands at the top, the next positions follow clockwise.
class RouletteView : public UIBase {
public:
    static constexpr int SectionCount = 8;
    static constexpr float Radius = 220;

    void InitializeUI(const std::vector<RouletteItem>& items, const std::string& resourceID);
    void StartRoulette(int positionNo) { Spinner->StartRoulette(SlotOf(positionNo, _offsetSectionIdx)); }
    void SkipRoulette() { Spinner->Skip(); }
    Stream<Unit> OnCompleted() const { return Spinner->OnComplete(); }

    // Where a position stands, 1 to 8 from the top, if that item of the list is at the top.
    static constexpr int SlotOf(int positionNo, int offset)
    {
        return (positionNo - 1 - offset + SectionCount) % SectionCount + 1;
    }

private:
    Ref<RouletteSpinner> Spinner;
    Ref<Entity> SectionParent, SectionTemplate;
    std::vector<Ref<RouletteSectionCell>> _sectionCells;
    int _offsetSectionIdx = 0;
};

}
