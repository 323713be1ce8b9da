#pragma once

#include "export/assets/state/FileTable.h"
#include "project/model/scans/ReferenceScans.h"
#include "project/storage/resources/ResourceBase.h"

#include <set>

namespace tessarine::exporting {

/// The ids that a build needs. `images` also holds the animations and the 3D models.
struct ExportSelection : level::ResIds {
    level::IdList fonts;
    /// The smallest pack that needs a resource; 0 for an id that is not listed.
    level::PackIdMap resourcePackMap;
};

/// What the steps of an export hand on to each other. The main part and each additional pack begin with a new one.
struct ExportState {
    ExportSelection selection;
    /// Some resources belong to a pack above 0.
    bool screenPacksUsed = false;
    /// The packs that get a "res.dat".
    std::set<int> usedPackIds{0};
    /// The additional pack that is being exported, which alone gets a "res.dat"; -1 in the main part.
    int currentPackNumber = -1;
    /// The file for slot 0 of "res.dat", or empty.
    QString currentPackVovaPath;

    /// The records of the build.
    level::ResourceBase exported;
    FileTable files;
    /// The numbers of the files of each image and animation, as the resource base was last written.
    QMap<int, QList<int>> resourceFileIds;

    /// Has the file at this full path packed into the current pack's "res.dat".
    void addAsset(const QString& path) {
        files.add(FileKind::Asset, {.name = path, .pack = std::max(currentPackNumber, 0)});
    }
    /// Gives files of one kind new names, from old to new, in their rows and in every record that uses them.
    void renameFiles(FileKind kind, const QHash<QString, QString>& newNames);
};

} // namespace tessarine::exporting
