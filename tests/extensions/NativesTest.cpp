// What the game's callbacks get when Java answers.

#include "tests/extensions/ExtensionTest.h"

namespace tessarine::test {

namespace {

using namespace testing;

// One call from Java and the notification it must lead to. The record follows the shape: "c#(iis)"
// gives "2 [90 1 Ann, 80 0 Bo]", a count and then that many groups of number, number and text. The
// defaults describe a notification without data.
struct Case {
    std::string native;
    std::string arguments;
    int notification;
    // Covers as much of the data as the case wants to check: "sic" stops after the count and
    // leaves the list behind it unread.
    const char* shape = "";
    std::string record = "null";
};

// Always means that the library queues the notification even with no callback registered;
// ForACallback means that it queues nothing until there is one.
enum class Queued { Always, ForACallback };

struct Natives : ExtensionTest {
    // Fires the native first with nobody listening, then with a callback, and at last with failing
    // lookups.
    void expect(Queued queued, const std::vector<Case>& cases) {
        for (const Case& each : cases) {
            SCOPED_TRACE(each.native + '(' + each.arguments + ')');
            // Removes the callback of the case before; otherwise the first firing would have a
            // listener and ForACallback would find a queued notification.
            host.callbacks.clear();
            fire(each.native, each.arguments);
            EXPECT_EQ(host.queued(), queued == Queued::Always ? 1U : 0U);
            // Empties the queue while no callback is there, so that the notification of the first
            // firing is not heard after listen.
            host.deliver();

            listen(each.notification, each.shape);
            EXPECT_EQ(fire(each.native, each.arguments), "null");
            EXPECT_EQ(hear(), std::to_string(each.notification) + ": " + each.record);
            expectToSurviveMissingLookups(each);
        }
    }

    /// Natives without data, from that notification on. An empty name skips one.
    void expectSignals(int notification, std::initializer_list<std::string> names) {
        for (const std::string& name : names) {
            if (!name.empty())
                expect(Queued::ForACallback, {{"native_" + name, "", notification}});
            // An empty name uses up a number too: "A", "" and "B" from 0 on expect 0 and 2. The
            // tests below check the skipped number on its own, because it carries data.
            ++notification;
        }
    }

    // Fires the native with lookup 0, 1, 2 and so on failing, until a round ends without a
    // failure. The callback must hear something in each round; what it hears is not compared,
    // since a field that was not found can change the record.
    void expectToSurviveMissingLookups(const Case& each) {
        for (int lookups = 0, failed = true; failed; ++lookups) {
            java.failLookupAfter(lookups);
            EXPECT_EQ(fire(each.native, each.arguments, "here"), "null");
            failed = java.hasLookupFailed();
            EXPECT_THAT(hear(), Not(IsEmpty()));
        }
    }
};

TEST_F(Natives, GooglePlayGames) {
    start("extGooglePlayGames");
    // A null player still counts and gives a record of nulls and zeros, whereas an empty list
    // gives 0 and null. The creation time 4294967299 is 2^32 + 3, and the record keeps its low 32
    // bits, 3.
    expect(Queued::ForACallback,
           {{"native_INITIALIZATION", "2, 'no'", 0, "is", "2 no"},
            {"native_CLOUD", "1, 2, 3, 'v', 'local', null", 1, "iiisss", "1 2 3 v local null"},
            {"native_PLAYERS",
             "1, 2, [{playerId: 'p', displayName: 'n', iconImageUrl: 'i', hiResImageUrl: 'h', data: 'd', "
             "score: 9, installed: true}, null]",
             2, "iic#(sssssib)", "1 2 2 [p n i h d 9 1, null null null null null 0 0]"},
            {"native_PLAYERS", "1, 2, []", 2, "iic#(s)", "1 2 0 null"},
            {"native_REQUESTS",
             "3, 0, [{id: 'i', senderId: 's', receiverId: 'r', data: 'd', type: 1, recipientStatus: 2, "
             "creationTimestamp: 4294967299, expirationTimestamp: 4, isConsumed: true}]",
             3, "iic#(ssssiiiib)", "3 0 1 [i s r d 1 2 3 4 1]"}});
    // The samples arrive as a list of objects and leave as two parallel arrays, times and then
    // steps. The time 4294967303 is cut to 7. Without a list the count is 0 and both arrays read
    // [].
    expect(Queued::Always,
           {{"native_FITNESS_DATA", "[{timeSeconds: 4294967303, steps: 80}, null]", 4, "c#(i)#(i)", "2 [7, 0] [80, 0]"},
            {"native_FITNESS_DATA", "null", 4, "c#(i)#(i)", "0 [] []"}});
}

TEST_F(Natives, GameCircle) {
    start("extGameCircle");
    // The third array, the ids, sets the number of achievements: two ids give two records, with
    // null or 0 where another array is shorter, and null ids give 0 although a date is present.
    // Scores are counted by their first array. A submitted score has four flags and four numbers,
    // so [true, false, true] becomes 1 0 1 0 and a fifth number is dropped. Both list natives
    // share notification 13 and deliver their second argument first.
    expect(
        Queued::Always,
        {{"native_INITIALIZATION", "1", 0, "n", "1"},
         {"native_GET_PLAYER_ALIAS", "'Ann'", 1, "t", "Ann"},
         {"native_GET_PLAYER_ID", "null", 2},
         {"native_ACHIEVEMENTS_OVERLAY", "-3", 3, "n", "-3"},
         {"native_ACHIEVEMENT_UPDATE_PROGRESS", "0, true", 4, "ib", "0 1"},
         {"native_GET_ACHIEVEMENTS",
          "['date'], ['about'], ['a', 'b'], ['url'], [5], [6], [0.5], ['title'], [false], [true]", 5, "c#(ssssiifsbb)",
          "2 [date about a url 5 6 0.5 title 0 1, null null b null 0 0 0 null 0 0]"},
         {"native_GET_ACHIEVEMENTS", "['x'], null, null, null, [1], null, null, null, null, null", 5, "c#(s)",
          "0 null"},
         {"native_GET_LEADERBOARS", "['name'], ['text'], ['id'], ['url']", 6, "c#(ssss)", "1 [name text id url]"},
         {"native_LEADERBOARDS_OVERLAY", "2", 7, "n", "2"},
         {"native_LEADERBOAR_SUBMIT_SCORE", "[true, false, true], [1, 2, 3, 4, 5]", 8, "bbbbiiii", "1 0 1 0 1 2 3 4"},
         {"native_LEADERBOARD_GET_SCORES", "[90, 80], [1], ['Ann', 'Bo']", 9, "c#(iis)", "2 [90 1 Ann, 80 0 Bo]"},
         {"native_LEADERBOAR_LOCAL_PLAYER_SCORE", "90, 1", 10, "ii", "90 1"},
         {"native_WHISPERSYNC_STATUS", "4", 11, "n", "4"},
         {"native_WHISPERSYNC_KEYS", "['a', null]", 12, "c#(s)", "2 [a, null]"},
         {"native_WHISPERSYNC_GOT_NUMBER_LIST", "[1.5, 2], 2", 13, "ic#(d)", "2 2 [1.5, 2]"},
         {"native_WHISPERSYNC_GOT_STRING_LIST", "['a', 'b'], 6", 13, "ic#(s)", "6 2 [a, b]"},
         {"native_WHISPERSYNC_GOT_STRING_LIST", "null, 9", 13, "ic#(s)", "9 0 null"}});
    EXPECT_THAT(host.takeTraces(), HasSubstr("GAMECIRCLE: ERROR: api_key.txt file is not in valid format or not set."));
}

TEST_F(Natives, GooglePlayBilling) {
    start("extTvmGooglePlayBilling");
    const std::string gems =
        "{m_OrderID: 'o', m_PackageID: 'k', m_ProductId: 'gems', m_PurchaseTime: 4294967301, "
        "m_PurchaseState: 1, m_PurchaseToken: 't', m_DeveloperPayload: 'd', m_JSON: 'j', m_Signature: 's'}";
    // The objects follow one another without commas and still count as a list of 100. That is far
    // more than the 16 local references JNI guarantees, so a native that kept one for each
    // purchase would go past them.
    std::string hundred;
    for (int purchase = 0; purchase < 100; ++purchase)
        hundred += gems;
    // The text stands before the code in these records although Java passes the code first: -1001,
    // 'gone' gives "gone -1001". The purchase time 4294967301 is 2^32 + 5 and arrives as 5.
    expect(Queued::Always,
           {{"native_SETUP_FINISHED_CALLBACK", "-1001, 'gone'", 0, "si", "gone -1001"},
            {"native_SERVICE_DISCONNECTED_CALLBACK", "", 1},
            {"native_PURCHASE_CALLBACK", "0, null, " + gems, 2, "si*(sssiissss)", "null 0 [o k gems 5 1 t d j s]"},
            {"native_PURCHASE_CALLBACK", "1, 'no', null", 2, "si*(s)", "no 1 null"},
            {"native_LIST_PRODUCTS_CALLBACK",
             "0, null, [{m_ProductID: 'gems', m_Type: 'inapp', m_Price: '1 €', m_Title: '💎 Gems', "
             "m_Description: 'd', m_PriceAmountMicros: '9', m_PriceCurrencyCode: 'EUR'}]",
             3, "sic#(sssssss)", "null 0 1 [gems inapp 1 € 💎 Gems d 9 EUR]"},
            {"native_RESTORE_CALLBACK", "0, null, [" + gems + ']', 4, "sic#(sssiissss)",
             "null 0 1 [o k gems 5 1 t d j s]"},
            {"native_RESTORE_CALLBACK", "0, null, [" + hundred + ']', 4, "sic", "null 0 100"},
            {"native_RESTORE_CALLBACK", "6, null, null", 4, "sic#(s)", "null 6 0 null"},
            {"native_CONSUME_CALLBACK", "0, null", 5, "si", "null 0"}});
}

TEST_F(Natives, SamsungInAppPurchasing) {
    start("extSamsungInAppPurchasing");
    // Starts the library, so it has to come before its natives are fired.
    call<s3eResult>(2, "group", true);
    const char* item = "issssssdssss";
    // A text that the object literal leaves out answers with its own name, which shows that it
    // landed in the right place.
    const std::string texts = "0 CurrencyUnit ItemDesc ItemDownloadUrl ItemId ItemImageUrl ";
    const std::string empty = " null null null null null null 0 null null null null";
    // One layout serves all three notifications, and places that a notification does not fill stay
    // null. The broken item loses its name and price but keeps its other texts. A status of 1, or
    // a null item, leaves the status followed by nulls and a price of 0.
    expect(Queued::Always, {{"native_itemDataCallback", "0, {price: 0.99}", 0, item,
                             texts + "ItemName 0.99 ItemPriceString null null null"},
                            {"native_entitlementCallback", "0, {broken: true}", 1, item,
                             texts + "null 0 ItemPriceString PaymentId PurchaseDate SubscriptionEndDate"},
                            {"native_purchaseFinishedCallback", "0, {price: 2}", 2, item,
                             texts + "ItemName 2 ItemPriceString PaymentId PurchaseDate null"},
                            {"native_purchaseFinishedCallback", "1, {}", 2, item, '1' + empty},
                            {"native_purchaseFinishedCallback", "0, null", 2, item, '0' + empty}});
}

TEST_F(Natives, AmazonIap) {
    start("extTvmAmazonIAP");
    const char* products = "c#(s)#(s)#(s)#(s)";
    // The list turns into four arrays side by side, so a null product is a null in all four. The
    // number after the list, 9 or -1, does not appear in the record.
    expect(Queued::ForACallback,
           {{"extTvmAmazonIAPAppPurchaseSuccessCallback", "'gems'", 0, "t", "gems"},
            {"extTvmAmazonIAPAppPurchaseSuccessCallback", "null", 0},
            {"extTvmAmazonIAPAppPurchaseFailCallback", "null, 2", 1, "si", "null 2"},
            {"extTvmAmazonIAPAppProductDataCallback", "[{sku: 's', price: 'p', desription: 'd', title: 't'}, null], 9",
             2, products, "2 [s, null] [p, null] [d, null] [t, null]"},
            {"extTvmAmazonIAPAppProductDataCallback", "null, -1", 2, products, "0 [] [] [] []"}});
}

TEST_F(Natives, Adjust) {
    start("extAdjust");
    // Holds the fields of all four notifications at once, so their shapes show which ones each of
    // them takes and in what order.
    const std::string all = R"('{"message": "m", "timestamp": "t", "event_token": "e", "adid": "a", )"
                            R"("will_retry": "w", "json_response": "j"}')";
    // Values that are not text, such as 7 or {}, read as null, just like a field that is absent.
    expect(Queued::Always,
           {{"attributionCallback",
             R"('{"tracker_token": "t", "tracker_name": "n", "network": "w", "campaign": "c", )"
             R"("ad_group": "g", "creative": "r", "click_label": "l"}')",
             0, "sssssss", "t n w c g r l"},
            {"attributionCallback", R"('{"tracker_token": 7, "tracker_name": {}}')", 0, "sss", "null null null"},
            {"eventSuccessCallback", all, 1, "sssss", "m t e a j"},
            {"eventFailureCallback", all, 2, "ssssss", "m t e a w j"},
            {"sessionSuccessCallback", all, 3, "ssss", "m t a j"},
            {"sessionFailureCallback", all, 4, "sssss", "m t a w j"},
            {"deeplinkCallback", "'a'", 5, "t", "a"},
            {"deferredDeeplinkCallback", "'b'", 6, "t", "b"},
            {"googleAdIdCallback", "'c'", 7, "t", "c"},
            {"idfaCallback", "null", 8}});

    (void)host.takeTraces();
    // A null, JSON that is not an object, and a million nested brackets, which could exhaust the
    // stack of a parser that recurses without a limit. All three must end in one trace line and an
    // empty queue.
    for (const std::string& broken :
         {std::string("null"), std::string("'[1]'"), '\'' + std::string(1'000'000, '[') + '\''}) {
        fire("eventFailureCallback", broken);
        EXPECT_EQ(host.queued(), 0U);
        EXPECT_EQ(host.takeTraces(), "EXTADJUST: Error parsing event failure data json string!\n");
    }
}

TEST_F(Natives, VkAndViber) {
    // extVK comes last because the two natives checked after the loop are its own and need it
    // started.
    for (const std::string name : {"extViber", "extVK"}) {
        start(name);
        expect(Queued::ForACallback,
               {{name + "RequestCallback", "'token'", 0, "t", "token"},
                {name + "GiftRequestCallback", "{m_data: 'd', m_id: 'i', m_from: 'f', m_message: 'm'}", 1, "sssss",
                 "d i f null m"},
                {name + "GiftRequestCallback", "null", 1}});
    }
    expect(Queued::ForACallback,
           {{"extVKInfoRequestCallback", "'a'", 2, "t", "a"}, {"extVKInfoRequestErrorCallback", "'b'", 3, "t", "b"}});
}

TEST_F(Natives, Advertising) {
    start("extChartboost");
    expect(Queued::Always, {{"extChartboostInitCompleteCallback", "7", 0, "i", "7"},
                            {"extChartboostLocationStateChanged", "2, 'menu', null", 1, "iss", "2 menu null"}});
    start("extTvmAdColony");
    expect(Queued::Always, {{"native_INIT_RESULT", "7, 'why'", 0, "is", "7 why"},
                            {"native_ZONE_STATE_CHANGED", "4, 'zone', null", 1, "iss", "4 zone null"}});
    start("extAppodealAds");
    // The number that Java passes is itself the notification, which has no data.
    expect(Queued::Always, {{"nativeCallback", "14", 14}});

    start("extSuperSonic");
    expectSignals(0, {"SESSION_STARTED", "REWARDED_VIDEO_INIT_FAIL", "REWARDED_VIDEO_OPENED", "REWARDED_VIDEO_CLOSED",
                      "REWARDED_VIDEO_START", "REWARDED_VIDEO_END", "REWARDED_VIDEO_REWARDED", "",
                      "INTERSTITIAL_INIT_FAIL", "INTERSTITIAL_SHOW_SUCCESS", "INTERSTITIAL_SHOW_FAIL",
                      "INTERSTITIAL_AD_CLICKED", "INTERSTITIAL_AD_CLOSED"});
    // The flag arrives as a number with the opposite sense: true gives 0 and false gives 1.
    expect(Queued::ForACallback, {{"native_REWARDED_VIDEO_AVAILABILITY_CHANGED", "true", 7, "i", "0"},
                                  {"native_INTERSTITIAL_AVAILABILITY_CHANGED", "false", 13, "i", "1"}});
    // Ending the library takes its natives away from Java, so this has to stay after its other
    // cases.
    library->terminate();
    EXPECT_THAT(fire("native_SESSION_STARTED"), HasSubstr("UnsatisfiedLinkError"));

    start("extTvmGoogleMobileAds");
    expectSignals(0, {"AD_CLOSED_CALLBACK", "AD_FAILED_TO_LOAD_CALLBACK", "AD_LEFT_APPLICATION_CALLBACK",
                      "AD_OPENED_CALLBACK", "AD_LOADED_CALLBACK", "", "REWARDED_CALLBACK",
                      "REWARDED_VIDEO_AD_CLOSED_CALLBACK", "REWARDED_VIDEO_AD_FAILED_TO_LOAD_CALLBACK",
                      "REWARDED_VIDEO_AD_LEFT_APPLICATION_CALLBACK", "REWARDED_VIDEO_AD_LOADED_CALLBACK",
                      "REWARDED_VIDEO_AD_OPENED_CALLBACK", "REWARDED_VIDEO_STARTED_CALLBACK",
                      "REWARDED_VIDEO_FAILED_TO_SHOW_CALLBACK"});

    start("extFlurry");
    expectSignals(0, {"CALLBACK_BANNER_FAILED", "CALLBACK_BANNER_CLICKED", "", "INTERSTITIAL_CLICKED",
                      "INTERSTITIAL_DISPLAY", "INTERSTITIAL_REWARDED", "INTERSTITIAL_CLOSED"});
    expect(Queued::ForACallback, {{"native_INTERSTITIAL_FAILED", "-5", 2, "i", "-5"}});
}

TEST_F(Natives, TheSmallLibraries) {
    start("extTvmAmazonAws");
    expect(Queued::Always,
           {{"ext_TVMAMAZONAWS_TOKEN_RECIEVED_CALLBACK", "null", 0},
            {"ext_TVMAMAZONAWS_MESSAGE_RECIEVED_CALLBACK", "'title', 'text', null", 1, "sss", "title text null"},
            {"ext_TVMAMAZONAWS_APP_LAUNCHED_WITH_DATA_CALLBACK", "'data'", 2, "t", "data"}});
    start("extGoogleAPKDownloader");
    expect(Queued::Always, {{"native_onResponseCallback", "3", 0, "i", "3"},
                            {"native_onDownloadUpdate", "0.25", 1, "f", "0.25"},
                            {"native_onDownloadCompleteCallback", "'/obb/игра'", 2, "t", "/obb/игра"}});
    start("extAndroidAppirater");
    expect(Queued::Always, {{"native_onButtonClickCallback", "2", 0, "i", "2"}});

    start("extTvmSystem");
    // The longest text that is delivered. With one character more, as fired below, the whole event
    // is dropped and not shortened. A null arrives as an empty text.
    const std::string longest(127, 'x');
    expect(Queued::Always, {{"extTvmSystemEventCallback", "4, '" + longest + '\'', 0, "it", "4 " + longest},
                            {"extTvmSystemEventCallback", "4, null", 0, "it", "4 "}});
    fire("extTvmSystemEventCallback", "4, 'x" + longest + '\'');
    EXPECT_EQ(host.queued(), 0U);
}

} // namespace

} // namespace tessarine::test
