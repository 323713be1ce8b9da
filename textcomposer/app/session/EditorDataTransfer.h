#pragma once

#include "common/environment/OtherGames.h"
#include "common/link/HeldRequests.h"
#include "common/link/ProjectAccess.h"
#include "common/link/UsageInquiry.h"
#include "textcomposer/app/session/TextsSession.h"

namespace tessarine::texts {

/// Carries out what the hub and LevelComposer ask of this program, and answers them.
class EditorDataTransfer : public QObject {
    Q_OBJECT

public:
    /// While `isBusy`, as when a dialog waits on behalf of the base, requests that change or close the base are held.
    EditorDataTransfer(TextsSession& session, std::function<bool()> isBusy);

    /// The texts that the game uses. Waits a moment for LevelComposer's answer.
    [[nodiscard]] UsedIds idsInUse();
    /// Asks the user, then LevelComposer, and removes the system texts that its answer does not list.
    void deleteUnusedTexts();

signals:
    void stopEditor();
    void editorOnTop();

private:
    void acceptProjectDataObject(const LinkMessage& message);
    /// A request that has to wait is dropped when another base is opened meanwhile, since it was not meant for that.
    /// `answerIfDropped` then tells the one who asked.
    void whenIdle(std::function<void()> request, std::function<void()> answerIfDropped = {});
    void stopWhenIdle();

    void closeRefusedProject(const QString& reason);
    void importResource(const QJsonObject& params);
    /// Nothing unless the texts are in the project's file.
    [[nodiscard]] std::optional<QMap<int, int>> importTexts(const QJsonObject& params);
    void answerImport(const std::optional<QMap<int, int>>& newIds);
    void deleteResource(const QString& idList);
    void answerDelete();
    void checkedResourceUsage(const QJsonValue& params);
    /// Tells the pictures and voices of all texts, saved or not.
    void answerUsage(const QString& asker);
    void saveWork();
    /// Tells LevelComposer whether the files lack texts that are in this window.
    void answerUnsavedWork();
    /// Whether the open texts are those of LevelComposer's project.
    [[nodiscard]] bool hasProjectsTexts() const;
    [[nodiscard]] bool mayChangeBase();

    TextsSession& m_session;
    ProjectLink& m_link;
    Prompts& m_prompts;
    HeldRequests m_held;
    ProjectAccess m_access;
    /// Counts the bases that have been open. One that is only read again stays the same.
    int m_baseNumber = 0;
    QString m_openFile;
    bool m_usageCheckPending = false;
    UsageInquiry m_inquiry;
};

} // namespace tessarine::texts
