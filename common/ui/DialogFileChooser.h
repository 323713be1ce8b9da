#pragma once

#include "common/environment/FileChooser.h"

namespace tessarine {

/// Asks with the standard dialogs, over the active window.
class DialogFileChooser : public FileChooser {
public:
    QString openFile(const QString& caption, const QString& start, const QString& filter) override;
    QStringList openFiles(const QString& caption, const QString& start, const QString& filter) override;
    /// A name without an extension gets that of the filter.
    QString saveFile(const QString& caption, const QString& start, const QString& filter) override;
    QString folder(const QString& caption, const QString& start) override;
};

} // namespace tessarine
