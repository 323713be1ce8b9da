#pragma once

#include "assetcomposer/base/TProject.h"

#include <QDialog>

class QCheckBox;
class QComboBox;
class QSpinBox;

namespace tessarine::assets {

/// Edits a copy of the options that a project keeps in its file.
class TProjectOptionsDialog : public QDialog {
    Q_OBJECT

public:
    TProjectOptionsDialog(const ProjectOptions& options, const QString& lastExportPath, QWidget* parent);

    [[nodiscard]] ProjectOptions options() const;

private:
    QComboBox* m_horizontalPivot;
    QComboBox* m_verticalPivot;
    QSpinBox* m_border;
    QCheckBox* m_saveContainerDynamic;
    QCheckBox* m_showFontAlert;
};

} // namespace tessarine::assets
