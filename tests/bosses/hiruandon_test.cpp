#include "engine/scenery/environment.h"
#include "engine/scenery/world_text.h"
#include "game/bosses/hiruandon/shine_action.h"
#include "game/enemies/attacks/flying_attack.h"
#include "game/enemies/attacks/line_attack_object.h"
#include "tests/bosses/fight.h"

// ヒルアンドン, the anglerfish who has a lamp.

// What an anglerfish sends along the lanes from afar never comes where his lamp shines, and that is beside the party.
TEST(BossFights, AnAnglerfishSendsNothingIntoHisLight)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9010001");
    const auto laneOf = [](const auto& thing) { return LaneAt(thing->Place().WorldPosition().x); };
    std::set<int> struck;
    bool wasComing = false;
    int volleys = 0;
    for (int i = 0; i < 3000 && struck.size() < 4; ++i) {
        Refill();
        course.Pass(0.1s);
        auto coming = course.World().FindAll<ShotAttackObject>(false);
        const auto lights = course.World().FindAll<LampLight>(false);
        const float feet = course.Run().MyPlayer()->Place().WorldPosition().z;
        std::erase_if(coming, [feet](const auto& shot) { return shot->Place().WorldPosition().z < feet; });
        if (wasComing && coming.empty()) ++volleys;
        StandOn(volleys % 4);
        for (const auto& shot : coming) {
            struck.insert(laneOf(shot));
            for (const auto& light : lights) ASSERT_NE(laneOf(shot), laneOf(light));
        }
        if (!coming.empty() && !std::exchange(wasComing, true)) {
            ASSERT_EQ(lights.size(), 1u);
            EXPECT_EQ(std::abs(laneOf(lights.front()) - course.Run().MyPlayer()->CurrentLaneIndex()), 1);
        }
        wasComing = !coming.empty();
    }
    EXPECT_EQ(struck.size(), 4u);
}

// Whoever goes along with his light to the end is given one. Who stays behind isn't, and the second walk hurries.
TEST(BossFights, AnAnglerfishThanksWhoWalksWithHim)
{
    for (const bool walks : {true, false}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9010001");
        const auto dark = fight.boss->Self().Find("Stroll/Dark");
        bool wasDark = false, isThanked = false;
        std::vector<int> lengths;  // in tenths of a second
        for (int i = 0; i < 3000 && lengths.size() < 3; ++i) {
            Refill();
            for (const auto& light : course.World().FindAll<LampLight>(false)) {
                const int lane = LaneAt(light->Place().WorldPosition().x);
                StandOn(walks ? lane : (lane + 2) % 4);
            }
            if (dark->IsActive() && !std::exchange(wasDark, true)) lengths.push_back(0);
            wasDark = dark->IsActive();
            if (wasDark) ++lengths.back();
            course.Pass(0.1s);
            isThanked |= std::ranges::any_of(course.World().FindAll<EnemyAttackable>(false),
                                             [](const auto& gift) { return gift->Self().Name() == "OwnLight"; });
        }
        EXPECT_EQ(isThanked, walks);
        ASSERT_EQ(lengths.size(), 3u);
        EXPECT_LT(lengths[1], lengths[0]);
    }
}

// His lamp tells where he won't strike, whatever he is about to do, also while it moves on, and when he has lost it.
// When he dives with it one sees where he comes up. Only his great attack takes all of the ground.
TEST(BossFights, WhoStaysInAnAnglerfishsLightIsSafe)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9010001");
    for (const auto& other : course.World().FindAll<EnemyController>()) {
        if (other != fight.boss) other->Self().SetActive(false);
    }
    std::set<int> lanes;
    int hits = 0, finds = 0;
    course.Run()
        .Events.DamageEvent
        .Subscribe([&](const InGameEvents::DamageEventParam& hit) {
            hits += hit.Damage > 0 && fight.Current() != BehaviourState::Anger;
        })
        .AddTo(course);
    for (int i = 0; i < 1500; ++i) {
        Refill();
        for (const auto& light : course.World().FindAll<LampLight>(false)) {
            const int lane = LaneAt(light->Place().WorldPosition().x);
            lanes.insert(lane);
            StandOn(lane);
            const bool isLed = fight.boss->Self().Find("Stroll/Dark")->IsActive();
            if (!isLed) EXPECT_NEAR(light->Lamp.x, light->Place().WorldPosition().x, 0.5f) << "it hangs over its lane";
        }
        const auto party = course.Run().MyPlayer();
        const bool dives = fight.boss->Self().Find("Seek/Fin")->IsActive();
        if (dives && IsPartyWarned()) {
            StandOn((party->CurrentLaneIndex() + 2) % 4);
            ++finds;
        }
        course.Pass(0.1s);
    }
    EXPECT_EQ(lanes.size(), 4u) << "he shines everywhere in time";
    EXPECT_GT(finds, 0) << "he comes after whoever is there";
    EXPECT_EQ(hits, 0);
}

// When his life is nearly gone his lamp is out before he bites, and he dives among his shields, too.
TEST(BossFights, AnAnglerfishInNeedAsksOneToRememberHisLight)
{
    for (const bool isWeak : {false, true}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9010001");
        if (isWeak) fight.boss->ForceDamage(fight.boss->HP() * 3 / 4);
        const auto& self = fight.boss->Self();
        const auto stroll = self.Find("Stroll/Dark"), fin = self.Find("Seek/Fin");
        bool divesNear = false;
        int lit = 0, unlit = 0;
        for (int i = 0; i < 600; ++i) {
            Refill();
            course.Pass(0.1s);
            divesNear |= fight.Current() == BehaviourState::Infight && fin->IsActive();
            const bool bites =
                std::ranges::any_of(course.World().FindAll<LineAttackObject>(false), [](const auto& one) {
                    const auto mark = one->Self().template GetInChildren<WarningArea>(false);
                    return one->Self().Name() == "Jaws" && mark && !mark->IsStruck;
                });
            if (bites && !stroll->IsActive()) ++(course.World().FindAll<LampLight>(false).empty() ? unlit : lit);
        }
        EXPECT_GT(lit, 0);
        EXPECT_EQ(unlit > 0, isWeak);
        EXPECT_EQ(divesNear, isWeak);
    }
}

// First one sees where it is safe, and only then what is in the dark, also when one knows him.
TEST(BossFights, AnAnglerfishsLightIsThereBeforeAnyEyes)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9010001");
    bool wasSeen = false;
    int times = 0;
    for (int i = 0; i < 3000; ++i) {
        Refill();
        course.Pass(0.02s);
        const bool isSeen = std::ranges::any_of(course.World().FindAll<LineAttackObject>(false), [](const auto& one) {
            return one->Self().Name() == "Jaws" && one->Self().Find("Jaw")->IsActive();
        });
        if (isSeen && !std::exchange(wasSeen, true)) {
            EXPECT_FALSE(course.World().FindAll<LampLight>(false).empty()) << times;
            ++times;
        }
        wasSeen = isSeen;
    }
    EXPECT_GT(times, 4);
}

// In the dark he finds whoever stands still, and by that loses his lamp. He can be led to it: it rolls away, and
// whoever goes along with it gets a light as thanks. From then on he has lost it already. Until he has it blows are in
// vain, and then each counts more.
TEST(BossFights, AnAnglerfishIsLedToHisLamp)
{
    for (const bool leads : {true, false}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9010001");
        const auto lamp = fight.boss->Self().Find("Seek/LostLamp");
        const auto found = fight.boss->Self().Find("Seek/Found");
        for (const bool isFirst : {true, false}) {
            fight.Play("Seek");
            std::set<int> places;
            bool wasFound = false, strikes = false;
            std::set<std::int32_t> first;
            float most = 0;
            for (int i = 0; i < 120; ++i) {
                if (lamp->IsActive()) EXPECT_EQ(fight.Behaviour().Shields().BlowsCount(), 0);
                most = std::max(most, fight.Behaviour().Shields().BlowsCount());
                if (lamp->IsActive()) {
                    const int lane = LaneAt(lamp->place.WorldPosition().x);
                    places.insert(lane);
                    StandOn(leads ? lane : lane ^ 1);
                }
                Refill();
                course.Pass(0.1s);
                wasFound |= found->IsActive();
                for (const auto& rise : course.World().FindAll<LineAttackObject>(false)) {
                    if (rise->Self().Name() != "Surfacing") continue;
                    strikes = true;
                    if (places.empty()) first.insert(rise->Self().InstanceID());
                    const auto mark = rise->Self().GetInChildren<WarningArea>();
                    if (!lamp->IsActive() || !mark || !mark->Self().IsActive()) continue;
                    const float away = mark->Place().WorldPosition().x - lamp->place.WorldPosition().x;
                    EXPECT_GT(std::abs(away), mark->Width / 2) << "nobody is struck in the light";
                }
            }
            EXPECT_GT(places.size(), leads ? 1u : 0u) << "it rolls away from him";
            EXPECT_EQ(wasFound, leads);
            EXPECT_EQ(most > 1, leads);
            EXPECT_GT(fight.Behaviour().Shields().BlowsCount(), 0);
            EXPECT_EQ(strikes, isFirst || !leads);
            EXPECT_EQ(first.size(), isFirst ? 1u : 0u) << "later he has lost it already";
        }
    }
}

// What juts out swims where he will bite, on that side of somebody which is away from the light.
TEST(BossFights, AnAnglerfishsFinDoesNotLie)
{
    for (const int stays : {0, 1, 2, 3}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9010001");
        fight.WaitForPlay();
        const auto lamp = fight.boss->Self().Find("Seek/LostLamp"), fin = fight.boss->Self().Find("Seek/BareFin");
        StandOn(stays);
        int bites = 0;
        for (const bool isFirst : {true, false}) {
            fight.Play("Seek");
            for (int i = 0; i < 140; ++i) {
                Refill();
                course.Pass(0.1s);
                const auto marks = course.World().FindAll<WarningArea>(false);
                if (isFirst || !lamp->IsActive() || !fin->IsActive() || marks.empty()) continue;
                const float at = fin->place.WorldPosition().x, red = marks.front()->Place().WorldPosition().x;
                EXPECT_LT(std::abs(at - red), LaneWidth) << stays;
                EXPECT_GT(std::abs(at - lamp->place.WorldPosition().x), 0.9f * LaneWidth) << stays;
                ++bites;
            }
        }
        EXPECT_GT(bites, 10) << "there is time to read it";
    }
}

// From his great dive on he is below, until he has looked for somebody.
TEST(BossFights, AnAnglerfishWhoHasDivedThroughThePartyStaysInTheDark)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9010001");
    const auto wave = fight.boss->Self().Find("AttackSpecial/Attackable");
    const auto seeks = fight.boss->Self().Find("Seek/Dark");
    const auto& body = fight.boss->MotionController()->Place();
    const_cast<Models::BossEnemy&>(*fight.boss->Emy()->BossInfo).AngerMaxValue = 1;
    while (!fight.AreShieldsUp()) course.Pass(0.1s);
    fight.boss->ForceDamage(fight.boss->GetMaxHP() / 100);
    bool wasStruck = false;
    for (int i = 0; i < 900 && !(wasStruck && seeks->IsActive()); ++i) {
        Refill();
        course.Pass(0.1s);
        if (wasStruck && !wave->IsActive()) {
            EXPECT_LT(body.position.y, -5);
            EXPECT_EQ(engine::Environment::Current().Sky, "sky_pitch");
        }
        wasStruck |= wave->IsActive();
    }
    EXPECT_TRUE(seeks->IsActive());
    while (fight.Current() == BehaviourState::Anger) {
        Refill();
        course.Pass(0.1s);
    }
    EXPECT_EQ(body.position.y, 0);
}

// What he says when he comes up is true: he has found only who is hit.
TEST(BossFights, AnAnglerfishKnowsWhetherHeHasFoundSomebody)
{
    for (const bool flees : {true, false}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9010001");
        const auto fin = fight.boss->Self().Find("Seek/Fin");
        const auto party = course.Run().MyPlayer();
        fight.Play("Seek");
        std::string said;
        for (int i = 0; i < 60 && said.empty(); ++i) {
            if (flees && IsPartyWarned()) StandOn((party->CurrentLaneIndex() + 2) % 4);
            course.Pass(0.1s);
            for (const auto& rise : course.World().FindAll<LineAttackObject>(false)) {
                const auto word = rise->GetInChildren<WorldText>(false);
                if (rise->Self().Name() == "Surfacing" && word) said = word->Text;
            }
        }
        EXPECT_FALSE(fin->IsActive());
        EXPECT_EQ(said, flees ? "あれ？" : "いた！");
    }
}

// Wherever one stands when he comes up, it is one step to where he doesn't bite.
TEST(BossFights, NobodyIsCorneredByAnAnglerfish)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9010001");
    fight.WaitForPlayNear(course);
    fight.boss->ForceDamage(fight.boss->HP() * 2 / 3);
    for (const int lane : {0, 1, 2, 3}) {
        course.Pass(5s);
        StandOn(lane);
        fight.Play("Seek");
        std::set<int> struck;
        for (int i = 0; i < 100 && struck.empty(); ++i) {
            Refill();
            course.Pass(0.05s);
            for (int other = 0; other < 4; ++other) {
                auto feet = course.Run().MyPlayer()->Place().WorldPosition();
                feet.x = LaneWidth * (static_cast<float>(other) - 1.5f);
                if (ShowsDanger(feet)) struck.insert(other);
            }
        }
        EXPECT_TRUE(struck.contains(lane)) << lane;
        const bool isLeftFree = lane > 0 && !struck.contains(lane - 1);
        EXPECT_TRUE(isLeftFree || (lane < 3 && !struck.contains(lane + 1))) << lane;
        course.Pass(5s);
    }
}
