#pragma once

#include "export/app/OptionsForExport.h"

#include <QDialog>

namespace tessarine::exporting {

/// Edits the program's options, and stores them when it is accepted.
class ExportOptions : public QDialog {
    Q_OBJECT

public:
    explicit ExportOptions(OptionsForExport& options, QWidget* parent = nullptr);
};

} // namespace tessarine::exporting
