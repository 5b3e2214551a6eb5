/*
 * Records what a screen shows as a flat JSON object that maps places to texts and picture
 * addresses. Labels are collected first and images second, both through the same helper. A screen
 * that isn't there gives an empty value.
 */
#pragma once

#include "engine/core/json.h"
#include "engine/core/text.h"
#include "engine/object/world.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/selectable.h"
#include "game/state/gv.h"

// Its texts and pictures by their places; what can't be pressed stands in brackets.
inline engine::Json SeenScreen(const char* name)
{
    using engine::Json;
    const auto screen = engine::World::Current().FindByName(name);
    if (!screen) return {};
    Json seen;
    const auto code = Orvane::gv::Instance().TeamCode();
    const auto add = [&](const auto& widget, const std::string& what) {
        if (what.empty() || what == code) return;  // that is chance's
        const auto button = widget->template GetInParent<engine::Selectable>();
        const auto parent = widget->Self().Parent();
        // The place is the parent's name and its own, as in "Cell/Name". If that is taken,
        // apostrophes are added until it is free, so the order of the widgets decides who gets
        // which.
        auto place = (parent ? parent->Name() + "/" : "") + widget->Self().Name();
        while (seen.Find(place)) place += "'";
        seen.Set(place, Json(button && !button->CanBeUsed() ? "(" + what + ")" : what));
    };
    for (const auto& label : screen->GetAllInChildren<engine::Label>(false)) {
        add(label, engine::Replace(label->Text(), "\n", " "));
    }
    for (const auto& image : screen->GetAllInChildren<engine::Image>(false)) {
        const auto& picture = image->Picture().address;
        if (!picture.starts_with("common/")) add(image, picture);  // frames follow from who is in them
    }
    return seen;
}
