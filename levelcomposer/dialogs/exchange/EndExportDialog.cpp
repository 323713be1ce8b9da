/*
 * Lists three result paths of an export, each with a button beside it. The dialog opens nothing
 * itself: a click emits folderWanted for the two export folders or resourcesProjectWanted for the
 * resources project, and whoever is connected acts on the path.
 */
#include "levelcomposer/dialogs/exchange/EndExportDialog.h"

#include "common/ui/Controls.h"
#include "common/ui/TextRoom.h"

#include <QLabel>
#include <QLineEdit>
#include <QPushButton>

namespace tessarine::level {

namespace {

constexpr QSize kSize{480, 229};

// The click handler holds its own copies of the path and of the callback, as both are used long
// after this function has returned.
QWidget* pathRow(const char* fieldName, const char* buttonName, const QString& path,
                 std::function<void(const QString&)> open) {
    auto* button = named<QPushButton>(buttonName, EndExportDialog::tr("open"));
    // Keeps Enter for the Ok button; push buttons in a QDialog are otherwise auto-default.
    button->setAutoDefault(false);
    QObject::connect(button, &QPushButton::clicked, button, [path, open = std::move(open)] { open(path); });
    QWidget* widgets = rowWidget({withName(readOnlyLine(path), fieldName), button});
    // Disabling the row's widget disables the field and the button in it together.
    widgets->setEnabled(!path.isEmpty());
    return widgets;
}

} // namespace

EndExportDialog::EndExportDialog(const QString& exportPath, const QString& incrementalPath,
                                 const QString& resourcesPath, QWidget* parent)
    : QDialog(parent) {
    const auto showFolder = [this](const QString& path) { emit folderWanted(path); };
    fillDialog(*this, tr("End of export"),
               {new QLabel(tr("Path to the export folder")),
                pathRow("exportPathLineEdit", "exportPathPushButton", exportPath, showFolder),
                new QLabel(tr("Path to the incremental export folder")),
                pathRow("incrementalPathLineEdit", "incrementalPathButton", incrementalPath, showFolder),
                new QLabel(tr("Path to exported resources project")),
                pathRow("resourcesPathLineEdit", "resourcesPathButton", resourcesPath,
                        [this](const QString& path) { emit resourcesProjectWanted(path); })},
               QDialogButtonBox::Ok);
    setLeastWidth(*this, kSize.width());
    resize(kSize);
}

} // namespace tessarine::level
