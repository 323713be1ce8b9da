#pragma once

#include "project/model/items/PropertyOwner.h"

namespace tessarine::level {

/// A group of screens in the project tree. One folder serves all layouts.
class ProjectFolder : public PropertyOwner {
    Q_OBJECT

public:
    /// The id is -1 until a split project needs one.
    ProjectFolder(ModelContext& context, int id, const QString& name);

    /// An empty folder with a new id and this one's name and comment; null when no id can be had.
    [[nodiscard]] std::unique_ptr<ProjectFolder> createCopy() const;

    using PropertyOwner::setId;
    [[nodiscard]] QString iconName() const override { return QStringLiteral("folder"); }
    /// In tree order; edited through `FolderTree`.
    [[nodiscard]] const QList<int>& screenIds() const { return m_screenIds; }

private:
    friend class FolderTree;

    QList<int> m_screenIds;
};

} // namespace tessarine::level
