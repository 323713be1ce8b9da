/*
 * Checks the rules of the hidden object game as plain calculations, without a scene or a running
 * game: which candidates are chosen and in what order, what finds and misses are worth, and which
 * way things fly or circle. A selection is boiled down to a short string and a score to its
 * running totals, so that a whole outcome is compared at once. Times are passed in as milliseconds
 * instead of being read from a clock, which keeps the results repeatable.
 */
#include "viewer/games/hiddenobject/rules/EllipsePath.h"
#include "viewer/games/hiddenobject/rules/FlightPath.h"
#include "viewer/games/hiddenobject/rules/Scorer.h"
#include "viewer/games/hiddenobject/rules/Selection.h"

#include <gmock/gmock.h>

namespace tessarine::viewer::hidden {
namespace {

using namespace testing;

/// One letter for each candidate in the order given: Active, Queued, Shown, Hidden or Untouched. Then the finds needed.
std::string fates(std::vector<Candidate> candidates, const SelectionRules& rules) {
    // The verdicts name their candidates by index, so the index has to be the place in the list
    // for the letters to line up. One that a caller has set is overwritten.
    for (std::size_t i = 0; i < candidates.size(); ++i)
        candidates[i].index = i;
    Random random;
    const Selection selection = choose(candidates, rules, random);
    // A candidate that gets no verdict keeps its question mark and fails the comparison.
    std::string letters(candidates.size(), '?');
    // The letters stand in the order of the enumerators, so a change to that order has to be made
    // here too.
    for (const auto& [index, fate] : selection.verdicts)
        letters[index] = "AQSHU"[static_cast<int>(fate)];
    return letters + std::to_string(selection.needed);
}

TEST(Selection, GivesEachCandidateItsFate) {
    const std::vector<Candidate> five{
        {.text = 1}, {.text = 1}, {.text = 2}, {.text = 3, .kind = 1}, {.text = 1, .kind = 1}};
    // By kind the five form the groups {0, 1, 2} and {3, 4}, by text {0, 1, 4}, {2} and {3}. With
    // one active for each group, 3 wanted finds shrink to 2 by kind but stay 3 by text. Sharing
    // texts turns 1 wanted find into 3, as all with text 1 then count, unless the others are
    // hidden.
    const std::pair<SelectionRules, const char*> cases[] = {
        {{.wanted = 2}, "AASSS2"},
        {{.wanted = 9}, "AAAAA5"},
        {{.wanted = 0}, "SSSSS0"},
        {{.wanted = 2, .hidesOthers = true}, "AAHHH2"},
        {{.wanted = 4, .mostActive = 2}, "AAQQH4"},
        {{.wanted = 3, .mostOfOneGroup = 1}, "ASSAS2"},
        {{.wanted = 3, .mostOfOneGroup = 1, .groupsByText = true}, "AHAAS3"},
        {{.wanted = 2, .mostVisible = 3}, "AASHH2"},
        {{.wanted = 1, .sharesTexts = true}, "AASSA3"},
        {{.wanted = 1, .sharesTexts = true, .hidesOthers = true}, "AHHHH1"},
    };
    for (const auto& [rules, expected] : cases)
        EXPECT_EQ(fates(five, rules), expected);
}

TEST(Selection, TakesForcedSessionAndPreferredObjectsFirst) {
    EXPECT_EQ(fates({{}, {.forced = true}, {}}, {.wanted = 1}), "SAS1");
    // The candidate of session 3 is left untouched when session 2 is asked for. The one of session
    // 2 goes first, and the first without a session takes the second place.
    EXPECT_EQ(fates({{.session = 3}, {.session = 2}, {}, {}}, {.wanted = 2, .session = 2}), "UAAS2");
    const std::vector<Candidate> group{{}, {.preferred = true}};
    EXPECT_EQ(fates(group, {.wanted = 1, .preferenceWhileFilling = 1, .groupsByText = true}), "SA1");
    EXPECT_EQ(fates(group, {.wanted = 1, .preferenceWhenFull = 1, .groupsByText = true}), "AS1");
}

TEST(Selection, OrdersBySessionKindAndRarity) {
    std::vector<Candidate> candidates{{.index = 0, .text = 7, .kind = 2},
                                      {.index = 1, .text = 8, .kind = 1, .findCount = 1},
                                      {.index = 2, .text = 7, .kind = 1},
                                      {.index = 3, .text = 9, .kind = 5, .session = 1}};
    // Each call sorts the vector that the last call has left, so the expected order must follow
    // from the keys and not from the order that came in.
    const auto order = [&](const SelectionRules& rules) {
        Random random;
        orderCandidates(candidates, rules, random);
        std::string indices;
        for (const Candidate& each : candidates)
            indices += std::to_string(each.index);
        return indices;
    };
    // Kind decides first and then the lower find count: 2 and 1 are both of kind 1, but 1 has been
    // found once. Grouping by text pulls 0 up behind 2, because both have text 7.
    EXPECT_EQ(order({}), "2103");
    EXPECT_EQ(order({.session = 0}), "3210");
    EXPECT_EQ(order({.groupsByText = true}), "2013");
}

TEST(Selection, SpreadsTheFirstGroupsOverAllCornersOfTheScene) {
    for (std::uint32_t seed = 1; seed <= 20; ++seed) {
        std::vector<Candidate> candidates;
        // Both candidates of a text lie in the same third of the scene, since 12 is divisible by
        // 3: text 4 comes from i = 4 and i = 16, at x = 1004 and 1016. So the text modulo 3 tells
        // the corner.
        for (int i = 0; i < 24; ++i)
            candidates.push_back({.text = i % 12, .position = {static_cast<float>(i % 3 * 1000 + i), 0}});
        Random random(seed);
        orderCandidates(candidates, {.groupsByText = true, .spreads = true}, random);
        std::set<int> corners;
        for (std::size_t i = 0; i < 6; i += 2) {
            EXPECT_EQ(candidates[i].text, candidates[i + 1].text);
            corners.insert(candidates[i].text % 3);
        }
        EXPECT_EQ(corners.size(), 3U) << seed;
    }
}

TEST(Scorer, PaysCombosSpeedAndTheMultiplier) {
    const auto totals = [](const ScoreRules& rules, std::initializer_list<float> times) {
        Scorer scorer;
        scorer.rules = rules;
        std::vector<int> all;
        float last = 0;
        for (const float time : times) {
            // The times are absolute, while the decay needs the time since the last find. It has
            // to run before the find is scored, or the find would be paid with a multiplier that
            // has already lapsed.
            scorer.decayMultiplier(time - std::exchange(last, time));
            scorer.scoreFind(time);
            all.push_back(scorer.score().total);
        }
        return all;
    };
    // The totals fit 10 * n * (n + 1) for a combo of n finds: 60, 120 and 200 for 2, 3 and 4. The
    // pair after the long break adds nothing to the 200.
    EXPECT_THAT(totals({.comboGap = 500, .comboFactor = 10}, {0, 300, 600, 900, 2000, 2100}),
                ElementsAre(0, 60, 120, 200, 200, 200));
    // The bonus is 5, then 10 for the second quick find, and back to 5 after the gap of 1400.
    EXPECT_THAT(totals({.speedBonus = 5, .speedGap = 400, .speedBonusGrows = true}, {0, 300, 600, 2000}),
                ElementsAre(0, 5, 15, 20));
    // The finds pay 10, 20 and 30 with multipliers 1 to 3, and 10 again once 8800 ms have used up
    // both steps.
    EXPECT_THAT(totals({.perFind = 10, .multiplierSteps = 2, .multiplierStepTime = 1000}, {0, 100, 200, 9000}),
                ElementsAre(10, 30, 60, 70));
    EXPECT_THAT(totals({.perFind = INT_MAX}, {0, 1}), Each(INT_MAX));
}

TEST(Scorer, PenalisesOnlyAQuickSeriesAndThenEveryMiss) {
    Scorer scorer;
    scorer.rules = {.perFind = 100, .missesForPenalty = 3, .missSeriesTime = 2000, .penalty = 10};
    scorer.scoreFind(0);
    const auto missAfter = [&](float time) {
        scorer.advanceSeries(time);
        return scorer.scoreMiss();
    };
    // The third miss comes 3000 ms after the first, outside the series of 2000, so it costs
    // nothing and the count starts over. The next three lie within 1000 ms.
    EXPECT_FALSE(missAfter(0) || missAfter(1500) || missAfter(1500));
    EXPECT_FALSE(missAfter(0) || missAfter(500));
    EXPECT_TRUE(missAfter(500));
    EXPECT_EQ(scorer.score().total, 90);
    // Only the miss that completes the series is reported as true. Later ones still cost 10 each
    // although they return false.
    EXPECT_FALSE(missAfter(0));
    EXPECT_EQ(scorer.score().total, 80);
}

TEST(Scorer, GivesStarsAndTheBonusesOfTheEnd) {
    Scorer scorer;
    scorer.rules = {.perFind = 10,
                    .finalFactor = 3,
                    .perSecondLeft = 2,
                    .comboGap = 500,
                    .findsForComboStar = 2,
                    .accuracyForStar = 0.75F,
                    .mostMissesForStar = 1};
    // A round without a find or a miss has no accuracy to reward, and no time left earns no star.
    Scorer idle = scorer;
    idle.finish(0);
    EXPECT_FALSE(idle.score().accuracyStar || idle.score().timeStar);

    scorer.countMiss();
    for (const float time : {0.0F, 100.0F, 200.0F})
        scorer.scoreFind(time);
    // Three finds to one miss are exactly 0.75, and one miss is exactly the most allowed, so both
    // limits are inclusive. The three finds of 10 are tripled to 90, and 10.9 seconds at 2 points
    // give 21.8, cut to 21.
    scorer.finish(10'900);
    const Score& score = scorer.score();
    EXPECT_TRUE(score.accuracyStar && score.fewMissesStar && score.timeStar && score.comboStar);
    EXPECT_THAT(std::tuple(score.normal, score.timeBonus, score.total), FieldsAre(90, 21, 111));
}

TEST(FlightPath, IsStretchedAndTurnedBetweenTwoPoints) {
    // The 10 units from the first x to the last are stretched to the distance of 100 and turned
    // downwards, so (5, -5) from the start becomes (50, 50). The y of the last point does not
    // count.
    EXPECT_EQ(FlightPath("10,10, 15,5, 20,12").buildSplineKey({100, 100}, {100, 200}),
              "100.00,100.00,150.00,150.00,100.00,200.00");
    // This path ends to the left of its start and is only moved, not stretched towards the target.
    EXPECT_EQ(FlightPath("0,0, -5,0").buildSplineKey({10, 10}, {90, 10}), "10.00,10.00,5.00,10.00");
    EXPECT_EQ(FlightPath("").buildSplineKey({}, {1, 1}), "");
}

TEST(EllipsePath, EntersAlongTheTangentAndCirclesOnce) {
    // A square with these sides has a circle of radius 100 through its corners.
    const float side = 100 * std::sqrt(2.0F);
    EllipsePath path({{500, 500}, {side, side}}, {100, 100}, GVec2f{700, 500});
    EXPECT_NEAR(path.point().x, 700, 0.01);
    // The start is 200 from the centre, so the tangent is 173.2 long and touches the circle at 60
    // degrees. At 100 units a second that takes 1732 ms; the rest of the 1800 is not spent on the
    // circle.
    path.advance(1800);
    EXPECT_NEAR(path.point().x, 550, 0.01);
    EXPECT_NEAR(path.point().y, 586.6, 0.01);
    // The circumference of 628.3 takes 6283 ms, which lies between 6200 and 6300.
    path.advance(6200);
    EXPECT_FALSE(path.isOver());
    path.advance(100);
    EXPECT_TRUE(path.isOver());

    const EllipsePath turned({{}, {side, 10}, 90 * kRadiansPerDegree}, {100, 100}, GVec2f{1, 1});
    EXPECT_NEAR(turned.point().y, 100, 0.01) << "a start within the ellipse is ignored";
}

} // namespace
} // namespace tessarine::viewer::hidden
