/*
 * Runs the level editor's window as a user would: it builds a sample project, opens the editor
 * dialog of an object from the project tree, and works its buttons, tabs, combo boxes and property
 * rows by mouse and key events. The helpers that look for widgets need a dialog opened before.
 * Special data can also be read and set directly as XML, past the dialogs. The free functions at
 * the end serve item views in general: they find, outline, select, edit and drag rows by their
 * shown text.
 */
#include "tests/support/editors/EditorsRig.h"

#include "common/formats/xml/XmlText.h"
#include "project/model/items/Scene.h"
#include "project/objects/SpecialXml.h"
#include "tests/support/panels/BrowserGestures.h"
#include "tests/support/panels/PanelRig.h"

#include <QComboBox>
#include <QLineEdit>
#include <QListWidget>
#include <QTabWidget>
#include <QTest>
#include <QTreeWidget>

namespace tessarine::test {

using namespace level;

namespace {

// A failed assertion leaves just this helper, and the caller goes on.
void pick(QComboBox& box, const QString& value) {
    ASSERT_GE(box.findData(value), 0) << value;
    box.hidePopup();
    box.setCurrentIndex(box.findData(value));
    // Setting the index in code does not emit this signal, which Qt keeps for a choice by the
    // user, so it is sent by hand.
    emit box.activated(box.currentIndex());
}

// Gives null when the view is not a drag view of this base class, so that the caller can try
// another.
template <typename View>
std::unique_ptr<QMimeData> beginDragIn(QAbstractItemView& view) {
    auto* dragView = dynamic_cast<RowDragView<View>*>(&view);
    return dragView ? dragView->beginDrag() : nullptr;
}

} // namespace

// For the type "image" the first scene gets the objects "image" and "image2". The second scene
// holds an image object "ball", so that there is something beyond the first screen.
void EditorsRig::createSample(const QStringList& types) {
    createProject();
    imageId = addImage("ball", {20, 20});
    textId = addText("Hello");
    Scene& scene = addScene(addScreen("First"), "Stage");
    for (const QString& type : types) {
        addObject(scene, type, type);
        addObject(scene, type, type + '2');
    }
    addObject(addScene(addScreen("Second"), "Far"), "image", "ball");
    saveAndOpen();
    window.show();
}

void EditorsRig::openProject(const QString& path) {
    // Set before the project opens, so that what is logged while opening already goes to the
    // test's own folder.
    bench().project.history().log().setFolder(folder / "logs");
    EXPECT_TRUE(bench().session.openProject(path));
    window.show();
}

void EditorsRig::reopen() {
    // Read while the project is still open, since it is needed after the closing.
    const QString path = storage.getProjectFilePath();
    trigger(Action::SaveProject);
    EXPECT_TRUE(bench().session.closeProject());
    openProject(path);
}

// Searches the scenes in order and gives the first object of that name. A missing one ends the
// whole test program, because a reference cannot be empty.
SceneObject& EditorsRig::object(const QString& name) const {
    QVector<SceneObject*> objects;
    for (Scene* scene : layout().getScenes())
        scene->collectObjects(objects);
    const auto found = std::ranges::find(objects, name, &SceneObject::getName);
    if (found == objects.end())
        qFatal("There is no object \"%s\".", qUtf8Printable(name));
    return **found;
}

// Joins the elements without indentation or declaration. With several elements the result has no
// single root, which is why the setter wraps its input.
QString EditorsRig::xmlOf(const QString& name) const {
    QByteArray xml;
    for (const auto& element : writeSpecialData(dataOf(name)))
        xml += toXml(*element, {.indent = -1, .declaration = false}).trimmed();
    return xml;
}

void EditorsRig::setXml(const QString& name, const QByteArray& xml) const {
    // The element pointers below point into this tree, so it must live until the data has been
    // read.
    const auto holder = parseXml("<obj>" + xml + "</obj>");
    std::vector<const XmlElement*> elements;
    for (const auto& child : holder->children())
        elements.push_back(child.get());
    readSpecialData(dataOf(name), elements);
}

// Opens the dialog by a double click in the tree and remembers it for the other helpers. When no
// visible editor belongs to the object, the remembered dialog stays as it was.
void EditorsRig::openEditor(const QString& name) {
    ProjectTreeView& tree = bench().tree;
    bench().project.selectById(object(name).id());
    // A row that is scrolled out of sight may have no rectangle in the viewport to click at.
    tree.scrollTo(tree.currentIndex());
    QTest::mouseDClick(tree.viewport(), Qt::LeftButton, {}, tree.visualRect(tree.currentIndex()).center());
    for (ObjectEditorDialog* editor : window.findChildren<ObjectEditorDialog*>()) {
        if (editor->isVisible() && editor->object() == &object(name))
            dialog = editor;
    }
    QCoreApplication::processEvents();
}

bool EditorsRig::press(const QString& button) const {
    auto& pressed = widget<QAbstractButton>(button);
    // Asked before the click, which may change it. Clicking a disabled button does nothing in Qt,
    // so the result tells whether the press could have had an effect.
    const bool enabled = pressed.isEnabled();
    pressed.click();
    QCoreApplication::processEvents();
    return enabled;
}

void EditorsRig::showTab(const QString& title) const {
    auto& tabs = widget<QTabWidget>();
    for (int index = 0; index < tabs.count(); ++index) {
        if (tabs.tabText(index) == title)
            return tabs.setCurrentIndex(index);
    }
    ADD_FAILURE() << "No tab " << title;
}

void EditorsRig::showKind(int level, const QString& kind) const {
    pick(widget<QComboBox>(QString("addLevel%1ComboBox").arg(level)), kind);
}

// Without a kind, the one already chosen in the combo box of that level is added.
void EditorsRig::add(int level, const QString& kind) const {
    if (!kind.isEmpty())
        showKind(level, kind);
    EXPECT_TRUE(press(QString("addLevel%1PushButton").arg(level))) << level << kind;
}

void EditorsRig::setValue(ExtendedPropertyBrowser& browser, const QString& id, const QString& value) {
    const PropertyRow* row = browser.findRow(id);
    ASSERT_TRUE(row) << id;
    // Other rows take typed text. Choice and list rows give a combo box when clicked, and the
    // value is looked up in its item data, not in its visible text.
    if (row->kind != RowKind::Choice && row->kind != RowKind::List)
        return type(browser, row, value);
    auto* box = qobject_cast<QComboBox*>(click(browser, row));
    ASSERT_TRUE(box) << id;
    pick(*box, value);
}

bool EditorsRig::dropOnRow(ExtendedPropertyBrowser& browser, const QString& id, const QMimeData& dragged) {
    return dropOn(*browser.viewport(), valuePoint(browser, browser.findRow(id)), dragged);
}

std::unique_ptr<QMimeData> EditorsRig::textDrag(int id) const {
    // The drag names the text base of the open project as its source.
    return dragMimeData(encodeDrag(TextsDrag{{}, bench().storage.resources().textLocation.baseName, {id}}));
}

std::unique_ptr<QMimeData> EditorsRig::imageDrag(int id) const {
    return resourceDrag(DraggedType::Image, {id}, bench().storage.resources().resourceLocation.baseName);
}

QModelIndex rowNamed(const QAbstractItemView& view, const QString& text) {
    const QAbstractItemModel& model = *view.model();
    // Searches the whole tree for the first exact match. Without one, the empty list gives an
    // invalid index.
    return model.match(model.index(0, 0), Qt::DisplayRole, text, 1, Qt::MatchExactly | Qt::MatchRecursive).value(0);
}

// Children follow their parent in brackets: a row A with the children B and C, and then a row D,
// give "A[B C] D".
QString outline(const QAbstractItemView& view, const QModelIndex& parent) {
    QStringList rows;
    for (int row = 0; row < view.model()->rowCount(parent); ++row) {
        const QModelIndex index = view.model()->index(row, 0, parent);
        const QString below = outline(view, index);
        rows << index.data().toString() + (below.isEmpty() ? below : QString('[' + below + ']'));
    }
    return rows.join(' ');
}

void selectRow(QAbstractItemView& view, const QString& text) {
    const QModelIndex index = rowNamed(view, text);
    ASSERT_TRUE(index.isValid()) << text << " is not in " << outline(view);
    view.scrollTo(index);
    QTest::mouseClick(view.viewport(), Qt::LeftButton, {}, view.visualRect(index).center());
}

// Edits a cell as a user does with F2, and gives false when no line editor opens. Without Return
// the text stays in the open editor, not yet committed.
bool typeInCell(QAbstractItemView& view, const QModelIndex& index, const QString& text, bool pressReturn) {
    view.setCurrentIndex(index);
    QTest::keyClick(&view, Qt::Key_F2);
    auto* editor = qobject_cast<QLineEdit*>(view.indexWidget(index));
    if (!editor)
        return false;
    editor->setText(text);
    if (pressReturn)
        QTest::keyClick(editor, Qt::Key_Return);
    QCoreApplication::processEvents();
    return true;
}

// Drags the current row, so one must have been made current before. The target is named by its
// text.
bool dragCurrentRow(QAbstractItemView& view, const QString& target, bool lowerHalf) {
    std::unique_ptr<QMimeData> dragged = beginDragIn<QListWidget>(view);
    if (!dragged)
        dragged = beginDragIn<QTreeWidget>(view);
    if (!dragged)
        dragged = beginDragIn<QTreeView>(view);
    const QModelIndex index = rowNamed(view, target);
    view.scrollTo(index);
    const QRect area = view.visualRect(index);
    // Three pixels inside the edge mean a drop before or after the target rather than on its
    // middle. A row from y 40 to 59 is hit at 43 or 56.
    return dropOn(*view.viewport(), {area.center().x(), lowerHalf ? area.bottom() - 3 : area.top() + 3}, *dragged);
}

} // namespace tessarine::test
