#pragma once

#include <QWidget>

class QLineEdit;

namespace tessarine {

/// A line for a path, with a button that opens a chooser for it.
class PathField : public QWidget {
    Q_OBJECT

public:
    /// Chooses a file that matches `filter`; without a filter, a folder.
    explicit PathField(const QString& caption, const QString& filter = {}, QWidget* parent = nullptr);

    [[nodiscard]] QString path() const;
    void setPath(const QString& path);
    [[nodiscard]] QLineEdit& line() const { return *m_line; }

private:
    QLineEdit* m_line;
};

} // namespace tessarine
