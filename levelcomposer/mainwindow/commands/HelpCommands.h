/*
 * Needs a `Workbench` that outlives it, as it keeps a reference and not a copy.
 */
#pragma once

#include "levelcomposer/mainwindow/workbench/Workbench.h"

namespace tessarine::level {

/// The Help menu.
class HelpCommands : public QObject {
    Q_OBJECT

public:
    explicit HelpCommands(const Workbench& bench);

private:
    void showAboutDialog();

    const Workbench& m_bench;
};

} // namespace tessarine::level
