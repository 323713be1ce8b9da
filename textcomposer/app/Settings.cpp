/*
 * Finds the dictionary configuration and reads the options that are shared with the LevelComposer.
 * Those come from that program's store, not from the one behind the settings constants.
 */
#include "textcomposer/app/Settings.h"

#include "common/environment/Folders.h"
#include "common/ui/StyleSheets.h"

#include <QFileInfo>

namespace tessarine::texts {

QString shippedDictionaryConfig() {
    return systemDir() + "dicts/config.ini";
}

QString dictionaryConfigPath() {
    if (QString chosen = settings::kDictionaryPath.get(); !chosen.isEmpty())
        return chosen;
    const QString local = "system/dicts/config.ini";
    return QFileInfo::exists(programFolder() + '/' + local) ? local : shippedDictionaryConfig();
}

EditorOptions EditorOptions::readEditorOptions() {
    const std::unique_ptr<QSettings> store = openSettings(Program::LevelComposer, getAppNameSuffix());
    // A missing key gives an empty string.
    return {store->value("editor_stylesheet").toString(), store->value("editor_custom_sys_path").toString()};
}

void EditorOptions::applyTheme(bool levelComposerTheme) const {
    // With the theme switched off, the program's own setting decides, and its fallback is "none".
    applyStyleSheet(levelComposerTheme ? styleSheet : settings::kStyleSheet.get());
}

} // namespace tessarine::texts
