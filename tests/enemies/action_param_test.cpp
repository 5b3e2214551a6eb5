/*
 * Holds the parameters of enemy actions against bytes written out by hand, so that a change of
 * their layout shows. Numbers have their high byte first, and a skill index goes before the
 * parameter of the action itself.
 */
#include <gtest/gtest.h>

#include "engine/core/exception.h"
#include "game/enemies/ai/change_state_action.h"
#include "game/enemies/ai/move_actions.h"

using namespace Orvane;
using engine::Bytes;

TEST(ActionParam, LaysItsBytesDownAsAllVersionsDo)
{
    EXPECT_EQ((EnemySkillActionParam{3, {{0x0A, 0x0B}}}.Pack().Bytes), (Bytes{0, 3, 0x0A, 0x0B}));
    EXPECT_EQ(EnemySkillActionParam().Pack().Bytes, (Bytes{0xFF, 0xFF}));
    const auto own = EnemySkillActionParam::Unpack({{0xFF, 0xFF, 1}});
    EXPECT_EQ(own.SkillIndex, -1);
    EXPECT_EQ(own.ActionParam.Bytes, Bytes{1});
    // The low byte has no sign of its own: 200 must not come out as -56.
    EXPECT_EQ(EnemySkillActionParam::Unpack({{0, 200}}).SkillIndex, 200);

    EXPECT_EQ(ChangeStateAction::To(BehaviourState::Stun).Bytes, (Bytes{0, 5}));
    const MoveActionParam move{AmphitheaterPlace::Center, 10, 2};
    // The place takes two bytes, then 10 and 2 follow as floats, 0x41200000 and 0x40000000; the
    // last two bytes are a field left at zero.
    EXPECT_EQ(ActionParam::Of(move).Bytes, (Bytes{0, 1, 0x41, 0x20, 0, 0, 0x40, 0, 0, 0, 0, 0}));
    EXPECT_EQ(ActionParam::Of(move).Read<MoveActionParam>().TargetRelativeDistance, 10);
}

TEST(ActionParam, RefusesWhatCannotBeOne)
{
    EXPECT_THROW(EnemySkillActionParam::Unpack({{0}}), engine::FormatException);
    // Nothing at all, a byte too few, a byte too many, a place that doesn't exist, and a float
    // that is no number.
    for (const Bytes& bytes : {Bytes{}, Bytes(11), Bytes(13), Bytes{0, 7, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0},
                               Bytes{0, 0, 0x7F, 0xC0, 0, 0, 0, 0, 0, 0, 0, 0}}) {
        EXPECT_THROW(ActionParam{bytes}.Read<MoveActionParam>(), engine::FormatException);
    }
}
