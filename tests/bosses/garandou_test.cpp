/*
 * Fights the bell in simulated time and checks that what he announces, by hummed notes, red ground
 * or his pose, is what then strikes. A test sets up a course and a Fight on it, mostly starts an
 * attack by name with Play, steps time with Pass and looks at the world between steps. His songs
 * are read from motions: "tell_l" adds an l to what was told, "ring_l" to what was rung. RedLanes
 * gives the ground as text; l, m, r and o mean "01", "12", "23" and "03". Much depends on whether
 * he plays something for the first time, so the order of Play calls matters.
 */
#include <map>

#include "engine/scenery/world_sprite.h"
#include "game/enemies/attacks/flying_attack.h"
#include "tests/bosses/fight.h"

// ガランドウ, the bell who sings what he rings.

namespace {

// Which lanes are red there, from the left; all, or without those that are being struck.
std::string RedLanes(float z, bool withStruck = true)
{
    // Lanes are added in ascending order, so outer lanes always read "03", never "30", and the
    // result can be compared as text or used as a map key. Empty means that nothing is red at this
    // depth.
    std::string lanes;
    for (int lane = 0; lane < 4; ++lane) {
        // Centres lie at -1.5, -0.5, 0.5 and 1.5 lane widths.
        const float x = (static_cast<float>(lane) - 1.5f) * LaneWidth;
        const bool isRed =
            std::ranges::any_of(engine::World::Current().FindAll<WarningArea>(false), [&](const auto& area) {
                const auto from = area->Place().WorldPosition();
                // Only a lane's centre is tested, so one wide area can redden several lanes, while
                // one that ends exactly on a centre doesn't count there. In depth it reaches from
                // Before in front of its place to Length beyond it.
                return (withStruck || !area->IsStruck) && std::abs(from.x - x) < area->Width / 2 &&
                       z > from.z - area->Before && z < from.z + area->Length;
            });
        if (isRed) lanes += std::to_string(lane);
    }
    return lanes;
}

}

TEST(BossFights, WhatHillsAnswerComesBackFromBehind)
{
    // Filled by the run without a leap, which has to come first: the run with one leap measures
    // the echo against it.
    int ofWave = 0;
    for (const int leaps : {0, 1, 2}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9002001");
        fight.Play("Special");
        const auto lost = [&] { return course.Run().MaxHp.Value() - course.Run().Hp.Value(); };
        course.Pass(1.8s);
        if (leaps > 0) course.Run().Events.JumpEvent.OnNext();
        course.Pass(1.2s);
        if (leaps == 0) {
            // Nobody leapt, so this is the full cost of the wave, and there is nothing more to
            // learn from this run.
            ofWave = lost();
            continue;
        }
        EXPECT_EQ(lost(), 0);
        const auto feet = course.Run().MyPlayer()->Place().WorldPosition();
        EXPECT_TRUE(ShowsDanger(feet));
        const auto& echo = *fight.boss->Self().Find("Actions/Special/Echo");
        // Waits at most two seconds for the echo to come within two units behind the feet, so that
        // the second leap is timed by its position and not by the clock.
        for (int i = 0; i < 100 && !(echo.IsActive() && echo.place.WorldPosition().z > feet.z - 2); ++i) {
            course.Pass(0.02s);
        }
        if (leaps > 1) course.Run().Events.JumpEvent.OnNext();
        course.Pass(1s);
        EXPECT_EQ(lost() > 0, leaps == 1);
        // Only the run with one leap goes on, for it alone was hit by the echo and has a cost to
        // compare.
        if (leaps > 1) continue;
        EXPECT_LT(2 * lost(), ofWave) << "an echo is a joke";
        course.Pass(2s);
        fight.Play("Special");
        int echoes = 0;
        bool wasHeard = false;
        for (int i = 0; i < 100; ++i) {
            course.Pass(0.1s);
            // Counts beginnings, not samples: an echo that stays active for five steps adds one,
            // and the next adds another only after a step without any.
            echoes += echo.IsActive() && !wasHeard;
            wasHeard = echo.IsActive();
        }
        EXPECT_EQ(echoes, 2) << "the second time they answer twice";
    }
}

TEST(BossFights, ABellRingsWhereItHasToldAndInThatOrder)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9002001");
    std::string told, rung;
    int melodies = 0;
    fight.OnMotion([&](const std::string& motion) {
        EXPECT_NE(motion, "ring") << "he hums first, also from afar";
        if (motion.starts_with("tell_")) {
            // The first note hummed after a ring begins a new song, so both records start afresh
            // here and nowhere else.
            if (!rung.empty()) told.clear(), rung.clear();
            told += motion.back();
        } else if (motion == "turn") {
            // From here on told holds the order in which he must ring: "lmr" becomes "rml", and
            // the first ring has to be r.
            std::ranges::reverse(told);
        } else if (motion.starts_with("ring_")) {
            rung += motion.back();
            EXPECT_TRUE(told.starts_with(rung)) << told << ", " << rung;
            // True only with the last ring of a song, as rung is a shorter prefix until then.
            melodies += told == rung;
        }
    });
    std::set<char> sides, lit;
    // Ends as soon as four melodies are complete and two kinds of side were seen, at the latest
    // after 75 seconds.
    for (int i = 0; i < 1500 && (melodies < 4 || sides.size() < 2); ++i) {
        Refill();
        course.Pass(0.05s);
        for (const auto& light : course.World().FindAll<Beam>(false)) {
            if (light->Self().Name() != "There" || fight.Current() != BehaviourState::Infight) continue;
            const auto [x, y, z] = light->Place().WorldPosition();
            EXPECT_GT(z, -5) << "what begins farther behind the party isn't drawn";
            EXPECT_LT(z, 0) << "it doesn't reach the party";
            lit.insert(x < -1 ? 'l' : x > 1 ? 'r' : 'm');
        }
        // Before the first ring of a song there is no last letter to compare with.
        if (rung.empty() || fight.Current() != BehaviourState::Infight) continue;
        for (const auto& ring : course.World().FindAll<ShotAttackObject>(false)) {
            const auto [x, y, z] = ring->Place().WorldPosition();
            if (z < 4) continue;  // the one before it
            const char both = std::abs(x) < LaneWidth ? 'm' : 'o';
            // One shot can't tell a pair from a half, so the last ring decides which reading is
            // tried. At 1.5 lane widths it passes as r or o; after "ring_m" it would read as r and
            // fail.
            const char side = rung.back() == both ? both : x < 0 ? 'l' : 'r';
            EXPECT_EQ(side, rung.back()) << "after " << told;
            sides.insert(side);
        }
    }
    EXPECT_GE(melodies, 4);
    EXPECT_GE(sides.size(), 2u);
    EXPECT_TRUE(lit.contains('l') && lit.contains('r'));
}

// Whoever hears one again has to turn it round as he does.
TEST(BossFights, NoSongOfABellIsDancedTwice)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9002001");
    fight.WaitForPlay();
    std::string told, rung;
    fight.OnMotion([&](const std::string& motion) {
        if (motion.starts_with("tell_")) told += motion.back();
        if (motion.starts_with("ring_")) rung += motion.back();
    });
    for (const std::string song : {"Toll", "LongToll"}) {
        // Empty for each song, so the first humming counts as new, and the two songs are never
        // compared with each other.
        std::string before;
        for (const bool isAgain : {false, true, false, true}) {
            told.clear(), rung.clear();
            fight.Play(song);
            course.Pass(9s);
            EXPECT_EQ(told == before, isAgain) << song;
            // Kept as it was hummed, before the line below may reverse it. The next round compares
            // humming with humming, though the ringing of a repeated song runs backwards.
            before = told;
            if (isAgain) std::ranges::reverse(told);
            EXPECT_EQ(rung, told) << song;
        }
    }
}

// The first time notes lie on each lane that he has hummed, until the ground says it itself.
TEST(BossFights, WhatABellHumsLiesThereUntilItIsRed)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9002001");
    fight.WaitForPlay();
    fight.boss->LaneMovement()->ForceMove(course.Run().BasePosition() + 8.5f);  // where he sings
    const auto notes = [&] {
        std::vector<engine::Vector3> lying;
        for (const auto& sprite : course.World().FindAll<engine::WorldSprite>(false)) {
            if (sprite->Picture == "run/note.svg") lying.push_back(sprite->Place().WorldPosition());
        }
        return lying;
    };
    // The order is part of the test: a song is known once it has been played here, and knowing
    // "Toll" doesn't make "LongToll" known.
    for (const auto& [song, isKnown] : {std::pair("Toll", false), std::pair("Toll", true), std::pair("LongToll", false),
                                        std::pair("LongToll", true)}) {
        fight.Play(song);
        std::set<int> lanes;
        for (int i = 0; i < 140; ++i) {
            course.Pass(0.05s);
            for (const auto& place : notes()) {
                const int lane = LaneAt(place.x);
                // Checked at each step for every note still lying, so a note that outlasts the
                // beginning of the red on its lane fails at once.
                EXPECT_EQ(RedLanes(3).find(std::to_string(lane)), std::string::npos) << song;
                lanes.insert(lane);
            }
        }
        // Over a new song notes must have lain on all four lanes at some time; over a known one on
        // none.
        EXPECT_EQ(lanes, isKnown ? std::set<int>() : std::set({0, 1, 2, 3}));
        EXPECT_TRUE(notes().empty());
    }
}

TEST(BossFights, ASongOfFourAlsoRingsOnBothSidesAtOnce)
{
    EnemyCourse course;
    course.Begin();
    LiveLong();
    const Fight fight(course, "EMY9002001");
    fight.WaitForPlay();
    fight.Play("WholeToll");
    std::set<std::string> red;
    for (int i = 0; i < 160; ++i) {
        course.Pass(0.05s);
        red.insert(RedLanes(3));
    }
    // The set forgets order and repeats but keeps each picture ever seen. Two beats that overlap
    // would add one such as "012", so this also shows that they stay apart.
    EXPECT_EQ(red, (std::set<std::string>{"", "01", "12", "23", "03"}));
}

// A whole song forgotten would cost all of one's life. Three notes are new the first time: then none of them is heavy.
TEST(BossFights, OnlyTheLastBeatOfALongSongIsHeavy)
{
    for (const auto& [song, beats, isHeavy] : {std::tuple("LongToll", 3, false), {"WholeToll", 4, true}}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9002001");
        fight.WaitForPlay();
        fight.boss->LaneMovement()->ForceMove(course.Run().BasePosition() + 8.5f);  // where he sings
        std::vector<int> costs;
        course.Run()
            .Events.DamageEvent
            .Subscribe([&](const InGameEvents::DamageEventParam& hit) {
                if (hit.Damage > 0) costs.push_back(hit.Damage);
            })
            .AddTo(course);
        fight.Play(song);
        std::string before;
        for (int i = 0, beat = 0; i < 160; ++i) {
            Refill();
            const auto red = RedLanes(3);
            // A beat begins when the red lanes change to something that isn't empty. Because
            // before also takes the empty gaps, the same pair struck twice in a row counts as two
            // beats.
            if (!red.empty() && red != before) ++beat;
            before = red;
            const bool fails = beat == 1 || beat == beats;  // who has just been hit is safe
            // On the first and last beat one stands in the red, otherwise on the leftmost free
            // lane: for "01" that is 2, for "12" it is 0.
            if (!red.empty())
                StandOn(fails ? red.front() - '0' : static_cast<int>(std::string("0123").find_first_not_of(red)));
            course.Pass(0.05s);
        }
        // Exactly the two intended hits: one more would mean that a beat between them also struck,
        // and the comparison below would use the wrong ones.
        ASSERT_EQ(costs.size(), 2u);
        EXPECT_EQ(costs.back() > 1.5f * static_cast<float>(costs.front()), isHeavy) << song;
    }
}

// Whoever remembers a song of three wants to be asked for all of it: in order, or from the back if he turns round.
TEST(BossFights, NothingCutsOffABellsSong)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9002003");
    std::string told, rung;
    bool hasTurned = false;
    fight.OnMotion([&](const std::string& motion) {
        if (motion.starts_with("tell_")) {
            if (!rung.empty()) told.clear(), rung.clear();
            // Has to follow the clearing above, which makes told empty at a new song; a turn in
            // the song before is forgotten only then.
            if (told.empty()) hasTurned = false;
            told += motion.back();
        }
        if (motion.starts_with("ring_")) rung += motion.back();
        hasTurned |= motion == "turn";
    });
    // Meetings go on until he has been seen both with and without a turn, for he chooses himself;
    // after twelve the test gives up and fails.
    std::set<bool> ways;
    for (int meeting = 0; meeting < 12 && ways.size() < 2; ++meeting) {
        while (!fight.Shields().front()->IsShown()) course.Pass(0.1s);
        // Skips his opening song: rung fills with it and is emptied by the first note of the next
        // one, and that is the song under test.
        told.clear(), rung.clear();
        while (rung.empty()) course.Pass(0.1s);
        while (!rung.empty()) course.Pass(0.1s);                   // his songs grow
        if (fight.Current() != BehaviourState::Infight) continue;  // he hums the next one from afar
        while (fight.Current() == BehaviourState::Infight) {
            Refill();
            // All three notes are told by now but not yet all rung, so this is where a rush could
            // cut him off.
            if (told.size() == 3) fight.BreakShields();  // not in the short one that he may begin with
            course.Pass(0.1s);
        }
        EXPECT_EQ(told.size(), 3u);
        // Here told keeps the hummed order even after a turn, so it is reversed only for the
        // comparison.
        if (hasTurned) std::ranges::reverse(told);
        EXPECT_EQ(rung, told);
        ways.insert(hasTurned);
    }
    EXPECT_EQ(ways.size(), 2u);
}

// Each melody strikes both halves, so that nobody can sleep through it.
TEST(BossFights, ABellThanksWhoHasListened)
{
    for (const bool listens : {false, true}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9002001");
        bool hasRung = false, isOver = false, isThanked = false, sulks = false;
        fight.OnMotion([&](const std::string& motion) {
            if (motion.empty() || isOver) return;
            const bool rings = motion.starts_with("ring_");
            // Lane 3 is free when l strikes "01"; lane 0 is free for m, "12", and r, "23".
            if (rings && listens) StandOn(motion == "ring_l" ? 3 : 0);
            isThanked |= motion == "heard";
            sulks |= motion == "missed";
            // Judged after the two lines above, so that the motion which ends the song is itself
            // still looked at, and before hasRung changes, so that a ring can't end its own song.
            // Idling between rings doesn't end it.
            isOver = hasRung && !rings && motion != "idle";
            hasRung |= rings;
        });
        for (int i = 0; i < 200 && !isOver; ++i) course.Pass(0.1s);
        EXPECT_TRUE(hasRung);
        EXPECT_EQ(isThanked, listens);
        EXPECT_EQ(sulks, !listens);
        std::set<float> lanes;  // where the way of what he gives is green
        for (int i = 0; i < 40; ++i) {
            course.Pass(0.03s);
            for (const auto& way : course.World().FindAll<Beam>(false)) {
                // Rounded to steps of 0.05, so that 1.49 and 1.51 both count as 1.5 and a slight
                // sway isn't taken for another lane.
                if (way->Self().Name() == "Way") lanes.insert(std::round(way->ShownAt().x * 20) / 20);
            }
        }
        EXPECT_EQ(lanes.size(), listens ? 1 : 0) << "it never leads to another lane first";
    }
}

// Nobody knows his first song yet, and gold looks like a present.
TEST(BossFights, ABellsFirstSongIsRedForLonger)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9002001");
    fight.WaitForPlay();
    const auto redFor = [&] {  // the shortest of its beats
        fight.Play("Toll");
        int left = 0, right = 0;
        for (int i = 0; i < 180; ++i) {
            course.Pass(0.05s);
            const auto red = RedLanes(3);
            left += red.starts_with('0');
            right += red.ends_with('3');
        }
        // Samples are 0.05 seconds apart: 30 on the left and 24 on the right give 1.2 seconds. The
        // smaller one counts, since a single short beat is enough to surprise somebody.
        return 0.05 * std::min(left, right);
    };
    const double first = redFor();
    EXPECT_GE(first, 1.1);
    // Calling it again plays the song a second time, and by then it is known. It has to be more
    // than 0.4 seconds shorter.
    EXPECT_LT(redFor(), first - 0.4);
}

// Whoever knows how to stop him has to look at his feet as well, until he has done it.
TEST(BossFights, LettersSlipFromABellTheSecondTime)
{
    enum class Way { Stands, Leaps, StopsHim };
    for (const auto way : {Way::Stands, Way::Leaps, Way::StopsHim}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9002001");
        fight.WaitForPlayAtShields(course);
        const auto spared = fight.Behaviour().Shields().SpareLast();  // else he would be stunned
        course.Pass(3s);                                              // what he has begun with passes
        Refill();
        const auto play = [&] {
            fight.Play("Stutter");
            course.Pass(2.5s);
            const auto red = RedLanes(3);
            if (way == Way::Leaps) course.Run().Events.JumpEvent.OnNext();
            if (way == Way::StopsHim && !red.empty()) fight.BreakShields();
            course.Pass(1s);
            // Without red nobody may be hurt, whatever they do. With it only standing still costs
            // life: a leap avoids the letters, and breaking his shields stops them.
            EXPECT_EQ(HasLostLife(), !red.empty() && way == Way::Stands);
            return red;
        };
        EXPECT_EQ(play(), "");
        course.Pass(6s);
        Refill();
        // Only the second stutter in the same fight reddens the ground, so both calls need the one
        // course.
        EXPECT_EQ(play(), "0123");
    }
}

// Over his head one sees what is still to come, also when he begins with its end.
TEST(BossFights, WhatABellHasHummedStaysInSightUntilItIsStruck)
{
    const std::map<std::string, const char*> notes{{"01", "l"}, {"12", "m"}, {"23", "r"}, {"03", "o"}};
    WatchedCourse course;
    const Fight fight(course, "EMY9002001");
    fight.WaitForPlay();
    const auto all = fight.boss->Self().Find("Actions/Notes")->Children();
    for (const bool turns : {false, true}) {
        fight.Play("LongToll");
        std::set<std::size_t> left;
        for (int i = 0; i < 110; ++i) {
            course.Pass(0.1s);
            std::vector<engine::Entity*> shown;
            std::ranges::copy_if(all, std::back_inserter(shown), &engine::Entity::IsActive);
            // Lanes being struck are left out because their note may already be gone; what remains
            // red belongs to the next note on show.
            const auto red = RedLanes(3, false);
            if (red.empty()) continue;
            left.insert(shown.size());
            ASSERT_FALSE(shown.empty());
            // Children keep the hummed order. After l, m, r the first beat is "01" and matches the
            // front; if he turns it is "23" and matches the back. Two beats at once, such as
            // "012", aren't in the map, and at would throw.
            EXPECT_TRUE((turns ? shown.back() : shown.front())->Find(notes.at(red))->IsActive()) << red;
        }
        // Seen before the third, second and last strike, so exactly one note goes with each.
        EXPECT_EQ(left, (std::set<std::size_t>{1, 2, 3}));
        EXPECT_TRUE(std::ranges::none_of(all, &engine::Entity::IsActive));
    }
}

// He draws breath, all of the ground is red, and one leaps.
TEST(BossFights, WhoLeapsIsAboveABellsCough)
{
    for (const auto* name : {"Throat", "Cough"}) {
        // No leap, an early one and a later one: both times must be good enough, so the moment for
        // leaping is at least that wide.
        for (const std::vector<double>& leaps : {std::vector<double>{}, {0.25}, {0.6}}) {
            WatchedCourse course;
            const Fight fight(course, "EMY9002001");
            fight.WaitForPlay();
            fight.Play(name);
            course.Pass(0.4s);
            EXPECT_EQ(RedLanes(3), "0123") << name;
            EXPECT_FALSE(HasLostLife()) << name;
            LeapAt(course, leaps, 1.2);
            EXPECT_EQ(HasLostLife(), leaps.empty()) << name;
        }
    }
}

// He counts what hasn't been struck off, not how often he has tried.
TEST(BossFights, ABellComparesHisCoughWithTheLastOne)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9002001");
    fight.WaitForPlayAtShields(course);
    const auto spared = fight.Behaviour().Shields().SpareLast();
    course.Pass(3s);  // what he has begun with passes
    const auto bubble = fight.boss->Self().Find("ActionPlayer/Nearly/Scene");
    struct {
        int strikesFor;  // tenths of a second
        const char* says;
    } const coughs[] = {{0, "Words"}, {10, "Nearer"}, {0, "Farther"}, {0, "Words"}};
    // Each row is judged against the one before, so the rows can't be reordered. The first has
    // nothing to compare with; ten strikes are nearer than none, none is farther than ten, and
    // none after none is neither.
    for (const auto& [strikesFor, says] : coughs) {
        fight.Play("Stutter");
        course.Pass(0.3s);
        for (const auto& hero : course.Run().MyPlayer()->AllCharacter()) {
            hero->Self().Find("AttackRangeParent/Front/AttackCollider")->layer = Layer::PlayerAttack;
        }
        for (int i = 0; i < strikesFor; ++i) {
            StrikeFirstShield(fight);
            course.Pass(0.1s);
        }
        StrikeNobody();
        for (int i = 0; i < 100 && !bubble->IsActive(); ++i) course.Pass(0.1s);
        EXPECT_TRUE(bubble->IsActive());
        for (const auto* words : {"Words", "Nearer", "Farther"}) {
            EXPECT_EQ(bubble->Find(words)->IsActive(), std::string_view(words) == says) << words;
        }
        // The bubble has to be gone before the next round, or its wait would end at once and read
        // the old words.
        course.Pass(2s);
    }
}

// Whoever strikes a bell that listens to himself has a second to see where that will end, and one step is enough.
TEST(BossFights, ABellsSoundLingersBelowWhoeverStrikesHim)
{
    struct {
        int lane, aside;
        const char *gathers, *leans;
    } const all[] = {
        {0, 1, "03", "lingers_o"}, {1, 2, "01", "lingers_l"}, {2, 1, "23", "lingers_r"}, {3, 2, "03", "lingers_o"}};
    // Each aside is the neighbouring lane that lies outside what gathers: from 1 one steps to 2,
    // as "01" will be struck.
    for (const auto& [lane, aside, gathers, leans] : all) {
        for (const bool stays : {true, false}) {
            WatchedCourse course;
            const Fight fight(course, "EMY9002001");
            fight.WaitForPlay();
            std::string last;
            fight.OnMotion([&last](const std::string& motion) { last = motion; });
            // Begins on the mirrored lane, so that a sound which remembered the start would gather
            // wrongly: for lane 1 it would be "23" instead of "01".
            StandOn(3 - lane);
            fight.Play("Linger");
            course.Pass(0.5s);
            EXPECT_EQ(fight.Behaviour().Shields().BlowsCount(), 2);
            StandOn(lane);  // he may be struck anywhere until it gathers
            course.Pass(0.6s);
            EXPECT_EQ(last, leans);
            std::set<char> lanes;
            for (const auto& omen : course.World().FindByTag("Omen")) {
                lanes.insert(static_cast<char>('0' + LaneAt(omen->place.WorldPosition().x)));
            }
            // The set drops omens that share a lane and sorts the rest, which makes the text
            // comparable with RedLanes.
            EXPECT_EQ(std::string(lanes.begin(), lanes.end()), gathers);
            course.Pass(0.85s);
            EXPECT_EQ(RedLanes(3), "") << "it isn't red yet";
            // Red must appear between 1.95 and 2.15 seconds after the start; whoever steps aside
            // does so only now.
            course.Pass(0.2s);
            EXPECT_EQ(RedLanes(3), gathers);
            if (!stays) StandOn(aside);
            course.Pass(0.7s);
            EXPECT_EQ(HasLostLife(), stays) << lane;
        }
    }
}

// No rush fells him before he has sung his whole song. So he isn't rushed again and again either.
TEST(BossFights, WhoKeepsHisBestIsntRushedInVain)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9002001");
    while (!fight.AreShieldsUp()) course.Pass(0.1s);
    // Takes him down to exactly the life that he keeps for now, where a rush could gain nothing.
    fight.boss->ForceDamage(fight.boss->HP() - fight.Behaviour().LeastLife());
    ASSERT_EQ(fight.boss->HP(), fight.Behaviour().LeastLife());
    for (int i = 0; i < 60; ++i) {
        Refill();
        course.Pass(0.1s);
    }
    EXPECT_FALSE(fight.states.contains(BehaviourState::Stun));
}

// Each song from afar has two notes.
TEST(BossFights, ABellPlaysAllThatHeKnowsFromAfarBeforeAnyOfItReturns)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9002001");
    int rust = 0, notes = 0;
    fight.OnMotion([&](const std::string& motion) {
        if (fight.Current() != BehaviourState::Outrange) return;
        rust += motion == "rust";
        notes += motion.starts_with("tell_");
        // With two notes to a song, rust and songs may be at most one apart. Rust, song, song
        // gives 2 - 4 = -2 and passes; a third song, or a second rust before any song, goes beyond
        // 2.
        EXPECT_LE(std::abs(2 * rust - notes), 2);
    });
    for (int i = 0; i < 4000 && rust < 5; ++i) {
        Refill();
        course.Pass(0.1s);
    }
    EXPECT_EQ(rust, 5);
}
