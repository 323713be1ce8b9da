#pragma once

#include "levelcomposer/mainwindow/commands/LinkedBaseEditors.h"
#include "project/model/Messages.h"

namespace tessarine::level {

class ItemExporter;

/// Moves items between projects, and adds to or corrects the project's resource base.
class ExchangeCommands : public QObject {
    Q_OBJECT

public:
    explicit ExchangeCommands(const Workbench& bench);
    ~ExchangeCommands() override;

private:
    void exportItem();
    void exportScreens();
    /// Asks for a folder, and runs `write` on a new dated one in it.
    void exportIntoNewFolder(QString name, const std::function<bool(ItemExporter&)>& write);

    void importItem();
    void importScreens();
    void importFile(Message caption, Message failed);

    [[nodiscard]] QString chooseHiddenConfig();
    void importFonts();
    void recalculateHiddenObjectPivots();

    const Workbench& m_bench;
    LinkedBaseEditors m_editors{m_bench};
    bool m_fontsDue = false;
};

} // namespace tessarine::level
