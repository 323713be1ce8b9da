#pragma once

#include "project/model/items/Scene.h"

namespace tessarine::level {

class Layout;

inline const QString kScreenType = QStringLiteral("scr");
/// The screen that takes in lost scenes. The user cannot give a screen this name.
inline const QString kErrorScreenName = QStringLiteral("ERROR_SCREEN");

/// An estimate of the texture memory of a screen, in pixels.
struct TextureArea {
    qint64 pixels = 0;
    qint64 pow2Pixels = 0;
};

/// One screen of the game: an ordered list of scenes of its layout.
class Screen : public PropertyOwner {
    Q_OBJECT

public:
    /// Has the layout's size. It is part of the layout once `Layout::addScreen` has taken it.
    Screen(Layout& layout, int id, const QString& name);
    ~Screen() override;

    /// A copy without scenes, added to `layout`; null when no id can be had.
    Screen* createCopy(Layout& layout, CopyIds& ids) const;

    [[nodiscard]] Layout& layout() const { return m_layout; }
    [[nodiscard]] QString iconName() const override;
    /// Stays the same in every layout and whatever id the screen gets, as that of an object.
    [[nodiscard]] quint64 birthmark() const { return m_birthmark; }
    void setBirthmark(quint64 birthmark) { m_birthmark = birthmark; }

    /// In drawing and tree order.
    [[nodiscard]] const QList<Scene*>& getScenes() const { return m_scenes; }
    [[nodiscard]] QList<int> getSceneIds() const;
    /// Shows a scene of the layout too, unless the screen shows it already. An index outside the list appends.
    void addScene(Scene& scene, int index = -1);
    /// Gives the scene to the layout and shows it. When the layout has a scene of that id, that one is shown.
    Scene& addScene(std::unique_ptr<Scene> scene, int index = -1);
    /// When no other screen shows the scene, it leaves the layout and is returned.
    std::unique_ptr<Scene> removeScene(Scene& scene);
    void moveScene(int from, int to);
    /// Shows exactly these scenes of the layout. Those that it showed before stay in the layout.
    void setScenes(const QList<Scene*>& scenes);
    /// Appends every scene with all its objects.
    void collectObjects(QVector<SceneObject*>& objects) const;

    [[nodiscard]] float getWidth() const { return value(QStringLiteral("w")).toFloat(); }
    [[nodiscard]] float getHeight() const { return value(QStringLiteral("h")).toFloat(); }
    /// Above 0 for a global screen.
    [[nodiscard]] int getGlobalType() const { return value(QStringLiteral("gl")).toInt(); }
    [[nodiscard]] int getPackId() const { return value(QStringLiteral("packId")).toInt(); }
    /// These record and mark nothing.
    void takeLayoutSize();
    void setPackId(int packId);

    [[nodiscard]] bool isLocked() const { return m_locked; }
    void setLocked(bool locked) { m_locked = locked; }
    /// Of the screen's own file in a split project.
    [[nodiscard]] const FileVersion& fileVersion() const { return m_fileVersion; }
    void setFileVersion(const FileVersion& version) { m_fileVersion = version; }

    /// The screens that are loaded ahead of this one, and those that it refers to but that are not.
    [[nodiscard]] const QList<int>& preloadIds() const { return m_preloadIds; }
    [[nodiscard]] const QList<int>& preloadIdsOff() const { return m_preloadIdsOff; }
    void setPreloadIds(const QList<int>& ids) { m_preloadIds = ids; }
    void setPreloadIdsOff(QList<int> ids);
    /// Brings both lists in line with the screens that the scenes refer to; a new one is not loaded ahead.
    const QList<int>& updatePreloadIds();
    /// The same, for a caller that has scanned the scenes already.
    const QList<int>& updatePreloadIds(const QList<int>& referencedScreens);

    /// Warns of each image that is missing.
    [[nodiscard]] TextureArea getTextureArea() const;

private:
    void scenesEdited();

    Layout& m_layout;
    quint64 m_birthmark;
    QList<Scene*> m_scenes;
    QList<int> m_preloadIds;
    QList<int> m_preloadIdsOff;
    /// Once ticked, but no longer referred to. An undo may bring the reference back, and then the tick.
    QList<int> m_formerPreloadIds;
    FileVersion m_fileVersion;
    bool m_locked = false;
};

} // namespace tessarine::level
