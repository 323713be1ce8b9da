#pragma once

#include "viewer/base/Log.h"

#include <string>
#include <vector>

namespace tessarine::test {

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
