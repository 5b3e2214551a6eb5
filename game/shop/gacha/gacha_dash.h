#pragma once

#include "engine/animation/staging.h"
#include "game/shop/gacha/gacha_effect.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace engine {
class PaperFigure;
}

namespace Orvane {

// What the staging consists of: templates, and the mascot's excuses for keeping us waiting.
struct GachaSkeletalData {
    struct Excuse {
        std::string Words;   // behind the closed door
        std::string Figure;  // as he then comes out
    };

    std::string MascotSkeletal;
    std::string SmokeSkeletal;
    std::string RareBall, SRareBall, SSRareBall;
    std::vector<Excuse> Excuses;

    static const GachaSkeletalData& Instance();
    const std::string& BallOf(Rarity rarity) const;
};

// A timeline tells the mascot what to do, by the name of a motion; with IsNotAction it is something around him.
struct ChangeAnimationSignal final : Marker {
    std::string ActionName;
    bool IsNotAction = false;
};
class ChangeAnimationSignalReceiver : public UIBase, public MarkerReceiver {
public:
    Stream<ChangeAnimationSignal> OnSignal() const { return _signal; }
    void OnNotify(const Marker& marker) override;

private:
    Subject<ChangeAnimationSignal> _signal;
};

// The mascot comes running with the bells, in one of his ways. His animator moves him and his timeline directs the
// rest.
class DashBase : public UIBase {
public:
    // Yields when he has arrived. The results are changed if one of them is promoted on the way.
    virtual Stream<Unit> Initialize(GachaResults& results, const std::string& animationName, const std::string& figure);

protected:
    void PromoteBall(std::size_t position);

private:
    void Follow(const ChangeAnimationSignal& signal);

    Ref<Entity> SkeletalParent, SmokeParent;
    std::vector<Ref<Entity>> GachaBall;  // holds one each
    Ref<ChangeAnimationSignalReceiver> ChangeAnimationReceiver;
    Ref<Entity> SyoukakuEffect;
    Ref<PaperFigure> _mascot;
};

// On this way one of the hidden SSR comes out.
class SyoukakuDash : public DashBase {
public:
    Stream<Unit> Initialize(GachaResults& results, const std::string& animationName,
                            const std::string& figure) override;
    void Promote() { PromoteBall(_promoteIndex); }

private:
    std::size_t _promoteIndex = 0;
};

}
