/*
 * Builds JSON text from the calls that also produce XML. An element inside another is gathered in
 * its parent, sorted by tag, and reaches the output only when the outermost one ends. Lists are
 * written straight through instead, so their entries must arrive with equal tags side by side, or
 * the same key would be opened twice. The sink gets the text in pieces, the last one when the root
 * ends.
 */
#include "project/storage/elements/JsonSaver.h"

#include <json/writer.h>

#include <algorithm>
#include <cmath>

namespace tessarine::level {

namespace {

// Expects text that `appendEscaped` has been through, as it does not look for double quotes
// itself. Text with a backslash or a byte outside ASCII takes the slower way through JsonCpp.
void appendJsonString(std::string& out, const std::string& text) {
    const auto isPlain = [](char c) { return c != '\\' && static_cast<unsigned char>(c) < 0x80; };
    if (std::ranges::all_of(text, isPlain))
        out.append(1, '"').append(text).append(1, '"');
    else
        out += Json::valueToQuotedString(text.c_str());
}

// Keeps the number recognisable as a real: 25 becomes 25.0, while 0.5 and anything with an
// exponent stay as they are. Infinity and NaN, which JSON lacks, become 0.0. The search begins at
// `start`, since earlier members may contain a point.
void appendJsonReal(std::string& out, float number) {
    const std::size_t start = out.size();
    appendNumber(out, std::isfinite(number) ? number : 0.0F);
    if (out.find_first_of(".e", start) == std::string::npos)
        out += ".0";
}

/// Whether the value is a number that JSON writes the same, as most are. `std::to_chars` gives longer ones an exponent.
bool isShortNumber(const QString& value) {
    constexpr int kMostDigits = 4;
    // Accepts 0 and 1234, but not 07, -5 or 12345. The value must not be empty, which the caller
    // checks first.
    return value.size() <= kMostDigits && (value.size() == 1 || value[0] != '0') &&
           std::ranges::all_of(value, [](QChar c) { return c >= '0' && c <= '9'; });
}

} // namespace

void JsonSaver::startElement(const QString& name) {
    // Most elements fit, and need not grow step by step.
    constexpr std::size_t kUsualLength = 600;
    OpenElement& element = m_elements.emplace_back();
    element.members.reserve(kUsualLength);
    appendEscaped(element.name, name);
}

// May be called only while no element is open, because `endElement` closes open elements before
// lists. The empty tag pushed here means that the list has no array yet.
void JsonSaver::startList(const QString& name) {
    std::string tag;
    appendEscaped(tag, name);
    startListEntry(tag);
    m_openArrays.emplace_back();
}

// The tags a, a, b give an opening brace with the array "_a", then a comma, then the end of that
// array and the start of "_b".
void JsonSaver::startListEntry(const std::string& tag) {
    std::string& array = m_openArrays.back();
    if (array == tag)
        m_text += ',';
    else
        m_text.append(array.empty() ? "{" : "],").append("\"_").append(tag).append("\":[");
    array = tag;
}

void JsonSaver::endListEntry() {
    // With one level left, the entry just ended was the root itself, so the document is closed and
    // flushed whatever its length.
    const bool isRoot = m_openArrays.size() == 1;
    if (isRoot)
        m_text += "]}\n";
    if (isRoot || m_text.size() > kPieceLength) {
        m_sink(m_text);
        m_text.clear();
    }
}

std::string& JsonSaver::startMember(const QString& name) {
    std::string& members = m_elements.back().members;
    appendEscaped(members += '"', name);
    return members += "\":";
}

void JsonSaver::writeAttribute(const QString& name, const QString& value, ValueKind kind) {
    std::string& members = startMember(name);
    // An empty value stays an empty string even for a number. Further down, text that does not
    // parse as a number becomes 0, and 007 becomes 7.
    if (kind == ValueKind::Text || value.isEmpty()) {
        m_escaped.clear();
        appendEscaped(m_escaped, value);
        appendJsonString(members, m_escaped);
    } else if (isShortNumber(value)) {
        appendEscaped(members, value);
        if (kind == ValueKind::Real)
            members += ".0";
    } else if (kind == ValueKind::Integer) {
        appendNumber(members, value.toInt());
    } else {
        appendJsonReal(members, value.toFloat());
    }
    members += ',';
}

void JsonSaver::writeIntAttribute(const QString& name, int value) {
    std::string& members = startMember(name);
    appendNumber(members, value);
    members += ',';
}

void JsonSaver::endElement() {
    if (m_elements.empty()) {
        // A list without entries has not written its opening brace, so null stands for it.
        m_text += m_openArrays.back().empty() ? "null" : "]}";
        m_openArrays.pop_back();
        return endListEntry();
    }
    const OpenElement element = std::move(m_elements.back());
    m_elements.pop_back();
    if (m_elements.empty()) {
        startListEntry(element.name);
        element.appendJsonTo(m_text);
        return endListEntry();
    }
    std::string& entries = m_elements.back().arrays[element.name];
    element.appendJsonTo(entries);
    entries += ',';
}

// Each part ends in a comma, and the last one is overwritten by the closing brace. The member
// "id":3 and one empty child b give {"id":3,"_b":[null]}.
void JsonSaver::OpenElement::appendJsonTo(std::string& text) const {
    if (members.empty() && arrays.empty()) {
        text += "null";
        return;
    }
    text.append(1, '{').append(members);
    for (const auto& [tag, entries] : arrays)
        text.append("\"_").append(tag).append("\":[").append(entries, 0, entries.size() - 1).append("],");
    text.back() = '}';
}

} // namespace tessarine::level
