/*
 * Lets the user choose which screens are loaded ahead, by screen and by button, and edit the
 * packs' download links. Each tab records its state when it is built, and saveOptions() passes on
 * only what differs from that. The model may have been read anew in between, so buttons are looked
 * up by id again and the present lists and links are fetched again. checkOptions() must have
 * succeeded before saveOptions(), which takes the packs from m_checkedPackages; left empty, that
 * would look as if all packs had been removed.
 */
#include "levelcomposer/dialogs/options/OptionsDialog.h"

#include "common/ui/Controls.h"
#include "levelcomposer/dialogs/forms/Changes.h"
#include "levelcomposer/dialogs/options/profiles/ScreenItems.h"
#include "project/model/Messages.h"
#include "project/model/ModelEdit.h"

#include <QCheckBox>
#include <QHeaderView>
#include <QLabel>
#include <QPushButton>
#include <QTabWidget>
#include <QTableWidget>
#include <QUrl>

namespace tessarine::level {

namespace {

// The order is that of the titles passed to createTable(), as the values serve as column numbers.
enum ButtonColumn { FromScreen, ButtonName, Preload, ToScreen };
enum PackageColumn { PackId, PackLink };

/// A button's "pr" says whether a progress screen is shown, which is needed when its screen is not loaded ahead.
bool preloadsItsScreen(const SceneObject& button) {
    return button.value("pr") == "0";
}

QTableWidget* createTable(const char* name, const QStringList& titles) {
    auto* table = named<QTableWidget>(name, 0, titles.size());
    table->setHorizontalHeaderLabels(titles);
    table->horizontalHeader()->setHighlightSections(false);
    table->horizontalHeader()->setStretchLastSection(true);
    // Widens the columns whose heading needs more than the default width; with a default of 100, a
    // heading of 130 gets 130.
    for (int column = 0; column < titles.size(); ++column)
        table->setColumnWidth(column,
                              std::max(table->columnWidth(column), table->horizontalHeader()->sectionSizeHint(column)));
    table->verticalHeader()->hide();
    return table;
}

// Both handlers hold their own copy of select, since the reference is of no use once the buttons
// have been made.
QWidget* selectionButtons(const QString& all, const QString& none, const std::function<void(bool)>& select) {
    auto* selectAll = new QPushButton(all);
    auto* selectNone = new QPushButton(none);
    QObject::connect(selectAll, &QPushButton::clicked, [select] { select(true); });
    QObject::connect(selectNone, &QPushButton::clicked, [select] { select(false); });
    return rowWidget({selectAll, selectNone, kStretch});
}

} // namespace

OptionsDialog::OptionsDialog(const ProjectOptionsContext& context)
    : m_context(context), m_tabs(new QTabWidget), m_screen(context.document.currentScreen()),
      m_screens(named<QListWidget>("preloadScreensListWidget")),
      m_packages(createTable("downloadablePackagesTableWidget", {tr("Packages"), tr("Link for download")})),
      m_formerPackages(context.packLinks()) {
    m_tabs->addTab(createScreensTab(), tr("&Preloading screens"));
    m_tabs->addTab(createButtonsTab(), tr("&Button setup"));
    m_tabs->addTab(createPackagesTab(), tr("&Downloadable packages"));
    // Without a current screen there is nothing to list, and saveScreens() returns early as well.
    m_tabs->setTabEnabled(0, m_screen != nullptr);
    setLayout(column({m_tabs}));
}

QWidget* OptionsDialog::createScreensTab() {
    // An id whose screen is not in the layout gets no row. It is not lost on saving, because
    // saveScreens() starts from the screen's own lists and changes only ids that have a row.
    const auto list = [this](const QList<int>& ids, Qt::CheckState state) {
        for (const int id : ids) {
            if (const Screen* screen = m_screen->layout().getScreenById(id))
                addScreenItem(*m_screens, *screen).setCheckState(state);
        }
    };
    if (m_screen) {
        list(m_screen->updatePreloadIds(), Qt::Checked);
        list(m_screen->preloadIdsOff(), Qt::Unchecked);
    }
    m_screens->setEnabled(m_screen && !m_screen->isLocked());
    // Taken from the rows and not from the screen, so that saveScreens() compares two lists in the
    // same row order and without ids that have no row.
    m_formerPreloads = preloadedScreens();
    const auto select = [this](bool checked) {
        // The two buttons stay enabled for a locked screen, so the loop itself has to check that
        // the list may be changed.
        for (int i = 0; i < m_screens->count() && m_screens->isEnabled(); ++i)
            m_screens->item(i)->setCheckState(checked ? Qt::Checked : Qt::Unchecked);
    };
    return columnWidget({selectionButtons(tr("Select all screens"), tr("Deselect all screens"), select), m_screens});
}

QWidget* OptionsDialog::createButtonsTab() {
    QTableWidget* table =
        createTable("buttonSetupTableWidget", {tr("Screen (from)"), tr("Button"), tr("Preload"), tr("Screen (to)")});
    table->setSelectionMode(QAbstractItemView::NoSelection);
    if (const Layout* layout = m_context.document.currentLayout()) {
        for (const Screen* screen : m_context.document.screensInTreeOrder(*layout)) {
            QVector<SceneObject*> objects;
            screen->collectObjects(objects);
            for (SceneObject* object : objects) {
                // A button with an empty or negative "scr" leads to no screen and gets no row.
                if (object->type() == "button" && !object->value("scr").isEmpty() && object->value("scr").toInt() >= 0)
                    addButtonRow(*table, *screen, *object);
            }
        }
    }
    table->resizeColumnsToContents();
    const auto select = [this](bool checked) {
        for (const ButtonRow& entry : m_buttons) {
            if (entry.preload->isEnabled())
                entry.preload->setChecked(checked);
        }
    };
    return columnWidget(
        {new QLabel(tr("Preloading screens")), selectionButtons(tr("Select all"), tr("Deselect all"), select), table});
}

// A target that is not in the layout is shown as "ERROR", but its row can still be set. The box is
// disabled while the scene that holds the button is locked.
void OptionsDialog::addButtonRow(QTableWidget& table, const Screen& screen, SceneObject& button) {
    const int index = table.rowCount();
    table.insertRow(index);
    const Screen* target = screen.layout().getScreenById(button.value("scr").toInt());
    for (const auto& [cell, text] : {std::pair{FromScreen, screen.getName()},
                                     {ButtonName, button.getName()},
                                     {ToScreen, target ? target->getName() : QString("ERROR")}}) {
        table.setItem(index, cell, new QTableWidgetItem(text));
        // Enabled alone means neither editable nor selectable, so only the check box can be
        // changed.
        table.item(index, cell)->setFlags(Qt::ItemIsEnabled);
    }

    auto* preload = named<QCheckBox>("preloadCheckbox");
    preload->setChecked(preloadsItsScreen(button));
    preload->setEnabled(!button.holdingScene()->isLockedForEditing());
    table.setCellWidget(index, Preload, rowWidget({kStretch, preload, kStretch}));
    // A button of a shared scene has a row under each of its screens.
    for (const ButtonRow& other : m_buttons) {
        if (other.buttonId == button.id()) {
            // Linked both ways with every earlier row of the same button, so they can't disagree
            // when saved. This doesn't go round in circles, as toggled is emitted only when a box
            // really changes.
            connect(preload, &QCheckBox::toggled, other.preload, &QCheckBox::setChecked);
            connect(other.preload, &QCheckBox::toggled, preload, &QCheckBox::setChecked);
        }
    }
    m_buttons.push_back({button.id(), preload, preload->isChecked()});
}

QWidget* OptionsDialog::createPackagesTab() {
    for (auto pack = m_formerPackages.cbegin(); pack != m_formerPackages.cend(); ++pack)
        addPackageRow(QString::number(pack.key()), pack.value());
    return columnWidget({new QLabel(tr("Downloadable packages")), m_packages,
                         rowWidget({kStretch,
                                    actionButton("addBtn", "add", tr("Add package"),
                                                 [this] {
                                                     // The text is no number and reads as 0, so
                                                     // checkedPackages() refuses the row until an id of 1
                                                     // or more is typed.
                                                     addPackageRow("packID", {});
                                                     m_packages->setCurrentCell(m_packages->rowCount() - 1, PackId);
                                                     m_packages->setFocus();
                                                 }),
                                    actionButton("RemoveBtn", "remove", tr("Remove package"),
                                                 [this] { removeCurrentRow(*m_packages); })})});
}

// Fills both cells, which checkedPackages() relies on when it reads them without a null check.
void OptionsDialog::addPackageRow(const QString& id, const QString& link) {
    const int index = m_packages->rowCount();
    m_packages->insertRow(index);
    m_packages->setItem(index, PackId, new QTableWidgetItem(id));
    m_packages->item(index, PackId)->setTextAlignment(Qt::AlignCenter);
    m_packages->setItem(index, PackLink, new QTableWidgetItem(link));
}

bool OptionsDialog::checkOptions() {
    const std::optional<QMap<int, QString>> packages = checkedPackages();
    if (packages)
        m_checkedPackages = *packages;
    else
        m_tabs->setCurrentWidget(m_packages->parentWidget());
    return packages.has_value();
}

void OptionsDialog::saveOptions() {
    saveScreens();
    saveButtons();
    // The links are asked for again, as those from the opening of the dialog may be out of date;
    // the former ones serve to tell what the user changed.
    if (m_checkedPackages != m_formerPackages)
        m_context.saveDownloadables(withChanges(m_context.packLinks(), m_formerPackages, m_checkedPackages));
}

QList<int> OptionsDialog::preloadedScreens() const {
    QList<int> ids;
    for (int i = 0; i < m_screens->count(); ++i) {
        if (m_screens->item(i)->checkState() == Qt::Checked)
            ids << screenIdOf(*m_screens->item(i));
    }
    return ids;
}

void OptionsDialog::saveScreens() {
    const QList<int> preloaded = preloadedScreens();
    // m_screen turns null by itself if the screen is deleted while the dialog is open.
    if (!m_screen || preloaded == m_formerPreloads)
        return;
    QList<int> ids = m_screen->updatePreloadIds();
    QList<int> idsOff = m_screen->preloadIdsOff();
    // Moves only the ids whose check has changed: with 3 and 5 checked before and 3 and 7 now, 5
    // goes to the off list, 7 to the preloaded ones, and 3 stays where it is.
    for (int i = 0; i < m_screens->count(); ++i) {
        const int id = screenIdOf(*m_screens->item(i));
        const bool isPreloaded = preloaded.contains(id);
        if (isPreloaded == m_formerPreloads.contains(id))
            continue;
        // Removed from both lists first, so that the id ends up in just one of them, and once.
        ids.removeAll(id);
        idsOff.removeAll(id);
        (isPreloaded ? ids : idsOff) << id;
    }
    m_screen->setPreloadIds(ids);
    m_screen->setPreloadIdsOff(idsOff);
    m_screen->setProjectModified();
}

// All changes are made as one step. Rows of the same button carry the same state, so they write
// the same value, and a button that is no longer found is passed over.
void OptionsDialog::saveButtons() {
    ModelEdit::asOneStep(m_context.document.context(), [this] {
        for (const auto& [buttonId, preload, wasChecked] : m_buttons) {
            if (preload->isChecked() == wasChecked)
                continue;
            if (SceneObject* button = m_context.document.currentLayout()->findObject(buttonId))
                button->changeProperty("pr", preload->isChecked() ? "0" : "1");
        }
    });
}

// Ids are checked first, and the first wrong one ends the check. Text that is no number counts as
// 0 and is too small, and "07" after "7" is a duplicate, since the numbers are compared.
std::optional<QMap<int, QString>> OptionsDialog::checkedPackages() const {
    const auto warn = [this](const QString& text) { m_context.prompts.warn(message(Message::Error), text); };
    QMap<int, QString> links;
    for (int i = 0; i < m_packages->rowCount(); ++i) {
        const int id = m_packages->item(i, PackId)->text().toInt();
        if (id < 1 || links.contains(id)) {
            warn(id < 1 ? message(Message::DownloadLinkIdTooSmall) : message(Message::DownloadLinkDoubled).arg(id));
            return std::nullopt;
        }
        links.insert(id, m_packages->item(i, PackLink)->text().trimmed());
    }

    // All links are gone through, so each bad one gets its warning. An empty link only warns and
    // is kept, while an invalid one makes the whole check fail.
    bool valid = true;
    for (auto link = links.cbegin(); link != links.cend(); ++link) {
        if (link->isEmpty()) {
            warn(message(Message::DownloadLinkMissing).arg(link.key()));
        } else if (!QUrl(*link).isValid()) {
            warn(message(Message::DownloadLinkInvalid).arg(link.key()));
            valid = false;
        }
    }
    return valid ? std::optional(links) : std::nullopt;
}

} // namespace tessarine::level
