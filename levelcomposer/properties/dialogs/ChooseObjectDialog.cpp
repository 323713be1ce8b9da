/*
 * Narrows down the objects of some screens through three lists, where the current row of one
 * decides what the next one shows. Loading gathers the objects per scene and then starts a chain
 * of signals: a new current scene row refills the parents, which makes a parent row current and so
 * refills the objects. Rows carry ids instead of pointers, and accepting looks the object up again
 * by its id. The objects are held through QPointer, so one that is destroyed while the dialog is
 * open drops out.
 */
#include "levelcomposer/properties/dialogs/ChooseObjectDialog.h"

#include "levelcomposer/properties/ObjectIcons.h"
#include "project/model/ValueCodec.h"
#include "project/model/items/Screen.h"

#include <QBoxLayout>
#include <QDialogButtonBox>
#include <QGroupBox>
#include <QListWidget>

namespace tessarine::level {

namespace {

constexpr QSize kFirstSize(575, 351);

QListWidget* addList(QBoxLayout& row, const QString& title, const char* name) {
    auto* list = new QListWidget;
    list->setObjectName(name);
    list->setUniformItemSizes(true);
    auto* box = new QGroupBox(title);
    (new QVBoxLayout(box))->addWidget(list);
    row.addWidget(box);
    return list;
}

// The "*" row stands for no restriction. It carries kNoId, which the fill methods test for.
void restartWithAllRow(QListWidget& list) {
    list.clear();
    list.addItem("*");
    list.item(0)->setData(Qt::UserRole, QString::number(kNoId));
}

// The list must have a current row, since the item is used unchecked.
int currentId(const QListWidget& list) {
    return list.currentItem()->data(Qt::UserRole).toInt();
}

} // namespace

ChooseObjectDialog::ChooseObjectDialog(QWidget* parent) : QDialog(parent) {
    setWindowTitle(tr("Choose object"));
    resize(kFirstSize);
    auto* lists = new QHBoxLayout;
    m_scenes = addList(*lists, tr("Scenes"), "scenesListWidget");
    m_parents = addList(*lists, tr("Parents"), "parentslistWidget");
    m_objects = addList(*lists, tr("Objects"), "objectsListWidget");
    auto* buttons = new QDialogButtonBox(QDialogButtonBox::Ok | QDialogButtonBox::Cancel);
    auto* layout = new QVBoxLayout(this);
    layout->addLayout(lists);
    layout->addWidget(buttons);

    connect(buttons, &QDialogButtonBox::accepted, this, &ChooseObjectDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
    connect(m_scenes, &QListWidget::currentRowChanged, this, &ChooseObjectDialog::fillParents);
    connect(m_parents, &QListWidget::currentRowChanged, this, &ChooseObjectDialog::fillObjects);
    connect(m_objects, &QListWidget::itemDoubleClicked, this, &ChooseObjectDialog::accept);
}

void ChooseObjectDialog::load(const QList<Screen*>& screens, int preselectedId) {
    m_chosenId = kNoId;
    m_chosenName.clear();
    m_parentsByScene.clear();
    m_objectsByScene.clear();
    m_allObjects.clear();
    restartWithAllRow(*m_scenes);

    QList<Scene*> scenes;
    for (const Screen* screen : screens)
        scenes << screen->getScenes();
    for (const Scene* scene : qAsConst(scenes)) {
        // A scene that several screens return is listed once. This also works for a scene without
        // nested objects, because the operator[] below creates its entry even if no parent is
        // added.
        if (m_parentsByScene.contains(scene->id()))
            continue;
        m_scenes->addItem(createObjectItem(*scene));
        QVector<SceneObject*> objects;
        scene->collectChildren(objects, false);
        // Sorted within one scene only, so m_allObjects runs scene by scene, and by name inside
        // each.
        std::ranges::stable_sort(objects, {}, &SceneObject::getName);
        Objects& parents = m_parentsByScene[scene->id()];
        for (SceneObject* object : objects) {
            m_allObjects << object;
            m_objectsByScene[scene->id()] << object;
            if (object->parentObject() != scene && !parents.contains(object->parentObject()))
                parents << object->parentObject();
        }
    }

    // The rebuilt list has no current row yet, so this counts as a change and fills the other two
    // lists before the preselection below.
    m_scenes->setCurrentRow(0);
    m_objects->setFocus(Qt::OtherFocusReason);
    const auto preselected =
        std::ranges::find(m_allObjects, preselectedId, [](const auto& object) { return object->id(); });
    // With both filters at "*" the rows follow m_allObjects, so the index found there serves as
    // the row. Without a match, -1 leaves no row current.
    m_objects->setCurrentRow(preselected == m_allObjects.end() ? -1
                                                               : static_cast<int>(preselected - m_allObjects.begin()));
}

void ChooseObjectDialog::fillParents() {
    // Clearing the scene list also signals a changed row, at a moment when there is none.
    if (!m_scenes->currentItem())
        return;
    restartWithAllRow(*m_parents);
    const int sceneId = currentId(*m_scenes);
    for (auto scene = m_parentsByScene.cbegin(); scene != m_parentsByScene.cend(); ++scene) {
        for (const auto& parent : sceneId == kNoId || sceneId == scene.key() ? *scene : Objects()) {
            if (parent)
                m_parents->addItem(createObjectItem(*parent));
        }
    }
    m_parents->setCurrentRow(0);
}

void ChooseObjectDialog::fillObjects() {
    if (!m_scenes->currentItem() || !m_parents->currentItem())
        return;
    m_objects->clear();
    const int sceneId = currentId(*m_scenes);
    const int parentId = currentId(*m_parents);
    // A chosen parent is sought among all objects, since its id is enough: scene 7 with parent 12
    // lists the children of 12. Scene 7 with "*" takes the list stored for scene 7.
    for (const auto& object : parentId == kNoId && sceneId != kNoId ? m_objectsByScene.value(sceneId) : m_allObjects) {
        if (object && object->parentObject() && (parentId == kNoId || object->parentObject()->id() == parentId))
            m_objects->addItem(createObjectItem(*object));
    }
}

void ChooseObjectDialog::accept() {
    // A list that gets the focus takes its first row for the current one.
    if (m_objects->selectedItems().isEmpty())
        return;
    for (const auto& object : qAsConst(m_allObjects)) {
        if (object && object->id() == currentId(*m_objects)) {
            m_chosenId = object->id();
            m_chosenName = object->getName();
        }
    }
    QDialog::accept();
}

} // namespace tessarine::level
