/*
 * Turns XML text into a GData tree and a tree back into text. The reader walks one view, m_rest,
 * from front to back: each step cuts off what it has understood, so the next starts where it
 * stopped. A step that fails stores its reason and returns false, which the callers pass up at
 * once, leaving m_rest near the fault for the error excerpt. Writer and reader share one entity
 * table.
 */
#include "viewer/base/GDataFormats.h"
#include "viewer/base/Text.h"

#include <algorithm>
#include <array>

namespace tessarine::viewer {
namespace {

constexpr std::string_view kBlanks = " \t\r\n";
constexpr std::string_view kNameEnds = " \t\r\n=/<>\"'";
constexpr std::size_t kExcerptLength = 255;
constexpr std::size_t kIndent = 3;
constexpr std::array<std::pair<std::string_view, char>, 5> kEntities{
    {{"amp", '&'}, {"lt", '<'}, {"gt", '>'}, {"quot", '"'}, {"apos", '\''}}};

/// The character that "&name;" stands for, or 0.
char32_t referencedCharacter(std::string_view name) {
    // The hexadecimal form is tested first, since "#x41" also starts with "#".
    if (name.starts_with("#x"))
        return parseHex(name.substr(2)).value_or(0);
    // A negative number becomes 0, which the caller takes for no reference.
    if (name.starts_with('#'))
        return static_cast<char32_t>(std::max(toInt(name.substr(1)), 0));
    const auto entity = std::ranges::find(kEntities, name, [](const auto& each) { return each.first; });
    return entity == kEntities.end() ? 0 : static_cast<char32_t>(entity->second);
}

class XmlReader {
public:
    explicit XmlReader(std::string_view text) : m_rest(text) {}

    LoadResult read(GData& root) {
        if (skipToTag() && readElement(root, 0))
            return {};
        const std::string_view excerpt = m_rest.substr(0, kExcerptLength);
        return {m_error, std::string(excerpt.substr(0, excerpt.find_first_of("\r\n")))};
    }

private:
    bool fail(const char* reason) {
        m_error = reason;
        return false;
    }

    // Moves on only when the token is there, so alternatives can be tried one after another.
    bool take(std::string_view token) {
        const bool found = m_rest.starts_with(token);
        if (found)
            m_rest.remove_prefix(token.size());
        return found;
    }

    // With only blanks left the search gives npos, which the minimum turns into the whole length.
    void skipBlanks() { m_rest.remove_prefix(std::min(m_rest.find_first_not_of(kBlanks), m_rest.size())); }

    bool skipPast(std::string_view token) {
        const auto at = m_rest.find(token);
        if (at == m_rest.npos)
            return fail("unexpected end of the document");
        m_rest.remove_prefix(at + token.size());
        return true;
    }

    /// Stops behind the "<" of the next start or end tag.
    bool skipToTag() {
        while (skipPast("<")) {
            // The longer openings come before "!", which would match them too and end a comment at
            // its first ">".
            const std::string_view end = take("!--")        ? "-->"
                                         : take("![CDATA[") ? "]]>"
                                         : take("?")        ? "?>"
                                         : take("!")        ? ">"
                                                            : "";
            if (end.empty())
                return true;
            if (!skipPast(end))
                break;
        }
        return false;
    }

    // Decoded only after it is cut out, so an escaped blank or "=" does not end the name.
    std::string takeName() {
        const std::string_view name = m_rest.substr(0, m_rest.find_first_of(kNameEnds));
        m_rest.remove_prefix(name.size());
        return unescaped(name);
    }

    bool readElement(GData& element, int depth) {
        // Each level is a recursive call. The root has depth 0, so depth 199 is the last one
        // accepted.
        if (depth >= kDeepestElement)
            return fail("elements are nested too deeply");
        element.setTag(takeName());
        if (element.tag().empty())
            return fail("an element has no name");
        // An estimate from the double quotes before the first ">": x="1" y="2" holds four, hence
        // two attributes. Single quotes, or a raw ">" in a value, make it too low.
        element.reserveAttrs(std::ranges::count(m_rest.substr(0, m_rest.find('>')), '"') / 2);
        for (skipBlanks(); !take(">"); skipBlanks()) {
            if (take("/>"))
                return true;
            if (!readAttribute(element))
                return false;
        }
        return element.tag() == "com" ? readCommentOrContent(element, depth) : readContent(element, depth);
    }

    /// A designer's comment holds any text, as it was typed. But "com" also begins the paths of values such as the
    /// purchase "com.studio.game.coins", so content that is well formed is kept.
    bool readCommentOrContent(GData& element, int depth) {
        // The inner reader gets the text up to and including "</com>", because readContent
        // succeeds only at an end tag. Its error is dropped with it, and children added before it
        // failed are cleared.
        const std::string_view start = m_rest;
        if (!skipPast("</com>"))
            return false;
        if (!XmlReader(start.substr(0, start.size() - m_rest.size())).readContent(element, depth))
            element.clearChildren();
        return true;
    }

    bool readAttribute(GData& element) {
        if (m_rest.empty())
            return fail("unexpected end of the document");
        const std::string name = takeName();
        skipBlanks();
        if (name.empty() || !take("="))
            return fail("an attribute is malformed");
        skipBlanks();
        // The kind of quote that opens the value must close it, so the other kind may stand raw
        // inside.
        const char quote = take("\"") ? '"' : (take("'") ? '\'' : '\0');
        const auto end = quote != '\0' ? m_rest.find(quote) : m_rest.npos;
        if (end == m_rest.npos)
            return fail("an attribute value is not in quotes");
        element.setAttr(name, unescaped(m_rest.substr(0, end)));
        m_rest.remove_prefix(end + 1);
        return true;
    }

    bool readContent(GData& element, int depth) {
        while (skipToTag()) {
            if (take("/"))
                return takeName() == element.tag() ? skipPast(">") : fail("an end tag does not match its start tag");
            // The child joins the tree before it is read, so a failed read leaves a partial tree
            // in the caller's root.
            if (!readElement(element.addChild({}), depth + 1))
                break;
        }
        return false;
    }

    // What is still unread of a text that the caller owns and must keep alive while the reader
    // works.
    std::string_view m_rest;
    std::string m_error;
};

// Escapes "&" and whatever is in `special`. A character without an entity becomes a decimal
// reference, so a tab in a value is written as "&#9;".
void appendEscaped(std::string& xml, std::string_view text, std::string_view special) {
    for (const char c : text) {
        if (c != '&' && special.find(c) == special.npos) {
            xml += c;
            continue;
        }
        const auto entity = std::ranges::find(kEntities, c, [](const auto& each) { return each.second; });
        xml += '&' + (entity != kEntities.end() ? std::string(entity->first) : '#' + std::to_string(c)) + ';';
    }
}

// An empty name becomes "_", since the reader refuses a missing one. "!" and "?" are escaped
// because right behind "<" they would open something that skipToTag passes over.
void appendName(std::string& xml, std::string_view name) {
    appendEscaped(xml, name.empty() ? "_" : name, " \t\r\n=/<>\"'!?");
}

void appendElement(std::string& xml, const GData& element, XmlLayout layout, std::size_t depth) {
    const bool indented = layout == XmlLayout::Indented;
    const std::string margin(indented ? depth * kIndent : 0, ' ');
    const char* lineEnd = indented ? "\n" : "";
    xml += margin + '<';
    appendName(xml, element.tag());
    for (const GData::Attribute& attribute : element.attrs()) {
        xml += ' ';
        appendName(xml, attribute.name);
        xml += "=\"";
        appendEscaped(xml, attribute.value, "<>\"\t\r\n");
        xml += '"';
    }
    if (element.children().empty()) {
        xml.append("/>").append(lineEnd);
        return;
    }
    xml.append(">").append(lineEnd);
    for (const GDataPtr& child : element.children())
        appendElement(xml, *child, layout, depth + 1);
    xml += margin + "</";
    appendName(xml, element.tag());
    xml.append(">").append(lineEnd);
}

bool declaresWindows1251(std::string_view text) {
    return text.starts_with("<?xml") && toLower(text.substr(0, text.find("?>"))).find("1251") != std::string::npos;
}

} // namespace

// What is no known reference keeps its "&", and the search goes on right behind it: "&&lt;" gives
// "&<". Decoded text is not looked at again, so "&amp;lt;" gives "&lt;". The ";" must be among the
// ten bytes after the "&", which leaves room for "#x10FFFF;".
std::string unescaped(std::string_view text) {
    constexpr std::size_t kLongestReference = 10;
    std::string result;
    for (auto at = text.find('&'); at != text.npos; at = text.find('&')) {
        result += text.substr(0, at);
        text.remove_prefix(at + 1);
        const auto end = text.substr(0, kLongestReference).find(';');
        const char32_t character = end == text.npos ? 0 : referencedCharacter(text.substr(0, end));
        appendUtf8(result, character != 0 ? character : U'&');
        if (character != 0)
            text.remove_prefix(end + 1);
    }
    return result.append(text);
}

// The very first byte must be "<", so even a leading blank is refused. The converted text is a
// temporary that lives until its return statement ends, as long as the reader needs it.
LoadResult readXml(std::string_view text, GData& root) {
    if (!text.starts_with('<'))
        return {text.empty() ? "the document is empty" : "the document is not XML", {}};
    // Some files declare Windows-1251 and hold UTF-8, which Cyrillic text in that code page never looks like.
    if (declaresWindows1251(text) && !isValidUtf8(text))
        return XmlReader(fromWindows1251(text)).read(root);
    return XmlReader(text).read(root);
}

std::string writeXml(const GData& root, XmlLayout layout) {
    std::string xml;
    appendElement(xml, root, layout, 0);
    return xml;
}

} // namespace tessarine::viewer
