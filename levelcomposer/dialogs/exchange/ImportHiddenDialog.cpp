#include "levelcomposer/dialogs/exchange/ImportHiddenDialog.h"

#include "common/ui/Controls.h"
#include "common/ui/TextRoom.h"

#include <QCheckBox>
#include <QLabel>
#include <QPushButton>

namespace tessarine::level {

namespace {

constexpr int kLeastWidth = 400;

QCheckBox* fixedOption(const char* name, const QString& text) {
    auto* box = named<QCheckBox>(name, text);
    box->setChecked(true);
    box->setEnabled(false);
    return box;
}

} // namespace

ImportHiddenDialog::ImportHiddenDialog(std::function<QString()> import, QWidget* parent) : QDialog(parent) {
    setWindowTitle(tr("Dialog"));
    auto* label =
        new QLabel(tr("Import hidden configs.\n Please close Asset and Text Composers if open or import will fail."));
    label->setAlignment(Qt::AlignCenter);
    label->setWordWrap(true);
    auto* start = named<QPushButton>("importButton", tr("Start Import"));
    auto* cancel = named<QPushButton>("cancelButton", tr("Cancel"));
    QWidget* buttons = rowWidget({kStretch, start, cancel});
    setLayout(column({label, fixedOption("containerCB", tr("Import Images into container")),
                      fixedOption("dynamicCB", tr("Make container dynamic")), buttons}));
    setLeastWidth(*this, kLeastWidth);

    connect(cancel, &QPushButton::clicked, this, &ImportHiddenDialog::reject);
    connect(start, &QPushButton::clicked, this, [this, buttons, import = std::move(import)] {
        m_busy = true;
        buttons->setEnabled(false);
        m_configId = import();
        buttons->setEnabled(true);
        m_busy = false;
        accept();
    });
}

void ImportHiddenDialog::reject() {
    if (!m_busy)
        QDialog::reject();
}

} // namespace tessarine::level
