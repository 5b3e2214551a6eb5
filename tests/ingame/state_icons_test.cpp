/*
 * Gives states to the hero of a running course and checks what the player sees of them: icons
 * beside the hero, effects on the party and the lock on the skill button. The states go through
 * the player's state manager or the player himself, and the views follow as the course goes on.
 * Each check therefore lets some time pass first, and the durations are chosen so that it is clear
 * whether time or another event has ended the sight.
 */
#include "game/ingame/state_icons.h"

#include <gtest/gtest.h>

#include "engine/object/template.h"
#include "game/combat/state.h"
#include "game/combat/status.h"
#include "game/ingame/my_player_info.h"
#include "game/player/player_controller.h"
#include "tests/enemies/team.h"

using namespace Orvane;

// His shields and marks hang there.
TEST(StateIcons, OfAHeroAreGoneWhileHeIsCloseToABoss)
{
    EnemyCourse course;
    course.Begin();
    course.Pass(1s);
    auto& player = *RunMember::Run().MyPlayer();
    auto& icons = course.World().NewEntity("Icons", &player.Self());
    // The same entity carries the controller and serves as the parent of the icons, so its
    // children are what the check below looks at.
    icons.Add<PlayerUIStateIconController>()->Initialize(player, &icons,
                                                         PlayerUIStateIconController::ParentType::Character);
    // 60 s is far longer than the test runs, so the icon can't vanish because its state has ended.
    const StateSerializeObject stronger{
        .Time = 60, .Value = 1, .StateType = StateType::Buff, .ParamType = static_cast<std::int16_t>(ParamType::ATK)};
    player.GetStateManager().AddState(*player.CurrentStatus().Value(), State::CreateState(stronger));
    const auto areSeen = [&] {
        // The icons need a moment to follow a change of state or target. An empty list counts as
        // not seen.
        course.Pass(0.1s);
        return !icons.Children().empty() && icons.Children().front()->IsActive();
    };
    EXPECT_TRUE(areSeen());
    const auto boss = course.Put("EMY7001001", 9, 1);
    // It is the target that hides the icons: they come back when it is emptied, though the boss
    // isn't taken off the course.
    EnemyManager::Instance().Target.Set(boss);
    EXPECT_FALSE(areSeen());
    EnemyManager::Instance().Target.Set({});
    EXPECT_TRUE(areSeen());
}

TEST(StateIcons, AHindranceIsSeenAsLongAsTheLeaderHasIt)
{
    EnemyCourse course;
    course.Begin();
    course.Pass(1s);
    auto& player = *RunMember::Run().MyPlayer();
    const auto dizzy = player.Self().Find("DizzyEffect"), rust = player.Self().Find("RustEffect");
    const auto suffer = [&](float seconds, StateType type, auto which) {
        const auto& leader = *player.CurrentStatus().Value();
        // The state is given to whoever leads at the time of the call.
        const StateSerializeObject state{.Time = seconds,
                                         .Value = 1,
                                         .StateType = type,
                                         .ParamType = static_cast<std::int16_t>(which),
                                         .RangeType = RangeType::Member};
        player.GetStateManager().AddState(leader, State::CreateState(state));
    };
    suffer(0.5f, StateType::BadStatus, BadStatusType::Confusion);
    // After the first second the shorter confusion is over and this one has 0.5 s left, so the end
    // of the one must not switch off the effect that both share. After two seconds neither is
    // left.
    suffer(1.5f, StateType::BadStatus, BadStatusType::Confusion);
    // At the change of hero about 28 of these 30 s remain, so it is the change that must hide the
    // rust.
    suffer(30, StateType::Debuff, ParamType::ATK);
    course.Pass(1s);
    EXPECT_TRUE(dizzy->IsActive()) << "the longer of two goes on";
    EXPECT_TRUE(rust->IsActive());
    course.Pass(1s);
    EXPECT_FALSE(dizzy->IsActive());
    player.Get<IParty>()->ForceChangeCharacter();
    course.Pass(0.1s);
    EXPECT_FALSE(rust->IsActive()) << "this one isn't weaker";
}

TEST(StateIcons, TheLockOfASkillIsOnItsButton)
{
    EnemyCourse course;
    course.Begin();
    course.Pass(1s);
    auto& player = *RunMember::Run().MyPlayer();
    auto& ring = engine::Instantiate("InGame/Ring");
    ring.Get<MyPlayerInfo>()->Bind(player);
    const auto lock = ring.Find("Center/SkillLock");
    const auto framesWithLock = [&] {
        // 20 steps of 0.05 s watch the button for one second. A lock that blinks or comes late
        // gives a number between 0 and 20 and fails either check.
        constexpr int frames = 20;
        int seen = 0;
        for (int i = 0; i < frames; ++i) {
            course.Pass(0.05s);
            seen += lock->IsActive() ? 1 : 0;
        }
        return seen;
    };
    EXPECT_EQ(framesWithLock(), 0);
    player.AddState(*player.CurrentStatus().Value(),
                    {.Time = 1.5f,
                     .StateType = StateType::BadStatus,
                     .ParamType = static_cast<std::int16_t>(BadStatusType::ActionSkillLock)});
    // With this step the count ends 1.1 s after the lock was set, inside its 1.5 s. The whole
    // second below then leads to 2.1 s, well past its end.
    course.Pass(0.1s);
    EXPECT_EQ(framesWithLock(), 20);
    course.Pass(1s);
    EXPECT_EQ(framesWithLock(), 0);
}
