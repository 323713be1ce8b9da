#pragma once

#include "common/environment/Prompts.h"

#include <QPointer>
#include <QWidget>

namespace tessarine {

/// Puts prompts to the user as modal message boxes.
class MessageBoxPrompts : public Prompts {
public:
    /// `window` is the main one.
    explicit MessageBoxPrompts(QWidget* window = nullptr) : m_window(window) {}

    void setWindow(QWidget* window) { m_window = window; }
    Answer ask(const Prompt& prompt) override;

private:
    QPointer<QWidget> m_window;
};

} // namespace tessarine
