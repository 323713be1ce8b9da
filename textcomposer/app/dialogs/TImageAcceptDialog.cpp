/*
 * Takes pictures dropped from a resource drag and keeps the id of the dropped resource for
 * resourceId(). The check has two stages: entering the window tests only the kind of the
 * resources, and the drop also tests the resource base they come from.
 */
#include "textcomposer/app/dialogs/TImageAcceptDialog.h"

#include "common/ui/Controls.h"
#include "textcomposer/app/DraggedResources.h"

#include <QDragEnterEvent>

namespace tessarine::texts {

TImageAcceptDialog::TImageAcceptDialog(const TextsSession& session, QWidget* parent)
    : QDialog(parent), m_session(session) {
    constexpr QSize kSize(400, 300);
    constexpr int kPoints = 25;
    setWindowTitle(tr("Dialog"));
    setSizeGripEnabled(true);
    // Without this the widget gets no drag or drop events.
    setAcceptDrops(true);
    auto* label = new QLabel(tr("Drop img here"));
    label->setFont(QFont(font().family(), kPoints));
    label->setAlignment(Qt::AlignCenter);
    setLayout(column({label}));
    resize(kSize);
}

void TImageAcceptDialog::dragEnterEvent(QDragEnterEvent* event) {
    if (std::ranges::all_of(loggedResources(event->mimeData()).resources, isPicture))
        event->acceptProposedAction();
}

void TImageAcceptDialog::dropEvent(QDropEvent* event) {
    const ResourceDrag drag = loggedResources(event->mimeData());
    for (const DraggedResource& resource : drag.resources) {
        // A picture alone is not enough: its id means something only within a resource base that
        // the session uses.
        if (!isPicture(resource) || !m_session.usesResourceBase(drag.projectFolder, resource.baseName))
            return event->ignore();
        m_resourceId = QString::number(resource.id);
        accept();
    }
    event->acceptProposedAction();
}

} // namespace tessarine::texts
