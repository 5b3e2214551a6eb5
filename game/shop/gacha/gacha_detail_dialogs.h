#pragma once

#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "game/data/models/gacha.h"
#include "game/data/server/gacha.h"
#include "game/ui/dialog_base.h"

namespace Orvane {

class LayoutViewer;
class Tab;

// The article about a gacha.
class GachaUIDetailDialog : public DialogBase {
public:
    Stream<Unit> CreateLayout(const std::string& gachaID);  // an empty one if there is no article

protected:
    void OnCreate() override;

private:
    Ref<Button> CloseButton;
    Ref<Orvane::LayoutViewer> LayoutViewer;
    Ref<ScrollView> ScrollRect;
};

class GachaUIEmissionRateNode : public UIBase {
public:
    void Initialize(const std::string& key, float rate);  // a character's id, or a rarity's key

private:
    Ref<Label> CharacterName, EmissionRate, RarityText;
};

// How likely everybody is, and how likely in the last draw of those that promise something for it.
class GachaUIEmissionRateDialog : public DialogBase {
public:
    void StoreRate(const std::shared_ptr<const Models::GachaDetail>& gacha, const Server::GetGachaResponse& rates);

protected:
    void OnCreate() override;

private:
    void Show(bool isLastDraw);

    Ref<Button> CloseButton;
    Ref<Entity> EmissionParent, EmissionTemplate, RarityEmmisionTemplate, ButtonParent;
    Ref<Tab> NormalTab, SpecialTab;
    Ref<ScrollView> ScrollStatus;
    Ref<Label> Rule;  // how it draws

    Server::GetGachaResponse _rates;
};

namespace GachaHelper {

// Rarities stand in one list with the characters, as "CHR3Rate" for SSR: in descending order each comes before its own.
using Rates = std::vector<std::pair<std::string, float>>;
Rates AddRarityRate(Rates characters, const std::vector<std::pair<Rarity, float>>& rarities);
bool IsRarityRate(const std::string& key);

}

}
