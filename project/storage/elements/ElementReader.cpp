#include "project/storage/elements/ElementReader.h"

#include "project/model/ValueCodec.h"
#include "project/model/items/ObjectState.h"
#include "project/model/special/SpecialData.h"
#include "project/objects/SpecialXml.h"
#include "project/storage/elements/ElementNames.h"

namespace tessarine::level {

namespace {

/// How much deeper than its closing tag the lines of a comment stand.
constexpr int kCommentIndent = 8;

QString nameOf(const XmlElement& element, const QString& fallback) {
    const QString name = element.attribute(kNameProperty);
    return name.isEmpty() ? fallback : name;
}

QString readComment(const XmlElement& element) {
    const QStringList lines = element.text().split('\n');
    const int indent = kCommentIndent + (lines.last().trimmed().isEmpty() ? lines.last().size() : 0);
    QStringList comment;
    for (const QString& line : lines) {
        int start = 0;
        while (start < indent && start < line.size() && line[start] == ' ')
            ++start;
        if (!line.trimmed().isEmpty())
            comment << line.mid(start);
    }
    return comment.join('\n');
}

/// Reads what an object's links mean, in the order in which they are written.
void readLinkNotes(const XmlElement& element, LinkedBirthmarks& birthmarks) {
    for (const auto& [name, value] : element.attributes()) {
        // A view tells names of another length apart without a call.
        if (QStringView(name) != kLinkNote)
            continue;
        for (const QString& link : value.split(' '))
            birthmarks[link.section(':', 1).toInt()] << link.section(':', 0, 0).toULongLong(nullptr, 16);
    }
    for (const auto& child : element.children()) {
        if (child->name() != xml::kObject)
            readLinkNotes(*child, birthmarks);
    }
}

const PropertyDef* findBlockDef(const PropertyDefList& definitions, const QString& tag) {
    const PropertyDef* def = definitions.find(tag);
    return def && def->code == PropertyTypeCode::Add ? def : nullptr;
}

void appendDefinedPairs(PropertyList& pairs, const XmlElement& element, const PropertyDefList& definitions) {
    for (const PropertyDef& def : definitions) {
        if (def.code == PropertyTypeCode::Group)
            appendDefinedPairs(pairs, element, def.children);
        else if (def.code != PropertyTypeCode::Add && element.hasAttribute(def.id))
            pairs.append({def.id, element.attribute(def.id)});
    }
}

/// `def` is null for a block that the catalogue does not know.
void appendBlock(PropertyList& pairs, const XmlElement& element, const PropertyDef* def) {
    const PropertyDefList& definitions = (def ? *def : undefinedDef()).children;
    pairs.append({element.name(), kBlockBegin});
    appendDefinedPairs(pairs, element, definitions);
    for (const auto& [name, value] : element.attributes()) {
        if (!definitions.find(name) && name != kLinkNote)
            pairs.append({name, value});
    }
    for (const auto& child : element.children())
        appendBlock(pairs, *child, findBlockDef(definitions, child->name()));
    pairs.append({element.name(), kBlockEnd});
}

/// Where `id` stands in the list, or -1. The search goes round from `start`.
int findFrom(const PropertyList& pairs, int start, QStringView id) {
    for (const auto& [first, end] : {std::pair(start, pairs.size()), std::pair(0, start)}) {
        for (int index = first; index < end; ++index) {
            if (pairs[index].id == id)
                return index;
        }
    }
    return -1;
}

/// Reads what every kind of item has. `takeAttribute` and `takeChild` answer true for what the caller reads itself.
template <typename TakeAttribute, typename TakeChild>
void loadItem(PropertyOwner& item, const XmlElement& element, TakeAttribute takeAttribute, TakeChild takeChild) {
    const PropertyDefList& definitions = item.definitions();
    UnknownXml unknown;
    PropertyList properties = item.takeProperties();
    int nextIndex = 0;
    int nextDefinition = 0;
    for (const auto& [name, value] : element.attributes()) {
        if (QStringView(name) == xml::kId || QStringView(name) == kLinkNote || takeAttribute(name, value))
            continue;
        // A file has its attributes in the order of the properties.
        const int index = findFrom(properties, nextIndex, name);
        const PropertyDef* def = index < 0 ? nullptr : definitions.findNext(properties.at(index).id, nextDefinition);
        if (index < 0 || (def && !xml::holdsValue(*def))) {
            unknown.attributes.append({name, value});
            continue;
        }
        nextIndex = index + 1;
        if (properties.at(index).value != value)
            properties[index].value = value;
    }
    item.setProperties(std::move(properties));

    PropertyList added;
    QString comment;
    for (const auto& child : element.children()) {
        const PropertyDef* def = findBlockDef(definitions, child->name());
        if (child->name() == xml::kComment)
            comment = readComment(*child);
        // A command that this version does not know keeps its place in the script.
        else if (def || item.kind() == ItemKind::State)
            appendBlock(added, *child, def);
        else if (!takeChild(*child))
            unknown.children.push_back(child->clone());
    }
    item.setAddedProperties(std::move(added));
    item.setComment(comment);
    item.setUnknownXml(std::move(unknown));
}

} // namespace

std::unique_ptr<SceneObject> ElementReader::readObject(const XmlElement& element) {
    const QString type = element.attribute(xml::kType);
    auto object = std::make_unique<SceneObject>(m_context, element.intAttribute(xml::kId),
                                                m_context.sets().getObjectTypeInfo(type) ? type : kErrorObjectType,
                                                nameOf(element, QStringLiteral("scene_object")));
    loadObjectElement(*object, element);
    object->updateInAccordanceWithResource(false);
    return object;
}

std::unique_ptr<Scene> ElementReader::readScene(const XmlElement& element) {
    auto scene = std::make_unique<Scene>(m_context, element.intAttribute(xml::kId), nameOf(element, "scene"));
    loadObjectElement(*scene, element);
    scene->centrePivot();
    return scene;
}

void ElementReader::rereadScene(Scene& scene, const XmlElement& element) {
    const std::unique_ptr<Scene> fresh = readScene(element);
    QVector<SceneObject*> objects;
    scene.collectObjects(objects);
    QSet<quint64> hidden;
    for (const SceneObject* object : objects) {
        if (object->isHiddenInEditor())
            hidden << object->birthmark();
    }

    scene.copyContentFrom(*fresh);
    scene.setUnknownXml(fresh->unknownXml());
    scene.setLocked(fresh->isLocked());
    scene.setHiddenInGame(fresh->isHiddenInGame());
    scene.exchangeChildren(fresh->exchangeChildren({}));
    scene.setLockState(scene.getLockState());
    scene.clearChangedRecursively();

    // What the user has hidden in the editor is in no file.
    objects.clear();
    scene.collectObjects(objects);
    for (SceneObject* object : objects)
        object->setHiddenInEditor(hidden.contains(object->birthmark()));
}

PropertyList ElementReader::meaningsOfMissing(const SceneObject& fresh) {
    const auto known = m_meaningsOfMissing.constFind(fresh.type());
    if (known != m_meaningsOfMissing.constEnd())
        return *known;
    PropertyList meanings;
    for (const Property& pair : m_context.sets().getDefaultProperties(fresh.type())) {
        const PropertyDef* def = isGroupId(pair.id) ? nullptr : fresh.definitions().find(pair.id);
        if (def && def->value != pair.value)
            meanings.append({def->id, def->value});
    }
    return m_meaningsOfMissing[fresh.type()] = meanings;
}

void ElementReader::loadObjectElement(SceneObject& object, const XmlElement& element) {
    m_idsMet.push_back({object.getName(), object.id()});
    const auto takeAttribute = [&](QStringView name, const QString& value) {
        if (name == xml::kLock)
            object.setLocked(value == QLatin1String("1"));
        else if (name == xml::kVisible)
            object.setHiddenInGame(value == QLatin1String("0"));
        else if (name == xml::kPivotX)
            object.setPivotX(value.toInt());
        else if (name == xml::kPivotY)
            object.setPivotY(value.toInt());
        else
            return name == kNameProperty || name == xml::kBirthmark ||
                   (name == xml::kType && object.kind() == ItemKind::Object);
        return true;
    };
    object.setBirthmark(birthmarkOf(element));
    LinkedBirthmarks linked;
    readLinkNotes(element, linked);
    object.setLinkedBirthmarks(linked);
    std::vector<const XmlElement*> levelElements;
    const auto takeChild = [&](const XmlElement& child) {
        if (child.name() == xml::kObject)
            object.addChild(readObject(child), false);
        else if (child.name() == xml::kState)
            loadState(object, child);
        else if (object.specialData())
            levelElements.push_back(&child);
        else
            return false;
        return true;
    };
    for (const Property& meaning : meaningsOfMissing(object))
        object.setPropertyValueSilently(meaning.id, meaning.value);
    loadItem(object, element, takeAttribute, takeChild);
    if (object.specialData())
        readSpecialData(*object.specialData(), levelElements);

    if (object.type() == kErrorObjectType) {
        UnknownXml unknown = object.unknownXml();
        unknown.attributes.prepend({xml::kType, element.attribute(xml::kType)});
        object.setUnknownXml(std::move(unknown));
    }
}

void ElementReader::loadState(SceneObject& object, const XmlElement& element) {
    // A state finds its definitions through its object.
    object.appendState(std::make_unique<ObjectState>(m_context, element.attribute(xml::kId)));
    const auto takeNothing = [](const auto&...) { return false; };
    loadItem(*object.states().back(), element, takeNothing, takeNothing);
}

Screen& ElementReader::readScreen(Layout& layout, const XmlElement& element) {
    Screen& screen =
        layout.addScreen(std::make_unique<Screen>(layout, element.intAttribute(xml::kId), nameOf(element, "screen")));
    screen.setBirthmark(birthmarkOf(element));
    loadScreenElement(screen, element);
    return screen;
}

void ElementReader::rereadScreen(Screen& screen, const XmlElement& element) {
    const QString name = nameOf(element, "screen");
    screen.setProperties(Screen(screen.layout(), screen.id(), name).properties());
    screen.setNameWithoutCheck(name);
    loadScreenElement(screen, element);
}

void ElementReader::loadScreenElement(Screen& screen, const XmlElement& element) {
    m_idsMet.push_back({screen.getName(), screen.id()});
    const auto takeAttribute = [](QStringView name, const QString&) {
        return name == kNameProperty || name == xml::kLock || name == xml::kBirthmark;
    };
    const auto takeChild = [](const XmlElement& child) {
        return QStringList{kSceneType, xml::kNextScreens, xml::kImages, xml::kFonts}.contains(child.name());
    };
    loadItem(screen, element, takeAttribute, takeChild);
    screen.setLocked(element.intAttribute(xml::kLock) == 1);

    QList<Scene*> scenes;
    for (const int id : sceneIdsOf(element)) {
        if (Scene* scene = screen.layout().getSceneById(id))
            scenes << scene;
    }
    screen.setScenes(scenes);

    const XmlElement* preload = element.child(xml::kNextScreens);
    screen.setPreloadIds(idListFromText(preload ? preload->attribute(xml::kIds) : QString()));
    screen.setPreloadIdsOff(idListFromText(preload ? preload->attribute(xml::kIdsOff) : QString()));
    screen.setChanged(false);
}

quint64 ElementReader::birthmarkOf(const XmlElement& itemElement) {
    const QString id = itemElement.attribute(xml::kId);
    const QStringList parts = itemElement.attribute(xml::kBirthmark).split(':');
    // A program that does not know it copies it to the objects that it copies.
    return (parts.last() == id ? parts.first().toULongLong(nullptr, 16) : static_cast<quint32>(id.toInt()));
}

QList<int> ElementReader::sceneIdsOf(const XmlElement& screenElement) {
    QList<int> ids;
    for (const XmlElement* scene : screenElement.children(kSceneType))
        ids << scene->intAttribute(xml::kId);
    return ids;
}

} // namespace tessarine::level
