#pragma once

#include "engine/object/entity.h"
#include "framework/names.h"

namespace Orvane {

ENUM(LoadingSizeRate, Large = 0, Middle = 1, Small = 2, VerySmall = 3)

// A spinner on an image whose picture is still on its way. Whoever loads the picture disables the image and calls
// Create; with the picture he enables the image and calls DestroyLoadingUI.
namespace LoadingIconCreator {

Stream<Unit> Create(const Ref<Component>& target, LoadingSizeRate size);
void DestroyLoadingUI(const Ref<Component>& target);
Ref<Entity> SearchLoadingUI(const Ref<Component>& target);
float GetScale(LoadingSizeRate rate);

}

}
