/*
 * Turns layout XML into one JSON document, with attributes as members and children in arrays
 * grouped by tag.
 */
#include "tests/support/viewer/JsonMirror.h"

#include "viewer/base/GData.h"

#include <json/writer.h>

#include <stdexcept>

namespace tessarine::test {
namespace {

Json::Value mirrorOf(const viewer::GData& element) {
    Json::Value object(Json::objectValue);
    for (const auto& [name, value] : element.attrs())
        object[name] = value;
    for (int position = 0; const viewer::GDataPtr& child : element.children()) {
        Json::Value mirror = mirrorOf(*child);
        // Grouping loses the order between different tags, so each child keeps its position:
        // children a, b, a become `_a` with `ord` 0 and 2 and `_b` with `ord` 1.
        mirror["ord"] = position++;
        object['_' + child->tag()].append(std::move(mirror));
    }
    return object;
}

} // namespace

std::string jsonMirror(const std::string& xml) {
    viewer::GData root;
    if (!root.loadFromString(xml))
        throw std::runtime_error("no layout: " + xml);
    Json::Value document;
    document['_' + root.tag()].append(mirrorOf(root));
    return Json::writeString(Json::StreamWriterBuilder(), document);
}

} // namespace tessarine::test
