#pragma once

#include <QStringList>

namespace tessarine::assets {

/// Asks the user for files and folders. An empty answer means that the user cancelled.
class FileChooser {
public:
    virtual ~FileChooser() = default;

    [[nodiscard]] virtual QString openFile(const QString& caption, const QString& start, const QString& filter) = 0;
    [[nodiscard]] virtual QStringList openFiles(const QString& caption, const QString& start,
                                                const QString& filter) = 0;
    [[nodiscard]] virtual QString saveFile(const QString& caption, const QString& start, const QString& filter) = 0;
    [[nodiscard]] virtual QString folder(const QString& caption, const QString& start) = 0;
};

/// Asks with the standard dialogs, over the active window.
class DialogFileChooser : public FileChooser {
public:
    QString openFile(const QString& caption, const QString& start, const QString& filter) override;
    QStringList openFiles(const QString& caption, const QString& start, const QString& filter) override;
    QString saveFile(const QString& caption, const QString& start, const QString& filter) override;
    QString folder(const QString& caption, const QString& start) override;
};

/// Where choosing starts while nothing better is known: beside the program's folder.
[[nodiscard]] QString defaultStartFolder();

} // namespace tessarine::assets
