#pragma once

#include "assetcomposer/app/session/ProjectSession.h"
#include "assetcomposer/base/commands/TreeCommands.h"
#include "common/link/HeldRequests.h"
#include "common/link/ProjectAccess.h"
#include "common/link/UsageInquiry.h"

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
    /// Waits a moment for LevelComposer's answer to the same question.
    [[nodiscard]] UsedIds idsInUse();

signals:
    /// Another program has asked this one to quit, and nothing is left to save.
    void stopEditor();
    void editorOnTop();
    /// A command has changed resources.
    void resourcesChanged();

private:
    struct UsageQuestion {
        bool deleteUnused;
        /// LevelComposer answers only once its own dialogs are closed, and the user may go on adding resources.
        int newestId;
        /// What TextComposer's texts use, saved or not. Has a value once LevelComposer is asked, too.
        std::optional<QList<int>> usedByTexts;
    };

    void receive(const LinkMessage& message);
    void stopWhenIdle();
    void carryOut(const LinkMessage& message);
    /// Tells LevelComposer whether the files lack anything that is in this window.
    void answerUnsavedWork();
    /// Locks the project while anybody reads it.
    void followReaders();
    void closeRefusedProject(const QString& reason);
    void askLevelComposer(const QList<int>& usedByTexts);
    void checkedResourceUsage(const QJsonValue& ids);
    /// That of the resource project when LevelComposer's file is not known.
    [[nodiscard]] QString gameFolder() const;
    void deleteResource(const QString& ids);
    void importResource(const QJsonObject& params);
    void updateAlwaysOneFlag(const QString& id);
    /// Takes in first what other programs have changed in it. Null when no project is open, or an exported one.
    [[nodiscard]] TProject* changeableProject() const;

    ProjectLink& m_link;
    ProjectSession& m_session;
    HeldRequests m_held;
    ProjectAccess m_access;
    /// Has a value while an answer is awaited.
    std::optional<UsageQuestion> m_usageQuestion;
    UsageInquiry m_inquiry;
};

} // namespace tessarine::assets
