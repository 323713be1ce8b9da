#pragma once

#include <QDialog>

namespace tessarine::texts {

/// Waits for a resource other than a sound to be dragged onto it from AssetComposer.
class TImageAcceptDialog : public QDialog {
    Q_OBJECT

public:
    explicit TImageAcceptDialog(QWidget* parent);

    /// In decimal; of several, the last.
    [[nodiscard]] const QString& resourceId() const { return m_resourceId; }

protected:
    void dragEnterEvent(QDragEnterEvent* event) override;
    void dropEvent(QDropEvent* event) override;

private:
    QString m_resourceId;
};

} // namespace tessarine::texts
