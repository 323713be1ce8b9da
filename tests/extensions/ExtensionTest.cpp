/*
 * Lets a test play the game that uses an extension library: it loads the library, fires natives
 * from Java and listens to the notifications. `start()` comes first, as it finds the contract that
 * `fire()` and `listen()` read. Callbacks turn each record into text by a shape string and collect
 * it until `hear()` takes it, so tests compare plain strings instead of sharing structs with the
 * library.
 */
#include "tests/extensions/ExtensionTest.h"

#include <cstring>
#include <sstream>

namespace tessarine::test {

namespace {

// Macros, since only literals join with the literal that follows them.
#define MARMALADE "com/ideaworks3d/marmalade/"
#define STUDIO "com/tarvelmont/extensions/"

constexpr Contract kContracts[] = {
    {"extGooglePlayGames", 0xadbd9350, 5, 27, 2, MARMALADE "extgoogleplaygames/extGooglePlayGamesActivity",
     "GOOGLEPLAYGAMES: GOOGLEPLAYGAMES init success"},
    {"extTvmSystem", 0xbd6c8f0b, 1, 28, 0, STUDIO "extTvmSystem/extTvmSystem", "TVMSYSTEM: TVMSYSTEM init success"},
    {"extAdjust", 17196084, 9, 16, -1, "extAdjust", "EXTADJUST: EXTADJUST initialization successful!"},
    {"extGameCircle", 0x1B7F827C, 14, 41, 0, "extGameCircle", "GAMECIRCLE: GAMECIRCLE init success"},
    {"extFacebook", 0xD2988F0A, 4, 55, -1, MARMALADE "extFacebook", "FACEBOOK: extFacebook init success"},
    {"extTvmGooglePlayBilling", 0x15BF113A, 6, 9, 0, MARMALADE "extTvmGooglePlayBilling/extTvmGooglePlayBilling",
     "TVMGOOGLEPLAYBILLING: TVMGOOGLEPLAYBILLING init success"},
    {"extSamsungInAppPurchasing", 0xED6A7FBA, 3, 9, 0, MARMALADE "extSamsungInAppPurchasing/extSamsungInAppPurchasing",
     ""},
    {"extTvmAmazonAws", 0x85A42697, 3, 6, 0, "com/tarvelmont/amazonaws/extTvmAmazonAws",
     "TVMAMAZONAWS: TVMAMAZONAWS init success"},
    {"extVK", 0x58C66625, 4, 7, 0, MARMALADE "extVK/extVK", "VK: VK init success"},
    {"extViber", 0xE74B9AA8, 2, 4, 0, MARMALADE "extViber/extViber", "VIBER: VIBER init success"},
    {"extChartboost", 0x19E0CCBA, 2, 12, 0, "com/zazidezadaz/extChartboost", "CHARTBOOST: CHARTBOOST init success"},
    {"extTvmAmazonIAP", 0x85A445C6, 3, 4, 0, MARMALADE "extTvmAmazonIAP/extTvmAmazonIAP",
     "TVMAMAZONIAP: TVMAMAZONIAP init success"},
    {"extTvmAdColony", 0xB7FB735F, 2, 5, 0, MARMALADE "extTvmAdColony/extTvmAdColony",
     "TVMADCOLONY: TVMADCOLONY init success"},
    {"extGoogleAPKDownloader", 0xFABC8138, 3, 4, 0, "com/zazidezadaz/extGoogleAPKDownloader/extGoogleAPKDownloader",
     "GOOGLEAPKDOWNLOADER: GOOGLEAPKDOWNLOADER init success"},
    {"extFlurry", 0xABAD5214, 7, 24, 0, "extFlurry", "FLURRY: FLURRY init success"},
    {"extWebView", 0x19E0CCBC, 8, 25, -1, STUDIO "extWebView/extWebView", "WEBVIEW: extWebView init success"},
    {"extSuperSonic", 0x4E2D827B, 14, 9, 0, STUDIO "extSuperSonic", "SUPERSONIC: SUPERSONIC init success"},
    {"extTvmGoogleMobileAds", 0xFC0E8773, 14, 7, 0, STUDIO "extTvmGoogleMobileAds/extTvmGoogleMobileAds",
     "TVMGOOGLEMOBILEADS: TVMGOOGLEMOBILEADS init success"},
    {"extAppodealAds", 0x826071CE, 24, 15, 0, "com/tarvelmont/extAppodealAds/extAppodealAds",
     "APPODEALADS: APPODEALADS init success"},
    {"extNotifications", 0x8BFE26EA, 3, 9, 0, STUDIO "extNotifications/extNotifications",
     "NOTIFICATIONS: NOTIFICATIONS init success"},
    {"extAndroidAppirater", 0xF598D199, 1, 4, 0, "extAndroidAppirater",
     "ANDROIDAPPIRATER: ANDROIDAPPIRATER init success"},
    {"extShareDialog", 0x2BE07CBA, 1, 3, 0, STUDIO "extShareDialog/extShareDialog",
     "SHAREDIALOG: SHAREDIALOG init success"},
    {"extAndroidSystemUI", 0, 0, 1, -1, "extAndroidSystemUI", "ANDROIDSYSTEMUI: ANDROIDSYSTEMUI init success"}};

/// Walks the fields of records with natural alignment.
class RecordWalk {
public:
    explicit RecordWalk(const void* data) : m_at(static_cast<const char*>(data)) {}

    // Reads one record and leaves the cursor where the next of an array would begin, so
    // `records()` can call it repeatedly with the same shape.
    std::string next(std::string_view shape) {
        std::ostringstream text;
        for (std::size_t i = 0; i < shape.size(); ++i) {
            text << (i > 0 ? " " : "");
            const char kind = shape[i];
            if (kind == '*' || kind == '#') {
                // The group ends at the first ")", so groups can't be nested. For "#(is)" at 0,
                // ")" is at 4 and the inner shape has 4 - 0 - 2 = 2 characters; `i` then moves to
                // the ")".
                const std::string_view inner = shape.substr(i + 2, shape.find(')', i) - i - 2);
                text << records(inner, kind == '#' ? m_count : 1);
                i += inner.size() + 2;
            } else {
                field(text, kind);
            }
        }
        // Skips the padding at the end of a record. With 8-byte pointers "si" ends at byte 12, but
        // the next record starts at 16.
        align(m_widest);
        return text.str();
    }

private:
    // "c" also stores its number for a later "#". "t" does not move the cursor, so it has to come
    // last in a shape. Booleans print as 1 or 0, and a null text as "null".
    void field(std::ostream& text, char kind) {
        if (kind == 'i' || kind == 'c')
            text << (kind == 'c' ? m_count = take<int32>() : take<int32>());
        else if (kind == 'f' || kind == 'd')
            text << (kind == 'f' ? take<float>() : take<double>());
        else if (kind == 'b')
            text << take<bool>();
        else if (const char* string = kind == 't' ? m_at : take<const char*>(); string)
            text << string;
        else
            text << "null";
    }

    std::string records(std::string_view shape, int count) {
        const void* first = take<const void*>();
        if (!first)
            return "null";
        // The inner walk has its own count and alignment, so a "c" inside a group does not change
        // the outer count.
        RecordWalk walk(first);
        std::string text;
        for (int index = 0; index < count; ++index)
            text += (index > 0 ? ", " : "") + walk.next(shape);
        return '[' + text + ']';
    }

    template <typename T>
    T take() {
        align(alignof(T));
        m_widest = std::max(m_widest, alignof(T));
        T value;
        std::memcpy(&value, std::exchange(m_at, m_at + sizeof value), sizeof value);
        return value;
    }

    // At an address 4 past a multiple of 8 this adds 4; the outer remainder turns a full step of 8
    // into 0 when already aligned.
    void align(std::size_t bytes) { m_at += (bytes - reinterpret_cast<std::uintptr_t>(m_at) % bytes) % bytes; }

    const char* m_at;
    std::size_t m_widest = 1;
    int m_count = 0;
};

} // namespace

std::span<const Contract> contracts() {
    return kContracts;
}

std::string describeRecord(const void* data, std::string_view shape) {
    // Comes before the null check, because here a null pointer is the number 0.
    if (shape == "n")
        return std::to_string(reinterpret_cast<std::intptr_t>(data));
    return data ? RecordWalk(data).next(shape) : "null";
}

void ExtensionTest::start(const std::string& name) {
    // Compares the text of the names. The name has to be in the table, as the result is used
    // without a check.
    contract = std::ranges::find(kContracts, name, &Contract::name);
    library = &host.load(name);
    // A library without an `init` counts as started. A failed assertion leaves only this method,
    // not the test.
    if (library->init) {
        ASSERT_EQ(library->init(), S3E_RESULT_SUCCESS) << host.takeTraces();
    }
}

std::string ExtensionTest::fire(const std::string& native, const std::string& arguments, const char* thread) {
    // Java is told the class, native and arguments first; the second command makes the call on the
    // chosen thread.
    java.command("prepare", contract->javaClass + (' ' + native) + " [" + arguments + ']');
    return java.command("fire", thread);
}

void ExtensionTest::listen(int notification, const char* shape, void* instance) {
    static constexpr s3eCallback kPlain = [](void* data, void* userData) {
        // `shape` is kept as a bare pointer, so the caller's string has to live until the last
        // delivery; a literal does.
        const auto& [heard, notification, shape] = *static_cast<Listener*>(userData);
        *heard += (heard->empty() ? "" : "\n") + std::to_string(notification) + ": " + describeRecord(data, shape);
        return 0;
    };
    // Callbacks for an instance get it as an extra first argument, which is dropped here so that
    // both kinds write the same text.
    constexpr s3eEdkCallbackSpecific kSpecific = [](void*, void* data, void* userData) {
        return kPlain(data, userData);
    };
    // The host keeps the listener's address as user data. A list never moves its elements, so the
    // address holds when more listeners are added.
    host.callbacks.push_back({contract->id, contract->notificationCount, notification,
                              instance ? reinterpret_cast<void*>(kSpecific) : reinterpret_cast<void*>(kPlain),
                              &m_listeners.emplace_back(Listener{&m_heard, notification, shape}), instance});
}

std::string ExtensionTest::hear() {
    host.deliver();
    // Empties the text as well, so the next call gives only what is heard after this one.
    return std::exchange(m_heard, {});
}

} // namespace tessarine::test
