#include "common/ui/PathField.h"

#include "common/ui/Icons.h"

#include <QBoxLayout>
#include <QFileDialog>
#include <QLineEdit>
#include <QPushButton>

namespace tessarine {

PathField::PathField(const QString& caption, const QString& filter, QWidget* parent)
    : QWidget(parent), m_line(new QLineEdit) {
    auto* button = new QPushButton(icon("open"), tr("Open"));
    button->setAutoDefault(false);
    connect(button, &QPushButton::clicked, this, [this, caption, filter] {
        const auto folderOptions = QFileDialog::ShowDirsOnly | QFileDialog::DontResolveSymlinks;
        const QString chosen = filter.isEmpty()
                                   ? QFileDialog::getExistingDirectory(this, caption, path(), folderOptions)
                                   : QFileDialog::getOpenFileName(this, caption, path(), filter);
        if (!chosen.isEmpty())
            setPath(chosen);
    });

    auto* layout = new QHBoxLayout(this);
    layout->setContentsMargins({});
    layout->addWidget(m_line);
    layout->addWidget(button);
}

QString PathField::path() const {
    return m_line->text();
}

void PathField::setPath(const QString& path) {
    m_line->setText(path);
}

} // namespace tessarine
