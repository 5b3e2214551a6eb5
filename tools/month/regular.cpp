#include "tools/month/regular.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <tuple>

#include "engine/core/random.h"
#include "game/data/game_config.h"
#include "game/data/item.h"
#include "game/data/server/functions.h"
#include "game/data/tables/character_tables.h"
#include "game/data/tables/event_tables.h"
#include "game/data/tables/growth_board_tables.h"
#include "game/data/tables/home_tables.h"
#include "game/data/tables/item_tables.h"
#include "game/data/tables/quest_tables.h"
#include "game/data/tables/roulette_tables.h"
#include "game/data/tables/shop_tables.h"
#include "game/ingame/run_finish.h"
#include "game/rules/character_stats.h"
#include "game/rules/game_time.h"
#include "game/rules/limits.h"
#include "game/rules/skill_limits.h"
#include "game/rules/stamina.h"
#include "service/game/content.h"
#include "tools/month/device.h"
#include "tools/runner/quest_run.h"

namespace tools {

using namespace engine;
using namespace Orvane;

FIELDS(Day, runs, won, quests, story, player, level, power)
FIELDS(Flow, in, still, used, left, wanted)
FIELDS(Hurdle, runs, won, closed, weak, lost)
FIELDS(Diary, days, goods, story)

namespace {

using QuestRow = Models::QuestMasterCatalogue::MasterData;
using Boards = Models::CharacterGrowthBoardCatalogue;
using Offers = Models::ShopItemCatalogue;
using Wishes = std::map<std::string, std::int64_t>;  // counts by the things' names

constexpr const char* Gold = "ゴールド";
constexpr const char* Gacha = "GAH002";    // which counts towards カリヨ
constexpr const char* Welcome = "GAH004";  // ten for nothing, once
constexpr const char* BellsForPieces = "SHP11";
constexpr const char* Stonecutter = "SHP15";  // makes stones out of smaller ones
constexpr const char* FieldOfFruit = "QST3001001";
constexpr const char* ValleyOfFeathers = "QST3001002";
constexpr const char* CloudOfGold = "QST3001003";
constexpr int PriceOfTen = 300;

class Regular {
public:
    explicit Regular(const Habits& habits) : _habits(habits), _dice(habits.seed) { _device.Start("somebody"); }

    Diary Live(int days)
    {
        for (_day = 1; _day <= days; ++_day) {
            _diary.days.emplace_back();
            LookUp();
            const auto* next = NextOfStory();
            for (const int hour : _habits.hours) Play(hour);
            if (next && !HasWon(*next)) ++WhyNot(*next);
            SumUpDay();
        }
        SumUpGoods();
        return std::move(_diary);
    }

private:
    // ---- The services ----

    template<class Answer, class Asked> std::optional<Answer> Ask(const std::string& function, const Asked& asked)
    {
        auto answer = _device.Call<Answer>(function, asked);
        if (_device.refusal != 0) return {};
        LookUp();
        return answer;
    }

    // Everything that he owns, and what has changed of it since he last looked.
    void LookUp()
    {
        _me = std::move(*_device.LogIn().Data);
        const auto now = Goods();
        for (const auto& [name, count] : now) {
            const auto change = count - _goods[name];
            auto& flow = _diary.goods[name];
            (change > 0 ? flow.in : flow.used) += std::abs(change);
            if (change > 0 && _isStill) flow.still += change;
        }
        _goods = now;
    }

    std::map<std::string, std::int64_t> Goods() const
    {
        std::map<std::string, std::int64_t> all = _goods;
        for (auto& [name, count] : all) count = 0;
        const auto add = [&](const auto& things) {
            for (const auto& one : things) all[NameOf(one.ID)] += one.Count;
        };
        add(_me.Materials);
        add(_me.GachaTickets);
        add(_me.ScoutTickets);
        add(_me.TreHun);
        all[Gold] = _me.Status.G;
        all["オーブ"] = _me.Orb.Total();
        return all;
    }
    std::string NameOf(const std::string& id) const
    {
        const auto* row = Table<Models::ItemMasterCatalogue>().GetItemByID(id);
        return row ? row->Name : id;
    }
    template<class T> const T& Table() const { return _content.Tables.Get<T>(); }

    // ---- An hour with the game ----

    void Play(int hour)
    {
        const DateTime firstDay(2024, 5, 1, 0, 0, 0, DateTimeKind::Utc);
        _now = firstDay.AddDays(_day - 1).AddHours(hour) - Rules::GameTimeOffset;
        LookUp();
        for (int i = 0; i < _habits.runs; ++i) {
            TakeWhatWaits();
            Draw();
            Exchange();
            RaiseHeroes();
            Run();
        }
        TakeWhatWaits();
    }

    void TakeWhatWaits()
    {
        _isStill = true;
        Ask<Server::ReceiveHomeStageRewardResponse>("ReceiveHomeStageReward", Server::ReceiveHomeStageRewardRequest{});
        _isStill = false;
        for (const auto& place : Table<Models::HomeStage>().HomeStages) {  // the best one last
            if (place.ID <= _me.HomeStage.SelectedStageID) continue;
            Ask<Server::UpdateHomeStageResponse>("UpdateHomeStage", Server::UpdateHomeStageRequest{place.ID});
        }
        Server::ReceiveMissionRequest done;
        for (const auto& mission : _me.Missions) {
            if (mission.MissionStatus() == MissionState::Cleared) done.MissionIDs.push_back(mission.ID);
        }
        if (!done.MissionIDs.empty()) Ask<Server::ReceiveMissionResponse>("ReceiveMission", done);
        for (const auto& pass : std::vector(_me.Passes)) {
            Ask<Server::ReceivePassRewardAllResponse>("ReceivePassRewardAll",
                                                      Server::ReceivePassRewardAllRequest{pass.ID});
        }
        Ask<Server::ReceiveMailAttachmentAllResponse>("ReceiveMailAttachmentAll",
                                                      Server::ReceiveMailAttachmentAllRequest{});
    }

    void Draw()
    {
        const auto draw = [&](const char* function, const char* gacha) {
            return bool(
                Ask<Server::Draw1Response>(function, Server::Draw1Request{{gacha, Guid::NewGuid().ToString()}}));
        };
        draw("Draw10Free", Welcome);
        draw("Draw1Free", "GAH001");
        for (const auto& ticket : std::vector(_me.GachaTickets)) {
            for (int i = 0; i < ticket.Count; ++i) {
                const Server::DrawGachaTicketRequest one{Gacha, ticket.ID, Guid::NewGuid().ToString()};
                Ask<Server::DrawGachaTicketResponse>("DrawGachaTicket", one);
            }
        }
        while (_me.Orb.Total() >= PriceOfTen && draw("Draw10", Gacha)) {
        }
        for (const auto& bingo : Table<Models::RouletteBingoCatalogue>().RouletteBingos) {
            while (Ask<Server::DrawRouletteResponse>("DrawRoulette", Server::DrawRouletteRequest{bingo.ID})) {
            }
        }
    }

    // First whom he doesn't know yet, then what there is only some of.
    void Exchange()
    {
        const auto buy = [&](const Offers::MasterData& offer) {
            return bool(Ask<Server::BuyResponse>(
                "Buy", Server::BuyRequest{.ShopID = offer.ShopID, .ItemID = offer.ID, .Count = 1}));
        };
        for (const auto& offer : Table<Offers>().ShopItems) {
            const auto* cost = Table<Models::ShopItemCostCatalogue>().GetMaster(offer.CostID);
            const auto* goods = Table<Models::ShopItemDetailCatalogue>().GetMaster(offer.ItemGroupID);
            if (!cost || !goods || cost->Costs[0].CostItemType == ItemType::Money) continue;
            const auto& good = goods->Contents[0];
            const bool isHero = good.ItemType == ItemType::Character;
            if (isHero && !FindHero(good.ItemID)) buy(offer);
            if (offer.ShopID == BellsForPieces) {
                const auto& bell = cost->Costs[0].CostItemID;
                while (Held(bell) > BellsWanted(bell) && buy(offer)) {
                }
            }
            if (isHero || offer.ShopID == BellsForPieces) continue;
            if (offer.LimitCount > 0 && cost->Costs[0].CostItemType != ItemType::LimitPoint) {
                while (buy(offer)) {
                }
            }
        }
    }

    int BellsWanted(const std::string& bell) const
    {
        for (const auto& hero : _me.Characters) {
            if (Rules::OwnBurstID(hero->ID) == bell) return BellsForAllSteps(*hero) + Rules::MaxBurst - hero->Burst;
        }
        return 0;
    }

    // ---- Heroes ----

    OwnedCharacter FindHero(const std::string& id) const
    {
        const auto found = std::ranges::find(_me.Characters, id, [](const auto& one) { return one->ID; });
        return found == _me.Characters.end() ? nullptr : *found;
    }
    const Models::CharacterCatalogue::CharacterMasterData& RowOf(const UserCharacter& hero) const
    {
        return *Table<Models::CharacterCatalogue>().GetCharacter(hero.ID);
    }
    int PowerOf(const UserCharacter& hero) const
    {
        return Rules::CombatPower(hero, Rules::WorthOf(RowOf(hero), _content.Tables));
    }

    // Whom he could make strongest with the bells that he has. Who lacks them has to wait for his turn.
    std::vector<OwnedCharacter> Best() const
    {
        return FirstThree([&](const auto& one) { return PromiseOf(*one); });
    }
    int PromiseOf(const UserCharacter& hero) const
    {
        UserCharacter grown = hero;
        for (int left = BellsFor(hero); grown.Evolution < Rules::MaxEvolution; ++grown.Evolution) {
            left -= BellsForNextStep(grown);
            if (left < 0) break;
        }
        grown.LV = Rules::MaxLevel(grown.Evolution);
        return PowerOf(grown);
    }
    int BellsFor(const UserCharacter& hero) const
    {
        return Held(Rules::OwnBurstID(hero.ID)) + Held(Rules::GenericBurstID(static_cast<Rarity>(RowOf(hero).Rarity)));
    }
    int Held(const std::string& id) const
    {
        const auto* held = _me.GetMaterial(id);
        return held ? held->Count : 0;
    }
    static int BellsForNextStep(const UserCharacter& hero) { return hero.Evolution + 1; }
    static int BellsForAllSteps(const UserCharacter& hero)
    {
        int bells = 0;
        for (auto grown = hero; grown.Evolution < Rules::MaxEvolution; ++grown.Evolution) {
            bells += BellsForNextStep(grown);
        }
        return bells;
    }

    // With whom he runs, whoever may be the strongest one day.
    std::vector<OwnedCharacter> Strongest() const
    {
        return FirstThree([&](const auto& one) { return PowerOf(*one); });
    }
    // The quest tells what its boss fears. Light and darkness hurt each other, so there whom he fears stays behind the
    // leader, who takes the blows. And whoever has lost lets another one lead next time.
    std::vector<OwnedCharacter> PartyFor(const QuestRow& quest) const
    {
        constexpr float feared = 1.3f;
        const auto isFeared = [&](const auto& one) { return RowOf(*one).Attributes == quest.BossWeakElement; };
        auto heroes = FirstThree(
            [&](const auto& one) { return static_cast<float>(PowerOf(*one)) * (isFeared(one) ? feared : 1); });
        using enum Models::Attributes;
        const bool hurtsBack = quest.BossWeakElement == Light || quest.BossWeakElement == Darkness;
        if (hurtsBack) std::ranges::stable_partition(heroes, [&](const auto& one) { return !isFeared(one); });
        const auto defeats = _defeatsAt.find(quest.ID);
        if (defeats != _defeatsAt.end()) {
            std::ranges::rotate(heroes, heroes.begin() + defeats->second % std::ssize(heroes));
        }
        return heroes;
    }
    template<class F> std::vector<OwnedCharacter> FirstThree(F worth) const
    {
        auto heroes = _me.Characters;
        std::ranges::stable_sort(heroes, std::greater(), worth);
        heroes.resize(std::min<std::size_t>(heroes.size(), 3));
        return heroes;
    }
    int Power() const
    {
        int sum = 0;
        for (const auto& hero : Strongest()) sum += PowerOf(*hero);
        return sum;
    }

    void RaiseHeroes()
    {
        auto heroes = Best();
        std::ranges::stable_sort(heroes, {}, [](const auto& one) { return one->LV; });
        for (const auto& hero : heroes) Raise(hero->ID);
        // What they couldn't eat up buys them panels, beginning with those who run.
        _hasServed = true;
        for (const auto& hero : Strongest()) OpenPanels(hero->ID);
        for (const auto& hero : heroes) OpenPanels(hero->ID);
        _hasServed = false;
        // Only who has more than he knows what to do with makes the others strong, too.
        constexpr int enough = 50000;
        _isSparing = true;
        for (const auto& hero : std::vector(_me.Characters)) {
            if (_me.Status.G > enough) Raise(hero->ID);
        }
        _isSparing = false;
    }

    void Raise(const std::string& id)
    {
        for (int i = 0; i < 2; ++i) {  // a board can lift the highest level
            OpenPanels(id);
            Feed(id);
        }
        // The bells for his next steps are kept.
        const auto canBurst = [&] {
            const auto hero = FindHero(id);
            return BellsFor(*hero) > BellsForAllSteps(*hero) || BellsFor(*hero) == 0;
        };
        while (canBurst() && Ask<Server::BurstResponse>("Burst", Server::BurstRequest{id})) {
        }
    }

    void Feed(const std::string& id)
    {
        const auto hero = FindHero(id);
        if (hero->LV >= Rules::MaxLevel(hero->Evolution)) return;
        Server::StrengthenRequest meal{id, {}};
        for (const char* fruit : GameConfig::Strengthen_Item_IDs) {
            const auto* held = _me.GetMaterial(fruit);
            if (held && held->Count > 0) meal.ConsumeItems.push_back({fruit, held->Count});
        }
        // As much as his gold is enough for.
        while (!meal.ConsumeItems.empty() && !Ask<Server::StrengthenResponse>("Strengthen", meal)) {
            for (auto& portion : meal.ConsumeItems) portion.Count /= 2;
            std::erase_if(meal.ConsumeItems, [](const auto& portion) { return portion.Count == 0; });
        }
    }

    // What leads to the next 限界突破 comes first. The other panels get what that leaves, and other heroes what the
    // three best leave.
    void OpenPanels(const std::string& id)
    {
        for (bool hasOpened = true; hasOpened;) {
            hasOpened = false;
            const auto way = WayToNextStep(*FindHero(id));
            for (const auto* panel : ClosedPanels(*FindHero(id))) {
                if (!IsWithinReach(*panel, *FindHero(id))) continue;
                const bool isOnTheWay = !_isSparing && std::ranges::count(way, panel) > 0;
                MakeWhatLacks(*panel, isOnTheWay ? Wishes() : WhatIsKept());
                if (!isOnTheWay && !Leaves(WhatIsKept(), *panel)) continue;
                const Server::ReleasePanelRequest one{id, {panel->ID}};
                hasOpened |= bool(Ask<Server::ReleasePanelResponse>("ReleasePanel", one));
            }
        }
    }
    void MakeWhatLacks(const Models::PanelDetail& panel, const Wishes& kept)
    {
        const auto* condition = Table<Models::CharacterGrowthBoardMaterial>().GetCondition(panel.ConditionMaterialsID);
        if (!condition) return;
        for (const auto& need : condition->GetMaterials()) {
            if (!Make(need.ID, need.NeedCount + static_cast<int>(Need(kept, NameOf(need.ID))), kept)) return;
        }
    }
    // Stones and feathers are made out of smaller ones, as long as that leaves what is kept.
    bool Make(const std::string& id, int count, const Wishes& kept)
    {
        const int missing = count - Held(id);
        if (missing <= 0) return true;
        const auto* offer = OfferOf(id);
        if (!offer) return false;
        for (const auto& [type, coin, price] : CostsOf(*offer)) {
            const int left = static_cast<int>(Need(kept, type == ItemType::G ? Gold : NameOf(coin)));
            if (type == ItemType::G && _me.Status.G < missing * price + left) return false;
            if (type != ItemType::G && !Make(coin, missing * price + left, kept)) return false;
        }
        const Server::BuyRequest order{.ShopID = offer->ShopID, .ItemID = offer->ID, .Count = missing};
        return bool(Ask<Server::BuyResponse>("Buy", order));
    }
    const Offers::MasterData* OfferOf(const std::string& id) const
    {
        const auto found = std::ranges::find_if(Table<Offers>().ShopItems, [&](const auto& offer) {
            return offer.ShopID == Stonecutter &&
                   Table<Models::ShopItemDetailCatalogue>().GetMaster(offer.ItemGroupID)->Contents[0].ItemID == id;
        });
        return found == Table<Offers>().ShopItems.end() ? nullptr : &*found;
    }
    std::vector<Models::ShopItemCostCatalogue::Cost> CostsOf(const Offers::MasterData& offer) const
    {
        const auto& row = *Table<Models::ShopItemCostCatalogue>().GetMaster(offer.CostID);
        return {row.Costs.begin(), row.Costs.begin() + row.Index};
    }
    std::vector<const Models::PanelDetail*> WayToNextStep(const UserCharacter& hero) const
    {
        const auto closed = ClosedPanels(hero);
        const auto step = std::ranges::find(closed, Models::PanelType::Evolution, &Models::PanelDetail::PanelType);
        std::vector<const Models::PanelDetail*> way;
        for (auto next = step; next != closed.end();
             next = std::ranges::find(closed, way.back()->PrePanelID, &Models::PanelDetail::ID)) {
            way.push_back(*next);
        }
        return way;
    }
    std::vector<const Models::PanelDetail*> ClosedPanels(const UserCharacter& hero) const
    {
        std::vector<const Models::PanelDetail*> closed;
        for (const auto& panel :
             Table<Boards>().CharacterGrowthBoards.All<&Models::PanelDetail::CharacterID>(hero.ID)) {
            if (!std::ranges::count(hero.ReleasedPanelIDs, panel.ID)) closed.push_back(&panel);
        }
        return closed;
    }
    bool IsWithinReach(const Models::PanelDetail& panel, const UserCharacter& hero) const
    {
        return hero.LV >= panel.ConditionLv && _me.Status.G >= panel.ConditionCoin &&
               std::ranges::count(hero.ReleasedPanelIDs, panel.PrePanelID) > 0;
    }

    void Wish(Wishes& wishes, const Models::PanelDetail& panel) const
    {
        wishes[Gold] += panel.ConditionCoin;
        const auto* condition = Table<Models::CharacterGrowthBoardMaterial>().GetCondition(panel.ConditionMaterialsID);
        if (!condition) return;
        for (const auto& [id, count] : condition->GetMaterials()) wishes[NameOf(id)] += count;
    }
    Wishes Wanted() const  // for all panels of his three best
    {
        Wishes wanted;
        for (const auto& hero : Best()) {
            for (const auto* panel : ClosedPanels(*hero)) Wish(wanted, *panel);
        }
        return wanted;
    }
    Wishes WantedForSteps() const
    {
        Wishes wanted;
        for (const auto& hero : Best()) {
            const auto way = WayToNextStep(*hero);
            for (const auto* panel : way) Wish(wanted, *panel);
            const bool isFarOff = !way.empty() && hero->LV < way.front()->ConditionLv;
            if (!_hasServed || !isFarOff) continue;
            for (const auto* panel : way) wanted[Gold] -= panel->ConditionCoin;  // until then others can have it
        }
        return wanted;
    }
    Wishes WhatIsKept() const
    {
        const auto isHungry = [](const auto& hero) { return hero->LV < Rules::MaxLevel(Rules::MaxEvolution); };
        const int forMeals = !_hasServed && std::ranges::any_of(Best(), isHungry) ? 20000 : 0;
        auto kept = _isSparing ? Wanted() : WantedForSteps();
        kept[Gold] = _isSparing ? 0 : kept[Gold] + forMeals;
        return kept;
    }
    bool Leaves(const Wishes& wanted, const Models::PanelDetail& panel) const
    {
        Wishes wishes;
        Wish(wishes, panel);
        return std::ranges::all_of(wishes, [&](const auto& wish) {
            const auto held = _goods.find(wish.first);
            return held != _goods.end() && held->second - wish.second >= Need(wanted, wish.first);
        });
    }
    static std::int64_t Need(const Wishes& wanted, const std::string& name)
    {
        const auto found = wanted.find(name);
        return found == wanted.end() ? 0 : found->second;
    }

    // ---- A quest ----

    bool HasWon(const QuestRow& quest) const
    {
        const auto record = _me.Quest.QuestRecords.find(quest.ID);
        return record != _me.Quest.QuestRecords.end() && record->second.ClearCount > 0;
    }
    static bool IsStory(const QuestRow& quest) { return quest.ID.starts_with("QST1001"); }

    const QuestRow* NextOfStory() const
    {
        for (const auto& quest : Table<Models::QuestMasterCatalogue>().Quests) {
            if (IsStory(quest) && !HasWon(quest)) return &quest;
        }
        return nullptr;
    }
    int& WhyNot(const QuestRow& next)
    {
        auto& hurdle = _diary.story[next.ID];
        if (_lastTry == _day) return hurdle.lost;
        return _me.Status.LV < next.ReleaseConditionLevel ? hurdle.closed : hurdle.weak;
    }

    // The story comes first, if he feels strong enough, then whatever else is new, then what is hardest. Whom a quest
    // has beaten twice in a row runs another one before he comes back, for a change or for what his heroes need.
    std::vector<const QuestRow*> WhatToRun() const
    {
        const int power = Power();
        const auto heroes = Best();
        const auto isGrown = [](const auto& hero) { return hero->LV >= Rules::MaxLevel(hero->Evolution); };
        const std::string wanted = _me.Status.G < 3000                    ? CloudOfGold
                                   : std::ranges::any_of(heroes, isGrown) ? ValleyOfFeathers
                                   : _me.Status.G > 15000                 ? FieldOfFruit
                                                                          : "";
        const bool isOften = _diary.days.back().runs % 2 == 1;
        const auto rank = [&](const QuestRow* quest) {
            const bool isNew = !HasWon(*quest);
            const bool isWanted = quest->ID == wanted && isOften;
            return std::tuple(isNew && IsStory(*quest), isWanted, isNew, isNew ? -quest->NeedCP : quest->NeedCP);
        };
        std::vector<const QuestRow*> quests;
        for (const auto& quest : Table<Models::QuestMasterCatalogue>().Quests) {
            const bool isFedUp = quest.ID == _lastRun && _defeats >= 2;
            if (quest.QuestType == Models::QuestType::Home || quest.NeedCP > power || isFedUp) continue;
            quests.push_back(&quest);
        }
        std::ranges::stable_sort(quests, std::greater(), rank);
        return quests;
    }

    void Run()
    {
        for (const auto* quest : WhatToRun()) {
            DrinkFor(quest->Cost);
            auto party = _me.Parties;
            auto& places = party.Groups.at(static_cast<std::size_t>(party.Selected)).CharacterIDs;
            places.clear();
            for (const auto& hero : PartyFor(*quest)) places.push_back(hero->ID);
            Ask<Server::EditResponse>("Edit", Server::EditRequest{party});
            if (!Ask<Server::RunResponse>("Run", Server::RunRequest{.QuestID = quest->ID})) continue;  // it isn't open
            return RunThrough(*quest);
        }
    }

    void DrinkFor(int cost)
    {
        const auto& status = _me.Status;
        const auto now = _now + Rules::GameTimeOffset;
        if (Rules::RecoveredTokens(status.Token, status.TokenRecoverTime, now) >= cost) return;
        Ask<Server::RecoverTokenResponse>("RecoverToken",
                                          Server::RecoverTokenRequest{Server::TokenRecoverType::TokenRecoverItem});
    }

    void RunThrough(const QuestRow& quest)
    {
        RunEnd end;
        const QuestRun run{.quest = quest.ID,
                           .skill = _habits.skill,
                           .seed = static_cast<std::uint64_t>(_dice.Range(1, 1 << 30)),
                           .party = PartyFor(quest)};
        const auto report = tools::Play(run, {.atTheEnd = [&](const RunEnd& told) { end = told; }});
        const bool hasWon = report.end == QuestEnd::Won;
        constexpr int atHome = 120;  // seconds between two runs
        _now = _now.AddSeconds(report.seconds + report.fight + 10);
        Tell(quest, end);
        _now = _now.AddSeconds(atHome);

        auto& today = _diary.days.back();
        ++today.runs;
        today.won += hasWon;
        _defeats = hasWon ? 0 : quest.ID == _lastRun ? _defeats + 1 : 1;
        _lastRun = quest.ID;
        if (!hasWon) ++_defeatsAt[quest.ID];
        if (!IsStory(quest)) return;
        auto& hurdle = _diary.story[quest.ID];
        if (hurdle.won > 0) return;
        ++hurdle.runs;
        _lastTry = _day;
        if (hasWon) hurdle.won = _day;
    }

    void Tell(const QuestRow& quest, const RunEnd& end)
    {
        constexpr float longest = 300;  // seconds
        auto data = end.Counts;
        data.ClearTime = end.IsGameOver() ? -1 : static_cast<int>((longest - end.ClearTime) * 100);
        data.BossID = {quest.BossEnemyID};
        data.TeamMemberUserIDs = {_device.player};
        switch (quest.QuestType) {
            case Models::QuestType::Boss:
                Ask<Server::FinishBossResponse>("FinishBoss", Server::FinishBossRequest{data, end.Boss});
                return;
            case Models::QuestType::TrialTower:
                Ask<Server::FinishTowerResponse>("FinishTower", Server::FinishTowerRequest{data, end.Tower});
                return;
            case Models::QuestType::TreasureHunter: {
                const auto& bonuses = data.RunBonuses;
                const std::vector<int> treasures(bonuses.begin() + 3, bonuses.begin() + 6);
                Ask<Server::FinishTreHunResponse>("FinishTreHun", Server::FinishTreHunRequest{data, {treasures}});
                return;
            }
            default:
                Ask<Server::FinishResponse>("Finish", Server::FinishRequest{data});
        }
    }

    // ---- What he writes down ----

    void SumUpDay()
    {
        auto& today = _diary.days.back();
        for (const auto& quest : Table<Models::QuestMasterCatalogue>().Quests) {
            today.quests += HasWon(quest);
            today.story += HasWon(quest) && IsStory(quest);
        }
        const auto heroes = Best();
        for (const auto& hero : heroes) today.level += static_cast<float>(hero->LV) / static_cast<float>(heroes.size());
        today.player = _me.Status.LV;
        today.power = Power();
    }

    void SumUpGoods()
    {
        const auto wanted = Wanted();
        for (const auto& [name, count] : wanted) _diary.goods[name].wanted = count;
        for (const auto& [name, count] : _goods) _diary.goods[name].left = count;
    }

    const Habits _habits;
    RandomSource _dice;
    DateTime _now{2024, 4, 30, 15, 0, 0, DateTimeKind::Utc};
    const service::Content _content{"content"};
    service::Services _services{{.UtcNow = [this] { return _now; }, .Seed = _habits.seed, .IsTutorialSkipped = true}};
    Device _device{_services};
    UserData _me;
    std::map<std::string, std::int64_t> _goods;
    int _day = 0;
    bool _isStill = false;    // while he takes what has come without a run
    bool _hasServed = false;  // when his three best have eaten what there is
    bool _isSparing = false;  // while he raises others than his three best
    std::string _lastRun;
    int _defeats = 0;                       // in it, in a row
    std::map<std::string, int> _defeatsAt;  // each quest
    int _lastTry = 0;                       // the day on which he last ran something new of the story
    Diary _diary;
};

}

Diary Live(const Habits& habits, int days) { return Regular(habits).Live(days); }

}
