#pragma once

// XML text to and from a tree of XmlElement.

#include "common/files/Result.h"
#include "common/formats/xml/XmlElement.h"

#include <QByteArray>

#include <functional>
#include <string_view>

class QIODevice;

namespace tessarine {

/// Where and why a text is no well-formed XML.
struct XmlError {
    QString message;
    int line = 0;
    int column = 0;
};

struct XmlStyle {
    /// Blanks a level; a negative number writes everything on one line.
    int indent = 4;
    bool declaration = true;
    /// Adds standalone="no" to the declaration.
    bool standaloneNo = false;
    bool byteOrderMark = false;
    /// Characters that the encoding lacks are written as character references.
    QByteArray encoding = "UTF-8";
};

/// The root element, or null with `error` filled. Comments and processing instructions are dropped.
[[nodiscard]] std::unique_ptr<XmlElement> parseXml(const QByteArray& text, XmlError* error = nullptr);

/// The root element of a file. The reason of a failure names the file, and the place when it is malformed.
Result<std::unique_ptr<XmlElement>> readXmlFile(const QString& path);

/// Always well-formed: characters that XML cannot hold are left out.
[[nodiscard]] QByteArray toXml(const XmlElement& root, const XmlStyle& style = {});

// A file that is mostly one long list, a child of the root named `listName`, need never be held as a whole tree.

/// Offers `take` each entry of the list as it is read. An entry that it takes (true) stays out of the tree.
[[nodiscard]] std::unique_ptr<XmlElement> parseXmlList(const QByteArray& text, const QString& listName,
                                                       const std::function<bool(const XmlElement&)>& take,
                                                       XmlError* error = nullptr);

/// The same from an open file, whose text is then never held as a whole either.
[[nodiscard]] std::unique_ptr<XmlElement> parseXmlList(QIODevice& text, const QString& listName,
                                                       const std::function<bool(const XmlElement&)>& take,
                                                       XmlError* error = nullptr);

/// Writes, after the list's own children, the entries that `next` makes until it gives null. The text, always UTF-8,
/// goes to `sink` piece by piece.
void writeXmlList(const XmlElement& root, const QString& listName,
                  const std::function<std::unique_ptr<XmlElement>()>& next,
                  const std::function<void(std::string_view)>& sink);

} // namespace tessarine
