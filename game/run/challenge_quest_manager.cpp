#include "game/run/challenge_quest_manager.h"

#include <algorithm>

#include "engine/animation/animator.h"
#include "engine/core/exception.h"
#include "engine/core/numbers.h"
#include "engine/rx/time.h"
#include "engine/ui/image.h"
#include "game/data/models/stage.h"
#include "game/run/challenge_ui.h"
#include "game/run/in_game_loader.h"
#include "game/run/run_coordinator.h"
#include "game/run/spawner.h"
#include "game/session/messages.h"

namespace Orvane {

FIELDS(ChallengeQuestManager, UIList, LimitImage, ChallengeAnimator, BaseObject, _resultTime)

namespace {

using TypeAndNorma = ChallengeQuestSettings::TypeAndNorma;

constexpr int Most_Blocks = 100;

RunCoordinator& Run() { return RunCoordinator::Instance(); }

bool IsToReach(ChallengeType type) { return type == ChallengeType::Coin || type == ChallengeType::Enemy; }

// Dangers that are built as enemies aren't there to be defeated.
void CountIn(const Entity& content, ChallengeQuestSettings::Parameter& sum)
{
    for (const auto& spawner : content.GetAllInChildren<Spawner>()) {
        const auto& id = spawner->ObjectID();
        if (id.starts_with("EMY") && !id.starts_with("EMY0") && !id.starts_with("EMY6")) ++sum.Enemy;
        if (id == "GMK100" || id == "GMK101") ++sum.Coin;
    }
}

}

void ChallengeQuestManager::OnStart()
{
    BrindleBehaviour::OnStart();
    _slots.resize(UIList.size());
    LimitImage->SetFill(0);
}

void ChallengeQuestManager::Begin()
{
    _hasBegun = true;
    auto& netplay = Run().Netplay();
    netplay.Handle(Messages::Challenges::Code, net::Rights::Host, [this](const auto& event) { StartWave(event); })
        .AddTo(this);
    netplay
        .Handle(Messages::ChallengeEnded::Code, net::Rights::Host, [this](const auto& event) { EndChallenge(event); })
        .AddTo(this);
    auto& events = Run().Events;
    events.BulkLotteryBlocksEvent.Subscribe([this](const auto& blocks) { _prepared = blocks; }).AddTo(this);
    events.OpenDoreEvent.First().Subscribe([this](const auto&) { BaseObject->SetActive(false); }).AddTo(this);
    WatchParty();
}

// ---- Counting, everybody for himself ----

void ChallengeQuestManager::WatchParty()
{
    constexpr int redCoinWorth = 5;
    auto& events = Run().Events;
    const auto each = [this](ChallengeType type) { return [this, type](const auto&) { Count(type, 1); }; };
    events.CountUpDownCoinEvent.Subscribe([this](int coins) { Count(ChallengeType::Coin, coins); }).AddTo(this);
    events.CountUpDownRedCoinEvent.Subscribe([this](int coins) { Count(ChallengeType::Coin, coins * redCoinWorth); })
        .AddTo(this);
    events.DefeatEnemyEvent.Subscribe(each(ChallengeType::Enemy)).AddTo(this);
    events.DamageEvent.Filter([](const InGameEvents::DamageEventParam& damage) { return damage.IsActiveKnockBack; })
        .Subscribe(each(ChallengeType::NoKnockback))
        .AddTo(this);
    events.SuccessJumpEvent.Subscribe(each(ChallengeType::NoJump)).AddTo(this);
    events.LaneMoveStartEvent.Subscribe(each(ChallengeType::NoLane)).AddTo(this);
    events.BrakeStartEvent.Subscribe(each(ChallengeType::NoBrake)).AddTo(this);
    events.DashStartEvent.Subscribe(each(ChallengeType::NoDash)).AddTo(this);
}

void ChallengeQuestManager::Count(ChallengeType type, int more)
{
    for (std::size_t i = 0; i < _slots.size(); ++i) {
        auto& one = _slots[i];
        if (!one || one->isDecided || one->what.ChallengeType != type) continue;
        one->now = std::min(one->what.Norma, one->now + more);
        UIList[i]->UpdateProgressText(one->what.Norma, one->now);
        if (one->now >= one->what.Norma) Decide(i, IsToReach(type));
    }
}

// ---- The host leads ----

void ChallengeQuestManager::OnUpdate()
{
    if (!_hasBegun && Run().IsOpen()) Begin();
    if (!Run().WasRunning.Value()) return;
    WatchSection();
    if (_length <= 0) return;
    LimitImage->SetFill(Clamp(1 - (Run().BasePosition() - _startPosition) / _length, 0.0f, 1.0f));
    EndIfOver();
}

void ChallengeQuestManager::WatchSection()
{
    if (!_prepared || _waves >= ChallengeQuestSettings::CHALLENGE_SECTION_COUNT) return;
    if (_prepared->First->IsConnected() && Run().BasePosition() >= _prepared->First->AbsoluteDistance) Draw();
}

void ChallengeQuestManager::Draw()
{
    const auto blocks = std::exchange(_prepared, std::nullopt)->All;
    const auto& templates = Run().Loader().TemplatePool();
    ChallengeQuestSettings::Parameter content;
    for (const auto& block : blocks) {
        CountIn(templates.Find(block->Template), content);
        for (const auto& id : block->GenerateIDs) CountIn(templates.Find(id), content);
    }
    net::List message;
    for (const auto& one : ChallengeQuestSettings::Instance().GetRandomChallenges(content)) {
        message.emplace_back(one.ChallengeType);
        message.emplace_back(one.Norma);
    }
    message.emplace_back(static_cast<std::int32_t>(blocks.size()));
    Run().Netplay().Raise(Messages::Challenges::Code, std::move(message), net::Receivers::All);
}

// Who had to hold back until the end has done so; who had to reach something hasn't.
void ChallengeQuestManager::EndIfOver()
{
    if (Run().BasePosition() - _startPosition < _length) return;
    for (std::size_t i = 0; i < _slots.size(); ++i) {
        if (_slots[i]) Decide(i, !IsToReach(_slots[i]->what.ChallengeType));
    }
}

void ChallengeQuestManager::Decide(std::size_t slot, bool isAchieved)
{
    if (!Run().Netplay().IsHost() || std::exchange(_slots[slot]->isDecided, true)) return;
    const Messages::ChallengeEnded ended{static_cast<std::int32_t>(slot), _slots[slot]->now, isAchieved};
    Messages::Tell(Run().Netplay(), ended, net::Receivers::All);
}

// ---- What everybody hears ----

void ChallengeQuestManager::StartWave(const net::EventRaised& event)
{
    const auto [a, countA, b, countB, c, countC, blocks] = Messages::Read<Messages::Challenges>(event);
    const std::pair<std::int32_t, std::int32_t> drawn[] = {{a, countA}, {b, countB}, {c, countC}};
    for (const auto& [type, norma] : drawn) {
        if (type < 0 || type > static_cast<std::int32_t>(ChallengeType::NoDash) || norma < 0) {
            throw FormatException("no such challenge");
        }
    }
    if (blocks < 1 || blocks > Most_Blocks) throw FormatException("no challenge lasts so long");

    const auto& settings = ChallengeQuestSettings::Instance();
    if (_waves++ == 0) ChallengeAnimator->SetTrigger("enter");
    _startPosition = Run().BasePosition();
    _length = (static_cast<float>(blocks - 1) + settings.ChallengeEndTiming) * ChallengeQuestSettings::ONE_BLOCK_LENGTH;
    auto next = std::begin(drawn);
    for (std::size_t i = 0; i < _slots.size() && next != std::end(drawn); ++i) {
        if (_slots[i]) continue;
        const TypeAndNorma what{static_cast<ChallengeType>(next->first), next->second};
        _slots[i] = Running{what};
        UIList[i]->StartChallenge(settings.CreateNormaText(what));
        UIList[i]->UpdateProgressText(what.Norma, 0);
        ++next;
    }
}

void ChallengeQuestManager::EndChallenge(const net::EventRaised& event)
{
    const auto [slot, count, isAchieved] = Messages::Read<Messages::ChallengeEnded>(event);
    const auto index = static_cast<std::size_t>(slot);
    if (index >= _slots.size() || !_slots[index]) throw FormatException("no challenge runs there");
    UIList[index]->UpdateProgressText(_slots[index]->what.Norma, count);
    UIList[index]->ShowResult(isAchieved);
    _slots[index].reset();
    if (isAchieved) Run().Events.ChallengeAchieveCount.Set(++_achieveCount);

    constexpr int ofAWave = ChallengeQuestSettings::MAX_CHALLENGE_COUNT;
    if (++_finishCount % ofAWave != 0) return;
    _length = 0;
    const bool isLast = _finishCount == ofAWave * ChallengeQuestSettings::CHALLENGE_SECTION_COUNT;
    Timer(_resultTime)
        .Subscribe([this, isLast, wave = _waves](std::int64_t) {
            if (wave != _waves) return;  // the next ones are there already
            for (const auto& one : UIList) one->EndChallenge();
            if (isLast) ChallengeAnimator->SetTrigger("exit");
        })
        .AddTo(this);
}

}
