#pragma once

#include <QWidget>

#include <functional>

class QAbstractButton;
class QLineEdit;

namespace tessarine {

/// A line for a path, with a button that opens a chooser for it.
class PathField : public QWidget {
    Q_OBJECT

public:
    /// Chooses a file that matches `filter`; without a filter, a folder.
    explicit PathField(const QString& caption, const QString& filter = {}, QWidget* parent = nullptr);
    /// With a small button that calls `browse`, whose empty answer changes nothing.
    explicit PathField(std::function<QString()> browse, const QString& buttonText = "...");

    [[nodiscard]] QString path() const;
    void setPath(const QString& path);
    [[nodiscard]] QLineEdit& line() const { return *m_line; }

private:
    void arrange(QAbstractButton* button, std::function<QString()> browse);

    QLineEdit* m_line;
};

} // namespace tessarine
