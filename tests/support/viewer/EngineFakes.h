#pragma once

#include "tests/support/files/TemporaryFolder.h"
#include "viewer/core/Host.h"
#include "viewer/core/base/GameClock.h"
#include "viewer/core/base/Log.h"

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

/// Takes the engine's log for as long as it lives.
class RecordingEngineLog final : public viewer::LogSink {
public:
    RecordingEngineLog() : m_former(viewer::setLogSink(this)) {}
    ~RecordingEngineLog() override { viewer::setLogSink(m_former); }

    bool on = true;
    std::string text;
    /// What would have gone to standard error, a line each.
    std::string errors;
    std::vector<std::string> alerts;

    bool enabled() const override { return on; }
    void write(std::string_view message) override {
        text += message;
        if (m_listener)
            m_listener(message);
    }
    void setListener(viewer::LogListener listener) override { m_listener = std::move(listener); }
    void flush() override {}
    void reportError(std::string_view line) override { errors.append(line).append("\n"); }
    void alert(viewer::AlertKind, std::string_view, std::string_view message) override { alerts.emplace_back(message); }

private:
    viewer::LogSink* m_former;
    viewer::LogListener m_listener;
};

} // namespace tessarine::test
