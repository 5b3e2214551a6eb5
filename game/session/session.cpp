/*
 * Follows one room of the RoomClient and turns its reports into members, properties and events
 * that the game can listen to. Reports about the room and its players feed _property and _members,
 * and the host, readiness, limit and quest values are derived from these two. Events pass
 * IsSound() before they are handed on, so the streams for scenes and matching time decode them
 * without a check of their own. Property writes go through SetSessionProperty(), which sends them
 * from the host alone. The session takes reports from the end of its constructor until Dispose().
 */
#include "game/session/session.h"

#include <algorithm>

#include "engine/core/json.h"
#include "engine/core/log.h"
#include "framework/app/scenes.h"
#include "game/session/home_helper.h"
#include "game/session/messages.h"
#include "game/session/session_manager.h"

namespace Orvane {

using engine::net::Find;
using engine::net::Player;

namespace {

// Seconds for which the room keeps this device's place while the application is in the background.
constexpr double awayTime = 5;

// Where a room may go together.
constexpr const char* roomScenes[] = {"Home", "InGame", "Result"};

template<class T> bool AreAll(const std::vector<T>& values, T wanted)
{
    return std::all_of(values.begin(), values.end(), [&](T value) { return value == wanted; });
}

// Decodes the content just to see whether it fits, and throws the result away; the caller decodes
// it again.
template<class Message> bool Holds(const Session::Event& event)
{
    try {
        Messages::Read<Message>(event);
        return true;
    } catch (const engine::FormatException&) {
        return false;
    }
}

}

// The order of the initializers matters: _isHost looks at _localMember, and both follow the count
// of members. _localMember settles on the first match, while _isHost is worked out again whenever
// the count is told.
Session::Session(std::shared_ptr<engine::net::RoomClient> client)
    : _client(std::move(client)),
      _room(_client->CurrentRoom()),
      _property(_room->Properties),
      _localMember(
          _members.Count().Map([this](int) { return FindLocalMember(); }).First([](const SessionMemberPtr& member) {
              return member != nullptr;
          })),
      _isHost(_members.Count().Map([this](int) { return _localMember.HasValue() && _localMember.Value()->IsHost(); })),
      _isAllReadied(OfAllMembers(&SessionMember::CurrentReadyState)
                        .Map([this](const std::vector<SessionMember::ReadyState>& states) {
                            // Outside a team the states don't matter. In a team, one member who
                            // isn't Ready makes this false.
                            return !IsTeamSession() || AreAll(states, SessionMember::ReadyState::Ready);
                        }),
                    false),
      _limitType(OfAllMembers(&SessionMember::HopedLimitType).Map([](const std::vector<MatchmakeLimitType>& hoped) {
          // The largest hope decides: One, Four and Two give Four.
          return *std::max_element(hoped.begin(), hoped.end());
      }),
                 MatchmakeLimitType::One),
      _selectedQuestID(ValuesUnder<std::string>(Session_Property_QuestID, _property)),
      _isForceReadyCancel(ValuesUnder<bool>(Session_Property_IsForceCancel, _property), false),
      _isQuestStart(_property.Map([this](const PropertyTable&) {
          // Reads the whole table instead of the argument, which after the first time holds only
          // what changed. Otherwise a new quest ID alone would look like a start taken back.
          const auto* isStarted = Find<bool>(AllProperty(), Session_Property_IsQuestStart);
          return isStarted && *isStarted;
      }))
{
    _client->SetAwayTime(awayTime);
    // A start arms the flag and a cancel disarms it; IsSound() uses it up with the first
    // QuestStart event.
    _isQuestStart.Subscribe([this](bool isStarted) { _awaitsQuestStart = isStarted; }).AddTo(this);
    // Those already in the room are added once the derived values are set up, so these follow them
    // as they do later arrivals.
    for (const auto& player : _room->Players) AddMember(player);
    ResetForcedCancel();
    KeepTeamSlots();
    // Comes last, so that reports find the members and subscriptions in place.
    _client->Add(*this);
}

Session::~Session() { Dispose(); }

void Session::Dispose()
{
    // The destructor calls this again after an explicit Dispose(), and the second call must do
    // nothing.
    if (life.IsOver()) return;
    // Goes first, so that no report reaches a session that is half taken down.
    _client->Remove(*this);
    life.Dispose();
    _teamSlots.Dispose();
    for (const auto& [number, member] : _members.Items()) member->Dispose();
}

// ---- Members

SessionMemberPtr Session::FindLocalMember() const
{
    for (const auto& [number, member] : _members.Items()) {
        if (member->IsLocal()) return member;
    }
    return nullptr;
}

SessionMemberPtr Session::FindHost() const
{
    const auto& members = _members.Items();
    const auto host = std::ranges::find_if(members, [](const auto& item) { return item.second->IsHost(); });
    return host == members.end() ? nullptr : host->second;
}

// Turns member numbers, which may have gaps, into slots without any: of the members 1, 3 and 4,
// number 3 gets slot 1 and number 4 gets slot 2. If 1 leaves, they move to 0 and 1.
int Session::IndexOf(int number) const
{
    const auto& members = _members.Items();
    return static_cast<int>(
        std::count_if(members.begin(), members.end(), [&](const auto& item) { return item.first < number; }));
}

bool Session::Has(const std::string& userID) const
{
    return std::ranges::any_of(_members.Items(), [&](const auto& item) { return item.second->UserID() == userID; });
}

void Session::AddMember(const std::shared_ptr<Player>& player)
{
    _members.Set(player->Number, std::make_shared<SessionMember>(player, *this));
}

void Session::OnPlayerLeft(const std::shared_ptr<Player>& player)
{
    // Fetched before the removal, since the map can't give it afterwards. It is disposed last,
    // when those who follow the members have already been told that it is gone.
    const auto member = _members.Find(player->Number);
    _members.Remove(player->Number);
    if (member) member->Dispose();
}

void Session::OnPlayerChanged(const std::shared_ptr<Player>& player, const PropertyTable& changes)
{
    if (const auto member = _members.Find(player->Number)) member->UpdateProperty(changes);
}

// A team, or a quest on its way, doesn't outlive its host. A room that still gathers goes on under the new one.
void Session::OnHostChanged(const std::shared_ptr<Player>&)
{
    if (!_isQuestStart.Value() && !IsTeamSession()) return;
    auto& manager = SessionManager::Instance();
    // A quest on its way decides first, even for a team; only a team that hasn't started leaves
    // with LeftHost.
    _isQuestStart.Value() ? manager.LeaveLostHost() : manager.StartLeaving(DestroyCause::LeftHost);
}

// The call to come back is over once everybody has.
void Session::ResetForcedCancel()
{
    // Nothing is watched until this device is the host, as only the host can take the call back.
    _isHost.IsTrue()
        .First()
        .FlatMap([this](bool) { return Stream<bool>(_isForceReadyCancel); })
        .SwitchMap([this](bool isCancel) {
            using States = std::vector<SessionMember::ReadyState>;
            // The ready states count only while the call stands. Once it is withdrawn, SwitchMap
            // drops them for a stream that tells nothing.
            return isCancel ? OfAllMembers(&SessionMember::CurrentReadyState) : Never<States>();
        })
        .Subscribe([this](const std::vector<SessionMember::ReadyState>& states) {
            // Ready and NotReady leave the call standing; NotReady from both ends it.
            if (AreAll(states, SessionMember::ReadyState::NotReady)) SetIsForceCancel(false);
        })
        .AddTo(this);
}

// ---- The room's properties

bool Session::SetSessionProperty(const PropertyTable& table) { return _isHost.Value() && _client->ChangeRoom(table); }

// The lobby's list shows the team, so the host keeps each member's slot in step with what the member writes.
void Session::KeepTeamSlots()
{
    _members.Count()
        .Subscribe([this](int) {
            // A change in the count can shift everybody's slot, so the old subscriptions go and
            // all slots are emptied before the members are followed anew. Without that, the text
            // of someone who left could stay in the list.
            _teamSlots.Clear();
            ResetTeamMemberAll();
            for (const auto& [number, member] : _members.Items()) {
                // The slot is worked out when a change arrives, from the number, which stays the
                // same while the member is here.
                HomeHelper::PartyOf(*member)
                    .Subscribe([this, number](const PropertyTable& set) { SetTeamMember(set, IndexOf(number)); })
                    .AddTo(_teamSlots);
            }
        })
        .AddTo(this);
}

void Session::SetTeamMember(const PropertyTable& teamMemberSet, int playerNo)
{
    // Slots run from 0 to 3. Every device follows the parties, but only the host gets past this
    // line.
    if (!_isHost.Value() || playerNo < 0 || playerNo >= Max_Member_Count) return;
    const auto text = [&](const char* key) { return TextUnder(key, teamMemberSet); };
    const LobbyTeamMember member{text(SessionMember::Member_Property_Current_Character1),
                                 text(SessionMember::Member_Property_Current_Character2),
                                 text(SessionMember::Member_Property_Current_Character3),
                                 text(SessionMember::Member_Property_Current_Name)};
    // The characters and the name are JSON texts themselves, wrapped here in another; ReadSlot()
    // in the lobby unwraps both layers.
    auto slot = ToJson(member);
    if (slot.size() > longestMemberText) slot.clear();  // else the room couldn't take what the host writes next
    SetSessionProperty({{Session_Property_Team_Members[playerNo], slot}});
}

void Session::ResetTeamMemberAll()
{
    PropertyTable slots;
    // All slots go into one table, so the room is changed once and not once for each.
    for (const char* key : Session_Property_Team_Members) slots[key] = "";
    SetSessionProperty(slots);
}

// Calls the team together again after a quest. Taking the start back also disarms the wait for a
// QuestStart event, and the forced cancel then stands until ResetForcedCancel() sees everybody
// NotReady.
void Session::ContinueTeamSession()
{
    if (!IsTeamSession()) return;
    CancelQuest();
    SetIsForceCancel(true);
    ClearCreateBlock();
}

// ---- Events

bool Session::NotifyMatchingTime(int seconds)
{
    return _isHost.Value() && Messages::Tell(*_client, Messages::MatchingTime{seconds}, Receivers::Others);
}

// Open to every member, unlike the matching time. The receivers let the same complaint through
// once.
bool Session::NotifyError(ErrorCause cause, Receivers target)
{
    return Messages::Tell(*_client, Messages::TeamError{static_cast<std::int32_t>(cause)}, target);
}

Stream<std::string> Session::OnReceiveChangeSceneRequest() const
{
    // Read() would throw on content of another kind; IsSound() has already dropped such an event.
    return _onReceiveEvent.Lift<std::string>([](auto& self, const Event& event) {
        if (event.Code == Messages::SceneChange::Code) self.Emit(Messages::Read<Messages::SceneChange>(event).Scene);
    });
}

Stream<int> Session::OnNotifyMatchingTime() const
{
    return _onReceiveEvent.Lift<int>([](auto& self, const Event& event) {
        if (event.Code == Messages::MatchingTime::Code) {
            self.Emit(Messages::Read<Messages::MatchingTime>(event).Seconds);
        }
    });
}

// Decides whether an event may go on to the listeners. This is more than a question: it uses up
// _awaitsQuestStart and records complaints, so it must run just once for each event.
bool Session::IsSound(const Event& event)
{
    const auto sender = _members.Find(event.Sender);
    const bool isFromHost = sender && sender->IsHost();
    switch (event.Code) {
        case Messages::SceneChange::Code:
            // Holds() has to come before Read(), which throws on content that doesn't fit.
            return isFromHost && Holds<Messages::SceneChange>(event) &&
                   std::ranges::count(roomScenes, Messages::Read<Messages::SceneChange>(event).Scene) != 0;
        case Messages::QuestStart::Code:
            // The sender is checked first, so a QuestStart from anyone else doesn't use up the
            // flag. A second one from the host is dropped until a start arms it again.
            return isFromHost && std::exchange(_awaitsQuestStart, false);
        case Messages::MatchingTime::Code:
            return isFromHost && Holds<Messages::MatchingTime>(event);
        case Messages::TeamError::Code:  // each puts a box before the screen, so nobody complains twice of a quest
            // The pair of user and quest is recorded only if the checks before it pass. A member's
            // first complaint about quest A goes through and the second is dropped; once the host
            // picks B, that member may complain again.
            return sender && event.Content == engine::net::Value(ErrorCause::QuestLocked) &&
                   _complaints.emplace(sender->UserID(), TextUnder(Session_Property_QuestID, AllProperty())).second;
        default:
            // For other codes only the sender is looked up; the content goes on undecoded.
            return sender != nullptr;
    }
}

void Session::OnEvent(const Event& event)
{
    if (!IsSound(event)) {
        LogWarning("event " + std::to_string(event.Code) + " of member " + std::to_string(event.Sender) + " dropped");
        return;
    }
    _onReceiveEvent.OnNext(event);
    if (event.Code != Messages::TeamError::Code) return;
    // The cause needs no decoding, as IsSound() lets no other one through.
    _onError.OnNext({_members.Find(event.Sender), ErrorCause::QuestLocked});
}

// The change ends the screen that asked for it, so the manager carries it out, whoever still listens.
Stream<Unit> Session::LoadSceneAsync(const std::string& sceneKey)
{
    // Nothing loads until someone subscribes. The client is captured instead of this, so the load
    // doesn't depend on the session still being there.
    return Defer([client = _client, sceneKey] {
        const auto loaded = std::make_shared<ResultSubject<Unit>>();
        // Keeps incoming messages waiting. The empty lambda in Finally() shares its ownership, so
        // the hold lasts as long as the load needs it, even if the caller stops listening.
        const auto hold = std::make_shared<engine::net::RoomClient::Hold>(*client);
        SceneController::LoadSceneAsync(sceneKey)
            .Finally([hold] {})
            .Subscribe([loaded](Unit) { loaded->OnNext({}); },
                       [loaded](const std::exception_ptr& error) { loaded->OnError(error); })
            .AddTo(SessionManager::Instance());
        return Stream<Unit>(*loaded);
    });
}

// ---- The end

void Session::ReportDestroy()
{
    // Tells Disconnected unless SetDestroyCause() was called before, so a deliberate exit has to
    // set its cause first.
    _onDestroySession.OnNext(_destroyCause);
    _onDestroySession.OnCompleted();
}

}
