/*
 * Lets the player pick a lent character for the quest. Load and the reload button both run
 * ReloadGetAssist, which empties the list, has FindCandidates ask the server and look up names,
 * and hands the result to UpdateUI. A pressed cell reports to Select, and Confirm stores the
 * chosen candidate in gv. Cells and candidates share their indexes, on which _selected relies.
 */
#include "game/coop/assist_select_menu.h"

#include "engine/rx/combine.h"
#include "engine/ui/button.h"
#include "framework/assets/template_factory.h"
#include "framework/rx/alarm.h"
#include "game/characters/event_bonus.h"
#include "game/data/models/character.h"
#include "game/data/models/event.h"
#include "game/data/models/quest.h"
#include "game/quest/view/quest_bg.h"
#include "game/server/ask_server.h"
#include "game/server/backend_api.h"
#include "game/server/server_api.h"
#include "game/state/gv.h"
#include "game/ui/character_node.h"
#include "game/ui/menu_transition_controller.h"
#include "game/ui/skill_cells.h"

namespace Orvane {

FIELDS(AssistListCell, UserName, CharacterName, FollowLabelObject, CharacterNode, SpecialSkillCell, EventBonusText,
       CharacterButton, SelectFrameObject)
FIELDS(AssistSelectMenu, WalletInfomation, Empty, HomeButton, OKButton, ReloadButton, ScrollRect, Contents,
       AssistListCellOriginal, QuestBG)

namespace {

// Counted from the start of a load, not from its end.
constexpr float pauseBetweenLoads = 5;  // seconds

// Called from within the request, so it reads the quest and event that are selected at that
// moment.
Server::GetAssistRequest Wish()
{
    const auto& state = gv::Instance();
    return {.BossID = state.SelectedQuest ? state.SelectedQuest->BossEnemyID : "",
            .EventID = state.IsSelectedEvent() ? state.CurrentEvent->ID : ""};
}

// Without his name somebody can help all the same.
Stream<AssistData> WithName(AssistData candidate)
{
    // A lookup that ends without a profile yields the candidate as it came. Each stream has to
    // give a value, or CombineLatest in FindCandidates would have no list to give.
    return HandleExceptionComplete(OrvaneLoading::OrvaneWaitForCompleted([id = candidate.UserID] {
               return BackendAPI::GetPlayerProfile({id, {.DisplayName = true}});
           }))
        .Map([candidate](const auto& found) {
            auto named = candidate;
            named.UserName = found.PlayerProfile.DisplayName;
            return named;
        })
        .DefaultIfEmpty(candidate);
}

Flow<std::vector<AssistData>> FindCandidates()
{
    const auto reply = co_await AskServer([] { return ServerAPI::GetAssistAsObservable(Wish()); });
    std::vector<Stream<AssistData>> candidates;
    const auto add = [&](const std::vector<Models::AssistData>& lent, bool isFollow) {
        for (const auto& one : lent) {
            // AssistListCell::Initialize follows both pointers without a test, so an entry that
            // lacks either is left out here.
            if (one.Character && one.Character->Character()) {
                candidates.push_back(WithName({one.UserID, "", isFollow, one.Character}));
            }
        }
    };
    // CombineLatest keeps the order of its streams, so those whom the player follows stand first
    // in the list.
    add(reply.FollowUserAssistInfo, true);
    add(reply.NonFollowUserAssistInfo, false);
    // CombineLatest over no streams gives no value, and the caller waits for one.
    if (candidates.empty()) co_return std::vector<AssistData>();
    co_return co_await CombineLatest(std::move(candidates));
}

}

// ---- One candidate

void AssistListCell::OnStart()
{
    Bind(CharacterButton, MenuButtonType::Common, [this] { _selected.OnNext(); });
}

void AssistListCell::Initialize(const AssistData& candidate)
{
    // Kept whole, because Confirm takes it back out through Candidate().
    _candidate = candidate;
    const auto& character = candidate.UserCharacter;
    // The name is empty when WithName got no profile; a fixed phrase then takes its place.
    UserName->SetText(candidate.UserName.empty() ? "名のらない人" : candidate.UserName + "さんから");
    CharacterName->SetText(character->Character()->Name);
    FollowLabelObject->SetActive(candidate.IsFollow);
    CharacterNode->Initialize(character);
    SpecialSkillCell->Show(character->SpecialSkill());
    const int percent = EventBonus::PercentNow(character->ID);
    EventBonusText->SetText(std::to_string(percent) + "%");
    EventBonusText->Self().SetActive(percent != 0);
}

// ---- The menu

void AssistSelectMenu::OnEnable()
{
    const bool isSolo = !gv::Instance().IsTeamPlay;
    HomeButton->Self().SetActive(isSolo);
    WalletInfomation->SetActive(isSolo);
    if (QuestBG) QuestBG->Show(gv::Instance().SelectedQuest);
}

void AssistSelectMenu::OnStart()
{
    Bind(OKButton, MenuButtonType::Common, [this] { return Confirm(); });
    Bind(ReloadButton, _canReloadGetAssist, MenuButtonType::Common, [this] { return ReloadGetAssist(); });
}

Stream<Unit> AssistSelectMenu::ReloadGetAssist()
{
    // Nothing happens until somebody subscribes, and each subscription starts a load of its own.
    return Defer([this] {
        _canReloadGetAssist.Set(false);
        // Assigning replaces the timer still running. Load doesn't heed the pause, so if it runs 3
        // seconds after another load, the button opens at second 8, not at 5.
        _reloadTrue =
            Alarm::Timer(pauseBetweenLoads).Subscribe([this](std::int64_t) { _canReloadGetAssist.Set(true); });
        // Takes away the old candidates and the choice while the server is asked, so Confirm can't
        // store one from the old list.
        UpdateUI({});
        return Stream<std::vector<AssistData>>(FindCandidates()).Map([this](const auto& found) {
            UpdateUI(found);
            return Unit{};
        });
    });
}

void AssistSelectMenu::UpdateUI(const std::vector<AssistData>& candidates)
{
    // Cells are only added and then used again: after 8 candidates, a list of 5 hides the cells 5
    // to 7.
    while (_assistListCells.size() < candidates.size()) {
        const auto cell = TemplateFactory::Clone<AssistListCell>(*AssistListCellOriginal, {.parent = Contents.Get()});
        // The index is fixed when the cell is made. It stays right because cells are neither
        // removed nor reordered.
        cell->SelectedEvent().Subscribe([this, index = _assistListCells.size()](Unit) { Select(index); }).AddTo(this);
        _assistListCells.push_back(cell);
    }
    // The cells are about to show other people, so an old index would point at the wrong one.
    _selected = -1;
    Empty->SetActive(candidates.empty());
    for (std::size_t i = 0; i < _assistListCells.size(); ++i) {
        const bool isShown = i < candidates.size();
        _assistListCells[i]->SetActive(isShown);
        _assistListCells[i]->SetSelect(false);
        if (isShown) _assistListCells[i]->Initialize(candidates[i]);
    }
    ScrollRect->ScrollToTop();
}

void AssistSelectMenu::Select(std::size_t index)
{
    _selected = static_cast<int>(index);
    for (std::size_t i = 0; i < _assistListCells.size(); ++i) _assistListCells[i]->SetSelect(i == index);
}

// Nobody chosen is a choice too.
Stream<Unit> AssistSelectMenu::Confirm()
{
    auto& stored = gv::Instance().SelectAssistData;
    // Cleared first, so that confirming with nobody chosen also drops an earlier choice.
    stored.Clear();
    if (_selected >= 0) stored = _assistListCells[static_cast<std::size_t>(_selected)]->Candidate();
    return MenuTransitionController::Instance().BackTransition();
}

}
