/*
 * Parses the text of nested blocks into a tree of TGeoParser nodes and looks up values in a node
 * by key. BlockReader eats its text from the front: block reads a class name and its braces, and
 * readEntry sorts what lies between into strings, children and lines, calling block again for a
 * child. A failure at any depth passes up as an empty optional, so a caller gets the whole tree or
 * nothing.
 */
#include "assetcomposer/base/models/TGeoParser.h"

#include "common/files/qt/QtFiles.h"

#include <charconv>
#include <cstdio>
#include <string_view>

namespace tessarine::assets {

namespace {

// Bounds the recursion between block and readEntry, so that extremely deep nesting ends in a parse
// error and not in a stack overflow.
constexpr int kDeepestBlock = 64;
constexpr std::string_view kBlanks = " \t\r\n";
constexpr std::string_view kWordCharacters = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789";

// The returned nullopt converts to any optional, so a caller can print and fail in one statement.
std::nullopt_t complain(const char* token) {
    std::fputs(token, stdout);
    return std::nullopt;
}

template <typename Number>
Number leadingNumber(const QByteArray& text) {
    const QByteArray digits = text.trimmed();
    Number number{};
    // from_chars accepts no leading plus, hence the skip. It stops at the first character that
    // does not fit, so "12abc" gives 12, and without a number the result stays 0.
    std::from_chars(digits.begin() + (digits.startsWith('+') ? 1 : 0), digits.end(), number);
    return number;
}

/// Reads blocks off the front of a text.
class BlockReader {
public:
    // Keeps only a view, so the text must outlive the reader; the pieces taken from it are copies.
    explicit BlockReader(std::string_view text) : m_rest(text) {}

    [[nodiscard]] bool atEnd() const { return m_rest.empty(); }

    std::optional<TGeoParser> block(int depth) {
        takeUntil("C");
        if (atEnd())
            return complain("CLASS_NOT_FOUND");
        TGeoParser result;
        result.className = takeWhile(kWordCharacters);
        takeUntil("{");
        if (atEnd())
            return complain("{ NOT_FOUND");
        take(1);
        // Blanks are skipped before each look at the closing brace. Every entry consumes at least
        // one character, so the loop comes to an end even on malformed text.
        for (takeWhile(kBlanks); !m_rest.starts_with('}'); takeWhile(kBlanks)) {
            if (atEnd() || depth > kDeepestBlock || !readEntry(result, depth))
                return std::nullopt;
        }
        take(1);
        // The line end after the brace is taken too, because parse rejects a text that has
        // anything left behind its outermost block.
        takeWhile("\r");
        takeWhile("\n");
        return result;
    }

private:
    bool readEntry(TGeoParser& parent, int depth) {
        if (m_rest.starts_with('"')) {
            parent.strings.push_back(quoted());
        } else if (m_rest.starts_with('C')) {
            // A capital C always opens a child block here, so no key can begin with one.
            std::optional<TGeoParser> child = block(depth + 1);
            if (!child)
                return false;
            parent.children.push_back(*std::move(child));
        } else {
            takeUntil(kWordCharacters);
            const QByteArray key = takeWhile(kWordCharacters);
            take(1);
            takeWhile(kBlanks);
            // An unquoted value runs to the end of its line and may hold braces: "v {1,2,3}" gives
            // the key "v" and the value "{1,2,3}".
            parent.lines.emplace_back(key, m_rest.starts_with('"') ? quoted() : takeUntil("\r\n"));
        }
        return true;
    }

    /// What follows the closing quote on its line is dropped.
    QByteArray quoted() {
        take(1);
        // Without a closing quote this takes the rest of the text, and the enclosing block then
        // fails at the end.
        const QByteArray text = takeUntil("\"");
        takeUntil("\n");
        return text;
    }

    QByteArray take(std::size_t count) {
        // When a search finds nothing, count is npos and substr cuts it to what is left, so
        // everything is taken and atEnd becomes true.
        const std::string_view taken = m_rest.substr(0, count);
        m_rest.remove_prefix(taken.size());
        return {taken.data(), static_cast<int>(taken.size())};
    }
    QByteArray takeUntil(std::string_view characters) { return take(m_rest.find_first_of(characters)); }
    QByteArray takeWhile(std::string_view characters) { return take(m_rest.find_first_not_of(characters)); }

    std::string_view m_rest;
};

} // namespace

std::optional<QByteArray> readModelFile(const QString& path) {
    const Result<QByteArray> bytes = readFile(path);
    if (!bytes)
        return complain("ERR_FILE_OPEN");
    // An empty file counts as a failure, so a returned text has at least one byte.
    if (bytes->isEmpty())
        return complain("ERR_FILE_LEN");
    return *bytes;
}

std::optional<TGeoParser> TGeoParser::loadFile(const QString& path) {
    const std::optional<QByteArray> text = readModelFile(path);
    return text ? parse(*text) : std::nullopt;
}

std::optional<TGeoParser> TGeoParser::parse(const QByteArray& text) {
    BlockReader reader({text.constData(), static_cast<std::size_t>(text.size())});
    std::optional<TGeoParser> top = reader.block(0);
    if (!top || !reader.atEnd())
        return complain("PARSE_ERROR");
    return top;
}

// Looks only at the node's own lines, not at its children, and the first of several equal keys
// wins. A missing key gives an empty text, which getInt and getFloat turn into 0.
QByteArray TGeoParser::getString(const char* key) const {
    for (const auto& [name, value] : lines) {
        if (name == key)
            return value;
    }
    return {};
}

int TGeoParser::getInt(const char* key) const {
    return leadingNumber<int>(getString(key));
}

double TGeoParser::getFloat(const char* key) const {
    return leadingNumber<double>(getString(key));
}

} // namespace tessarine::assets
