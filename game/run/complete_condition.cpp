#include "game/run/complete_condition.h"

#include "engine/core/text.h"
#include "framework/core/logging.h"
#include "game/data/models/stage.h"
#include "game/enemies/enemy_controller.h"
#include "game/run/run_coordinator.h"
#include "game/run/section.h"
#include "game/run/stage_timer.h"

namespace Orvane {

namespace {

template<class T> T NumberOf(const std::string& text)
{
    T number = 0;
    if (!TryParseNumber(text, number)) Logging::LogError("区間の条件が数ではありません。({0})", text);
    return number;
}

// One block, whatever it is.
class NoneCompleteCondition : public ICompleteCondition {
public:
    explicit NoneCompleteCondition(const Section& section) : _section(section) {}
    bool IsCompleted() const override { return !_section.CreatedBlocks().empty(); }

private:
    const Section& _section;
};

class DistanceCompleteCondition : public ICompleteCondition {
public:
    explicit DistanceCompleteCondition(float targetDistance) : _targetDistance(targetDistance) {}
    bool IsCompleted() const override { return RunCoordinator::Instance().Mileage() >= _targetDistance; }

private:
    float _targetDistance;
};

class CounterCompleteCondition : public ICompleteCondition {
public:
    CounterCompleteCondition(const Section& section, int targetCount) : _section(section), _targetCount(targetCount) {}
    bool IsCompleted() const override { return static_cast<int>(_section.CreatedBlocks().size()) >= _targetCount; }

private:
    const Section& _section;
    int _targetCount;
};

class DefeatEnemyCompleteCondition : public ICompleteCondition {
public:
    explicit DefeatEnemyCompleteCondition(const std::string& enemyId)
        : _defeat(RunCoordinator::Instance().Events.DefeatEnemyEvent.Subscribe([this, enemyId](EnemyController* enemy) {
              if (enemy->MasterID() == enemyId) _isDefeated = true;
          }))
    {
    }
    bool IsCompleted() const override { return _isDefeated; }

private:
    bool _isDefeated = false;
    Scoped _defeat;
};

class BonusCompleteCondition : public ICompleteCondition {
public:
    BonusCompleteCondition()
        : _timeOver(
              RunCoordinator::Instance().BonusTimer().TimeOverEvent().Subscribe([this](float) { _isOver = true; }))
    {
    }
    bool IsCompleted() const override { return _isOver; }

private:
    bool _isOver = false;
    Scoped _timeOver;
};

}

std::unique_ptr<ICompleteCondition> MakeCompleteCondition(const Section& section)
{
    const auto& value = section.Master().Value01;
    switch (section.ClearConditionType()) {
        case ClearType::Distance:
            return std::make_unique<DistanceCompleteCondition>(NumberOf<float>(value));
        case ClearType::DefeatBoss:
            return std::make_unique<DefeatEnemyCompleteCondition>(value);
        case ClearType::BlockCount:
            return std::make_unique<CounterCompleteCondition>(section, NumberOf<int>(value));
        case ClearType::Bonus:
            return std::make_unique<BonusCompleteCondition>();
        default:
            return std::make_unique<NoneCompleteCondition>(section);
    }
}

}
