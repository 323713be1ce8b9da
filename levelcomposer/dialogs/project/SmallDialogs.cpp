/*
 * Puts together small dialogs: one asks for a project name, one waits for a save to end and one
 * shows a message. Each constructor makes its widgets without a parent and hands them to
 * `fillDialog`, whose layout gives them to the dialog. Buttons, or the signal about the save, then
 * end the dialog through accept or reject.
 */
#include "levelcomposer/dialogs/project/SmallDialogs.h"

#include "levelcomposer/dialogs/options/FormFields.h"
#include "levelcomposer/link/EditorDataTransfer.h"
#include "levelcomposer/storage/ProjectPaths.h"

#include <QBoxLayout>
#include <QLabel>
#include <QLineEdit>
#include <QPlainTextEdit>

namespace tessarine::level {

namespace {

QLabel* centredLabel(const QString& text) {
    auto* label = named(new QLabel(text), "label");
    label->setAlignment(Qt::AlignCenter);
    label->setMargin(12);
    return label;
}

} // namespace

QDialogButtonBox& fillDialog(QDialog& dialog, const QString& title, std::initializer_list<QWidget*> widgets,
                             QDialogButtonBox::StandardButtons buttons) {
    dialog.setWindowTitle(title);
    auto* box = named(new QDialogButtonBox(buttons), "buttonBox");
    // The virtual accept is what gets called, so a subclass such as `ProjectWorningDialog` can
    // refuse OK.
    QObject::connect(box, &QDialogButtonBox::accepted, &dialog, &QDialog::accept);
    QObject::connect(box, &QDialogButtonBox::rejected, &dialog, &QDialog::reject);
    auto* layout = new QVBoxLayout(&dialog);
    for (QWidget* widget : widgets)
        layout->addWidget(widget);
    layout->addWidget(box);
    return *box;
}

ProjectWorningDialog::ProjectWorningDialog(QWidget* parent)
    : QDialog(parent), m_name(named(new QLineEdit, "projectNameLE")) {
    const QString text = tr("You want to open \"%1\" file, \n but this file only accessible by Viewer. \n You can "
                            "choose other project file\n or enter the name of the project.");
    fillDialog(*this, tr("Enter Project Name"), {centredLabel(text.arg(kViewerProjectFileName)), m_name});
}

QString ProjectWorningDialog::getProjectName() const {
    return m_name->text();
}

// With an empty field OK does nothing and the dialog stays open. The text is not trimmed, so a
// single space counts as a name.
void ProjectWorningDialog::accept() {
    if (!getProjectName().isEmpty())
        QDialog::accept();
}

ResourceSaveOngoingDialog::ResourceSaveOngoingDialog(const EditorDataTransfer& link, QWidget* parent)
    : QDialog(parent) {
    fillDialog(*this, tr("Dialog"), {centredLabel(tr("Asset Composer is saving now.\n Please wait."))},
               QDialogButtonBox::Cancel);
    // A signal that carries true is ignored. With `this` as context the connection ends together
    // with the dialog.
    connect(&link, &EditorDataTransfer::assetComposerSaveOngoing, this, [this](bool saving) {
        if (!saving)
            accept();
    });
}

MessageDialog::MessageDialog(const QString& header, const QString& text, QWidget* parent) : QDialog(parent) {
    auto* headerText = named(readOnlyLine(header), "headerText");
    auto* mainText = named(new QPlainTextEdit(text), "mainText");
    mainText->setReadOnly(true);
    fillDialog(*this, tr("MessageDialog"), {headerText, mainText}, QDialogButtonBox::Ok);
    // This has to follow `fillDialog`: setHidden(false) on a widget that has no parent yet would
    // open it as a window of its own.
    headerText->setHidden(header.isEmpty());
    mainText->setHidden(text.isEmpty());
    setMinimumWidth(520);
}

} // namespace tessarine::level
