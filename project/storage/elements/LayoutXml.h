#pragma once

// The parts of a layout's file that are no items.

#include "project/model/ProjectDocument.h"
#include "project/storage/elements/ElementWriter.h"

namespace tessarine::level {

/// The file of a one-file layout.
void saveLayoutXml(const TextSink& sink, const ProjectDocument& document, const Layout& layout,
                   const WriteOptions& options = {});
/// Its mirror, which the Viewer reads.
void saveLayoutJson(const TextSink& sink, const ProjectDocument& document, const Layout& layout,
                    const WriteOptions& options = {});

/// Gives `parent` the layout's "packs" and "preload_profiles".
void writeProfiles(const Layout& layout, XmlElement& parent);
/// Entries for screens that the layout lacks are dropped.
void readProfiles(Layout& layout, const XmlElement& parent);

/// Keeps in the layout those children of `parent` that no layout file of this version has.
void keepUnknownChildren(Layout& layout, const XmlElement& parent);

} // namespace tessarine::level
