/*
 * Plays the part of the online services with fuzzed answers. One target gives the input as the
 * reply of the cloud, of Facebook and of the ad and gift services; the others use it as cache
 * files on disk and as a saved game from the cloud. The rigs replace the network, so a reply
 * arrives when the test hands it over, and the steps after it let the game react.
 */
#include "tests/fuzz/targets/InputFiles.h"
#include "tests/fuzz/targets/Targets.h"
#include "tests/support/online/FakeFacebook.h"
#include "tests/support/online/FakeGameService.h"
#include "tests/support/online/OnlineRig.h"
#include "viewer/social/ads/AdConfig.h"
#include "viewer/social/esocial/gifts/GiftData.h"
#include "viewer/social/pictures/GUrlLoader.h"
#include "viewer/social/pictures/ICacheService.h"

#include <gtest/gtest.h>

namespace tessarine::fuzz {
namespace {

using namespace viewer::social;

constexpr int kCloudId = 1;
constexpr int kLayerId = 2;
// The ids tie the objects together: the cloud 1 refers to the layer 2, the table 4 and the items 5
// and 6, and the layer refers to the object 3 and the item 7. kCloudId and kLayerId must match the
// ids in this text.
constexpr const char* kScene = R"(
    <obj type="cloud" id="1" app="A" key="K" cloud_major="level" level="world" score="5" always="1" esocial="2"
         table="4" lbtemplate="5" polltable="4" polltemplate="6" polltable2="4" polltemplate2="6" param="1"/>
    <obj type="esocial" id="2" facebook="3" checkgroup="g" friends="4" friendsnotinst="4" esocialfrienditem="7"/>
    <obj type="facebook" id="3" appID="77"><user_permissions user_friends="granted" user_groups="granted"/></obj>
    <obj type="table" id="4" w="100" h="100" rows="5" rShw="5"/><obj type="text" id="8" w="100" h="20" passClk="1"/>
    <obj type="leaderboardsitem" id="5" name="8"/><obj type="pollitem" id="6" text="8"/>
    <obj type="esocialfrienditem" id="7" esocial="2" name="8"/>)";

/// Two records are followed by "resolve", which the same bytes answer too.
constexpr int kLongestChain = 3;

void answerTheCloud(test::OnlineRig& rig, const std::string& answer) {
    for (const char* state : {"parse_load", "parse_forced_save", "parse_leaderboards", "parse_submit", "parse_poll",
                              "parse_poll_prev", "parse_vote"}) {
        // Set again for each state, so that each starts with the same user whatever the answer
        // before it did.
        rig.options().setPlayerStr("ParseUserID", "me");
        rig.object(kCloudId).state(state);
        // Ends early when no request is waiting for an answer. A state that asks once takes one
        // round, and a chain gets up to three.
        for (int i = 0; i < kLongestChain && rig.network.answer("/functions/", answer); ++i)
            rig.step();
        // Whatever the answer was, the object must come back to rest, or the next state would
        // start in the middle of this one.
        EXPECT_EQ(rig.stateOf(kCloudId), "parse_idle") << state;
        rig.click(10, 10);
        rig.object(kCloudId).state("parse_get_public_lb");
    }
}

void answerFacebook(test::OnlineRig& rig, test::FakeFacebook& facebook, const std::string& answer) {
    constexpr int kChainMs = 60;
    // All calls get their answer before a state is set, because the states below start these calls
    // themselves.
    for (const char* call : {"GET me", "GET me/groups", "GET me/og.likes", "GET me/friends", "GET me/invitable_friends",
                             "GET me/apprequests", "apprequests"})
        facebook.answers[call] = answer;
    for (const char* state : {"friends", "friends_not_inst", "invite", "check_requests"}) {
        // Set again each time, so that a login lost in one state does not keep the next from
        // making its calls.
        facebook.loggedIn = true;
        rig.object(kLayerId).state(state);
        rig.step(kChainMs);
    }
}

} // namespace

void answers(std::string_view input) {
    test::OnlineRig rig;
    auto& facebook = rig.add<test::FakeFacebook>();
    rig.load(kScene);
    answerTheCloud(rig, std::string(input));
    answerFacebook(rig, facebook, std::string(input));
    // From here on the bytes go straight to single readers. Their results are dropped, as it is
    // enough that they return; the ad config is tried both bare and in the form in which it is
    // served.
    rig.options().OnComplete(input);
    (void)readAdConfig(input);
    (void)readAdConfig(test::servedConfig(input));
    (void)GiftData::parse(input);
    (void)GUrlLoader::decode(input);
    viewer::consoleLines().clear();
}

void cache(std::string_view input) {
    test::OnlineRig rig;
    // The files must exist before open(), which is to meet whatever the input put into them.
    writeFiles(rig.host.folder, input, {{"cache_indx.db"}, {"cache_data.db"}, {"tvmstat.db"}});
    ICacheService& cache = *rig.engine().services.find<ICacheService>();
    cache.open();
    (void)cache.read("http://a");
    cache.store("http://b", "bytes", 1);
    // Closed and opened again so that the entry has to come back through the files. This must work
    // even if the files were unusable at first.
    cache.close();
    cache.open();
    EXPECT_EQ(cache.read("http://b"), "bytes");

    // The address is set before the scene is loaded, and the request to it is answered after that.
    rig.media.config.set("Statistics", "Url", "https://stats/");
    rig.load("");
    rig.answer("stats", "ok");
    rig.game().onPause();
}

void cloudcopy(std::string_view input) {
    using viewer::social::CloudEvent;
    test::OnlineRig rig;
    auto& service = rig.add<test::FakeGameService>();
    service.cloudCopy = input;
    rig.load(R"(<obj type="gamecenter" id="1" cloud_major="level"/>)", R"(level="1" sound="0.5")");
    // Signs in first and then applies the copy. After each of the two the rig must settle,
    // whatever the copy holds.
    for (const char* state : {"authenticate", "cloud_apply"}) {
        rig.object(1).state(state);
        rig.run();
        EXPECT_TRUE(rig.settle());
    }
    const std::string copy(input);
    const std::string other = "<o level='5'/>";
    // The input is the server's copy in the first round and the local one in the second, so both
    // sides of a conflict are read from it.
    for (const auto& [local, server] : {std::pair(other, copy), std::pair(copy, other)}) {
        service.listener->onCloudEvent(
            {.kind = CloudEvent::Kind::Conflict, .conflictToken = "t", .localData = local, .serverData = server});
        rig.step();
    }
    viewer::consoleLines().clear();
}

} // namespace tessarine::fuzz
