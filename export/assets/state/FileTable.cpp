/*
 * Keeps the rows of each kind beside an index from name to row. File numbers are counted afresh on
 * each call, so an added file shifts those of all later kinds.
 */
#include "export/assets/state/FileTable.h"

namespace tessarine::exporting {

ExportFile& FileTable::add(FileKind kind, ExportFile file) {
    if (const int row = rowOf(kind, file.name); row >= 0)
        return at(kind, row);
    section(kind).rowOfName.insert(file.name, count(kind));
    return section(kind).rows.emplace_back(std::move(file));
}

void FileTable::rename(FileKind kind, int row, const QString& name) {
    QString& current = at(kind, row).name;
    // In a swap of a and b, row 0 has already taken b when row 1 gives it up; that entry must
    // stay.
    if (rowOf(kind, current) == row)
        section(kind).rowOfName.remove(current);
    section(kind).rowOfName.insert(name, row);
    current = name;
}

const ExportFile* FileTable::find(FileKind kind, const QString& name) const {
    const int row = rowOf(kind, name);
    return row >= 0 ? &rows(kind)[row] : nullptr;
}

int FileTable::fileId(FileKind kind, int row) const {
    // With 3 textures, the mask in row 1 gets 1 + 1 + 3 = 5.
    int id = row + 1;
    for (int before = 0; before < static_cast<int>(kind); ++before)
        id += count(static_cast<FileKind>(before));
    return id;
}

int FileTable::fileId(FileKind kind, const QString& name) const {
    const int row = rowOf(kind, name);
    return row >= 0 ? fileId(kind, row) : 0;
}

} // namespace tessarine::exporting
