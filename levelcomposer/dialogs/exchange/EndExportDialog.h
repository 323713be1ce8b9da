#pragma once

#include <QDialog>

namespace tessarine::level {

/// Shows where an export has left its results. The row of an empty path is disabled.
class EndExportDialog : public QDialog {
    Q_OBJECT

public:
    EndExportDialog(const QString& exportPath, const QString& incrementalPath, const QString& resourcesPath,
                    QWidget* parent);

signals:
    void folderWanted(const QString& path);
    void resourcesProjectWanted(const QString& path);
};

} // namespace tessarine::level
