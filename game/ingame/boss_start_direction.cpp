/*
 * Stages the entry of a boss, from the knock at the door to the first bar of the fight's music.
 * BossStartDirection picks a banner by his attribute and sets the order: the banner plays, white
 * covers the screen, the surroundings change behind it and the music begins. BossStartUI loads his
 * figure and plays the long timeline, or a short one that a tap ends if he is known. Initialize
 * must come before Show, which uses what it stores; Prepare and Knock may run ahead of it.
 */
#include "game/ingame/boss_start_direction.h"

#include "engine/animation/animator.h"
#include "engine/animation/timeline.h"
#include "engine/input/input.h"
#include "engine/rx/combine.h"
#include "engine/rx/time.h"
#include "engine/scenery/camera_rig.h"
#include "engine/ui/label.h"
#include "framework/assets/template_factory.h"
#include "framework/core/logging.h"
#include "framework/rx/alarm.h"
#include "game/bosses/boss_lines.h"
#include "game/data/helpers/streams.h"
#include "game/data/models/enemy.h"
#include "game/data/models/quest.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/enemy_manager.h"
#include "game/ingame/run_theatre.h"
#include "game/motions/skeleton_graphic_animation_controller.h"
#include "game/run/run_coordinator.h"
#include "game/sound/sound_player.h"
#include "game/state/gv.h"
#include "game/ui/fader.h"
#include "game/ui/screen_drawings.h"

namespace Orvane {

FIELDS(BossStartUI, NameText, SubText, Words, Timeline, Again, SkeletalParent)
FIELDS(BossStartDirection, AtTheDoor, BossStartUIs, AppearanceTiming, MuteTiming, SFXFileName, DelayTime)

namespace {

// The first that applies wins: the tower's music, the quest's BossBGM, the Music of the present
// target, and last the quest's BGM with a suffix, so bgm_forest gives bgm_forest_boss. A quest
// must be selected.
std::string BossMusic()
{
    const auto& quest = *gv::Instance().SelectedQuest;
    if (quest.Type == Models::QuestType::TrialTower) return "bgm_colosseum_boss";
    if (!quest.BossBGM.empty()) return quest.BossBGM;
    const auto boss = EnemyManager::Instance().Target.Value();
    const auto own = boss ? LinesOf(*boss->Emy()).Music : "";
    return own.empty() ? quest.BGM + "_boss" : own;
}

}

void PlayBossStageBGM() { SoundPlayer::Instance().CrossFadeBGM(BossMusic(), 1, 1, 0, 1, true); }

// ---- The banner ----

// Who has no picture is announced by his name.
Flow<Unit> BossStartUI::Prepare(std::shared_ptr<const Models::Enemy> boss)
{
    // The id is noted before the load begins, so a later call for the same boss doesn't load his
    // figure twice.
    if (_template == boss->TemplateID) co_return;
    _template = boss->TemplateID;
    if (_figure) _figure->Destroy();
    _figure = co_await TemplateFactory::CloneAsync(_template + "_UI.template", {.parent = SkeletalParent.Get()})
                  .Catch([](const std::exception& error) {
                      // The error ends here as an empty figure, so the entry goes on without a
                      // picture.
                      Logging::LogError("ボスの絵を読み込めません。({0})", error.what());
                      return Return(Ref<Entity>());
                  });
    if (_figure) PrepareScreen(*_figure);
}

Flow<Unit> BossStartUI::StartAsObservable(std::shared_ptr<const Models::Enemy> boss, float appearanceTiming,
                                          bool isKnown)
{
    NameText->SetText(boss->Name);
    SubText->SetText(boss->Alias);
    const auto& words = LinesOf(*boss).Meeting;
    Words->SetText(words);
    // The parent is hidden along with the words, so nothing empty stands there for a silent boss.
    Words->Self().Parent()->SetActive(!words.empty());
    co_await Prepare(boss);
    if (isKnown) {
        for (const char* track : {"Banner", "Signals"}) Again->Bind(track, &Self());
        Again->Play();
        if (_figure) _figure->GetInChildren<SkeletonGraphicAnimationController>()->PlayAction("idle_L", 0);
        const auto isTap = [](const Pointer& finger) { return finger.phase == PointerPhase::Began; };
        // Whichever comes first ends the banner, the end of the timeline or a finger put down.
        co_await Race<Unit>(
            {Again->OnStopped().First().ToUnit(), Input::Current().pointerChanged.Filter(isTap).First().ToUnit()});
        co_return;
    }
    Timeline->Play();
    const auto stopped = Timeline->OnStopped().First();
    if (!_figure) {
        co_await stopped;
    } else {
        // Waits for the longer of the two, so neither the timeline nor the figure's appearance is
        // cut off.
        co_await WaitAll(
            stopped, AsStream(Appear(_figure->GetInChildren<SkeletonGraphicAnimationController>(), appearanceTiming)));
    }
}

Flow<Unit> BossStartUI::Appear(Ref<SkeletonGraphicAnimationController> figure, float after)
{
    figure->PlayAction("idle_L", 0);
    if (after > 0) co_await Alarm::Timer(after);
    // If no entry comes back there is nothing to wait for, and he goes straight on to idle.
    if (const auto entry = figure->ForcePlayAction("appearance", 0)) co_await EtcHelper::Flagged(entry->IsCompleted);
    figure->PlayAction("idle_L", 0);
}

// ---- The entry ----

void BossStartDirection::Initialize(const Ref<RunTheatre>& theatre, const Ref<Fader>& whiteFader,
                                    const Ref<Animator>& letterBox)
{
    _theatre = theatre;
    _whiteFader = whiteFader;
    _letterBox = letterBox;
}

// Runs beside the banner. With a MuteTiming of 1 and a DelayTime of 2, the old music begins to
// fade after one second and the jingle starts after three.
Flow<Unit> BossStartDirection::ChangeMusic()
{
    co_await Alarm::Timer(MuteTiming);
    SoundPlayer::Instance().FadeOut(0.5f);
    RunCoordinator::Instance().OnShowBossStartUI();
    co_await Alarm::Timer(DelayTime);
    if (!SFXFileName.empty()) SoundPlayer::Instance().PlayBGM(SFXFileName, 1, 0, 1, false, true);
}

Ref<BossStartUI> BossStartDirection::BannerOf(const Models::Enemy& boss) const
{
    // The attribute's number is the index, so the banners must be listed in the order of that
    // enum.
    return BossStartUIs.at(static_cast<std::size_t>(boss.Attributes));
}

void BossStartDirection::Prepare(const std::shared_ptr<const Models::Enemy>& boss)
{
    // Nobody waits for this: the figure loads while the game goes on, and the subscription ends
    // with this object.
    BannerOf(*boss)->Prepare(boss).Subscribe().AddTo(this);
}

Flow<Unit> BossStartDirection::Knock(float after)
{
    constexpr float heard = 1;
    co_await Alarm::Timer(after);
    AtTheDoor->SetActive(true);
    Self().SetActive(true);
    _isHeardUntil = Time().game + heard;
}

Flow<Unit> BossStartDirection::Show(std::shared_ptr<const Models::Enemy> boss, Environment environment, bool isKnown)
{
    constexpr float white = 0.3f;                                   // seconds
    if (Time().game >= _isHeardUntil) AtTheDoor->SetActive(false);  // nobody has knocked, or long ago
    Self().SetActive(true);
    // Held in a scope, so the jingle's coroutine also stops if this one is dropped halfway.
    Scoped music(ChangeMusic().Subscribe());
    // Lets the knock be heard to its end: if Show comes 0.4 seconds after it, 0.6 of its one
    // second are left to wait.
    if (const double left = _isHeardUntil - Time().game; left > 0) co_await Alarm::Timer(static_cast<float>(left));
    _theatre->DollyCamera->Self().SetActive(false);
    _whiteFader->FadeIn(isKnown ? white : -1).Subscribe().AddTo(this);
    const auto banner = BannerOf(*boss);
    banner->SetActive(true);
    co_await banner->StartAsObservable(boss, AppearanceTiming, isKnown);
    co_await _whiteFader->FadeOut(white);

    // The fade before this has been awaited, so the change happens behind the white.
    environment->ChangeBossEnvironment();
    _whiteFader->FadeIn(-1).Subscribe().AddTo(this);
    PlayToEnd(_letterBox, "LetterBox_Close").Subscribe().AddTo(this);
    music = {};  // whoever hurries doesn't hear the jingle over the fight
    SoundPlayer::Instance().ClearPlayingLoopSFXList();
    PlayBossStageBGM();
    // Takes back the OnShowBossStartUI of ChangeMusic. If a tap ends the banner before MuteTiming
    // is over, this call comes alone.
    RunCoordinator::Instance().OffShowBossStartUI();
    banner->SetActive(false);
    Self().SetActive(false);
}

}
