/*
 * Walks the player through his login bonuses, one campaign at a time. Opening with an empty list
 * goes straight to closing; otherwise OnStart takes its own sorted copy of the list and shows the
 * first. Show builds the row of days and starts two flows, one that scrolls to today and one that
 * brings up today's reward. Closing a campaign marks it as received and goes on to the next, and
 * after the last the shared state in gv is cleared. The flows, the cells and the current index
 * belong to one campaign and change together.
 */
#include "game/home/login_bonus_dialog.h"

#include <algorithm>

#include "engine/animation/tween.h"
#include "engine/ui/button.h"
#include "engine/ui/rectangle.h"
#include "framework/assets/template_factory.h"
#include "framework/rx/alarm.h"
#include "game/data/due_news.h"
#include "game/data/models/character.h"
#include "game/data/models/home.h"
#include "game/home/login_bonus_reward_node.h"
#include "game/home/newcomer.h"
#include "game/sound/character_voice.h"
#include "game/sound/sound_player.h"
#include "game/state/gv.h"
#include "game/ui/icon_loaders.h"

namespace Orvane {

FIELDS(LoginBonusDialog, BASE(DialogBase), CloseButton, WindowCloseButton, CloseGetRewardDialog, LeftButton,
       RightButton, LoginBonusIconTemplate, RewardListParent, RewardScroll, GetRewardDialog, RewardCard,
       GetRewardDialogIcon, LoginBonusBackgroundImage, TimerToShowGetDialog)

Stream<Unit> LoginBonusDialog::Open()
{
    return Defer([this] {
        const bool isNothingNew = gv::Instance().LoginBonus.UserLoginBonus.empty();
        return isNothingNew ? Close(Cause::Close) : DialogBase::Open();
    });
}

void LoginBonusDialog::OnStart()
{
    // A copy, as Close clears the list in gv while this one is still indexed. It must not be
    // empty, for front() is taken below.
    _bonuses = gv::Instance().LoginBonus.UserLoginBonus;
    std::ranges::stable_sort(_bonuses, {}, [](const auto& bonus) { return bonus.Detail->Priority; });
    if (IsNewcomer() && _bonuses.size() > 1) _bonuses.resize(1);  // the others' presents wait in his mail all the same
    const auto turn = [this](int cells) {
        return [=, this] {
            // The scroll view knows only a position from 0 to 1, so it is turned into a length
            // first. With 10 rewards the room is 582; a tap to the right from the start asks for
            // 194, which is a position of one third.
            ScrollTo(RewardScroll->HorizontalPosition() * RoomToScroll() +
                     static_cast<float>(cells) * Reward_Icon_Size);
        };
    };
    Bind(RightButton, MenuButtonType::Common, turn(1));
    Bind(LeftButton, MenuButtonType::Common, turn(-1));
    for (const auto& close : {CloseButton, WindowCloseButton}) {
        Bind(close, MenuButtonType::CloseWindow, [this] {
            SelectNextLoginBonusOrClose();
            return Timer(0.25, Clock::Real).ToUnit();  // or a double tap would close the next one as well
        });
    }
    Bind(CloseGetRewardDialog, MenuButtonType::CloseWindow, [this] { return SendToMailbox(); });
    Show(_bonuses.front());
}

void LoginBonusDialog::Show(const LoginBonusData::Bonus& bonus)
{
    const auto& rewards = bonus.Detail->LoginBonusReward;
    // Index counts the days from 1. At 3 the cells 0 and 1 are claimed, cell 2 is today's, and the
    // labels run from 1.
    const int day = static_cast<int>(bonus.Index);
    const bool isLong = rewards.size() > MaxLoginBonusRewardCount;
    LeftButton->Self().SetActive(isLong);
    RightButton->Self().SetActive(isLong);
    ImageAsset::LoadAndSet(LoginBonusBackgroundImage, bonus.Detail->BackgroundSpriteName, LoginBonusAssetSetting);
    for (int i = 0; i < static_cast<int>(rewards.size()); ++i) {
        auto& cell = TemplateFactory::Clone(*LoginBonusIconTemplate, {.parent = RewardListParent.Get()});
        cell.Get<LoginBonusRewardNode>()->Initialize(rewards[static_cast<std::size_t>(i)], i < day - 1, i == day - 1,
                                                     i + 1);
        _spawnedReward.emplace_back(&cell);
    }
    // Both flows are held by _showing, so leaving the campaign early stops them before they touch
    // the next one's row or reward.
    ScrollToToday(day).Subscribe().AddTo(_showing);
    ShowTodaysReward().Subscribe().AddTo(_showing);
    if (const auto leader = gv::Instance().CurrentParty().LeaderCharacter()) {
        CharacterVoice(leader->Character()).Play(&Models::CharacterVoiceNames::LoginBonusVoiceName);
    }
}

Flow<Unit> LoginBonusDialog::ScrollToToday(int day)
{
    ScrollTo(0);
    co_await Alarm::Delay(2);  // until the new days have their places
    // Up to day 4 the row stays at its start. Day 6 asks for (6 - 4) * 194 = 388, and ScrollTo
    // cuts off what goes past the end.
    if (day > Reward_On_Center) ScrollTo(static_cast<float>(day - Reward_On_Center) * Reward_Icon_Size);
}

Flow<Unit> LoginBonusDialog::ShowTodaysReward()
{
    co_await Alarm::Timer(TimerToShowGetDialog);
    const auto& bonus = _bonuses[_currentLoginBonus];
    // Index has to lie between 1 and the number of rewards here, as it picks the entry directly.
    GetRewardDialogIcon->Initialize(bonus.Detail->LoginBonusReward[bonus.Index - 1], false, false, 0);
    RewardCard->SetActive(true);
    GetRewardDialog->SetActive(true);
    SoundPlayer::Instance().PlaySFX("se_ui_login_bonus_get");
}

// Flies the gift to the mailbox if one has been set, then hides the window. Place and size are put
// back only once it is hidden, so the next campaign's gift starts where this one did and no jump
// is seen.
Flow<Unit> LoginBonusDialog::SendToMailbox()
{
    constexpr float seconds = 0.4f;
    auto& gift = GetRewardDialogIcon->Self();
    const Vector3 place = gift.place.position, size = gift.place.scale;
    if (_mailbox) {
        const auto area = _mailbox->Get<engine::Rectangle>()->ScreenArea();
        const auto target = GetRewardDialog->Get<engine::Rectangle>()->ToLocal(area.Center());
        RewardCard->SetActive(false);
        MoveTo(gift, {target.x, target.y, 0}, seconds)->SetEase(Ease::InOutCubic);
        ScaleTo(gift, {0.3f, 0.3f, 1}, seconds)->SetEase(Ease::InOutCubic);
        co_await Alarm::Timer(seconds);
    }
    GetRewardDialog->SetActive(false);
    gift.place.position = place;
    gift.place.scale = size;
}

// Nine cells give (9 - 7) * 194 = 388, seven or fewer give 0. The maximum is taken before the
// subtraction because the sizes are unsigned and five cells would wrap around to a huge number.
float LoginBonusDialog::RoomToScroll() const
{
    return Reward_Icon_Size *
           static_cast<float>(std::max<std::size_t>(_spawnedReward.size(), Reward_Pre_Page) - Reward_Pre_Page);
}

void LoginBonusDialog::ScrollTo(float offset)
{
    const float room = RoomToScroll();
    RewardScroll->StopMovement();
    // Without room there is nothing to divide by, and the row rests at its start.
    RewardScroll->SetHorizontalPosition(room > 0 ? std::clamp(offset / room, 0.0f, 1.0f) : 0);
}

void LoginBonusDialog::SelectNextLoginBonusOrClose()
{
    // This comes first, or a reward still on its timer could pop up over the next campaign.
    _showing.Clear();
    gv::Instance().LoginBonus.SetReceivedLoginBonus(_bonuses[_currentLoginBonus].Detail->ID);
    GetRewardDialog->SetActive(false);
    if (_currentLoginBonus + 1 >= _bonuses.size()) {
        Close(Cause::Close).Subscribe().AddTo(this);
        return;
    }
    DeleteSpawnedIcon();
    Show(_bonuses[++_currentLoginBonus]);
}

void LoginBonusDialog::DeleteSpawnedIcon()
{
    // The list is emptied as well as the cells destroyed, since RoomToScroll counts its entries
    // for the next row.
    for (const auto& cell : std::exchange(_spawnedReward, {})) cell->Destroy();
}

Stream<Unit> LoginBonusDialog::Close(Cause)
{
    // The state is reset on subscription, not on the call. Open comes through here too when
    // nothing is new, so the flags are lowered in that case as well.
    return Defer([this] {
        gv::Instance().LoginBonus.ClearLoginBonus();
        gv::Instance().NeedShowLoginBonus = false;
        DueNews::SetShown(HomeNews::LoginBonus);
        return DialogBase::Close(Cause::Close);
    });
}

}
