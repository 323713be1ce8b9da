/*
 * Turns a project's layouts, folders and resource locations into XML elements and back. Reading a
 * layout entry or an outermost folder stores the attributes with unlisted names in the item
 * itself, and writing adds them after the known ones, so they survive a load and a save. The
 * folder tree is read recursively but comes out one level deep, and a folder is written with
 * nothing but screen references inside.
 */
#include "project/storage/elements/ProjectXml.h"

#include "common/formats/xml/BaseLocation.h"
#include "common/formats/xml/XmlText.h"
#include "project/storage/elements/ElementNames.h"

namespace tessarine::level {

namespace {

// Replaces what the item kept before, even when nothing is unknown. `known` has to name each
// attribute that the matching writer sets: one left out would be kept with its old value and
// written again after the fresh one.
void keepUnknownAttributes(PropertyOwner& item, const XmlElement& element, const QStringList& known) {
    UnknownXml unknown;
    for (const auto& [name, value] : element.attributes()) {
        if (!known.contains(name))
            unknown.attributes.append({name, value});
    }
    item.setUnknownXml(std::move(unknown));
}

void writeUnknownAttributes(const PropertyOwner& item, XmlElement& element) {
    for (const Property& pair : item.unknownXml().attributes)
        element.setAttribute(pair.id, pair.value);
}

// `folder` is null at the top level, where a screen belongs to no folder. With screen 10 and an
// inner folder holding screen 11 inside folder 1, both screens are inserted into folder 1. Tags
// are compared in lower case, and rows with another tag are skipped.
void loadRows(ModelContext& context, FolderTree& tree, const XmlElement& parent, ProjectFolder* folder) {
    for (const auto& row : parent.children()) {
        const QString tag = row->name().toLower();
        if (tag == kScreenType) {
            tree.insertScreen(row->intAttribute(xml::kId), folder);
        } else if (tag == kFolderTag && folder) {
            // Passing the outer folder on is what flattens the tree: the inner folder's id, name
            // and other attributes are not read.
            loadRows(context, tree, *row, folder);
        } else if (tag == kFolderTag) {
            // A folder without an id gets kNoId. It goes into the tree before its rows are read,
            // since they are inserted by a pointer to it.
            ProjectFolder& added = tree.insertFolder(std::make_unique<ProjectFolder>(
                context, row->intAttribute(xml::kId, kNoId), row->attribute(kNameProperty)));
            keepUnknownAttributes(added, *row, {xml::kId, kNameProperty});
            loadRows(context, tree, *row, &added);
        }
    }
}

} // namespace

QByteArray toProjectXml(const XmlElement& root) {
    return toXml(root, {.standaloneNo = true});
}

void writeLocation(XmlElement& element, const QString& baseName, const QString& relativeFolder) {
    element.setAttribute("base_name", baseName);
    element.setAttribute("path", relativeFolder);
    element.setAttribute("rp", 1);
}

Result<ResourceLocation> readLocation(const XmlElement& element, const QString& projectFolder) {
    const Result<BaseLocation> base = readBaseLocation(element, projectFolder);
    if (!base)
        return base.failure();
    return ResourceLocation{base->folder, base->baseName};
}

std::unique_ptr<Layout> readLayoutEntry(ModelContext& context, const XmlElement& entry) {
    const LayoutVariant variant{entry.intAttribute("ltid"), entry.intAttribute("mtid"), entry.intAttribute("dtid"),
                                entry.attribute("w").toFloat(), entry.attribute("h").toFloat()};
    auto layout = std::make_unique<Layout>(context, entry.attribute(kNameProperty), variant);
    layout->setFileName(entry.attribute("file"));
    // The id counts as known although it is not read here, so it is not carried along as an
    // unknown attribute.
    keepUnknownAttributes(*layout, entry, {xml::kId, "ltid", "mtid", "dtid", "w", "h", kNameProperty, "file"});
    return layout;
}

void writeLayoutEntry(XmlElement& entry, const Layout& layout, const QString& fileName) {
    const LayoutVariant& variant = layout.variant();
    entry.setAttribute("ltid", variant.layoutTypeId);
    entry.setAttribute("mtid", variant.marketTypeId);
    entry.setAttribute("dtid", variant.distributionTypeId);
    // The entry gets whole numbers while the reader takes floats, so a fraction of a size does not
    // outlast a save and a load.
    entry.setAttribute("w", truncateToInt(variant.width));
    entry.setAttribute("h", truncateToInt(variant.height));
    entry.setAttribute(kNameProperty, layout.getName());
    entry.setAttribute("file", fileName);
    writeUnknownAttributes(layout, entry);
}

FolderTree loadFolderTree(ModelContext& context, const XmlElement& folders) {
    FolderTree tree;
    loadRows(context, tree, folders, nullptr);
    return tree;
}

void saveFolders(const FolderTree& tree, XmlElement& folders) {
    // Without this, saving twice into the same element would put the new rows behind the former
    // ones.
    folders.removeChildren();
    for (const FolderTree::Row& row : tree.rows())
        folders.append(row.folder ? folderElement(*row.folder) : screenReference(row.screenId));
}

std::unique_ptr<XmlElement> folderElement(const ProjectFolder& folder) {
    auto element = std::make_unique<XmlElement>(kFolderTag);
    // A negative id is left out of the file instead of being written as a number.
    if (folder.id() >= 0)
        element->setAttribute(xml::kId, folder.id());
    element->setAttribute(kNameProperty, folder.getName());
    writeUnknownAttributes(folder, *element);
    for (const int id : folder.screenIds())
        element->append(screenReference(id));
    return element;
}

std::unique_ptr<XmlElement> screenReference(int screenId) {
    auto element = std::make_unique<XmlElement>(kScreenType);
    element->setAttribute(xml::kId, screenId);
    return element;
}

} // namespace tessarine::level
