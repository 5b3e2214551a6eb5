#pragma once

#include "engine/animation/animator.h"
#include "game/events/treasurehunter/bingo/roulette_data.h"

namespace Orvane {

// What a cell or the whole sheet gives, with the stamp that says it is got.
class BingoSectionCell : public UIBase {
public:
    void SetData(const Gift& reward, bool isOpen);
    void SetOpenCell(bool isOpen);
    Stream<Unit> StartOpenCell();  // the stamp comes down; yields when it lies there

private:
    Ref<GiftSlot> RewardIcon;
    Ref<Animator> GetIcon;
};

// The sheet: the wheel's eight positions around the free cell in the middle.
class BingoView : public UIBase {
public:
    static constexpr float CellSpace = 126;

    void InitializeUI(const std::vector<RouletteItem>& items, const BingoCard& card);
    Stream<Unit> StartOpenCell(int positionNo) { return CellAt(positionNo).StartOpenCell(); }
    void SetOpenCell(int positionNo) { CellAt(positionNo).SetOpenCell(true); }

private:
    BingoSectionCell& CellAt(int positionNo) { return *_sectionCells.at(static_cast<std::size_t>(positionNo - 1)); }

    Ref<Entity> SectionParent, SectionTemplate;
    std::vector<Ref<BingoSectionCell>> _sectionCells;  // by position
};

// Something was won: it shows for a moment, large over all.
class BingoAnimationView : public UIBase {
public:
    Stream<Unit> PlayAnimation(const std::vector<Gift>& rewards, int lineCount = 1);  // yields at its end

private:
    Ref<engine::Animator> Animator;
    std::vector<Ref<GiftSlot>> RewardIcons;
    Ref<Entity> LineCount;  // of more than one
};

}
