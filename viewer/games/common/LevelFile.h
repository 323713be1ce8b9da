#pragma once

#include "common/files/Result.h"

#include <memory>
#include <string_view>
#include <vector>

class TiXmlDocument;
class TiXmlElement;

namespace tessarine::viewer {

/// An element of a level file, valid as long as that file. A missing element is false and has no content, so look-ups
/// can be chained.
class LevelElement {
public:
    explicit LevelElement(const TiXmlElement* element = nullptr) : m_element(element) {}
    explicit operator bool() const { return m_element != nullptr; }

    [[nodiscard]] std::string_view tag() const;
    /// The text that it begins with, each run of white space condensed into one blank.
    [[nodiscard]] std::string_view text() const;

    [[nodiscard]] std::optional<std::string_view> findStr(const char* name) const;
    /// Nothing for an attribute that is missing or does not begin with a number. A huge number becomes the nearest
    /// that fits.
    [[nodiscard]] std::optional<int> findInt(const char* name) const;
    /// Never infinite or NaN.
    [[nodiscard]] std::optional<float> findFloat(const char* name) const;
    [[nodiscard]] std::string getStr(const char* name, std::string_view fallback = {}) const {
        return std::string(findStr(name).value_or(fallback));
    }
    [[nodiscard]] int getInt(const char* name, int fallback = 0) const { return findInt(name).value_or(fallback); }
    [[nodiscard]] float getFloat(const char* name, float fallback = 0) const {
        return findFloat(name).value_or(fallback);
    }
    /// Names and values in the file's order.
    [[nodiscard]] std::vector<std::pair<std::string_view, std::string_view>> attributes() const;

    /// The first child of a tag.
    [[nodiscard]] LevelElement child(const char* tag) const;
    /// Without a tag, all of them.
    [[nodiscard]] std::vector<LevelElement> children(const char* tag = nullptr) const;
    /// The first child of a tag whose "id" is that number.
    [[nodiscard]] LevelElement childWithId(const char* tag, int id) const;

private:
    const TiXmlElement* m_element;
};

/// An XML file in which a designer keeps a game's levels. Nothing is logged here: each game words its own failures.
class LevelFile {
public:
    static constexpr std::size_t kLargestSize = 16 << 20;
    /// The reason for a file that holds nothing but comments and declarations.
    static constexpr const char* kNoRoot = "the file holds no element";

    /// `name` may not lead out of the project's folder, which is empty or ends with "/".
    [[nodiscard]] static Result<LevelFile> load(const std::string& projectFolder, const std::string& name);
    [[nodiscard]] static Result<LevelFile> parse(std::string_view text);

    /// The first element, whatever its name.
    [[nodiscard]] LevelElement root() const;
    [[nodiscard]] LevelElement findLevel(int id) const { return root().childWithId("level", id); }

private:
    explicit LevelFile(std::shared_ptr<const TiXmlDocument> document) : m_document(std::move(document)) {}

    std::shared_ptr<const TiXmlDocument> m_document;
};

} // namespace tessarine::viewer
