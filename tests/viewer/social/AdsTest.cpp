/*
 * Checks when advertisements show, which provider gets them and what is reported. The first tests
 * call the share and configuration functions directly. The others load a small scene in the Ads
 * fixture, move its clock, and read object states, fired hooks, stored options and reported
 * events. The order within a test matters, since visits, events and shows add up in the options.
 */
#include "tests/viewer/social/SocialTesting.h"
#include "viewer/social/ads/AdConfig.h"
#include "viewer/social/statistics/GFlurry.h"

namespace tessarine::viewer::social {
namespace {

using namespace test;
using namespace testing;

TEST(AdShares, AddUpToAHundred) {
    using Shares = std::vector<int>;
    // The last share takes what rounding leaves: 50 of 80 is 62.5 and becomes 62, so the other
    // gets 38. Zeros alone are split evenly, {5, -9} with its negative sum stays as it is, and two
    // of INT_MAX work although their sum doesn't fit an int.
    for (auto [shares, expected] : {std::pair<Shares, Shares>{{50, 30}, {62, 38}},
                                    {{60, 60}, {49, 51}},
                                    {{0, 0, 0}, {33, 33, 34}},
                                    {{1, 0}, {100, 0}},
                                    {{5, -9}, {5, -9}},
                                    {{INT_MAX, INT_MAX}, {49, 51}}}) {
        splitZeroShares(shares);
        scaleShares(shares);
        EXPECT_EQ(shares, expected);
    }
    // The number is looked up in the running sum: 0 to 29 belong to the first share and 30 to 99
    // to the third, while the empty one is passed over. A number equal to the whole sum finds
    // nothing.
    EXPECT_EQ(shareCovering(Shares{30, 0, 70}, 29), 0);
    EXPECT_EQ(shareCovering(Shares{30, 0, 70}, 30), 2);
    EXPECT_EQ(shareCovering(Shares{30}, 30), std::nullopt);
}

TEST(AdConfig, IgnoresTheCaseOfMembersAndRefusesWhatIsBrokenOrTooLong) {
    const auto read = readAdConfig(servedConfig(R"({"Placements":{"Menu":{"SHOWSKIP":2,"events":"x","showMax":1e99,
        "channels":{"a":{"prob":50},"b":{"prob":30}}},"bare":7}})"));
    ASSERT_THAT(read, Optional(SizeIs(2)));
    // A text where a number belongs counts as 0, 1e99 is held at INT_MAX, and the channels are
    // already scaled to a hundred.
    EXPECT_THAT(read->front(), FieldsAre("Menu", FieldsAre(0, 0, 0, 0, 0, 2, INT_MAX, 0),
                                         ElementsAre(FieldsAre("a", 62), FieldsAre("b", 38))));
    const std::string whole = R"({"placements":{}})";
    EXPECT_TRUE(readAdConfig(servedConfig(whole)));
    // The last entry is valid JSON with spaces behind it, so its length alone is the reason to
    // refuse it.
    for (const std::string& served :
         {std::string(), whole, servedConfig("{}"), servedConfig("[1]"), servedConfig(whole).substr(0, 20),
          servedConfig(whole + std::string(IGHTTP::kLargestAnswer, ' '))})
        EXPECT_FALSE(readAdConfig(served));
}

class Ads : public Test, public OnlineRig {
protected:
    // The rules become attributes of ad 1. Its first provider, 900, isn't in the scene, so the
    // shows fall to object 2.
    void begin(const std::string& rules, const std::string& optionValues = R"(ad="1")") {
        load(R"(<obj type="flurryobject" id="2"/><obj type="ad" id="1" scrType="1" adname="menu" adtype="3" )" + rules +
                 R"(><prov obj="900"/><prov obj="2" plname="own"/>)" + hooks({"chgsttest", "chgstfailed"}) +
                 R"(</obj><obj type="ad" id="3" scrType="1" force="1"><prov obj="2"/></obj>)",
             optionValues);
    }
    /// An "x" for each start that shows.
    std::string visits(int count) {
        std::string shown;
        while (std::ssize(shown) < count) {
            // Hiding first makes sure that a show left from the visit before isn't counted again.
            object(1).state("hide");
            object(1).start();
            shown += stateOf(1) == "show" ? 'x' : '.';
        }
        return shown;
    }
    GFlurry& provider() { return object<GFlurry>(2); }
};

TEST_F(Ads, ShowOnTheVisitsOfTheirPattern) {
    begin(R"(showFirst="2" showSkip="3")");
    EXPECT_EQ(fired("chgsttest"), 0);
    // With showFirst 2 and showSkip 3, the visits 2, 5 and 8 show.
    EXPECT_EQ(visits(8), ".x..x..x");
    EXPECT_THAT(provider().showRecord, FieldsAre(3, "own", ""));
}

TEST_F(Ads, WaitForTheirDaysAndTheirInterval) {
    begin(R"(days="2" test="1" showInterval="100")");
    // The seconds add up: nothing shows at 110, the days are over at 130, and the interval of 100
    // then holds through 229 and ends at 230.
    for (const auto& [seconds, shown] : {std::pair{110, ".."}, {20, "x."}, {99, ".."}, {1, "x."}}) {
        clock.elapsedMs += seconds * 1000;
        options().updateInstallTime();
        EXPECT_EQ(visits(2), shown) << seconds;
    }
}

TEST_F(Ads, EventsForceAShowThatCountsTowardsShowMax) {
    begin(R"(showMax="1" events="2")");
    EXPECT_EQ(visits(1), ".");
    object(1).state("event");
    object(1).state("event");
    EXPECT_EQ(visits(2), "xx");
    // The default of -1 tells a stored 0 from a missing value.
    EXPECT_EQ(options().getInt("ad1.events", -1), 0);
}

TEST_F(Ads, AFullBarCountsAndReportsItsEventOnce) {
    load(R"(<obj type="flurryobject" id="2"/><obj type="ad" id="1" events="9"/>
        <obj type="progress" id="4" maxVal="1" level="stars"><stEnd obj="1" st="event"/><parEnd obj="2" par="event" val="full"/>
            <parEnd obj="2" par="param_name" val="a"/><parEnd obj="2" par="param_value" val="1"/><stEnd obj="2" st="event"/></obj>)");
    object(4).state("next");
    step(500);
    // A bar that is restored full must not run its end hooks again, or the count and the report
    // would double.
    for (int visit = 0; visit < 2; ++visit)
        restart();
    EXPECT_EQ(options().getInt("ad1.events"), 1);
    set(2, {{"event", "next"}}, "event");
    EXPECT_THAT(events, AllOf(Contains("full a=1").Times(1), Contains("next")));
}

TEST_F(Ads, APlayerWithoutAdvertisementsGetsNoneAndNoConfigurationIsFetched) {
    media.config.set("Advertisement", "ConfigUrl", "https://ads/");
    begin("", R"(ad="1" r_ad="0")");
    EXPECT_EQ(visits(1), ".");
    EXPECT_EQ(options().getInt("ad1.showNum"), 2);
    EXPECT_THAT(network.requests, IsEmpty());
}

TEST_F(Ads, AServedPlacementReplacesRulesAndSharesAndAFailedDownloadIsTriedAgain) {
    media.config.set("Advertisement", "ConfigUrl", "https://ads/");
    begin(R"(days="9")");
    const std::string served = servedConfig(
        R"({"placements":{"menu":{"showSkip":2},"":{"events":1,"channels":{"flurryobject":{"prob":0}}}}})");
    answer("ads", served, 404);
    EXPECT_EQ(visits(2), "..");
    engine().services.optionsCreateAll();
    answer("ads", served);
    // The first call repeats the failed download. This one must not ask again, which leaves two
    // requests in all.
    engine().services.optionsCreateAll();
    EXPECT_THAT(network.requests, SizeIs(2));
    // The served showSkip of 2 replaces days="9", which would have kept the ad hidden.
    EXPECT_EQ(visits(4), ".x.x");
    // Ad 3 has no adname and so takes the placement with the empty name. Its provider has a share
    // of 0 there, which holds even against force="1".
    object(3).start();
    object(3).state("show");
    EXPECT_EQ(stateOf(3), "idle");
}

TEST_F(Ads, OnlyThePlacementThatShowedLastHearsItsProviderButEachTimesOut) {
    begin(R"(timeout="500")");
    options().setStr("ad_extra_stat.group", "b");
    provider().onAdDidClick(provider());
    EXPECT_EQ(events.back(), "banner_click t_ses=0 provider=flurryobject placement=menu group=b");
    EXPECT_EQ(stateOf(1), "idle");

    object(1).state("show");
    // 490 is still below the timeout of 500, and the next step passes it.
    step(490);
    EXPECT_EQ(fired("chgstfailed"), 0);
    step(100);
    EXPECT_EQ(fired("chgstfailed"), 1);
    EXPECT_THAT(log.text, HasSubstr("GFlurry::hide_ad()"));

    object(3).state("show");
    // Ad 3 showed last, so the failure is its own and the count of ad 1 stays at 1.
    provider().onAdFailed(provider());
    EXPECT_EQ(fired("chgstfailed"), 1);
    EXPECT_EQ(stateOf(3), "idle");
    object(1).state("show");
    object(3).state("show");
    // Ad 1 times out although ad 3 showed after it. Ad 3 has no timeout attribute and goes on
    // showing.
    step(510);
    EXPECT_EQ(fired("chgstfailed"), 2);
    EXPECT_EQ(stateOf(3), "show");
    object(3).destroy();
    step();
    // The ad that showed last is gone by now, and the provider's call must cope with that.
    provider().onAdDidDisplay(provider());
}

} // namespace
} // namespace tessarine::viewer::social
