#include <set>

#include "engine/app/engine.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/object/template.h"
#include "engine/object/world.h"
#include "game/combat/skill_effect_trigger.h"
#include "game/combat/state_manager.h"
#include "game/combat/status.h"
#include "game/data/master_tables.h"
#include "game/data/models/enemy.h"
#include "game/data/models/item_catalogue.h"
#include "game/data/skill_effect_types.h"
#include "game/data/tables/table.h"
#include "game/enemies/ai/enemy_action.h"
#include "tools/content_check/checks.h"
#include "tools/content_check/content_tables.h"

// Enemies and skills are made here as a run makes them. What it would leave out with a line in the log is a fault.

namespace Orvane {

namespace {

// Somebody whose skills are looked at. Nobody fights him.
class Standee final : public Component, public IEnemy, public IDamageApplicable {
public:
    void ApplyDamage(const DamageEvent&) override {}
    Orvane::StateManager& GetStateManager() const override { return _states; }
    const Property<Ref<Status>>& CurrentStatus() const override { return _status; }
    const std::vector<Ref<Status>>& GetStatuses() const override { return _statuses; }
    bool IsRemote() const override { return false; }
    std::int32_t NetplayID() const override { return 0; }
    void SyncDamage(const DamageEvent&) override {}
    void AddState(const Status&, const StateSerializeObject&) override {}
    void RemoveState(const Status&, const RemoveStateInfo&) override {}
    void AdjustStateTime(const Status&, const ChangeTimeInfo&) override {}
    const Property<std::int32_t>& OnHpChanged() const override { return _hp; }
    std::int32_t GetMaxHP() const override { return 1; }
    Models::Attributes GetAttribute() const override { return Models::Attributes::Nothing; }
    DamageSourceType GetDamageSourceType() const override { return DamageSourceType::Enemy; }
    bool IsHarmfulGimmick() const override { return false; }
    bool IsUntouchable() const override { return true; }

private:
    // Mutable because GetStateManager is const and yet hands out a reference through which states
    // can be changed.
    mutable Orvane::StateManager _states{*this};
    Property<Ref<Status>> _status;
    std::vector<Ref<Status>> _statuses;
    Property<std::int32_t> _hp{1};
};

// What makes a hero of him.
class StandeeRole final : public Component, public ICharacter {
public:
    // The interface wants a reference, and there is no party to refer to, so all that is left is
    // to throw.
    IParty& GetParty() const override { throw InvalidOperationException("he is in no party"); }
    int GetIndex() const override { return 0; }
    const Property<CharacterMode>& CurrentMode() const override { return _mode; }
    std::int32_t GetATK() const override { return 1; }
    std::int32_t GetDEF() const override { return 1; }
    std::int32_t GetCharacterHP() const override { return 1; }

private:
    Property<CharacterMode> _mode;
};

}

FIELDS(Standee)
FIELDS(StandeeRole)

namespace {

class FightCheck {
public:
    // The sink captures this, so the object has to stay where it is for as long as the sink is
    // set.
    explicit FightCheck(ContentTables& tables)
        : _tables(tables),
          _engine({.content = tables.Folder()}),
          _former(SetLogSink([this](LogLevel, std::string_view message) { Note(message); }))
    {
        World::Current().LoadScene("Fights", LoadMode::Single, [this] {
            _hero = &NewInvoker();
            // Only the hero gets the role of a character. Skills from SKL are tried on him, those
            // of enemies on the other, who has no ICharacter.
            _hero->Add<StandeeRole>();
            _enemy = &NewInvoker();
        });
    }
    // The body runs before the members are destroyed, so whatever the engine logs while it goes
    // down no longer reaches Note.
    ~FightCheck() { SetLogSink(_former); }

    void Run()
    {
        MasterTables masters;
        for (const auto& info : Models::AllTables()) {
            const auto file = "tables/" + std::string(info.Name) + ".asset.json";
            // Tables without a file in the folder are passed over, so an incomplete folder can
            // still be read.
            if (_tables.HasFile(file)) masters.Read(info.Name, ReadFile(_tables.Folder() + "/" + file));
        }
        const auto items = Models::ItemCatalogue::GetModel(masters);
        const auto skills = Models::Skill::GetModels(masters, *items);
        // Note listens only between these two assignments. What is logged while items and skills
        // are made, or later by the effects, is not reported.
        _isReading = true;
        const auto enemies = Models::Enemy::GetModels(masters, skills, *items);
        _isReading = false;
        for (const auto& skill : skills) CheckEffects(*skill, "SKL", *_hero);
        for (const auto& enemy : enemies) {
            for (const auto& skill : enemy->Skills) {
                // Enemies may share a skill, and its effects need only one look, so the bare
                // SkillID is the key here.
                if (_seen.insert(skill.SkillData->SkillID).second) CheckEffects(*skill.SkillData, "ESK", *_enemy);
            }
            if (enemy->BossInfo) CheckBoss(*enemy);
        }
    }

private:
    // The table is given by its three letters: "SKL" becomes tables/SKLCatalogue.asset.json.
    void Report(std::string_view table, const std::string& row, std::string_view column, std::string message)
    {
        _tables.Report({.File = "tables/" + std::string(table) + "Catalogue.asset.json",
                        .Row = row,
                        .Column = std::string(column),
                        .Message = std::move(message)});
    }

    // "ESPCatalogue, ESP1010001: what is wrong"
    void Note(std::string_view message)
    {
        // In the example above the comma is at 12 and the colon at 24. The table is then the first
        // 3 characters, the row the 10 from 14 on, and the message starts at 26.
        const auto comma = message.find(", "), colon = message.find(": ");
        // A missing mark gives npos, the greatest value, so a line without a comma or without a
        // colon is dropped. The insertion comes last, so that only lines of the right form are
        // remembered, and a repeated one is reported once.
        if (!_isReading || comma > colon || colon == message.npos || !_noted.emplace(message).second) return;
        Report(message.substr(0, 3), std::string(message.substr(comma + 2, colon - comma - 2)), "",
               std::string(message.substr(colon + 2)));
    }

    // The Standee has to be there first, because EnemyStatus is initialized with it. The hero gets
    // an EnemyStatus over a blank enemy as well.
    static Entity& NewInvoker()
    {
        auto& invoker = World::Current().NewEntity("invoker");
        const auto standee = invoker.Add<Standee>();
        invoker.Add<EnemyStatus>()->Initialize(std::make_shared<Models::Enemy>(), *standee);
        return invoker;
    }

    // Effects and triggers belong together by their index, and the index also gives the letter of
    // the column: a fault in the third effect's trigger, i = 2, is reported under TriggerTypeC.
    void CheckEffects(const Models::SkillData& skill, std::string_view table, Entity& invoker)
    {
        for (std::size_t i = 0; i < skill.SkillEffects.size(); ++i) {
            const auto report = [&](const std::string& column, std::string message) {
                Report(table, skill.SkillID, column + static_cast<char>('A' + i), std::move(message));
            };
            if (i >= skill.Trigger.size()) {
                report("TriggerType", "is missing, so the effect never comes");
                // Skill.Trigger has no element i here, so the steps below must not be reached.
                continue;
            }
            // A rate of 0 matters only where the rate decides. The check goes on afterwards, so
            // one effect can be reported both for its rate and for its type.
            if (IsChance(skill.Trigger[i].TriggerType) && skill.Trigger[i].SuccessRate <= 0) {
                report("TriggerRate", "is 0, so the effect never comes");
            }
            try {
                // The trigger is a temporary and is dropped at once. All that counts is whether
                // making the behaviour or the trigger throws.
                SkillEffectTrigger(SkillEffectFactory::CreateBehaviour(skill, i, invoker), skill.Trigger[i], nullptr);
            } catch (const Exception& error) {
                report("EffectType", error.Message());
            }
        }
    }

    // The others hold as long as their condition does, whatever their rate.
    static bool IsChance(SkillEffectFactory::TriggerType type)
    {
        using enum SkillEffectFactory::TriggerType;
        // A trigger type that is not listed passes with a rate of 0. A new type that depends on
        // its rate has to be added here, or its zeros go unnoticed.
        static constexpr SkillEffectFactory::TriggerType chances[] = {Instant,
                                                                      WhenHit,
                                                                      Snooze,
                                                                      AddState,
                                                                      WhenHitNoInvincibility,
                                                                      WhenDealDamage,
                                                                      WhenTakeDamage,
                                                                      WhenDoAction,
                                                                      WhenChangeMileageEveryTime,
                                                                      UntilHit};
        return std::ranges::count(chances, type) != 0;
    }

    void CheckBoss(const Models::Enemy& boss)
    {
        if (boss.SkillPatterns.GetPatterns().empty()) {
            Report("EMY", boss.ID, "SkillPatterns", "a boss without a pattern only stands there");
        }
        const auto* body = FindTemplate(boss.TemplateID + ".template");
        if (!body) return;  // the files' check tells of it
        for (const auto& skill : boss.Skills) {
            // Run has already put the bare SkillID into the same set, so the key needs the
            // template in front, or each skill would count as seen. It also lets one skill be
            // looked up on several bodies, but only once on each.
            if (skill.SkillTemplateName.empty() || !_seen.insert(boss.TemplateID + skill.SkillData->SkillID).second) {
                continue;
            }
            const auto action = FindAction(*body, skill.SkillTemplateName);
            const auto& aim = skill.AttackParamName;
            if (!action) {
                Report("ESK", skill.SkillData->SkillID, "SkillTemplateName",
                       Format("{0} has no action \"{1}\"", boss.TemplateID, skill.SkillTemplateName));
            } else if (!aim.empty() && !action->Self().Find(aim)) {
                Report("ESK", skill.SkillData->SkillID, "AttackParamName",
                       Format("the action {0} of {1} has no \"{2}\"", skill.SkillTemplateName, boss.TemplateID, aim));
            }
        }
    }

    // Compares the name of the entity that carries the action and gives the first match, or an
    // empty Ref if there is none.
    static Ref<EnemySkillAction> FindAction(const Entity& body, const std::string& name)
    {
        for (const auto& action : body.GetAllInChildren<EnemySkillAction>()) {
            if (action->Self().Name() == name) return action;
        }
        return {};
    }

    ContentTables& _tables;
    // Declared before the two Refs, so it is destroyed after them.
    Engine _engine;
    Ref<Entity> _hero, _enemy;
    bool _isReading = false;  // the enemies' tables
    // _noted holds whole log lines. _seen holds two kinds of key: a SkillID alone for effects, and
    // a TemplateID with a SkillID for actions.
    std::set<std::string> _noted, _seen;
    // Has to stay the last member. Its initializer sets the sink, and from then on Note may use
    // the flag and the sets above, which must exist by then.
    LogSink _former;
};

}

void CheckFights(ContentTables& tables)
{
    const bool isWhole = !tables.Rows("EMY").empty() && !tables.Rows("ESP").empty() && !tables.Rows("SKL").empty();
    // The temporary lives until the end of the statement, so the sink is in place for the whole of
    // Run and is put back right after it.
    if (isWhole) FightCheck(tables).Run();
}

}
