/*
 * Shows what a treasure hunt has brought as one sequence of counts. ShowResult first chooses
 * between the views for rewards and for none, then sets the pictures, and then appends the stage
 * items, the medals, the factors and the medal totals in that order. Starting texts are written
 * while the sequence is being built, so no old value shows before its turn.
 */
#include "game/result/treasure_hunt_star_result.h"

#include "engine/core/text.h"
#include "game/sound/sound_player.h"
#include "game/ui/icon_loaders.h"

namespace Orvane {

FIELDS(TreasureHuntItemView, ItemIcon, ItemCount)
FIELDS(TreasureHuntStarResult, StageRewards, MedalRewards, RankIcon, MedalItemIcon, RankBonus, EventBonus, MultiBonus,
       MedalCount, BonusMedalCount, EventBonusRoot, MultiBonusRoot, Rewards, NoRewards)

namespace {

constexpr float seconds = 0.7f;
constexpr const char* count = "{0:#,0}";
constexpr const char* bonus = "×{0:F2}";

// The largest first: that is what one is proud of.
void CountUp(Sequence& sequence, const std::vector<TreasureHuntItemView>& views, const std::vector<int>& counts)
{
    // Takes just the places that both lists have. The test comes before the decrement, so the
    // unsigned index stops at 0: three views give 2, 1, 0.
    for (std::size_t i = std::min(views.size(), counts.size()); i-- > 0;) {
        views[i].ItemCount->SetText("0");
        // A count of zero keeps its "0" and takes up no time.
        if (counts[i] > 0) sequence.Append(views[i].ItemCount->GetScoreUpAnimation(0, counts[i], count, seconds));
    }
}

void ShowBonus(Sequence& sequence, const Ref<ScoreTextAnimator>& view, float coefficient)
{
    view->SetText(Format(bonus, 0.0f));
    sequence.Append(view->GetCoefficientUpAnimation(0, coefficient, bonus, seconds));
}

}

void TreasureHuntStarResult::ShowPictures(const Models::TreasureHunterEvent& event, const Sprite& rank)
{
    // The order has to match that of StageRewards, as the two are paired by index.
    const std::string* items[] = {&event.BronzeItemID, &event.SilverItemID, &event.GoldItemID};
    for (std::size_t i = 0; i < std::min(StageRewards.size(), std::size(items)); ++i) {
        ItemAssetLoader::LoadAndSetSprite(*items[i] + "_icon.png", StageRewards[i].ItemIcon);
    }
    const auto medal = event.TreasureMedalItemID + "_icon.png";
    for (const auto& view : MedalRewards) ItemAssetLoader::LoadAndSetSprite(medal, view.ItemIcon);
    ItemAssetLoader::LoadAndSetSprite(medal, MedalItemIcon);
    RankIcon->SetPicture(rank);
}

Ptr<Sequence> TreasureHuntStarResult::ShowResult(const TreasureHunterResultData& data,
                                                 const Models::TreasureHunterEvent& event, const Sprite& rank,
                                                 bool canReceiveReward)
{
    Rewards->SetActive(canReceiveReward);
    NoRewards->SetActive(!canReceiveReward);
    // Returns an empty pointer before any picture or text is touched, so the caller has to test it
    // before use.
    if (!canReceiveReward) return {};
    ShowPictures(event, rank);
    // A factor of 1 changes nothing, so its cell is hidden. The same test below keeps its count
    // out, which would otherwise be 0.7 seconds of waiting for something unseen.
    EventBonusRoot->SetActive(data.EventCoefficient() > 1);
    MultiBonusRoot->SetActive(data.MultiCoefficient() > 1);

    // At its longest, with three stage counts, three medal counts, three factors and both totals,
    // this makes eleven counts of 0.7 seconds, 7.7 in all.
    const auto sequence = Sequence::Make(this);
    CountUp(*sequence, StageRewards, data.StageItemCounts);
    CountUp(*sequence, MedalRewards, data.MedalItemCounts());
    ShowBonus(*sequence, RankBonus, data.RankCoefficient());
    if (data.EventCoefficient() > 1) ShowBonus(*sequence, EventBonus, data.EventCoefficient());
    if (data.MultiCoefficient() > 1) ShowBonus(*sequence, MultiBonus, data.MultiCoefficient());
    MedalCount->SetText("");
    BonusMedalCount->SetText("");
    MedalItemIcon->Self().SetActive(false);
    // The icon was switched off above and comes back just as the total begins to count.
    sequence->AppendCallback([icon = MedalItemIcon] { icon->Self().SetActive(true); });
    sequence->Append(MedalCount->GetScoreUpAnimation(0, data.TotalMedalItemCount(), count, seconds));
    // Without bonus medals the text stays empty, and the closing sound follows the total directly.
    if (const int more = data.TotalBonusMedalCount(); more > 0) {
        sequence->Append(BonusMedalCount->GetScoreUpAnimation(0, more, "(+{0:#,0})", seconds));
    }
    sequence->AppendCallback([] { SoundPlayer::Instance().PlaySFX("se_ui_rank_up"); });
    return sequence;
}

}
