#pragma once

// The elements of a project file.

#include "common/formats/xml/XmlElement.h"
#include "project/model/ProjectDocument.h"
#include "project/storage/resources/ResourceLocation.h"

namespace tessarine::level {

inline const QString kFolderTag = QStringLiteral("fld");

/// With the declaration and the indent of every file of a project.
[[nodiscard]] QByteArray toProjectXml(const XmlElement& root);

/// "resource", "string_resource" and their like.
void writeLocation(XmlElement& element, const QString& baseName, const QString& relativeFolder);
[[nodiscard]] Result<ResourceLocation> readLocation(const XmlElement& element, const QString& projectFolder);

/// An empty layout for an entry of "layouts".
[[nodiscard]] std::unique_ptr<Layout> readLayoutEntry(ModelContext& context, const XmlElement& entry);
void writeLayoutEntry(XmlElement& entry, const Layout& layout, const QString& fileName);

/// The tree of "folders". A screen stands in it once, and a folder inside a folder gives its screens to the outer one.
[[nodiscard]] FolderTree loadFolderTree(ModelContext& context, const XmlElement& folders);
void saveFolders(const FolderTree& tree, XmlElement& folders);
[[nodiscard]] std::unique_ptr<XmlElement> folderElement(const ProjectFolder& folder);
[[nodiscard]] std::unique_ptr<XmlElement> screenReference(int screenId);

} // namespace tessarine::level
