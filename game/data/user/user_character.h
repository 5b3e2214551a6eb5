#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/rules/limits.h"

namespace engine {
template<class T> class Stream;
}

namespace Orvane {

namespace Models {
struct Character;
struct SkillData;
}

// A character that a player owns, under the id of its master row. What the row adds is looked up when it is first asked
// for; without a row all of it is 0 or none. Only the running game can tell it (game/state/); the services ask
// game/rules/character_stats.h.
struct UserCharacter {
    static constexpr int Add_Max_LV = Rules::LevelsPerEvolution;

    UserCharacter() = default;
    explicit UserCharacter(std::shared_ptr<const Models::Character> character);  // as it is when it is new

    std::string ID;
    int LV = 0;
    int BonusHP = 0;
    int BonusATK = 0;
    int BonusDEF = 0;
    int EXP = 0;
    int Evolution = 0;
    int ActionLV = 0;
    std::vector<int> PassiveLV = {1, 1, 1};
    int BossLV = 1;
    int PlayerChangeCT = 0;  // both in ten-thousandths of a second
    int ActionSkillCT = 0;
    std::vector<std::string> ReleasedPanelIDs;
    std::vector<std::string> NextReleasePanelIDs;
    int AwakeningATK = 0;
    int AwakeningDEF = 0;
    int AwakeningHP = 0;
    int Burst = 0;
    bool CanBurst = false;
    bool CanEvolution = false;
    bool CanLvUp = false;

    const std::shared_ptr<const Models::Character>& Character() const;  // none for an unknown id
    void SetMaster(std::shared_ptr<const Models::Character> character);

    int HP() const;
    int ATK() const;
    int DEF() const;
    int ModifiedTotalHP() const { return HP() + BonusHP; }
    int ModifiedTotalATK() const { return ATK() + BonusATK; }
    int ModifiedTotalDEF() const { return DEF() + BonusDEF; }
    float ModifiedPlayerChangeCT() const { return static_cast<float>(PlayerChangeCT) / 10000; }  // seconds
    float ModifiedActionSkillCT() const { return static_cast<float>(ActionSkillCT) / 10000; }
    int CP() const;

    int PassiveLevel(int index) const;  // 0 for a skill that the list lacks
    int Passive1LV() const { return PassiveLevel(0); }
    int Passive2LV() const { return PassiveLevel(1); }
    int Passive3LV() const { return PassiveLevel(2); }
    std::vector<int> GetPassiveSkillLVs() const { return {Passive1LV(), Passive2LV(), Passive3LV()}; }

    // Skills on the levels that they have now; none where the master knows no such level.
    std::shared_ptr<const Models::SkillData> SkillAction() const;
    std::shared_ptr<const Models::SkillData> GetPassiveSkill(int index) const;
    std::shared_ptr<const Models::SkillData> SpecialSkill() const;

    int GetMaxLV() const { return Rules::MaxLevel(Evolution); }
    int GetTotalNeedEXP(int Lv) const;  // from now on

    // Those that have a master row; the others are logged.
    static Stream<std::vector<std::shared_ptr<const UserCharacter>>> LoadMasterUserCharacter(
        const std::vector<std::shared_ptr<const UserCharacter>>& characters);

private:
    const Models::Character& Master() const;

    mutable std::shared_ptr<const Models::Character> _character;
};

// What a reply told of a character doesn't change: screens may keep it, and the next reply brings new ones. Who changes
// a character makes a new one from a copy.
using OwnedCharacter = std::shared_ptr<const UserCharacter>;

}
