#pragma once

#include "common/link/ProjectAccess.h"
#include "common/link/ProjectLink.h"

#include <QJsonObject>
#include <QMap>

namespace tessarine::level {

class ProjectDataManager;

/// LevelComposer's commands on the editor link: what arrives becomes a signal, and each request has an operation.
/// A request is lost, and gives false, while the project is not connected.
class EditorDataTransfer : public QObject {
    Q_OBJECT

public:
    /// Both outlive this object.
    EditorDataTransfer(ProjectLink& link, ProjectDataManager& storage);

    [[nodiscard]] ProjectLink& connection() const { return m_link; }
    [[nodiscard]] ProjectAccess& access() { return m_access; }

    /// These have the hub start a program of this installation, or raise the one that is running.
    bool startExport(const QStringList& arguments);
    bool startAssetComposer(const QStringList& arguments);
    bool startTextComposer(const QStringList& arguments);
    bool stopAssetComposer();
    bool stopTextComposer();

    bool deleteResources(const QString& ids);
    bool deleteTexts(const QString& ids);
    bool importResources(const QString& path, bool hiddenConfig);
    /// `resourceIds` maps the ids that the texts refer to onto those that the resources got in this project.
    bool importTexts(const QString& path, const QMap<int, int>& resourceIds, bool hiddenConfig);
    bool updateAlwaysOneFlag(const QString& animationId);
    bool sendDebuggerMessage(const QJsonObject& message);
    /// Asks whether the user has work in that editor that is in no file yet. `workTold` brings the answer.
    bool askForUnsavedWork(const QString& editor);
    /// The same, once the editor has saved what it can.
    bool saveWorkOf(const QString& editor);
    /// Has the other editors go on with this project if it uses the same bases, unless it has editors of its own.
    void takeEditorsAlong(const QString& projectFile);

signals:
    void updateGraphRes();
    void assetComposerStarted();
    void textComposerStarted();
    void assetComposerEndDelete();
    void textComposerEndDelete();
    void stopRequest();
    void textComposerStopped();
    void assetComposerStopped();
    /// An import that has failed gives no ids.
    void textComposerEndImport(const std::optional<QMap<int, int>>& oldToNewTextIds);
    /// `configId` is -1 unless a hidden-object configuration was imported.
    void assetComposerEndImport(const std::optional<QMap<int, int>>& oldToNewResourceIds, int configId);
    /// A message of the Viewer for the debugger.
    void jsonMessage(const QJsonObject& message);
    /// The hub has taken this editor in, perhaps again.
    void registered();
    /// The hub has refused this editor for the project.
    void registerFailed(const QString& reason);
    /// Nobody will report the end of what the other programs have announced.
    void hubLost();
    /// The folder is empty after an export that failed.
    void endExport(const QString& exportFolder);
    /// The build of an export that has just ended lacks something, or shows it wrong.
    void buildWarned(const QString& text);
    /// A program that the hub was asked for has not started, or Export has died.
    void startFailed(const QString& reason);
    void assetComposerSaveOngoing(bool saving);
    /// An editor that does not run has no unsaved work.
    void workTold(const QString& editor, bool unsaved);
    /// Another editor is about to be told what the project uses, and may delete the rest.
    void usageAsked();

private:
    void acceptProjectDataObject(const LinkMessage& message);
    void acceptError(const QString& reason);
    void answerUsage(const QString& asker);
    void acceptImportResult(const LinkMessage& message);

    ProjectLink& m_link;
    ProjectDataManager& m_storage;
    ProjectAccess m_access;
};

} // namespace tessarine::level
