/*
 * Explains that the chosen file is meant for the Viewer and asks for a project name, which the
 * caller reads after the dialog is accepted.
 */
#include "levelcomposer/dialogs/project/ProjectWorningDialog.h"

#include "common/ui/Controls.h"
#include "project/storage/ProjectPaths.h"

namespace tessarine::level {

ProjectWorningDialog::ProjectWorningDialog(QWidget* parent)
    : QDialog(parent), m_name(named<QLineEdit>("projectNameLE")) {
    const QString text = tr("You want to open \"%1\" file, \n but this file only accessible by Viewer. \n You can "
                            "choose other project file\n or enter the name of the project.");
    fillDialog(*this, tr("Enter Project Name"), {centredLabel(text.arg(kViewerProjectFileName)), m_name});
}

QString ProjectWorningDialog::getProjectName() const {
    return m_name->text();
}

void ProjectWorningDialog::accept() {
    // Ok with an empty field leaves the dialog open, so an accepted one has a name; blanks count
    // as a name.
    if (!getProjectName().isEmpty())
        QDialog::accept();
}

} // namespace tessarine::level
