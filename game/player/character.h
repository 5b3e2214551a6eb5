#pragma once

#include <optional>

#include "framework/app/behaviour.h"
#include "game/combat/combatants.h"
#include "game/combat/passive_skill.h"
#include "game/data/models/skill.h"
#include "game/player/character_attacks.h"
#include "game/player/character_strength.h"
#include "game/player/cool_time.h"
#include "game/sound/character_voice.h"

namespace engine {
class ParticleSystem;
}

namespace Orvane {

namespace Models {
struct Character;
}
class ActiveSkillBase;
class FigureWeight;
class MotionControllerBase;
class PlayerCircle;
class PlayerController;

// One of the three characters of a party. The main one runs, fights and is seen; the controller decides what it does.
// Every member has a copy, which looks and sounds the same and counts its cool times down.
class Character : public BrindleBehaviour, public ICharacter {
public:
    using CharacterStrength = Orvane::CharacterStrength;
    using Mode = CharacterMode;
    using AttackRangeType = Orvane::AttackRangeType;
    enum class FaceDirection { Front, Back };  // towards the eye; away from it, as one runs

    // ---- Its life, led by the controller

    void SetStrengthInfo(CharacterStrength strength);  // first
    void Initialize(PlayerController& parent, int playerIndex, int index);
    void SetEffectiveSkills(std::vector<Models::SkillDataPtr> skills);  // they work from now on
    void Appear();
    void StartRun();
    void StopRun();
    void Win();
    void Lose();
    void Clear();  // the run is over: nothing it does goes on
    void SetCharacterMode(Mode mode);
    void SetFaceDirection(FaceDirection direction);
    void SetBlink(bool isBlink);

    // ---- Who it is

    PlayerController& Parent() const;
    const CharacterStrength& StrengthInfo() const { return _strengthInfo; }
    const std::shared_ptr<const Models::Character>& Master() const { return _master; }
    CharacterStatus& Status() const;
    IParty& GetParty() const override;
    int GetIndex() const override { return _index; }
    const Property<Mode>& CurrentMode() const override { return _mode; }
    std::int32_t GetATK() const override { return _strengthInfo.ATK; }
    std::int32_t GetDEF() const override { return _strengthInfo.DEF; }
    std::int32_t GetCharacterHP() const override { return _strengthInfo.HP; }

    const Models::SkillDataPtr& ActionSkill() const { return _actionSkill; }
    const std::vector<Models::SkillDataPtr>& PassiveSkill() const { return _passiveSkill; }  // as far as it has evolved
    const std::vector<Models::SkillDataPtr>& EffectiveSkill() const { return _effectiveSkill; }  // against bosses

    // ---- The action skill, and the rest after it has led

    void ActivateSkill();
    bool ReachesWithSkill() const;  // somebody, now
    const Property<bool>& IsActivatingSkill() const { return _isActivatingSkill; }
    bool IsSkillCoolTime() const { return _skillRest.IsRunning(); }
    const Property<float>& RemainSkillCoolTime() const { return _skillRest.Remaining(); }  // seconds
    float ActionSkillCoolTime() const { return _strengthInfo.ActionSkillCT; }              // all of it
    bool IsChangeCoolTime() const { return _changeRest.IsRunning(); }
    const Property<float>& RemainChangeCoolTime() const { return _changeRest.Remaining(); }
    float CharacterChangeCoolTime() const { return _strengthInfo.PlayerChangeCT; }
    void AdjustActionSkillCoolTime(float rate);  // by a share of all of it
    void AdjustCharacterChangeCoolTime(float rate);

    // ---- Moves and blows

    CharacterAttacks& Attacks() const { return *_attacks; }
    bool CanAttack() const { return Attacks().CanAttack(); }
    bool IsInAttackableRange(AttackRangeType type) const { return Attacks().IsInAttackableRange(type); }
    void HitSkill(const Ref<Collider>& collider, const Ref<Entity>& other) override
    {
        Attacks().HitSkill(collider, other);
    }

    // ---- How it looks and sounds

    MotionControllerBase& MotionController() const;       // of its back
    MotionControllerBase& FrontMotionController() const;  // of its front
    FigureWeight& Weight() const;
    const Ref<Entity>& LiftJoint() const { return _liftJoint; }            // where it carries things
    const Ref<Entity>& SkillTransform() const { return _skillTransform; }  // moved by its skill's staging
    const std::string& CharaIcon() const { return _charaIcon; }
    void PlayCharaChangeEffect(const Ref<Entity>& parent) const;

    void PlaySFX(const std::string& path) const;  // in a quest alone, as all voices
    std::string GetSkillSEPath() const;
    void PlayQuestStartVoice() const;
    void PlayQuestClearVoice() const;
    void PlaySkillCutinVoice() const;
    void PlayChangeCharacterVoice() const;
    void PlayAttackVoice();  // these speak each fifth time
    void PlayDamageVoice();
    void PlayJumpVoice();
    void PlayDoubleJumpVoice();

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    using Occasion = std::string Models::CharacterVoiceNames::*;

    void StandOut();
    void ChooseSkills();
    void ArmSkills();
    Flow<Unit> UseSkill();
    Flow<Unit> PlayBuiltInSkill();
    void PassCoolTimes();
    void Show(bool isVisible);
    void ComeDown();
    bool IsInGame() const;
    void Speak(Occasion occasion) const;
    void SpeakEachFifthTime(int& count, Occasion occasion) const;

    // What its template brings.
    Ref<MotionControllerBase> _motionController;
    Ref<MotionControllerBase> _frontMotionController;
    Ref<FigureWeight> _weight;
    Ref<CharacterAttacks> _attacks;
    Ref<Entity> _liftJoint;
    Ref<Entity> _skillTransform;
    Ref<ParticleSystem> Trail;
    Ref<Orvane::PlayerCircle> PlayerCircle;
    Ref<ActiveSkillBase> ActiveSkill;  // without one, a collider opens for a while
    Ref<Entity> AttackSkillCollider;
    Ref<Entity> SkillEffect;
    Vector3 SkillEffectOffset;
    float SkillEffectTime = 1;
    Ref<Entity> CharacterEffect;  // an aura; may be absent
    std::string _charaIcon;

    Ref<PlayerController> _parent;
    int _index = 0;
    CharacterStrength _strengthInfo;
    std::shared_ptr<const Models::Character> _master;
    Models::SkillDataPtr _actionSkill;
    std::vector<Models::SkillDataPtr> _passiveSkill;
    std::vector<Models::SkillDataPtr> _effectiveSkill;

    std::optional<HitTrigger> _trigger;  // of its blows; it outlives the skills that listen to it
    std::unique_ptr<Orvane::SkillEffect> _normalATK;
    std::vector<std::unique_ptr<Orvane::PassiveSkill>> PassiveSkillList;
    std::vector<std::unique_ptr<EffectiveSkillApplier>> EffectiveSkillAppliers;

    Property<Mode> _mode{Mode::None};
    Property<bool> _isActivatingSkill{false};
    CoolTime _skillRest;
    CoolTime _changeRest;
    SerialSubscription _skill;
    bool _isVisible = true;
    int _attackCount = 0;
    int _damageCount = 0;
    int _jumpCount = 0;
    int _doubleJumpCount = 0;
};

}
