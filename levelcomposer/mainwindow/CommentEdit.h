#pragma once

#include "levelcomposer/tree/core/Project.h"

#include <QPlainTextEdit>
#include <QPointer>

namespace tessarine::level {

/// Shows and edits the comment of the selected item.
class CommentEdit : public QPlainTextEdit {
    Q_OBJECT

public:
    explicit CommentEdit(Project& project);

private:
    void showComment();
    void updateComment();

    Project& m_project;
    QPointer<PropertyOwner> m_owner;
};

} // namespace tessarine::level
