#pragma once

#include "common/files/Entries.h"
#include "common/files/qt/FileVersion.h"

#include <QMap>

namespace tessarine::assets {

/// The files that are to go with the next successful save. When that is long in coming, somebody may put others in
/// their places, which stay.
class DoomedFiles {
public:
    void add(const QString& path) { m_files.insert(path, {}); }
    void keep(const QString& path) { m_files.remove(path); }
    /// Remembers what each file is. It reads them all, so it is for a save that does not come at once.
    void remember();

    [[nodiscard]] bool isEmpty() const { return m_files.isEmpty(); }
    /// False for a file that has taken the place of the one that was to go.
    [[nodiscard]] bool contains(const QString& path) const;
    /// Gives the files that are still the same, and forgets them all.
    QStringList take();

private:
    struct Known {
        /// Nothing until it is remembered.
        EntryKind kind = EntryKind::None;
        FileVersion version;
    };
    [[nodiscard]] static bool isSame(const QString& path, const Known& known);

    QMap<QString, Known> m_files;
};

} // namespace tessarine::assets
