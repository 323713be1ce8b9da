/*
 * Makes one random change to an XML text for the fuzzer. Two scans note where attributes and
 * elements lie, without a real parser, and a generator started from the seed picks the change and
 * its place. The same text and seed thus give the same result. The positions hold for the
 * unchanged text only, so each call makes a single change.
 */
#include "tests/fuzz/main/XmlMutator.h"

#include <random>
#include <string_view>
#include <vector>

namespace tessarine::fuzz {
namespace {

constexpr std::size_t kNone = std::string::npos;

// Put between the quotes as they are, so special characters are already escaped, as in
// "&lt;&amp;".
const std::vector<std::string_view> kEdgeValues{
    "",      "0",       "1",         "2",       "3",   "4",          "5",          "-1",          "-2",
    "-3",    "0.5",     "-0.5",      "7",       "10",  "100",        "1000",       "65536",       "1e-40",
    "3e38",  "-3e38",   "1e300",     "nan",     "inf", "2147483646", "2147483647", "-2147483648", "9223372036854775807",
    "1,2,3", "0,0,0,0", ",",         "/",       "..",  "../a",       "a/b/",       "a.b",         "%s%n",
    "%1",    "&#10;",   "&lt;&amp;", "\xD0\xAF"};

struct Span {
    std::size_t start;
    std::size_t end;
};

/// An attribute with the blank before it, and the part of it between the quotes.
struct Attribute {
    Span whole;
    Span value;
};

std::vector<Attribute> attributesOf(std::string_view text) {
    std::vector<Attribute> found;
    for (std::size_t equals = text.find("=\""); equals != kNone; equals = text.find("=\"", equals + 1)) {
        // In <a w="10"/> the = is at 4, the blank at 2 and the closing quote at 8, so whole is 2
        // to 9 and value 6 to 8, each end being one past the last character.
        const std::size_t blank = text.rfind(' ', equals);
        const std::size_t quote = text.find('"', equals + 2);
        if (blank != kNone && quote != kNone)
            found.push_back({{blank, quote + 1}, {equals + 2, quote}});
    }
    return found;
}

/// From the start tag to the end of the end tag.
std::vector<Span> elementsOf(std::string_view text) {
    std::vector<Span> found;
    // The start tags not yet closed, innermost last. An end tag is paired with the last one,
    // without comparing names.
    std::vector<std::size_t> open;
    for (std::size_t start = text.find('<'); start != kNone; start = text.find('<', start + 1)) {
        const std::size_t end = text.find('>', start);
        if (end == kNone)
            break;
        if (text[end - 1] == '/') {
            // An element without content is complete at once. In <a><b/></a> this finds 3 to 7
            // first, and the end tag then adds 0 to 11.
            found.push_back({start, end + 1});
        } else if (text[start + 1] == '/' && !open.empty()) {
            found.push_back({open.back(), end + 1});
            open.pop_back();
        } else if (text[start + 1] != '?') {
            open.push_back(start);
        }
    }
    return found;
}

enum class Change { EdgeValue, OtherValue, DropAttribute, DropElement, RepeatElement, CopyElement };

/// The more often one is listed, the more often it is made.
const std::vector<Change> kChanges{Change::EdgeValue,   Change::EdgeValue,     Change::EdgeValue,
                                   Change::EdgeValue,   Change::OtherValue,    Change::DropAttribute,
                                   Change::DropElement, Change::RepeatElement, Change::CopyElement};

} // namespace

bool mutateXml(std::string& text, unsigned seed) {
    const std::vector<Attribute> attributes = attributesOf(text);
    const std::vector<Span> elements = elementsOf(text);
    // Also protects anyOf(), which would divide by zero on an empty list.
    if (attributes.empty() || elements.empty())
        return false;

    std::minstd_rand random(seed);
    const auto anyOf = [&](const auto& list) { return list[random() % list.size()]; };
    // Returns a string of its own, so the text can be changed while the copy is put in.
    const auto copyOf = [&](Span span) { return text.substr(span.start, span.end - span.start); };
    const auto replace = [&](Span span, std::string_view with) {
        text.replace(span.start, span.end - span.start, with);
    };

    const Attribute attribute = anyOf(attributes);
    const Span element = anyOf(elements);
    // Four of the nine entries are EdgeValue, so it is picked about four times in nine.
    switch (anyOf(kChanges)) {
    case Change::EdgeValue:
        replace(attribute.value, anyOf(kEdgeValues));
        break;
    case Change::OtherValue:
        replace(attribute.value, copyOf(anyOf(attributes).value));
        break;
    case Change::DropAttribute:
        replace(attribute.whole, {});
        break;
    case Change::DropElement:
        replace(element, {});
        break;
    case Change::RepeatElement:
        text.insert(element.end, copyOf(element));
        break;
    case Change::CopyElement:
        text.insert(anyOf(elements).end, copyOf(element));
        break;
    }
    return true;
}

} // namespace tessarine::fuzz
