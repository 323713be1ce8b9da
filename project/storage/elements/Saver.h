#pragma once

#include "common/formats/xml/XmlElement.h"

#include <QByteArray>

#include <map>
#include <string>
#include <vector>

namespace tessarine::level {

/// Writes a document element by element as indented XML, as a JSON mirror of it, or as both.
/// In the mirror an attribute is a member, and the children with the tag "t" are the array "_t".
class Saver {
public:
    enum class Output { Xml, Json, Both };
    /// What an attribute becomes in the mirror.
    enum class ValueKind { Text, Integer, Real };

    explicit Saver(Output output = Output::Xml);

    void startElement(const QString& name);
    /// Before the element's first child. The value is escaped here; an empty one is always text.
    void writeAttribute(const QString& name, const QString& value, ValueKind kind = ValueKind::Text);
    void writeIntAttribute(const QString& name, int value);
    /// A line of text inside the element, escaped here. The mirror has no text.
    void writeText(const QString& line);
    void endElement();

    /// An element with all that is in it; its attributes are text in the mirror.
    void writeElement(const XmlElement& element);

    /// The documents, once every element is ended.
    [[nodiscard]] QByteArray xml();
    [[nodiscard]] QByteArray json() const;

private:
    struct OpenElement {
        std::string name;
        bool hasContent = false;
        /// The mirror's members so far, each followed by a comma.
        std::string members;
        /// The same for the entries of each array of children.
        std::map<std::string, std::string> arrays;

        void appendJsonTo(std::string& text) const;
    };

    void startLine(std::size_t indentLevels);
    void flushXml();

    Output m_output;
    /// The XML text: its newest piece, and all before that in a buffer that grows in place and is handed out uncopied.
    std::string m_xml;
    QByteArray m_flushedXml;
    /// The document itself, then the open elements.
    std::vector<OpenElement> m_open;
    /// Reused for each value.
    std::string m_escaped;
};

} // namespace tessarine::level
