#pragma once

#include "common/environment/FileChooser.h"
#include "common/ui/PathField.h"

#include <QDialog>

namespace tessarine::texts {

/// Asks for the file of a resource base.
class TOpenResourceDialog : public QDialog {
    Q_OBJECT

public:
    TOpenResourceDialog(FileChooser& files, QWidget* parent);

    [[nodiscard]] QString getFileName() const { return m_file->path().trimmed(); }

private:
    PathField* m_file;
};

} // namespace tessarine::texts
