#pragma once

#include <QDialog>

class QPushButton;
class QStackedWidget;

namespace tessarine::level {

/// A dialog whose pages are walked with Back and Next. Next on the last page accepts it.
class Wizard : public QDialog {
    Q_OBJECT

public:
    void doNext();
    void doBack();

protected:
    Wizard(const QString& title, QWidget* parent);

    void addPage(QWidget* page);
    void showPage(int index);
    /// Whether Next may leave the page. Tells the user why not.
    [[nodiscard]] virtual bool finishPage(int) { return true; }

private:
    QStackedWidget* m_pages;
    QPushButton* m_back;
};

} // namespace tessarine::level
