/*
 * Runs a stack of pages with Back, Next and Cancel below it. A subclass adds its pages in order
 * and shows the first; from then on `doNext` asks `finishPage` before it moves on or accepts the
 * dialog.
 */
#include "levelcomposer/dialogs/project/wizards/Wizard.h"

#include "common/ui/Controls.h"

#include <QBoxLayout>
#include <QPushButton>
#include <QStackedWidget>

namespace tessarine::level {

Wizard::Wizard(const QString& title, QWidget* parent)
    : QDialog(parent), m_pages(named<QStackedWidget>("pagesStackedWidget")),
      m_back(named<QPushButton>("backPushButton", tr("<&Back"))) {
    setWindowTitle(title);
    setWindowModality(Qt::WindowModal);
    auto* next = named<QPushButton>("nextPushButton", tr("&Next>"));
    auto* cancel = named<QPushButton>("cancelPushButton", tr("Cancel"));
    connect(m_back, &QPushButton::clicked, this, &Wizard::doBack);
    connect(next, &QPushButton::clicked, this, &Wizard::doNext);
    connect(cancel, &QPushButton::clicked, this, &QDialog::reject);

    auto* layout = new QVBoxLayout(this);
    layout->addWidget(m_pages, 1);
    layout->addWidget(rowWidget({kStretch, m_back, next, cancel}));
    // The dialog keeps to the size its content asks for, and the user cannot resize it. The least
    // width is therefore set on the pages.
    layout->setSizeConstraint(QLayout::SetFixedSize);
    constexpr int kLeastWidth = 480;
    m_pages->setMinimumWidth(kLeastWidth);
    next->setDefault(true);
    m_back->hide();
}

void Wizard::addPage(QWidget* page) {
    m_pages->addWidget(page);
}

// At least one page must have been added, since an empty stack has no current widget. The focus
// goes to the first control that Tab can reach, which passes over plain labels.
void Wizard::showPage(int index) {
    m_pages->setCurrentIndex(index);
    m_back->setVisible(index > 0);
    const QList<QWidget*> controls = m_pages->currentWidget()->findChildren<QWidget*>();
    const auto first = std::ranges::find_if(
        controls, [](const QWidget* control) { return (control->focusPolicy() & Qt::TabFocus) != 0; });
    if (first != controls.end())
        (*first)->setFocus();
}

void Wizard::doNext() {
    const int page = m_pages->currentIndex();
    if (!finishPage(page))
        return;
    // With three pages, index 2 is the last: 2 + 1 is not below 3, so the dialog is accepted.
    if (page + 1 < m_pages->count())
        showPage(page + 1);
    else
        accept();
}

void Wizard::doBack() {
    showPage(std::max(m_pages->currentIndex() - 1, 0));
}

} // namespace tessarine::level
