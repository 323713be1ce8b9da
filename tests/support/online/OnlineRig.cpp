/*
 * Plays the server side of an online game: a fake network replies as the test says, and analytics
 * calls end up in a list. The constructor writes the settings and texts that `connect` then hands
 * to the engine, and `restart` repeats `connect` on the reopened project. `hooks` gives out
 * counter ids, `load` builds the counters, and `answer` feeds in one reply and steps the game.
 */
#include "tests/support/online/OnlineRig.h"

#include "common/files/Paths.h"
#include "common/formats/ConfigScrambling.h"
#include "viewer/core/services/NetworkService.h"
#include "viewer/social/statistics/Analytics.h"

#include <gtest/gtest.h>
#include <zlib.h>

namespace tessarine::test {

using namespace viewer;

namespace {

// Writes through a reference to the rig's list, so the events from before and after a `restart`
// stay together.
struct RecordingAnalytics final : IGService, social::IAnalyticsProvider {
    explicit RecordingAnalytics(std::vector<std::string>& events) : events(events) {}

    bool isSessionStarted() const override { return true; }
    void logEvent(const std::string& name, const IAnalytics::Parameters& parameters, bool timed) override {
        std::string& line = events.emplace_back(timed ? "begin " + name : name);
        for (const auto& [key, value] : parameters)
            line += key.starts_with("t_log_") ? "" : ' ' + key + '=' + value;
    }
    void endTimedEvent(const std::string& name) override { events.push_back("end " + name); }

    std::vector<std::string>& events;
};

} // namespace

OnlineRig::OnlineRig() {
    media.config.set("Cloud", "url", "https://cloud/1/");
    std::string rows;
    // Rows 1 to 29, as the bound is exclusive; `iid` is 30, one above the last row.
    for (int row = 1; row < kTextRows; ++row) {
        rows +=
            formatText(R"(<t iid="%d" rid="%d" tps="1"><l n="en"><c n="0" v="text%d"/><c n="1" v="part%d"/></l></t>)",
                       row, row, row, row);
    }
    project.write("texts.xml", formatText(R"(<p iid="%d"><ts>%s</ts></p>)", kTextRows, rows.c_str()));
    connect();
}

void OnlineRig::connect() {
    engine().createHttp = [this] { return network.createHttp(); };
    engine().services.registerService<NetworkService>(network);
    engine().services.registerService<RecordingAnalytics>(events);
    // `emplace` destroys the texts of the previous game and makes new ones, so the engine's
    // pointer must be set again here.
    engine().texts = &m_texts.emplace(media.config, engine().random);
    EXPECT_TRUE(m_texts->load(pathToUtf8(project / "texts.xml")));
    for (int row = 1; row < kTextRows; ++row)
        media.addImage(row, 10, 10, {.px = 5, .py = 5, .frames = 2});
}

void OnlineRig::load(const std::string& objects, const std::string& optionValues) {
    std::string tallies;
    // Counters exist just for the groups named so far, so `hooks` must run before the load.
    for (const auto& [group, id] : m_hooks)
        tallies += tally(id);
    SceneRig::load(formatText(R"(<obj type="options" id="%d" %s/>)", kOptionsId, optionValues.c_str()) + tallies +
                   objects);
}

void OnlineRig::restart() {
    openProject();
    connect();
    EXPECT_TRUE(settle());
}

std::string OnlineRig::hooks(std::initializer_list<const char*> groups) {
    std::string elements;
    for (const char* group : groups) {
        // The first group gets 910, the next 911. A group named again keeps its id, since
        // `emplace` leaves an existing entry alone.
        const int id = m_hooks.emplace(group, kFirstHookId + m_hooks.size()).first->second;
        elements += formatText(R"(<%s obj="%d" st="count"/>)", group, id);
    }
    return elements;
}

void OnlineRig::answer(std::string_view address, std::optional<std::string> body, int status) {
    EXPECT_TRUE(network.answer(address, std::move(body), status)) << "nobody waits for " << address;
    step();
}

void OnlineRig::set(int id, std::initializer_list<std::pair<const char*, std::string>> parameters,
                    std::string_view state) {
    for (const auto& [key, value] : parameters)
        object(id).setParam(key, value);
    object(id).state(state);
}

std::string OnlineRig::words() const {
    std::string all;
    for (const auto& drawn : media.fonts.drawn())
        all += (all.empty() ? "" : " ") + drawn.text;
    return all;
}

std::string servedConfig(std::string_view json) {
    uLongf size = compressBound(json.size());
    std::string stream(size, '\0');
    // `size` goes in as the room available and comes out as the length used, so the unused tail
    // can be cut off before the scrambling.
    compress(reinterpret_cast<Bytef*>(stream.data()), &size, reinterpret_cast<const Bytef*>(json.data()), json.size());
    return scrambledByLength(stream.substr(0, size));
}

} // namespace tessarine::test
