#pragma once

#include "common/files/Result.h"
#include "common/files/qt/KnownFile.h"
#include "common/formats/xml/XmlElement.h"

#include <memory>

namespace tessarine::assets {

/// A project file or a base file in memory. It gets an XML declaration only when it came with one.
struct XmlDocument {
    /// Fails also when the root element has another name.
    static Result<XmlDocument> read(const QString& path, const QString& rootName);
    Status write(const QString& path, bool byteOrderMark);
    /// Whether somebody else has written the file since, and has left it whole.
    [[nodiscard]] bool hasSuccessor() const;

    std::unique_ptr<XmlElement> root;
    bool hasDeclaration = false;
    /// As the file had it; empty for none.
    QString doctype;
    KnownFile file;
};

/// The children of an element's section; none when it lacks that section.
[[nodiscard]] const XmlElement::Children& elementsOf(const XmlElement& element, const QString& section);
/// Writes "1", or removes the attribute.
void writeFlag(XmlElement& element, const QString& attribute, bool on);

} // namespace tessarine::assets
