/*
 * The two virtual questions take any title and filter, and the methods below them only fill these
 * in, so an implementation has to supply no more than those two dialogs.
 */
#pragma once

#include <QObject>

namespace tessarine::texts {

/// Lets the user name a file. An empty answer means that the choice was cancelled.
class FileChooser {
public:
    virtual ~FileChooser() = default;

    [[nodiscard]] virtual QString fileToOpen(const QString& title, const QString& filter) = 0;
    [[nodiscard]] virtual QString fileToSave(const QString& title, const QString& filter) = 0;

    [[nodiscard]] QString textsFileToOpen() { return fileToOpen(openTitle(), textsFilter()); }
    [[nodiscard]] QString textsFileToSave() { return fileToSave(QObject::tr("Save Texts File"), textsFilter()); }
    [[nodiscard]] QString resourceFileToOpen(const QString& title = openTitle()) {
        return fileToOpen(title, QObject::tr("Texts vova files (*.vova)"));
    }
    // Static because the default argument of resourceFileToOpen calls it, and a default argument
    // has no object to call it on.
    [[nodiscard]] static QString openTitle() { return QObject::tr("Open Texts File"); }
    [[nodiscard]] static QString textsFilter() { return QObject::tr("Texts xml files (*.xml)"); }
};

} // namespace tessarine::texts
