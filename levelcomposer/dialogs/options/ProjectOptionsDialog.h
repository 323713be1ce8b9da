#pragma once

#include "levelcomposer/dialogs/options/ProjectOptionsContext.h"

#include <QDialog>

class QListWidget;
class QStackedWidget;

namespace tessarine::level {

class ProjectOptionsWidget;

/// Everything that belongs to the open project but not to its tree. OK saves every page.
class ProjectOptionsDialog : public QDialog {
    Q_OBJECT

public:
    ProjectOptionsDialog(ProjectOptionsContext context, QWidget* parent);

    void accept() override;

private:
    void addPage(ProjectOptionsWidget* page, const QString& title, const QString& iconName);

    ProjectOptionsContext m_context;
    QListWidget* m_titles;
    QStackedWidget* m_stack;
    std::vector<ProjectOptionsWidget*> m_pages;
};

} // namespace tessarine::level
