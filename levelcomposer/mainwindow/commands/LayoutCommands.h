#pragma once

#include "levelcomposer/mainwindow/workbench/Workbench.h"

namespace tessarine::level {

/// Adds layouts to the open project and deletes them.
class LayoutCommands : public QObject {
    Q_OBJECT

public:
    explicit LayoutCommands(const Workbench& bench);

private:
    void showAddNewLayoutDialog();
    void showDeleteLayoutDialog();
    void deleteLayouts(const QStringList& names);
    [[nodiscard]] bool takesAll(const QStringList& names) const;
    /// Why these layouts must stay, for the user; else empty. All content goes with the last layout.
    [[nodiscard]] QString objectionTo(const QStringList& deletedNames) const;
    [[nodiscard]] bool hasLayout(const LayoutChoice& choice) const;

    const Workbench& m_bench;
};

} // namespace tessarine::level
