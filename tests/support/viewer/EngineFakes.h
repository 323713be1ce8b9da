#pragma once

#include "tests/support/files/TemporaryFolder.h"
#include "tests/support/media/RecordingEngineLog.h"
#include "viewer/base/GameClock.h"
#include "viewer/core/Host.h"

#include <optional>

namespace tessarine::test {

/// A computer that remembers what it was asked to do.
class RecordingHost final : public viewer::Host {
public:
    TemporaryFolder folder;
    std::string language = "en";
    std::vector<std::string> openedUrls;
    std::optional<int> exitCode;
    bool cursorVisible = true;

    std::filesystem::path userFolder() override { return folder.path(); }
    void openUrl(const std::string& url) override { openedUrls.push_back(url); }
    void quit(int code) override { exitCode = code; }
    void setCursorVisible(bool visible) override { cursorVisible = visible; }
    std::string deviceLanguage() override { return language; }
    std::string deviceOs() override { return "PC"; }
    std::string deviceModel() override { return "Test <rig>"; }
};

/// Stands still until it is moved on.
class ManualGameClock final : public viewer::GameClock {
public:
    /// Seconds since 1970 at the start: noon of 15 June 2021, UTC.
    std::int64_t start = 1'623'758'400;
    std::int64_t elapsedMs = 0;

    std::int64_t milliseconds() const override { return 1 + elapsedMs; }
    std::int64_t now() const override { return start + elapsedMs / 1000; }
};

} // namespace tessarine::test
