#include "viewer/base/GData.h"

#include "common/files/Files.h"
#include "common/files/Paths.h"
#include "common/formats/Scrambling.h"
#include "viewer/base/GDataFormats.h"
#include "viewer/base/Log.h"
#include "viewer/base/Text.h"

#include <algorithm>
#include <cerrno>

namespace tessarine::viewer {
namespace {

std::string_view documentStart(std::string_view text) {
    return trimmed(withoutByteOrderMark(text));
}

/// Walks to the element that holds the last name of a path, and leaves that name in `path`.
template <typename Element>
Element* ownerOf(Element* element, std::string_view& path) {
    for (auto dot = path.find('.'); element && dot != path.npos; dot = path.find('.')) {
        element = element->findChild(path.substr(0, dot));
        path.remove_prefix(dot + 1);
    }
    return element;
}

bool isStorablePath(std::string_view path) {
    return !path.empty() && path.front() != '.' && path.back() != '.' && path.find("..") == path.npos &&
           std::ranges::count(path, '.') < kDeepestElement / 2;
}

} // namespace

LoadResult GData::load(const std::filesystem::path& path, bool unscramble) {
    const Result<std::string> bytes = readFile(path, unscramble);
    return bytes ? parse(*bytes) : LoadResult{bytes.reason(), {}};
}

LoadResult GData::loadFromString(std::string_view text) {
    return parse(isScrambled(documentStart(text)) && !documentStart(text).starts_with('{')
                     ? scrambled(std::string(text))
                     : std::string(text));
}

LoadResult GData::parse(std::string_view text) {
    text = documentStart(text);
    GData fresh;
    LoadResult result = text.starts_with('{') ? readJsonMirror(text, fresh) : readXml(text, fresh);
    if (result)
        *this = std::move(fresh);
    return result;
}

Result<std::string> GData::readFile(const std::filesystem::path& path, bool unscramble) {
    Result<std::string> bytes = tessarine::readFile(path);
    if (bytes && unscramble)
        return unscrambled(*std::move(bytes));
    return bytes;
}

Status GData::save(const std::filesystem::path& path, bool scramble) const {
    Status status = writeFile(path, scramble ? scrambled(toXml()) : toXml());
    if (!status)
        logError("Error %d saving XML file %s!", errno, pathToUtf8(path).c_str());
    return status;
}

std::string GData::toXml() const {
    return writeXml(*this, XmlLayout::Indented);
}

std::string GData::toString() const {
    return strReplaceAll(strReplaceAll(writeXml(*this, XmlLayout::OneLine), "\\", "\\\\"), "\"", "\\\"");
}

void GData::fromUrlQuery(std::string_view url) {
    clearAttrs();
    clearChildren();
    if (const auto mark = url.find('?'); mark != url.npos)
        url.remove_prefix(mark + 1);
    if (url.starts_with('#'))
        url.remove_prefix(1);
    for (const std::string_view pair : strTok(url, "&?")) {
        const auto equals = pair.find('=');
        if (equals != pair.npos && equals > 0) {
            setAttr(strReplaceAll(strReplaceAll(pair.substr(0, equals), "%5B", "["), "%5D", "]"),
                    pair.substr(equals + 1));
        }
    }
}

GDataPtr GData::copy() const {
    auto result = std::make_shared<GData>(m_tag);
    result->m_attributes = m_attributes;
    for (const GDataPtr& child : m_children)
        result->m_children.push_back(child->copy());
    return result;
}

const std::string* GData::findAttr(std::string_view name) const {
    for (const Attribute& attribute : m_attributes) {
        if (attribute.name == name)
            return &attribute.value;
    }
    return nullptr;
}

std::string_view GData::text(std::string_view name) const {
    const std::string* value = findAttr(name);
    return value ? std::string_view(*value) : std::string_view();
}

std::string GData::getStr(std::string_view name, std::string_view fallback) const {
    const std::string_view value = text(name);
    return std::string(value.empty() ? fallback : value);
}

int GData::getInt(std::string_view name, int fallback) const {
    const std::string_view value = text(name);
    return value.empty() ? fallback : toInt(value);
}

std::int64_t GData::getInt64(std::string_view name, std::int64_t fallback) const {
    return has(name) ? strToInt64(text(name)) : fallback;
}

std::uint64_t GData::getUInt64(std::string_view name, std::uint64_t fallback) const {
    return has(name) ? toUInt64(text(name)) : fallback;
}

bool GData::getBool(std::string_view name, bool fallback) const {
    return getInt(name, fallback ? 1 : 0) == 1;
}

float GData::getFloat(std::string_view name, float fallback) const {
    const std::string_view value = text(name);
    return value.empty() ? fallback : toFloat(value);
}

float GData::getFloatComma(std::string_view name, float fallback) const {
    return has(name) ? toFloat(strReplaceAll(text(name), ",", ".")) : fallback;
}

std::uint32_t GData::getHex(std::string_view name, std::uint32_t fallback) const {
    return parseHex(text(name)).value_or(fallback);
}

std::vector<int> GData::getIntArray(std::string_view name) const {
    return parseIntList(text(name));
}

void GData::getHexColor(std::string_view name, std::span<int> components) const {
    const std::string_view digits = text(name);
    if (digits.size() % 2 != 0 || digits.size() > 8)
        return;
    for (std::size_t i = 0; i < std::min(components.size(), digits.size() / 2); ++i)
        components[i] = static_cast<int>(parseHex(digits.substr(2 * i, 2)).value_or(0));
}

void GData::setAttr(std::string_view name, std::string_view value) {
    const auto found = std::ranges::find(m_attributes, name, &Attribute::name);
    if (found != m_attributes.end())
        found->value = value;
    else
        m_attributes.push_back({std::string(name), std::string(value)});
}

bool GData::removeAttr(std::string_view name) {
    return std::erase_if(m_attributes, [name](const Attribute& attribute) { return attribute.name == name; }) > 0;
}

GDataGroup GData::findGroup(std::string_view tag) const {
    GDataGroup group;
    for (const GDataPtr& child : m_children) {
        if (child->m_tag == tag)
            group.push_back(child);
    }
    return group;
}

GData* GData::findChild(std::string_view tag) const {
    for (const GDataPtr& child : m_children) {
        if (child->m_tag == tag)
            return child.get();
    }
    return nullptr;
}

GData& GData::addChild(std::string_view tag, bool first) {
    if (GData* existing = first ? findChild(tag) : nullptr)
        return *existing;
    return *m_children.emplace_back(std::make_shared<GData>(std::string(tag)));
}

bool GData::removeChild(const GData* child) {
    return std::erase_if(m_children, [child](const GDataPtr& each) { return each.get() == child; }) > 0;
}

bool GData::removeChildren(std::string_view tag) {
    return std::erase_if(m_children, [name = std::string(tag)](const GDataPtr& each) { return each->m_tag == name; }) >
           0;
}

int GData::countNodes(std::string_view tag) const {
    int count = 0;
    for (const GDataPtr& child : findGroup(tag))
        count += 1 + child->countNodes(tag);
    return count;
}

const std::string* GData::findValue(std::string_view path) const {
    const GData* owner = ownerOf(this, path);
    return owner ? owner->findAttr(path) : nullptr;
}

std::string_view GData::textAt(std::string_view path) const {
    const std::string* value = findValue(path);
    return value ? std::string_view(*value) : std::string_view();
}

std::string GData::getValue(std::string_view path, std::string_view fallback) const {
    const std::string_view value = textAt(path);
    return std::string(value.empty() ? fallback : value);
}

int GData::getValueInt(std::string_view path, int fallback) const {
    const std::string_view value = textAt(path);
    return value.empty() ? fallback : toInt(value);
}

std::int64_t GData::getValueInt64(std::string_view path, std::int64_t fallback) const {
    const std::string_view value = textAt(path);
    return value.empty() ? fallback : strToInt64(value);
}

float GData::getValueFloat(std::string_view path, float fallback) const {
    const std::string_view value = textAt(path);
    return value.empty() ? fallback : toFloat(value);
}

void GData::setValue(std::string_view path, std::string_view value) {
    if (!isStorablePath(path)) {
        logMessage("Attempt to save incorrect parameter: %s", std::string(path).c_str());
        return;
    }
    GData* element = this;
    for (auto dot = path.find('.'); dot != path.npos; dot = path.find('.')) {
        element = &element->addChild(path.substr(0, dot), true);
        path.remove_prefix(dot + 1);
    }
    element->setAttr(path, value);
}

void GData::setValueFloat(std::string_view path, float value, int decimals) {
    setValue(path, formatFixed(value, decimals));
}

bool GData::removeValue(std::string_view path) {
    GData* owner = ownerOf(this, path);
    return owner && owner->removeAttr(path);
}

GDataGroup GData::getGroupAt(std::string_view path) const {
    const GData* owner = ownerOf(this, path);
    return owner ? owner->findGroup(path) : GDataGroup();
}

bool GData::removeChildrenAt(std::string_view path) {
    GData* owner = ownerOf(this, path);
    return owner && owner->removeChildren(path);
}

} // namespace tessarine::viewer
