#pragma once

#include "common/files/OpenFile.h"
#include "viewer/base/Log.h"

#include <filesystem>
#include <functional>
#include <optional>

namespace tessarine::viewer {

/// The engine's log while it lives: a file in debug mode, standard error for failures, and boxes for alerts.
class ViewerLog final : public LogSink {
public:
    using AlertBox = std::function<void(AlertKind kind, const std::string& title, const std::string& text)>;

    /// Logging is off without a `path`.
    ViewerLog(std::optional<std::filesystem::path> path, AlertBox showAlert);
    ~ViewerLog() override { setLogSink(m_previous); }
    ViewerLog(const ViewerLog&) = delete;
    ViewerLog& operator=(const ViewerLog&) = delete;

    [[nodiscard]] bool enabled() const override { return m_path.has_value(); }
    void write(std::string_view text) override;
    void flush() override;
    void reportError(std::string_view text) override;
    void alert(AlertKind kind, std::string_view title, std::string_view text) override;
    void setListener(LogListener listener) override { m_listener = std::move(listener); }
    void replay() override;

private:
    std::optional<std::filesystem::path> m_path;
    OpenFile m_file;
    AlertBox m_showAlert;
    LogListener m_listener;
    LogSink* m_previous;
};

} // namespace tessarine::viewer
