/*
 * Counts the steps of a long task and shows them in a dialog made at the first update due, 300 ms
 * or more after the first start. Every step count passes through advance, which asks one clock
 * whether to redraw; start sets that clock going and finish stops it, so outside that span nothing
 * is shown.
 */
#include "common/ui/DialogProgress.h"

#include "common/environment/Translation.h"
#include "common/ui/Windows.h"

#include <QApplication>

#include <algorithm>

namespace tessarine {

namespace {

constexpr int kShowAfterMs = 300;
constexpr int kUpdateIntervalMs = 50;
constexpr int kDialogWidth = 420;

} // namespace

DialogProgress::~DialogProgress() {
    delete m_dialog;
}

void DialogProgress::start(const QString& label, int total) {
    // A further start before finish keeps the clock and a cancellation; only the label and the
    // counts begin anew.
    if (!m_working.isValid()) {
        m_working.start();
        m_nextUpdateMs = kShowAfterMs;
        m_cancelled = false;
    }
    m_label = localised(label);
    m_total = total;
    m_done = 0;
    advance(0);
}

void DialogProgress::advance(int steps) {
    m_done += steps;
    if (!m_working.isValid() || m_working.elapsed() < m_nextUpdateMs)
        return;
    show();
    QApplication::processEvents();
    m_nextUpdateMs = m_working.elapsed() + kUpdateIntervalMs;
}

void DialogProgress::finish() {
    m_working.invalidate();
    delete m_dialog;
}

bool DialogProgress::cancelled() const {
    return m_cancelled;
}

void DialogProgress::show() {
    if (!m_dialog) {
        m_dialog = new QProgressDialog(windowInUse(m_window));
        m_dialog->setWindowModality(Qt::ApplicationModal);
        // Otherwise the dialog would reset and hide itself whenever a count reached its maximum.
        m_dialog->setAutoReset(false);
        m_dialog->setMinimumWidth(kDialogWidth);
        if (m_cancel == Cancel::Offered)
            QObject::connect(m_dialog, &QProgressDialog::canceled, m_dialog, [this] { m_cancelled = true; });
        else
            m_dialog->setCancelButton(nullptr);
    }
    m_dialog->setLabelText(m_label);
    m_dialog->setMaximum(m_total);
    m_dialog->show();
    m_dialog->setValue(std::min(m_done, m_total));
}

} // namespace tessarine
