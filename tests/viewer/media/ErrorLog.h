/*
 * Installs itself as the log sink while it lives and joins reported errors and alerts, without
 * separators, in one string. Plain writes are dropped. The destructor sets no sink instead of
 * restoring an earlier one.
 */
#pragma once

#include "viewer/core/base/Log.h"

#include <string>

namespace tessarine::test {

/// Collects what would reach standard error.
class ErrorLog final : public viewer::LogSink {
public:
    ErrorLog() { viewer::setLogSink(this); }
    ~ErrorLog() override { viewer::setLogSink(nullptr); }

    std::string text;

    [[nodiscard]] bool enabled() const override { return true; }
    void write(std::string_view) override {}
    void flush() override {}
    void reportError(std::string_view line) override { text += line; }
    void alert(viewer::AlertKind, std::string_view, std::string_view line) override { text += line; }
};

} // namespace tessarine::test
