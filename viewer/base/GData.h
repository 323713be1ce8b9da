#pragma once

#include "common/files/Result.h"

#include <cstdint>
#include <filesystem>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace tessarine::viewer {

class GData;
/// Elements are shared: an object keeps its element alive when the file's tree is dropped.
using GDataPtr = std::shared_ptr<GData>;
/// The child elements of one tag in document order. It is a copy of the list, so the tree may change during a walk.
using GDataGroup = std::vector<GDataPtr>;

/// How reading a document went.
struct [[nodiscard]] LoadResult {
    /// A short reason; empty on success.
    std::string error;
    /// The text at the place where reading stopped.
    std::string line;

    explicit operator bool() const { return error.empty(); }
};

/// The engine's XML element: a tag, attributes in order and child elements in order.
///
/// Getters give their default for an attribute that is missing or empty. In a dotted path ("p0.stats.score") every
/// name but the last picks the first child of that tag, and the last names an attribute. Large elements
/// index their names as they are searched, so not even a constant one may be used by two threads at once.
class GData {
public:
    struct Attribute {
        std::string name;
        std::string value;
    };

    GData();
    explicit GData(std::string tag);
    ~GData();
    GData(GData&& other) noexcept;
    GData& operator=(GData&& other) noexcept;
    GData(const GData&) = delete;
    GData& operator=(const GData&) = delete;

    /// Reads XML (UTF-8 or Windows-1251) or its JSON mirror. A failure leaves this element as it was.
    LoadResult load(const std::filesystem::path& path, bool unscramble = false);
    /// Also takes the scrambled form.
    LoadResult loadFromString(std::string_view text);
    /// The bytes of a file, made plain when `unscramble` is set and they are scrambled.
    static Result<std::string> readFile(const std::filesystem::path& path, bool unscramble);
    /// Replaces the file in one step, unless it holds the same already. A failure is also logged.
    Status save(const std::filesystem::path& path, bool scramble = false) const;
    [[nodiscard]] std::string toXml() const;
    /// On one line and with quotes escaped, to stand inside a JSON string.
    [[nodiscard]] std::string toString() const;
    /// Replaces the content with the name=value pairs of a URL's query.
    void fromUrlQuery(std::string_view url);
    /// A deep copy.
    [[nodiscard]] GDataPtr copy() const;

    [[nodiscard]] const std::string& tag() const { return m_tag; }
    void setTag(std::string tag);

    [[nodiscard]] const std::vector<Attribute>& attrs() const { return m_attributes; }
    /// Null when missing; an empty attribute is found. Valid until an attribute is set.
    [[nodiscard]] const std::string* findAttr(std::string_view name) const;
    /// Whether the attribute is there and not empty.
    [[nodiscard]] bool has(std::string_view name) const { return !text(name).empty(); }
    [[nodiscard]] std::string getStr(std::string_view name, std::string_view fallback = {}) const;
    [[nodiscard]] int getInt(std::string_view name, int fallback = 0) const;
    [[nodiscard]] std::int64_t getInt64(std::string_view name, std::int64_t fallback = 0) const;
    [[nodiscard]] std::uint64_t getUInt64(std::string_view name, std::uint64_t fallback = 0) const;
    /// True only for the value 1.
    [[nodiscard]] bool getBool(std::string_view name, bool fallback = false) const;
    [[nodiscard]] float getFloat(std::string_view name, float fallback = 0) const;
    /// Takes "," for the decimal point as well.
    [[nodiscard]] float getFloatComma(std::string_view name, float fallback = 0) const;
    [[nodiscard]] std::uint32_t getHex(std::string_view name, std::uint32_t fallback = 0) const;
    [[nodiscard]] std::vector<int> getIntArray(std::string_view name) const;
    /// A text of 2, 4, 6 or 8 hexadecimal digits fills the first one to four components; any other fills none.
    void getHexColor(std::string_view name, std::span<int> components) const;
    void setAttr(std::string_view name, std::string_view value);
    /// Spares the list of attributes to grow step by step, and to keep more room than it needs.
    void reserveAttrs(std::size_t count) { m_attributes.reserve(count); }
    bool removeAttr(std::string_view name);
    void clearAttrs();

    [[nodiscard]] const GDataGroup& children() const { return m_children; }
    /// Empty when there is no such child.
    [[nodiscard]] GDataGroup findGroup(std::string_view tag) const;
    /// The first child of a tag, or null.
    [[nodiscard]] GData* findChild(std::string_view tag) const;
    /// Appends a child; with `first`, only when there is none of that tag yet.
    GData& addChild(std::string_view tag, bool first = false);
    void appendChild(GDataPtr child) { m_children.push_back(std::move(child)); }
    bool removeChild(const GData* child);
    bool removeChildren(std::string_view tag);
    void clearChildren();
    /// The children of a tag, with their children of that tag, and so on.
    [[nodiscard]] int countNodes(std::string_view tag) const;

    /// Whether the path leads to an attribute, even an empty one.
    [[nodiscard]] bool hasPath(std::string_view path) const { return findValue(path) != nullptr; }
    [[nodiscard]] const std::string* findValue(std::string_view path) const;
    [[nodiscard]] std::string getValue(std::string_view path, std::string_view fallback = {}) const;
    [[nodiscard]] int getValueInt(std::string_view path, int fallback = 0) const;
    [[nodiscard]] std::int64_t getValueInt64(std::string_view path, std::int64_t fallback = 0) const;
    [[nodiscard]] float getValueFloat(std::string_view path, float fallback = 0) const;
    /// Makes the missing elements on the way. A path that could not be saved and read again is logged and refused.
    void setValue(std::string_view path, std::string_view value);
    void setValueInt(std::string_view path, int value) { setValue(path, std::to_string(value)); }
    void setValueInt64(std::string_view path, std::int64_t value) { setValue(path, std::to_string(value)); }
    void setValueUInt64(std::string_view path, std::uint64_t value) { setValue(path, std::to_string(value)); }
    void setValueFloat(std::string_view path, float value, int decimals = 6);
    /// Here the last name of the path is a tag too.
    [[nodiscard]] GDataGroup getGroupAt(std::string_view path) const;
    bool removeChildrenAt(std::string_view path);

private:
    struct Indexes;

    [[nodiscard]] Indexes& indexes() const;
    /// The number of attributes when there is none of that name.
    [[nodiscard]] std::size_t attrPosition(std::string_view name) const;
    /// Where the search for the children of a tag begins, and how many it can find at most.
    [[nodiscard]] std::pair<std::size_t, std::size_t> childRange(std::string_view tag) const;
    template <typename Predicate>
    bool removeChildrenIf(Predicate isRemoved);
    [[nodiscard]] std::string_view text(std::string_view name) const;
    [[nodiscard]] std::string_view textAt(std::string_view path) const;
    LoadResult parse(std::string_view text);

    std::string m_tag;
    std::vector<Attribute> m_attributes;
    GDataGroup m_children;
    mutable std::unique_ptr<Indexes> m_indexes;
};

} // namespace tessarine::viewer
