#pragma once

#include "engine/animation/animator.h"
#include "engine/ui/cell_view.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "framework/names.h"
#include "game/data/models/tips.h"

namespace Orvane {

struct TipsContext {
    int SelectedIndex = 0;
};

// A tip with its picture. As a cell of a row its look follows where along the row it is.
class TipsDetailsUI : public Cell<Models::TipsData, TipsContext> {
public:
    void UpdateContent(const Models::TipsData& tip) override;
    void UpdatePosition(float position) override;

private:
    void OnEnable() override { UpdatePosition(_currentPosition); }

    Ref<Image> TipsImage;
    Ref<Label> TipsDescription;
    Ref<engine::Animator> Animator;
    float _currentPosition = 0;
};

}
