#pragma once

#include <QDialog>

class QVBoxLayout;

namespace tessarine {

/// The about box of every program: who made it, where it runs from, and what else the program adds.
class AboutDialog : public QDialog {
    Q_OBJECT

public:
    explicit AboutDialog(QWidget* parent = nullptr);

    void setProjectPath(const QString& path);
    /// Adds a titled read-only line.
    void addField(const QString& title, const QString& value);
    /// Adds a titled widget, and owns it.
    void addSection(const QString& title, QWidget* content);

private:
    QVBoxLayout* m_sections;
};

} // namespace tessarine
