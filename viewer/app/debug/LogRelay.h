#pragma once

#include "viewer/base/Log.h"

#include <deque>

namespace tessarine::viewer {

/// Stands before the program's log for as long as it lives, and keeps what passes for LevelComposer's logging panel.
class LogRelay final : public LogSink {
public:
    LogRelay() : m_log(setLogSink(this)) {}
    ~LogRelay() override { setLogSink(m_log); }
    LogRelay(const LogRelay&) = delete;
    LogRelay& operator=(const LogRelay&) = delete;

    /// The messages since the last call as a JSON list; empty when there was none.
    [[nodiscard]] std::string takeEntries();

    bool enabled() const override { return m_log && m_log->enabled(); }
    void write(std::string_view text) override;
    void flush() override { m_log->flush(); }
    void reportError(std::string_view text) override { m_log->reportError(text); }
    void alert(AlertKind kind, std::string_view title, std::string_view text) override {
        m_log->alert(kind, title, text);
    }
    void setListener(LogListener listener) override { m_log->setListener(std::move(listener)); }
    void replay() override { m_log->replay(); }

private:
    LogSink* m_log;
    std::deque<std::string> m_messages;
};

} // namespace tessarine::viewer
