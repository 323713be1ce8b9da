#include "levelcomposer/editors/isomap/ObjectIsomapDialog.h"

#include "common/ui/Controls.h"
#include "levelcomposer/editors/isomap/ObjectIsomapPageWidget.h"

namespace tessarine::level {

ObjectIsomapDialog::ObjectIsomapDialog(const EditorServices& services, QWidget* parent)
    : SpecialEditorDialog(services, {"ObjectIsomapDialog", Message::IsomapSetup, {640, 597}}, parent) {}

QWidget* ObjectIsomapDialog::createContent(const EditorPage::Binding& binding) {
    // A change of language binds the open dialog anew, and must not take away tables that are still wrong.
    const bool keepsTables = isVisible() && m_source == specialData() && m_tables.isEdited();
    if (!keepsTables)
        m_tables = IsomapTables(ObjectIsomap(*specialData()));
    m_source = specialData();

    auto* page = new ObjectIsomapPageWidget(binding, m_tables);
    m_page = page;
    QPushButton* add = button("addPushButton", tr("Add"), [page] { page->addProperty(); });
    QWidget* buttons =
        rowWidget({iconButton("buildGraphPushButton", "spline", tr("Build graph"), [this] { done(kBuildGraph); }), add,
                   button("deletePushButton", tr("Delete"), [page] { page->deleteProperty(); }),
                   button("deleteAllPushButton", tr("Delete All"), [page] { page->deleteAllProperties(); }), kStretch});
    buttons->setEnabled(binding.editable);
    connect(page, &ObjectIsomapPageWidget::currentTabIndex, add,
            [add](int table) { add->setEnabled(table != IsomapTables::Edges); });
    // The tables are stored later, but are unsaved work from now on.
    connect(page, &ObjectIsomapPageWidget::edited, this, [this] {
        if (m_tables.isEdited())
            context().document.setModified();
    });
    return columnWidget({buttons, page});
}

void ObjectIsomapDialog::commitPendingEdit() {
    SpecialEditorDialog::commitPendingEdit();
    if (specialData()) {
        ObjectIsomap map(*specialData());
        m_tables.store(map);
    }
}

bool ObjectIsomapDialog::mayLeaveObject() {
    commitPendingEdit();
    // One who only looks could not mend a fault that was stored.
    const std::optional<IsomapTables::Fault> fault = specialData() && isEditable() ? m_tables.check() : std::nullopt;
    if (!fault)
        return true;
    showDialog();
    m_page->showCell(fault->table, fault->row, fault->column);
    showError(context().prompts(), fault->text);
    return false;
}

} // namespace tessarine::level
