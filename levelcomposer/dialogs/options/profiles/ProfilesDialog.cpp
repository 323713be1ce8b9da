/*
 * Builds the options page with one tab for packs and one for preloading, each with an editor
 * beside the list of its profiles. The rows of that list and the editor's profiles share one
 * index, so adding, removing and renaming must reach both. Choosing a row drives the editor
 * through `showProfile`, and edits stay in the editors until `saveOptions` applies them. Without a
 * current layout there are no tabs and nothing to save.
 */
#include "levelcomposer/dialogs/options/profiles/ProfilesDialog.h"

#include "common/ui/Controls.h"
#include "common/ui/Icons.h"
#include "common/ui/NamedRows.h"
#include "common/ui/TextRoom.h"
#include "levelcomposer/dialogs/options/profiles/PackProfilesWidget.h"
#include "levelcomposer/dialogs/options/profiles/PreloadProfilesWidget.h"

#include <QListWidget>
#include <QTabWidget>

namespace tessarine::level {

namespace {

constexpr int kProfileLetters = 16;

QListWidgetItem* appendName(QListWidget& list, const QString& name) {
    auto* item = new QListWidgetItem(name);
    // The first row is "Current", whose name stays fixed. The flag is set before the item joins
    // the list, so it sends no `itemChanged`.
    item->setFlags(item->flags().setFlag(Qt::ItemIsEditable, list.count() > 0));
    list.addItem(item);
    return item;
}

} // namespace

ProfilesDialog::ProfilesDialog(ProjectDocument& document) : m_document(document) {
    auto* sections = new QTabWidget;
    if (Layout* edited = document.currentLayout()) {
        sections->addTab(createSection(new PackProfilesWidget(*edited), "packing"), icon("package"), tr("Packing"));
        sections->addTab(createSection(new PreloadProfilesWidget(*edited), "preloading"), icon("import"),
                         tr("Preloading"));
    }
    setLayout(column({sections}));
}

QWidget* ProfilesDialog::createSection(ProfileWidget* editor, const char* name) {
    m_editors.push_back(editor);
    auto* list = named<NamedRows<QListWidget>>("profilesList");
    for (const QString& profile : editor->profileNames())
        appendName(*list, profile);

    QToolButton* add = actionButton("addProfileButton", "add", tr("Add profile"), [editor, list] {
        // The editor goes first: selecting the new row calls `showProfile` with an index that must
        // already exist there.
        editor->addProfile(tr("New profile"));
        list->setCurrentItem(appendName(*list, tr("New profile")));
        list->editItem(list->currentItem());
    });
    QToolButton* remove = actionButton("removeProfileButton", "remove", tr("Remove profile"), [editor, list] {
        const int index = list->currentRow();
        // Moves the selection off the row first, so that deleting it does not change the current
        // row while list and editor differ in length.
        list->setCurrentRow(index - 1);
        editor->removeProfile(index);
        delete list->takeItem(index);
    });
    connect(list, &QListWidget::currentRowChanged, editor, [editor, remove](int index) {
        // Without a current row the index is -1, and "Current" is shown.
        remove->setEnabled(index > 0);
        editor->showProfile(std::max(index, 0));
    });
    connect(list, &QListWidget::itemChanged, editor,
            [editor, list](const QListWidgetItem* item) { editor->renameProfile(list->row(item), item->text()); });
    // Comes after the connections, so that this first selection fills the editor.
    list->setCurrentRow(0);

    QGroupBox* profiles = group(tr("Profiles"), {list, rowWidget({add, remove, kStretch})});
    profiles->setFixedWidth(widthOfLetters(*profiles, kProfileLetters));
    return withName(columnWidget({rowWidget({profiles, editor})}), name);
}

void ProfilesDialog::saveOptions() {
    for (ProfileWidget* editor : m_editors) {
        if (editor->applyChanges())
            m_document.setModified();
    }
}

} // namespace tessarine::level
