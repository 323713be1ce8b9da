#pragma once

#include "project/model/items/Screen.h"

#include <QDialog>

class QListWidget;

namespace tessarine::level {

/// Lets the user pick screens. It remembers its place and size.
class ExportScreensDialog : public QDialog {
    Q_OBJECT

public:
    ExportScreensDialog(const QList<Screen*>& screens, QWidget* parent);

    /// In the order of the list.
    [[nodiscard]] QList<Screen*> selectedScreens() const;

private:
    QList<Screen*> m_screens;
    QListWidget* m_list;
};

} // namespace tessarine::level
