/*
 * Plays the game through a Hand, run after run, by reading the game's state and then tapping what
 * a player would tap. Spend alternates between TakeWhatWaits, which collects, draws and raises
 * heroes, and Run, which picks a quest, fills the party, plays and reports. Both expect to begin
 * at home and go back there. Decisions come from gv and from the objects in the World. _run sets
 * the rhythm of occasional errands and numbers the pictures, and _lost narrows the choice of the
 * next quest. What doesn't appear in time ends the evening with an exception.
 */
#include "tools/journey/evening.h"

#include <algorithm>
#include <cstdio>
#include <tuple>

#include "engine/core/exception.h"
#include "engine/object/world.h"
#include "engine/rx/time.h"
#include "game/data/master_loader.h"
#include "game/data/models/character.h"
#include "game/data/models/growth_board.h"
#include "game/quest/normal_quest_list.h"
#include "game/quest/quest_helper.h"
#include "game/quest/view/event_button.h"
#include "game/result/quest_result_params.h"
#include "game/state/gv.h"
#include "game/ui/character_node.h"
#include "tools/journey/habits.h"

namespace tools {

using namespace engine;
using namespace Orvane;

namespace {

// Seconds between a tap and the next one where a dialog or an answer has to appear first.
constexpr double TimeToThink = 1.5;

bool IsThere(const std::string& name) { return bool{World::Current().FindByName(name)}; }

// IDs of up to three heroes. Rarity decides and CP only breaks ties: rarity 5 with 900 goes before
// rarity 4 with 2000. The sort is stable, so full equals keep the order in which the user owns
// them.
std::vector<std::string> BestHeroes()
{
    auto heroes = gv::Instance().GetUserCharacters();
    std::ranges::stable_sort(heroes, std::greater(),
                             [](const OwnedCharacter& one) { return std::pair(one->Character()->Rarity, one->CP()); });
    std::vector<std::string> best;
    for (const auto& hero : heroes) {
        if (best.size() < 3) best.push_back(hero->ID);
    }
    return best;
}

// Looks at the current party, not at everybody he owns. ChooseQuest asks this to know whether
// material is worth a run.
bool IsAnybodyFullyGrown()
{
    return std::ranges::any_of(gv::Instance().CurrentParty().Characters(),
                               [](const OwnedCharacter& hero) { return hero->LV >= hero->GetMaxLV(); });
}

// What the quest menu offers to run now, in its tabs and behind the buttons of events.
std::vector<Models::QuestPtr> OpenQuests()
{
    const auto& world = World::Current();
    const auto list = world.Find<NormalQuestList>(false);
    auto quests = list->GetQuestList(NormalQuestList::Normal);
    const auto add = [&](const auto& more) { quests.insert(quests.end(), more.begin(), more.end()); };
    add(list->GetQuestList(NormalQuestList::Special));
    for (const auto& event : world.FindAll<Quest::View::EventButton>(false)) {
        const auto type = event->EventQuest().EventType;
        // Quests behind these two kinds of event are left out, because Find reaches a quest
        // through the row of pictures in the quest menu.
        const bool hasOwnMenu =
            type == Models::GameEventType::TreasureHunter || type == Models::GameEventType::TrialTower;
        if (!hasOwnMenu) add(event->EventQuest().Quests);
    }
    // The lists above may hold locked quests too, so the sieve comes after they are joined.
    std::erase_if(quests, [](const Models::QuestPtr& quest) { return !QuestHelper::IsQuestUnlocked(*quest); });
    return quests;
}

// The entries of a list share one name, so the right one is told by the ID in its CharacterNode.
// Throws instead of returning an empty reference, so callers can tap the result directly.
Ref<Entity> FaceOf(const std::string& id, const std::string& list)
{
    for (const auto& face : World::Current().FindAllByName(list)) {
        const auto node = face->Get<CharacterNode>();
        if (node && node->ID == id) return face;
    }
    throw Exception(id + " isn't shown in " + list);
}

}

// The hand is kept by reference and has to outlive the evening.
Evening::Evening(Hand& hand, std::string shots) : _hand(hand), _shots(std::move(shots)) {}

// The counter is a member because other methods read it. The last look at what waits happens with
// _run at runs + 1: after Spend(4) it is 5, which makes it a fifth round and names its picture
// home-5.png. With no runs he still takes what waits once.
void Evening::Spend(int runs)
{
    for (_run = 1; _run <= runs; ++_run) {
        TakeWhatWaits();
        Run();
    }
    TakeWhatWaits();
}

// ---- Moving about ----

void Evening::Calm()
{
    constexpr const char* others[] = {"LoginBonusDialog/CloseButton", "RewardDialog/OKButton",
                                      "RewardResultDialog/OKButton",  "LoginAnnounceWindow/WindowButton",
                                      "NoticeListDialog/CloseButton", "PromoteReviewDialog/CrossButton",
                                      "AwakeningDialog/OKButton",     "MessageBox/OK"};
    // Counted within one call of Calm: the third window that has to be closed throws, so a window
    // that keeps coming back can't hold him for the whole minute.
    constexpr int mostWindows = 2;  // that ask for a tap, one after the other
    const double patience = Time().real + 60;
    int windows = 0;
    // Counts quiet seconds, not elapsed ones. Whatever sets it back to 0 makes the full wait of
    // about two seconds begin again, while patience limits the whole to a minute.
    for (double still = 0; still < 2; still += 0.2) {
        if (Time().real > patience) throw TimeoutException("it never comes to rest");
        _hand.Wait(0.2);
        // Starts the wait afresh like a closed window, but isn't counted among the windows.
        const bool hasTaken = _hand.TryTap("CloseGetRewardDialog");  // today's present, which lies on its calendar
        // Stops at the first button that could be tapped, so one look closes one window at most
        // and the count stays right.
        const bool hasClosed =
            CloseMessage(_hand) || std::ranges::any_of(others, [&](const char* one) { return _hand.TryTap(one); });
        if (hasClosed && ++windows > mostWindows) throw Exception("another window, and another one");
        if (hasTaken || hasClosed || IsThere("RaycastBlock")) still = 0;
    }
}

// Has to be called at home, and ends there. The work in between must close whatever it opens, or
// the home button of the menu stays covered and the tap on it times out.
template<class F> void Evening::Visit(const std::string& door, const std::string& menu, F what)
{
    _hand.Tap(door);
    _hand.WaitFor(menu);
    Calm();
    what();
    Calm();
    _hand.Tap(menu + "/HomeButton");
    _hand.WaitFor("Menu_Home");
    Calm();
}

// Goes on for as long as the button can be touched. Calm closes what the tap brought up, which
// would otherwise cover the button and end the loop early.
void Evening::TakeAll(const std::string& button)
{
    while (_hand.TryTap(button)) Calm();
}

// Numbered by run, so that pictures of later runs don't replace earlier ones: "quest" in run 3
// becomes quest-3.png.
void Evening::Shoot(const std::string& what)
{
    if (!_shots.empty()) _hand.Shoot(_shots + "/" + what + "-" + std::to_string(_run) + ".png");
}

// ---- At home ----

void Evening::TakeWhatWaits()
{
    // The marks are read only once the screen is at rest, and one after the other, so that a mark
    // set during one visit is still seen by the checks below it.
    Calm();
    Shoot("home");
    if (IsThere("Menu_Home/MailBadge")) TakeMail();
    if (IsThere("Menu_Home/MissionBadge")) TakeMissions();
    if (IsThere("Menu_Home/SeasonPassBadge")) TakePass();
    // In runs 5, 10 and so on. The remainder is tested first, so in other runs the button isn't
    // touched.
    if (_run % 5 == 0 && _hand.TryTap("Self/ReceiveButton")) Calm();
    // Comes before the heroes are raised: whoever is drawn now can already be among the best
    // three.
    Draw();
    if (IsThere("Menu_Home/CharacterBadge")) RaiseHeroes();
}

void Evening::TakeMail()
{
    Visit("ToMail", "Menu_Mail", [&] { TakeAll("AllOpenButton"); });
}

void Evening::TakeMissions()
{
    Visit("OpenToMission", "Menu_Mission", [&] {
        TakeAll("ReceiveAllButton");
        // At most 20 marked categories, so that a mark which doesn't go out can't keep him here.
        // The mark is searched for anew in each round, since taking rewards changes the marks.
        for (int left = 20; left > 0; --left) {
            const auto mark = World::Current().FindByName("CategoryParent/NotifyImage");
            if (!mark) break;
            // The mark sits on the thing to be tapped, which is its parent.
            _hand.Tap(mark->Parent());
            Calm();
            TakeAll("ReceiveAllButton");
        }
    });
}

void Evening::TakePass()
{
    Visit("ToSeasonPass", "Menu_SeasonPass", [&] { TakeAll("AllRewardButton"); });
}

void Evening::Draw()
{
    constexpr int priceOfTen = 300;
    const auto& user = gv::Instance().CurrentUser;
    // A function rather than a value, because rolls spend orbs and tickets and it is asked again
    // before each banner. One ticket of whatever kind is enough here; whether it fits the banner
    // shows in Roll.
    const auto canPay = [&] {
        const auto isThere = [](const auto& ticket) { return ticket.Count > 0; };
        return user.Orb.Total() >= priceOfTen || std::ranges::any_of(user.GachaTickets, isThere);
    };
    // The mark leads him in even without means to pay. Roll then tries the free buttons alone.
    if (!IsThere("Menu_Home/GachaBadge") && !canPay()) return;
    Visit("OpenToGacha", "Menu_Gacha", [&] {
        for (std::size_t i = 0;; ++i) {
            // Fetched again for each index, because the draw before has led through other screens
            // and the list may have been rebuilt.
            const auto banners = World::Current().FindAllByName("BannerParent/GachaBanner");
            if (i >= banners.size()) return;
            _hand.Tap(banners[i]);
            _hand.Wait(TimeToThink);
            if (Roll(canPay())) MeetWhoCame();
        }
    });
}

// Makes one draw at most on the chosen banner and tells whether it was confirmed. After true the
// result has to be cleared away by MeetWhoCame before anything else is tapped.
bool Evening::Roll(bool canPay)
{
    // The order is the preference: free before paid, and ten before one. If ten turn out too dear,
    // the loop goes on to the single roll.
    for (const char* roll : {"FreeTenRollButton", "FreeRollButton", "TenRollButton", "OneRollButton"}) {
        const bool isFree = std::string_view(roll).starts_with("Free");
        if ((!isFree && !canPay) || !_hand.TryTap(roll)) continue;
        _hand.Wait(TimeToThink);
        if (_hand.TryTap("GachaConfirmDialog/DrawButton")) return true;
        _hand.TryTap("GachaConfirmDialog/CloseButton");  // it was too dear
        _hand.Wait(TimeToThink);
    }
    return false;
}

void Evening::MeetWhoCame()
{
    // The way out is tried in the condition itself, so the loop ends with the tap that closes the
    // result. Until then he taps whichever button for going on is there, without relying on the
    // order of the scenes.
    for (const double end = Time().real + 60; !_hand.TryTap("GachaResultDialog/BackButton");) {
        if (Time().real > end) throw TimeoutException("the draw doesn't end");
        for (const char* next : {"GachaDoor/SkipButton", "ResultSkipButton", "EndButton"}) _hand.TryTap(next);
        _hand.Wait(TimeToThink);
    }
    Calm();
}

void Evening::RaiseHeroes()
{
    Visit("ToCharacterList", "Menu_Character", [&] {
        auto heroes = BestHeroes();
        // Whoever is furthest behind is fed first, before the others use up the supply. Levels 40,
        // 12, 40 give the second, the first, the third: equals keep their rank from BestHeroes.
        std::ranges::stable_sort(heroes, {}, [](const auto& id) { return gv::Instance().GetUserCharacter(id)->LV; });
        for (const auto& id : heroes) Raise(id);
    });
}

void Evening::Raise(const std::string& id)
{
    const auto hero = gv::Instance().GetUserCharacter(id);
    // Decided from the data, without opening the hero's window, when there is neither a level nor
    // a panel to gain.
    if (!hero->CanLvUp && !gv::Instance().CurrentUser.Badge.CanReleasePanel(id)) return;
    _hand.Tap(FaceOf(id, "CharacterCell/CharacterListIcon"));
    Calm();
    if (IsThere("LvUpBadge")) Feed();
    // The marks are read in the open window and again after feeding, since a higher level may have
    // made panels available.
    if (IsThere("GrowthBoardBadge")) OpenPanels(id);
    if (IsThere("LvUpBadge")) Feed();  // a board can lift the highest level
    // Fetched again rather than taken from above, since the board may just have changed the hero.
    if (gv::Instance().GetUserCharacter(id)->Evolution > 0) Teach();
    _hand.Tap("CharacterUIDetailWindow/BackButton");
    Calm();
}

void Evening::Feed()
{
    _hand.Tap("LevelUpButton");
    Calm();
    _hand.Tap("AutoSelectButton");
    _hand.Wait(TimeToThink);
    // May fail if nothing could be selected. The dialog is closed by the tap below in either case.
    _hand.TryTap("CharacterStrengthenDialog/OkButton");
    _hand.Wait(3);
    _hand.Tap("CharacterStrengthenDialog/CloseButton");
    Calm();
}

void Evening::OpenPanels(const std::string& id)
{
    _hand.Tap("GrowthBoardButton");
    Calm();
    _hand.Tap("BulkReleaseButton");
    _hand.Wait(TimeToThink);
    // One of the two buttons has to work: if there is nothing to release, the dialog is left by
    // the other, and only if that fails too does he give up.
    if (!_hand.TryTap("BulkReleaseConfirmDialog/ReleaseButton")) _hand.Tap("BulkReleaseConfirmDialog/CloseNoneButton");
    Calm();
    // Needs the board still open, and comes after the bulk release, which may have opened the way
    // to the panel it looks for.
    Awaken(id);
    _hand.Tap("CharacterGrowWindow/BackButton");
    Calm();
}

// Bells are too dear to go with all the rest: that panel is looked for on the board and touched by itself.
void Evening::Awaken(const std::string& id)
{
    const auto hero = gv::Instance().GetUserCharacter(id);
    // Below his highest level the hero isn't awakened, so the board needn't be searched.
    if (hero->LV < hero->GetMaxLV()) return;
    const auto board = MasterLoader::GetMaster<Models::CharacterGrowthBoard>("CGBCatalogue");
    for (const auto& panel : board->GetCharacterPanel(id)) {
        const bool isNext = std::ranges::count(hero->NextReleasePanelIDs, panel->ID) > 0;
        if (!isNext || panel->PanelType != Models::PanelType::Evolution) continue;
        // Panels on the board carry their ID as name. One that can't be touched is taken to lie
        // further right: pulling its predecessor to the left brings it nearer, and the second
        // attempt is a Tap, which throws if it still can't be reached.
        if (!_hand.TryTap(panel->ID)) {
            _hand.Swipe("left", panel->PrePanelID);  // a little way on
            _hand.Wait(1.5);
            _hand.Tap(panel->ID);
        }
        _hand.Wait(TimeToThink);
        Shoot("awaken");
        // Without the means to pay, the release button can't be tapped and the dialog is closed
        // instead, so that the board is free again for what follows.
        if (!_hand.TryTap("PanelDetailDialog/ReleaseButton")) _hand.TryTap("PanelDetailDialog/CloseButton");
        _hand.Wait(1);
        Calm();
    }
}

void Evening::Teach()
{
    _hand.Tap("ActionSkillInformation");
    Calm();
    if (_hand.TryTap("CharacterSkillReinforcementDialog/OKButton")) {
        _hand.Wait(4);
        _hand.TryTap("CharacterSkillReinforcementDialog/ConfirmButton");  // he has seen what became of the skill
        Calm();
    }
    // Either the dialog is still open and is cancelled, or a message is there in its place and is
    // closed. The hero's window has to be uncovered for Raise to leave it.
    if (!_hand.TryTap("CharacterSkillReinforcementDialog/CancelButton")) CloseMessage(_hand);
    Calm();
}

// ---- A quest ----

// The story comes first, if he feels strong enough for it, then whatever else is new, then what is hardest. Now and
// then he fetches what his heroes need to go on growing, and so does who has lost.
std::string Evening::ChooseQuest() const
{
    constexpr const char* valleyOfFeathers = "QST3001002";
    constexpr const char* cloudOfGold = "QST3001003";
    constexpr int little = 3000;  // gold, that heroes eat as well
    // Being poor goes before the need for material: with 2500 gold the gold quest is the wanted
    // one, even in an even run with somebody fully grown.
    const bool isPoor = gv::Instance().CurrentUser.Status.G < little;
    using enum Models::QuestType;
    const int power = gv::Instance().CurrentParty().TotalCP();
    Models::QuestPtr best;
    // Compared from left to right: new story, then wanted, then new, and the needed power last.
    // That is negated for new quests, so the easiest comes first: -800 beats -1200. Among quests
    // already cleared the hardest wins, and 1200 beats 800.
    const auto rank = [this, isPoor](const Models::Quest& quest) {
        const bool isNew = !QuestHelper::IsQuestClear(quest.ID);
        const bool isWanted =
            isPoor ? quest.ID == cloudOfGold : quest.ID == valleyOfFeathers && _run % 2 == 0 && IsAnybodyFullyGrown();
        return std::tuple(isNew && quest.Type == Normal, isWanted, isNew, isNew ? -quest.NeedCP : quest.NeedCP);
    };
    for (const auto& quest : OpenQuests()) {
        // After a loss nothing but material is considered, until a run is won and Run sets the
        // count back to 0.
        if (_lost > 0 && quest->Type != Material) continue;
        // The comparison is strict, so of equals the first listed stays, and a quest that is
        // listed twice does no harm. Quests above the party's power don't take part, however new
        // they are.
        if (quest->NeedCP <= power && (!best || rank(*quest) > rank(*best))) best = quest;
    }
    if (!best) throw Exception("there is nothing to run for");
    return best->ID;
}

void Evening::Find(const std::string& quest)
{
    const auto& state = gv::Instance();
    // The tap makes the shown quest the selected one, which the comparisons below rely on.
    _hand.Tap("QuestBannerController/QuestBannerCell");  // the picture that he sees
    if (state.SelectedQuest->ID == quest) return;
    const auto type = state.GetQuestByID(quest)->Type;
    const bool isMain = type == Models::QuestType::Normal || type == Models::QuestType::Material;
    Ref<Entity> door = World::Current().FindByName(isMain ? "TabGroup/Normal" : "TabGroup/Special");
    for (const auto& event : World::Current().FindAll<Quest::View::EventButton>(false)) {
        const auto& quests = event->EventQuest().Quests;
        // An event that holds the quest replaces the tab as the way to it.
        if (std::ranges::count(quests, quest, [](const auto& one) { return one->ID; })) door = &event->Self();
    }
    _hand.Tap(door);
    _hand.Wait(1);
    const char* way = "left";
    // SelectedQuest tells where the row stands. If a swipe leaves it unchanged, the end is reached
    // and he turns round. In a row A, B, C, looking for A from B: left to C, left again without
    // effect, then right to B and A. More than 40 swipes without success throw.
    for (int tries = 0; state.SelectedQuest->ID != quest; ++tries) {
        if (tries > 40) throw Exception("the menu doesn't show " + quest);
        const auto before = state.SelectedQuest;
        _hand.Swipe(way, "QuestBannerController/QuestBannerCell");
        _hand.Wait(1);
        if (state.SelectedQuest == before) way = "right";  // the row ends there
    }
}

void Evening::ChooseParty()
{
    constexpr const char* places[] = {"Center", "Left", "Right"};
    const auto best = BestHeroes();
    const auto isRunning = [](const std::string& id) {
        // Read anew at each call, because every exchange below changes the party.
        const auto& ids = gv::Instance().CurrentParty().IDs;
        return std::ranges::count(ids, id) > 0;
    };
    for (const auto& id : best) {
        if (isRunning(id)) continue;
        const auto& now = gv::Instance().CurrentParty().IDs;
        // Takes the first member who isn't among the best, in the order of the places, without
        // comparing strength. With A, B, C as the best and A, D, E running, B replaces D, and then
        // C replaces E.
        const auto weakest = std::ranges::find_if(now, [&](const auto& one) { return !std::ranges::count(best, one); });
        if (weakest == now.end()) return;
        // The index in the party's IDs is the index in places: 0 is the center, 1 the left, 2 the
        // right.
        _hand.Tap("PartyMemberNodes/" + std::string(places[weakest - now.begin()]) + "/EditButton");
        _hand.Wait(TimeToThink);
        _hand.Tap(FaceOf(id, "PartyEdit/Content/CharacterNode"));
        _hand.Tap("PartyEdit/OkButton");
        Calm();
    }
}

void Evening::Borrow()
{
    // A helper who is already chosen stays.
    if (gv::Instance().AssistCharacter()) return;
    _hand.Tap("AssistCell/CharacterButton");
    _hand.WaitFor("AssistListCell");
    _hand.Wait(TimeToThink);
    // Many cells have this name; the first that can be touched is taken.
    _hand.Tap("AssistListCell");
    _hand.Tap("Menu_AssistSelect/OKButton");
    _hand.WaitFor("Menu_DeckSelect");
    Calm();
}

void Evening::Start()
{
    _hand.Tap("Menu_DeckSelect/OKButton");
    Calm();
    _hand.Tap("MatchmakingStart");
    _hand.Wait(1);
    // The offer to heal shows that tokens are lacking. Once it is taken, the start has to be
    // tapped a second time, below.
    if (!_hand.TryTap("HealButton")) {  // he has enough, or not even orbs for more: then he runs for fun
        _hand.TryTap("RecoverTokenConfirmDialog/CancelButton");
        return;
    }
    Calm();
    _hand.TryTap("MatchmakingStart");
}

void Evening::Run()
{
    _hand.Tap("OpenToQuestChoice");
    _hand.WaitFor("Menu_Quest");
    Calm();
    const auto quest = ChooseQuest();
    Find(quest);
    Shoot("quest");
    _hand.Tap("OpenToDeckSelect");
    _hand.WaitFor("Menu_DeckSelect");
    Calm();
    ChooseParty();
    Borrow();
    Shoot("party");
    Start();
    // Whole seconds since the game's clock began, so the same evening with the same timing gets
    // the same seeds.
    const auto seed = static_cast<std::uint64_t>(Time().real);  // he errs elsewhere each time
    PlayRun(_hand, {.until = "ResultMenu", .seed = seed, .isDrawn = !_shots.empty()});
    _hand.Wait(1.5);
    Shoot("result");
    // Told while the result is still open, before he taps on.
    Tell(quest);
    // The length of the losing streak, which ChooseQuest reads for the next run.
    _lost = gv::Instance().QuestResultParam->IsClear ? 0 : _lost + 1;
    // The result may have several pages, hence repeated taps until the quest menu is there, for a
    // minute at most.
    TapUntil(_hand, "ResultMenu/NextButton", "Menu_Quest", 60);
    Calm();
    _hand.Tap("Menu_Quest/HomeButton");
    _hand.WaitFor("Menu_Home");
}

void Evening::Tell(const std::string& quest) const
{
    const auto& state = gv::Instance();
    const auto& user = state.CurrentUser;
    const auto& result = *state.QuestResultParam;
    const auto& missions = result.AfterUserQuestMissions;
    // Counts the quest's missions that stand as claimed after the run, including those claimed in
    // earlier runs.
    const auto stars = std::ranges::count(missions, MissionState::Claimed, &UserQuestMission::Status);
    std::string party;
    for (const auto& hero : state.CurrentParty().Characters()) {
        party += hero->Character()->Name + " " + std::to_string(hero->LV) + " ";
    }
    // The line begins with minutes and seconds of the game's clock: 125 seconds are printed as
    // 2:05. The party's text ends with a space of its own, so none stands before the megabytes.
    std::printf(
        "%3d:%02d  %2d. %s %s in %3d s, %d stars; level %d (%lld), token %d, gold %d, orbs %d; power %d: %s%.1f MB\n",
        static_cast<int>(Time().real) / 60, static_cast<int>(Time().real) % 60, _run,
        state.GetQuestByID(quest)->Name.c_str(), result.IsClear ? "won" : "lost", result.ClearTime,
        static_cast<int>(stars), user.Status.LV, static_cast<long long>(user.Status.EXP), state.StaminaView.Token(),
        user.Status.G, user.Orb.Total(), state.CurrentParty().TotalCP(), party.c_str(), MegabytesInUse());
    // Output to a pipe or file is buffered; this way each run can be read as soon as it is over.
    std::fflush(stdout);
}

}
