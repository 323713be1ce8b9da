#pragma once

#include "levelcomposer/tree/core/Project.h"

#include <QComboBox>

namespace tessarine::level {

/// Lists the project's layouts and switches between them.
class LayoutComboBox : public QComboBox {
    Q_OBJECT

public:
    explicit LayoutComboBox(Project& project);

private:
    void refill();

    Project& m_project;
};

} // namespace tessarine::level
