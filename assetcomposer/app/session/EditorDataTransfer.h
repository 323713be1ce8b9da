#pragma once

#include "assetcomposer/app/session/ProjectSession.h"

#include <QTimer>

#include <deque>
#include <functional>

namespace tessarine::assets {

/// Carries out what the other programs ask of AssetComposer over the editor link.
class EditorDataTransfer : public QObject {
    Q_OBJECT

public:
    /// Commands wait, in order, while `busy` holds: an open dialog or a drag may be holding items of the tree.
    EditorDataTransfer(ProjectLink& link, ProjectSession& session, std::function<bool()> busy);

    /// Asks LevelComposer which resources its project uses. The first answer sets the use counts.
    void requestResourceUsage(bool deleteUnused);

signals:
    void stopEditor();
    void editorOnTop();
    /// A command has changed resources.
    void resourcesChanged();

private:
    void receive(const LinkMessage& message);
    void workOffQueue();
    void carryOut(const LinkMessage& message);
    void obeyHub(const LinkMessage& message);
    void checkedResourceUsage(const QJsonValue& ids);
    void deleteResource(const QString& ids);
    void importResource(const QJsonObject& params);
    void updateALwaysOneFlag(const QString& id);
    /// Null when no project is open, or an exported one.
    [[nodiscard]] TProject* changeableProject() const;

    ProjectLink& m_link;
    ProjectSession& m_session;
    std::function<bool()> m_busy;
    std::deque<LinkMessage> m_queue;
    QTimer m_retry;
    bool m_working = false;
    /// Has a value while an answer is awaited.
    std::optional<bool> m_deleteUnusedAfterCheck;
};

} // namespace tessarine::assets
