/*
 * Builds indented XML in a buffer and hands it to the sink in pieces. A start tag stays open,
 * without its '>', until the element gets a child or text, which lets attributes follow and lets
 * an empty element end in "/>". The stack of open elements gives the indent and the names for the
 * end tags.
 */
#include "project/storage/elements/XmlSaver.h"

namespace tessarine::level {

namespace {

constexpr std::size_t kIndent = 4;

} // namespace

XmlSaver::XmlSaver(TextSink sink)
    : m_sink(std::move(sink)), m_text(R"(<?xml version="1.0" encoding="UTF-8" standalone="no"?>)") {}

void XmlSaver::startLine(std::size_t indentLevels) {
    // The exchange marks the parent as having content and tells whether it had some before, so '>'
    // is added just once. For the root there is no parent to close.
    if (!m_open.empty() && !std::exchange(m_open.back().hasContent, true))
        m_text += '>';
    m_text.append(1, '\n').append(kIndent * indentLevels, ' ');
}

void XmlSaver::startElement(const QString& name) {
    startLine(m_open.size());
    appendEscaped(m_text += '<', name);
    m_open.push_back({name});
}

void XmlSaver::writeAttribute(const QString& name, const QString& value, ValueKind) {
    appendEscaped(m_text += ' ', name);
    appendEscaped(m_text += "=\"", value);
    m_text += '"';
}

void XmlSaver::writeIntAttribute(const QString& name, int value) {
    appendEscaped(m_text += ' ', name);
    appendNumber(m_text += "=\"", value);
    m_text += '"';
}

void XmlSaver::writeText(const QString& line) {
    startLine(m_open.size() + 1);
    appendEscaped(m_text, line);
}

void XmlSaver::endElement() {
    const OpenElement element = std::move(m_open.back());
    m_open.pop_back();
    if (element.hasContent) {
        m_text.append(1, '\n').append(kIndent * m_open.size(), ' ');
        appendEscaped(m_text += "</", element.name);
        m_text += '>';
    } else {
        m_text += "/>";
    }
    // The size is checked only here, so a piece can be longer than kPieceLength. Ending the root
    // passes on the rest, however short.
    if (m_open.empty() || m_text.size() > kPieceLength) {
        m_sink(m_text);
        m_text.clear();
    }
}

QByteArray xmlText(const std::function<void(Saver&)>& save) {
    QByteArray text;
    XmlSaver saver([&](std::string_view piece) { text.append(piece.data(), static_cast<int>(piece.size())); });
    save(saver);
    return text;
}

} // namespace tessarine::level
