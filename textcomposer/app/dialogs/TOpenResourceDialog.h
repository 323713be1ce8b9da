#pragma once

#include "textcomposer/app/dialogs/FormParts.h"
#include "textcomposer/app/session/FileChooser.h"

#include <QDialog>

namespace tessarine::texts {

/// Asks for the file of a resource base.
class TOpenResourceDialog : public QDialog {
    Q_OBJECT

public:
    TOpenResourceDialog(FileChooser& files, QWidget* parent);

    [[nodiscard]] QString getFileName() const { return m_file->path(); }

private:
    PathField* m_file;
};

} // namespace tessarine::texts
