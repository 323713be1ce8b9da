#include "project/storage/multiuser/SplitFiles.h"

#include "project/storage/Warnings.h"
#include "project/storage/elements/ElementWriter.h"
#include "project/storage/project/FileBatch.h"

namespace tessarine::level {

template <typename Item>
bool SplitFiles::save(SplitKind kind, const Layout& layout, Item& item) {
    const HeldLock lock = m_locks.lockItem(kind, layout, item.id());
    const QString path = m_context.stored.paths.splitFile(kind, layout.getName(), item.id());
    const FileMessages& messages = kind == SplitKind::Scene ? kSceneFileMessages : kScreenFileMessages;
    if (!lock || !FileBatch(m_context).write(path, splitFileText(item), messages))
        return false;
    item.setFileTime(fileTimeOf(path));
    item.setChanged(false);
    return true;
}

bool SplitFiles::execSaveScene(const Layout& layout, Scene& scene) {
    // An error object is written back as it was read, so nothing is lost by it here.
    return save(SplitKind::Scene, layout, scene);
}

bool SplitFiles::execSaveScreen(Screen& screen) {
    const Layout& layout = screen.layout();
    for (Scene* scene : screen.getScenes()) {
        const QString path = m_context.stored.paths.splitFile(SplitKind::Scene, layout.getName(), scene->id());
        if (!QFileInfo::exists(path) && !execSaveScene(layout, *scene))
            return false;
    }
    return save(SplitKind::Screen, layout, screen);
}

bool SplitFiles::execDeleteScreen(const Layout& layout, int screenId, const QList<int>& sceneIds) {
    // The row goes first: a file without a row is harmless, but a row without a file stops the project from opening.
    if (!m_projectFile.execDeleteScreenFromProjectFile(screenId))
        return false;
    const QString path = m_context.stored.paths.splitFile(SplitKind::Screen, layout.getName(), screenId);
    if (QFileInfo::exists(path)) {
        QFile::remove(path + ".bak");
        if (!QFile::rename(path, path + ".bak"))
            return reportError(m_context.prompts, message(Message::ScreenFileNotDeleted).arg(path));
    }
    return std::ranges::all_of(sceneIds, [&](int sceneId) { return deleteSceneFile(layout, sceneId); });
}

bool SplitFiles::execDeleteScene(const Layout& layout, const QList<int>& screenIds, int sceneId) {
    for (const int id : screenIds) {
        if (Screen* screen = layout.getScreenById(id); screen && !execSaveScreen(*screen))
            return false;
    }
    return deleteSceneFile(layout, sceneId);
}

bool SplitFiles::deleteSceneFile(const Layout& layout, int sceneId) {
    if (layout.getSceneById(sceneId) || isShownByNewerScreenFile(m_context.stored.paths, layout, sceneId))
        return true;
    const QString path = m_context.stored.paths.splitFile(SplitKind::Scene, layout.getName(), sceneId);
    QFile::remove(path + ".bak");
    return !QFileInfo::exists(path) || QFile::remove(path) ||
           reportError(m_context.prompts, message(Message::SceneFileNotDeleted).arg(path));
}

bool SplitFiles::saveUnlockedScreens() {
    const Layout* layout = m_context.document.currentLayout();
    if (!layout || m_context.stored.saveMode != SaveMode::Split)
        return true;
    for (Screen* screen : layout->getScreens()) {
        const QString path = m_context.stored.paths.splitFile(SplitKind::Screen, layout->getName(), screen->id());
        const bool isLocked = m_locks.lockState(SplitKind::Screen, *layout, screen->id()) != LockState::None;
        if (isLocked || fileTimeOf(path) != screen->getFileTime() ||
            readFile(path).valueOr({}) == splitFileText(*screen))
            continue;
        if (!execSaveScreen(*screen))
            return false;
    }
    return true;
}

} // namespace tessarine::level
