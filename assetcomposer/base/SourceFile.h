#pragma once

#include <QFileInfo>
#include <QString>

namespace tessarine::assets {

/// A file to be taken into a base, with the name that its copy gets there.
struct SourceFile {
    SourceFile(const QString& file) : path(file), name(QFileInfo(file).fileName()) {}
    SourceFile(const QString& file, const QString& storedName) : path(file), name(storedName) {}

    [[nodiscard]] static SourceFile lowerCased(const QString& file) {
        return {file, QFileInfo(file).fileName().toLower()};
    }

    /// The stored name up to its first dot, which names the resource.
    [[nodiscard]] QString baseName() const { return name.section('.', 0, 0); }

    QString path;
    QString name;
    /// The user has agreed that it replaces files of its name that no resource of the folder uses.
    bool mayReplace = false;
};

} // namespace tessarine::assets
