#pragma once

#include "levelcomposer/dialogs/project/SessionQuestions.h"

#include <QDialog>

class QCheckBox;
class QComboBox;
class QDateTimeEdit;
class QRadioButton;
class QSpinBox;

namespace tessarine::level {

/// Asks with which date and which window size the Viewer is to start.
class StartViewerWithDiffTime : public QDialog {
    Q_OBJECT

public:
    /// Each of `sizes` begins with a width, "x" and a height.
    StartViewerWithDiffTime(const QStringList& sizes, QWidget* parent);

    [[nodiscard]] ViewerStartOptions options() const;

private:
    void updateControls();

    QCheckBox* m_defaultTime;
    QDateTimeEdit* m_time;
    QRadioButton* m_select;
    QComboBox* m_sizes;
    QRadioButton* m_custom;
    QSpinBox* m_width;
    QSpinBox* m_height;
};

} // namespace tessarine::level
