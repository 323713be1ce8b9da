/*
 * Holds the data that the items of a project have in common: a main and an added property list,
 * states and special data. An edit checks its input, records the change for the history, stores
 * it, marks the project as modified and emits signals, while the silent setters leave out the
 * history. The name exists twice, in m_name and in the main list, and methods that write one have
 * to keep the other in step. States and special data reach their scene and their definitions
 * through the object that owns them.
 */
#include "project/model/items/PropertyOwner.h"

#include "common/files/qt/Entries.h"
#include "common/files/qt/QtFiles.h"
#include "project/model/ModelEdit.h"
#include "project/model/OwnedLists.h"
#include "project/model/ProjectDocument.h"
#include "project/model/scans/PropertyWalk.h"
#include "project/model/types/NewBlock.h"

#include <algorithm>

namespace tessarine::level {
namespace {

const QString kFirstStateName = QStringLiteral("new_state");

// Counts up a number after the last underscore, or else adds one: "run" gives "run_1", "run_9"
// gives "run_10", and "run_b" gives "run_b_1". Leading zeros are lost, so "run_07" gives "run_8".
// The sum is made in 64 bits, so the largest int can still be raised.
QString nextStateName(const QString& name) {
    const int separator = name.lastIndexOf('_');
    bool numbered = false;
    const qint64 number = separator < 0 ? 0 : name.midRef(separator + 1).toInt(&numbered);
    return numbered ? name.left(separator + 1) + QString::number(number + 1) : name + "_1";
}

/// One past the block at `index`. A block without its end marker runs to the end of the list.
int blockLimit(const PropertyList& pairs, int index) {
    const int end = pairs.findBlockEnd(index);
    return end < 0 ? pairs.size() : end + 1;
}

} // namespace

PropertyOwner::PropertyOwner(ModelContext& context, ItemKind kind, int id, const QString& type, const QString& name)
    : m_context(context), m_kind(kind), m_id(id), m_type(type), m_name(name),
      m_properties(context.sets().getDefaultProperties(type)) {
    // The defaults of the type come first, and the name then replaces whatever they have for it.
    m_properties.setValue(nameProperty(), name);
}

PropertyOwner::~PropertyOwner() = default;

// Objects nest to any depth, whereas a folder takes only screens and so cannot hold another
// folder.
bool PropertyOwner::canAcceptTreeItem(ItemKind child) const {
    switch (m_kind) {
    case ItemKind::Layout:
        return child == ItemKind::Folder || child == ItemKind::Screen;
    case ItemKind::Folder:
        return child == ItemKind::Screen;
    case ItemKind::Screen:
        return child == ItemKind::Scene;
    case ItemKind::Scene:
    case ItemKind::Object:
        return child == ItemKind::Object;
    default:
        return false;
    }
}

QString PropertyOwner::iconName() const {
    return QStringLiteral("unknown");
}

// The result is a reference, so what it refers to has to outlive the call; hence the statics.
const QString& PropertyOwner::nameProperty() const {
    static const QString stateName = QStringLiteral("id");
    static const QString none;
    if (m_kind == ItemKind::SpecialData)
        return none;
    return m_kind == ItemKind::State ? stateName : kNameProperty;
}

// False means that the name is reserved. The present name gives true without a step in the
// history.
bool PropertyOwner::setName(const QString& name) {
    if (isNameReserved(name))
        return false;
    if (name != m_name) {
        setUsedPropertyValue(nameProperty(), name);
        // storeValue has done this already if the list has a name property. Without one, the call
        // above does nothing, and this line alone sets the name.
        m_name = name;
        setProjectModified();
    }
    return true;
}

// Writes both places of the name, with no history, mark or signal.
void PropertyOwner::setNameWithoutCheck(const QString& name) {
    m_name = name;
    m_properties.setValue(nameProperty(), name);
}

Scene* PropertyOwner::holdingScene() const {
    return m_ownerObject ? m_ownerObject->holdingScene() : nullptr;
}

void PropertyOwner::setProjectModified() {
    m_changed = true;
    const bool isPart = m_kind == ItemKind::State || m_kind == ItemKind::SpecialData;
    // A state or special data without an owner is still being built or has been taken out, so it
    // must not mark the project or announce itself.
    if (isPart && !m_ownerObject)
        return;
    if (Scene* scene = holdingScene())
        scene->flagChanged();
    m_context.document().setModified();
    emit m_context.itemChanged(this);
}

// An item without an owner uses the definitions of its own type. A part looks up the owner's type
// first and there the entry named by its own type. If either is unknown, the children of the
// undefined definition serve instead.
const PropertyDefList& PropertyOwner::definitions() const {
    const ObjectTypeDef* type = m_context.sets().getObjectTypeInfo(m_ownerObject ? m_ownerObject->m_type : m_type);
    if (type && !m_ownerObject)
        return type->properties;
    const PropertyDef* setup = type ? type->properties.find(m_type) : nullptr;
    return (setup ? *setup : undefinedDef()).children;
}

bool PropertyOwner::hasPropertyOfType(PropertyTypeCode code) const {
    DefinitionCursor cursor(definitions());
    for (int index = 0; index < m_properties.size(); ++index) {
        // The cursor gets the indexes in order and without gaps, as it moves along with the list.
        if (const PropertyDef* def = cursor.next(m_properties, index); def && def->code == code)
            return true;
    }
    return false;
}

void PropertyOwner::setProperties(PropertyList properties) {
    m_properties = std::move(properties);
    // A list without a name property leaves the former name in m_name.
    if (const int name = propertyIndex(nameProperty()); name >= 0)
        m_name = m_properties.at(name).value;
    listsChanged();
}

void PropertyOwner::setAddedProperties(PropertyList addedProperties) {
    m_addedProperties = std::move(addedProperties);
    listsChanged();
}

void PropertyOwner::setPropertyValueSilently(const QString& id, const QString& value) {
    if (!m_properties.setValue(id, value))
        return;
    if (id == nameProperty())
        m_name = value;
    listsChanged();
}

// For building an object: the name is not made unique, and nothing is recorded. Edits go through
// insertState.
void PropertyOwner::appendState(std::unique_ptr<ObjectState> state) {
    state->m_ownerObject = this;
    m_states.push_back(std::move(state));
}

void PropertyOwner::setSpecialData(std::unique_ptr<SpecialData> data) {
    m_specialData = std::move(data);
    if (m_specialData)
        m_specialData->m_ownerObject = this;
}

const UnknownXml& PropertyOwner::unknownXml() const {
    static const UnknownXml none;
    return m_unknownXml ? *m_unknownXml : none;
}

// Empty content is stored as null. The rest is constant, which lets copies of an item share it.
void PropertyOwner::setUnknownXml(UnknownXml unknown) {
    const bool empty = unknown.attributes.isEmpty() && unknown.children.empty();
    m_unknownXml = empty ? nullptr : std::make_shared<const UnknownXml>(std::move(unknown));
}

void PropertyOwner::changeProperty(int propertyIndex, const QString& propertyValue) {
    if (!m_properties.isValidIndex(propertyIndex))
        return;
    const Property& pair = m_properties.at(propertyIndex);
    // An equal value would leave an empty step in the history. A reserved name is dropped without
    // a word to the caller.
    if (pair.value == propertyValue || (pair.id == kNameProperty && isNameReserved(propertyValue)))
        return;
    // A copy, since the value may be one that the edit itself replaces.
    editProperty(propertyIndex, QString(propertyValue));
}

void PropertyOwner::changeProperty(const QString& propertyId, const QString& propertyValue) {
    changeProperty(propertyIndex(propertyId), propertyValue);
}

// Stores and shows a value without recording it or marking the project. A later changeProperty
// takes the previewed value for the old one, so a caller who wants undo to lead further back has
// to restore the former value first.
void PropertyOwner::previewValue(const QString& id, const QString& value) {
    const int index = propertyIndex(id);
    if (index < 0 || m_properties.at(index).value == value)
        return;
    storeValue(index, value);
    emit m_context.repaintNeeded();
}

bool PropertyOwner::isNameReserved(const QString& name) const {
    // A layout's files are named after it.
    const auto isTaken = [&](const auto& layout) {
        // The layout itself is left out, so "Main" can become "main", but not while another layout
        // has that name in any case.
        return layout.get() != this && layout->getName().compare(name, Qt::CaseInsensitive) == 0;
    };
    return (m_kind == ItemKind::Screen && name == kErrorScreenName) ||
           (m_kind == ItemKind::Layout &&
            (!isPortableName(name) || std::ranges::any_of(m_context.document().layouts(), isTaken)));
}

void PropertyOwner::editProperty(int index, const QString& value) {
    // Has to precede the storing, because it reads the old value from the list.
    recordValueChange(index, value);
    storeValue(index, value);
    setProjectModified();
    emit m_context.repaintNeeded();
}

// The common end of value changes in the main list: it keeps m_name in step and tells the views,
// but neither records nor marks.
void PropertyOwner::storeValue(int index, const QString& value) {
    m_properties[index].value = value;
    listsChanged();
    if (m_properties.at(index).id == nameProperty()) {
        m_name = value;
        emit m_context.nameChanged(this);
    }
    emit usedPropertyValueChanged(index, value);
}

void PropertyOwner::recordValueChange(int index, const QString& value) {
    const Property& pair = m_properties.at(index);
    if (pair.id != "x" && pair.id != "y") {
        m_context.record({this, ParamChanged{pair.id, pair.value, value}});
        return;
    }
    // A change of one coordinate is recorded as a move of both. Setting x from 10 to 25 with y at
    // 40 gives a move from 10, 40 to 25, 40.
    const TextPosition from{m_properties.value("x"), m_properties.value("y")};
    const TextPosition to = pair.id == "x" ? TextPosition{value, from.y} : TextPosition{from.x, value};
    m_context.record({this, ObjectMoved{from, to}});
}

void PropertyOwner::setUsedPropertyValue(const QString& id, const QString& value) {
    setUsedPropertyValue(propertyIndex(id), value);
}

// Records and stores, but leaves marking the project to the caller, as setName does.
void PropertyOwner::setUsedPropertyValue(int index, const QString& value) {
    if (!m_properties.isValidIndex(index))
        return;
    recordValueChange(index, value);
    storeValue(index, value);
}

void PropertyOwner::addedListEdited() {
    listsChanged();
    setProjectModified();
    emit addedPropertiesChanged();
}

void PropertyOwner::changeAddedProperty(int propertyIndex, const QString& propertyValue) {
    if (!m_addedProperties.isValidIndex(propertyIndex) || m_addedProperties.at(propertyIndex).value == propertyValue)
        return;
    // A copy, because the next line overwrites the value that the history needs.
    const Property old = m_addedProperties.at(propertyIndex);
    m_addedProperties[propertyIndex].value = propertyValue;
    m_context.record({this, AddedValueChanged{propertyIndex, old.id, old.value, propertyValue}});
    addedListEdited();
}

void PropertyOwner::changeAddedProperty(const QString& propertyId, const QString& propertyValue) {
    changeAddedProperty(m_addedProperties.propertyIndex(propertyId), propertyValue);
}

// Puts a new block at the top for a negative index, and otherwise right behind the block at that
// index: if that one runs from 3 to 6, the new one starts at 7. Gives its position, or -1 if the
// id is not defined as something to add.
int PropertyOwner::addProperty(const QString& propertyId, int propertyIndex) {
    const PropertyDef* def = definitions().find(propertyId);
    if (!def || def->code != PropertyTypeCode::Add)
        return -1;
    const int position = propertyIndex < 0 ? 0 : blockLimit(m_addedProperties, propertyIndex);
    insertProperties(position, newBlock(*def));
    return position;
}

void PropertyOwner::insertProperties(int propertyIndex, const PropertyList& block) {
    if (block.isEmpty())
        return;
    // An index outside the list means the end. The history gets the resolved position, not the one
    // passed in.
    const int position = m_addedProperties.isValidIndex(propertyIndex) ? propertyIndex : m_addedProperties.size();
    m_addedProperties.insertProperties(position, block);
    m_context.record({this, BlockAdded{position, block}});
    addedListEdited();
}

void PropertyOwner::deleteAddedProperty(int propertyIndex) {
    // Only the first entry of a block is accepted, so that a block goes as a whole and no lone
    // markers remain.
    if (!m_addedProperties.isValidIndex(propertyIndex) || m_addedProperties.at(propertyIndex).value != kBlockBegin)
        return;
    const auto first = m_addedProperties.cbegin();
    // Copied before the removal, which needs its size, and kept for the history.
    const PropertyList block(first + propertyIndex, first + blockLimit(m_addedProperties, propertyIndex));
    m_addedProperties.remove(propertyIndex, block.size());
    m_context.record({this, BlockDeleted{propertyIndex, block}});
    addedListEdited();
}

void PropertyOwner::setBlockContent(int propertyIndex, const PropertyList& content) {
    const PropertyList block = m_addedProperties.getPropertyBlock(propertyIndex);
    if (block.isEmpty())
        return;
    // Leaves out the two markers, which stay in the list. For a block of five entries at 4, the
    // three at 5 to 7 are replaced.
    const PropertyList old(block.begin() + 1, block.end() - 1);
    if (old == content)
        return;
    m_addedProperties.remove(propertyIndex + 1, old.size());
    m_addedProperties.insertProperties(propertyIndex + 1, content);
    m_context.record({this, BlockContentChanged{propertyIndex, block.first().id, old, content}});
    addedListEdited();
}

int PropertyOwner::indexOfState(const ObjectState* state) const {
    return indexOfOwned(m_states, state);
}

// With "idle" and "idle_1" present, "idle" becomes "idle_2". The comparison respects case.
QString PropertyOwner::createUniqueStateName(const QString& name) const {
    QString candidate = name;
    while (std::ranges::any_of(m_states, [&](const auto& state) { return state->getName() == candidate; }))
        candidate = nextStateName(candidate);
    return candidate;
}

ObjectState& PropertyOwner::addState() {
    return insertState(-1);
}

ObjectState& PropertyOwner::addState(std::unique_ptr<ObjectState> state) {
    return insertState(-1, std::move(state));
}

ObjectState& PropertyOwner::insertState(int index) {
    return insertState(index, std::make_unique<ObjectState>(m_context, kFirstStateName));
}

// Makes the name unique among the states, takes ownership, records the step and announces it. The
// reference stays good while the owner holds the state.
ObjectState& PropertyOwner::insertState(int index, std::unique_ptr<ObjectState> state) {
    QString name = createUniqueStateName(state->getName());
    const auto hadIt = [&](const auto& each) {
        return each->value(kFormerNames).split(',', Qt::SkipEmptyParts).contains(name);
    };
    // What players have saved means the state that had a name.
    while (std::ranges::any_of(m_states, hadIt))
        name = createUniqueStateName(nextStateName(name));
    // During a replay the state comes back under the name it had, so that later steps in the
    // history still fit.
    if (!m_context.isReplaying() && name != state->getName()) {
        state->setNameWithoutCheck(name);
        // It is the copy of one that keeps them.
        state->setPropertyValueSilently(kFormerNames, {});
    }
    state->m_ownerObject = this;
    ObjectState& inserted = insertOwned(m_states, index, std::move(state));
    // The index is looked up again, since the one passed in may be -1.
    m_context.record({this, StateAdded{&inserted, indexOfState(&inserted)}});
    setProjectModified();
    emit m_context.statesChanged(this);
    return inserted;
}

void PropertyOwner::deleteState(const ObjectState* state) {
    const int index = indexOfState(state);
    // The braces are evaluated from left to right, so the pointer is read before ownership passes
    // to the history. The index was likewise found while the state was still in the list.
    if (std::unique_ptr<ObjectState> taken = takeState(state))
        m_context.record({this, StateDeleted{taken.get(), index, std::move(taken)}});
}

// Hands the state to the caller and marks the project, but records nothing. Null if this object
// does not have the state.
std::unique_ptr<ObjectState> PropertyOwner::takeState(const ObjectState* state) {
    const int index = indexOfState(state);
    if (index < 0)
        return nullptr;
    std::unique_ptr<ObjectState> taken = takeOwned(m_states, index);
    taken->m_ownerObject = nullptr;
    setProjectModified();
    emit m_context.statesChanged(this);
    return taken;
}

void PropertyOwner::moveState(int from, int to) {
    const int count = static_cast<int>(m_states.size());
    if (from == to || std::min(from, to) < 0 || std::max(from, to) >= count)
        return;
    // The target index applies to the list after the removal: moving 0 to 2 in A, B, C, D gives B,
    // C, A, D, and moving 2 to 0 undoes it.
    insertOwned(m_states, to, takeOwned(m_states, from));
    m_context.record({this, StateMoved{from, to}});
    setProjectModified();
    emit m_context.statesChanged(this);
}

// Replaces the data but not the id or kind, and records nothing. The other has to be a different
// item, as the states here are cleared before its own are cloned.
void PropertyOwner::copyDataFrom(const PropertyOwner& other) {
    m_type = other.m_type;
    m_name = other.m_name;
    m_comment = other.m_comment;
    m_properties = other.m_properties;
    m_addedProperties = other.m_addedProperties;
    m_unknownXml = other.m_unknownXml;
    m_states.clear();
    for (const auto& state : other.m_states)
        appendState(state->clone());
    setSpecialData(other.m_specialData ? other.m_specialData->clone() : nullptr);
    listsChanged();
}

bool PropertyOwner::hasSameDataAs(const PropertyOwner& other) const {
    // Compares what the pointers hold. If either is null, the two are equal only when both are.
    const auto same = [](const auto& left, const auto& right) {
        return left && right ? left->hasSameDataAs(*right) : left == right;
    };
    // Ids and unknown XML do not count, but the order of the states does.
    return m_type == other.m_type && m_name == other.m_name && m_comment == other.m_comment &&
           m_properties == other.m_properties && addedProperties() == other.addedProperties() &&
           std::ranges::equal(m_states, other.m_states, same) && same(m_specialData, other.m_specialData);
}

// Swaps without history or signals, and then sets the owners on both sides, so that what has left
// no longer leads back to this object.
void PropertyOwner::exchangeStatesAndData(States& states, std::unique_ptr<SpecialData>& specialData) {
    m_states.swap(states);
    m_specialData.swap(specialData);
    for (const auto& state : m_states)
        state->m_ownerObject = this;
    for (const auto& state : states)
        state->m_ownerObject = nullptr;
    if (m_specialData)
        m_specialData->m_ownerObject = this;
    if (specialData)
        specialData->m_ownerObject = nullptr;
}

} // namespace tessarine::level
