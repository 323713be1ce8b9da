#pragma once

#include "common/files/qt/TextWriter.h"
#include "common/formats/xml/XmlElement.h"

#include <array>
#include <charconv>
#include <string>

namespace tessarine::level {

/// A sink gets pieces of about this length.
inline constexpr std::size_t kPieceLength = 32 * 1024;

/// Writes a document element by element, in a form of its own.
class Saver {
public:
    /// What an attribute's value stands for, where the form tells them apart.
    enum class ValueKind { Text, Integer, Real };

    virtual ~Saver() = default;

    virtual void startElement(const QString& name) = 0;
    /// An element without attributes, at the root or in another list, whose children come in the order of their names.
    /// However many they are, none is held back.
    virtual void startList(const QString& name) { startElement(name); }
    /// Before the element's first child. The value is escaped here; an empty one is always text.
    virtual void writeAttribute(const QString& name, const QString& value, ValueKind kind = ValueKind::Text) = 0;
    virtual void writeIntAttribute(const QString& name, int value) = 0;
    /// A line of text inside the element, escaped here.
    virtual void writeText(const QString& line) = 0;
    /// Once the root is ended, the sink has had the whole document.
    virtual void endElement() = 0;

    /// An element with all that is in it; its attributes are text.
    void writeElement(const XmlElement& element);
};

/// Appends UTF-8 in which XML's own characters are references. What XML cannot hold is left out, since the file could
/// not be opened again.
void appendEscaped(std::string& out, const QString& text);

template <typename Number>
void appendNumber(std::string& out, Number number) {
    std::array<char, 32> digits;
    out.append(digits.data(), std::to_chars(digits.data(), digits.data() + digits.size(), number).ptr);
}

} // namespace tessarine::level
