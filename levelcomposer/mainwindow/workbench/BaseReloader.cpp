/*
 * Notices when another program has written the resource base or the texts base, and reads that
 * base again. The file stamps taken when a project is opened or closed are compared with fresh
 * ones on activation. A pending flag, raised by messages from the link, forces the resource base
 * to be read even if its stamp is unchanged. Work is put off while the session is busy, and the
 * resource base also while AssetComposer is saving.
 */
#include "levelcomposer/mainwindow/workbench/BaseReloader.h"

#include <QGuiApplication>

#include <utility>

namespace tessarine::level {

BaseReloader::BaseReloader(ProjectDataManager& storage, LoadedResources& shown, ProjectSession& session,
                           EditorDataTransfer& link)
    : m_storage(storage), m_shown(shown), m_session(session) {
    connect(&session, &ProjectSession::projectOpened, this, &BaseReloader::projectReplaced);
    connect(&session, &ProjectSession::projectClosed, this, &BaseReloader::projectReplaced);
    // An update of a shared project reads it, too, and may be halfway through.
    connect(&storage.context(), &StorageContext::resourceBaseReread, &shown, &LoadedResources::reloaded,
            Qt::QueuedConnection);
    // The editor that tells it may have saved just now.
    connect(&link, &EditorDataTransfer::workTold, this, &BaseReloader::applicationActivated);
    connect(&link, &EditorDataTransfer::updateGraphRes, this, [this] { m_resourceBaseReloadPending = true; });
    connect(&link, &EditorDataTransfer::assetComposerSaveOngoing, this, [this](bool saving) {
        // The start of a save leaves the flag as it was, its end raises it. ProjectSession
        // connected to this signal earlier, in its own constructor, so isAssetComposerSaving() is
        // already false when the call below asks for it.
        m_resourceBaseReloadPending |= !saving;
        // The user may have come from there while the base was still being written.
        if (!saving && QGuiApplication::applicationState() == Qt::ApplicationActive)
            applicationActivated();
    });
}

void BaseReloader::projectReplaced() {
    m_resourceStamp = fileStampOf(m_storage.resources().resourceBaseFile());
    m_textStamp = fileStampOf(m_storage.resources().textBaseFile());
    m_resourceBaseReloadPending = false;
    m_shown.reloaded();
}

void BaseReloader::updateResources() {
    ProjectResources& resources = m_storage.resources();
    const FileStamp stamp = fileStampOf(resources.resourceBaseFile());
    if (!m_storage.isOpen() || (stamp == m_resourceStamp && !m_resourceBaseReloadPending))
        return;
    // Settled before loading, so that a failed load is not tried again at the next activation.
    m_resourceStamp = stamp;
    m_resourceBaseReloadPending = false;
    resources.loadResourceBase(m_storage.context().prompts, ProjectResources::Reload::Always);
}

void BaseReloader::updateTexts() {
    ProjectResources& resources = m_storage.resources();
    const FileStamp stamp = fileStampOf(resources.textBaseFile());
    // The exchange stores the new stamp and yields the old one. With no project open it is not
    // reached, and the stamp stays.
    if (m_storage.isOpen() && std::exchange(m_textStamp, stamp) != stamp &&
        resources.loadTextBase(m_storage.context().prompts))
        m_shown.reloaded();
}

void BaseReloader::applicationActivated() {
    if (m_session.isBusy())
        return;
    if (!m_session.isAssetComposerSaving())
        updateResources();
    updateTexts();
    m_shown.dropRepainted();
}

} // namespace tessarine::level
