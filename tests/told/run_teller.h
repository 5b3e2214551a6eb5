#pragma once

#include <optional>

#include "tests/told/attack_news.h"
#include "tests/told/enemy_news.h"
#include "tests/told/film.h"
#include "tests/told/party_news.h"
#include "tests/told/run_ear.h"
#include "tests/told/screen_news.h"

// Writes down what happens in a run as one who stands beside the player sees it, and compares it with what is known of
// this run: tests/records/NAME.txt.
class RunTeller {
public:
    explicit RunTeller(const std::string& name, bool isFilmed = false) : _diary(name)
    {
        if (isFilmed) _film.emplace(name);
    }
    ~RunTeller();

    void Look();  // after each frame of the game, and once before it sets out

private:
    void Listen();
    void LookAtPurse();
    void LookAtWorld();
    void TellWhereItIs();
    void TellResult();
    std::string TakeReport(const std::string& function, const std::string& report);

    struct Count {
        int is = 0, told = 0;
        float since = 0;
    };

    RunDiary _diary;
    std::optional<Film> _film;
    PartyNews _parties{_diary};
    EnemyNews _enemies{_diary};
    AttackNews _attacks{_diary};
    ScreenNews _screen{_diary};
    std::map<std::string, Count> _purse;
    std::map<std::int32_t, std::string> _motions;
    std::map<std::string, std::map<std::string, int>> _moves;  // of each figure
    std::map<std::int32_t, bool> _sprays;
    std::map<std::string, int> _effects, _sounds;
    engine::Ref<RunEar> _ear;
    bool _isOver = false;
    engine::Life _life;
};
