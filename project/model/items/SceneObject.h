#pragma once

#include "project/model/items/PropertyOwner.h"

#include <optional>

namespace tessarine::level {

struct ImageGeometry;
struct TextPosition;

/// Who holds the lock file of a scene in a project that several users share.
enum class LockState { None = 0, OtherUser = 1, ThisUser = 2 };

/// An image that one of an object's properties names.
struct ImageEntry {
    static constexpr int kMainMode = 0;
    static constexpr int kUnderlayMode = -2;

    int imageId = 0;
    QString propertyId;
    int mode = kMainMode;
};

/// Everything of a scene object that goes with its type.
struct TypeContent {
    TypeContent();
    TypeContent(TypeContent&&) noexcept;
    TypeContent& operator=(TypeContent&&) noexcept;
    ~TypeContent();

    QString type;
    PropertyList properties;
    PropertyList addedProperties;
    PropertyOwner::States states;
    std::unique_ptr<SpecialData> specialData;
    UnknownXml unknownXml;
    int pivotX = 0;
    int pivotY = 0;
};

/// What the links of an object meant when it was last written: by id, the birthmark for each link, in their order.
/// Since a merge, two links with one id can mean different objects.
struct LinkedBirthmarks : QMap<int, QList<quint64>> {
    /// 0 when that is not known. The last one also stands for links that have come since.
    quint64 take(int id);
};

/// An object placed in a scene. It owns its children.
class SceneObject : public PropertyOwner {
    Q_OBJECT

public:
    using Children = std::vector<std::unique_ptr<SceneObject>>;

    /// Has the defaults of its type and, for a special type, empty special data.
    SceneObject(ModelContext& context, int id, const QString& type, const QString& name);
    ~SceneObject() override;

    /// A copy without the children; null when no id can be had. The copy of a scene is a scene.
    [[nodiscard]] std::unique_ptr<SceneObject> clone(CopyIds& ids) const;
    /// Whether a game has only one object of this type.
    [[nodiscard]] bool isSingle() const;
    /// Whether saved games know this object by its id.
    [[nodiscard]] bool isInSavedGames() const;
    /// A copy with all descendants but those of which a game has only one; null when the ids cannot be had.
    [[nodiscard]] std::unique_ptr<SceneObject> cloneTree(CopyIds& ids) const;
    /// Whether everything but the id, the flags and the children is the same.
    [[nodiscard]] bool hasContentOf(const SceneObject& other) const;
    /// Stays the same for as long as the object exists, in every layout and whatever id it gets. What is older than
    /// birthmarks has its id instead.
    [[nodiscard]] quint64 birthmark() const { return m_birthmark; }
    /// Whether this is the same object, as it is in another layout or was before a file was read anew.
    [[nodiscard]] bool isTwinOf(const SceneObject& other) const;
    void setBirthmark(quint64 birthmark) { m_birthmark = birthmark; }
    [[nodiscard]] const LinkedBirthmarks& linkedBirthmarks() const { return m_linkedBirthmarks; }
    void setLinkedBirthmarks(const LinkedBirthmarks& birthmarks) { m_linkedBirthmarks = birthmarks; }
    /// For an id that another object has too. References do not follow.
    void renumber(int id);
    /// Takes over everything of `source` but its id, flags and children. False when there was no difference.
    bool copyContentFrom(const SceneObject& source);
    void copyFlagsFrom(const SceneObject& source) { m_flags = source.m_flags; }

    [[nodiscard]] SceneObject* parentObject() const { return m_parent; }
    [[nodiscard]] SceneObject* getTopParent() const;
    [[nodiscard]] Scene* holdingScene() const override;
    /// In tree order.
    [[nodiscard]] const Children& childObjects() const { return m_children; }
    [[nodiscard]] int childCount() const { return static_cast<int>(m_children.size()); }
    [[nodiscard]] std::vector<quint64> childBirthmarks() const;
    /// Null outside the list.
    [[nodiscard]] SceneObject* child(int index) const;
    /// -1 for what is no child.
    [[nodiscard]] int indexOfChild(const SceneObject* child) const;
    /// The children in the order in which they are drawn: by rising "z", then in tree order.
    [[nodiscard]] const std::vector<SceneObject*>& drawList() const;

    SceneObject& addChild(std::unique_ptr<SceneObject> child, bool markChanged = true);
    /// An index outside the list appends.
    SceneObject& insertChild(int index, std::unique_ptr<SceneObject> child, bool markChanged = true);
    /// Null for what is no child.
    std::unique_ptr<SceneObject> removeChild(const SceneObject* child, bool markChanged = true);
    /// Makes `children`, which belong to nobody, the children, and hands the former ones back. Marks nothing.
    Children exchangeChildren(Children children);

    /// Appends this object and its descendants, each before its children.
    void collectObjects(QVector<SceneObject*>& objects);
    /// Appends the descendants; with `skipHidden`, not what is hidden in the game or the editor or lies below such.
    void collectChildren(QVector<SceneObject*>& objects, bool skipHidden) const;
    /// This object or a descendant; else null.
    [[nodiscard]] SceneObject* findObject(int id);
    [[nodiscard]] SceneObject* findTwin(const SceneObject& object);
    [[nodiscard]] bool isAncestorOf(const SceneObject& object) const;

    // The setters of these flags mark nothing.
    [[nodiscard]] bool isLocked() const { return m_flags.locked; }
    void setLocked(bool locked) { m_flags.locked = locked; }
    [[nodiscard]] bool isHiddenInGame() const { return m_flags.hiddenInGame; }
    void setHiddenInGame(bool hidden) { m_flags.hiddenInGame = hidden; }
    /// The same as an edit by the user.
    void switchInGame(bool shown);
    [[nodiscard]] bool isSizedByImage() const;
    [[nodiscard]] bool isHiddenInEditor() const { return m_flags.hiddenInEditor; }
    void setHiddenInEditor(bool hidden) { m_flags.hiddenInEditor = hidden; }
    [[nodiscard]] LockState getLockState() const { return m_flags.lockState; }
    /// Also of every descendant.
    void setLockState(LockState state);
    [[nodiscard]] bool isSelected() const { return m_selected; }
    void setSelected(bool selected) { m_selected = selected; }
    void clearChangedRecursively();

    /// Whether the object takes part in the synchronisation of layouts.
    [[nodiscard]] bool isSync() const;
    /// Whether it belongs to its layout alone, by itself or with something that holds it.
    [[nodiscard]] bool isLocal() const;

    /// 0 for a property that is missing or no number.
    [[nodiscard]] float floatValue(const QString& id) const { return value(id).toFloat(); }
    [[nodiscard]] float getX() const { return floatValue(QStringLiteral("x")); }
    [[nodiscard]] float getY() const { return floatValue(QStringLiteral("y")); }
    [[nodiscard]] float getZ() const { return floatValue(QStringLiteral("z")); }
    [[nodiscard]] float getW() const { return floatValue(QStringLiteral("w")); }
    [[nodiscard]] float getH() const { return floatValue(QStringLiteral("h")); }
    [[nodiscard]] float getAlpha() const { return floatValue(QStringLiteral("al")); }
    [[nodiscard]] float getAngle() const { return floatValue(QStringLiteral("ang")); }
    [[nodiscard]] float getScaleX() const { return floatValue(QStringLiteral("sx")); }
    [[nodiscard]] float getScaleY() const { return floatValue(QStringLiteral("sy")); }
    [[nodiscard]] float getFixedScaleX() const { return floatValue(QStringLiteral("fsx")); }
    [[nodiscard]] float getFixedScaleY() const { return floatValue(QStringLiteral("fsy")); }
    [[nodiscard]] bool hasAlpha() const { return !value(QStringLiteral("al")).isEmpty(); }
    [[nodiscard]] bool isUseVertex() const { return value(QStringLiteral("useVertex")) == QLatin1String("1"); }
    [[nodiscard]] bool isTiled() const { return tileMode() != 0; }
    [[nodiscard]] bool isTileRepeat() const { return tileMode() == kTileRepeat; }
    [[nodiscard]] bool isTileStretch() const { return tileMode() == kTileStretch; }
    /// The sum over the ancestors that carry their children; their rotation and scale are not applied.
    [[nodiscard]] float getGlobalX() const;
    [[nodiscard]] float getGlobalY() const;
    /// The same for the point from which the children's positions count.
    [[nodiscard]] float getContentX() const;
    [[nodiscard]] float getContentY() const;

    /// Records and marks the change, unless the property has that value already.
    void setFloatProperty(const QString& id, float value);
    void setX(float x) { setFloatProperty(QStringLiteral("x"), x); }
    void setY(float y) { setFloatProperty(QStringLiteral("y"), y); }
    void setZ(float z) { setFloatProperty(QStringLiteral("z"), z); }
    virtual void setW(float w) { setFloatProperty(QStringLiteral("w"), w); }
    virtual void setH(float h) { setFloatProperty(QStringLiteral("h"), h); }
    void setAngle(float degrees) { setFloatProperty(QStringLiteral("ang"), degrees); }
    void setGlobalPos(float x, float y);
    /// For an object that has come to another parent, which gave it a new position. What lies in it as if beside it
    /// comes along. Records and marks nothing.
    void bringLooseChildren(const TextPosition& formerPosition);

    [[nodiscard]] int getPivotX() const { return m_pivotX; }
    [[nodiscard]] int getPivotY() const { return m_pivotY; }
    void setPivotX(int x) { m_pivotX = x; }
    void setPivotY(int y) { m_pivotY = y; }

    /// The images of the main and the added list, by rising mode. Always up to date.
    [[nodiscard]] const std::vector<ImageEntry>& imageList() const;
    /// Takes size and pivot from the main image, and warns when that is missing. With `asEdit` a new size is recorded
    /// and marked; a reader passes false.
    void updateInAccordanceWithResource(bool asEdit = true);

    /// The same without a word or a mark; an object whose image is missing stays as it is. True when it has changed.
    bool followImage();
    /// Swaps all that goes with the type; this is how a type change is made, undone and redone.
    void exchangeTypeContent(TypeContent& content);

protected:
    SceneObject(ModelContext& context, ItemKind kind, int id, const QString& type, const QString& name);

    /// A new item of this class for `clone` to fill.
    [[nodiscard]] virtual std::unique_ptr<SceneObject> createAlike(int id) const;
    /// The value of "type" is a display name of the catalogue.
    void editProperty(int index, const QString& value) override;
    void listsChanged() override;

private:
    static constexpr int kTileRepeat = 1;
    static constexpr int kTileStretch = 2;

    struct Flags {
        bool locked = false;
        bool hiddenInGame = false;
        bool hiddenInEditor = false;
        LockState lockState = LockState::None;
    };

    [[nodiscard]] int tileMode() const { return value(QStringLiteral("tile")).toInt(); }
    void changeType(const QString& newType);
    void resetVertices(bool toRectangle);
    void mainImageChanged(const QString& value);
    bool adaptToImage(int imageId, bool asEdit);
    bool takeGeometry(const ImageGeometry& image, bool asEdit);

    SceneObject* m_parent = nullptr;
    Children m_children;
    mutable std::optional<std::vector<SceneObject*>> m_drawList;
    mutable std::optional<std::vector<ImageEntry>> m_imageList;
    quint64 m_birthmark;
    LinkedBirthmarks m_linkedBirthmarks;
    Flags m_flags;
    bool m_selected = false;
    int m_pivotX = 0;
    int m_pivotY = 0;
};

} // namespace tessarine::level
