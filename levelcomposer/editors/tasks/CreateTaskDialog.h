#pragma once

#include "levelcomposer/properties/PanelContext.h"

#include <QDialog>

class QLabel;

namespace tessarine::level {

/// Names a new folder of tasks after a text that is dragged in from TextComposer.
class CreateTaskDialog : public QDialog {
    Q_OBJECT

public:
    CreateTaskDialog(const PanelContext& context, QWidget* parent);

    /// Gives the id of the text; nothing when the user calls it off.
    [[nodiscard]] std::optional<int> askForText();

protected:
    void dragEnterEvent(QDragEnterEvent* event) override;
    void dropEvent(QDropEvent* event) override;

private:
    PanelContext m_context;
    QLabel* m_folderName;
    QPushButton* m_ok;
    int m_textId = 0;
};

} // namespace tessarine::level
