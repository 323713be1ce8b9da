/*
 * Looks up an object by id in the current layout and shows its dependencies as a list and a graph,
 * and its referrers as a second list. One collected record feeds both the first list and the
 * graph, while the referrers come from a search of their own. A lookup starts from the search
 * button, from a call to showDependences() or from a double click in the graph, and each time the
 * map of objects is built anew from the layout. When no object is found, the views it would fill
 * are emptied.
 */
#include "levelcomposer/analysis/ui/dependences/ObjectDependenceDialog.h"

#include "common/ui/Controls.h"

#include <QIntValidator>

#include <limits>

namespace tessarine::level {
namespace {

constexpr QSize kInitialSize(1200, 800);
constexpr int kInitialDepth = 3;
constexpr int kGreatestDepth = 10;

} // namespace

ObjectDependenceDialog::ObjectDependenceDialog(const ProjectDocument& document, const ProjectResources& resources,
                                               QWidget* parent)
    : QDialog(parent), m_document(document), m_resources(resources),
      m_dependences(named<DependenceList>("treeWidget", resources)),
      m_referrers(named<DependenceList>("treeWidget_2", resources)) {
    m_texts.set(this, "windowTitle", QT_TR_NOOP("Object dependence finder"));
    setWindowFlag(Qt::WindowContextHelpButtonHint, false);
    setWindowFlag(Qt::WindowMinimizeButtonHint);
    auto* tabs = named<QTabWidget>("tabWidget");
    tabs->setUsesScrollButtons(false);
    // The note above the graph sends the reader to the first tab, so this one has to be added
    // first.
    m_texts.addTab(*tabs, m_dependences, QT_TR_NOOP("Зависимости объекта"));
    m_texts.addTab(*tabs, m_referrers, QT_TR_NOOP("Объект зависит от"));
    m_texts.addTab(*tabs, createGraphPage(), QT_TR_NOOP("Граф"));
    // The graph is added last and is the tab shown at the start.
    tabs->setCurrentIndex(tabs->count() - 1);
    setLayout(column({createSearchRow(), tabs}));
    resize(kInitialSize);

    // Signal to signal: the dialog passes the choice on and does not change its own views.
    for (const DependenceList* list : {m_dependences, m_referrers})
        connect(list, &DependenceList::objectChosen, this, &ObjectDependenceDialog::navigateToObject);
    // In another project the ids mean other objects.
    connect(&document, &ProjectDocument::aboutToUnload, this, [this] {
        // Without an item the empty map and the zero depth are not used.
        fillDependenceTree(nullptr, {}, 0);
        fillReferrersList(nullptr);
    });
}

QWidget* ObjectDependenceDialog::createSearchRow() {
    m_id = named<QLineEdit>("objectID");
    // The range is that of int, so accepted text fits the toInt() in search(). The C locale
    // matches too, as toInt() reads numbers in it.
    auto* idRule = new QIntValidator(0, std::numeric_limits<int>::max(), this);
    idRule->setLocale(QLocale::c());
    m_id->setValidator(idRule);
    m_id->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
    m_depth = named<QSpinBox>("searchDepth");
    m_depth->setRange(1, kGreatestDepth);
    m_depth->setValue(kInitialDepth);
    m_depth->setButtonSymbols(QAbstractSpinBox::NoButtons);
    QPushButton* find = m_texts.button("findDependence", QT_TR_NOOP("Поиск"), [this] { search(); });
    m_withObjects = m_texts.make<QCheckBox>("checkBox_fObj", QT_TR_NOOP("Объекты"));
    m_withResources = m_texts.make<QCheckBox>("checkBox_fRes", QT_TR_NOOP("Ресурсы"));
    m_withTexts = m_texts.make<QCheckBox>("checkBox_fTxt", QT_TR_NOOP("Тексты"));
    for (QCheckBox* filter : {m_withObjects, m_withResources, m_withTexts})
        filter->setChecked(true);
    find->setDefault(true);
    return rowWidget(
        {m_texts.group(QT_TR_NOOP("Object id:"), {m_id}), m_texts.group(QT_TR_NOOP("Глубина поиска"), {m_depth}), find,
         kStretch,
         m_texts.group(QT_TR_NOOP("Что искать:"), {rowWidget({m_withObjects, m_withResources, m_withTexts})})});
}

QWidget* ObjectDependenceDialog::createGraphPage() {
    auto* scene = new QGraphicsScene(this);
    scene->setBackgroundBrush(Qt::white);
    m_graph = new ObjectDependenceGraph;
    // The scene now owns the graph, and the dialog owns the scene.
    scene->addItem(m_graph);
    m_view = named<QGraphicsView>("graphicsView", scene);
    m_view->setRenderHint(QPainter::Antialiasing);
    // Labels and the information box reach beyond the graph's own rectangle.
    m_view->setViewportUpdateMode(QGraphicsView::FullViewportUpdate);
    m_cutNote = named<QLabel>("cutNote");
    QWidget* page = columnWidget({m_cutNote, m_view});
    m_cutNote->hide();

    // The scene rectangle follows the graph's, so the view's scroll range changes with the zoom
    // and with each new tree.
    connect(m_graph, &ObjectDependenceGraph::rectSizeChanged, scene,
            [this, scene] { scene->setSceneRect(m_graph->boundingRect()); });
    // The graph's rectangle lies evenly around the origin, so this is its middle.
    connect(m_graph, &ObjectDependenceGraph::centerScene, m_view, [this] { m_view->centerOn(0, 0); });
    connect(m_graph, &ObjectDependenceGraph::requestNewData, this, &ObjectDependenceDialog::followGraph);
    return page;
}

void ObjectDependenceDialog::showEvent(QShowEvent* event) {
    QDialog::showEvent(event);
    // Only then has the view got its size.
    const auto showWhole = [this] {
        // Fitting may change the scene rectangle, so the view is centred after it.
        m_graph->fitInto(m_view->size());
        m_view->centerOn(0, 0);
    };
    // Spontaneous events come from the window system, such as when a minimised window is restored.
    // They must not undo where the user has scrolled to.
    if (!event->spontaneous())
        QMetaObject::invokeMethod(this, showWhole, Qt::QueuedConnection);
}

// Without a layout the map is empty, so each lookup in it gives null.
ObjectsById ObjectDependenceDialog::objects() const {
    return m_document.currentLayout() ? objectsInTree(*m_document.currentLayout()) : ObjectsById();
}

void ObjectDependenceDialog::showDependences(SceneObject& item) {
    m_id->setText(QString::number(item.id()));
    // Depth 1 keeps to the direct dependencies whatever the depth box says. The three filters
    // still count.
    fillDependenceTree(&item, objects(), 1);
    fillReferrersList(&item);
}

void ObjectDependenceDialog::search() {
    const ObjectsById known = objects();
    // An empty field reads as 0. An id that is not in the map gives null, which empties the views
    // below.
    SceneObject* item = known.value(m_id->text().toInt());
    fillDependenceTree(item, known, m_depth->value());
    fillReferrersList(item);
}

void ObjectDependenceDialog::followGraph(int objectId) {
    m_id->setText(QString::number(objectId));
    const ObjectsById known = objects();
    fillDependenceTree(known.value(objectId), known, 1);
}

void ObjectDependenceDialog::fillDependenceTree(SceneObject* item, const ObjectsById& known, int depth) {
    if (!item) {
        m_dependences->clear();
        m_graph->clear();
        m_cutNote->hide();
        return;
    }
    // The record lives only in this call. The list's rows share the parts they need later, and the
    // graph gets nodes built from it.
    const Dependencies record = collectDependencies(
        *item, known, {depth, m_withObjects->isChecked(), m_withResources->isChecked(), m_withTexts->isChecked()});
    m_dependences->showDependences(record);
    DependenceTree tree = buildNodes(record, m_resources);
    m_cutNote->setText(tr("The graph is too large to draw whole and ends at level %1. The first tab has all of it.")
                           .arg(tree.cutAtLevel));
    // A level of 0 hides the note. With 4 it would say that the graph ends at level 4.
    m_cutNote->setVisible(tree.cutAtLevel > 0);
    m_graph->setRoot(std::move(tree.root));
    // While the dialog is hidden the view may not have its size yet, and showEvent() does the
    // fitting then.
    if (isVisible())
        m_graph->fitInto(m_view->size());
}

void ObjectDependenceDialog::fillReferrersList(const SceneObject* item) {
    if (item && m_document.currentLayout())
        m_referrers->showReferrers(findReferrers(*m_document.currentLayout(), item->id()));
    else
        m_referrers->clear();
}

} // namespace tessarine::level
