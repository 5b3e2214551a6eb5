/*
 * Plays boss fights in simulated time and checks how they run: which states follow each other,
 * when shields stand and break, how anger grows, and whether a party is warned before it is
 * struck. A test sets up a course, puts a boss on it through Fight, then lets time pass in small
 * steps while it strikes, refills the party or breaks shields. What happened is read from the
 * Fight's records, from the boss's behaviour and from subscriptions to the run's events. Most
 * waiting loops have a bound on their steps, and the checks after them tell whether the awaited
 * state came. Two of the tests let a host and a guest play the same fight and compare both sides.
 */
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/physics/body.h"
#include "engine/rx/time.h"
#include "game/bosses/glancing_blows.h"
#include "game/data/master_tables.h"
#include "game/data/tables/enemy_tables.h"
#include "tests/bosses/fight.h"

namespace {

// One of each template: the strengths differ in numbers alone.
std::vector<std::string> Bosses()
{
    // The ids keep the order of the catalogue, so a position in this list means the same boss in
    // whichever test instance asks for it.
    std::vector<std::string> ids;
    std::set<std::string> templates;
    for (const auto& enemy : engine::Own<MasterTables>().Get<Models::EnemyCatalogue>().Enemies) {
        // The first test comes first on purpose: an enemy that is no boss doesn't enter its
        // template in the set, so it can't keep a later boss with the same template out of the
        // list.
        if (enemy.BossEnemyID != "None" && templates.insert(enemy.TemplateID).second) ids.push_back(enemy.ID);
    }
    return ids;
}

// Near, far, near again; stunned he withdraws, and from his anger he returns, unless somebody stops him.
bool MayFollow(BehaviourState before, BehaviourState after)
{
    using enum BehaviourState;
    // A state following itself is refused too, and so is a return to Ready, which falls under
    // default. Stun leads to Outrange alone, so a boss who rages after a stun has to pass through
    // Outrange first.
    switch (after) {
        case Infight:
            return before == Ready || before == Outrange || before == Anger;
        case Outrange:
            return before == Infight || before == Stun;
        case Stun:
            return before == Infight || before == Anger;
        case Anger:
            return before == Infight || before == Outrange;
        default:
            return false;
    }
}

// Parameter p fights the bosses p, p + 11, p + 22 and so on. With 30 bosses, p = 8 takes 8 and 19
// and stops at 30, so the shares neither overlap nor leave one out.
constexpr std::size_t shares = 11;  // of all bosses, so that they are fought side by side

// False if there is no such boss.
bool FightThroughAllStates(std::size_t number)
{
    EnemyCourse course;
    const auto all = Bosses();
    if (number >= all.size()) return false;
    const auto& id = all[number];
    course.Begin();
    course.Run().StopStage();
    LiveLong();
    const Fight fight(course, id);
    std::set<Models::Attributes> attributes;
    // Counts hits that took life while the party neither burned nor stood where danger was shown.
    // Burning is left out because it hurts without any red ground.
    int hidden = 0;
    course.Run()
        .Events.DamageEvent
        .Subscribe([&hidden](const InGameEvents::DamageEventParam& hit) {
            const auto& party = *hit.Sender;
            const bool burns = party.GetStateManager().IsBadStatus(*party.CurrentStatus().Value(), BadStatusType::Burn);
            hidden += hit.Damage > 0 && !burns && !ShowsDanger(party.Place().WorldPosition());
        })
        .AddTo(course);
    // Fourteen rounds of twenty seconds. The different remainders of the round mix quiet rounds,
    // small blows and broken shields, so that the way through the states isn't the same in each
    // round.
    for (int round = 0; round < 14; ++round) {
        const int before = fight.acts;
        for (int second = 0; second < 20; ++second) {
            Refill();
            // Five single points in a round, at seconds 0, 4, 8, 12 and 16, and none in rounds 0,
            // 3, 6, 9 and 12. So little can't fell him before the end.
            if (round % 3 && second % 4 == 0) fight.boss->ForceDamage(1);
            // Holds for rounds 2, 6 and 10. Round 6 is also one without blows, so there the
            // shields break while nothing else vexes him.
            if (round % 4 == 2 && fight.Current() == BehaviourState::Infight) fight.BreakShields();
            course.Pass(1s);
            // Checked in both directions: he can't be touched while he is out of range, and he can
            // be in any other state.
            EXPECT_EQ(fight.boss->IsUntouchable(), fight.Current() == BehaviourState::Outrange);
            EXPECT_LT(fight.Place().y, 12) << id << " flies away";
            attributes.insert(fight.boss->GetAttribute());
        }
        EXPECT_GT(fight.acts, before) << id << " rests in round " << round << ", " << Name(fight.Current());
    }
    const bool hasAnger(fight.boss->Self().GetInChildren<AngerPoint>());
    // MayFollow lets just four states be entered, Anger among them. The expected five, or four
    // without an AngerPoint, are therefore reached only if the state he began in is counted as
    // well.
    EXPECT_EQ(fight.states.size(), hasAnger ? 5u : 4u) << id;
    // Starts at 1 because pairs are compared; the first state has no predecessor and goes
    // unchecked here.
    for (std::size_t i = 1; i < fight.order.size(); ++i) {
        EXPECT_TRUE(MayFollow(fight.order[i - 1], fight.order[i]))
            << id << ": " << Name(fight.order[i]) << " after " << Name(fight.order[i - 1]);
    }
    const auto sequence = fight.boss->Emy()->GetAttributeSequence();
    // Compared as sets, so an attribute that the sequence names twice counts once. It fails both
    // for one that was left out and for one that isn't in the sequence.
    EXPECT_EQ(attributes, std::set(sequence.begin(), sequence.end())) << id;
    EXPECT_EQ(hidden, 0) << id << " strikes ground that looks safe";
    fight.boss->ForceDamage(fight.boss->HP());
    course.Pass(1s);
    EXPECT_TRUE(fight.boss->IsDead()) << id;
    return true;
}

}

class BossFight : public testing::TestWithParam<std::size_t> {};

TEST_P(BossFight, GoesOnThroughAllStatesWhateverIsDoneToTheBoss)
{
    // The loop has no step of its own: the number moves on in the body, after a fight that took
    // place, and the first number past the end of the list stops it.
    for (auto number = GetParam(); FightThroughAllStates(number);) number += shares;
}
INSTANTIATE_TEST_SUITE_P(All, BossFight, testing::Range(std::size_t{0}, shares));

TEST(BossFights, EndAQuestWhenTheBossIsBeaten)
{
    EnemyCourse course(nullptr, "STG1001002");
    bool isComplete = false;
    // Subscribed before the course begins, so that the completion can't be missed however early it
    // comes.
    course.Run().OnComplete.Subscribe([&](engine::Unit) { isComplete = true; }).AddTo(course);
    course.Begin();
    int seconds = 0, fought = 0;
    for (; seconds < 400 && !isComplete; ++seconds) {
        Refill();
        course.Pass(1s);
        const auto boss = EnemyManager::Instance().Target.Value();
        // Before the boss appears there is no target, and after his death he may still be it. Such
        // seconds count towards the 400 but not towards the fight.
        if (!boss || boss->IsDead()) continue;
        EXPECT_EQ(boss->MasterID(), "EMY9004001");
        const auto state = boss->Get<BossCustomizableBehaviour>()->CurrentState().Value();
        fought += state == BehaviourState::Infight;
        // The seconds in Infight needn't be in a row. With the sixth he gets a blow as large as
        // the life he has left, which must lead to the end of the quest without further help.
        if (fought > 5) boss->ForceDamage(boss->HP());
    }
    EXPECT_GT(fought, 5);
    EXPECT_TRUE(isComplete) << "after " << seconds << " seconds, at " << course.Run().Mileage();
}

// Shields stand where a dash reaches them. What breaks shields adds to each blow.
TEST(BossFights, ShieldsBreakUnderAPartyThatDashesAtThem)
{
    std::vector<float> firstBlows;
    // The same fight twice, first with nothing added and then with 7, so that the difference
    // between the first blows can be laid to the added state alone.
    for (const float more : {0.0f, 7.0f}) {
        EnemyCourse course;
        course.Begin();
        const Fight fight(course, "EMY9004001");
        const auto party = course.Run().MyPlayer();
        party->GetStateManager().AddState(*party->CurrentStatus().Value(),
                                          State::CreateState({.Value = more, .StateType = StateType::ShieldBreak}));
        float firstBlow = 0;
        using Swipe = InGameEvents::InputDirection;
        // One turn is a swipe and 12 steps of 0.05 seconds, so 60 turns give him 36 seconds to be
        // stunned.
        for (int i = 0; i < 60 && !fight.states.contains(BehaviourState::Stun); ++i) {
            Refill();
            // Puts the party on the lane of the first shield that is shown and still whole. Broken
            // ones are passed over, or the dashes would go on at a lane where nothing is left to
            // break.
            for (const auto& shield : fight.Shields()) {
                if (!shield->IsShown() || shield->IsBroken()) continue;
                party->Movement().ForceChangeLane(LaneAt(shield->Place().WorldPosition().x));
                party->Movement().ForceMoveTransform();
                break;
            }
            // Set again before each swipe, because a boss changes his attribute in the course of a
            // fight and the first blow has to be comparable in both runs.
            fight.Behaviour().ChangeAttribute(Models::Attributes::Tree);  // it burns well
            // A party that has already dashed forward is called back, otherwise it is sent ahead.
            // Without this the next swipe would point the same way again.
            const bool isAhead = party->Place().WorldPosition().z > 1;
            course.Run().Events.SwipeEvent.OnNext(isAhead ? Swipe::Down : Swipe::Up);
            for (int part = 0; part < 12; ++part) {
                course.Pass(0.05s);
                for (const auto& shield : fight.Shields()) {
                    // Keeps the first count above zero and ignores the later ones. Looking after
                    // each 0.05 seconds leaves little room for a second blow to be added before
                    // the first is read.
                    if (firstBlow == 0) firstBlow = shield->Count();
                }
            }
        }
        EXPECT_GE(firstBlow, 100);
        EXPECT_TRUE(fight.states.contains(BehaviourState::Stun));
        firstBlows.push_back(firstBlow);
    }
    // Exactly 7 more: what the state adds is a fixed sum on a blow and not a factor. A first blow
    // of 120 would become 127.
    EXPECT_EQ(firstBlows[1], firstBlows[0] + 7);
}

// Whose blows glance off is shown who else could strike, and only then.
TEST(BossFights, ShieldsTellWhoStrikesInVain)
{
    using enum Models::Attributes;
    // The two heroes differ in whether their attribute is the wrong one against Fire, and the last
    // value says whether their blows should be noted as vain.
    for (const auto& [hero, attribute, isWrong] :
         {std::tuple("CHR2070003", Tree, true), std::tuple("CHR1073002", Water, false)}) {
        EnemyCourse course;
        course.Begin({hero});
        LiveLong();
        const Fight fight(course, "EMY9008001");
        for (int i = 0; i < 40 && !fight.AreShieldsUp(); ++i) course.Pass(0.5s);
        const auto struck = [&] {
            const auto shields = fight.Shields();
            return std::ranges::any_of(shields, [](const auto& shield) { return shield->Count() > 60; });
        };
        // Six seconds in steps of 0.02, with a strike at the start of each second, until a shield
        // shows a count above 60.
        for (int i = 0; i < 300 && !struck(); ++i) {
            if (i % 50 == 0) StrikeFirstShield(fight);
            course.Pass(0.02s);
        }
        ASSERT_TRUE(struck());
        // What was noted belongs to the pair of attributes. The same hero has nothing against him
        // once the boss shows Darkness, even if he struck Fire in vain.
        EXPECT_EQ(Own<GlancingBlows>().AreEnough(attribute, Fire), isWrong);
        EXPECT_FALSE(Own<GlancingBlows>().AreEnough(attribute, Darkness)) << "he has changed his colour";
    }
}

// The strongest may still have had to rest when somebody else was sent.
TEST(BossFights, TheStrongestIsShownAsSoonAsSheIsFree)
{
    using enum Models::Attributes;
    EnemyCourse course;
    course.Begin({"CHR1073002", "CHR1071003"});
    LiveLong();
    const auto& party = *course.Run().MyPlayer();
    // The second of the two ids given to Begin, so she isn't the leader when the course starts.
    const auto& strongest = party.AllCharacter()[1];
    const auto isShown = [&] { return BetterThanLeader(Water, party).Get() == strongest.Get(); };
    EXPECT_FALSE(isShown()) << "nobody has struck in vain";
    // Two vain blows are enough for the better one to be shown; before them the display must stay
    // empty of her.
    for (int i = 0; i < 2; ++i) Own<GlancingBlows>().Add(Fire, Water, 0);
    EXPECT_TRUE(isShown());
    // The order matters: she has to lead first and then step back, since it is the change from
    // Main to Assist that leaves her resting.
    for (const auto mode : {Character::Mode::Main, Character::Mode::Assist}) strongest->SetCharacterMode(mode);
    EXPECT_FALSE(isShown()) << "she has to rest";
}

TEST(BossFights, ShieldsHaveToBreakTogether)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9002001");
    // Waits up to 40 seconds for a state and keeps the party alive meanwhile. For Infight it goes
    // on for up to ten seconds more until the shields are up, because they may come later than the
    // state does.
    const auto await = [&](BehaviourState state) {
        for (int i = 0; i < 80 && fight.Current() != state; ++i) {
            Refill();
            course.Pass(0.5s);
        }
        course.Pass(0.1s);
        EXPECT_EQ(fight.Current(), state);
        for (int i = 0; i < 20 && state == BehaviourState::Infight && !fight.AreShieldsUp(); ++i) course.Pass(0.5s);
    };
    await(BehaviourState::Infight);
    const auto shields = fight.Shields();
    ASSERT_GT(shields.size(), 1u);
    const auto places = fight.ShieldPlaces();
    // A set drops equal places, so it has as many entries as there are shields only if no two
    // share one.
    EXPECT_EQ(std::set(places.begin(), places.end()).size(), shields.size()) << "two on one lane";

    const auto durability = static_cast<float>(fight.boss->Emy()->BossInfo->ShieldDurability);
    // One point below the durability the shield holds, and at the durability itself it breaks. The
    // limit belongs to the broken side.
    shields[0]->ForceAddValue(durability - 1);
    EXPECT_FALSE(shields[0]->IsBroken());
    shields[0]->ForceAddValue(1);
    // Two blows of 3 must still stand at 6 after the neighbour broke: one shield's fall neither
    // clears nor raises the count of another.
    for (int i = 0; i < 2; ++i) shields[1]->ForceAddValue(3);
    course.Pass(0.1s);
    EXPECT_TRUE(shields[0]->IsBroken());
    EXPECT_EQ(shields[1]->Count(), 6);
    course.Pass(1s);
    EXPECT_EQ(fight.Current(), BehaviourState::Infight) << "one still stands";
    // He leaves and returns without a stun, since one shield held. The pointers taken at the start
    // are used again below, so the same shields have to come back with a count of 0.
    await(BehaviourState::Outrange);
    await(BehaviourState::Infight);
    for (const auto& shield : shields) EXPECT_EQ(shield->Count(), 0) << "they are whole again";

    // Even who could rage at the same moment is stunned first.
    const_cast<Models::BossEnemy&>(*fight.boss->Emy()->BossInfo).AngerMaxValue = 1;
    // With a maximum of 1, a blow of a hundredth of his life fills the anger at once. The shields
    // break before any time passes, so both reasons for a change wait for the same step.
    fight.boss->ForceDamage(fight.boss->GetMaxHP() / 100);
    fight.BreakShields();
    course.Pass(0.1s);
    EXPECT_EQ(fight.Current(), BehaviourState::Stun);
    EXPECT_LT(EnemyManager::Instance().AlloutMinRate, EnemyManager::Instance().AlloutMaxRate);
    // The anger isn't lost through the stun. By the rules in MayFollow he withdraws in between,
    // which this wait doesn't mind.
    await(BehaviourState::Anger);
}

// Who is rushed at before that never gets known.
TEST(BossFights, ShieldsComeUpWhenHisFirstTrickIsOverAndAtOnceWhenOneKnowsHim)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9004001");
    // The first meeting must show his trick before the shields, with acts rising and more than 3
    // seconds gone. At the second one the shields have to be there sooner and without a new act.
    for (const bool isFirst : {true, false}) {
        while (fight.Current() != BehaviourState::Infight) course.Pass(0.1s);
        const int before = fight.acts;
        float seconds = 0;
        for (; !fight.Shields().front()->IsShown() && seconds < 10; seconds += 0.1f) {
            // Tried on purpose while no shields are shown: it must do nothing, and the check for
            // Infight below would fail if it counted as a broken set.
            fight.BreakShields();
            course.Pass(0.1s);
        }
        EXPECT_EQ(fight.acts > before, isFirst);
        EXPECT_EQ(seconds > 3, isFirst);
        EXPECT_TRUE(engine::World::Current().FindAll<WarningArea>(false).empty());
        EXPECT_EQ(fight.Current(), BehaviourState::Infight) << "he was stunned without shields";
        while (fight.Current() == BehaviourState::Infight) course.Pass(0.1s);
    }
}

// Whoever lets go of his shields takes nothing from the others. Where several make blows count more, the most holds.
TEST(BossFights, EachTrickHoldsHisShieldsForItself)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9002001");
    auto& shields = fight.Behaviour().Shields();
    // Bound as a reference, so the comparisons below read the tag as it is at that moment and not
    // as it was here.
    const auto& tag = shields.All().front()->Self().tag;
    // Each call returns a hold that lasts as long as the returned object. These three outlive the
    // inner block, where the same holds are taken a second time.
    auto stuck = shields.BeOffBalance(0.35f), open = shields.BeDefenceless(), rest = shields.Rest();
    {
        const auto blind = shields.BeOffBalance(2), alsoOpen = shields.BeDefenceless(), alsoRest = shields.Rest();
        // Of 0.35 and 2 the larger one counts. When the block ends and the 2 is let go, 0.35 is
        // valid again and not the usual 1, because one hold is still there.
        EXPECT_EQ(shields.BlowsCount(), 2);
    }
    EXPECT_EQ(shields.BlowsCount(), 0.35f);
    EXPECT_TRUE(shields.AreDefenceless());
    EXPECT_EQ(tag, "");
    // Assigning an empty value lets go of a hold. After the last of its kind the usual values
    // return: blows count once and the shields aren't defenceless.
    for (auto* held : {&stuck, &open, &rest}) *held = {};
    EXPECT_EQ(shields.BlowsCount(), 1);
    EXPECT_FALSE(shields.AreDefenceless());
    EXPECT_EQ(tag, "Attackable");
}

TEST(BossFights, TheLastShieldHoldsUntilHisTrickIsOver)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9004001");
    const auto isRed = [] { return !engine::World::Current().FindAll<WarningArea>(false).empty(); };
    while (!fight.Shields().front()->IsShown() || !isRed()) course.Pass(0.1s);
    fight.BreakShields();
    int sent = 0;
    // Counts tenths of a second between the breaking of the shields and the stun. More than 5 must
    // pass, since he finishes his trick first, and the check against 45 complains if it takes 4.5
    // seconds or longer.
    for (; fight.Current() == BehaviourState::Infight; ++sent) {
        EXPECT_LT(sent, 45) << "nobody waits that long";
        course.Pass(0.1s);
    }
    EXPECT_GT(sent, 5);
    EXPECT_EQ(fight.Current(), BehaviourState::Stun);
    EXPECT_FALSE(isRed());
}

// Whoever strikes it sees that it comes to something, also if hardly anything was left of it when he began.
TEST(BossFights, EachBlowMovesTheBarOfAShieldThatHolds)
{
    for (const bool isNearlyThrough : {false, true}) {
        SCOPED_TRACE(isNearlyThrough);
        WatchedCourse course;
        const Fight fight(course, "EMY9004001");
        const auto isRed = [] { return !engine::World::Current().FindAll<WarningArea>(false).empty(); };
        while (!fight.Shields().front()->IsShown() || !isRed()) course.Pass(0.1s);
        const auto shields = fight.Shields();
        ASSERT_GT(shields.size(), 1u);
        // The second run leaves a twentieth of the last shield before the others break. Even so it
        // has to take several blows, and its bar has to be visible.
        if (isNearlyThrough) shields.back()->ForceAddValue(0.95f * shields.back()->Left());
        fight.BreakShields();
        course.Pass(0.1s);
        const auto& bars = fight.Behaviour().Shields();
        int blows = 0;
        for (; !shields.back()->IsBroken() && blows < 30; ++blows) {
            const float before = bars.BarOf(*shields.back());
            EXPECT_GT(before, 0.03f);
            // Each blow is as large as all that was counted on the shield before, so large blows
            // can't break the last one at once either while his trick lasts.
            shields.back()->ForceAddValue(shields.back()->Count());
            // At least a hundredth of the present bar has to go with each blow, or the player
            // would see no change.
            if (!shields.back()->IsBroken()) EXPECT_LT(bars.BarOf(*shields.back()), 0.99f * before);
            // The other shields are broken and add nothing, so the whole is the mean over all of
            // them. With three shields and 0.6 on the last, it is 0.2.
            EXPECT_FLOAT_EQ(bars.Whole() * static_cast<float>(shields.size()), bars.BarOf(*shields.back()));
            course.Pass(0.3s);
        }
        EXPECT_GT(blows, 2);
        EXPECT_LT(blows, 30);
        EXPECT_EQ(bars.BarOf(*shields.back()), 0);
    }
}

// What was struck off his shields before still counts. That his best is still to come holds some back, but not all.
TEST(BossFights, OneWhoRagesNearThePartyMayBeStopped)
{
    // The second value is the share of his life that the blow below takes: a hundredth from the
    // one and more than half from the other.
    for (const auto& [id, lost] : {std::pair("EMY9003001", 0.01f), {"EMY9009001", 0.6f}}) {
        WatchedCourse course;
        const Fight fight(course, id);
        for (int i = 0; i < 300 && !fight.AreShieldsUp(); ++i) course.Pass(0.1s);
        const auto shield = fight.Shields().front();
        shield->ForceAddValue(3);
        const_cast<Models::BossEnemy&>(*fight.boss->Emy()->BossInfo).AngerMaxValue = 1;
        fight.boss->ForceDamage(static_cast<int>(lost * static_cast<float>(fight.boss->GetMaxHP())));
        for (int i = 0; i < 100 && fight.Current() != BehaviourState::Anger; ++i) course.Pass(0.1s);
        course.Pass(1.5s);
        ASSERT_EQ(fight.Current(), BehaviourState::Anger) << id;
        // The count of 3 from before has to survive the change from Infight to Anger.
        EXPECT_EQ(shield->Count(), 3);
        for (int i = 0; i < 400 && fight.Current() == BehaviourState::Anger; ++i) {
            // Repeated each tenth of a second for up to 40 seconds, because a single try may come
            // while he still holds some of his shields back.
            fight.BreakShields();
            course.Pass(0.1s);
        }
        EXPECT_EQ(fight.Current(), BehaviourState::Stun) << id;
        // Being stopped costs him all his anger, so he can't rage again straight after the stun.
        EXPECT_EQ(fight.Behaviour().AngerRateValue(), 0);
    }
}

TEST(BossFights, AnOrdinaryBlowOpensTheLastRushAndThatFellsHim)
{
    EnemyCourse course;
    course.Begin();
    course.Run().StopStage();
    const Fight fight(course, "EMY9004001");
    while (fight.Current() != BehaviourState::Infight) course.Pass(0.1s);
    const DamageInfo blow{.Damage = 2 * fight.boss->GetMaxHP(), .SourceType = DamageSourceType::Character};
    // Each of the two blows would take twice his whole life. He must survive both and be stunned
    // instead, and the second must not slip through behind the first.
    for (int i = 0; i < 2; ++i) fight.boss->SyncDamage({.Infos = {blow}});
    course.Pass(0.2s);
    EXPECT_FALSE(fight.boss->IsDead());
    EXPECT_EQ(fight.Current(), BehaviourState::Stun);
    EXPECT_GT(fight.boss->HP(), fight.boss->GetMaxHP() / 30) << "an empty bar";
    // Now that he is stunned, the life that was kept back can be taken, and he dies of it.
    fight.boss->ForceDamage(fight.boss->HP());
    course.Pass(0.1s);
    EXPECT_TRUE(fight.boss->IsDead());
}

// One new thing after the other, and each only once.
TEST(BossFights, TheFirstOfAllTeachesStepByStep)
{
    WatchedCourse course;
    std::vector<InGameTutorialType> steps;
    // Subscribed before the boss is put on the course, so that steps told at his arrival are
    // recorded too.
    course.Run().Events.TutorialEvent.Subscribe([&](InGameTutorialType step) { steps.push_back(step); }).AddTo(course);
    const Fight fight(course, "EMY9001004");
    bool isAngry = false;  // only near the party a blow vexes him
    for (int second = 0; second < 150; ++second) {
        Refill();
        // Leaves the first 90 seconds to the lessons that need no anger. Then one blow of a
        // hundredth of his life is given, at the first second that finds him in Infight.
        if (second >= 90 && !isAngry && fight.Current() == BehaviourState::Infight) {
            isAngry = true;
            fight.boss->ForceDamage(fight.boss->GetMaxHP() / 100);
        }
        course.Pass(1s);
    }
    using enum InGameTutorialType;
    // The whole list is compared, so a step that is repeated, left out or out of order fails
    // alike.
    EXPECT_EQ(steps, (std::vector{BossDash, BossShield, BossBrake, BossEndure, BossRush, BossAroma, BossAromaThrow}));
}

TEST(BossFights, AngerGrowsWithBlowsAndIsLostWithTheGreatestAttack)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9002001");
    const auto anger = [&] { return fight.Behaviour().AngerRateValue(); };
    // Takes a share of his full life and returns by how much the anger rose: 100 stands for a
    // hundredth, 300 for a third of that.
    const auto blow = [&](int share = 100) {
        const float before = anger();
        fight.boss->ForceDamage(fight.boss->GetMaxHP() / share);
        return anger() - before;
    };
    const auto offer = [&](float scents) {
        const float before = anger();
        course.Run().Events.OfferedEvent.OnNext(scents);
        return before - anger();
    };
    const auto& info = *fight.boss->Emy()->BossInfo;
    const_cast<Models::BossEnemy&>(info).AngerMaxValue = 20000;
    // The tolerance for comparing two changes of the rate: one and a half points out of 20000, or
    // 0.000075.
    const float unit = 1.5f / 20000;
    const float first = blow();
    EXPECT_GT(first, 0);
    EXPECT_NEAR(blow(), first, unit);
    EXPECT_EQ(blow(300), 0) << "he doesn't notice what smoulders on him";
    while (anger() < 0.7f) blow();
    const float calmed = offer(1);
    EXPECT_GT(calmed, 0);
    // Half the scents calm half as much, so the effect is in proportion to what is offered.
    EXPECT_NEAR(offer(0.5f), calmed / 2, unit);
    // Far more than is needed. The anger stops at 0, and the next blow must raise it as much as
    // the very first did, so the surplus isn't kept as a debt.
    offer(100);
    EXPECT_EQ(anger(), 0);
    EXPECT_NEAR(blow(), first, unit) << "nobody is calm in advance";

    while (anger() < 1) blow();
    // Blows on a full bar. What they add beyond it must be gone after the attack too, when the
    // anger is back at 0.
    for (int i = 0; i < 3; ++i) blow();
    course.Pass(0.3s);
    EXPECT_EQ(fight.Current(), BehaviourState::Anger);
    for (int i = 0; i < 300 && fight.Current() == BehaviourState::Anger; ++i) {
        Refill();
        course.Pass(0.1s);
    }
    EXPECT_EQ(fight.Current(), BehaviourState::Infight);
    EXPECT_EQ(anger(), 0);
    EXPECT_NEAR(blow(), first, unit);

    const auto life = static_cast<float>(fight.boss->GetMaxHP()) * info.InsanityHPRate;
    // Brings him to one point above the limit. With a limit of 3000 he has 3001 left and is still
    // himself; the 2 points below take him to 2999, past it.
    fight.boss->ForceDamage(fight.boss->HP() - static_cast<int>(life) - 1);
    EXPECT_FALSE(fight.Behaviour().IsInsanity());
    fight.boss->ForceDamage(2);
    EXPECT_TRUE(fight.Behaviour().IsInsanity());
}

// Tea makes strong, a warm sock tough, a shirt over the head lets the next one lead, and none of them hurts.
TEST(BossFights, SomeThingsThatFlyHurtNobody)
{
    EnemyCourse course;
    course.Begin();
    course.Run().StopStage();
    const auto party = course.Run().MyPlayer();
    const auto life = course.Run().Hp.Value();
    // Lays a thing right on the party as if the boss had thrown it, and gives it 0.3 seconds to
    // take effect. The boss has to exist until then, since the thing is armed with his skill and
    // his object. Both are destroyed afterwards so that the next one starts on a clear course.
    const auto touch = [&](const std::string& id, const std::string& trick, const std::string& thing) {
        const Fight fight(course, id);
        auto& made = engine::Instantiate(thing, &course.Run().StageRoot());
        made.Get<SkillArea>()->Arm(*fight.Skill(trick).SkillData, fight.boss->Self());
        made.place.SetWorldPosition(party->Place().WorldPosition());
        course.Pass(0.3s);
        made.Destroy();
        fight.boss->Self().Destroy();
    };
    // Starts from 1 and lets the present buffs change the sum through the reference, so the result
    // is the factor that the parameter has now.
    const auto strength = [&](ParamType param) {
        float sum = 1;
        const auto status = party->CurrentStatus().Value();
        party->GetStateManager().Apply(*status, StateType::Buff, static_cast<int>(param), sum);
        return sum;
    };
    // Taken before anything touches the party; the values after the tea and the sock are compared
    // with these.
    const float before = strength(ParamType::ATK), toughness = strength(ParamType::DEF);
    touch("EMY9005001", "ServeLeft", "Run/Attacks/Teacup");
    EXPECT_GT(strength(ParamType::ATK), before);
    touch("EMY9007001", "Sock", "Run/Attacks/Sock");
    EXPECT_GT(strength(ParamType::DEF), toughness);
    const int leader = party->CurrentCharacterIndex().Value();
    touch("EMY9003001", "Shirt", "Run/Attacks/Shirts");
    EXPECT_NE(party->CurrentCharacterIndex().Value(), leader);
    EXPECT_EQ(course.Run().Hp.Value(), life);
}

// One boss before a host and his guest.
struct FightTogether {
    explicit FightTogether(const std::string& id)
    {
        // All members are prepared before the host makes the boss, so that the guest is ready when
        // he hears of him.
        team.Each([&](EnemyCourse& course) { Fight::Prepare(course, id); });
        std::int32_t number = 0;
        team.Each([&](EnemyCourse& course) {
            // One boss is made, by the host. His number is kept outside the loop, because the
            // guest finds his own copy by it after half a second has passed for both.
            if (course.Run().Netplay().IsHost()) number = Fight::Make(course, id).ID();
        });
        team.Pass(0.5);
        team.Each([&](EnemyCourse& course) {
            course.Run().StopStage();
            LiveLong();
            fights.push_back(std::make_unique<Fight>(*course.Run().Netplay().Find(number), id));
        });
    }
    // Without the guest his time stands still while the host's goes on, though his party is
    // refilled all the same.
    void Pass(int seconds, bool withGuest = true)
    {
        for (int i = 0; i < seconds; ++i) {
            team.Each([](EnemyCourse&) { Refill(); });
            withGuest ? team.Pass(1) : team.PassAlone(1);
        }
    }

    // Declared before the fights, so it is destroyed after them and the courses outlive what
    // refers to them.
    Team team;
    std::vector<std::unique_ptr<Fight>> fights;
};

TEST(BossFights, AreTheSameForAllMembers)
{
    FightTogether fight("EMY9002001");
    const auto& [host, guest] = std::tie(*fight.fights[0], *fight.fights[1]);
    fight.team.Each([](EnemyCourse&) { StrikeNobody(); });
    // Equal states would prove little if both stayed in one that asks nothing of them, so more
    // than five seconds in Infight are required.
    int fightingTogether = 0;
    for (int second = 0; second < 60; ++second) {
        fight.Pass(1);
        EXPECT_EQ(host.Current(), guest.Current());
        fightingTogether += host.Current() == BehaviourState::Infight;
    }
    EXPECT_GT(fightingTogether, 5);
    while (host.Current() == BehaviourState::Infight) fight.Pass(1);
    while (!host.AreShieldsUp()) fight.Pass(1);
    fight.Pass(1);
    EXPECT_EQ(host.ShieldPlaces(), guest.ShieldPlaces());
    const auto durability = static_cast<float>(host.boss->Emy()->BossInfo->ShieldDurability);
    {
        // Makes the guest's engine the current one until the block ends, so the blows below are
        // struck on his side and must reach the host over the connection.
        const engine::Engine::Turn turn(fight.team.courses[1]->Engine());
        guest.Shields()[1]->ForceAddValue(durability);
        guest.boss->ForceDamage(guest.boss->GetMaxHP() / 100);
    }
    fight.Pass(1);
    EXPECT_GE(host.Shields()[1]->Count(), durability);
    // As much as breaks a shield for somebody alone has arrived at the host, and still it holds.
    EXPECT_FALSE(host.Shields()[1]->IsBroken()) << "many hands have more to break";
    EXPECT_EQ(host.Shields()[1]->Count(), guest.Shields()[1]->Count());
    EXPECT_GT(host.Behaviour().AngerRateValue(), 0);
    EXPECT_EQ(host.Behaviour().AngerRateValue(), guest.Behaviour().AngerRateValue());

    // A guest's blows count as the host's do.
    {
        const engine::Engine::Turn turn(fight.team.courses[1]->Engine());
        guest.BreakShields();
    }
    fight.Pass(9);  // his song comes to its end
    EXPECT_EQ(host.Current(), BehaviourState::Stun);
    EXPECT_EQ(guest.Current(), BehaviourState::Stun);
}

// To the frame: each motion of the boss and each of his states. What he does by chance may fall together with somebody
// else's, a sound's perhaps, and then it comes out otherwise. That never happens with each luck.
TEST(BossFights, GoOnAsEverForTheOthersWhenAGuestLagsOrLeaves)
{
    enum class Guest { Stays, Lags, Leaves };
    std::uint64_t luck = 0;
    // Plays one fight to its end and returns what the host's boss did, each entry with its frame.
    // It takes the luck by reference, so a call uses the value that the loop below has reached.
    const auto play = [&luck](Guest guest) {
        FightTogether fight("EMY9006001");
        auto& host = *fight.fights[0];
        std::vector<std::string> story;
        const auto tell = [&](const std::string& what) {
            story.push_back(std::to_string(engine::Time().frame) + " " + what);
        };
        // Declared last of what the callbacks use, so the subscriptions end before the story and
        // the fight are gone.
        engine::Life life;
        {
            const engine::Engine::Turn turn(fight.team.courses[0]->Engine());
            // Each frame has its own luck, whatever was drawn before.
            engine::EveryPhysicsStep()
                .Subscribe([luck](engine::Unit) {
                    // Drawing more or fewer numbers in one step can't shift the next one. With a
                    // luck of 1'000'000, frame 250 starts from 1'000'250 in each of the three
                    // plays.
                    engine::SharedRandom() =
                        engine::RandomSource(luck + static_cast<std::uint64_t>(engine::Time().frame));
                })
                .AddTo(life);
            const auto boss = host.boss->Get<BossCustomizableBehaviour>();
            boss->CurrentState().Subscribe([&](BehaviourState state) { tell(std::string(Name(state))); }).AddTo(life);
            host.OnMotion(tell);
        }
        fight.team.Each([](EnemyCourse&) { StrikeNobody(); });  // that he would miss
        fight.Pass(20);
        if (guest == Guest::Leaves) fight.team.rooms.members[1]->client.Leave();
        for (int round = 0; round < 3; ++round) {
            // A guest who lags misses 8 seconds and then gets 8 seconds with the host, three times
            // over. The last stretch is a common one, so he must have caught up when both are
            // compared.
            fight.Pass(8, guest != Guest::Lags);
            fight.Pass(8);
        }
        if (guest != Guest::Leaves) {
            EXPECT_EQ(host.Current(), fight.fights[1]->Current());
            EXPECT_NEAR(host.Place().z, fight.fights[1]->Place().z, 0.01f);
        }
        return story;
    };
    bool isSame = false;
    // Tries the lucks 0, 1'000'000 and 2'000'000 and stops at the first with which all three
    // stories agree. The wide step keeps the numbers of one try apart from those of the next.
    for (; luck < 3'000'000 && !isSame; luck += 1'000'000) {
        const auto story = play(Guest::Stays);
        EXPECT_GT(story.size(), 40u);
        isSame = story == play(Guest::Lags) && story == play(Guest::Leaves);
    }
    EXPECT_TRUE(isSame);
}

// Whoever tells by himself what is coming turns the ground red late. It is still in time.
TEST(BossFights, GroundIsRedLongEnoughToLeaveIt)
{
    for (const std::string id : {"EMY9006001", "EMY9008001"}) {
        WatchedCourse course;
        const Fight fight(course, id);
        // How long the party has been warned without a break, and the shortest such time at a hit.
        // The 10 means that no hit has been counted yet.
        float red = 0, shortest = 10;
        bool isTooLate = false;  // to flee: one could have stopped it
        // Stays true until his next motion, so hits that belong to this one are left out.
        fight.OnMotion([&isTooLate](const std::string& motion) { isTooLate = motion == "wont"; });
        engine::EveryPhysicsStep()
            .Subscribe([&red](engine::Unit) {
                const bool isRed = IsPartyWarned();
                // A single step without a warning sets the time back to 0. A hit out of nowhere is
                // thus counted with 0 and fails the test.
                red = isRed ? red + engine::physicsStep : 0;
            })
            .AddTo(course);
        course.Run()
            .Events.DamageEvent
            .Subscribe([&](const InGameEvents::DamageEventParam&) {
                const bool isFollowed = !course.World().FindAll<TrackingDebuffObject>().empty();  // one sees that come
                if (!isFollowed && !isTooLate) shortest = std::min(shortest, red);
            })
            .AddTo(course);
        for (int second = 0; second < 90; ++second) {
            Refill();
            course.Pass(1s);
        }
        EXPECT_GE(shortest, 0.55f) << id;
        EXPECT_LT(shortest, 10) << id << " strikes nobody";
    }
}

TEST(BossFights, WhoNeverGetsAngryTellsItWhenTheDisplayKnowsHim)
{
    EnemyCourse course;
    course.Begin();
    course.Run().StopStage();
    const auto boss = course.Put("EMY9004001", 24, 1, true);
    int told = 0;
    // Subscribed after he is put on the course but before the battle starts, so the one event
    // counted is the one that comes with StartBattle.
    course.Run().Events.OffAngerGageEvent.Subscribe([&](engine::Unit) { ++told; }).AddTo(course);
    boss->StartBattle();
    EXPECT_EQ(told, 1);
}

// He comes along ahead of the party, and there may be nothing under him.
TEST(BossFights, AHoleInTheWayTakesNobodyAway)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9002001");
    // Forty units down is far below the road. Within a second he has to be back near its height,
    // and alive.
    fight.boss->Get<engine::Body>()->PlaceAt(fight.Place() - engine::Vector3{0, 40, 0});
    course.Pass(1s);
    EXPECT_FALSE(fight.boss->IsDead());
    EXPECT_GT(fight.Place().y, -1);
}

// The road runs on while a lesson holds the first rush back.
TEST(BossFights, NeverFallsBackOntoThePartyThatWaitsForItsRush)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9002001");
    for (int i = 0; i < 400 && !fight.AreShieldsUp(); ++i) course.Pass(0.1s);
    fight.BreakShields();
    for (int i = 0; i < 100 && fight.Current() != BehaviourState::Stun; ++i) course.Pass(0.1s);
    ASSERT_EQ(fight.Current(), BehaviourState::Stun);
    // Lets the road run again while he lies stunned. If he stayed behind on it, the party would
    // reach him during these two seconds.
    course.Run().RunStage();
    course.Pass(2s);
    ASSERT_EQ(fight.Current(), BehaviourState::Stun);
    EXPECT_GT(fight.Place().z, course.Run().MyPlayer()->Place().WorldPosition().z + 4);
}

// The white light at the end of a rush hides how he got there.
TEST(BossFights, ComesToAfterARushWhereHeGoesOn)
{
    struct Case {
        const char* id;
        bool isAngry;
        BehaviourState next;
    };
    using enum BehaviourState;
    // EMY9003001 stands here twice: calm he withdraws after the rush, angry he rages. For the
    // others the angry way is tested.
    for (const auto& [id, isAngry, next] : {Case{"EMY9002001", true, Anger}, Case{"EMY9003001", false, Outrange},
                                            Case{"EMY9003001", true, Anger}, Case{"EMY9008001", true, Anger}}) {
        SCOPED_TRACE(engine::Format("{0} {1}", id, isAngry));
        WatchedCourse course;
        const Fight fight(course, id);
        for (int i = 0; i < 400 && !fight.AreShieldsUp(); ++i) course.Pass(0.1s);
        ASSERT_TRUE(fight.AreShieldsUp());
        float anger = 0;
        EnemyCourse::Run().Events.AngerValueUpdateEvent.Subscribe([&](float rate) { anger = rate; }).AddTo(course);
        const int blow = fight.boss->GetMaxHP() / 100;
        // The frame after each blow gives the new anger time to be told, since the loop reads it
        // from the event. Half a bar ends it, and for a calm case it doesn't run at all.
        for (int i = 0; isAngry && i < 30 && anger < 0.5f; ++i) fight.boss->ForceDamage(blow), course.Frame();
        int ends = 0;
        EnemyCourse::Run().Events.EndRushAttack.Subscribe([&](engine::Unit) { ++ends; }).AddTo(course);
        fight.BreakShields();
        for (int i = 0; i < 300 && ends == 0; ++i) course.Pass(0.1s);
        ASSERT_EQ(ends, 1);
        course.Pass(0.1s);
        // Taken a tenth of a second after the end of the rush. Any jump has to be over by then; in
        // the 0.9 seconds that follow he may move by 0.6 at most, though his state changes.
        const float at = fight.Place().z;
        course.Pass(0.9s);
        EXPECT_EQ(fight.Current(), next);
        EXPECT_NEAR(fight.Place().z, at, 0.6f);
    }
}

TEST(BossFights, WhatIsLeftOfHisShieldsIsToldOnceWhenBlowsTakeNoMore)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9009003");
    auto& boss = fight.Behaviour();
    for (int i = 0; i < 300 && !fight.AreShieldsUp(); ++i) course.Pass(0.1s);
    fight.Shields().front()->ForceAddValue(10000);
    course.Pass(0.1s);
    // A broken shield alone tells nothing; that waits until his life is down to the least.
    EXPECT_EQ(boss.Shields().Told(), 0);
    fight.boss->ForceDamage(fight.boss->HP() - boss.LeastLife());
    course.Pass(0.1s);
    // The front shield is broken already, so the others are told: with three shields it is 2.
    EXPECT_EQ(boss.Shields().Told(), static_cast<int>(fight.Shields().size()) - 1);
    course.Pass(2s);
    EXPECT_TRUE(boss.IsAtLeast());
    // He is still at his least life, yet nothing is told any more, so it isn't repeated for as
    // long as that lasts.
    EXPECT_EQ(boss.Shields().Told(), 0);
}
