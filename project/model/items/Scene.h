#pragma once

#include "common/files/qt/FileVersion.h"
#include "project/model/items/SceneObject.h"

namespace tessarine::level {

class Screen;

inline const QString kSceneType = QStringLiteral("stg");

/// The root of a tree of objects. Its layout owns it, and one or more screens show it.
class Scene : public SceneObject {
    Q_OBJECT

public:
    /// 100 by 100, with its pivot in the middle, at (50, 50).
    Scene(ModelContext& context, int id, const QString& name);

    /// A copy that no screen shows yet; null when the ids cannot be had.
    [[nodiscard]] std::unique_ptr<Scene> cloneScene(CopyIds& ids, bool withObjects = true) const;

    /// The screens that show the scene.
    [[nodiscard]] const QList<Screen*>& getParentScreens() const { return m_screens; }
    [[nodiscard]] bool isShared() const { return m_screens.size() > 1; }
    /// Whether the user has locked the scene or any screen that shows it.
    [[nodiscard]] bool isLockedForEditing() const;
    [[nodiscard]] QString iconName() const override;

    /// Sets the changed flag of the scene and of its screens, whose files list the resources of their scenes.
    void flagChanged();

    /// These also move the pivot to the middle.
    void setW(float w) override;
    void setH(float h) override;
    /// Moves the pivot to the middle of the present size; for a reader that has set the properties.
    void centrePivot();

    /// Of the scene's own file in a split project.
    [[nodiscard]] const FileVersion& fileVersion() const { return m_fileVersion; }
    void setFileVersion(const FileVersion& version) { m_fileVersion = version; }

protected:
    [[nodiscard]] std::unique_ptr<SceneObject> createAlike(int id) const override;
    void editProperty(int index, const QString& value) override;

private:
    friend class Screen;

    QList<Screen*> m_screens;
    FileVersion m_fileVersion;
};

} // namespace tessarine::level
