#pragma once

#include "levelcomposer/properties/PanelHost.h"
#include "levelcomposer/tree/core/Project.h"

namespace tessarine::level {

class ObjectEditorDialogs;
class ProjectPropertyBrowser;
class ProjectTreeView;
class SceneView;

/// The widgets that show what is selected in the project.
struct ProjectPanels {
    ProjectTreeView& tree;
    ProjectPropertyBrowser& properties;
    ObjectEditorDialogs& editors;
    SceneView& scene;
};

/// The controller's half of what the panels ask of their host; the window derives from it and adds the rest.
class ProjectPanelHost : public PanelHost {
public:
    explicit ProjectPanelHost(Project& project) : m_project(project) {}

    /// From now on the panels follow the selection, the modes and the commands. They are to be destroyed together.
    void connectPanels(const ProjectPanels& panels);

    [[nodiscard]] bool isReadOnly() const override;
    [[nodiscard]] bool canEditScene() const override;
    [[nodiscard]] bool mayChange(const SceneObject& object) const override { return m_project.mayChange(object); }
    [[nodiscard]] QString projectFile() const override;
    [[nodiscard]] QString projectFolder() const override;
    [[nodiscard]] SceneObject* currentTreeObject() const override;
    void selectObject(SceneObject& object) override;
    void navigateToObject(int objectId) override;
    void addDroppedObject(std::unique_ptr<SceneObject> object) override;
    void undo(const PropertyOwner& shown) override { m_project.undo(&shown); }
    void redo(const PropertyOwner& shown) override { m_project.redo(&shown); }

private:
    Project& m_project;
    QPointer<ObjectEditorDialogs> m_editors;
};

} // namespace tessarine::level
