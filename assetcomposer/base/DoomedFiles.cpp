/*
 * Marks paths for removal and later tells whether the same file still stands there, by comparing
 * its kind and version with what remember() noted. A path that was never remembered counts as
 * unchanged.
 */
#include "assetcomposer/base/DoomedFiles.h"

namespace tessarine::assets {

void DoomedFiles::remember() {
    for (auto file = m_files.begin(); file != m_files.end();) {
        Known& known = *file;
        // Only entries without a kind are looked at. A repeated call thus keeps the first finding
        // and does not take a newcomer for the file that was to go.
        if (known.kind == EntryKind::None) {
            known.kind = entryKind(toPath(file.key()));
            // A link may lead to a folder, and does not change with what it leads to.
            if (known.kind == EntryKind::File)
                known.version = FileVersion::of(file.key());
        }
        // Where nothing stands any more, nothing is left to remove.
        file = known.kind == EntryKind::None ? m_files.erase(file) : std::next(file);
    }
}

bool DoomedFiles::isSame(const QString& path, const Known& known) {
    return known.kind == EntryKind::None || (entryKind(toPath(path)) == known.kind &&
                                             (known.kind != EntryKind::File || !known.version.isOutdated(path)));
}

bool DoomedFiles::contains(const QString& path) const {
    const auto file = m_files.constFind(path);
    return file != m_files.cend() && isSame(path, *file);
}

QStringList DoomedFiles::take() {
    QStringList paths;
    for (auto file = m_files.cbegin(); file != m_files.cend(); ++file) {
        if (isSame(file.key(), *file))
            paths << file.key();
    }
    m_files.clear();
    return paths;
}

} // namespace tessarine::assets
