#include "textcomposer/app/Settings.h"

#include "common/environment/Folders.h"
#include "common/ui/StyleSheets.h"

#include <QDebug>
#include <QDir>

namespace tessarine::texts {

namespace {

constexpr char kTranslationPrefix[] = "TextComposer_";

QStringList scanTranslations(const QDir& folder) {
    QStringList names;
    for (const QFileInfo& file : folder.entryInfoList(QDir::Files)) {
        if (file.suffix() == "qm" && file.baseName().contains(kTranslationPrefix))
            names << file.baseName();
    }
    qDebug() << "translations" << names;
    return names;
}

} // namespace

QString dictionaryConfigPath() {
    if (QString chosen = settings::kDictionaryPath.get(); !chosen.isEmpty())
        return chosen;
    const QString local = "system/dicts/config.ini";
    return QFileInfo::exists(local) ? local : systemDir() + "dicts/config.ini";
}

EditorOptions EditorOptions::readEditorOptions(const QString& programDir) {
    const std::unique_ptr<QSettings> store = openSettings(Program::LevelComposer, getAppNameSuffix());
    const QDir folder(programDir + "/translations");
    const QStringList translations = scanTranslations(folder);
    QString language = store->value("editor_current_lang").toString().replace("LevelComposer_", kTranslationPrefix);
    if (!translations.isEmpty() && !translations.contains(language))
        language = translations.front();
    return {store->value("editor_stylesheet").toString(), folder.filePath(language),
            store->value("editor_custom_sys_path").toString()};
}

void EditorOptions::applyTheme(bool levelComposerTheme) const {
    applyStyleSheet(levelComposerTheme ? styleSheet : settings::kStyleSheet.get());
}

} // namespace tessarine::texts
