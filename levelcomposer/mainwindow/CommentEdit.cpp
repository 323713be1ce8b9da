#include "levelcomposer/mainwindow/CommentEdit.h"

#include "common/ui/TextRoom.h"

#include <QSignalBlocker>

namespace tessarine::level {

namespace {

/// A project's files have no place for a comment on a layout or a folder.
bool takesComment(const PropertyOwner& item) {
    return item.kind() != ItemKind::Layout && item.kind() != ItemKind::Folder;
}

} // namespace

CommentEdit::CommentEdit(Project& project) : m_project(project) {
    setObjectName("commentEdit");
    constexpr int kLines = 3;
    setVisibleLines(*this, kLines);
    setPlaceholderText(tr("Comment on the selected item"));
    connect(&project, &Project::selectionChanged, this, &CommentEdit::showComment);
    connect(&project, &Project::stateChanged, this,
            [this] { setReadOnly(!m_owner || !m_project.mayChange(*m_owner)); });
    // The editor of a task organizer has a comment field of its own.
    connect(&project.document().context(), &ModelContext::itemChanged, this, [this](const PropertyOwner* item) {
        if (item == m_owner && item->getComment() != toPlainText())
            showComment();
    });
    connect(this, &QPlainTextEdit::textChanged, this, &CommentEdit::updateComment);
    showComment();
}

void CommentEdit::showComment() {
    const QList<PropertyOwner*> items = m_project.selectedItems();
    m_owner = items.size() == 1 && takesComment(*items.first()) ? items.first() : nullptr;
    const QSignalBlocker quiet(this);
    setPlainText(m_owner ? m_owner->getComment() : QString());
    setReadOnly(!m_owner || !m_project.mayChange(*m_owner));
}

void CommentEdit::updateComment() {
    if (m_owner)
        changeComment(*m_owner, toPlainText());
}

} // namespace tessarine::level
