#pragma once

#include <QDialog>

namespace tessarine::level {

/// A header line and a long text; an empty one is left out.
class MessageDialog : public QDialog {
    Q_OBJECT

public:
    MessageDialog(const QString& header, const QString& text, QWidget* parent);
};

} // namespace tessarine::level
