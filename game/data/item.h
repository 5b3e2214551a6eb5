#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/fields.h"
#include "framework/names.h"

// What a player can own or receive, and the records in which the server tells of it: one kind for each sort of reward.
namespace Orvane {

ENUM(ItemType, Character = 0, FreeOrb = 1, PaidOrb = 2, G = 3, Money = 4, Pass = 5, Bundle = 6, MaterialItem = 7,
     LimitPoint = 8, GachaTicket = 9, TreHun = 10, NoneItem = 11, ScoutTicket = 12, TokenRecoverItem = 13,
     TreHunBronze = 1000, TreHunSilver = 1001, TreHunGold = 1002, PassGold = 2000, PassBlack = 2001,
     PassBlackOnly = 2002, PassEvent = 2003, PassEventBoost = 2004, TowerBoostItem = 2005, NormalCoin = 2006,
     RedCoin = 2007)

ENUM(ProductType, Consumable = 0, Non_Consumable = 1, Auto_Renewing_Subscription = 2, Non_Renewable_Subscription = 3)
ENUM(PassType, Normal = 0, Event = 1)
ENUM(PassRank, Normal = 0, Gold = 1, Event = 1, Black = 2)  // stored ranks are read as flags

struct Item {
    explicit Item(int value = 0) : Value(value) {}
    virtual ~Item() = default;

    std::string Type() const;  // the name of its kind, "MaterialItem"; JSON has it under "$type"

    int Value;  // as a rule a count
};

// One item of any kind. It never changes once it is made.
using AnyItem = std::shared_ptr<const Item>;

const engine::Kinds& KindsOf(engine::Tag<Item>);

struct CharacterItem : Item {
    explicit CharacterItem(std::string characterID = {}) : Item(1), CharacterID(std::move(characterID)) {}
    std::string CharacterID;
};

struct FreeOrbItem : Item {
    using Item::Item;
};

struct GItem : Item {
    using Item::Item;
};

struct MoneyItem : Item {
    using Item::Item;
};

struct TokenRecoverItem : Item {
    using Item::Item;
};

struct MaterialItem : Item {
    explicit MaterialItem(std::string materialID = {}, int count = 0, int limit = 0)
        : Item(count), MaterialID(std::move(materialID)), Limit(limit)
    {
    }
    std::string MaterialID;
    int Limit;
};

struct LimitPointItem : Item {
    explicit LimitPointItem(std::string gachaID = {}, int value = 0) : Item(value), GachaID(std::move(gachaID)) {}
    std::string GachaID;
};

struct GachaTicketItem : Item {
    explicit GachaTicketItem(std::string ticketID = {}, int value = 0) : Item(value), GachaTicketID(std::move(ticketID))
    {
    }
    std::string GachaTicketID;
};

struct TreHunItem : Item {
    explicit TreHunItem(int count = 0, std::string itemID = {}) : Item(count), TreHunID(std::move(itemID)) {}
    std::string TreHunID;
};

struct ScoutTicketItem : Item {
    explicit ScoutTicketItem(std::string ticketID = {}, int value = 0) : Item(value), ScoutTicketID(std::move(ticketID))
    {
    }
    std::string ScoutTicketID;
};

// What is sold in the store of the device; its value is the price.
struct ProductItem : Item {
    explicit ProductItem(Orvane::ProductType type = {}, std::string productID = {}, int price = 0)
        : Item(price), ProductType(type), ProductID(std::move(productID))
    {
    }
    Orvane::ProductType ProductType;
    std::string ProductID;
};

struct PaidOrbItem : ProductItem {
    PaidOrbItem() = default;
    explicit PaidOrbItem(int count) : PaidOrbItem({}, -1, count, -1) {}  // not bought in the store
    PaidOrbItem(std::string productID, int price, int paid, int bonus)
        : ProductItem(Orvane::ProductType::Consumable, std::move(productID), price), Paid(paid), Bonus(bonus)
    {
    }
    int Paid = 0;
    int Bonus = 0;
};

struct PassItem : ProductItem {
    PassItem() = default;
    PassItem(std::string productID, int price, std::string passID, Orvane::PassType type, PassRank rank)
        : ProductItem(Orvane::ProductType::Consumable, std::move(productID), price),
          PassID(std::move(passID)),
          PassType(type),
          Rank(rank)
    {
    }
    std::string PassID;
    Orvane::PassType PassType = {};
    PassRank Rank = {};
};

struct BundleItem : ProductItem {
    BundleItem() = default;
    BundleItem(std::string productID, int price)
        : ProductItem(Orvane::ProductType::Consumable, std::move(productID), price)
    {
    }
};

namespace ItemExtensionis {
ItemType GetItemType(std::string_view typeName);  // of a reward's Type(); any other name is not supported
}

bool IsPass(ItemType type);  // an upgrade of the event pass doesn't count as one

}
