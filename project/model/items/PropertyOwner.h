#pragma once

#include "common/formats/xml/XmlElement.h"
#include "project/model/ModelContext.h"
#include "project/model/PropertyList.h"

#include <QObject>

#include <memory>
#include <vector>

namespace tessarine::level {

class SpecialData;
class ObjectState;
class Scene;

inline const QString kNameProperty = QStringLiteral("nm");
/// Whether an object takes part in the synchronisation of layouts.
inline const QString kSyncProperty = QStringLiteral("sync");

enum class ItemKind { Layout = 1, Folder, Screen, Scene, Object, State, SpecialData };

enum class PropertyListKind { Main, Added };

/// What a file held for an item that this version does not know. It is only kept to be written back.
struct UnknownXml {
    PropertyList attributes;
    std::vector<std::shared_ptr<const XmlElement>> children;
};

/// The base of everything in a project that has properties: tree items, object states and special data.
/// Hold one that may go away by QPointer.
class PropertyOwner : public QObject {
    Q_OBJECT

public:
    using States = std::vector<std::unique_ptr<ObjectState>>;

    ~PropertyOwner() override;

    [[nodiscard]] ModelContext& context() const { return m_context; }
    [[nodiscard]] ItemKind kind() const { return m_kind; }
    [[nodiscard]] int id() const { return m_id; }
    /// The catalogue tag, or the setup key of a state or of special data.
    [[nodiscard]] const QString& type() const { return m_type; }
    /// Whether an item of that kind may lie directly under this one in the project tree.
    [[nodiscard]] bool canAcceptTreeItem(ItemKind child) const;
    /// The name of the item's icon in the shared set.
    [[nodiscard]] virtual QString iconName() const;

    [[nodiscard]] const QString& getName() const { return m_name; }
    /// Renames as an edit. False, and nothing changes, when the name is reserved.
    virtual bool setName(const QString& name);
    /// Sets the name and its property, and records and marks nothing.
    void setNameWithoutCheck(const QString& name);

    [[nodiscard]] const QString& getComment() const { return m_comment; }
    /// Marks nothing.
    void setComment(const QString& comment) { m_comment = comment; }

    /// The scene object that a state or special data belongs to; else null.
    [[nodiscard]] PropertyOwner* ownerObject() const { return m_ownerObject; }
    /// The scene that this item is or lies in; else null.
    [[nodiscard]] virtual Scene* holdingScene() const;

    /// Whether the item has unsaved edits. A scene's flag also stands for everything in it.
    [[nodiscard]] bool isChanged() const { return m_changed; }
    void setChanged(bool changed) { m_changed = changed; }
    /// Marks the change on this item, on the scene that holds it, on the screens of that scene and on the project.
    void setProjectModified();

    [[nodiscard]] const PropertyList& properties() const { return m_properties; }
    [[nodiscard]] QString value(const QString& id) const { return m_properties.value(id); }
    [[nodiscard]] bool containsProperty(const QString& id) const { return m_properties.containsProperty(id); }
    [[nodiscard]] int propertyIndex(const QString& id) const { return m_properties.propertyIndex(id); }
    /// The added blocks; for a state, its script; for special data, its special blocks.
    [[nodiscard]] virtual const PropertyList& addedProperties() const { return m_addedProperties; }

    /// The definitions that describe this item's pairs: those of its type, or for a state or special data those
    /// under its setup property in the type of its object. Empty when the catalogue has none.
    [[nodiscard]] const PropertyDefList& definitions() const;
    [[nodiscard]] bool hasPropertyOfType(PropertyTypeCode code) const;

    // For readers and for values that no user typed: these record, mark and emit nothing.
    void setProperties(PropertyList properties);
    /// Leaves the item without properties until `setProperties` gives them back.
    [[nodiscard]] PropertyList takeProperties() { return std::exchange(m_properties, {}); }
    virtual void setAddedProperties(PropertyList addedProperties);
    void setPropertyValueSilently(const QString& id, const QString& value);
    void appendState(std::unique_ptr<ObjectState> state);
    void setSpecialData(std::unique_ptr<SpecialData> data);
    [[nodiscard]] const UnknownXml& unknownXml() const;
    void setUnknownXml(UnknownXml unknown);

    /// An edit by the user: stores the value, reacts to it and marks the change. Nothing happens for a property that
    /// the item lacks or a value that it has already. Only scene objects record it.
    void changeProperty(int propertyIndex, const QString& propertyValue);
    void changeProperty(const QString& propertyId, const QString& propertyValue);

    /// Shows a value that is still being dragged, and records and marks nothing.
    void previewValue(const QString& id, const QString& value);

    /// An edit by the program: records it, stores the value and emits `usedPropertyValueChanged`, but neither reacts
    /// nor marks.
    void setUsedPropertyValue(const QString& id, const QString& value);
    void setUsedPropertyValue(int index, const QString& value);

    void changeAddedProperty(int propertyIndex, const QString& propertyValue);
    void changeAddedProperty(const QString& propertyId, const QString& propertyValue);
    /// Adds a block of an "add" definition, at the top or after the block that opens at `propertyIndex`. Returns where
    /// the new block opens, or -1 when there is no such definition.
    int addProperty(const QString& propertyId, int propertyIndex = -1);
    /// Inserts one whole block, such as a pasted one, so that it opens at `propertyIndex`.
    void insertProperties(int propertyIndex, const PropertyList& block);
    void deleteAddedProperty(int propertyIndex);
    /// Replaces the pairs between the markers of the block that opens at `propertyIndex`.
    void setBlockContent(int propertyIndex, const PropertyList& content);

    [[nodiscard]] const States& states() const { return m_states; }
    [[nodiscard]] int indexOfState(const ObjectState* state) const;
    [[nodiscard]] QString createUniqueStateName(const QString& name) const;
    /// These give the state a name that no other has. An index past the end appends.
    ObjectState& addState();
    ObjectState& addState(std::unique_ptr<ObjectState> state);
    ObjectState& insertState(int index);
    ObjectState& insertState(int index, std::unique_ptr<ObjectState> state);
    /// The state goes to the history.
    void deleteState(const ObjectState* state);
    /// The same without a record. Null for a state of another object.
    [[nodiscard]] std::unique_ptr<ObjectState> takeState(const ObjectState* state);
    void moveState(int from, int to);
    void moveStateLeft(int index) { moveState(index, index - 1); }
    void moveStateRight(int index) { moveState(index, index + 1); }

    /// Null unless the item is a special object.
    [[nodiscard]] SpecialData* specialData() const { return m_specialData.get(); }

signals:
    /// A value of the main list was written by an edit of any kind, or by its undoing.
    void usedPropertyValueChanged(int propertyIndex, const QString& propertyValue);
    /// The added list was edited in any way.
    void addedPropertiesChanged();

protected:
    /// Starts with the catalogue's default list of `type`.
    PropertyOwner(ModelContext& context, ItemKind kind, int id, const QString& type, const QString& name);

    /// The edit behind `changeProperty`, for an index inside the list and a value that differs.
    virtual void editProperty(int index, const QString& value);
    /// Whatever was derived from the lists is out of date.
    virtual void listsChanged() {}

    /// Stores the value, follows it with the name and emits `usedPropertyValueChanged`.
    void storeValue(int index, const QString& value);
    void recordValueChange(int index, const QString& value);
    /// Takes over copies of the type, name, comment, both lists, states and special data.
    void copyDataFrom(const PropertyOwner& other);
    [[nodiscard]] bool hasSameDataAs(const PropertyOwner& other) const;
    void setType(const QString& type) { m_type = type; }
    void setId(int id) { m_id = id; }
    void exchangeStatesAndData(States& states, std::unique_ptr<SpecialData>& specialData);

private:
    [[nodiscard]] const QString& nameProperty() const;
    [[nodiscard]] bool isNameReserved(const QString& name) const;
    void addedListEdited();

    ModelContext& m_context;
    ItemKind m_kind;
    int m_id;
    bool m_changed = false;
    QString m_type;
    QString m_name;
    QString m_comment;
    PropertyList m_properties;
    PropertyList m_addedProperties;
    States m_states;
    std::unique_ptr<SpecialData> m_specialData;
    PropertyOwner* m_ownerObject = nullptr;
    std::shared_ptr<const UnknownXml> m_unknownXml;
};

} // namespace tessarine::level
