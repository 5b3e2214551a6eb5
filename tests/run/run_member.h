/*
 * Takes one member through the steps of a run in the order they need: construct, wait for
 * IsLoaded, Spawn, SetUp, Start. Nothing here lets time pass, so the caller has to run frames
 * between the steps. The coordinator is reached through its Instance, which is why several methods
 * are static.
 */
#pragma once

#include "game/data/master_loader.h"
#include "game/data/models/character.h"
#include "game/data/user/user_character.h"
#include "game/player/character_strength.h"
#include "game/player/player_controller.h"
#include "game/run/in_game_loader.h"
#include "game/run/quiet_director.h"
#include "game/run/run_coordinator.h"
#include "game/run/stage_load_parameter.h"

// What the run's scene does for one member, without anything to see.
class RunMember {
public:
    explicit RunMember(const std::string& stageID, engine::net::RoomClient* room = nullptr)
        : _loader(stageID, engine::Stream<Orvane::StageLoadParameter>())
    {
        // Run() looks the coordinator up, so it has to be instantiated before Open is called on
        // it.
        engine::Instantiate("Run/RunCoordinator");
        _loader.OnLoaded().Subscribe([this](engine::Unit) { _isLoaded = true; }).AddTo(_life);
        Run().Open(_loader.NetworkObjectPool(), room);
    }
    // The coordinator goes first, while the loader and the director that SetUp lent it are still
    // alive.
    ~RunMember() { Run().Self().DestroyNow(); }

    static Orvane::RunCoordinator& Run() { return Orvane::RunCoordinator::Instance(); }
    bool IsLoaded() const { return _isLoaded; }
    Orvane::InGameLoader& Loader() { return _loader; }

    static inline const std::vector<std::string> Beginners{"CHR1008001", "CHR1073002", "CHR1071003"};
    static void Spawn(const std::vector<std::string>& party = Beginners)
    {
        Run().Netplay().Instantiate("Templates/InGame/PaceMaker", {});
        Run().Netplay().Instantiate("Templates/InGame/Player", {}, {}, Party(party));
    }
    static engine::net::List Party(const std::vector<std::string>& ids = Beginners)
    {
        engine::net::List party;
        for (const auto& id : ids) {
            const auto master = Orvane::MasterLoader::GetMaster<Orvane::Models::Character>(id);
            Orvane::UserCharacter character(master);
            // Both waiting times are copied from the master before the strength is reckoned from
            // the character and turned to JSON.
            character.PlayerChangeCT = master->PlayerCT;
            character.ActionSkillCT = master->ActionCT;
            party.emplace_back(engine::ToJson(Orvane::CharacterStrength(character)));
        }
        return party;
    }
    void SetUp()
    {
        Run().Initialize(_loader, _director);
        for (const auto& player : Run().Players()) player->Initialized(player->MemberIndex());
        // Only the member's own party is declared ready here.
        Run().MyPlayer()->Ready();
    }
    static void Start()
    {
        Run().Run();
        for (const auto& player : Run().Players()) player->StartRun();
    }

private:
    engine::Life _life;
    Orvane::InGameLoader _loader;
    Orvane::QuietDirector _director;
    bool _isLoaded = false;
};
