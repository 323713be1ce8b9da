#include "project/storage/elements/JsonSaver.h"

#include <json/writer.h>

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>

namespace tessarine::level {

namespace {

template <typename Number>
void appendNumber(std::string& out, Number number) {
    std::array<char, 32> digits{};
    out.append(digits.data(), std::to_chars(digits.data(), digits.data() + digits.size(), number).ptr);
}

void appendJsonString(std::string& out, const std::string& text) {
    const auto isPlain = [](char c) { return c != '\\' && static_cast<unsigned char>(c) < 0x80; };
    if (std::ranges::all_of(text, isPlain))
        out.append(1, '"').append(text).append(1, '"');
    else
        out += Json::valueToQuotedString(text.c_str());
}

void appendJsonReal(std::string& out, float number) {
    const std::size_t start = out.size();
    appendNumber(out, std::isfinite(number) ? number : 0.0F);
    if (out.find_first_of(".e", start) == std::string::npos)
        out += ".0";
}

} // namespace

void JsonSaver::startElement(const QString& name) {
    appendEscaped(m_elements.emplace_back().name, name);
}

void JsonSaver::startList(const QString& name) {
    std::string tag;
    appendEscaped(tag, name);
    startListEntry(tag);
    m_openArrays.emplace_back();
}

void JsonSaver::startListEntry(const std::string& tag) {
    std::string& array = m_openArrays.back();
    if (array == tag)
        m_text += ',';
    else
        m_text.append(array.empty() ? "{" : "],").append("\"_").append(tag).append("\":[");
    array = tag;
}

void JsonSaver::endListEntry() {
    const bool isRoot = m_openArrays.size() == 1;
    if (isRoot)
        m_text += "]}\n";
    if (isRoot || m_text.size() > kPieceLength) {
        m_sink(m_text);
        m_text.clear();
    }
}

void JsonSaver::writeAttribute(const QString& name, const QString& value, ValueKind kind) {
    std::string& members = m_elements.back().members;
    appendEscaped(members += '"', name);
    members += "\":";
    if (kind == ValueKind::Text || value.isEmpty()) {
        m_escaped.clear();
        appendEscaped(m_escaped, value);
        appendJsonString(members, m_escaped);
    } else if (kind == ValueKind::Integer) {
        appendNumber(members, value.toInt());
    } else {
        appendJsonReal(members, value.toFloat());
    }
    members += ',';
}

void JsonSaver::endElement() {
    if (m_elements.empty()) {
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
