/*
 * Joins a line for typing with a button whose chooser fills it. The constructors differ in the
 * button and in the function they hand to arrange, which connects the click and lays out the row.
 * The text of the line is the only state, so typed and chosen paths are treated alike, and neither
 * is checked.
 */
#include "common/ui/PathField.h"

#include "common/ui/Icons.h"

#include <QBoxLayout>
#include <QFileDialog>
#include <QLineEdit>
#include <QPushButton>
#include <QToolButton>

namespace tessarine {

PathField::PathField(const QString& caption, const QString& filter, QWidget* parent)
    : QWidget(parent), m_line(new QLineEdit) {
    auto* button = new QPushButton(icon("open"), tr("Open"));
    // In a dialog, Return could otherwise press this button and open the chooser.
    button->setAutoDefault(false);
    arrange(button, [this, caption, filter] {
        const auto folderOptions = QFileDialog::ShowDirsOnly | QFileDialog::DontResolveSymlinks;
        return filter.isEmpty() ? QFileDialog::getExistingDirectory(this, caption, path(), folderOptions)
                                : QFileDialog::getOpenFileName(this, caption, path(), filter);
    });
}

PathField::PathField(std::function<QString()> browse, const QString& buttonText) : m_line(new QLineEdit) {
    auto* button = new QToolButton;
    button->setText(buttonText);
    arrange(button, std::move(browse));
}

void PathField::arrange(QAbstractButton* button, std::function<QString()> browse) {
    connect(button, &QAbstractButton::clicked, this, [this, browse = std::move(browse)] {
        if (const QString chosen = browse(); !chosen.isEmpty())
            setPath(chosen);
    });
    // Adding the line and the button, made without a parent, gives them to this widget.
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
