/*
 * Escapes text for XML and feeds a whole element tree to a Saver through its virtual calls. An
 * element's attributes go first, then its text, then its children, because a saver takes
 * attributes only before the first child.
 */
#include "project/storage/elements/Saver.h"

namespace tessarine::level {

namespace {

constexpr char16_t kFirstNonAscii = 0x80;
constexpr char16_t kFirstNonCharacter = 0xFFFE;

const char* entityOf(char16_t code) {
    switch (code) {
    case '&':
        return "&amp;";
    case '<':
        return "&lt;";
    case '>':
        return "&gt;";
    case '"':
        return "&quot;";
    case '\'':
        return "&apos;";
    case '\n':
        return "&#10;";
    case '\r':
        return "&#13;";
    case '\t':
        return "&#9;";
    default:
        return nullptr;
    }
}

} // namespace

void appendEscaped(std::string& out, const QString& text) {
    for (int i = 0; i < text.size(); ++i) {
        const char16_t code = text[i].unicode();
        if (const char* entity = entityOf(code)) {
            out += entity;
        } else if (code < kFirstNonAscii) {
            // Tab, line feed and carriage return have already become references, so what is
            // dropped here is the other control characters.
            if (code >= ' ')
                out += static_cast<char>(code);
        } else if (code < kFirstNonCharacter) {
            // A run of non-ASCII characters is converted at once, because converting the two
            // halves of a surrogate pair one by one would lose the character.
            const int start = i;
            while (i + 1 < text.size() && text[i + 1] >= kFirstNonAscii && text[i + 1] < kFirstNonCharacter)
                ++i;
            out += text.midRef(start, i + 1 - start).toUtf8().constData();
        }
    }
}

void Saver::writeElement(const XmlElement& element) {
    startElement(element.name());
    for (const auto& [name, value] : element.attributes())
        writeAttribute(name, value);
    // Lines are trimmed and blank ones skipped, so the indent of a parsed file is not written as
    // text.
    for (const QString& line : element.text().split('\n')) {
        if (!line.trimmed().isEmpty())
            writeText(line.trimmed());
    }
    for (const auto& child : element.children())
        writeElement(*child);
    endElement();
}

} // namespace tessarine::level
