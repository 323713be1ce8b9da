#pragma once

#include "project/model/items/Screen.h"

#include <QDialog>

namespace tessarine::level {

/// Tells how much texture memory a screen needs, as its images are and with their sides raised to powers of two.
class CommonObjectInfoDialog : public QDialog {
    Q_OBJECT

public:
    /// Without a screen the fields stay empty.
    CommonObjectInfoDialog(const Screen* screen, QWidget* parent);
};

} // namespace tessarine::level
