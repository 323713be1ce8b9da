/*
 * Runs the libraries listed in contracts() through what they have in common: loading,
 * initialising, registering callbacks, failing, ending and passing text. A test loads a library
 * through the host, calls its slots or fires its natives, then reads what the host traced and
 * queued and what Java recorded. Reading a record with a take method also empties it, so the order
 * of those reads matters. Several libraries can be loaded side by side, while library points at
 * the one in use.
 */
#include "tests/extensions/ExtensionTest.h"

#include <cstdio>

namespace tessarine::test {

namespace {

using namespace testing;

constexpr char kErrorReport[] = "extTvmSystemSendError(java::JNI exception, )";

// Lists the names a library offers to others, one per line, by reading the output of nm. The
// deleter closes the pipe after the text has been copied. Output past 4096 bytes is cut off.
std::string exportsOf(const std::string& path) {
    const std::unique_ptr<FILE, int (*)(FILE*)> names(popen(("nm -Dj --defined-only '" + path + "'").c_str(), "r"),
                                                      pclose);
    char text[4096] = {};
    return {text, std::fread(text, 1, sizeof text, names.get())};
}

int32 ignoring(void*, void*) {
    return 0;
}

struct Glue : ExtensionTest {
    /// Samsung's library is started by the game.
    [[nodiscard]] s3eResult init() const {
        // An answer of 0 reads as S3E_RESULT_SUCCESS where a library passes on what Java returns.
        java.answer("0");
        return library->init ? library->init() : call<s3eResult>(2, "group", true);
    }
};

// Leaves a reference behind on purpose, to show that the counter moves and a check built on it can
// fail.
TEST_F(Glue, TheRigSeesOneLocalReferenceLeftBehind) {
    const int before = java.localReferences();
    const jstring left = java.env()->NewStringUTF("left");
    EXPECT_EQ(java.localReferences(), before + 1);
    java.env()->DeleteLocalRef(left);
}

TEST_F(Glue, AllLibrariesRegisterStartAndEndInOneProcess) {
    std::vector<s3eEdkTermFn> terminations;
    for (const Contract& each : contracts()) {
        SCOPED_TRACE(each.name);
        // With a single exported name, the libraries' other symbols cannot clash in the one
        // process.
        EXPECT_EQ(exportsOf(MobileHost::pathOf(each.name)), "RegisterExt\n");
        start(each.name);
        EXPECT_EQ(library->name, each.name);
        EXPECT_THAT(library->slots, AllOf(SizeIs(each.slotCount), Each(NotNull())));
        EXPECT_EQ(library->globalDataSize, library->name == "extAdjust" ? 1 : 0);
        EXPECT_THAT(host.takeTraces(), HasSubstr(each.successLine));
        if (library->terminate)
            terminations.push_back(library->terminate);
        if (each.registerSlot < 0)
            continue;
        call(each.registerSlot, 0, ignoring, &host);
        EXPECT_THAT(host.callbacks,
                    ElementsAre(FieldsAre(each.id, each.notificationCount, 0, NotNull(), &host, nullptr)));
        // The slot after the registering one takes the callback away again; otherwise ElementsAre
        // would find two entries at the next library.
        call(each.registerSlot + 1, 0, ignoring);
        EXPECT_THAT(host.callbacks, IsEmpty());
    }
    EXPECT_EQ(terminations.size(), contracts().size() - 1);
    for (const s3eEdkTermFn terminate : terminations)
        terminate();
    EXPECT_EQ(java.takeCalls(), "extGameCircleTerminate()\nextNotificationsTerminate()");
    EXPECT_THAT(host.takeTraces(),
                AllOf(HasSubstr("GOOGLEPLAYGAMES terminate success"), HasSubstr("SHAREDIALOG terminate")));
}

TEST_F(Glue, AnInitialisationFailsForAnythingThatIsMissingAndCanBeRepeated) {
    for (const Contract& each : contracts()) {
        library = &host.load(each.name);
        ASSERT_EQ(init(), S3E_RESULT_SUCCESS);
        // Taken after one successful start, so it includes the references that a started library
        // keeps. Failed and repeated starts must come back to this number.
        const int references = Java::globalReferences();
        int lookups = 0;
        for (;; ++lookups) {
            // Lets a later lookup fail in each round until init finishes without reaching it. With
            // three lookups, rounds 0, 1 and 2 fail and round 3 succeeds, so lookups ends as their
            // number.
            java.failLookupAfter(lookups);
            const s3eResult result = init();
            const bool failed = java.hasLookupFailed();
            ASSERT_EQ(result, failed ? S3E_RESULT_ERROR : S3E_RESULT_SUCCESS) << each.name << ", lookup " << lookups;
            if (!failed)
                break;
        }
        EXPECT_GE(lookups, 3) << each.name;
        EXPECT_EQ(Java::globalReferences(), references) << each.name;
    }
    EXPECT_THAT(
        host.takeTraces(),
        AllOf(
            HasSubstr(
                "TEST: TEST RegisterNatives failed error:-1\nextVK: One or more java methods could not be found\n"),
            HasSubstr(
                "Java methods not found extSamsungInAppPurchasingTerminate ()V\nSAMSUNGINAPPPURCHASING: One or more")));
}

TEST_F(Glue, NothingCrashesWithoutTheHostsServices) {
    for (const Contract& each : contracts())
        EXPECT_THAT(host.load(each.name, {}).slots, IsEmpty());
    start("extTvmAmazonIAP");
    // Leaves the services other than registration null, so the slots exist but callbacks, queue
    // and trace lines have nowhere to go.
    library = &host.load("extTvmAmazonIAP", {.m_s3eEdkRegister = MobileHost::allServices().m_s3eEdkRegister});
    (void)host.takeTraces();
    EXPECT_EQ(library->init(), S3E_RESULT_SUCCESS);
    EXPECT_EQ(call<s3eResult>(0, 0, ignoring, nullptr), S3E_RESULT_ERROR);
    fire("extTvmAmazonIAPAppPurchaseFailCallback", "'gems', 1");
    EXPECT_EQ(host.queued(), 0U);
    EXPECT_EQ(host.takeTraces(), "");
}

TEST_F(Glue, AMethodThatThrowsIsReportedOnceAndNeverReadsAsSuccess) {
    start("extSamsungInAppPurchasing");
    ASSERT_EQ(init(), S3E_RESULT_SUCCESS);
    const MobileHost::Library& samsung = *library;
    start("extWebView");
    const MobileHost::Library& web = *library;
    start("extNotifications");
    (void)java.takeCalls();
    // The receiver of the report throws too.
    java.answer("throw");
    ASSERT_EQ(call<s3eResult>(6, "id", "text"), S3E_RESULT_ERROR);
    // The report throws as well and must not be reported in turn, so the record has two lines and
    // no third.
    ASSERT_EQ(java.takeCalls(), std::string("extNotificationsErase(id, text)\n") + kErrorReport);
    EXPECT_EQ(call<std::int8_t>(4), 0);
    EXPECT_EQ(samsung.call<int>(7, "gems"), -1);
    EXPECT_EQ(web.call<int>(15, &host, 1, 1), -1);
    EXPECT_EQ(web.call<int>(14, &host, 1), 0);

    // Makes the lookup for the report itself fail, so the record holds the slot's own call and no
    // report.
    java.failLookupAfter(0);
    (void)java.takeCalls();
    call(7, int16{1});
    EXPECT_TRUE(java.hasLookupFailed()) << "the application has no system extension";
    EXPECT_EQ(java.takeCalls(), "extNotificationsSetAppBadge(1)");
}

TEST_F(Glue, TextsCrossAsUtf8InBothDirections) {
    start("extGoogleAPKDownloader");
    listen(2, "t");
    // An emoji takes four bytes in UTF-8, while JNI's own modified UTF-8 spells it as two
    // surrogates of three bytes.
    for (const std::string text : {"", "Привет", "a😀b😀", "\xED\x9F\xBF\xF4\x8F\xBF\xBF"}) {
        fire("native_onDownloadCompleteCallback", '\'' + text + '\'');
        EXPECT_EQ(hear(), "2: " + text);
    }
    start("extTvmAdColony");
    // An invalid byte becomes one replacement character: three between a and z give three, and a
    // sequence cut after two bytes gives two. A null text reaches Java as null.
    const std::pair<const char*, std::string> cases[] = {{"é😀 and on", "é😀 and on"},
                                                         {nullptr, "null"},
                                                         {"a\xFF\xC0\x80z", "a���z"},
                                                         {"\xED\xA0\xBD!", "���!"},
                                                         {"cut \xF0\x9F", "cut ��"}};
    for (const auto& [text, seen] : cases) {
        call(3, text);
        EXPECT_EQ(java.takeCalls(), "extTvmAdColonyLoadAd(" + seen + ')');
    }
}

} // namespace

} // namespace tessarine::test
