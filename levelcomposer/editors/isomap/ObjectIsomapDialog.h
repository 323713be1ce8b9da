#pragma once

#include "levelcomposer/editors/SpecialEditorDialog.h"
#include "levelcomposer/editors/core/IsomapTables.h"

namespace tessarine::level {

class ObjectIsomapPageWidget;

/// The editor of an isometric map. Its tables go into the object when they pass their checks: with a save, and before
/// the dialog closes, turns to another map or makes way for the building of the graph.
class ObjectIsomapDialog : public SpecialEditorDialog {
    Q_OBJECT

public:
    ObjectIsomapDialog(const EditorServices& services, QWidget* parent);

    void commitPendingEdit() override;
    [[nodiscard]] bool hasCommittedEdits() override { return !m_tables.isEdited() || mayLeaveObject(); }
    [[nodiscard]] bool mayLeaveObject() override;

private:
    [[nodiscard]] QWidget* createContent(const EditorPage::Binding& binding) override;

    IsomapTables m_tables;
    /// The page that shows the tables, and the data that they were read from.
    QPointer<ObjectIsomapPageWidget> m_page;
    QPointer<SpecialData> m_source;
};

} // namespace tessarine::level
