/*
 * Checks the picture cache with its two files, and the loader that fetches, decodes and caches
 * pictures. Cache tests close the cache, change the clock or the files and open it again, so that
 * the outcome rests on what was written. Loader tests are the handler themselves and note each
 * callback as a line of text, while they answer the requests by hand. In both, a record that
 * cannot be used has to end as a miss or a new download.
 */
#include "tests/support/media/TestFiles.h"
#include "tests/viewer/social/SocialTesting.h"
#include "viewer/social/common/Md5.h"
#include "viewer/social/pictures/ICacheService.h"
#include "viewer/social/pictures/IPictureLoaderService.h"

namespace tessarine::viewer::social {
namespace {

using namespace test;
using namespace testing;

constexpr std::int64_t kMinuteMs = 60'000;

class Cache : public Test {
protected:
    void SetUp() override {
        cache.open();
        // The last argument is a lifetime in minutes: two minutes later the record with 1 is gone
        // and the one with 10 remains. Url and content lie back to back in the data file, so the
        // first record takes 8 + 11 bytes and the second begins at 19.
        cache.store("http://a", "short-lived", 1);
        cache.store("http://b", "lasting", 10);
        cache.close();
    }
    // The cache must be closed when this is called, because it is opened here on the changed
    // index.
    void changeIndex(const std::string& from, const std::string& to) {
        host.folder.write("cache_indx.db", strReplaceAll(host.folder.read("cache_indx.db"), from, to));
        cache.open();
    }

    RecordingHost host;
    ManualGameClock clock;
    ICacheService cache{host, clock};
};

TEST_F(Cache, WhatHasExpiredByTheCalendarIsSqueezedOut) {
    EXPECT_THAT(host.folder.read("cache_indx.db"), HasSubstr(md5Hex("http://a")));
    EXPECT_EQ(md5Hex("abc"), "900150983cd24fb0d6963f7d28e17f72");
    // The start of the clock counts in seconds, hence the division.
    clock.start += 2 * kMinuteMs / 1000;
    cache.open();
    EXPECT_FALSE(cache.find("http://a"));
    EXPECT_FALSE(cache.find("http://B"));
    EXPECT_EQ(cache.read("http://b"), "lasting");
    // Opening has moved the surviving record to the front, and the list of files shows that no
    // temporary one is left behind.
    EXPECT_EQ(host.folder.read("cache_data.db"), "http://blasting");
    EXPECT_THAT(host.folder.files(), ElementsAre("cache_data.db", "cache_indx.db"));
}

TEST_F(Cache, AnEntryThatDoesNotLeadToItsRecordIsAMiss) {
    const std::string index = host.folder.read("cache_indx.db");
    const std::string data = host.folder.read("cache_data.db");
    // Offset 0 leads to the record of the other url, and the largest 64-bit number would overflow
    // if a length were added to it. The content is 7 bytes long and ends the file, so 8 would
    // reach past the end.
    for (const auto& [from, to] : {std::pair{R"(kO="19")", R"(kO="0")"},
                                   {R"(kO="19")", R"(kO="9223372036854775807")"},
                                   {R"(dS="7")", R"(dS="8")"},
                                   {R"(dS="7")", R"(dS="-1")"},
                                   {R"(v="1")", R"(v="0")"}}) {
        changeIndex(from, to);
        EXPECT_EQ(cache.read("http://b"), std::nullopt) << to;
        EXPECT_FALSE(cache.find("http://b"));
        cache.close();
        // Both files are put back after the close, so that nothing the cache writes while closing
        // can spoil the next case.
        host.folder.write("cache_indx.db", index);
        host.folder.write("cache_data.db", data);
    }
}

TEST_F(Cache, ABrokenIndexStartsAfresh) {
    // Without its closing tag the index does not parse. The old records can then no longer be
    // found, so the data file is emptied as well.
    changeIndex("</indexes>", "");
    EXPECT_EQ(host.folder.read("cache_data.db"), "");
    cache.store("http://c", "new", 1);
    EXPECT_EQ(cache.read("http://c"), "new");
}

class PictureLoader : public Test, public OnlineRig, public IPictureLoadHandler {
protected:
    void SetUp() override { load(""); }
    void OnPictureLoadComplete(GData&, const std::string& url, int clipId) override {
        heard.push_back(url + ' ' + formatNumber(media.images.w(clipId)));
    }
    void OnPictureLoadError(GData&, const std::string& url, int errorCode) override {
        heard.push_back(url + " error " + std::to_string(errorCode));
    }
    IPictureLoaderService& loader() { return *engine().services.find<IPictureLoaderService>(); }
    // The loader keeps the target alive by itself: tests that drop the returned pointer are still
    // called back. It is needed for remove().
    GDataPtr push(const std::string& url, int queue = 1) {
        const auto target = std::make_shared<GData>();
        loader().push(*this, target, url, queue);
        return target;
    }
    // The request has to be sent before it can be answered, and the step afterwards brings the
    // result to the handler.
    void serve(const std::string& url, std::optional<std::string> body, int status = 200) {
        run();
        answer(url, std::move(body), status);
        step();
    }

    std::vector<std::string> heard;
    const std::string png = encodePng(filledBitmap(12, 12, kWhite));
};

TEST_F(PictureLoader, FetchesAFewAtATimeAndAfterARestartTakesTheCachedFirst) {
    EXPECT_FALSE(host.folder.exists("cache_indx.db"));
    const GDataPtr target = push("http://a");
    loader().push(*this, target, "http://refused", 1);
    push("http://b");
    run();
    EXPECT_THAT(network.requests, SizeIs(2));
    serve("http://a", png);
    serve("http://b", encodeJpeg(filledBitmap(16, 16, kWhite, Bitmap::kRgb)));
    restart();
    push("http://c");
    push("http://b");
    serve("http://c", png);
    EXPECT_THAT(heard, ElementsAre("http://a 12", "http://b 16", "http://b 16", "http://c 12"));
    EXPECT_THAT(network.requests, SizeIs(3));
}

TEST_F(PictureLoader, WhatIsNoUsablePictureIsAnErrorAndIsNotKept) {
    // No answer at all gives error 1. A bad status becomes the error code even when the body is a
    // good picture, and a body that is empty, cut short or 2049 pixels wide gives 2.
    for (const auto& [body, status] : {std::pair<std::optional<std::string>, int>{std::nullopt, 0},
                                       {png, 404},
                                       {"", 200},
                                       {png.substr(0, 40), 200},
                                       {encodePng(filledBitmap(2049, 1, kWhite)), 200}}) {
        push("http://a");
        serve("http://a", body, status);
    }
    EXPECT_THAT(heard, ElementsAre("http://a error 1", "http://a error 404", "http://a error 2", "http://a error 2",
                                   "http://a error 2"));
    EXPECT_EQ(host.folder.read("cache_data.db"), "");
}

TEST_F(PictureLoader, ACachedPictureThatIsDamagedIsFetchedAgain) {
    push("http://a");
    serve("http://a", png);
    // The url and the length stay right, so the index still leads to the record and the damage
    // shows only on decoding. The handler must not hear of it as an error.
    host.folder.write("cache_data.db", "http://a" + std::string(png.size(), 'x'));
    push("http://a");
    serve("http://a", png);
    EXPECT_THAT(heard, ElementsAre("http://a 12", "http://a 12"));
}

TEST_F(PictureLoader, APictureThatNobodyWantsAnyMoreIsFreed) {
    const GDataPtr started = push("http://a");
    push("http://b", 2);
    push("http://c");
    run();
    loader().remove(*started);
    loader().clear(this, 2);
    serve("http://a", png);
    EXPECT_THAT(log.text, HasSubstr("IGResImg::destroyClip"));
    serve("http://c", png);
    EXPECT_THAT(heard, ElementsAre("http://c 12"));
}

} // namespace
} // namespace tessarine::viewer::social
