/*
 * Plain groups of default values without a method between them. What all bosses have stands in
 * BossSettingBase, the big ones take one more value from BigBossSettingBase, and a type adds only
 * what is its own.
 */
#pragma once

#include <string>
#include <vector>

#include "framework/names.h"

// Records in which a boss's rhythm can be kept as a settings file. Nothing reads them: times come from the tables, the
// rest stands in his template.
namespace Orvane {

struct BossSettingBase {
    struct AttackPatternData {
        std::string _name;
        int _weight = 0;
        float _interval = 0;
    };
    float _continuousOutrangeAttackRatio = 0.25f;
    float _outrangeAttackInterval = 0;
    float _continuousInfightAttackRatio = 0.1f;
    float _infightAttackInterval = 0;
    float _continuousWeaknessRatio = 0.1f;
    float _powerUpHPRate = 0.5f;
    float _inFightStateNormalTime = 45;  // seconds, as the other times
    float _inFightStateInsanityTime = 45;
    float _outRangeStateNormalTime = 30;
    float _outRangeStateInsanityTime = 30;
    // Both lists start out empty, so a record that nobody has filled names no pattern and no
    // weapon.
    std::vector<AttackPatternData> _attackPatterns;
    std::vector<int> _weaknessWeaponTypes;
};

struct MiniBossSetting : BossSettingBase {};

struct BossTutorialSetting : BossSettingBase {
    // These stand beside the times inherited from BossSettingBase and don't replace them: a fresh
    // record holds 20 here and still 45 in _inFightStateNormalTime.
    float InFightStateNormalSecond = 20, OutRangeNormalSecond = 20, InfightWaitSecond = 6;
    float InfightTextDelaySecond = 0, Infight2TextDelaySecond = 0;
    float OutRangeTextDelaySecond = 0, OutRange2TextDelaySecond = 0;
    float ChanceTextDelaySecond = 0, AromaTextDelaySecond = 0;
    // _angerMaxRate is this type's own. It isn't the one in BigBossSettingBase, from which this
    // type doesn't derive, so the two can't be read through one common base.
    float _angerInterval = 3, _angerMaxRate = 0, _onceAttackRate = 0, _restRatePerUnit = 0;
};

struct BigBossSettingBase : BossSettingBase {
    float _angerMaxRate = 0;
};
struct BossBahamutSetting : BigBossSettingBase {
    float _weaknessPointIncreaseRatio = 0;
};
struct BossInariSetting : BigBossSettingBase {
    float _continuousIntervalTime = 0.1f;
};
struct BossIzanagiSetting : BigBossSettingBase {
    float _randomThunderInterval = 0, _timeLagThunderInterval = 0;
};
struct BossWeaverSetting : BigBossSettingBase {
    float _delayTime = 0, _mucusInterval = 10;
};
struct BossMechasharkSetting : BigBossSettingBase {
    float _laserImpactInterval = 0;
};
struct BossOkeanosSetting : BigBossSettingBase {};
struct BossQueenSetting : BigBossSettingBase {};

}
