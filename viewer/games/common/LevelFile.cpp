/*
 * Turns the bytes of an XML level into a tree of elements to query, or into a Failure that says
 * why it cannot. Loading finds the file inside the project's folder and passes its bytes to
 * parsing, which settles the encoding, mends character references, screens the markup and only
 * then lets TinyXML build the document. An element is a bare pointer into that document, so it and
 * the views it returns are good only while the document lives. A missing element answers like an
 * empty one, so lookups can be chained without checks.
 */
#include "viewer/games/common/LevelFile.h"

#include "common/files/Files.h"
#include "common/files/Paths.h"
#include "common/files/ResolvedPath.h"
#include "viewer/base/GDataFormats.h"
#include "viewer/base/Log.h"
#include "viewer/base/Text.h"

#include <tinyxml.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

namespace tessarine::viewer {
namespace {

/// TinyXML compares each attribute with all those before it.
constexpr int kMostAttributes = 1000;

/// The number that a text begins with.
template <typename Number>
std::optional<Number> leadingNumber(std::string_view text) {
    text = trimmed(text);
    // std::from_chars accepts a minus sign but no plus sign.
    if (text.starts_with('+'))
        text.remove_prefix(1);
    Number number{};
    const std::errc error = std::from_chars(text.data(), text.data() + text.size(), number).ec;
    // A whole number that does not fit is clamped: as an int, "99999999999" gives 2147483647. A
    // float out of range gives nothing.
    if (error == std::errc::result_out_of_range && std::is_integral_v<Number>)
        return text.starts_with('-') ? std::numeric_limits<Number>::lowest() : std::numeric_limits<Number>::max();
    // What follows the number is ignored, so "12px" gives 12. The test for finiteness is for "inf"
    // and "nan", which std::from_chars reads as floats.
    return error == std::errc() && std::isfinite(number) ? std::optional(number) : std::nullopt;
}

/// Drops comments, declarations and instructions, and refuses what would exhaust TinyXML, which recurses and does not
/// come back from some broken declarations. What is handed on is so plain that both read it the same way.
class Screening {
public:
    explicit Screening(std::string_view text) : m_rest(text) {}

    // Works once, since the result is moved out. Each pass starts at a "<" and ends at the next
    // one or at the end of the text.
    Result<std::string> run() {
        for (copyUpTo(m_rest.find('<')); !m_rest.empty(); copyUpTo(m_rest.find('<'))) {
            if (!takeMarkup())
                return Failure{"the XML is malformed"};
            if (m_depth > kDeepestElement)
                return Failure{"elements are nested too deeply"};
        }
        return std::move(m_plain);
    }

private:
    void copyUpTo(std::size_t end) {
        // A failed search gives npos, which here means all that is left.
        end = std::min(end, m_rest.size());
        m_plain += m_rest.substr(0, end);
        m_rest.remove_prefix(end);
    }

    bool skipPast(std::string_view token) {
        const auto at = m_rest.find(token);
        if (at != m_rest.npos)
            m_rest.remove_prefix(at + token.size());
        return at != m_rest.npos;
    }

    bool copyPast(std::string_view token, std::size_t from = 0) {
        const auto at = m_rest.find(token, from);
        if (at != m_rest.npos)
            copyUpTo(at + token.size());
        return at != m_rest.npos;
    }

    bool takeMarkup() {
        if (m_rest.starts_with("<!--"))
            return skipPast("-->");
        // Must come before the test for "<!", which would match too and end at the first ">"
        // inside the section.
        if (m_rest.starts_with("<![CDATA["))
            return copyPast("]]>");
        if (m_rest.starts_with("<?") || m_rest.starts_with("<!"))
            return skipPast(">");
        // A closing tag with no open element would take the depth below 0, and is refused.
        if (m_rest.starts_with("</"))
            return --m_depth >= 0 && copyPast(">");
        return takeStartTag();
    }

    bool takeStartTag() {
        copyUpTo(1);
        // Each pass takes one attribute or the end of the tag. With 1000 attributes the last pass
        // finds the ">"; a 1001st uses that pass up, and the tag is refused.
        for (int attributes = 0; attributes <= kMostAttributes; ++attributes) {
            copyUpTo(m_rest.find_first_of("=<>\"'"));
            if (m_rest.starts_with('>')) {
                // The ">" is not copied yet, so "<a/>" has left "<a/" here and opens no level.
                m_depth += m_plain.ends_with('/') ? 0 : 1;
                return copyPast(">");
            }
            if (!m_rest.starts_with('='))
                return false;
            copyUpTo(m_rest.find_first_not_of(" \t\r\n", 1));
            const bool isQuoted = m_rest.starts_with('"') || m_rest.starts_with('\'');
            // Searching from 1 steps over the opening quote. A "<" or ">" inside the quotes thus
            // does not count as markup.
            if (isQuoted && !copyPast(m_rest.substr(0, 1), 1))
                return false;
        }
        return false;
    }

    std::string_view m_rest;
    std::string m_plain;
    int m_depth = 0;
};

/// TinyXML takes "&#" up to the next ";", however far, and so could step over the end of a value or a text.
std::string withSoundReferences(std::string_view text) {
    std::string sound;
    for (auto at = text.find("&#"); at != text.npos; at = text.find("&#")) {
        sound += text.substr(0, at);
        text.remove_prefix(at + 2);
        const auto end = text.find_first_not_of("x0123456789abcdefABCDEF");
        // "&#65;" stays as it is, while "&#65 b;" becomes "&amp;#65 b;" and so reads as plain
        // text.
        sound += end != text.npos && text[end] == ';' ? "&#" : "&amp;#";
    }
    return sound.append(text);
}

} // namespace

std::string_view LevelElement::tag() const {
    return m_element ? m_element->Value() : "";
}

std::string_view LevelElement::text() const {
    // TinyXML gives text only if it is the element's first child.
    const char* text = m_element ? m_element->GetText() : nullptr;
    return text ? text : "";
}

std::optional<std::string_view> LevelElement::findStr(const char* name) const {
    const char* value = m_element ? m_element->Attribute(name) : nullptr;
    return value ? std::optional<std::string_view>(value) : std::nullopt;
}

std::optional<int> LevelElement::findInt(const char* name) const {
    return leadingNumber<int>(findStr(name).value_or(""));
}

std::optional<float> LevelElement::findFloat(const char* name) const {
    return leadingNumber<float>(findStr(name).value_or(""));
}

std::vector<std::pair<std::string_view, std::string_view>> LevelElement::attributes() const {
    std::vector<std::pair<std::string_view, std::string_view>> all;
    for (const TiXmlAttribute* each = m_element ? m_element->FirstAttribute() : nullptr; each; each = each->Next())
        all.emplace_back(each->Name(), each->Value());
    return all;
}

LevelElement LevelElement::child(const char* tag) const {
    return LevelElement(m_element ? m_element->FirstChildElement(tag) : nullptr);
}

std::vector<LevelElement> LevelElement::children(const char* tag) const {
    std::vector<LevelElement> found;
    for (auto* each = m_element ? m_element->FirstChildElement() : nullptr; each; each = each->NextSiblingElement()) {
        if (!tag || std::string_view(each->Value()) == tag)
            found.emplace_back(each);
    }
    return found;
}

LevelElement LevelElement::childWithId(const char* tag, int id) const {
    for (const LevelElement& each : children(tag)) {
        // An element without a readable id matches no number, not even 0. Of several with the same
        // id, the first is taken.
        if (each.findInt("id") == id)
            return each;
    }
    return LevelElement();
}

Result<LevelFile> LevelFile::load(const std::string& projectFolder, const std::string& name) {
    // A leading slash would make the path absolute. A name of nothing but slashes becomes empty.
    const std::string relative = name.substr(std::min(name.find_first_not_of("/\\"), name.size()));
    const auto contained = containedPath(pathFromUtf8(projectFolder.empty() ? "." : projectFolder), relative);
    if (!contained)
        return Failure{"the file is not in the project's folder"};
    const std::filesystem::path& path = *contained;
    // Checked before the whole file is read into memory. One that cannot be opened is left to the
    // reading below.
    if (const Result<OpenFile> file = openToRead("read", path); file && sizeOfOpen(file->get()) > kLargestSize)
        return Failure{"the file is too large"};
    const Result<std::string> bytes = readFile(path);
    // Its maker would else look at an empty window.
    if (!bytes && logEnabled())
        alertError("The game has no file \"%s\".", relative.c_str());
    return bytes ? parse(*bytes) : bytes.failure();
}

Result<LevelFile> LevelFile::parse(std::string_view text) {
    text = withoutByteOrderMark(text);
    // TinyXML steps over as many bytes as a UTF-8 lead byte promises, also past the end.
    const std::string utf8 = isValidUtf8(text) ? std::string(text) : fromWindows1251(text);
    // Screening only views the mended text, a temporary that lasts until the end of this
    // statement, so it has to run here.
    const Result<std::string> plain = Screening(withSoundReferences(utf8)).run();
    if (!plain)
        return plain.failure();
    auto document = std::make_shared<TiXmlDocument>();
    document->Parse(plain->c_str(), nullptr, TIXML_ENCODING_UTF8);
    // An empty document is let through to get the same failure as one without a root.
    if (document->Error() && document->ErrorId() != TiXmlBase::TIXML_ERROR_DOCUMENT_EMPTY)
        return Failure{document->ErrorDesc()};
    if (!document->RootElement())
        return Failure{kNoRoot};
    return LevelFile(std::move(document));
}

LevelElement LevelFile::root() const {
    return LevelElement(m_document->RootElement());
}

} // namespace tessarine::viewer
