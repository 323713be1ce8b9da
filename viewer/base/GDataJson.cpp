#include "viewer/base/GDataFormats.h"
#include "viewer/base/Json.h"
#include "viewer/base/Text.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

std::string attributeText(const Json::Value& value) {
    if (value.isBool())
        return value.asBool() ? "1" : "0";
    // Reals were floats before they were written, so 0.1 comes back as "0.1".
    if (value.type() == Json::realValue)
        return formatNumber(toFloat(formatNumber(value.asDouble())));
    return value.isArray() || value.isObject() ? std::string() : unescaped(value.asString());
}

void fill(GData& element, const Json::Value& object) {
    if (!object.isObject())
        return;
    GDataGroup children;
    for (auto member = object.begin(); member != object.end(); ++member) {
        const std::string name = member.name();
        if (!member->isArray() || !name.starts_with('_')) {
            element.setAttr(name, attributeText(*member));
            continue;
        }
        for (const Json::Value& item : *member)
            fill(*children.emplace_back(std::make_shared<GData>(name.substr(1))), item);
    }
    std::ranges::stable_sort(children, {}, [](const GDataPtr& child) { return child->getInt("ord", -1); });
    for (GDataPtr& child : children)
        element.appendChild(std::move(child));
}

} // namespace

LoadResult readJsonMirror(std::string_view text, GData& root) {
    const Result<Json::Value> document = parseJson(text);
    if (!document)
        return {"the JSON document is malformed", document.reason()};
    GData holder;
    fill(holder, *document);
    if (holder.children().empty())
        return {"the JSON document holds no element", {}};
    root = std::move(*holder.children().front());
    return {};
}

} // namespace tessarine::viewer
