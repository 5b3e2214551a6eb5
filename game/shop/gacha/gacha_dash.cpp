/*
 * Stages the mascot's run with the bells. DashBase hangs one bell per result, adds the mascot,
 * then starts timeline and animator together; the animator's end is what the caller waits for.
 * Markers on the timeline pass through the receiver to Follow, which moves the mascot or adds
 * smoke. SyoukakuDash also picks a hidden SSR, whose bell Promote swaps during the run, and writes
 * the promotion into the caller's results.
 */
#include "game/shop/gacha/gacha_dash.h"

#include "engine/app/content.h"
#include "engine/ui/paper_figure.h"
#include "framework/app/entities.h"
#include "framework/assets/template_factory.h"
#include "framework/core/random.h"
#include "game/data/helpers/animations.h"

namespace Orvane {

FIELDS(GachaSkeletalData::Excuse, Words, Figure)
FIELDS(GachaSkeletalData, MascotSkeletal, SmokeSkeletal, RareBall, SRareBall, SSRareBall, Excuses)
FIELDS(ChangeAnimationSignal, ActionName, IsNotAction)
FIELDS(ChangeAnimationSignalReceiver)
FIELDS(DashBase, SkeletalParent, SmokeParent, GachaBall, ChangeAnimationReceiver, SyoukakuEffect)
FIELDS(SyoukakuDash, BASE(DashBase))
EVENTS(SyoukakuDash, Promote)

namespace {

// The variable exists for its initializer, which registers the marker under its name at program
// start.
[[maybe_unused]] const bool isKnown = AddKind<Marker, ChangeAnimationSignal>("ChangeAnimationSignal");

}

const GachaSkeletalData& GachaSkeletalData::Instance()
{
    return Settings<GachaSkeletalData>("Configurations/GachaSkeletalData");
}

const std::string& GachaSkeletalData::BallOf(Rarity rarity) const
{
    // Whatever is neither SSR nor SR gets the plain ball.
    return rarity == Rarity::SSR ? SSRareBall : rarity == Rarity::SR ? SRareBall : RareBall;
}

void ChangeAnimationSignalReceiver::OnNotify(const Marker& marker)
{
    // Markers of other kinds on the same timeline are passed over.
    if (const auto* signal = dynamic_cast<const ChangeAnimationSignal*>(&marker)) _signal.OnNext(*signal);
}

Stream<Unit> DashBase::Initialize(GachaResults& results, const std::string& animationName, const std::string& figure)
{
    const auto& data = GachaSkeletalData::Instance();
    for (std::size_t i = 0; i < results.size(); ++i) {
        // The bell shows HidedRarity, not the real one, so it doesn't give a surprise away. There
        // must be a holder for each result, or at() throws.
        TemplateFactory::Clone(data.BallOf(results[i].HidedRarity), {.parent = GachaBall.at(i).Get()});
    }
    _mascot = TemplateFactory::Clone<PaperFigure>(data.MascotSkeletal, {.parent = SkeletalParent.Get()});
    _mascot->SetFigure(figure);
    // The mascot must exist and the subscription stand before the timeline plays: Follow uses
    // _mascot unchecked, and a marker at the very start would otherwise be missed.
    ChangeAnimationReceiver->OnSignal()
        .Subscribe([this](const ChangeAnimationSignal& signal) { Follow(signal); })
        .AddTo(this);
    Get<Timeline>()->Play();
    return EtcHelper::PlayOneShot(Get<Animator>(), animationName).ToUnit();
}

void DashBase::Follow(const ChangeAnimationSignal& signal)
{
    if (!signal.IsNotAction) {
        // ActionName is a motion here. In the other branch it names an effect, and anything but
        // "Smoke" is ignored.
        _mascot->Play(signal.ActionName);
    } else if (signal.ActionName == "Smoke") {
        TemplateFactory::Clone(GachaSkeletalData::Instance().SmokeSkeletal, {.parent = SmokeParent.Get()});
    }
}

void DashBase::PromoteBall(std::size_t position)
{
    auto& holder = *GachaBall.at(position);
    // The old bell goes first, or both would hang in the holder.
    DestroyChildren(holder);
    TemplateFactory::Clone(*SyoukakuEffect, {.parent = &holder});
}

Stream<Unit> SyoukakuDash::Initialize(GachaResults& results, const std::string& animationName,
                                      const std::string& figure)
{
    std::vector<std::size_t> hidden;
    for (std::size_t i = 0; i < results.size(); ++i) {
        // With hidden SSRs at positions 2 and 7 the list is {2, 7}; the random number picks an
        // entry, and that entry is the position in the results.
        if (results[i].IsHide && results[i].RealRarity == Rarity::SSR) hidden.push_back(i);
    }
    if (hidden.empty()) throw ArgumentException("Nobody can be promoted.");
    // Set before the base starts the timeline, because Promote reads it.
    _promoteIndex = hidden[Random::Next(0, static_cast<std::int32_t>(hidden.size()))];
    auto arrival = DashBase::Initialize(results, animationName, figure);
    // Changed after the base has hung the bells: done earlier, the chosen one would be gold from
    // the start and leave nothing to promote.
    results[_promoteIndex] = {false, Rarity::SSR, Rarity::SSR};
    return arrival;
}

}
