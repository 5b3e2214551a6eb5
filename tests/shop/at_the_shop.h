/*
 * Gives shop tests their moves: opening the shop from home, choosing a shop or an item by the
 * words on it, and closing the result of a purchase. Open has to come first, since Choose searches
 * only the nodes that are in the world at that moment.
 */
#pragma once

#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "game/shop/shop_item_banner_node.h"
#include "game/shop/shop_views.h"
#include "tests/shop/owner.h"

class AtTheShop : public Owner {
protected:
    void Open()
    {
        stage->hand.Tap("ToShop");
        stage->hand.WaitFor("Menu_Shop");
        stage->hand.WaitUntilGone("RaycastBlock");
    }
    // Of several that have the same name.
    template<class T> void Choose(const std::string& text)
    {
        stage->Pass(0.3s);
        for (const auto& one : stage->World().FindAll<T>()) {
            for (const auto& label : one->Self().template GetAllInChildren<engine::Label>()) {
                // Leaves at the first match, so FAIL is reached only if no label reads the text.
                if (label->Text() == text) return one->template Get<engine::Button>()->Click();
            }
        }
        FAIL() << "there is no " << text;
    }
    void ChooseShop(const std::string& name)
    {
        Choose<Orvane::ShopCategoryNode>(name);
        stage->Pass(0.3s);
    }
    void TakeGoods()
    {
        stage->hand.Tap("PurchaseResultDialog/OKButton");
        stage->hand.WaitUntilGone("PurchaseResultDialog");
    }
};
