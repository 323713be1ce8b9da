#pragma once

#include "levelcomposer/analysis/ObjectDependences.h"

#include <QTreeWidget>

namespace tessarine::level {

/// Lists by name, id and type what an item depends on, or the items that refer to it.
class DependenceList : public QTreeWidget {
    Q_OBJECT

public:
    explicit DependenceList(const ProjectResources& resources);

    /// The rows below an object are made when it is first expanded, since a deep search has too many to make at once.
    void showDependences(const Dependencies& record);
    void showReferrers(const QVector<SceneObject*>& referrers);

signals:
    void objectChosen(int objectId);

private:
    void addGroups(QTreeWidgetItem& parent, const Dependencies& record) const;
    void fillExpanded(QTreeWidgetItem* item) const;

    const ProjectResources& m_resources;
};

} // namespace tessarine::level
