/*
 * Asks for a text by drag and drop and gives back its id; the label shows the text's name and
 * cannot be typed in. Each askForText clears the label and disables OK, and a dropped text fills
 * the label and enables OK again. An accepted dialog therefore returns an id that was dropped
 * during that run, although m_textId itself is not cleared.
 */
#include "levelcomposer/editors/tasks/CreateTaskDialog.h"

#include "common/ui/Controls.h"
#include "common/ui/Icons.h"
#include "levelcomposer/properties/Drops.h"

#include <QDropEvent>

namespace tessarine::level {

CreateTaskDialog::CreateTaskDialog(const PanelContext& context, QWidget* parent)
    : QDialog(parent), m_context(context), m_folderName(named<QLabel>("folderName")) {
    setObjectName("CreateTaskDialog");
    setAcceptDrops(true);
    // Keeps a text's name from being rendered as rich text when it holds markup.
    m_folderName->setTextFormat(Qt::PlainText);
    m_folderName->setFrameShape(QFrame::StyledPanel);
    QToolButton* texts = actionButton("pushButton", "text-composer", tr("Call Text Composer"),
                                      [this] { m_context.host.runTextComposer(kNoId); });
    auto* hint = named<QLabel>("label_2", tr("Drag and drop text resource from TextComposer"));
    m_ok = fillDialog(*this, tr("New item creation"), {row({hint, texts}), form({{tr("Name"), m_folderName}})})
               .button(QDialogButtonBox::Ok);
    constexpr QSize kLeastSize(280, 156);
    // Widens or heightens only where needed: a hint of 200 by 180 becomes 280 by 180.
    setFixedSize(sizeHint().expandedTo(kLeastSize));
}

std::optional<int> CreateTaskDialog::askForText() {
    m_folderName->clear();
    m_ok->setEnabled(false);
    return exec() == Accepted ? std::optional(m_textId) : std::nullopt;
}

void CreateTaskDialog::dragEnterEvent(QDragEnterEvent* event) {
    if (draggedKinds(event->mimeData()).contains(ReferenceKind::Text))
        acceptAsCopy(*event);
}

void CreateTaskDialog::dropEvent(QDropEvent* event) {
    acceptAsCopy(*event);
    // When several texts are dropped together, the last one wins.
    for (const DroppedItem& text : takeDroppedItems(m_context, event->mimeData(), {ReferenceKind::Text})) {
        m_textId = text.id;
        m_folderName->setText(text.name);
        m_ok->setEnabled(true);
    }
}

} // namespace tessarine::level
