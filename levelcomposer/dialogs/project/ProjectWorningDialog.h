#pragma once

#include <QDialog>
#include <QLineEdit>

namespace tessarine::level {

/// Asks for the name of a project that is opened through the Viewer's copy of its file.
class ProjectWorningDialog : public QDialog {
    Q_OBJECT

public:
    explicit ProjectWorningDialog(QWidget* parent);

    [[nodiscard]] QString getProjectName() const;
    /// Not without a name.
    void accept() override;

private:
    QLineEdit* m_name;
};

} // namespace tessarine::level
