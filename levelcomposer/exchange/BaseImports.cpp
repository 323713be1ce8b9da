/*
 * Has the other editors add a hidden-object configuration or a set of fonts to the project's
 * bases. The configuration is handed over as a temporary copy, and its new id is the result. The
 * fonts are first gathered into a list file, which is handed over in the same way; after that the
 * scenes of all layouts can be switched from duplicate font ids to the remaining ones.
 */
#include "levelcomposer/exchange/BaseImports.h"

#include "common/environment/Log.h"
#include "common/environment/LogLevels.h"
#include "common/files/LinkGuard.h"
#include "common/files/qt/QtFiles.h"
#include "project/model/Messages.h"
#include "project/model/scans/ReferenceRemap.h"
#include "project/model/scans/ReferenceScans.h"
#include "project/storage/Warnings.h"

#include <QTemporaryDir>

namespace tessarine::level {

namespace {

// The keys of `duplicates` are the font ids to give up, the values those to use instead. With 7
// leading to 3, a scene that uses 7 makes the question name 7, and after Ok it uses 3. The other
// two maps stay empty, so resource and text ids are left alone.
void replaceDuplicateFonts(ProjectDocument& document, const IdMap& duplicates, Progress& progress) {
    QList<Scene*> scenes;
    for (const auto& layout : document.layouts())
        scenes << layout->getScenes();
    IdList used;
    for (const Scene* scene : std::as_const(scenes))
        getFontIds(*scene, used);
    QStringList ids;
    for (const int id : used) {
        if (duplicates.contains(id))
            ids << QString::number(id);
    }
    const Prompt question{Severity::Question, message(Message::Warning),
                          message(Message::DuplicateFonts).arg(ids.join(", ")), Answer::Ok | Answer::Cancel};
    // The question is asked only if some scene uses a duplicate id.
    if (ids.isEmpty() || document.context().prompts().ask(question) != Answer::Ok)
        return;

    progress.start(message(Message::ReplacingFontIds), 0);
    for (Scene* scene : std::as_const(scenes)) {
        if (updateResIdProps(*scene, {}, {}, &duplicates))
            scene->setProjectModified();
        progress.advance();
    }
    progress.finish();
}

} // namespace

QString importHiddenConfig(FileChooser& files, BaseEditors& editors, Prompts& prompts) {
    const QString chosen =
        files.openFile(QObject::tr("Select hidden config"), {}, QObject::tr("Hidden Config File (*.json)"));
    if (chosen.isEmpty())
        return {};

    // Both editors write their new ids into the file, so they get a copy. It takes along no link that leads elsewhere.
    const QFileInfo file(chosen);
    confineNamedFolder(toPath(file.absolutePath()));
    // The copy becomes a sibling of the configuration's folder, so copyFolder does not copy into
    // its own source: for "/a/cfg/x.json" it is "/a/temp_cfg_" and a random ending. It is deleted
    // when this function returns.
    const QTemporaryDir copy(QDir::cleanPath(file.absolutePath() + "/../temp_cfg_XXXXXX"));
    const Status copied =
        copy.isValid() ? copyFolder(file.absolutePath(), copy.path()) : Status(failure(copy.errorString()));
    if (!copied) {
        writeLog(kFailureLogLevel, "ProjectDataManager::importHiddenConfig " + reasonOf(copied));
        reportError(prompts, QObject::tr("Nothing was imported.") + '\n' + reasonOf(copied));
        return {};
    }
    const QString path = copy.filePath(file.fileName());
    // The pictures are imported even if the texts were not, so the result is dropped. Both calls
    // must get the same path, because the second editor works on the file that the first has
    // changed.
    static_cast<void>(editors.importTexts(path, {}, BaseEditors::Source::HiddenConfig));
    const auto imported = editors.importResources(path, BaseEditors::Source::HiddenConfig);
    return imported && imported->configId != kNoId ? QString::number(imported->configId) : QString();
}

void importProjectFonts(ProjectDataManager& storage, BaseEditors& editors, Progress& progress,
                        const QString& applicationDir) {
    StorageContext& context = storage.context();
    if (!storage.isOpen() || storage.isShared() || !storage.resources().resourceLocation.isSet() ||
        !storage.resources().base.fonts.isEmpty())
        return;
    IdMap duplicates;
    const QString list = context.settings.icf.importFonts(duplicates, context.prompts, applicationDir);
    if (list.isEmpty() || !editors.importResources(list, BaseEditors::Source::Base))
        return;
    // The resource base has copies of them.
    static_cast<void>(removeFolder(QFileInfo(list).path()));
    replaceDuplicateFonts(context.document, duplicates, progress);
}

} // namespace tessarine::level
