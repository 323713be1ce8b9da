/*
 * Joins the tree of statistics events, the property browser and the naming dialog around one
 * TreeModelStat. Selecting a single item in the tree makes it the browser's owner. Commands of the
 * context menu that change the tree pass through reshape(), which first stores what is being typed
 * and then selects the item that the change returns. Undo and redo play values back, and the page
 * then selects the item whose value was played.
 */
#include "levelcomposer/editors/stat/ObjectStatTreeWidget.h"

#include "common/ui/Controls.h"
#include "common/ui/Icons.h"
#include "levelcomposer/editors/stat/CreateStatDialog.h"
#include "levelcomposer/editors/stat/ProjectTreeViewStat.h"
#include "levelcomposer/editors/stat/PropertyBrowserStat.h"

#include <QMenu>
#include <QShortcut>
#include <QSplitter>

namespace tessarine::level {
namespace {

using Item = StatEvents::Item;
using Kind = Item::Kind;

} // namespace

ObjectStatTreeWidget::ObjectStatTreeWidget(const Binding& binding) : BlockPage(binding) {
    // This comes before the model is made from the same data, and only where the data may be
    // changed.
    if (isEditable())
        StatEvents(*specialData()).storeInTreeOrder();
    m_model = new TreeModelStat(*specialData(), prompts(), this);
    m_tree = new ProjectTreeViewStat(*m_model, isEditable());
    m_browser = new PropertyBrowserStat(services().panels, *m_model);
    m_browser->setEditable(isEditable());
    m_namingDialog = new CreateStatDialog(prompts(), this);

    auto* splitter = named<QSplitter>("splitter");
    splitter->addWidget(m_tree);
    splitter->addWidget(m_browser);
    setLayout(column({splitter}));
    setFocusProxy(m_tree);

    connect(m_tree->selectionModel(), &QItemSelectionModel::selectionChanged, this,
            &ObjectStatTreeWidget::showSelection);
    // On a reset the selection model drops its selection without a signal, so showSelection() is
    // not called and the browser has to be emptied here.
    connect(m_model, &TreeModelStat::modelReset, this, [this] { m_browser->setOwner(nullptr, {}); });
    connect(m_tree, &QWidget::customContextMenuRequested, this, &ObjectStatTreeWidget::showContextMenu);
    // This follows the connections, so that selecting the root already reaches showSelection() and
    // gives the browser its first owner.
    m_tree->setCurrentIndex(m_model->index(0, 0));
    // Only values can be undone, and the last that was typed may be another item's.
    connect(specialData(), &SpecialData::valuePlayed, this,
            [this](const SpecialAddress& address) { select(m_model->indexOf(m_model->events().itemAt(address))); });

    // Those of the main window do not reach a window of its own.
    for (const auto& [keys, step] : {std::pair("Ctrl+Z", &PanelHost::undo), {"Ctrl+Y", &PanelHost::redo}}) {
        auto* shortcut = new QShortcut(QKeySequence(keys), this);
        connect(shortcut, &QShortcut::activated, this, [this, step = step] {
            if (specialData())
                (services().panels.host.*step)(*specialData());
        });
    }
}

void ObjectStatTreeWidget::release() {
    BlockPage::release();
    m_model->release();
    // Ends an open question for a name. askForName() then returns nothing, and addChild() adds
    // nothing.
    m_namingDialog->reject();
}

Item ObjectStatTreeWidget::currentItem() const {
    return m_model->itemAt(m_tree->currentIndex());
}

// With several items selected the browser keeps its last owner. If the last selected item is
// deselected, the current one is selected again, which calls this method once more, now with one
// item.
void ObjectStatTreeWidget::showSelection() {
    QItemSelectionModel& selection = *m_tree->selectionModel();
    const QModelIndexList selected = selection.selectedIndexes();
    if (selected.size() == 1)
        m_browser->setOwner(object(), m_model->itemAt(selected.first()).address());
    else if (selected.isEmpty() && m_tree->currentIndex().isValid())
        selection.select(m_tree->currentIndex(), QItemSelectionModel::Select);
}

void ObjectStatTreeWidget::showContextMenu(QPoint position) {
    QMenu menu;
    fillContextMenu(menu);
    // The position counts from the viewport of the tree, not from the tree itself.
    if (!menu.isEmpty())
        menu.exec(m_tree->viewport()->mapToGlobal(position));
}

void ObjectStatTreeWidget::fillContextMenu(QMenu& menu) {
    if (!isEditable() || !m_tree->currentIndex().isValid())
        return;
    const auto add = [&](const char* name, const char* iconName, const QString& text, std::function<void()> action) {
        // The menu runs its own event loop, in which the page may be released. The state is
        // therefore asked again when an entry is chosen.
        const auto whileBound = [this, action] {
            if (isEditable())
                action();
        };
        return withName(menu.addAction(icon(iconName), text, this, whileBound), name);
    };
    const Kind kind = currentItem().kind();
    // The root gets this entry alone: it cannot be removed, copied or pasted into from here.
    if (kind == Kind::Root) {
        add("actionAddGroup", "add", tr("add Group"), [this] { addChild(); });
        return;
    }
    if (kind == Kind::Group)
        add("actionAddEvent", "add", tr("Add Event"), [this] { addChild(); });
    else if (kind == Kind::Event)
        add("actionAddParam", "add", tr("add Param"), [this] { addChild(); });
    add("actionActionRemoveItem", "remove", tr("Remove Item"), [this] { removeItem(); });
    menu.addSeparator();
    add("actionCopyItem", "copy", tr("Copy Item"), [this] { m_model->events().copy(currentItem()); });
    // A param takes no children, so it has neither an entry to add one nor one to paste.
    if (kind != Kind::Param) {
        const auto paste = [this] {
            reshape([parent = currentItem()](StatEvents& events) { return events.paste(parent); });
        };
        add("actionPasteItem", "paste-into", tr("Paste Item"), paste)
            ->setEnabled(m_model->events().canPaste(currentItem()));
    }
}

void ObjectStatTreeWidget::reshape(const std::function<Item(StatEvents&)>& change) {
    // A reset of the model takes the owner from the browser, so a value that is still being typed
    // must be stored before the change.
    m_browser->commitPendingEdit();
    select(m_model->reshape(change));
}

void ObjectStatTreeWidget::select(const QModelIndex& index) {
    // The view's own way would add to the selection while Ctrl is held, as for Ctrl+Z.
    m_tree->selectionModel()->setCurrentIndex(index, QItemSelectionModel::ClearAndSelect);
    m_tree->scrollTo(index);
}

void ObjectStatTreeWidget::addChild() {
    // The parent is read once, before the dialog opens, so that the check of the name and the
    // later add() speak of the same item.
    const Item parent = currentItem();
    const std::optional<QString> name =
        m_namingDialog->askForName([&](const QString& typed) { return m_model->events().checkNewName(parent, typed); });
    if (name && isEditable())
        reshape([&](StatEvents& events) { return events.add(parent, *name); });
}

void ObjectStatTreeWidget::removeItem() {
    const Item item = currentItem();
    const Item parent = m_model->itemAt(m_tree->currentIndex().parent());
    if (!confirmsDeletion(m_tree->currentIndex().data().toString()) || !isEditable())
        return;
    // The removed item cannot become current, so its parent is returned: removing a param selects
    // its event.
    reshape([&](StatEvents& events) {
        events.remove(item);
        return parent;
    });
}

} // namespace tessarine::level
