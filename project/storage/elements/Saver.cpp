#include "project/storage/elements/Saver.h"

#include <json/writer.h>

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>

namespace tessarine::level {

namespace {

constexpr std::size_t kIndent = 4;
constexpr std::size_t kPieceLength = 32 * 1024;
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

/// Appends UTF-8. Characters that XML cannot hold are left out, since the file could not be opened again.
void appendEscaped(std::string& out, QStringView text) {
    for (qsizetype i = 0; i < text.size(); ++i) {
        const char16_t code = text[i].unicode();
        if (const char* entity = entityOf(code)) {
            out += entity;
        } else if (code < kFirstNonAscii) {
            if (code >= ' ')
                out += static_cast<char>(code);
        } else if (code < kFirstNonCharacter) {
            const qsizetype start = i;
            while (i + 1 < text.size() && text[i + 1] >= kFirstNonAscii && text[i + 1] < kFirstNonCharacter)
                ++i;
            out += text.mid(start, i + 1 - start).toUtf8().constData();
        }
    }
}

template <typename Number>
void appendNumber(std::string& out, Number number) {
    std::array<char, 32> digits{};
    out.append(digits.data(), std::to_chars(digits.data(), digits.data() + digits.size(), number).ptr);
}

void appendJsonString(std::string& out, const std::string& text) {
    const auto isPlain = [](char c) { return c != '\\' && static_cast<unsigned char>(c) < kFirstNonAscii; };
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

Saver::Saver(Output output) : m_output(output), m_open(1) {
    if (m_output != Output::Json)
        m_xml = R"(<?xml version="1.0" encoding="UTF-8" standalone="no"?>)";
}

void Saver::startLine(std::size_t indentLevels) {
    const bool closesStartTag = !std::exchange(m_open.back().hasContent, true) && m_open.size() > 1;
    if (m_output != Output::Json)
        m_xml.append(closesStartTag ? ">\n" : "\n").append(kIndent * indentLevels, ' ');
}

void Saver::startElement(const QString& name) {
    startLine(m_open.size() - 1);
    appendEscaped(m_open.emplace_back().name, name);
    if (m_output != Output::Json)
        m_xml.append(1, '<').append(m_open.back().name);
}

void Saver::writeAttribute(const QString& name, const QString& value, ValueKind kind) {
    m_escaped.clear();
    appendEscaped(m_escaped, value);
    if (m_output != Output::Json) {
        appendEscaped(m_xml += ' ', name);
        m_xml.append("=\"").append(m_escaped) += '"';
    }
    if (m_output == Output::Xml)
        return;

    std::string& members = m_open.back().members;
    appendEscaped(members += '"', name);
    members += "\":";
    if (kind == ValueKind::Text || value.isEmpty())
        appendJsonString(members, m_escaped);
    else if (kind == ValueKind::Integer)
        appendNumber(members, value.toInt());
    else
        appendJsonReal(members, value.toFloat());
    members += ',';
}

void Saver::writeIntAttribute(const QString& name, int value) {
    writeAttribute(name, QString::number(value), ValueKind::Integer);
}

void Saver::writeText(const QString& line) {
    if (m_open.size() == 1)
        return;
    startLine(m_open.size());
    if (m_output != Output::Json)
        appendEscaped(m_xml, line);
}

void Saver::endElement() {
    const OpenElement element = std::move(m_open.back());
    m_open.pop_back();
    if (m_output != Output::Json && element.hasContent)
        m_xml.append(1, '\n').append(kIndent * (m_open.size() - 1), ' ').append("</").append(element.name) += '>';
    else if (m_output != Output::Json)
        m_xml += "/>";
    if (m_xml.size() > kPieceLength)
        flushXml();
    if (m_output != Output::Xml) {
        std::string& entries = m_open.back().arrays[element.name];
        element.appendJsonTo(entries);
        entries += ',';
    }
}

void Saver::writeElement(const XmlElement& element) {
    startElement(element.name());
    for (const auto& [name, value] : element.attributes())
        writeAttribute(name, value);
    for (const QString& line : element.text().split('\n')) {
        if (!line.trimmed().isEmpty())
            writeText(line.trimmed());
    }
    for (const auto& child : element.children())
        writeElement(*child);
    endElement();
}

void Saver::OpenElement::appendJsonTo(std::string& text) const {
    if (members.empty() && arrays.empty()) {
        text += "null";
        return;
    }
    text.append(1, '{').append(members);
    for (const auto& [tag, entries] : arrays)
        text.append("\"_").append(tag).append("\":[").append(entries, 0, entries.size() - 1).append("],");
    text.back() = '}';
}

void Saver::flushXml() {
    m_flushedXml.append(m_xml.data(), static_cast<int>(m_xml.size()));
    m_xml.clear();
}

QByteArray Saver::xml() {
    flushXml();
    return m_flushedXml;
}

QByteArray Saver::json() const {
    std::string text;
    m_open.front().appendJsonTo(text);
    return QByteArray::fromStdString(text += '\n');
}

} // namespace tessarine::level
