/*
 * Converts level blocks to XML elements and back. Reading starts each block from its catalogue
 * definition and lays the attributes over it, while writing leaves out values that reading would
 * restore, so both directions depend on the same definitions. Blocks nest, and the recursion
 * passes down the list of kinds from the top, by which the definition of each level is looked up.
 * The whole-data functions add the optional wrapper element around the top blocks and take it off
 * again.
 */
#include "project/objects/LevelXml.h"

#include "project/model/levels/ObjectSalesmanager.h"
#include "project/model/levels/ObjectStat.h"

namespace tessarine::level {
namespace {

bool isWrittenEvenAsDefault(PropertyTypeCode code) {
    using enum PropertyTypeCode;
    return code == Bool || code == String || code == File || code == Script || code == HidCfg;
}

// For a known property with default "5", "5" is left out unless its type is in the list above, "7"
// is written, and an emptied value is written as an empty attribute. A property without a
// definition has no default to come back from, so it is written unless it is empty.
bool isWritten(const Property& pair, const PropertyDef* def) {
    // An emptied value is written when leaving it out would bring its default back.
    if (pair.value.isEmpty())
        return def && !def->value.isEmpty();
    return !def || pair.value != def->value || isWrittenEvenAsDefault(def->code);
}

} // namespace

LevelBlock readLevelBlock(const LevelData& data, const XmlElement& element, const QStringList& parentKinds) {
    const QStringList kinds = parentKinds + QStringList{element.name()};
    const PropertyDef& def = data.definition(kinds);
    LevelBlock block = LevelBlock::fromDefinition(
        element.name(), def, def.isDefined() ? data.traits().nameKeyBelow(parentKinds.size()) : QString());
    // This applies to a users group at the top level alone, since the whole path of kinds is
    // compared. It comes before the attributes are laid on, so that what the file says has the
    // last word.
    if (data.traits().editorCode == PropertyTypeCode::SalesmanagerEditor && kinds == QStringList{kUsersGroupKind})
        setUserGroupId(block, QStringLiteral("default_group"));

    for (const XmlElement::Attribute& attribute : element.attributes()) {
        // An attribute that matches no pair of the definition is appended, which keeps it for the
        // next write.
        if (!block.pairs.setValue(attribute.name, attribute.value))
            block.pairs.append({attribute.name, attribute.value});
    }
    for (const auto& child : element.children())
        block.children.push_back(readLevelBlock(data, *child, kinds));
    return block;
}

std::unique_ptr<XmlElement> writeLevelBlock(const LevelData& data, const LevelBlock& block, LevelXmlOptions options,
                                            const QStringList& parentKinds) {
    const QStringList kinds = parentKinds + QStringList{block.kind};
    const PropertyDef& def = data.definition(kinds);
    auto element = std::make_unique<XmlElement>(block.kind);
    for (const Property& pair : block.pairs) {
        if (pair.id == kEditorNameKey && options.forExport)
            continue;
        // A name that is left out, even an empty one, comes back as the definition's caption, whatever its default.
        const bool isName = def.isDefined() && pair.id == data.traits().nameKeyBelow(parentKinds.size());
        if (isName || isWritten(pair, def.children.find(pair.id)))
            element->setAttribute(pair.id, pair.value);
    }
    for (const LevelBlock& child : block.children)
        element->append(writeLevelBlock(data, child, options, kinds));
    return element;
}

void readLevelData(LevelData& data, const std::vector<const XmlElement*>& elements) {
    std::vector<LevelBlock> blocks;
    for (const XmlElement* element : elements) {
        // Where the traits name no wrapper, the wrapper name is empty and matches no element, so
        // each element is read as a block itself.
        if (element->name() != data.traits().wrapperElement) {
            blocks.push_back(readLevelBlock(data, *element));
            continue;
        }
        for (const auto& wrapped : element->children())
            blocks.push_back(readLevelBlock(data, *wrapped));
    }
    data.setBlocks(std::move(blocks), false);
    // This works on the data and not on the local list, so the blocks must have been handed over
    // first.
    initUserGroups(data);
}

XmlElement::Children writeLevelData(const LevelData& data, LevelXmlOptions options) {
    XmlElement::Children elements;
    XmlElement* wrapper = nullptr;
    // The wrapper is written even when there are no blocks. The plain pointer stays valid because
    // the list owns the element through a unique_ptr.
    if (!data.traits().wrapperElement.isEmpty())
        wrapper = elements.emplace_back(std::make_unique<XmlElement>(data.traits().wrapperElement)).get();
    for (const LevelBlock& block : data.blocks()) {
        // Statistics events are named by their own properties, so their editor names are never stored.
        const bool isEvent = data.traits().editorCode == PropertyTypeCode::EventsEditor && block.kind == kStatEventKind;
        // The option is passed on to nested blocks, so the parameters of an event lose their
        // editor names too.
        std::unique_ptr<XmlElement> element = writeLevelBlock(data, block, {.forExport = options.forExport || isEvent});
        if (wrapper)
            wrapper->append(std::move(element));
        else
            elements.push_back(std::move(element));
    }
    return elements;
}

} // namespace tessarine::level
