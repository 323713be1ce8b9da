#pragma once

#include "textcomposer/app/session/TextsSession.h"

#include <QDialog>

namespace tessarine::texts {

/// Waits for a picture to be dragged onto it from AssetComposer.
class TImageAcceptDialog : public QDialog {
    Q_OBJECT

public:
    TImageAcceptDialog(const TextsSession& session, QWidget* parent);

    /// In decimal; of several, the last.
    [[nodiscard]] const QString& resourceId() const { return m_resourceId; }

protected:
    void dragEnterEvent(QDragEnterEvent* event) override;
    void dropEvent(QDropEvent* event) override;

private:
    const TextsSession& m_session;
    QString m_resourceId;
};

} // namespace tessarine::texts
