#pragma once

#include "common/environment/Progress.h"

#include <QElapsedTimer>
#include <QPointer>
#include <QProgressDialog>

namespace tessarine {

/// Shows progress in a modal dialog, which appears only once the work has taken a noticeable time.
class DialogProgress : public Progress {
public:
    enum class Cancel { Offered, NotOffered };

    explicit DialogProgress(QWidget* window, Cancel cancel = Cancel::Offered) : m_window(window), m_cancel(cancel) {}
    ~DialogProgress() override;

    void start(const QString& label, int total) override;
    void advance(int steps = 1) override;
    void setLabel(const QString& label) override { m_label = label; }
    void finish() override;
    [[nodiscard]] bool cancelled() const override;

private:
    void show();

    QPointer<QWidget> m_window;
    Cancel m_cancel;
    QPointer<QProgressDialog> m_dialog;
    QString m_label;
    int m_total = 0;
    int m_done = 0;
    bool m_cancelled = false;
    /// Runs from the first `start` to `finish`.
    QElapsedTimer m_working;
    qint64 m_nextUpdateMs = 0;
};

} // namespace tessarine
