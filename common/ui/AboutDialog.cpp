/*
 * Lays out an about box with a credit line on top, an OK button at the bottom and a stack of
 * titled sections between them. Text fields are wrapped in a read-only line and then take the same
 * way into the stack as any other widget. Sections appear in the order they are added, below the
 * editor's path.
 */
#include "common/ui/AboutDialog.h"

#include "common/environment/Programs.h"
#include "common/ui/TextRoom.h"

#include <QBoxLayout>
#include <QCoreApplication>
#include <QDialogButtonBox>
#include <QGroupBox>
#include <QLabel>
#include <QLineEdit>

namespace tessarine {

AboutDialog::AboutDialog(QWidget* parent) : QDialog(parent), m_sections(new QVBoxLayout) {
    setObjectName("AboutDialog");
    setWindowTitle(tr("About Tessarine editor"));

    auto* credit =
        new QLabel(tr("%1 %2, by the Tessarine team").arg(QCoreApplication::applicationName(), toolkitVersion()));
    credit->setAlignment(Qt::AlignCenter);
    auto* buttons = new QDialogButtonBox(QDialogButtonBox::Ok);
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);

    auto* layout = new QVBoxLayout(this);
    layout->addWidget(credit);
    // `m_sections` has no owner until this call hands it to the dialog's layout.
    layout->addLayout(m_sections);
    layout->addWidget(buttons);
    constexpr int kLeastWidth = 500;
    setLeastWidth(*this, kLeastWidth);
    addField(tr("Editor Path"), QCoreApplication::applicationFilePath());
}

// Adds a field on each call and replaces none, so a second call would show two paths.
void AboutDialog::setProjectPath(const QString& path) {
    addField(tr("Project Path"), path);
}

void AboutDialog::addField(const QString& title, const QString& value) {
    // Unlike a plain label, a read-only line lets the user select and copy the value, and scroll a
    // long one.
    auto* line = new QLineEdit(value);
    line->setReadOnly(true);
    addSection(title, line);
}

void AboutDialog::addSection(const QString& title, QWidget* content) {
    auto* group = new QGroupBox(title);
    (new QHBoxLayout(group))->addWidget(content);
    m_sections->addWidget(group);
}

} // namespace tessarine
