// The slots that do more than forward: lists, records, checks, handles and callbacks of their own.

#include "extensions/adjust/extAdjust.h"
#include "extensions/amazonaws/extTvmAmazonAws.h"
#include "extensions/flurry/extFlurry.h"
#include "extensions/notifications/extNotifications.h"
#include "tests/extensions/ExtensionTest.h"

namespace tessarine::test {

namespace {

using namespace testing;
using Slots = ExtensionTest;

// Gives the null the type const char*, where a bare nullptr would reach call() as std::nullptr_t.
constexpr const char* kNoText = nullptr;
// The second entry is null, so a count of 2 also shows what becomes of a missing text inside a
// list, and a count of 1 leaves it out.
const char* kTwoTexts[] = {"a", nullptr};

TEST_F(Slots, ListsReachJavaAsArrays) {
    start("extTvmGooglePlayBilling");
    call(2, "key");
    // Both lists follow their own counts: two entries arrive as [a, null], and a null list with
    // the count -3 arrives as an empty array.
    call(6, kTwoTexts, 2, nullptr, -3);
    start("extTvmAmazonIAP");
    call(3, kTwoTexts, 1);
    // A negative count gives an empty array, and the count that goes along with it is corrected
    // too: Java sees 0 and not -1.
    call(3, kTwoTexts, -1);
    start("extVK");
    call(2, kTwoTexts, 1);
    start("extTvmAdColony");
    call(2, "options", "id", kTwoTexts, 1);
    start("extTvmGoogleMobileAds");
    // A null list with a positive count keeps its length, so Java gets two nulls and the count 2.
    call(2, nullptr, 2);
    EXPECT_EQ(java.takeCalls(), "extTvmGooglePlayBillingStart(key)\n"
                                "extTvmGooglePlayBillingRequestProductInformation([a, null], [])\n"
                                "extTvmAmazonIAPRequestProductData([a], 1)\nextTvmAmazonIAPRequestProductData([], 0)\n"
                                "extVKAutorize([a])\nextTvmAdColonyConfigure(options, id, [a])\n"
                                "extTvmGoogleMobileAdsSetup([null, null], 2)");
}

TEST_F(Slots, FlurryTakesLargeEventsAndOnlyValuesThatItKnows) {
    start("extFlurry");
    const std::vector<const char*> keys(200, "k");
    call(6, "event", 200, keys.data(), keys.data(), true);
    // The count of 200 is no argument of the Java call. The group in the pattern has to match
    // twice, once for the keys and once for the values, each with 199 times "k, " and a last k.
    EXPECT_THAT(java.takeCalls(), MatchesRegex(R"(extFlurryLogEventParams\(event(, \[(k, ){199}k\]){2}, true\))"));

    // 200 does not fit a signed byte. Had the age been widened with its sign, Java would see -56.
    call(10, std::uint8_t{200});
    // Four values go in and two calls come out, first with true and then with false; the other two
    // genders never reach Java.
    for (const int gender : {0, 1, 2, 3})
        call(11, gender);
    call(12, nullptr);
    call(13, true);
    call(14, true);
    call(17, s3eBool{2});
    call(21, "space", s3eBool{2});
    const extFlurryAdInfo ad{"space", EXT_FLURRY_AD_FULLSCREEN};
    call(20, &ad);
    // The eleven calls since the last check leave seven lines, so four of them stop before Java,
    // two of those being genders. The constant for a full screen ad arrives as 3.
    EXPECT_EQ(java.takeCalls(),
              "extFlurrySetUserAge(200)\nextFlurrySetUserGender(true)\nextFlurrySetUserGender(false)\n"
              "extFlurrySetLocation()\nextFlurrySetSessionReportOnClose()\n"
              "extFlurrySetSessionReportOnPause()\nextFlurryShowAd(space, 3)");
}

TEST_F(Slots, AnAwsEventEndsAtFortyOfEach) {
    start("extTvmAmazonAws");
    // The event claims 99 attributes but 40 metrics. The pattern below wants 40 of each, so the
    // larger count must not lead past the entries that the record has.
    extTvmAmazonAwsEvent event{"won", 99, 40};
    std::ranges::fill(event.attributes, extTvmAmazonAwsAttribute{"a", nullptr});
    std::ranges::fill(event.metrics, extTvmAmazonAwsMetric{"m", 2});
    call(2, &event);
    EXPECT_THAT(java.takeCalls(), MatchesRegex(R"(extTvmAmazonAwsAnalyticsSendEvent\(won( a=null){40}( m=2.0){40}\))"));
    // Each round lets one more lookup succeed before one fails, so the failure visits every lookup
    // that the call makes. The loop ends with the first round that needs no further lookup.
    // Nothing is compared: the call just has to survive each failure.
    for (int lookups = 0, failed = true; failed; ++lookups) {
        event = {"won", 1, 1};
        java.failLookupAfter(lookups);
        call(2, &event);
        failed = java.hasLookupFailed();
    }
    // The caller owns this text and frees it with delete[], which is what the array form of
    // unique_ptr does.
    const std::unique_ptr<const char[]> token(call<const char*>(5));
    EXPECT_STREQ(token.get(), "answer");
}

TEST_F(Slots, AdjustStartsWithItsDelegatesAndTracksAnEvent) {
    start("extAdjust");
    // Static, because a lambda that becomes a plain function pointer can capture nothing, and a
    // static variable needs no capture.
    static std::string network;
    bool yes = true;
    adjust_config config{.app_token = "token",
                         .environment = "sandbox",
                         .process_name = "process",
                         .sdk_prefix = "mine",
                         .is_sending_in_background_enabled = &yes,
                         .is_attribution_delegate_set = &yes,
                         .is_event_failure_delegate_set = &yes,
                         .attribution_callback = [](adjust_attribution_data* data) { network = data->network; }};
    EXPECT_EQ(call<s3eResult>(0, &config), S3E_RESULT_SUCCESS);
    // The three flags that point to yes are the three trues. Flags left null arrive as false, the
    // unset number as -1.0, and the prefix "mine" does not arrive: Java gets marmalade4.10.0 in
    // its place.
    EXPECT_EQ(java.takeCalls(),
              "adjust_Start(token, sandbox, null, marmalade4.10.0, -1.0, false, true, false, process, null, "
              "null, true, false, false, false, true, false, false, false, false)");
    // The two delegate flags lead to two registrations, for the notifications 0 and 2, although
    // the config holds a function for just one of them. Their order does not matter.
    EXPECT_THAT(host.callbacks,
                UnorderedElementsAre(FieldsAre(contract->id, 9, 0, _, _, _), FieldsAre(_, _, 2, _, _, _)));
    // The event from Java only waits in the host's queue. The callback runs in deliver(), so the
    // network can be checked only after that.
    fire("attributionCallback", R"('{"network": "organic"}')");
    host.deliver();
    EXPECT_EQ(network, "organic");

    double revenue = 1.5;
    adjust_param_type first{{"a", "1"}, {"b", "2"}, {"b", "3"}};
    adjust_param_type second;
    adjust_event event{&revenue, nullptr, "event", "EUR", "sale", nullptr, &first, &second};
    call<s3eResult>(1, &event);
    // The key b is given twice and arrives once, with its later value 3. An empty map arrives as
    // {}, which differs from the null that a missing map gives below.
    ASSERT_EQ(java.takeCalls(), "adjust_TrackEvent(event, EUR, sale, null, 1.5, {a=1, b=3}, {}, false)");
    call<s3eResult>(1, &(event = {}));
    EXPECT_EQ(java.takeCalls(), "adjust_TrackEvent(null, null, null, null, -1.0, null, null, false)");
    // Starts as false, so that only a write by the slot can make the check pass.
    bool enabled = false;
    call<s3eResult>(3, &enabled);
    EXPECT_TRUE(enabled);
}

TEST_F(Slots, GameCircleAnswersANullIdWithItsFailureRecord) {
    start("extGameCircle");
    // Each notification comes with the shape of its record, which tells hear() how to print it:
    // "ib" gives two values and "bbbbiiii" eight.
    for (const auto& [notification, shape] :
         {std::pair(4, "ib"), {5, "c#(s)"}, {8, "bbbbiiii"}, {9, "c#(s)"}, {10, "ii"}})
        listen(notification, shape);
    call(11, kNoText);
    for (const int slot : {9, 15, 16, 17})
        call(slot, kNoText, 1);
    // Every call with a null ID is answered by a record that stands for failure, in the order of
    // the calls: slot 11 causes the first line and the loop the other four.
    EXPECT_EQ(hear(), "5: 0 null\n4: 1 0\n8: 0 0 0 0 -1 -1 -1 -1\n9: 0 null\n10: 0 0");
    // These three have no notification to answer with. A null name or value leaves just a trace,
    // with nothing queued and no call to Java.
    call(22, "name", nullptr);
    call(40, kNoText);
    EXPECT_EQ(call<const char*>(34, kNoText), nullptr);
    EXPECT_EQ(host.queued(), 0U);
    EXPECT_EQ(java.takeCalls(), "");
    EXPECT_THAT(host.takeTraces(),
                EndsWith("leaderboard ID is NULL.\nGAMECIRCLE: Name and Value should be not NULL.\n"
                         "GAMECIRCLE: Name should be not NULL.\nGAMECIRCLE: Name should be not NULL.\n"));

    const char* first = call<const char*>(34, "name");
    java.answer("'other'");
    EXPECT_STREQ(call<const char*>(34, "name"), "other");
    // The text from the first call must outlive the second one. If both shared a buffer, it would
    // now read "other".
    EXPECT_STREQ(first, "answer");
}

TEST_F(Slots, SamsungIsUnavailableUntilItsStartHasRegisteredTheNatives) {
    start("extSamsungInAppPurchasing");
    // The number of lookups that a start makes before the one for registering the natives. It has
    // to follow any change in the lookups of the start; the trace checked below shows whether the
    // failure still hits the right step.
    constexpr int kLookupsBeforeTheNatives = 8;
    java.failLookupAfter(kLookupsBeforeTheNatives);
    EXPECT_EQ(call<s3eResult>(2, "group", true), S3E_RESULT_ERROR);
    EXPECT_THAT(host.takeTraces(),
                MatchesRegex("[A-Z]+: RegisterNatives: Problem registering natives for class [^\n]+\n"));
    // Without the natives the slots answer by themselves, here with -2 and true, and Java hears
    // nothing of them.
    EXPECT_EQ(call<int>(7, "gems"), -2);
    EXPECT_TRUE(call<s3eBool>(4));
    call(3);
    EXPECT_EQ(java.takeCalls(), "");

    call<s3eResult>(2, "group", true);
    EXPECT_EQ(java.takeCalls(), "extSamsungInAppPurchasingInit(group, true)");

    // One lookup fewer makes this start fail a step before the natives. Those from the successful
    // start are still registered, so the slots go on working.
    java.failLookupAfter(kLookupsBeforeTheNatives - 1);
    EXPECT_EQ(call<s3eResult>(2, "group", true), S3E_RESULT_ERROR);
    for (const int slot : {5, 6})
        EXPECT_EQ(call<int>(slot, 1, 2), 5) << "a second start that fails does not end the first";
}

TEST_F(Slots, ChartboostShowsEveryTextButTheSignature) {
    start("extChartboost");
    // The extension prints to the standard output as well as to the trace, so both have to be
    // searched for the signature. The capture must begin before the first call.
    internal::CaptureStdout();
    call(2, "app");
    call(3, "secret");
    EXPECT_EQ(internal::GetCapturedStdout(), "[extChartboost] extChartboostSetAppID_platform app "
                                             "[extChartboost] extChartboostSetAppSignature_platform ");
    EXPECT_THAT(host.takeTraces(), AllOf(HasSubstr("SetAppID_platform app "), Not(HasSubstr("secret"))));
}

TEST_F(Slots, ANotificationIsScheduled) {
    start("extNotifications");
    // Both numbers are too large for a narrower type: 5000000000 cut to 32 bits would arrive as
    // 705032704, and 40000 as a signed 16-bit number would be -25536.
    extNotificationsEventInfo event{"name", "text", 5'000'000'000, 40'000, "data", nullptr};
    call(5, &event);
    EXPECT_EQ(java.takeCalls(), "extNotificationsCreate(name, text, data, 5000000000, 40000, null)");
    java.answer("300");
    // The slot returns one signed byte, so 300 comes back as 300 - 256 = 44.
    EXPECT_EQ(call<std::int8_t>(4), 44);
    EXPECT_STREQ(call<const char*>(3), "");
}

TEST_F(Slots, TwoWebViewsGetOnlyTheirOwnEvents) {
    start("extWebView");
    // The number that Java answers identifies the view from then on: it is the first argument of
    // each event, and picks the handle whose listeners are called.
    java.answer("1");
    void* first = call<void*>(2, false);
    java.answer("2");
    void* second = call<void*>(2, false);
    for (const int notification : {0, 1, 2, 3, 4, 6})
        listen(notification, "t", first);
    // The second view listens to notification 0 alone, so its page load is heard below, but its
    // Exec event is not.
    listen(0, "t", second);

    call<s3eResult>(3, first, "http://asked");
    // The game asked for this address itself, so notification 6 does not offer it and Java gets
    // false. An address that was not asked for goes to 6 first, then to 0, and the answer is true.
    EXPECT_EQ(fire("extWebViewLoading", "1, 'http://asked'"), "false");
    EXPECT_EQ(fire("extWebViewLoading", "1, 'http://left'"), "true");
    EXPECT_EQ(fire("extWebViewLoading", "2, 'http://other'"), "false");
    EXPECT_EQ(hear(), "0: http://asked\n0: http://asked\n6: http://left\n0: http://left\n0: http://other");
    // An s3e address is reported at once as notification 3, without any event from Java.
    call<s3eResult>(3, first, "s3e://menu");
    EXPECT_EQ(fire("extWebViewLoaded", "1, 'a'"), "true");
    fire("extWebViewFailed", "1, null");
    fire("extWebViewExec", "1, 'b'");
    fire("extWebViewExec", "2, 'c'");
    EXPECT_EQ(hear(), "3: s3e://menu\n1: a\n2: null\n4: b");

    EXPECT_EQ(call<s3eResult>(8, 0, nullptr, second), S3E_RESULT_SUCCESS);
    EXPECT_EQ(call<s3eResult>(7, 7, nullptr, nullptr, second), S3E_RESULT_SUCCESS);
    // The new registration belongs to the second view alone, as the last field carries its handle.
    EXPECT_THAT(host.callbacks.back(), FieldsAre(contract->id, 8, 7, _, _, second));

    (void)java.takeCalls();
    call<s3eResult>(10, first, 1, 2, 3, 4, 1);
    // Refused before Java: the record below holds only the first Show. Slot 1 then gives the error
    // number, 1 here and 7 after slot 4.
    EXPECT_EQ(call<s3eResult>(10, first, -1, 0, 100, 100, 0), S3E_RESULT_ERROR);
    EXPECT_EQ(call<int>(1), 1);
    EXPECT_EQ(call<s3eResult>(4, first, 0), S3E_RESULT_ERROR);
    EXPECT_EQ(call<int>(1), 7);
    EXPECT_EQ(call<int>(14, first, 14), -1);
    EXPECT_EQ(java.takeCalls(), "extWebViewShow(1, 1, 2, 3, 4)");
    java.answer("-1");
    EXPECT_EQ(call<s3eResult>(17, first, 1, 1), S3E_RESULT_ERROR);
}

TEST_F(Slots, APageThatLeavesIsOfferedAlsoWhileTheGameNavigates) {
    constexpr int kTimes = 2000;
    start("extWebView");
    java.answer("silence");
    void* view = call<void*>(2, false);
    listen(6, "t", view);
    EXPECT_EQ(fire("extWebViewLoading", "5, 'http://left'"), "true");

    // One event has been fired above, so these make kTimes in all. They arrive while the loop
    // below keeps changing the address that was asked for, with lengths from 13 to 112 characters.
    java.command("keepFiring", std::to_string(kTimes - 1));
    for (std::size_t length = 0; java.command("isFiring") == "true"; ++length)
        call<s3eResult>(3, view, ("http://asked/" + std::string(length % 100, 'x')).c_str());
    const std::string heard = hear();
    // hear() puts a line break between the entries and none after the last, hence the 1. Fewer
    // lines would mean a lost event.
    EXPECT_EQ(std::ranges::count(heard, '\n') + 1, kTimes);
    EXPECT_EQ(heard.find("asked"), std::string::npos);
}

struct Facebook : ExtensionTest {
    Facebook() {
        start("extFacebook");
        session = call<void*>(2, "app", kNoText);
    }

    // Static, to fit a plain function pointer; the fixture comes back as the user data. The result
    // is copied, because it arrives as a pointer.
    static void note(void* handle, int32* result, void* self) {
        static_cast<Facebook*>(self)->answers.emplace_back(handle, *result);
    }

    void* session;
    std::vector<std::pair<void*, int32>> answers;
};

TEST_F(Facebook, EachCallbackGetsItsOwnHandleOnce) {
    call<s3eResult>(4, session, note, this, kTwoTexts, 1, 0);
    call<s3eResult>(5, session, kTwoTexts, 0, note, this);
    call<s3eResult>(6, session, kTwoTexts, 1, 20, note, this);
    void* first = call<void*>(23, session, "me", kNoText);
    void* second = call<void*>(54, session, "http://a", "POST");
    void* dialog = call<void*>(10, session, "feed");
    call<s3eResult>(28, first, note, this);
    call<s3eResult>(28, second, note, this);
    call<s3eResult>(15, dialog, note, this);
    // Java's objects are numbered as they are made: the session is #1, the requests #2 and #3, the
    // dialog #4. The null method of the first request arrives as GET.
    EXPECT_EQ(java.takeCalls(), "s3eFBInit(app, null)\ns3eFBSession_Login(#1, [a])\n"
                                "s3eFBSession_ReauthorizeWithReadPermissions(#1, [])\n"
                                "s3eFBSession_ReauthorizeWithPublishPermissions(#1, [a])\n"
                                "s3eFBRequest_WithGraphPath(#1, me, GET)\ns3eFBRequest_WithURL(#1, http://a, POST)\n"
                                "s3eFBDialog_WithAction(#1, feed)\ns3eFBRequest_Send(#2)\ns3eFBRequest_Send(#3)\n"
                                "s3eFBDialog_Show(#4)");

    fire("LoginCallback", "#1, true");
    fire("RequestCallback", "#3, false");
    fire("RequestCallback", "#2, true");
    // The second answer for the same request must find no callback, as the first one has used it
    // up.
    fire("RequestCallback", "#2, true");
    fire("DialogCallback", "#4, 2");
    fire("PermissionsCallback", "#1, false");
    host.deliver();
    // True becomes 0 and false 1, while the dialog's 2 passes unchanged. The answers keep the
    // order of the events and not of the calls. The last two both come from the one permissions
    // event, which answers the read and the publish request.
    EXPECT_THAT(answers, ElementsAre(Pair(session, 0), Pair(second, 1), Pair(first, 0), Pair(dialog, 2),
                                     Pair(session, 1), Pair(session, 1)));

    const int references = Java::globalReferences();
    call<s3eResult>(24, first);
    call<s3eResult>(11, dialog);
    call<s3eResult>(3, session);
    EXPECT_EQ(java.takeCalls(), "s3eFBRequest_Delete(#2)\ns3eFBDialog_Delete(#4)\ns3eFBTerminate(#1)");
    // Each of the three deleted objects must give back its global reference, or Java could never
    // collect it.
    EXPECT_EQ(Java::globalReferences(), references - 3);
}

TEST_F(Facebook, ADeletedRequestHearsNoAnswerToALaterOne) {
    void* later = nullptr;
    for (int request = 0; request < 8; ++request) {
        // The first round passes null. Each later one deletes a request that still waits for its
        // answer, so a callback left behind could show up as a second answer once its handle is
        // used again.
        call<s3eResult>(24, later);
        later = call<void*>(23, session, "me", kNoText);
        call<s3eResult>(28, later, note, this);
    }
    // The session is #1 and the eight requests are #2 to #9, so this answers the last.
    fire("RequestCallback", "#9, true");
    host.deliver();
    EXPECT_THAT(answers, ElementsAre(Pair(later, 0)));
}

TEST_F(Facebook, AFailedLoginHearsNoAnswerToTheNext) {
    const auto login = [this] { return call<s3eResult>(4, session, note, this, kTwoTexts, 1, 0); };
    // Java throws during the login, so no answer will ever come for it. Its callback has to go, or
    // the next login's answer would call note() twice.
    java.answer("throw");
    EXPECT_EQ(login(), S3E_RESULT_ERROR);
    java.answer("0");
    EXPECT_EQ(login(), S3E_RESULT_SUCCESS);
    fire("LoginCallback", "#1, true");
    host.deliver();
    EXPECT_THAT(answers, ElementsAre(Pair(session, 0)));

    login();
    java.answer("1");
    EXPECT_EQ(login(), S3E_RESULT_ERROR);
    fire("LoginCallback", "#1, false");
    host.deliver();
    // The login refused with 1 must not take the waiting one's callback with it. The answer from
    // the first half is still in the list, hence Contains.
    EXPECT_THAT(answers, Contains(Pair(session, 1))) << "one login was under way";
}

TEST_F(Facebook, ADeletedHandleMakesRoomAmongTheSixtyFour) {
    std::vector<void*> requests;
    while (host.takeTraces().find("Out of known object storage!") == std::string::npos) {
        // Keeps the loop from running forever if the storage never fills. The failed call is
        // counted as well, so at most 63 live requests fit in beside the session.
        ASSERT_LT(requests.size(), 64U);
        requests.push_back(call<void*>(22, session, "method", kNoText));
    }
    for (void* request : requests)
        call<s3eResult>(24, request);
    call<void*>(22, session, "method", kNoText);
    EXPECT_THAT(host.takeTraces(), Not(HasSubstr("Out of")));
}

TEST_F(Facebook, ANullArgumentSetsTheErrorAndCallsNothing) {
    (void)java.takeCalls();
    EXPECT_EQ(call<s3eResult>(13, session, "name", "value"), S3E_RESULT_ERROR);
    EXPECT_EQ(call<s3eResult>(44, session, "text"), S3E_RESULT_ERROR);
    // The two calls above fail without setting an error number; the null handle below does set
    // one.
    EXPECT_EQ(call<int>(1), 0);
    EXPECT_EQ(call<int>(33, nullptr), 4);
    EXPECT_EQ(call<int>(1), 1);
    EXPECT_EQ(call<s3eResult>(12, session, "name", kNoText), S3E_RESULT_ERROR);
    EXPECT_EQ(call<void*>(54, session, kNoText, "GET"), nullptr);
    EXPECT_FALSE(call<s3eBool>(51, "1", kNoText));
    EXPECT_EQ(java.takeCalls(), "");

    // The amount is a text: the number at its start counts, so "0.5EUR" gives 0.5, and a null
    // gives 0.0. A null currency, as above, stops the call.
    call<s3eBool>(51, "0.5EUR", "EUR");
    call<s3eBool>(51, kNoText, "EUR");
    call<s3eBool>(52, "event", 0, nullptr, nullptr);
    EXPECT_EQ(java.takeCalls(), "s3eFBAppEvents_Purchase(0.5, EUR)\ns3eFBAppEvents_Purchase(0.0, EUR)\n"
                                "s3eFBAppEvents_Custom(event, [], [])");
}

} // namespace

} // namespace tessarine::test
