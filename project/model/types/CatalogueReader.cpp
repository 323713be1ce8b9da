/*
 * Turns catalogue XML into the type definitions, default pairs and setup lists of a Catalogue.
 * Each section is read type by type, and the properties of a type recursively, so that definitions
 * and default pairs grow side by side. A property that cannot be read passes false up through the
 * recursion. Pointers to the elements of types already read are kept for inheritance through
 * parentobj, so the XML must outlive the reading.
 */
#include "project/model/types/CatalogueReader.h"

#include "project/model/Messages.h"
#include "project/model/types/NewBlock.h"

#include <QSet>

namespace tessarine::level {
namespace {

ScaleAxis scTypeFromString(const QString& text) {
    if (text == "x")
        return ScaleAxis::X;
    return text == "y" ? ScaleAxis::Y : ScaleAxis::None;
}

// Fills in all but the children, which readProperty adds. Anything other than "0" makes dis true,
// and newBlock leaves such members out; selection and single need exactly "m" and "1".
PropertyDef definitionOf(const XmlElement& element, PropertyTypeCode code) {
    return {.code = code,
            .id = element.attribute("id"),
            .name = element.attribute("name"),
            .value = element.attribute("value"),
            .start = element.attribute("start"),
            .min = element.attribute("min"),
            .max = element.attribute("max"),
            .cTrue = element.attribute("c_true"),
            .cFalse = element.attribute("c_false"),
            .hint = element.attribute("hint"),
            .label = element.attribute("label"),
            .mode = element.intAttribute("mode"),
            .scType = scTypeFromString(element.attribute("sc_type")),
            .selection = element.attribute("selection") == "m",
            .dis = element.attribute("dis") != "0",
            .regexp = element.attribute("regexp"),
            .rel = element.attribute("rel"),
            .encrypt = element.intAttribute("encrypt") != 0,
            .colname = element.attribute("colname"),
            .accuracy = element.intAttribute("accuracy"),
            .single = element.attribute("single") == "1"};
}

// Must run before the catalogue's properties are read, so that "type" comes first in both lists. A
// catalogue property with the id "type" then counts as a duplicate.
void addBuiltInTypeProperty(const QString& purpose, ObjectTypeDef& type, PropertyList& defaults) {
    type.properties.append({.code = PropertyTypeCode::ObjectType,
                            .id = "type",
                            .name = "тип",
                            .hint = purpose.isEmpty() ? "Тип объекта сцены" : purpose,
                            .selection = type.selection == "m"});
    defaults.append(Property{"type", {}});
}

/// What a new object begins with where a missing property stands for something else, and its first blocks.
void readStart(const XmlElement& start, const PropertyDefList& definitions, PropertyList& values,
               PropertyList& blocks) {
    for (const auto& [id, value] : start.attributes())
        values.setValue(id, value);
    for (const auto& block : start.children()) {
        // The search goes through groups but not into the children of other properties, so a block
        // is named by an id that the type has directly or in a group.
        const PropertyDef* def = definitions.find(block->name());
        PropertyList fresh = def ? newBlock(*def) : PropertyList();
        for (const auto& [id, value] : block->attributes())
            fresh.setValue(id, value);
        blocks += fresh;
    }
}

// Groups are entered but their own ids are not compared. Children of other properties are not
// visited, so an id may recur inside an "add". An id that occurs three times is listed twice.
void collectDuplicateIds(const PropertyDefList& definitions, QSet<QString>& seen, QStringList& doubles) {
    for (const PropertyDef& def : definitions) {
        if (def.code == PropertyTypeCode::Group)
            collectDuplicateIds(def.children, seen, doubles);
        else if (seen.contains(def.id))
            doubles.append(def.id);
        else
            seen.insert(def.id);
    }
}

} // namespace

// Does nothing without a list, so callers need not ask whether they are inside an "add".
void CatalogueReader::Defaults::append(const Property& pair) const {
    if (list && !(withoutRepeats && list->contains(pair)))
        list->append(pair);
}

bool CatalogueReader::readTypes(const XmlElement& types) {
    bool ok = true;
    for (const QString name : {"objects", "stages", "screens", "folders", "layouts"}) {
        const XmlElement* section = types.child(name);
        ok &= section && readObjects(*section, name == "objects");
    }
    // The call stands before ok so that the error type is added even after a section has failed;
    // loadTypes may keep such a partial catalogue.
    return addErrorObject() && ok;
}

bool CatalogueReader::readObjects(const XmlElement& section, bool areSceneObjects) {
    for (const auto& element : section.children()) {
        if (!readType(*element, areSceneObjects))
            return false;
    }
    return true;
}

bool CatalogueReader::readType(const XmlElement& element, bool isSceneObject) {
    const QString& tag = element.name();
    ObjectTypeDef type{.name = element.attribute("name"),
                       .group = element.attribute("group"),
                       .selection = element.attribute("selection") == "m" ? "m" : "s",
                       .parentobj = element.attribute("parentobj"),
                       .single = element.attribute("single") == "1",
                       .saved = element.attribute("saved") == "1"};
    PropertyList defaults;
    // Group ids need to differ only within a type. Inherited groups and the type's own are
    // numbered by the same counter, so they do not clash here.
    m_groupCounter = 0;
    m_typeElements[type.name] = &element;
    if (isSceneObject) {
        addBuiltInTypeProperty(element.attribute("hint"), type, defaults);
        m_catalogue.objectTypes.append({tag, type.name, type.group, type.selection, type.single});
    }

    extendEarlierChildren(element, type.name);
    const XmlElement* parent =
        m_catalogue.types.contains(type.parentobj) ? m_typeElements.value(type.parentobj) : nullptr;
    if (parent)
        readProperties(*parent, type.properties, {&defaults});
    if (!readProperties(element, type.properties, {&defaults}))
        return false;

    // Inherited properties are already in the list, so a type cannot define an id of its parent
    // again.
    QSet<QString> seen;
    QStringList doubles;
    collectDuplicateIds(type.properties, seen, doubles);
    if (!doubles.isEmpty()) {
        showError(m_prompts, message(Message::DoublePropertyId) + type.name + "\n  " + doubles.join("  "));
        return false;
    }

    // Needs the finished definitions to look up blocks, and the finished defaults, whose values it
    // sets.
    if (const XmlElement* start = element.child("start"))
        readStart(*start, type.properties, defaults, m_catalogue.setupLists[firstBlocksKey(tag)]);
    if (!type.parentobj.isEmpty() && !m_childTypes.contains(type.name))
        m_childTypes.insert(type.name, tag);
    // The type is moved away here, so whatever needs its name or properties has to come earlier.
    m_catalogue.types[tag] = std::move(type);
    m_catalogue.defaultLists[tag] = defaults;
    return true;
}

// Serves children that were read before their parent. The parent's definitions are appended after
// the child's own, while readType puts those of a parent already read in front.
void CatalogueReader::extendEarlierChildren(const XmlElement& element, const QString& name) {
    for (auto child = m_childTypes.cbegin(); child != m_childTypes.cend(); ++child) {
        ObjectTypeDef& childType = m_catalogue.types[child.value()];
        if (childType.parentobj == name)
            readProperties(element, childType.properties, {&m_catalogue.defaultLists[child.key()]});
    }
}

bool CatalogueReader::readProperties(const XmlElement& parent, PropertyDefList& definitions, Defaults defaults) {
    for (const XmlElement* element : parent.children("property")) {
        if (!readProperty(*element, definitions, defaults))
            return false;
    }
    return true;
}

// Reads one property with everything nested in it. The definition goes to definitions, the pairs
// to the list in defaults or, for what lies in a special editor, to a setup list.
bool CatalogueReader::readProperty(const XmlElement& element, PropertyDefList& definitions, Defaults defaults) {
    const std::optional<PropertyTypeCode> code = typeCodeOf(element.attribute("type"));
    if (!code) {
        showError(m_prompts, message(Message::PropertyTypeNotFound) + element.attribute("name"));
        return false;
    }

    PropertyDef def = definitionOf(element, *code);
    const bool isGroup = code == PropertyTypeCode::Group;
    // Counted before the children are read: the first group of a type that inherits nothing is
    // _G_1, and a group inside it _G_2.
    if (isGroup)
        def.id = QStringLiteral("_G_%1").arg(++m_groupCounter);

    Defaults nested = defaults;
    // Neither the "add" nor its children give a default pair, yet the children are still defined,
    // because newBlock builds a block from them.
    if (code == PropertyTypeCode::Add) {
        nested = {};
    } else {
        defaults.append({def.id, isGroup ? kBlockBegin : def.value});
        // The editor's own pair stays in the current list, while its children's pairs go to the
        // list of its setup key. Inside an "add" there is no list, so no setup list is filled
        // either.
        if (isSpecialEditor(*code) && defaults.list) {
            nested = {&m_catalogue.setupLists[setupKeyOf(*code)],
                      code == PropertyTypeCode::StatesEditor || code == PropertyTypeCode::SalesmanagerEditor};
        }
    }
    // Stands between the two markers, so that a group's pairs come out as begin marker, members,
    // end marker.
    if (!readProperties(element, def.children, nested))
        return false;
    if (isGroup)
        defaults.append({def.id, kBlockEnd});
    // Comes after the children are read, because append indexes the members of a group at once and
    // would miss later ones.
    definitions.append(std::move(def));
    return true;
}

// Builds the element in memory and sends it through readType, so the error type gets definitions,
// defaults and an entry in objectTypes like any scene object.
bool CatalogueReader::addErrorObject() {
    XmlElement type(kErrorObjectType);
    type.setAttribute("name", "ErrorObject");
    XmlElement& name = type.append("property");
    name.setAttribute("name", "имя");
    name.setAttribute("type", "string");
    name.setAttribute("regexp", "^([A-Za-z0-9_-+]+)$");
    name.setAttribute("id", "nm");
    name.setAttribute("hint", "Имя объекта в дереве проекта. Может быть произвольным.");
    const bool ok = readType(type, true);
    // The map now points to the local element above, which ends with this method, and into the
    // caller's document.
    m_typeElements.clear();
    return ok;
}

} // namespace tessarine::level
