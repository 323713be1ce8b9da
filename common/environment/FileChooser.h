#pragma once

#include <QStringList>

namespace tessarine {

/// Asks the user for files and folders. An empty answer means that nothing was chosen.
class FileChooser {
public:
    virtual ~FileChooser() = default;

    [[nodiscard]] virtual QString openFile(const QString& caption, const QString& start, const QString& filter) = 0;
    [[nodiscard]] virtual QStringList openFiles(const QString& caption, const QString& start,
                                                const QString& filter) = 0;
    [[nodiscard]] virtual QString saveFile(const QString& caption, const QString& start, const QString& filter) = 0;
    [[nodiscard]] virtual QString folder(const QString& caption, const QString& start) = 0;
};

} // namespace tessarine
