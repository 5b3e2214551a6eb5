/*
 * Plays a quest without a screen and counts how it went. Several games can live side by side in
 * one process, joined by a room service, and advance together in fixed steps of a sixtieth of a
 * second. Play leads them into the run, lets one runner for each game put in touches before a
 * step, and has a witness on the host's game gather harm, blocks and the boss fight into the
 * report. During a run an Engine::Turn is taken for a game before its instances are used, so keep
 * to that when you add calls.
 */
#include "tools/runner/quest_run.h"

#include <algorithm>
#include <optional>

#include "engine/app/engine.h"
#include "engine/core/exception.h"
#include "engine/object/template.h"
#include "engine/object/world.h"
#include "engine/physics/physics.h"
#include "engine/rx/time.h"
#include "framework/clock/backend_chrono.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/data/master_helper.h"
#include "game/data/master_loader.h"
#include "game/data/master_tables.h"
#include "game/data/models/character.h"
#include "game/data/models/enemy.h"
#include "game/data/models/event.h"
#include "game/data/models/growth_board.h"
#include "game/data/models/quest.h"
#include "game/data/models/stage.h"
#include "game/data/tables/enemy_tables.h"
#include "game/data/tables/table.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/enemy_manager.h"
#include "game/enemies/skill_area.h"
#include "game/ingame/drop_item_manager.h"
#include "game/ingame/run_report.h"
#include "game/player/player_controller.h"
#include "game/rules/growth_reward.h"
#include "game/run/layer.h"
#include "game/run/quest_mission.h"
#include "game/run/run_coordinator.h"
#include "game/run/stage.h"
#include "game/session/session_manager.h"
#include "game/state/gv.h"
#include "game/title/game_data_load.h"
#include "service/rooms/room_service.h"
#include "tools/runner/runner.h"

namespace tools {

using namespace engine;
using namespace Orvane;

FIELDS(BlockToll, passes, errors, damage)
FIELDS(QuestReport, heroes, power, end, seconds, fight, damage, fightDamage, busy, hits, falls, coins, rushes, angers,
       bossLife, harm, last, blocks)

namespace {

// Seconds of simulated time, not of the wall clock. The waiting loops count in it too: 60 seconds
// in Run are about 3600 passes.
constexpr double Frame = 1.0 / 60;
constexpr const char* Beginners[] = {"CHR1008001", "CHR1073002", "CHR1071003"};

// Who has come to a level has had time for what the levels below it opened on his growth board.
OwnedCharacter Grown(const std::string& id, int level)
{
    const auto master = MasterLoader::GetMaster<Models::Character>(id);
    auto character = std::make_shared<UserCharacter>(master);
    character->LV = level;
    character->ActionLV = 1;
    character->PlayerChangeCT = master->PlayerCT;
    character->ActionSkillCT = master->ActionCT;
    for (const auto& panel :
         MasterLoader::GetMaster<Models::CharacterGrowthBoard>("CGBCatalogue")->GetCharacterPanel(id)) {
        // A panel whose ConditionLv equals the level stays closed: at level 10 he has the panels
        // for 9 and below, since 10 has only just been reached.
        if (panel->ConditionLv >= level) continue;
        for (const auto& reward : panel->GetRewards())
            Rules::Apply(reward, static_cast<Rarity>(master->Rarity), *character);
    }
    return character;
}

// The games of a team beside each other in one process, and their way into a run without the screens before it.
class Stage {
public:
    // The access callback reaches the rooms through this, so a stage must stay at one address
    // while its games live. Seeds lie 1000 apart: with seed 7 the games get 7, 1007 and 2007, and
    // Play spaces the seeds of its runners in the same way.
    explicit Stage(std::uint64_t seed, int members = 1, double delay = 0)
    {
        _rooms.Network().SetDelay(delay);
        for (int i = 0; i < members; ++i) {
            _games.push_back(std::make_unique<Engine>(EngineSettings{.seed = seed + 1000 * static_cast<unsigned>(i)}));
            const auto name = Format("Runner {0}", i + 1);
            SessionManager::SetAccess({[this] { return _rooms.Connect(); }, [name] { return name; }});
        }
    }
    // A vector doesn't promise in which order it destroys its elements. Popping takes the games
    // down from the last to the first, while the rooms still exist.
    ~Stage()
    {
        while (!_games.empty()) _games.pop_back();
    }

    void Pass()
    {
        _rooms.Tick(Frame);
        for (std::size_t i = 0; i < _games.size(); ++i) {
            if (!(_isLastLost && i + 1 == _games.size())) _games[i]->Tick(Frame);
        }
    }
    // From now on the last game is neither ticked nor given a turn by Each, but it stays in the
    // list, and nobody tells the rooms that it has gone. Calling it again changes nothing.
    void LoseLast() { _isLastLost = true; }
    template<class F> void Each(F act)
    {
        for (std::size_t i = 0; i < _games.size(); ++i) {
            if (_isLastLost && i + 1 == _games.size()) continue;
            const Engine::Turn turn(*_games[i]);
            act(i);
        }
    }
    Engine& Host() { return *_games.front(); }
    Engine& Game(int place) { return *_games.at(static_cast<std::size_t>(place)); }

    void LoadTables()
    {
        std::vector<std::string> codes;
        for (const auto& table : Models::AllTables()) {
            if (table.Name.ends_with("Catalogue")) codes.emplace_back(table.Name.substr(0, 3));
        }
        Run(MasterHelper::LoadTables(codes));
        MasterLoader::ImportMaster();
    }
    void Enter(const QuestRun& wanted)
    {
        Each([&](std::size_t) { GetReady(wanted); });
        // The first opens the room in which the others find him. All set out when all are there.
        std::vector<SessionPtr> rooms;
        Each([&](std::size_t) {
            const auto with = _games.size() > 1 ? MatchmakeSettings::CreateRandomMatchmake()
                                                : MatchmakeSettings::CreateSoloMatchmake();
            // Run waits until this member has his room before the next one searches. So the rooms
            // stand in the order of the games, and rooms.at(i) below relies on that.
            Run(SessionManager::Instance()
                    .MatchmakeSession({wanted.quest, MatchmakeLimitType::Four}, with)
                    .Do([&](const SessionPtr& one) { rooms.push_back(one); }));
            static constexpr const char* names[] = {"ももた", "そらまめ", "はるおさん", "みそしる"};
            rooms.back()->Client().SetNickname(names[rooms.size() - 1]);
        });
        Each([&](std::size_t i) { Run(rooms.at(i)->LoadSceneAsync("InGame")); });
    }

private:
    // Drives a stream to its end by passing time, and drops its values: who wants them hooks in
    // with Do, as Enter does. An error ends the wait and is thrown again here; a stream that
    // hasn't ended after 60 simulated seconds becomes a timeout.
    template<class S> void Run(const S& stream)
    {
        bool hasEnded = false;
        std::exception_ptr error;
        const auto running = Stream<typename rx::Element<S>>(stream).Subscribe(
            {}, [&](const std::exception_ptr& one) { error = one, hasEnded = true; }, [&] { hasEnded = true; });
        for (double left = 60; !hasEnded && left > 0; left -= Frame) Pass();
        if (error) std::rethrow_exception(error);
        if (!hasEnded) throw TimeoutException("the run doesn't begin");
    }
    void GetReady(const QuestRun& wanted)
    {
        LoadTables();
        // The clock is set before the events are looked up, and to the same moment for each game,
        // so which events run doesn't depend on the day on which somebody plays.
        Brindle::BackendChrono::Reset({2024, 5, 2, 3, 0, 0, DateTimeKind::Utc});
        GameData::FindEvents(*MasterLoader::GetMaster<Models::EventCatalogue>("EVNCatalogue"), OrvaneDateTime::Now());

        auto& state = gv::Instance();
        state.SelectedQuest =
            MasterLoader::GetMaster<Models::QuestCatalogue>(MasterHelper::Quest_Catalogue)->GetQuest(wanted.quest);
        if (!state.SelectedQuest) throw ArgumentException("there is no quest " + wanted.quest);
        state.SelectedStage = MasterLoader::GetMaster<Models::Stage>(state.SelectedQuest->StageID);
        state.CurrentUser.Status.TutorialStep = TutorialStep::Finish;
        Party party;
        for (const auto& hero : HeroesOf(wanted)) {
            state.CurrentUser.Characters.push_back(hero);
            party.IDs.emplace_back(hero->ID);
        }
        state.Parties = {party};
    }
    static std::vector<OwnedCharacter> HeroesOf(const QuestRun& wanted)
    {
        std::vector<OwnedCharacter> heroes;
        for (const auto& grown : wanted.party) {
            // Each game gets copies, so what a run does to a hero changes neither the caller's
            // party nor a teammate's. The copy then takes the master that this game has loaded.
            auto hero = std::make_shared<UserCharacter>(*grown);
            hero->SetMaster(MasterLoader::GetMaster<Models::Character>(hero->ID));
            heroes.push_back(std::move(hero));
        }
        if (!heroes.empty()) return heroes;
        for (const auto& id : wanted.heroes) heroes.push_back(Grown(id, wanted.level));
        if (!heroes.empty()) return heroes;
        for (const char* id : Beginners) heroes.push_back(Grown(id, wanted.level));
        return heroes;
    }

    service::RoomService _rooms{[](const std::string& ticket) { return ticket; }};
    std::vector<std::unique_ptr<Engine>> _games;
    bool _isLastLost = false;
};

// The danger that is nearest to the party in the moment in which it is hurt. By then it may have passed by.
std::string FindCause(const PlayerController& party)
{
    const Vector3 at = party.Place().WorldPosition() + Vector3::Up * 0.6f;
    constexpr auto dangers = LayerBit(Layer::EnemyAttack) | LayerBit(Layer::BossAttack) | LayerBit(Layer::Obstacle);
    auto near = Physics::Instance().Overlap(Shape::Of(at, {1, 1.5f, 1.5f}), dangers);
    std::erase_if(near, [](const auto& one) { return !IsHarmful(*one); });
    if (near.empty()) return "?";
    const auto away = [&](const auto& one) { return Distance(one->ClosestPoint(at), at); };
    // min needs at least one element, which the return above sees to. The distance is taken to the
    // closest point of a collider, so a long one counts by its nearest edge and not by its middle.
    const auto nearest = std::ranges::min(near, {}, away);
    const auto area = nearest->template GetInParent<SkillArea>();
    if (area) {
        const auto& skills = Own<MasterTables>().Get<Models::EnemySkillCatalogue>().EnemySkills;
        const auto skill = std::ranges::find(skills, area->SkillID(), &Models::EnemySkillCatalogue::MasterData::ID);
        if (skill != skills.end()) return skill->ID + " " + skill->Name;
    }
    const auto enemy = nearest->template GetInParent<EnemyController>();
    return (enemy ? enemy->Emy()->Name + " " : "") + nearest->Self().Name();
}

bool IsBossRaging()
{
    const auto boss = EnemyManager::Instance().Target.Value();
    const auto behaviour = boss ? boss->Get<BossCustomizableBehaviour>() : Ref<BossCustomizableBehaviour>();

    return behaviour && behaviour->CurrentState().Value() == BehaviourState::Anger;
}

// Fills the report while a run goes on, as the host sees it.
class Witness {
public:
    // Both references are kept, so report and onlooker have to outlive the witness. The
    // subscription holds this, so he mustn't be moved; Play builds him in place.
    Witness(QuestReport& report, const Onlooker& onlooker) : _report(report), _onlooker(onlooker)
    {
        Run().Events.DamageEvent.Subscribe([this](const auto& damage) { OnDamage(damage); }).AddTo(_life);
    }

    void Look(int gestures)
    {
        const auto& run = Run();
        if (run.IsBossBattle.Value() && _fightFrom < 0) _fightFrom = Time().real;
        // Until the boss fight begins these two are renewed each frame; then they stay as they
        // were. With a damage of 0.3 at that moment and 0.5 at the end, Conclude reports 0.2 for
        // the fight.
        if (_fightFrom < 0) {
            _onTheWay = _report.damage;
            // The floor of one second tames the start and rules out a division by zero: 3 gestures
            // after 0.5 seconds count as 3 a second, not 6.
            _report.busy = static_cast<float>(gestures) / std::max(run.ElapsedTime(), 1.0f);
        }
        const bool rages = IsBossRaging();
        _report.angers += rages && !_wasRaging;
        _wasRaging = rages;
        const auto* block = run.Stage().GetBlock(run.BasePosition());
        // _block starts at -1, so the first block counts as well. Blocks are told apart by index
        // but tolled by template: two in a row with the same template make two passes in one
        // entry.
        if (block && std::exchange(_block, block->BlockIndex) != block->BlockIndex) ++TollOf(*block).passes;
    }

    bool HasEnded() const { return Run().IsAllCompleted.Value() || Run().IsGameOver(); }

    // To be called once HasEnded says so: whatever isn't game over counts as won here. A run that
    // is cut off keeps Stuck, with which the report starts.
    void End()
    {
        const auto& run = Run();
        const auto reason = run.GameOverReason.Value();
        _report.end = !run.IsGameOver()                       ? QuestEnd::Won
                      : reason == GameOverReasonType::TimeOut ? QuestEnd::OutOfTime
                                                              : QuestEnd::Fallen;
        if (_onlooker.atTheEnd) _onlooker.atTheEnd(WhatIsTold());
    }

    void Conclude()  // also of a run that never ended
    {
        const auto& run = Run();
        _report.seconds = run.ElapsedTime();
        // Without a fight the field keeps its 0, and fightDamage comes out as 0 too, since
        // _onTheWay has followed the damage up to the last frame.
        if (_fightFrom >= 0) _report.fight = static_cast<float>(Time().real - _fightFrom);
        _report.fightDamage = _report.damage - _onTheWay;
        _report.coins = run.Tallies.CoinCount.Value();
        _report.rushes = static_cast<int>(run.Tallies.RushDamageList.size());
        const auto boss = EnemyManager::Instance().Target.Value();
        if (!boss) return;
        _report.bossLife = std::max(0.0f, static_cast<float>(boss->HP()) / static_cast<float>(boss->GetMaxHP()));
    }

private:
    static RunCoordinator& Run() { return RunCoordinator::Instance(); }

    BlockToll& TollOf(const Block& block) { return _report.blocks[block.Master->Template]; }

    void OnDamage(const InGameEvents::DamageEventParam& damage)
    {
        if (damage.Damage <= 0) return;
        const auto& run = Run();
        const float share = static_cast<float>(damage.Damage) / static_cast<float>(run.MaxHp.Value());
        const auto& party = *damage.Sender;
        const float height = party.Place().WorldPosition().y - party.LaneMovement().AbsoluteHeight();
        // A party without gravity near the ground, or one high up in a jump, counts as hit and not
        // as fallen.
        const bool isFall = !party.UseGravity() && height > 1;  // it hangs above the course where it is put back
        const auto cause = isFall ? "fall" : FindCause(party);
        ++(isFall ? _report.falls : _report.hits);
        _report.damage += share;
        _report.harm[cause] += share;
        _report.last = cause;
        if (const auto* block = run.Stage().GetBlock(run.BasePosition())) {
            auto& toll = TollOf(*block);
            ++toll.errors;
            toll.damage += share;
        }
        if (_onlooker.onHit) _onlooker.onHit(cause);
    }

    RunEnd WhatIsTold() const
    {
        auto end = ReportOf(Run());
        end.Counts.EnemyDrops = DropsOf(World::Current().Find<DropItemManager>()->Materials());
        AddMissions(_missions, end.Counts);
        return end;
    }

    QuestReport& _report;
    const Onlooker& _onlooker;
    QuestMission::QuestMissionManager _missions{Run()};
    double _fightFrom = -1;
    float _onTheWay = 0;
    bool _wasRaging = false;
    int _block = -1;
    Life _life;
};

}

std::vector<KnownQuest> PlayableQuests()
{
    // One game, which enters no room; it is there for its tables. The list copies what it needs,
    // so it can outlive the stage.
    Stage stage(1);
    stage.LoadTables();
    std::vector<KnownQuest> all;
    for (const auto& quest : MasterLoader::GetMaster<Models::QuestCatalogue>(MasterHelper::Quest_Catalogue)->Quests) {
        if (quest->Type != Models::QuestType::Home) {
            all.push_back({quest->ID, quest->Name, quest->BossEnemyName, quest->RecommendLevel});
        }
    }
    return all;
}

std::vector<KnownHero> PlayableHeroes()
{
    Stage stage(1);
    stage.LoadTables();
    std::vector<KnownHero> all;
    for (const auto& row : Own<MasterTables>().Get<Models::CharacterCatalogue>().Characters) {
        all.push_back({row.ID, row.Name, row.Rarity});
    }
    return all;
}

QuestReport Play(const QuestRun& wanted, const Onlooker& onlooker)
{
    constexpr float longest = 480;  // seconds: the run's clock ends sooner
    QuestReport report;
    Stage stage(wanted.seed, wanted.members, wanted.delay);
    const auto lookOn = [&] {
        if (onlooker.eachGame) stage.Each([&](std::size_t i) { onlooker.eachGame(i); });
        const Engine::Turn shown(stage.Game(wanted.shown));
        if (onlooker.eachFrame) onlooker.eachFrame();
    };
    if (onlooker.eachGame) stage.Each([&](std::size_t i) { onlooker.eachGame(i); });
    stage.Enter(wanted);
    std::vector<Runner> runners;
    for (int i = 0; i < wanted.members; ++i) {
        runners.emplace_back(RunnerSkill::Of(wanted.skill), wanted.seed + 1000 * static_cast<unsigned>(i));
    }
    stage.Each([&](std::size_t) {
        report.heroes = gv::Instance().CurrentParty().IDs;
        report.power = gv::Instance().CurrentParty().TotalCP();
    });
    std::optional<Witness> witness;
    for (double passed = 0; passed < longest; passed += Frame) {
        // Touches go in before the pass, so that the games can see them in this very frame.
        stage.Each([&](std::size_t i) { runners[i].Tick(); });
        stage.Pass();
        if (wanted.lostAt > 0 && passed > wanted.lostAt) stage.LoseLast();
        lookOn();
        const Engine::Turn turn(stage.Host());
        // The witness has to wait until the host's run is set up. Frames until then count towards
        // the 480 seconds, and when these run out the report keeps Stuck.
        if (!RunCoordinator::Instance().IsInitialized.Value()) continue;
        if (!witness) witness.emplace(report, onlooker);
        witness->Look(runners.front().Gestures());
        if (!witness->HasEnded()) continue;
        witness->End();
        break;
    }
    // Conclude reads the host's instances, so his turn has to be taken again after the loop.
    const Engine::Turn turn(stage.Host());
    if (witness) witness->Conclude();
    // Gone before the epilogue, so what happens in the extra seconds isn't counted any more.
    witness.reset();
    for (double left = wanted.after; left > 0; left -= Frame) {
        stage.Pass();
        lookOn();
    }
    return report;
}

}
