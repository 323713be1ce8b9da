/*
 * Creates the command groups in a fixed order and hands them over as plain QObjects, which the
 * returned vector owns.
 */
#include "levelcomposer/mainwindow/commands/CommandGroups.h"

#include "levelcomposer/mainwindow/commands/AnalysisCommands.h"
#include "levelcomposer/mainwindow/commands/ExchangeCommands.h"
#include "levelcomposer/mainwindow/commands/ExportCommands.h"
#include "levelcomposer/mainwindow/commands/HelpCommands.h"
#include "levelcomposer/mainwindow/commands/LayoutCommands.h"

namespace tessarine::level {

CommandGroups createCommandGroups(const Workbench& bench) {
    CommandGroups groups;
    // Qt calls slots in the order of connection, so ExchangeCommands hears of an opened project
    // before AnalysisCommands does.
    groups.push_back(std::make_unique<ExportCommands>(bench));
    groups.push_back(std::make_unique<ExchangeCommands>(bench));
    groups.push_back(std::make_unique<LayoutCommands>(bench));
    groups.push_back(std::make_unique<AnalysisCommands>(bench));
    groups.push_back(std::make_unique<HelpCommands>(bench));
    return groups;
}

} // namespace tessarine::level
