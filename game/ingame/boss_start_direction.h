#pragma once

#include <memory>

#include "engine/rx/flow.h"
#include "framework/app/behaviour.h"
#include "game/run/stage_environment_settings.h"

namespace engine {
class Animator;
class Label;
class Timeline;
}

namespace Orvane {

namespace Models {
struct Enemy;
}
class Fader;
class RunTheatre;
class SkeletonGraphicAnimationController;

// The banner of a boss: he jumps before a curtain in his colour, with his name, what people call him, and his first
// words. Who knows him sees it in passing, and a tap ends it.
class BossStartUI : public BrindleBehaviour {
public:
    // His figure is drawn ahead.
    Flow<Unit> Prepare(std::shared_ptr<const Models::Enemy> boss);
    Flow<Unit> StartAsObservable(std::shared_ptr<const Models::Enemy> boss, float appearanceTiming, bool isKnown);

private:
    Flow<Unit> Appear(Ref<SkeletonGraphicAnimationController> figure, float after);

    Ref<Label> NameText, SubText, Words;
    Ref<engine::Timeline> Timeline, Again;
    Ref<Entity> SkeletalParent;  // the figure stands on it
    Ref<Entity> _figure;
    std::string _template;  // of which it is
};

// How a boss enters: while all turns white somebody knocks, the music goes, white clears to his banner, and behind the
// next white the light is his.
class BossStartDirection : public BrindleBehaviour {
public:
    using Environment = std::shared_ptr<StageEnvironmentSettings::EnvironmentApplier>;

    void Initialize(const Ref<RunTheatre>& theatre, const Ref<Fader>& whiteFader, const Ref<Animator>& letterBox);
    void Prepare(const std::shared_ptr<const Models::Enemy>& boss);  // long before he is shown
    Flow<Unit> Knock(float after);                                   // seconds
    Flow<Unit> Show(std::shared_ptr<const Models::Enemy> boss, Environment environment, bool isKnown = false);

private:
    Ref<BossStartUI> BannerOf(const Models::Enemy& boss) const;
    Flow<Unit> ChangeMusic();

    Ref<Entity> AtTheDoor;                       // the bell, and who rings it
    std::vector<Ref<BossStartUI>> BossStartUIs;  // one for each attribute
    float AppearanceTiming = 0;                  // seconds
    float MuteTiming = 0;
    std::string SFXFileName;  // a jingle
    float DelayTime = 0;      // between silence and jingle

    double _isHeardUntil = 0;  // who knocks
    Ref<RunTheatre> _theatre;
    Ref<Fader> _whiteFader;
    Ref<Animator> _letterBox;
};

void PlayBossStageBGM();

}
