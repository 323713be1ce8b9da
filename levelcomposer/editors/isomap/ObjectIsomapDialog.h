#pragma once

#include "levelcomposer/editors/SpecialEditorDialog.h"
#include "levelcomposer/editors/core/IsomapTables.h"

namespace tessarine::level {

class ObjectIsomapPageWidget;

/// The editor of an isometric map. What is right in its tables goes into the object before each command. While a fault
/// is left, the project cannot be saved, and the dialog does not close, turn to another map or make way for the
/// building of the graph.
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
