/*
 * Checks the viewer's command line, the size of its window and its log, each on its own. Options
 * are parsed into a CommandLine, which then overrides entries of a GameConfig; the log is heard
 * through a listener that receives old and new lines.
 */
#include "tests/support/files/TemporaryFolder.h"
#include "viewer/base/GameClock.h"
#include "viewer/platform/system/CommandLine.h"
#include "viewer/platform/system/ViewerLog.h"
#include "viewer/platform/window/OWindow.h"

#include <gmock/gmock.h>

namespace tessarine::viewer {
namespace {

using Arguments = std::vector<std::string>;

TEST(CommandLine, TakesWhatTheEditorPasses) {
    const Result<CommandLine> line = CommandLine::parse(
        Arguments{"--runner", "--dir", "my game", "--scr=2", "--width", "640", "--time", "21.12.2026 09:05:03"});
    ASSERT_TRUE(line) << line.reason();
    EXPECT_EQ(line->folder, "my game");
    EXPECT_EQ(line->screen, 2);
    EXPECT_FALSE(line->layout);
    // Days count from 0: 334 days come before December, so the 21st is 334 + 20 = 354.
    EXPECT_EQ(localTime(*line->time).tm_yday, 354);
    GameConfig config;
    config.read("[S3E]\nWinWidth=1\nWinHeight=2");
    line->applyTo(config);
    EXPECT_EQ(config.getIcfInt("S3E", "WinWidth"), 640);
    // No height was passed, so the config keeps its own.
    EXPECT_EQ(config.getIcfInt("S3E", "WinHeight"), 2);

    for (const Arguments& bad : {Arguments{"--scr", "two"}, {"--dir"}, {"--time", "noon"}, {"--what", "1"}})
        EXPECT_THAT(CommandLine::parse(bad).reason(), testing::HasSubstr(bad[0]));
}

TEST(Window, ShrinksOnlyWhenTheScreenIsTooSmall) {
    EXPECT_EQ(fitOnScreen({1024, 768}, {1024, 768}), (WindowSize{1024, 768}));
    // The height becomes four fifths of the screen's, 720 * 0.8 = 576, and the width follows in
    // the ratio 4:3.
    EXPECT_EQ(fitOnScreen({1024, 768}, {1280, 720}), (WindowSize{768, 576}));
    EXPECT_EQ(fitOnScreen({2048, 1536}, {1920, 1080}), (WindowSize{1152, 864}));
}

TEST(ViewerLog, StampsLinesAndReplaysThem) {
    const test::TemporaryFolder folder;
    ViewerLog log(folder / "viewer.log", {});
    logMessage("\nfirst");
    logMessage(" part");
    std::vector<std::string> heard;
    setLogListener([&](std::string_view line) { heard.emplace_back(line); });
    replayLog();
    logMessage("live");
    // The second call had no leading newline and so joined the first line. The live message comes
    // without a stamp.
    EXPECT_THAT(heard, testing::ElementsAre(testing::MatchesRegex(R"(../../.. ..:..:..\....: first part)"), "live"));
}

} // namespace
} // namespace tessarine::viewer
