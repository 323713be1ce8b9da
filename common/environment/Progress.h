#pragma once

#include <QString>

namespace tessarine {

/// Shows how far long work has come, and lets the user call it off. Cheap enough to be told of every step.
class Progress {
public:
    virtual ~Progress() = default;

    /// Begins a stretch of `total` steps; 0 when their number is not known.
    virtual void start(const QString& label, int total) = 0;
    virtual void advance(int steps = 1) = 0;
    /// Changes the words of the stretch that is running.
    virtual void setLabel(const QString&) {}
    virtual void finish() = 0;
    [[nodiscard]] virtual bool cancelled() const = 0;
};

/// For work that nobody watches.
class SilentProgress : public Progress {
public:
    void start(const QString&, int) override {}
    void advance(int = 1) override {}
    void finish() override {}
    [[nodiscard]] bool cancelled() const override { return false; }
};

} // namespace tessarine
