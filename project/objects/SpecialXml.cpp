/*
 * Converts special blocks to XML elements and back, and on request notes in each element which
 * objects its links mean. Reading lays the attributes of an element over the defaults of its kind,
 * and writing leaves out what those defaults would restore, so both need the same catalogue. The
 * recursion carries the path of kinds, which selects the definition at each depth. One LinkNotes
 * object is shared by the whole write, so it is filled and emptied element by element in a fixed
 * order.
 */
#include "project/objects/SpecialXml.h"

#include "project/model/special/ObjectSalesmanager.h"
#include "project/model/special/ObjectStat.h"

namespace tessarine::level {
namespace {

// Values of these types are stored even when they equal the default, so a later change of that
// default does not alter them.
bool isWrittenEvenAsDefault(PropertyTypeCode code) {
    using enum PropertyTypeCode;
    return code == Bool || code == String || code == File || code == Script || code == HidCfg;
}

// With default "1", a value of "1" may be left out but an emptied one is stored as an empty
// attribute. With an empty default, an empty value needs no attribute.
bool isWritten(const Property& pair, const PropertyDef* def) {
    // An emptied value is written when leaving it out would bring its default back.
    if (pair.value.isEmpty())
        return def && !def->value.isEmpty();
    return !def || pair.value != def->value || isWrittenEvenAsDefault(def->code);
}

} // namespace

SpecialBlock readSpecialBlock(const SpecialData& data, const XmlElement& element, const QStringList& parentKinds) {
    const QStringList kinds = parentKinds + QStringList{element.name()};
    const PropertyDef& def = data.definition(kinds);
    SpecialBlock block = SpecialBlock::fromDefinition(
        element.name(), def, def.isDefined() ? data.traits().nameKeyBelow(parentKinds.size()) : QString());
    if (data.traits().editorCode == PropertyTypeCode::SalesmanagerEditor && kinds == QStringList{kUsersGroupKind})
        setUserGroupId(block, QStringLiteral("default_group"));

    for (const XmlElement::Attribute& attribute : element.attributes()) {
        // The link note describes the other attributes and is no property, so it must not become a
        // pair; otherwise it would be written back later as if it were one.
        if (attribute.name != kLinkNote && !block.pairs.setValue(attribute.name, attribute.value))
            block.pairs.append({attribute.name, attribute.value});
    }
    for (const auto& child : element.children())
        block.children.push_back(readSpecialBlock(data, *child, kinds));
    return block;
}

std::unique_ptr<XmlElement> writeSpecialBlock(const SpecialData& data, const SpecialBlock& block,
                                              SpecialXmlOptions options, const QStringList& parentKinds) {
    const QStringList kinds = parentKinds + QStringList{block.kind};
    const PropertyDef& def = data.definition(kinds);
    auto element = std::make_unique<XmlElement>(block.kind);
    for (const Property& pair : block.pairs) {
        if (pair.id == kEditorNameKey && options.forExport)
            continue;
        // A name that is left out, even an empty one, comes back as the definition's caption, whatever its default.
        const bool isName = def.isDefined() && pair.id == data.traits().nameKeyBelow(parentKinds.size());
        // The search also covers properties inside groups, whose values lie in the same flat list
        // of pairs.
        const PropertyDef* valueDef = def.children.find(pair.id);
        if (!isName && !isWritten(pair, valueDef))
            continue;
        element->setAttribute(pair.id, pair.value);
        // This comes after the check above, so a link that is left out as a default gets no note.
        // A property unknown to the catalogue passes null and is not taken for a link.
        if (options.links)
            options.links->add(valueDef, pair.value);
    }
    // The note must be taken before the children are written. They use the same LinkNotes, so the
    // links of this block would otherwise end up in the note of its first child.
    if (const QString note = options.links ? options.links->take() : QString(); !note.isEmpty())
        element->setAttribute(kLinkNote, note);
    for (const SpecialBlock& child : block.children)
        element->append(writeSpecialBlock(data, child, options, kinds));
    return element;
}

void readSpecialData(SpecialData& data, const std::vector<const XmlElement*>& elements) {
    std::vector<SpecialBlock> blocks;
    for (const XmlElement* element : elements) {
        // Without a wrapper name in the traits, no element matches it, and each one is read as a
        // block.
        if (element->name() != data.traits().wrapperElement) {
            blocks.push_back(readSpecialBlock(data, *element));
            continue;
        }
        for (const auto& wrapped : element->children())
            blocks.push_back(readSpecialBlock(data, *wrapped));
    }
    data.setBlocks(std::move(blocks), false);
    // The groups are completed in the data itself, so this has to follow setBlocks.
    initUserGroups(data);
}

XmlElement::Children writeSpecialData(const SpecialData& data, SpecialXmlOptions options) {
    XmlElement::Children elements;
    XmlElement* wrapper = nullptr;
    // A wrapper is created even for data without blocks. It is owned by the list, and `wrapper`
    // only points to it.
    if (!data.traits().wrapperElement.isEmpty())
        wrapper = elements.emplace_back(std::make_unique<XmlElement>(data.traits().wrapperElement)).get();
    for (const SpecialBlock& block : data.blocks()) {
        // Statistics events are named by their own properties, so their editor names are never stored.
        const bool isEvent = data.traits().editorCode == PropertyTypeCode::EventsEditor && block.kind == kStatEventKind;
        // A fresh set of options limits the forced export to this event and the blocks within it;
        // the link notes are passed along in both cases.
        std::unique_ptr<XmlElement> element =
            writeSpecialBlock(data, block, {.forExport = options.forExport || isEvent, .links = options.links});
        if (wrapper)
            wrapper->append(std::move(element));
        else
            elements.push_back(std::move(element));
    }
    return elements;
}

} // namespace tessarine::level
