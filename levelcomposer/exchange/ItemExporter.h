#pragma once

#include "project/storage/ProjectDataManager.h"

namespace tessarine::level {

class Saver;

/// Writes items into an existing folder with all the resources, texts and files that they use, so that another project
/// can import them. Whatever fails is reported.
class ItemExporter {
public:
    ItemExporter(ProjectDataManager& storage, QString folder) : m_storage(storage), m_folder(std::move(folder)) {}

    /// A screen with its scenes, a scene or an object.
    [[nodiscard]] bool exportItem(PropertyOwner& item);
    [[nodiscard]] bool exportScreens(const QList<Screen*>& screens);

    /// Says that the export is over, and offers to delete the folder of one that failed.
    void reportOutcome(bool exported) const;

private:
    bool exportItems(const QList<PropertyOwner*>& items, ItemKind kind, const QString& fileName);
    void writeResources(Saver& saver) const;

    ProjectDataManager& m_storage;
    QString m_folder;
};

} // namespace tessarine::level
