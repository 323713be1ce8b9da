#pragma once

// Special blocks to and from XML: in scene files, task files and imported effects alike.

#include "common/formats/xml/XmlElement.h"
#include "project/model/special/SpecialData.h"
#include "project/objects/LinkNotes.h"

namespace tessarine::level {

struct SpecialXmlOptions {
    /// Leaves out the names that are for the editor only.
    bool forExport = false;
    /// Null where nobody is to know what the links mean.
    LinkNotes* links = nullptr;
};

/// The block of an element: the defaults of its kind with the attributes laid over them. `parentKinds` lead to the
/// level it belongs on. Attributes and elements that the catalogue does not know are kept.
[[nodiscard]] SpecialBlock readSpecialBlock(const SpecialData& data, const XmlElement& element,
                                            const QStringList& parentKinds = {});
/// A value that equals its default is left out, unless it is a text or a boolean and not empty.
[[nodiscard]] std::unique_ptr<XmlElement> writeSpecialBlock(const SpecialData& data, const SpecialBlock& block,
                                                            SpecialXmlOptions options = {},
                                                            const QStringList& parentKinds = {});

/// Fills the data from those children of its object's element that are special data, and marks nothing. Statistics
/// are taken from their "events" element, and a sales manager gets back its fixed groups.
void readSpecialData(SpecialData& data, const std::vector<const XmlElement*>& elements);
/// The children that the data gives to its object's element.
[[nodiscard]] XmlElement::Children writeSpecialData(const SpecialData& data, SpecialXmlOptions options = {});

} // namespace tessarine::level
