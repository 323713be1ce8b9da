#include "textcomposer/app/dialogs/TOpenResourceDialog.h"

#include <QVBoxLayout>

namespace tessarine::texts {

TOpenResourceDialog::TOpenResourceDialog(FileChooser& files, QWidget* parent)
    : QDialog(parent, Qt::Dialog | Qt::WindowStaysOnTopHint),
      m_file(new PathField([&files] { return files.resourceFileToOpen(); }, this)) {
    constexpr QSize kSize(400, 77);
    setWindowTitle(tr("Choose resource file"));
    auto* layout = new QVBoxLayout(this);
    layout->addWidget(m_file);
    layout->addWidget(okCancelButtons(this));
    resize(kSize);
}

} // namespace tessarine::texts
