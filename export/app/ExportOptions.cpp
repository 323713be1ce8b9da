/*
 * Builds the options dialog around a single check box, which is filled from the caller's options
 * and read back only on acceptance, so that Cancel changes neither them nor the stored settings.
 */
#include "export/app/ExportOptions.h"

#include <QCheckBox>
#include <QDialogButtonBox>
#include <QVBoxLayout>

namespace tessarine::exporting {

ExportOptions::ExportOptions(OptionsForExport& options, QWidget* parent) : QDialog(parent) {
    setObjectName("ExportOptions");
    setWindowTitle(tr("Export options"));
    auto* skipErrors = new QCheckBox(tr("Skip not critical error messages"));
    skipErrors->setObjectName("skipErrors");
    skipErrors->setChecked(options.skipErrors);
    auto* buttons = new QDialogButtonBox(QDialogButtonBox::Ok | QDialogButtonBox::Cancel);
    auto* layout = new QVBoxLayout(this);
    layout->addWidget(skipErrors);
    layout->addWidget(buttons);

    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
    // The options are captured by reference and have to outlive the dialog; the check box belongs
    // to the dialog through its layout.
    connect(this, &QDialog::accepted, this, [&options, skipErrors] {
        options.skipErrors = skipErrors->isChecked();
        options.writeOptionsForExport();
    });
}

} // namespace tessarine::exporting
