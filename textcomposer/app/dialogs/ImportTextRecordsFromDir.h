#pragma once

#include "common/ui/PathField.h"

#include <QDialog>
#include <QLabel>
#include <QPlainTextEdit>

namespace tessarine::texts {

/// Asks for a folder of images to make records from, and afterwards lists the records made.
class ImportTextRecordsFromDir : public QDialog {
    Q_OBJECT

public:
    explicit ImportTextRecordsFromDir(QWidget* parent);

    [[nodiscard]] QString path() const { return m_path->path(); }
    void showResult(const QString& report);

private:
    QLabel* m_pathLabel;
    PathField* m_path;
    QPlainTextEdit* m_result;
    QPushButton* m_start;
};

} // namespace tessarine::texts
