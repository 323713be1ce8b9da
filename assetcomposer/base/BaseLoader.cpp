/*
 * Turns the XML elements of a base's document into tree items. A resource names its folder by a
 * "dir" path, and a map by parent and name finds the folder item made earlier or makes it on the
 * way. Items are appended unsorted, and the builder's destructor sorts the tree once. Atlases and
 * their pictures are matched by file id. The links to an export are matched by resource id with
 * items that are already in the tree, so loadAtlasLinks has to run after loadResources.
 */
#include "assetcomposer/base/BaseLoader.h"

#include "assetcomposer/base/TResourcesContainer.h"
#include "assetcomposer/base/TRootBase.h"
#include "assetcomposer/base/resources/AtlasNodes.h"
#include "assetcomposer/base/resources/MediaResources.h"
#include "assetcomposer/base/resources/T3DModelResource.h"
#include "assetcomposer/base/resources/TAnimationResource.h"
#include "assetcomposer/base/resources/TConfigResource.h"
#include "assetcomposer/base/resources/TFontResource.h"
#include "assetcomposer/base/resources/TImageResource.h"
#include "assetcomposer/base/resources/TMPResource.h"

#include <QFileInfo>
#include <QHash>
#include <QSet>

namespace tessarine::assets {

namespace {

/// Adds items to a base that is not shown yet, in time that grows no faster than their number.
class TreeBuilder {
public:
    explicit TreeBuilder(TRootBase& base) : m_base(base) {}
    // The one sort for all that was appended unsorted. It runs when the builder goes out of scope;
    // until then the order of the children means nothing.
    ~TreeBuilder() { m_base.sortTree(); }
    TreeBuilder(const TreeBuilder&) = delete;
    TreeBuilder& operator=(const TreeBuilder&) = delete;

    template <typename T>
    static T& add(std::unique_ptr<T> item) {
        // The reference is taken before the move, which leaves `item` empty. The object itself
        // stays at its address.
        T& added = *item;
        added.parent()->appendUnsorted(std::move(item));
        return added;
    }

    void addContainer(XmlElement& element) {
        TResourcesContainer& container = add(std::make_unique<TResourcesContainer>(element.attribute("nm"), &m_base));
        container.readXml(element);
        // The first container of a name wins. A second one gets its item in the tree, too, but
        // resources whose path begins with that name go into the first.
        if (!m_folders.contains({&m_base, container.name()}))
            m_folders.insert({&m_base, container.name()}, &container);
    }

    // Walks down from the base and makes what is missing. "ui/buttons/" gives the parts "ui" and
    // "buttons", and an empty "dir" gives the base itself. A part that names a container leads
    // into it, because addContainer has stored it under the same key.
    TResourcesDir& folderOf(const XmlElement& element) {
        TResourcesDir* folder = &m_base;
        for (const QString& name : element.attribute("dir").split('/', Qt::SkipEmptyParts)) {
            // A reference into the map, so that the new folder is stored by assigning to it.
            // Nothing else may be inserted into the map before that.
            TResourcesDir*& known = m_folders[{folder, name}];
            if (!known)
                known = &add(std::make_unique<TResourcesDir>(name, folder));
            folder = known;
        }
        return *folder;
    }

    template <typename Resource>
    void loadSection(const QString& section) {
        for (const auto& element : elementsOf(m_base.document(), section))
            add(std::make_unique<Resource>(element->attribute("nm"), &folderOf(*element))).readXml(*element);
    }

private:
    TRootBase& m_base;
    /// By parent and name.
    QHash<QPair<TResourcesDir*, QString>, TResourcesDir*> m_folders;
};

// Needs a document that it may change, since ensureChild makes a missing "files" element.
const XmlElement::Children& atlasEntries(XmlElement& resources) {
    return elementsOf(resources.ensureChild("files"), "atlases");
}

/// The atlas entries that hold each image and animation of an exported base, by resource id.
QHash<QString, QList<const XmlElement*>> atlasesByResource(XmlElement& exported) {
    QHash<QString, const XmlElement*> atlasOf;
    for (const auto& entry : atlasEntries(exported))
        atlasOf.insert(entry->attribute("fid"), entry.get());

    QHash<QString, QList<const XmlElement*>> found;
    // Notes each atlas once per resource: an animation of ten frames in two atlases gets two
    // entries. A picture whose file id has no atlas adds nothing to the list.
    const auto note = [&](const XmlElement& resource, const XmlElement& picture) {
        const XmlElement* atlas = atlasOf.value(picture.attribute("fid"));
        QList<const XmlElement*>& atlases = found[resource.attribute("id")];
        if (atlas && !atlases.contains(atlas))
            atlases << atlas;
    };
    for (const auto& image : elementsOf(exported, "images"))
        note(*image, *image);
    for (const auto& animation : elementsOf(exported, "animations")) {
        for (const auto& frame : animation->children())
            note(*animation, *frame);
    }
    return found;
}

} // namespace

void loadResources(TRootBase& base) {
    XmlElement& resources = base.document();
    if (!resources.child("containers"))
        resources.insert(0, std::make_unique<XmlElement>("containers"));

    TreeBuilder builder(base);
    // Containers come first. Were a resource read earlier, folderOf would make a plain folder of
    // the container's name, and the container would then stand beside it with none of the
    // resources.
    for (const auto& element : elementsOf(resources, "containers"))
        builder.addContainer(*element);
    builder.loadSection<TImageResource>("images");
    builder.loadSection<TAnimationResource>("animations");
    builder.loadSection<TSoundResource>("sounds");
    builder.loadSection<TVideoResource>("videos");
    builder.loadSection<TFontResource>("fonts");
    builder.loadSection<T3DModelResource>("models");
    builder.loadSection<TMPResource>("magicparticles");
    builder.loadSection<TConfigResource>("configs");
}

void loadAtlases(TRootBase& base) {
    TreeBuilder builder(base);
    QHash<QString, TResourcesAtlass*> atlasOf;
    for (const auto& entry : atlasEntries(base.document())) {
        auto atlas = std::make_unique<TResourcesAtlass>(*entry, &builder.folderOf(*entry));
        // When two entries have the same file id, the later one gets the pictures.
        atlasOf.insert(entry->attribute("fid"), &TreeBuilder::add(std::move(atlas)));
    }

    // A picture whose file id belongs to no atlas gets no item.
    const auto addPicture = [&](const QString& name, XmlElement& element) {
        if (TResourcesAtlass* atlas = atlasOf.value(element.attribute("fid")))
            TreeBuilder::add(std::make_unique<TImageResourceAtlass>(name, element, *atlas));
    };
    for (const auto& image : elementsOf(base.document(), "images"))
        addPicture(image->attribute("id"), *image);
    for (const auto& animation : elementsOf(base.document(), "animations")) {
        // Counts the frames that get no item as well, so a name keeps telling the frame's
        // position: when the middle one of three frames of animation 7 has no atlas, "7_0" and
        // "7_2" remain.
        int index = 0;
        for (const auto& frame : animation->children())
            addPicture(animation->attribute("id") + '_' + QString::number(index++), *frame);
    }
}

// Looks only at the first base that the export project lists. When either document cannot be read,
// the tree stays as it is and nobody is told.
void loadAtlasLinks(TRootBase& base, const QString& exportProjectFile) {
    const Result<XmlDocument> project = XmlDocument::read(exportProjectFile, "project");
    if (!project || elementsOf(*project->root, "bases").empty())
        return;
    const QString name = elementsOf(*project->root, "bases").front()->attribute("nm");
    // For a project file in /out whose first base is "main", the document read next is
    // /out/main/main.vova.
    const QString directory = QFileInfo(exportProjectFile).path() + '/' + name + '/';
    const Result<XmlDocument> exported = XmlDocument::read(directory + name + ".vova", "resources");
    if (!exported)
        return;

    // The lists point into `exported`, which therefore has to live until the loop below is over.
    const QHash<QString, QList<const XmlElement*>> atlases = atlasesByResource(*exported->root);
    for (TBaseResource* resource : base.all<TBaseResource>()) {
        if (resource->type() != ItemType::Image && resource->type() != ItemType::Animation)
            continue;
        // The links become siblings of the resource, not its children. A resource that the export
        // does not hold gets an empty list and so no link.
        TTreeItem* folder = resource->parent();
        for (const XmlElement* entry : atlases.value(QString::number(resource->id())))
            folder->appendChild(
                std::make_unique<TResourcesAtlassImg>(*entry, directory + entry->attribute("dir"), folder));
    }
}

} // namespace tessarine::assets
