/*
 * Fills a tree with what an item depends on, or with the objects that refer to it. A record
 * becomes up to three groups, for objects, resources and texts, and each object row keeps its own
 * record instead of unfolding it. Expanding such a row takes the record and runs the same grouping
 * below it, one level at a time. A double click on an object's row emits its id.
 */
#include "levelcomposer/analysis/ui/dependences/DependenceList.h"

#include "levelcomposer/analysis/ui/dependences/ObjectDependenceGraph.h"

#include <QHeaderView>

namespace tessarine::level {
namespace {

enum Column { NameColumn, IdColumn, TypeColumn, ColumnCount };

constexpr int kColumnWidth = 170;

QTreeWidgetItem* fillRow(QTreeWidgetItem* row, const QStringList& texts, const QColor& colour) {
    // Columns without a text stay empty, as in the group rows, which have only a name.
    for (int column = 0; column < texts.size(); ++column) {
        row->setText(column, texts[column]);
        row->setForeground(column, colour);
    }
    return row;
}

/// The row of an object or a scene.
struct ObjectRow : QTreeWidgetItem {
    ObjectRow(QTreeWidgetItem* parent, int id, const QString& name, const QString& objectType)
        : QTreeWidgetItem(parent), objectId(id) {
        fillRow(this, {name, QString::number(id), objectType}, Qt::darkBlue)
            ->setIcon(TypeColumn, dependenceIcon(objectType));
    }

    int objectId;
    /// What is still to be shown below the row.
    std::shared_ptr<const Dependencies> pending;
};

std::pair<QString, QColor> lookOf(DependenceKind kind) {
    switch (kind) {
    case DependenceKind::Image:
        return {DependenceList::tr("Image"), Qt::darkCyan};
    case DependenceKind::Sound:
        return {DependenceList::tr("Sound"), Qt::darkGreen};
    case DependenceKind::Video:
        return {DependenceList::tr("Video"), Qt::darkMagenta};
    default:
        return {DependenceList::tr("Text"), Qt::darkYellow};
    }
}

// Looks one level down only, which is enough to tell whether a row has anything to unfold.
bool isEmpty(const Dependencies& record) {
    return record.objects.empty() && record.images.isEmpty() && record.sounds.isEmpty() && record.videos.isEmpty() &&
           record.texts.isEmpty();
}

} // namespace

DependenceList::DependenceList(const ProjectResources& resources) : m_resources(resources) {
    // The rows' colours are for a light ground, also on a dark desktop.
    setPalette(QPalette(Qt::white));
    setColumnCount(ColumnCount);
    setHeaderHidden(true);
    header()->setMinimumSectionSize(kColumnWidth);
    header()->setSectionResizeMode(NameColumn, QHeaderView::ResizeToContents);
    setUniformRowHeights(true);
    // A double click chooses the object and should not open its row as well.
    setExpandsOnDoubleClick(false);
    connect(this, &QTreeWidget::itemExpanded, this, &DependenceList::fillExpanded);
    connect(this, &QTreeWidget::itemDoubleClicked, this, [this](const QTreeWidgetItem* item) {
        if (const auto* row = dynamic_cast<const ObjectRow*>(item))
            emit objectChosen(row->objectId);
    });
}

void DependenceList::showDependences(const Dependencies& record) {
    clear();
    addGroups(*invisibleRootItem(), record);
    // Opens the groups alone. The object rows in them stay closed, so their records are not
    // unfolded yet.
    expandToDepth(0);
}

void DependenceList::showReferrers(const QVector<SceneObject*>& referrers) {
    clear();
    QList<QTreeWidgetItem*> rows;
    // These rows get no pending record, so the list of referrers stays flat.
    for (const SceneObject* object : referrers)
        rows << new ObjectRow(nullptr, object->id(), object->getName(), object->type());
    if (rows.isEmpty())
        rows << fillRow(new QTreeWidgetItem, {tr("<none>")}, Qt::gray);
    addTopLevelItems(rows);
}

void DependenceList::addGroups(QTreeWidgetItem& parent, const Dependencies& record) const {
    QTreeWidgetItem* objects = fillRow(new QTreeWidgetItem, {tr("Objects")}, Qt::darkBlue);
    QTreeWidgetItem* resources = fillRow(new QTreeWidgetItem, {tr("Resources")}, Qt::darkCyan);
    QTreeWidgetItem* texts = fillRow(new QTreeWidgetItem, {tr("Texts")}, Qt::darkYellow);
    for (const auto& object : record.objects) {
        auto* row = new ObjectRow(objects, object->id, object->name, object->type);
        // The row shares ownership of the record, so it can still be unfolded after the caller's
        // record is gone.
        row->pending = object;
        // The row has no children yet and would show no arrow by itself.
        if (!isEmpty(*object))
            row->setChildIndicatorPolicy(QTreeWidgetItem::ShowIndicator);
    }
    for (const NamedDependence& used : namedDependences(record, m_resources)) {
        const auto [type, colour] = lookOf(used.kind);
        fillRow(new QTreeWidgetItem(used.kind == DependenceKind::Text ? texts : resources),
                {used.name, QString::number(used.id), type}, colour);
    }
    // The groups were made without a parent. A filled one passes to the parent, which then owns
    // it; an empty one has to be deleted here.
    for (QTreeWidgetItem* group : {objects, resources, texts}) {
        if (group->childCount() > 0)
            parent.addChild(group);
        else
            delete group;
    }
}

// The record is taken out of the row first, so closing and opening the row again adds nothing
// twice. The pointer returned by the exchange keeps the record alive until addGroups() is done.
void DependenceList::fillExpanded(QTreeWidgetItem* item) const {
    if (auto* row = dynamic_cast<ObjectRow*>(item); row && row->pending)
        addGroups(*row, *std::exchange(row->pending, nullptr));
}

} // namespace tessarine::level
