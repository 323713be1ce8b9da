#include "textcomposer/app/dialogs/TImageAcceptDialog.h"

#include "common/ui/Controls.h"
#include "textcomposer/app/DragLog.h"

#include <QDragEnterEvent>

namespace tessarine::texts {

TImageAcceptDialog::TImageAcceptDialog(QWidget* parent) : QDialog(parent) {
    constexpr QSize kSize(400, 300);
    constexpr int kPoints = 25;
    setWindowTitle(tr("Dialog"));
    setSizeGripEnabled(true);
    setAcceptDrops(true);
    auto* label = new QLabel(tr("Drop img here"));
    label->setFont(QFont(font().family(), kPoints));
    label->setAlignment(Qt::AlignCenter);
    setLayout(column({label}));
    resize(kSize);
}

void TImageAcceptDialog::dragEnterEvent(QDragEnterEvent* event) {
    if (std::ranges::count(loggedResources(event->mimeData()).resources, DraggedType::Sound, &DraggedResource::type) ==
        0)
        event->acceptProposedAction();
}

void TImageAcceptDialog::dropEvent(QDropEvent* event) {
    for (const DraggedResource& resource : loggedResources(event->mimeData()).resources) {
        if (resource.type == DraggedType::Sound)
            return event->ignore();
        m_resourceId = QString::number(resource.id);
        accept();
    }
    event->acceptProposedAction();
}

} // namespace tessarine::texts
