// The slots that hand their arguments straight to a Java method.

#include "tests/extensions/ExtensionTest.h"

#include <sstream>

namespace tessarine::test {

namespace {

// Too large for 32 bits, so a slot that narrows the number on its way to Java gives itself away.
// The low 32 bits of 5000000000 alone would read 705032704.
constexpr int64 kLarge = 5'000'000'000;
// Has static storage, so its address can go to the slots that take a number by pointer. 2.5 is
// exact in binary and prints without rounding.
constexpr double kNumber = 2.5;

/// The first object that Java has made.
struct Handle {
    // What slot 2 of extFacebook returns. Wrapped in a type of its own, the pointer selects the
    // show overload below; a bare void* would print as an address that can change from run to run.
    void* pointer;
};

// Writes an argument the way the test's Java records it, so that the two texts can be compared.
// boolalpha turns true into "true" instead of 1 and leaves numbers and texts alone.
void show(std::ostream& text, const auto& value) {
    text << std::boolalpha << value;
}
// A slot given a pointer to a number is expected to pass on the number itself, so the value behind
// the pointer is printed. This plain function wins over the template above, which matches equally
// well and would print the address. The pointer must not be null.
void show(std::ostream& text, const double* value) {
    text << *value;
}
void show(std::ostream& text, Handle) {
    text << "#1";
}

// Serves the tests below: start brings up a library, then expect takes slot numbers paired with
// the Java methods they lead to, plus one set of arguments for the whole list. Slots with the same
// signature can therefore share a call.
struct Forwarding : ExtensionTest {
    /// Each slot calls its method with these arguments and gives Java's answer.
    template <typename Result, typename... Arguments>
    void expect(std::initializer_list<std::pair<int, std::string>> slots, Arguments... arguments) {
        // Built once, because the slots in the list share the arguments. "a" and 2 give "a, 2";
        // without arguments it stays empty and the expected call ends in "()".
        std::ostringstream list;
        // Empty before the first argument and ", " from then on, since std::exchange gives back
        // the old value. Without arguments the fold expands to nothing and the variable goes
        // unused, hence the attribute.
        [[maybe_unused]] const char* comma = "";
        ((list << std::exchange(comma, ", "), show(list, arguments)), ...);
        // takeCalls hands over the record and empties it, so taking it first keeps calls from an
        // earlier slot or from the set-up out of the comparison below.
        for (const auto& [slot, method] : slots) {
            (void)java.takeCalls();
            // The result type picks the check at compile time, as a void call has no value to
            // compare. Text is compared by content with "answer"; other results must equal 5
            // converted to their type, so true for bool and 5.0 for double. A failed ASSERT leaves
            // this function but not the test, which goes on with its next expect.
            if constexpr (std::is_void_v<Result>)
                call(slot, arguments...);
            else if constexpr (std::is_pointer_v<Result>)
                ASSERT_STREQ(call<Result>(slot, arguments...), "answer") << method;
            else
                ASSERT_EQ(call<Result>(slot, arguments...), static_cast<Result>(5)) << method;
            // Compares the whole record, so an extra Java call, a missing one or swapped arguments
            // fail. For slot 0 of extGooglePlayGames the text is "s3eGPGInitialize(true, 2)".
            ASSERT_EQ(java.takeCalls(), method + '(' + list.str() + ')');
        }
    }
};

// The numbers are positions in the library's slot table, so a slot inserted or moved there shifts
// the pairs here. The names are compared letter by letter and must stay spelled as they are
// recorded.
TEST_F(Forwarding, GooglePlayGames) {
    start("extGooglePlayGames");
    expect<int>({{0, "s3eGPGInitialize"}}, true, 2);
    expect<void>({{1, "s3eGPGDeInitialize"},
                  {6, "s3eGPGShowAchievementsUI"},
                  {10, "s3eGPGShowAllLeaderBoardsUI"},
                  {19, "s3eGPGGetRequests"},
                  {23, "s3eGPGShowSettingsUI"}});
    expect<void>({{4, "s3eGPGUnlockAchievement"},
                  {8, "s3eGPGShowLeaderboardUI"},
                  {16, "s3eGPGGetMe"},
                  {17, "s3eGPGGetFriends"},
                  {21, "s3eGPGDeleteRequest"},
                  {24, "s3eGPGLogEvent"}},
                 "a");
    expect<void>({{5, "s3eGPGUnlockIncrementalAchievement"}}, "a", 2);
    // The two texts differ, so exchanging the first and last argument shows up against "a, 2, c".
    expect<void>({{7, "s3eGPGSubmitLeaderboardScore"}}, "a", 2, "c");
    // Nothing follows the list, so the expected calls end in "()". Java's 5 has to come back as
    // true.
    expect<bool>({{9, "s3eGPGIsSignedIn"}, {22, "s3eGPGInstalled"}, {25, "s3eGPGFitnessAvailable"}});
    expect<void>({{11, "s3eGPGShareOnWall"}}, "a", "b");
    expect<void>({{12, "s3eGPGCloudSave"}}, 1, "b");
    expect<void>({{13, "s3eGPGCloudLoad"},
                  {14, "s3eGPGCloudDelete"},
                  {18, "s3eGPGGetInvitableFriends"},
                  {26, "s3eGPGFitnessDataRequest"}},
                 1);
    expect<void>({{15, "s3eGPGCloudResolve"}}, 1, "b", "c");
    expect<void>({{20, "s3eGPGPostRequest"}}, 1, "b", "c", "d");
}

TEST_F(Forwarding, TvmSystem) {
    start("extTvmSystem");
    expect<bool>({{2, "extTvmSystemLocalDeviceSynchronizationAvailable"}});
    expect<void>({{4, "extTvmSystemLoadStepCompleted"}}, 1);
    expect<void>({{8, "extTvmSystemSetAppStateParam"}}, "a", "b", true);
    // The suffix keeps the argument a float when the pack deduces its type; a plain 1.5 would be
    // passed as a double.
    expect<void>({{9, "extTvmSystemSetAppStateParamF"}}, "a", 1.5F, true);
    expect<void>({{10, "extTvmSystemSetAppStateParamI"}}, "a", 2, true);
    expect<void>({{11, "extTvmSystemSendError"}}, "a", "b");
    expect<void>({{12, "extTvmSystemPreventSleep"}}, true);
    expect<void>({{14, "extTvmSystemExit"}});
    expect<bool>({{17, "extTvmSystemFileIsDir"},
                  {18, "extTvmSystemFileIsFile"},
                  {23, "extTvmSystemCanOpenURL"},
                  {24, "extTvmSystemOpenURL"}},
                 "a");
    expect<int>({{19, "extTvmSystemGetInt"}}, 1);
    expect<const char*>({{20, "extTvmSystemGetString"}}, 1);
}

TEST_F(Forwarding, Adjust) {
    start("extAdjust");
    expect<void>({{2, "adjust_SetEnabled"}, {4, "adjust_SetOfflineMode"}}, true);
    expect<void>({{5, "adjust_SetReferrer"},
                  {6, "adjust_SetDeviceToken"},
                  {10, "adjust_RemoveSessionCallbackParameter"},
                  {11, "adjust_RemoveSessionPartnerParameter"}},
                 "a");
    expect<void>({{7, "adjust_SendFirstPackages"},
                  {12, "adjust_ResetSessionCallbackParameters"},
                  {13, "adjust_ResetSessionPartnerParameters"},
                  {14, "adjust_GetGoogleAdId"},
                  {15, "adjust_GetIdfa"}});
    expect<void>({{8, "adjust_AddSessionCallbackParameter"}, {9, "adjust_AddSessionPartnerParameter"}}, "a", "b");
}

TEST_F(Forwarding, GameCircle) {
    start("extGameCircle");
    expect<void>({{2, "extGameCircleInitialize"},
                  {12, "extGameCircleSetPopUpLocation"},
                  {20, "extGameCircleWhispersyncGetKeys"}},
                 1);
    expect<void>({{3, "extGameCircleTerminate"},
                  {5, "extGameCircleShowSignInPage"},
                  {6, "extGameCircleGetPlayerAlias"},
                  {7, "extGameCircleGetPlayerID"},
                  {8, "extGameCircleShowAchievementsOverlay"},
                  {10, "extGameCircleGetAllAchievements"},
                  {14, "extGameCircleGetLeaderboardsList"},
                  {18, "extGameCircleWhispersyncFlush"},
                  {19, "extGameCircleWhispersyncSynchronize"}});
    expect<bool>({{4, "extGameCircleIsReady"}});
    expect<void>({{9, "extGameCircleUpdateAchievementProgress"},
                  {15, "extGameCircleSubmitScore"},
                  {16, "extGameCircleGetScores"},
                  {17, "extGameCircleGetLocalPlayerScore"}},
                 "a", 2);
    expect<void>({{11, "extGameCircleGetAchievement"},
                  {13, "extGameCircleShowLeaderboardOverlay"},
                  {36, "extGameCircleWhispersyncGetHighNumberList"},
                  {37, "extGameCircleWhispersyncGetLatestNumberList"},
                  {38, "extGameCircleWhispersyncGetLatestStringList"},
                  {39, "extGameCircleWhispersyncGetLowNumberList"},
                  {40, "extGameCircleWhispersyncGetStringSet"}},
                 "a");
    // These slots receive the address of the number, yet the expected arguments are "a, 2.5".
    expect<void>({{21, "extGameCircleWhispersyncSetAccumulatingNumber"},
                  {22, "extGameCircleWhispersyncSetHighestNumber"},
                  {23, "extGameCircleWhispersyncSetHighNumberList"},
                  {24, "extGameCircleWhispersyncSetLatestNumber"},
                  {25, "extGameCircleWhispersyncSetLatestNumberList"},
                  {28, "extGameCircleWhispersyncSetLowestNumber"},
                  {29, "extGameCircleWhispersyncSetLowNumberList"}},
                 "a", &kNumber);
    expect<void>({{26, "extGameCircleWhispersyncSetLatestString"},
                  {27, "extGameCircleWhispersyncSetLatestStringList"},
                  {30, "extGameCircleWhispersyncSetStringSet"}},
                 "a", "b");
    expect<double>({{31, "extGameCircleWhispersyncGetAccumulatingNumber"},
                    {32, "extGameCircleWhispersyncGetHighestNumber"},
                    {33, "extGameCircleWhispersyncGetLatestNumber"},
                    {35, "extGameCircleWhispersyncGetLowestNumber"}},
                   "a");
    expect<const char*>({{34, "extGameCircleWhispersyncGetLatestString"}}, "a");
}

TEST_F(Forwarding, Facebook) {
    start("extFacebook");
    // Must run before the expects, which pass its result as their first argument. The handle is
    // the first object Java makes, so it prints as "#1". The Java call recorded here is dropped by
    // the first takeCalls in expect.
    const Handle handle{library->call<void*>(2, "id", "version")};
    expect<int>({{7, "s3eFBSession_Logout"},
                 {17, "s3eFBDialog_ErrorCode"},
                 {30, "s3eFBRequest_ErrorCode"},
                 {33, "s3eFBRequest_ResponseType"},
                 {37, "s3eFBRequest_ResponseArrayCount"}},
                handle);
    expect<bool>({{8, "s3eFBSession_LoggedIn"},
                  {16, "s3eFBDialog_Error"},
                  {19, "s3eFBDialog_Complete"},
                  {29, "s3eFBRequest_Error"},
                  {32, "s3eFBRequest_Complete"}},
                 handle);
    expect<const char*>({{9, "s3eFBSession_AccessToken"},
                         {18, "s3eFBDialog_ErrorString"},
                         {20, "s3eFBDialog_DidCompleteWithUrl"},
                         {21, "s3eFBDialog_DidNotCompleteWithUrl"},
                         {31, "s3eFBRequest_ErrorString"},
                         {34, "s3eFBRequest_ResponseRaw"},
                         {35, "s3eFBRequest_ResponseAsString"}},
                        handle);
    expect<int>({{12, "s3eFBDialog_AddParamString"}, {25, "s3eFBRequest_AddParamString"}}, handle, "b", "c");
    // Expects "#1, b, -5000000000", which checks the sign as well as the full width.
    expect<int>({{14, "s3eFBDialog_AddParamNumber"}, {26, "s3eFBRequest_AddParamNumber"}}, handle, "b", -kLarge);
    expect<int64>({{36, "s3eFBRequest_ResponseAsNumber"}}, handle);
    expect<const char*>({{38, "s3eFBRequest_ResponseArrayItemAsString"}}, handle, 2);
    expect<bool>({{39, "s3eFBRequest_ResponseDictionaryContainsItem"}}, handle, "b");
    expect<const char*>({{40, "s3eFBRequest_ResponseDictionaryItemAsString"}}, handle, "b");
}

TEST_F(Forwarding, TvmGooglePlayBilling) {
    start("extTvmGooglePlayBilling");
    expect<void>({{3, "extTvmGooglePlayBillingStop"}, {7, "extTvmGooglePlayBillingRestoreTransactions"}});
    expect<int>({{4, "extTvmGooglePlayBillingIsSupported"}});
    expect<void>({{5, "extTvmGooglePlayBillingRequestPurchase"}}, "a", true, "c");
    expect<void>({{8, "extTvmGooglePlayBillingConsumeItem"}}, "a");
}

TEST_F(Forwarding, SamsungInAppPurchasing) {
    start("extSamsungInAppPurchasing");
    // This library is started through slot 2 and not by an init function, so the call has to come
    // before the other slots are used. Its result is not checked here.
    library->call<s3eResult>(2, "group", true);
    // Terminate comes first and the slots after it must still forward, so ending must not drop the
    // Java methods found at the start.
    expect<void>({{3, "extSamsungInAppPurchasingTerminate"}});
    expect<int>({{5, "extSamsungInAppPurchasingGetItemData"}, {6, "extSamsungInAppPurchasingEnumerateEntitlements"}}, 1,
                2);
    expect<int>({{7, "extSamsungInAppPurchasingPurchaseItem"}}, "a");
    expect<void>({{8, "extSamsungInAppPurchasingSetDeveloperState"}}, 1);
}

TEST_F(Forwarding, TvmAmazonAws) {
    start("extTvmAmazonAws");
    expect<void>({{3, "extTvmAmazonAwsAnalyticsStart"}}, "a", "b");
    expect<void>({{4, "extTvmAmazonAwsStartMessaging"}}, true);
}

TEST_F(Forwarding, VK) {
    start("extVK");
    expect<void>({{3, "extVKCheckInitURL"}, {6, "extVKLogout"}});
    expect<void>({{4, "extVKInitSDK"}}, 1);
    expect<void>({{5, "extVKSendRequest"}}, "a", "b", "c");
}

TEST_F(Forwarding, Viber) {
    start("extViber");
    expect<void>({{2, "extViberAutorize"}}, "a", "b", "c");
    expect<void>({{3, "extViberCheckInitURL"}});
}

TEST_F(Forwarding, Chartboost) {
    start("extChartboost");
    expect<void>({{2, "extChartboostSetAppID"},
                  {3, "extChartboostSetAppSignature"},
                  {6, "extChartboostCacheInterstitial"},
                  {7, "extChartboostShowInterstitial"},
                  {8, "extChartboostShowRewarded"},
                  {9, "extChartboostCacheRewarded"},
                  {10, "extChartboostCacheMoreApps"},
                  {11, "extChartboostShowMoreApps"}},
                 "a");
    expect<void>({{4, "extChartboostStartSession"}, {5, "extChartboostRequestAd"}});
}

TEST_F(Forwarding, TvmAmazonIAP) {
    start("extTvmAmazonIAP");
    expect<void>({{2, "extTvmAmazonIAPRequestPayment"}}, "a");
}

TEST_F(Forwarding, TvmAdColony) {
    start("extTvmAdColony");
    expect<void>({{3, "extTvmAdColonyLoadAd"}, {4, "extTvmAdColonyShowAd"}}, "a");
}

TEST_F(Forwarding, GoogleAPKDownloader) {
    start("extGoogleAPKDownloader");
    expect<void>({{2, "extGoogleAPKDownloaderInitialize"}}, 1, 2, true);
    expect<void>({{3, "extGoogleAPKDownloaderCancelDownload"}});
}

TEST_F(Forwarding, Flurry) {
    start("extFlurry");
    expect<void>({{2, "extFlurryStart"},
                  {7, "extFlurryEndTimedEvent"},
                  {9, "extFlurrySetUserID"},
                  {16, "extFlurrySetDefaultText"},
                  {22, "extFlurryHideAd"}},
                 "a");
    expect<void>({{3, "extFlurryEndSession"},
                  {15, "extFlurryAppCircleEnable"},
                  {18, "extFlurryShowOfferWall"},
                  {23, "extFlurryHideAllAds"}});
    expect<void>({{4, "extFlurrySetCrashReportingEnabled"}, {17, "extFlurryShowAdBanner"}, {19, "s3eDebugAdEnabled"}},
                 true);
    expect<void>({{5, "extFlurryLogEvent"}, {21, "extFlurryShowAdInterstitial"}}, "a", true);
    expect<void>({{8, "extFlurryLogError"}}, "a", "b");
}

TEST_F(Forwarding, SuperSonic) {
    start("extSuperSonic");
    expect<void>({{2, "extSuperSonicStartSession"},
                  {4, "extSuperSonicShowRewardedVideo"},
                  {6, "extSuperSonicShowInterstitial"}});
    expect<bool>({{3, "extSuperSonicIsRewardedVideoAwalable"}, {5, "extSuperSonicIsInterstitialAwalable"}});
    expect<void>({{7, "extSuperSonicSetAppId"}, {8, "extSuperSonicSetPlacement"}}, "a");
}

TEST_F(Forwarding, TvmGoogleMobileAds) {
    start("extTvmGoogleMobileAds");
    expect<void>({{3, "extTvmGoogleMobileAdsLoadAd"}, {4, "s3eTvmGoogleMobileLoadRewardedVideoAd"}}, "a");
    expect<void>({{5, "s3eTvmGoogleMobileShowRewardedVideoAd"}, {6, "s3eTvmGoogleMobileShowInterstitialAd"}});
}

TEST_F(Forwarding, AppodealAds) {
    start("extAppodealAds");
    expect<void>({{2, "s3eAppodealInitialize"}}, "a", 2);
    expect<bool>({{3, "s3eAppodealShow"}, {7, "s3eAppodealIsLoaded"}, {8, "s3eAppodealIsPrecache"}}, 1);
    expect<void>({{4, "s3eAppodealConfirm"}, {5, "s3eAppodealHide"}, {6, "s3eAppodealCache"}}, 1);
    expect<void>({{9, "s3eAppodealSetAutoCache"}, {10, "s3eAppodealSetOnLoadedTriggerBoth"}}, 1, true);
    expect<void>({{11, "s3eAppodealDisableNetwork"}}, "a");
    expect<void>({{12, "s3eAppodealDisableLocationCheck"}, {13, "s3eAppodealDisableWriteExternalStorageCheck"}});
    expect<void>({{14, "s3eAppodealSetTesting"}}, true);
}

TEST_F(Forwarding, Notifications) {
    start("extNotifications");
    expect<int>({{2, "extNotificationsGetLaunchNotification"}});
    expect<int>({{6, "extNotificationsErase"}}, "a", "b");
    // If the sign were lost while widening the 16 bits, the record would read 65529 instead of -7.
    expect<void>({{7, "extNotificationsSetAppBadge"}}, int16{-7});
}

TEST_F(Forwarding, AndroidAppirater) {
    start("extAndroidAppirater");
    // Nine arguments are more than the common 64-bit calling conventions pass in registers, so the
    // last ones travel on the stack. The differing values reveal one that is shifted or swapped.
    expect<int>({{2, "AppiraterInit"}}, "a", "b", "c", "d", "e", true, 7, 8, 9);
    expect<int>({{3, "AppiraterEventOccured"}});
}

TEST_F(Forwarding, ShareDialog) {
    start("extShareDialog");
    expect<void>({{2, "showShareDialog"}}, "a", "b", "c");
}

TEST_F(Forwarding, AndroidSystemUI) {
    start("extAndroidSystemUI");
    expect<void>({{0, "extAndroidSystemUISetVisibility"}}, 1, true);
}

TEST_F(Forwarding, WebView) {
    start("extWebView");
    constexpr std::intptr_t kView = 7;
    // The view comes back as wide as a pointer; read as an int it would lose its upper half on a
    // 64-bit system.
    expect<std::intptr_t>({{2, "extWebViewCreate"}}, true);
    expect<int>({{5, "extWebViewCreateModal"}}, "a");
    expect<int>({{6, "extWebViewRelease"}, {9, "extWebViewHide"}, {11, "extWebViewClearCache"}}, kView);
    expect<int>({{3, "extWebViewNavigate"}, {12, "extWebViewSendJavaScript"}}, kView, "b");
    expect<int>({{13, "extWebViewResize"}}, kView, 0, 2, 3, 4);
    // Two slots lead to the same Java method, so both must leave "extWebViewGetHandleProperty(7,
    // 4)".
    expect<int>({{14, "extWebViewGetHandleProperty"}, {16, "extWebViewGetHandleProperty"}}, kView, 4);
    expect<int>({{15, "extWebViewSetHandleProperty"}}, kView, 25, 3);
}

} // namespace

} // namespace tessarine::test
