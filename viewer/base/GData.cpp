/*
 * Holds the element tree that is read from XML or its JSON mirror, searched by name or dotted
 * path, and written back as XML. Reading ends in parse, which fills a separate element and moves
 * it in only on success. Getters reach their values through attrPosition and childRange, which
 * walk short lists and ask a name index about long ones. That index is made on first use, even by
 * const methods, and stores positions, so code that removes entries must reset it. A changed tag
 * reaches the parents' indexes through one global counter.
 */
#include "viewer/base/GData.h"

#include "common/files/Paths.h"
#include "common/formats/Scrambling.h"
#include "viewer/base/GDataFormats.h"
#include "viewer/base/Log.h"
#include "viewer/base/NameIndex.h"
#include "viewer/base/SaveFile.h"
#include "viewer/base/Text.h"

#include <algorithm>
#include <atomic>
#include <cerrno>

namespace tessarine::viewer {
namespace {

/// Walking a list up to this length is quicker than hashing its names.
constexpr std::size_t kLongestWalk = 96;

/// Whenever a long list of attributes grows, every name and value is moved to fresh memory, so it grows in large steps.
constexpr std::size_t kLongListGrowth = 4;

/// Counts the changes of tags. An element does not know its parents, so each of them looks here.
std::atomic<std::uint64_t> renamings = 0;

// The first character decides between JSON and XML, so a byte order mark and blank space have to
// go before it is looked at.
std::string_view documentStart(std::string_view text) {
    return trimmed(withoutByteOrderMark(text));
}

/// Walks to the element that holds the last name of a path, and leaves that name in `path`.
template <typename Element>
Element* ownerOf(Element* element, std::string_view& path) {
    // For "p0.stats.score" this steps to p0, then to stats, and leaves "score". A path without a
    // dot stays at the starting element, and a missing child ends the walk with null.
    for (auto dot = path.find('.'); element && dot != path.npos; dot = path.find('.')) {
        element = element->findChild(path.substr(0, dot));
        path.remove_prefix(dot + 1);
    }
    return element;
}

// Refuses empty names, as in "", ".a", "a." or "a..b". Each dot stands for one level of elements,
// so the count bounds how deep setValue can nest below its element.
bool isStorablePath(std::string_view path) {
    return !path.empty() && path.front() != '.' && path.back() != '.' && path.find("..") == path.npos &&
           std::ranges::count(path, '.') < kDeepestElement / 2;
}

} // namespace

// Both indexes hold only while positions in the lists stay the same. renamingsSeen is the value of
// the global counter when childRange last looked.
struct GData::Indexes {
    NameIndex attributes;
    NameIndex children;
    std::uint64_t renamingsSeen = 0;
};

// Constructors and destructor are defined here because the unique_ptr to Indexes needs the
// complete type to delete it.
GData::GData() = default;

GData::GData(std::string tag) : m_tag(std::move(tag)) {}

GData::~GData() = default;

GData::GData(GData&& other) noexcept {
    *this = std::move(other);
}

GData& GData::operator=(GData&& other) noexcept {
    // Going through setTag counts a changed tag, so a parent that has indexed this element
    // notices. The indexes can move along because the lists keep their positions.
    setTag(other.m_tag);
    m_attributes = std::move(other.m_attributes);
    m_indexes = std::move(other.m_indexes);
    // Last, since `other` may be one of the children that go.
    m_children = std::exchange(other.m_children, {});
    return *this;
}

void GData::setTag(std::string tag) {
    // A count makes every large element drop its child index at its next search, so setting the
    // same tag again, or a first tag, is not counted.
    if (!m_tag.empty() && m_tag != tag)
        ++renamings;
    m_tag = std::move(tag);
}

GData::Indexes& GData::indexes() const {
    if (!m_indexes)
        m_indexes = std::make_unique<Indexes>();
    return *m_indexes;
}

std::size_t GData::attrPosition(std::string_view name) const {
    const std::size_t size = m_attributes.size();
    const auto nameAt = [this](std::size_t i) -> std::string_view { return m_attributes[i].name; };
    std::size_t at = 0;
    // The index only says where to start. The loop below still compares names, and ends at size
    // when there is no match.
    if (size > kLongestWalk)
        at = indexes().attributes.find(name, size, nameAt).first;
    while (at < size && m_attributes[at].name != name)
        ++at;
    return at;
}

std::pair<std::size_t, std::size_t> GData::childRange(std::string_view tag) const {
    const std::size_t size = m_children.size();
    // A short list is returned whole, so callers must compare tags themselves and take the count
    // only as an upper limit.
    if (size <= kLongestWalk)
        return {0, size};
    // The exchange stores the new count and compares the old one in one go: 4 seen and 6 now drops
    // the index, while the next search finds 6 and keeps it.
    if (const std::uint64_t now = renamings; std::exchange(indexes().renamingsSeen, now) != now)
        indexes().children = {};
    const auto tagAt = [this](std::size_t i) -> std::string_view { return m_children[i]->m_tag; };
    const auto range = indexes().children.find(tag, size, tagAt);
    return {range.first, range.count};
}

template <typename Predicate>
bool GData::removeChildrenIf(Predicate isRemoved) {
    // Erasing moves later children forward, which makes the stored positions wrong.
    const bool removed = std::erase_if(m_children, isRemoved) > 0;
    if (removed && m_indexes)
        m_indexes->children = {};
    return removed;
}

LoadResult GData::load(const std::filesystem::path& path, bool unscramble) {
    const Result<std::string> bytes = readFile(path, unscramble);
    return bytes ? parse(*bytes) : LoadResult{bytes.reason(), {}};
}

LoadResult GData::loadFromString(std::string_view text) {
    const std::string_view start = documentStart(text);
    // Text that begins with a brace is taken as JSON even if isScrambled would accept it.
    return isScrambled(start) && !start.starts_with('{') ? parse(scrambled(std::string(text))) : parse(text);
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
    // The qualifier is needed, since a plain readFile would find this method itself.
    Result<std::string> bytes = tessarine::readFile(path);
    if (bytes && unscramble)
        return unscrambled(*std::move(bytes));
    return bytes;
}

Status GData::save(const std::filesystem::path& path, bool scramble) const {
    // The text is made in the form the file will hold, so it can be compared with the file's raw
    // bytes. A file that cannot be read counts as different and is written.
    const std::string text = scramble ? scrambled(toXml()) : toXml();
    // A write waits for the disk.
    if (const Result<std::string> present = readFile(path, false); present && *present == text)
        return {};
    Status status = writeSave(path, text);
    if (!status)
        logError("Error %d saving XML file %s!", errno, pathToUtf8(path).c_str());
    return status;
}

std::string GData::toXml() const {
    return writeXml(*this, XmlLayout::Indented);
}

std::string GData::toString() const {
    // Backslashes have to be doubled first. In the other order, those added before the quotes
    // would be doubled too and no longer escape them.
    return strReplaceAll(strReplaceAll(writeXml(*this, XmlLayout::OneLine), "\\", "\\\\"), "\"", "\\\"");
}

void GData::fromUrlQuery(std::string_view url) {
    // The old content goes before the text is read, so `url` must not be a view of this element's
    // own attributes.
    clearAttrs();
    clearChildren();
    if (const auto mark = url.find('?'); mark != url.npos)
        url.remove_prefix(mark + 1);
    if (url.starts_with('#'))
        url.remove_prefix(1);
    for (const std::string_view pair : strTok(url, "&?")) {
        const auto equals = pair.find('=');
        // From "page?a=1&b%5B0%5D=2&c&=5" come a as "1" and b[0] as "2"; "c" has no equals sign
        // and "=5" no name, so both are skipped. Values stay encoded, and the last of several
        // equal names wins.
        if (equals != pair.npos && equals > 0) {
            setAttr(strReplaceAll(strReplaceAll(pair.substr(0, equals), "%5B", "["), "%5D", "]"),
                    pair.substr(equals + 1));
        }
    }
}

// Indexes are not copied; the new elements make their own when a long list is searched.
GDataPtr GData::copy() const {
    auto result = std::make_shared<GData>(m_tag);
    result->m_attributes = m_attributes;
    for (const GDataPtr& child : m_children)
        result->m_children.push_back(child->copy());
    return result;
}

const std::string* GData::findAttr(std::string_view name) const {
    const std::size_t at = attrPosition(name);
    return at < m_attributes.size() ? &m_attributes[at].value : nullptr;
}

// A missing and an empty attribute look the same here, which is how the getters come to treat them
// alike. The view points into the attribute, so it must be used before that changes.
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
    // The fallback becomes 1 or 0 and passes the same test, so a stored 2 is false whatever the
    // fallback.
    return getInt(name, fallback ? 1 : 0) == 1;
}

float GData::getFloat(std::string_view name, float fallback) const {
    const std::string_view value = text(name);
    return value.empty() ? fallback : toFloat(value);
}

float GData::getFloatComma(std::string_view name, float fallback) const {
    return has(name) ? toFloat(text(name)) : fallback;
}

std::uint32_t GData::getHex(std::string_view name, std::uint32_t fallback) const {
    // Unlike in getInt, the fallback also stands in for text that the parser refuses.
    return parseHex(text(name)).value_or(fallback);
}

std::vector<int> GData::getIntArray(std::string_view name) const {
    return parseIntList(text(name));
}

void GData::getHexColor(std::string_view name, std::span<int> components) const {
    const std::string_view digits = text(name);
    if (digits.size() % 2 != 0 || digits.size() > 8)
        return;
    // "FF8000" sets three components to 255, 128 and 0 and leaves a fourth as it was. A pair that
    // parseHex refuses gives 0.
    for (std::size_t i = 0; i < std::min(components.size(), digits.size() / 2); ++i)
        components[i] = static_cast<int>(parseHex(digits.substr(2 * i, 2)).value_or(0));
}

void GData::setAttr(std::string_view name, std::string_view value) {
    const std::size_t size = m_attributes.size();
    // A name that is already there keeps its place in the order; names stay unique among
    // attributes set this way.
    if (const std::size_t at = attrPosition(name); at < size) {
        m_attributes[at].value = value;
        return;
    }
    // Before the list moves, since the texts may be those of another attribute.
    Attribute added{std::string(name), std::string(value)};
    // A full list of 128 gets room for 512, so the next 384 additions move nothing. Shorter lists
    // are left to the vector's own growth.
    if (size > kLongestWalk && size == m_attributes.capacity())
        m_attributes.reserve(size * kLongListGrowth);
    m_attributes.push_back(std::move(added));
}

bool GData::removeAttr(std::string_view name) {
    const std::size_t at = attrPosition(name);
    if (at == m_attributes.size())
        return false;
    m_attributes.erase(m_attributes.begin() + static_cast<std::ptrdiff_t>(at));
    // Attributes after the gap have moved down by one. The children have not, so their index
    // stays.
    if (m_indexes)
        m_indexes->attributes = {};
    return true;
}

void GData::clearAttrs() {
    m_attributes.clear();
    // This drops the child index as well, which costs only a new one at the next search of a long
    // list.
    m_indexes.reset();
}

GDataGroup GData::findGroup(std::string_view tag) const {
    GDataGroup group;
    // With 200 children, three of them "stg" and the first at 50, an exact range starts at 50 and
    // stops after the third.
    for (auto [at, most] = childRange(tag); at < m_children.size() && group.size() < most; ++at) {
        if (m_children[at]->m_tag == tag)
            group.push_back(m_children[at]);
    }
    return group;
}

GData* GData::findChild(std::string_view tag) const {
    for (std::size_t at = childRange(tag).first; at < m_children.size(); ++at) {
        if (m_children[at]->m_tag == tag)
            return m_children[at].get();
    }
    return nullptr;
}

GData& GData::addChild(std::string_view tag, bool first) {
    if (GData* existing = first ? findChild(tag) : nullptr)
        return *existing;
    // The reference stays valid when more children are added, since the list holds pointers and
    // the elements themselves do not move.
    return *m_children.emplace_back(std::make_shared<GData>(std::string(tag)));
}

bool GData::removeChild(const GData* child) {
    return removeChildrenIf([child](const GDataPtr& each) { return each.get() == child; });
}

bool GData::removeChildren(std::string_view tag) {
    // The tag is copied because the view may belong to a child that is about to go. Looking first
    // spares the copy and the full pass when there is none.
    return findChild(tag) &&
           removeChildrenIf([name = std::string(tag)](const GDataPtr& each) { return each->m_tag == name; });
}

void GData::clearChildren() {
    m_children.clear();
    m_indexes.reset();
}

int GData::countNodes(std::string_view tag) const {
    int count = 0;
    // Only an unbroken chain of the tag is followed: an "a" inside an "a" counts, one inside a "b"
    // does not.
    for (const GDataPtr& child : findGroup(tag))
        count += 1 + child->countNodes(tag);
    return count;
}

const std::string* GData::findValue(std::string_view path) const {
    // ownerOf shortens `path` to its last name, so it has to run before that name is looked up.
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
    // The check comes before any element is made, so a refused path changes nothing.
    if (!isStorablePath(path)) {
        logMessage("Attempt to save incorrect parameter: %s", std::string(path).c_str());
        return;
    }
    GData* element = this;
    for (auto dot = path.find('.'); dot != path.npos; dot = path.find('.')) {
        // For "p0.stats.score" the first p0 and its first stats are reused or made, and score is
        // then set on stats.
        element = &element->addChild(path.substr(0, dot), true);
        path.remove_prefix(dot + 1);
    }
    element->setAttr(path, value);
}

void GData::setValueFloat(std::string_view path, float value, int decimals) {
    setValue(path, formatFixed(value, decimals));
}

GDataGroup GData::getGroupAt(std::string_view path) const {
    const GData* owner = ownerOf(this, path);
    return owner ? owner->findGroup(path) : GDataGroup();
}

bool GData::removeChildrenAt(std::string_view path) {
    // Unlike setValue, this makes no elements on the way; a path that leads nowhere just gives
    // false.
    GData* owner = ownerOf(this, path);
    return owner && owner->removeChildren(path);
}

} // namespace tessarine::viewer
