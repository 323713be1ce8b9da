#pragma once

#include <QDialog>

#include <functional>

namespace tessarine::level {

/// Starts the import of a hidden-object configuration, and stays open while that runs.
class ImportHiddenDialog : public QDialog {
    Q_OBJECT

public:
    /// `import` gives the id of what it has imported.
    ImportHiddenDialog(std::function<QString()> import, QWidget* parent);

    /// Empty when nothing was imported.
    [[nodiscard]] const QString& getImportedConfigId() const { return m_configId; }

    void reject() override;

private:
    QString m_configId;
    bool m_busy = false;
};

} // namespace tessarine::level
