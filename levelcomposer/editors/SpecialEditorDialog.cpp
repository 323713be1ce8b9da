/*
 * Hosts the content of an editor and replaces it whenever the bound object changes.
 * objectChanged() notes what is selected, retires the old content, has the subclass make a new
 * one, and selects the same again if the special data is the same. The helpers at the top do this
 * without knowing the content: they gather its tabs, boxes and views in a repeatable order and
 * store one choice for each. Buttons made here commit an open edit before they act, and an action
 * runs only while there is data.
 */
#include "levelcomposer/editors/SpecialEditorDialog.h"

#include "common/ui/Controls.h"
#include "common/ui/Icons.h"
#include "common/ui/OpenEditor.h"

#include <QAbstractItemView>
#include <QComboBox>
#include <QShortcut>
#include <QTabWidget>

namespace tessarine::level {
namespace {

constexpr int kIconButtonWidth = 25;

// Gives the path from the root to the index: the second child of the first row becomes {0, 1}, and
// an invalid index an empty path.
std::vector<int> rowsTo(const QModelIndex& index) {
    std::vector<int> rows;
    for (QModelIndex each = index; each.isValid(); each = each.parent())
        rows.insert(rows.begin(), each.row());
    return rows;
}

/// The tabs, boxes and lists by which a content is told what to show.
QList<QWidget*> choosersIn(const QWidget& content) {
    // Qt gives the page that was shown last at the end.
    for (const QTabWidget* tabs : content.findChildren<QTabWidget*>()) {
        // Raising the pages in tab order makes findChildren() list them in that order, so a
        // position means the same widget in the old content and in the new.
        for (int page = 0; page < tabs->count(); ++page)
            tabs->widget(page)->raise();
    }
    QList<QWidget*> choosers;
    for (QWidget* part : content.findChildren<QWidget*>()) {
        const QWidget* holder = part->parentWidget();
        // Leaves out the headers, which are children of a view, and cell editors, which lie one
        // step deeper in its viewport.
        const bool isPartOfView = qobject_cast<const QAbstractItemView*>(holder) ||
                                  qobject_cast<const QAbstractItemView*>(holder->parentWidget());
        // A box's own list is another window.
        if (!isPartOfView && part->window() == content.window() &&
            (qobject_cast<QTabWidget*>(part) || qobject_cast<QComboBox*>(part) ||
             qobject_cast<QAbstractItemView*>(part)))
            choosers << part;
    }
    return choosers;
}

std::vector<std::vector<int>> choicesIn(const QWidget& content) {
    std::vector<std::vector<int>> choices;
    for (const QWidget* chooser : choosersIn(content)) {
        if (const auto* view = qobject_cast<const QAbstractItemView*>(chooser))
            choices.push_back(rowsTo(view->currentIndex()));
        else
            choices.push_back({chooser->property("currentIndex").toInt()});
    }
    return choices;
}

void choose(QWidget& chooser, const std::vector<int>& choice) {
    auto* view = qobject_cast<QAbstractItemView*>(&chooser);
    if (!view) {
        chooser.setProperty("currentIndex", choice.front());
        return;
    }
    QModelIndex index;
    for (const int row : choice)
        index = view->model()->index(row, 0, index);
    // The path is built in column 0, so a current cell elsewhere in the same row counts as already
    // chosen. An empty path leaves the view as it is.
    if (index.isValid() && index != view->currentIndex().siblingAtColumn(0))
        view->setCurrentIndex(index);
}

void chooseAgain(const std::vector<std::vector<int>>& choices, const QWidget& content) {
    // What lies within a choice appears only with it, and a splitter gives its parts backwards.
    constexpr int kDeepestLevel = 4;
    // Choices are matched to widgets by position alone. Each pass can fill a list in which the
    // next one then finds its row. Without choices nothing is touched, and a new object keeps the
    // selection its content starts with.
    const QList<QWidget*> choosers = choosersIn(content);
    for (int level = 0; level < kDeepestLevel; ++level) {
        for (int i = 0; i < std::min<int>(choosers.size(), choices.size()); ++i)
            choose(*choosers[i], choices[i]);
    }
}

} // namespace

SpecialEditorDialog::SpecialEditorDialog(const EditorServices& services, const Frame& frame, QWidget* parent)
    : ObjectEditorDialog(services.panels, parent), m_services(services), m_frame(frame), m_place(rowWidget({})) {
    setObjectName(frame.objectName);
    setSizeGripEnabled(true);
    setLayout(row({m_place}));
    layout()->setContentsMargins({});
    resize(frame.size);
    connect(new QShortcut(QKeySequence::Save, this), &QShortcut::activated, this, [this] {
        // A shared project is written as it is changed.
        if (isEditable() && !context().options.isMultiUser())
            context().host.saveProject();
    });
    connect(new QShortcut(Qt::Key_F5, this), &QShortcut::activated, this, [this] {
        if (isEditable())
            context().host.runViewer();
    });
}

// The pages are deleted by the base class, when the members of this class are already gone, so
// they are released while these still exist.
SpecialEditorDialog::~SpecialEditorDialog() {
    for (EditorPage* page : findChildren<EditorPage*>())
        page->release();
}

QString SpecialEditorDialog::titleFor(const SceneObject& object) const {
    return caption() + "  " + object.getName();
}

void SpecialEditorDialog::objectChanged() {
    // As when an export begins and ends.
    const bool isSame = m_content && object() && m_data == object()->specialData();
    // Must come before retireContent(), which takes the old widgets away.
    const std::vector<std::vector<int>> choices = isSame ? choicesIn(*m_content) : std::vector<std::vector<int>>();
    retireContent();
    m_data = object() ? object()->specialData() : nullptr;
    if (!m_data)
        return;
    // retireContent() cuts this connection again, so that rebinding the same data does not add a
    // second one.
    connect(m_data, &QObject::destroyed, this, &SpecialEditorDialog::abandonObject);
    m_content = createContent({m_services, *object(), isEditable()});
    m_place->layout()->addWidget(m_content);
    m_content->setFocus();
    chooseAgain(choices, *m_content);
}

void SpecialEditorDialog::retireContent() {
    if (m_data)
        m_data->disconnect(this);
    QWidget* content = std::exchange(m_content, nullptr);
    if (!content)
        return;
    for (EditorPage* page : findChildren<EditorPage*>())
        page->release();
    // Not at once: "Go to object" binds the dialog anew from inside a menu of the content.
    content->setParent(nullptr);
    content->deleteLater();
    // The content has no parent any more, so it is deleted here if the dialog goes before the
    // event loop gets to deleteLater(). If the content goes first, the connection ends with it and
    // nothing is deleted twice.
    connect(this, &QObject::destroyed, content, [content] { delete content; });
}

void SpecialEditorDialog::commitPendingEdit() {
    const QList<QAbstractItemView*> views = findChildren<QAbstractItemView*>();
    // A commit can change the data and so delete views that are still in the list; the guarded
    // pointers turn null for those.
    for (const QPointer<QAbstractItemView>& view : QList<QPointer<QAbstractItemView>>(views.begin(), views.end())) {
        if (view)
            commitOpenEditor(*view, AfterCommit::KeepEditor);
    }
}

QPushButton* SpecialEditorDialog::button(const QString& name, const QString& text, std::function<void()> action) {
    auto* made = named<QPushButton>(name, text);
    made->setAutoDefault(false);
    connect(made, &QPushButton::clicked, this, [this, action = std::move(action)] {
        // Named with its class, so an override in a subclass is not run. The commit may also
        // unbind the dialog, hence the test that follows.
        SpecialEditorDialog::commitPendingEdit();
        if (m_data)
            action();
    });
    return made;
}

QPushButton* SpecialEditorDialog::iconButton(const QString& name, const QString& iconName, const QString& toolTip,
                                             std::function<void()> action) {
    QPushButton* made = button(name, {}, std::move(action));
    made->setIcon(icon(iconName));
    made->setToolTip(toolTip);
    made->setFixedWidth(kIconButtonWidth);
    return made;
}

} // namespace tessarine::level
