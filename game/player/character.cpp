#include "game/player/character.h"

#include <cmath>

#include "engine/animation/particle_system.h"
#include "engine/animation/tween.h"
#include "engine/physics/physics.h"
#include "engine/scenery/world_figure.h"
#include "game/combat/status.h"
#include "game/data/master_loader.h"
#include "game/data/models/character.h"
#include "game/motions/effect_manager.h"
#include "game/motions/skeletal_mesh_blinker.h"
#include "game/player/active_skill.h"
#include "game/player/attack_range.h"
#include "game/player/figure_weight.h"
#include "game/player/player_circle.h"
#include "game/player/player_controller.h"
#include "game/player/single_character_action.h"
#include "game/run/ground.h"
#include "game/run/layer.h"
#include "game/run/run_coordinator.h"

// Who a character is, how its life goes and how it looks. What it says and sounds like stands in character_sounds.cpp.

namespace Orvane {

FIELDS(Character, _motionController, _frontMotionController, _weight, _attacks, _liftJoint, _skillTransform, Trail,
       PlayerCircle, ActiveSkill, AttackSkillCollider, SkillEffect, SkillEffectOffset, SkillEffectTime, CharacterEffect,
       _charaIcon)

namespace {

constexpr float PlayerCircleZDiff = -0.2f;  // facing the eye, it stands on the ring's far side

// A level that the table lacks is no skill.
Models::SkillDataPtr AtLevel(const std::vector<Models::SkillDataPtr>& levels, int level)
{
    return level >= 1 && level <= static_cast<int>(levels.size()) ? levels[static_cast<std::size_t>(level - 1)]
                                                                  : nullptr;
}

// Pillars and crates don't count: what stands before who has lost is taken out of sight. Where there is no ground it is
// the height over the base of his lane.
float HeightOverGround(const Vector3& at, float base)
{
    constexpr float step = 0.5f, deepest = 20;  // his feet may be a little below a slope
    const auto foot = Shape::Of(at + Vector3::Up * step, {0.1f, 0.01f, 0.1f});
    for (const auto& hit : Physics::Instance().Cast(foot, -Vector3::Up, deepest, LayerBit(Layer::Ground))) {
        if (hit.collider->Get<Ground>()) return hit.distance - step;
    }
    return at.y - base;
}

}

// ---- Set-up ----

void Character::SetStrengthInfo(CharacterStrength strength)
{
    _strengthInfo = std::move(strength);
    _master = MasterLoader::GetMaster<Models::Character>(_strengthInfo.CharacterID);
}

void Character::Initialize(PlayerController& parent, int playerIndex, int index)
{
    _parent = &parent;
    _index = index;
    _mode.Set(index == 0 ? Mode::Main : Mode::Assist);
    ChooseSkills();
    Attacks().Initialize(this);
    Status().Initialize(_master, *this);
    ArmSkills();
    PlayerCircle->SetCircleColorFromPlayerIndex(playerIndex);
    const auto& run = RunCoordinator::Instance();  // those who stroll behind home all belong to one player
    const bool isAlone = run.Players().size() <= 1;
    PlayerCircle->IsAlone = isAlone;
    constexpr float beforeWords = 6;
    if (run.IsInGame() && !parent.IsRemote()) PlayerCircle->SortingOrder = beforeWords;
    if (run.IsInGame() && !isAlone && !parent.IsRemote()) StandOut();
    _skillRest.Begin(ActionSkillCoolTime());
    Show(_mode.Value() == Mode::Main);
}

// Among others who lead the same hero, on the same lane: the own one lies before those beside it.
void Character::StandOut()
{
    constexpr float before = 0.6f;
    PlayerCircle->IsOwnInTeam = true;
    for (const auto& figure : Self().GetAllInChildren<WorldFigure>()) figure->SortingOrder += before;
}

void Character::ChooseSkills()
{
    _actionSkill = AtLevel(_master->SkillActionData, _strengthInfo.ActionLV);
    const int levels[] = {_strengthInfo.Passive1LV, _strengthInfo.Passive2LV, _strengthInfo.Passive3LV};
    for (int i = 0; i <= std::min(_strengthInfo.EvolveCount, 2) && !_master->SkillPassive[i].empty(); ++i) {
        if (auto skill = AtLevel(_master->SkillPassiveData[i].Skills, levels[i])) _passiveSkill.push_back(skill);
    }
    for (std::size_t i = 0; i < _master->EffectiveSkill.size() && !_master->EffectiveSkill[i].empty(); ++i) {
        const auto skill = AtLevel(_master->effectiveSkillData[i].Skills, _strengthInfo.EffectiveSkillLv);
        if (skill) _effectiveSkill.push_back(skill);
    }
}

void Character::ArmSkills()
{
    auto colliders = Attacks().Colliders();
    if (AttackSkillCollider && !ActiveSkill) colliders.push_back(AttackSkillCollider->Get<Collider>());
    _trigger.emplace(std::move(colliders));
    Attacks().RegisterHitTrigger(*_trigger);
    if (_master->NormalATKSkill) {
        _normalATK = std::make_unique<Orvane::SkillEffect>(*_master->NormalATKSkill, Self(), &*_trigger);
        _normalATK->SetActive(true);
    }
    for (const auto& skill : _passiveSkill) {
        PassiveSkillList.push_back(std::make_unique<Orvane::PassiveSkill>(Status(), *skill, &*_trigger));
    }
    if (ActiveSkill && _actionSkill) ActiveSkill->Initialize(*this, _actionSkill);
}

void Character::SetEffectiveSkills(std::vector<Models::SkillDataPtr> skills)
{
    _effectiveSkill = std::move(skills);
    EffectiveSkillAppliers.clear();
    for (const auto& skill : _effectiveSkill) {
        EffectiveSkillAppliers.push_back(std::make_unique<EffectiveSkillApplier>(Status(), *skill, &*_trigger));
    }
}

CharacterStatus& Character::Status() const { return *Get<CharacterStatus>(); }
PlayerController& Character::Parent() const { return *_parent; }
IParty& Character::GetParty() const { return *_parent; }

// ---- Life ----

void Character::OnStart()
{
    BrindleBehaviour::OnStart();
    if (!_parent || !_parent->IsRunning()) StopRun();
    const auto signals = Get<SingleCharacterActionSignalReceiver>();
    if (!signals) return;
    signals->OnSignal()
        .Subscribe([this](const auto& action) { MotionController().PlayAction(action.ActionName, action.Priority); })
        .AddTo(this);
}

void Character::Appear() { FrontMotionController().PlayAction("win", 0); }

void Character::StartRun()
{
    Trail->Play();
    PlayerCircle->Place().position.z = 0;
    SetFaceDirection(FaceDirection::Back);
}

void Character::StopRun()
{
    Trail->Stop();
    PlayerCircle->Place().position.z = PlayerCircleZDiff;
    SetFaceDirection(FaceDirection::Front);
}

void Character::Win()
{
    StopRun();
    if (CharacterEffect) CharacterEffect->SetActive(false);
}

void Character::Lose()
{
    StopRun();
    FrontMotionController().ChangeSkin("sad");
    FrontMotionController().PlayAction("lose", -1);
    if (CharacterEffect) CharacterEffect->SetActive(false);
    ComeDown();
}

// Nothing falls any more once a run has stopped, and he may have lost it in the air.
void Character::ComeDown()
{
    constexpr float gravity = 40;
    const float height = HeightOverGround(Place().WorldPosition(), Parent().LaneMovement().AbsoluteHeight());
    if (height <= 0) return;
    Count<float>(this, 0, 1, std::sqrt(2 * height / gravity),
                 [this, height](float share) { Place().position.y = -height * share * share; });
}

void Character::Clear()
{
    _skill.Dispose();
    _isActivatingSkill.Set(false);
    _skillTransform->place.position = {};
    PlayerCircle->SortingOrder = -10;
    PlayerCircle->Place().position.z += 0.05f;
}

void Character::SetFaceDirection(FaceDirection direction)
{
    MotionController().SetActive(direction == FaceDirection::Back);
    FrontMotionController().SetActive(direction == FaceDirection::Front);
    if (direction == FaceDirection::Front) FrontMotionController().PlayAction("stand", 0);
}

void Character::SetCharacterMode(Mode mode)
{
    if (mode == _mode.Value()) return;
    _mode.Set(mode);
    if (!_parent) return;  // it isn't in the run yet
    Self().SetActive(mode != Mode::None);
    if (mode != Mode::Main) _changeRest.Begin(CharacterChangeCoolTime());
    Show(mode == Mode::Main && _parent->IsVisible());
}

void Character::SetBlink(bool isBlink) { MotionController().Get<SkeletalMeshBlinker>()->SetBlink(isBlink); }

// ---- Each frame ----

void Character::OnUpdate()
{
    if (!_parent) return;
    PassCoolTimes();
    const bool isVisible = _mode.Value() == Mode::Main && _parent->IsVisible();
    if (isVisible != _isVisible) Show(isVisible);
    const bool runs = isVisible && _parent->IsRunning() && _parent->IsGrounded() && !_isActivatingSkill.Value() &&
                      RunCoordinator::Instance().BaseSpeed() > 0;
    if (runs != Trail->IsPlaying()) runs ? Trail->Play() : Trail->Stop();
}

void Character::PassCoolTimes()
{
    const auto& run = RunCoordinator::Instance();
    if (!run.WasRunning.Value()) return;
    _changeRest.Pass(Time().delta);
    if (run.IsStopMotion.Value()) return;
    const bool wasResting = IsSkillCoolTime();
    _skillRest.Pass(Time().delta);
    if (wasResting && !IsSkillCoolTime() && !_parent->IsRemote() && !run.IsShowBossStartUI().Value()) {
        PlaySFX("se_character_common_action_skill_max");
    }
}

void Character::Show(bool isVisible)
{
    _isVisible = isVisible;
    MotionController().SetVisible(isVisible);
    FrontMotionController().SetVisible(isVisible);
    PlayerCircle->IsVisible = isVisible;
    Attacks().SetArmed(_mode.Value() == Mode::Main);
    if (CharacterEffect) CharacterEffect->SetActive(isVisible);
}

// ---- The action skill ----

void Character::AdjustActionSkillCoolTime(float rate) { _skillRest.Adjust(rate * ActionSkillCoolTime()); }
void Character::AdjustCharacterChangeCoolTime(float rate) { _changeRest.Adjust(rate * CharacterChangeCoolTime()); }

bool Character::ReachesWithSkill() const { return !ActiveSkill || ActiveSkill->ReachesSomebody(); }

void Character::ActivateSkill() { _skill = UseSkill().Subscribe(); }

Flow<Unit> Character::UseSkill()
{
    _isActivatingSkill.Set(true);
    _skillRest.Begin(ActionSkillCoolTime());
    PlaySFX("se_character_common_action_skill_use");
    PlaySFX(GetSkillSEPath());
    PlaySkillCutinVoice();
    co_await (ActiveSkill ? ActiveSkill->Play() : Stream<Unit>(PlayBuiltInSkill()));
    MotionController().PlayAction("skill_end", -1);
    _isActivatingSkill.Set(false);
}

Flow<Unit> Character::PlayBuiltInSkill()
{
    const Scoped open(Subscription::Of([collider = AttackSkillCollider] {
        if (collider) collider->SetActive(false);
    }));
    if (AttackSkillCollider) AttackSkillCollider->SetActive(true);
    MotionController().PlayAction("skill", 0);
    EffectManager::Instance().PlayEffect(Place().WorldPosition() + SkillEffectOffset, SkillEffect, SkillEffectTime,
                                         &Self());
    co_await Timer(SkillEffectTime);
}

// ---- Looks ----

MotionControllerBase& Character::MotionController() const { return *_motionController; }
MotionControllerBase& Character::FrontMotionController() const { return *_frontMotionController; }
FigureWeight& Character::Weight() const { return *_weight; }

void Character::PlayCharaChangeEffect(const Ref<Entity>& parent) const
{
    const Vector3 at = Place().WorldPosition() + Vector3(0, 0.1f, 0);
    EffectManager::Instance().PlayCharaChangeEffect(_master->Attributes, at, parent, 1);
}

}
