/*
 * Builds an editor with one tab for each top kind of block and a shared row of controls for the
 * levels below. A change of tab or kind box commits the pending edit, then `offerKindsFrom`
 * refills the boxes that depend on it and tells the page its kinds. Adding and deleting go to the
 * current page, whose `selectionChanged` signal brings `updateButtons` back to decide what is
 * enabled.
 */
#include "levelcomposer/editors/LevelDialog.h"

#include "common/ui/Controls.h"

#include <QTabWidget>

namespace tessarine::level {
namespace {

constexpr int kLeastBoxWidth = 100;

} // namespace

LevelDialog::LevelDialog(const EditorServices& services, const Design& design, QWidget* parent)
    : SpecialEditorDialog(services, design.frame, parent), m_design(design) {}

// Null before the tabs exist, when there are none and once the special data is gone. The cast
// holds because `addPages` puts nothing but `BlockPage` objects into the tabs.
BlockPage* LevelDialog::currentPage() const {
    return m_tabs && specialData() ? static_cast<BlockPage*>(m_tabs->currentWidget()) : nullptr;
}

QString LevelDialog::currentKind() const {
    return m_tabKinds.value(m_tabs->currentIndex());
}

QWidget* LevelDialog::createContent(const EditorPage::Binding& binding) {
    // The content may be built again, and the entries would still point to the controls of the
    // previous one.
    m_levels.clear();
    m_tabs = named<QTabWidget>("propertiesTabWidget");
    QLayout* levelControls = wrappingRow({});
    QBoxLayout* buttonRow = row({levelControls});
    buttonRow->setStretch(0, 1);
    QBoxLayout* rows = column({buttonRow});
    for (int level = 0; level < m_design.page.levels; ++level)
        addLevelControls(*levelControls, level);
    addControls(*levelControls, *rows);
    if (m_design.tools != Tools::None)
        addTools(*buttonRow);
    rows->addWidget(m_tabs, 1);
    auto* content = new QWidget;
    content->setLayout(rows);

    addPages(binding);
    // Connected only after the pages are in, since adding the first tab already changes the
    // current index. The first page is therefore shown by hand.
    connect(m_tabs, &QTabWidget::currentChanged, this, &LevelDialog::showCurrentPage);
    showCurrentPage();
    content->setFocusProxy(currentPage());
    return content;
}

// The first level has no kind box, as the tab itself sets its kind. Levels count from 0 but names
// from 1, so level 1 gets "addLevel2PushButton".
void LevelDialog::addLevelControls(QLayout& buttonRow, int level) {
    const QString number = QString::number(level + 1);
    LevelControls& controls = m_levels.emplace_back();
    if (level > 0) {
        controls.kinds = named<QComboBox>("addLevel" + number + "ComboBox");
        controls.kinds->setMinimumWidth(kLeastBoxWidth);
        controls.kinds->setToolTip(tr("What is added there"));
        controls.kinds->setSizeAdjustPolicy(QComboBox::AdjustToContents);
        // The box is captured as a pointer of its own, which stays right when `m_levels` grows. A
        // new kind here changes what may lie below, so the deeper boxes are filled again.
        connect(controls.kinds, kComboBoxChanged, this, [this, level, box = controls.kinds] {
            commitPendingEdit();
            currentPage()->setKind(level, box->currentData().toString());
            offerKindsFrom(level + 1);
        });
        buttonRow.addWidget(controls.kinds);
    }

    const QString addName = "addLevel" + number + "PushButton";
    const QString deleteName = "deleteLevel" + number + "PushButton";
    const auto add = [this, level] { currentPage()->addBlock(level); };
    const auto remove = [this, level] { currentPage()->deleteBlock(level); };
    if (m_design.buttons == Buttons::Icons) {
        controls.add = iconButton(addName, "add", tr("Add"), add);
        controls.remove = iconButton(deleteName, "remove", tr("Delete"), remove);
    } else if (m_design.buttons == Buttons::Reactions) {
        controls.add = button(addName, level == 0 ? tr("Добавить реакцию") : tr("Добавить действие"), add);
        controls.remove = button(deleteName, level == 0 ? tr("Удалить реакцию") : tr("Удалить действие"), remove);
    } else {
        controls.add = button(addName, tr("Add %1").arg(number), add);
        controls.remove = button(deleteName, tr("Delete %1").arg(number), remove);
    }
    buttonRow.addWidget(controls.add);
    buttonRow.addWidget(controls.remove);
    // The button is hidden but still made, because `updateButtons` uses both buttons of every
    // level.
    if (level > 0 && m_design.buttons == Buttons::NumberedAddOnly)
        controls.remove->hide();
}

void LevelDialog::addTools(QBoxLayout& buttonRow) {
    PanelHost& host = context().host;
    const auto callTextComposer = [this, &host] {
        // The page is asked at the click, so the text is the one that is current then.
        const bool withText = m_design.tools == Tools::WithCurrentText && currentPage();
        host.runTextComposer(withText ? currentPage()->currentTextId() : kNoId);
    };
    QPushButton* save = iconButton("savePushButton", "save", tr("Save Project"), [&host] { host.saveProject(); });
    for (QPushButton* tool :
         {save, iconButton("runViewerPushButton", "play", tr("Start Viewer"), [&host] { host.runViewer(); }),
          iconButton("runAssetComposerPushButton", "asset-composer", tr("Call Asset Composer"),
                     [&host] { host.runAssetComposer(kNoId); }),
          iconButton("runTextComposerPushButton", "text-composer", tr("Call Text Composer"), callTextComposer)}) {
        tool->setEnabled(isEditable());
        buttonRow.addWidget(tool);
    }
    // A shared project is written as it is changed.
    if (!isEditable() || context().options.isMultiUser()) {
        save->setEnabled(false);
        save->hide();
    }
}

void LevelDialog::addPages(const EditorPage::Binding& binding) {
    m_tabKinds.clear();
    for (const PropertyDef* kind : specialData()->kindsBelow({})) {
        // The factory may give null for a kind, which then gets the general `LevelPage`.
        BlockPage* page = m_design.pageFactory ? m_design.pageFactory(binding, kind->id) : nullptr;
        if (!page)
            page = new LevelPage(binding, kind->id, m_design.page);
        // Kept in step with the tabs, since `currentKind` looks the kind up by tab index.
        m_tabKinds << kind->id;
        m_tabs->addTab(page, kind->name);
        connect(page, &BlockPage::selectionChanged, this, &LevelDialog::updateButtons);
    }
}

void LevelDialog::showCurrentPage() {
    commitPendingEdit();
    offerKindsFrom(1);
    if (BlockPage* page = currentPage())
        page->activate();
}

// Refills the boxes from `level` down; those above only add their present kind to the address.
// With `level` 2, box 1 keeps its kind, and box 2 is filled with what may lie below the tab's kind
// and that one. The first entry added becomes the current one.
void LevelDialog::offerKindsFrom(int level) {
    BlockPage* page = currentPage();
    SpecialAddress chosen{{currentKind()}};
    for (int each = 1; page && each < std::ssize(m_levels); ++each) {
        QComboBox& box = *m_levels[each].kinds;
        if (each >= level) {
            // Clearing and filling change the current entry, which would otherwise call the box's
            // handler and lead back into this method.
            const QSignalBlocker quiet(box);
            box.clear();
            // A level that the page does not serve keeps an empty box, and `updateButtons`
            // disables its controls for that.
            if (each >= page->levelCount())
                continue;
            for (const PropertyDef* kind : specialData()->kindsBelow(chosen))
                box.addItem(kind->name, kind->id);
            page->setKind(each, box.currentData().toString());
        }
        chosen.append({box.currentData().toString()});
    }
    updateButtons();
}

void LevelDialog::updateButtons() {
    if (!specialData())
        return;
    const BlockPage* page = currentPage();
    for (int level = 0; level < std::ssize(m_levels); ++level) {
        const auto& [kinds, add, remove] = m_levels[level];
        // Below the first level a block needs a kind to be offered and a selected block one level
        // up to hold it. On the first level it is enough that the rows are not fixed. Without a
        // page this is false, which also guards the uses of `page` below.
        const bool takesBlocks =
            page && (kinds ? kinds->count() > 0 && page->hasSelection(level - 1) : !page->hasFixedRows());
        add->setEnabled(takesBlocks && isEditable());
        remove->setEnabled(takesBlocks && isEditable() && page->hasSelection(level));
        // Someone who may only look can still use a box that decides what is shown.
        if (kinds)
            kinds->setEnabled(takesBlocks && (isEditable() || page->showsOneKind()));
    }
}

} // namespace tessarine::level
