/*
 * Lists the fields of the boss settings, class by class, from what all bosses share down to what
 * one alone needs. MiniBossSetting and BossTutorialSetting stand directly on BossSettingBase, the
 * others on BigBossSettingBase. That is why the tutorial names an _angerMaxRate of its own, while
 * the big bosses get theirs from their base.
 */
#include "game/bosses/boss_settings.h"

#include "engine/core/fields.h"

namespace Orvane {

// The names are those of the members themselves, so renaming a member means changing its list too.
FIELDS(BossSettingBase::AttackPatternData, _name, _weight, _interval)
FIELDS(BossSettingBase, _continuousOutrangeAttackRatio, _outrangeAttackInterval, _continuousInfightAttackRatio,
       _infightAttackInterval, _continuousWeaknessRatio, _powerUpHPRate, _inFightStateNormalTime,
       _inFightStateInsanityTime, _outRangeStateNormalTime, _outRangeStateInsanityTime, _attackPatterns,
       _weaknessWeaponTypes)
FIELDS(MiniBossSetting, BASE(BossSettingBase))
FIELDS(BossTutorialSetting, BASE(BossSettingBase), InFightStateNormalSecond, OutRangeNormalSecond, InfightWaitSecond,
       InfightTextDelaySecond, Infight2TextDelaySecond, OutRangeTextDelaySecond, OutRange2TextDelaySecond,
       ChanceTextDelaySecond, AromaTextDelaySecond, _angerInterval, _angerMaxRate, _onceAttackRate, _restRatePerUnit)
FIELDS(BigBossSettingBase, BASE(BossSettingBase), _angerMaxRate)
FIELDS(BossBahamutSetting, BASE(BigBossSettingBase), _weaknessPointIncreaseRatio)
FIELDS(BossInariSetting, BASE(BigBossSettingBase), _continuousIntervalTime)
FIELDS(BossIzanagiSetting, BASE(BigBossSettingBase), _randomThunderInterval, _timeLagThunderInterval)
FIELDS(BossWeaverSetting, BASE(BigBossSettingBase), _delayTime, _mucusInterval)
FIELDS(BossMechasharkSetting, BASE(BigBossSettingBase), _laserImpactInterval)
FIELDS(BossOkeanosSetting, BASE(BigBossSettingBase))
FIELDS(BossQueenSetting, BASE(BigBossSettingBase))

}
