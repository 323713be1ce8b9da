#include "viewer/base/GDataFormats.h"
#include "viewer/base/Json.h"
#include "viewer/base/Text.h"

#include <algorithm>
#include <atomic>
#include <future>
#include <map>

namespace tessarine::viewer {
namespace {

/// The brackets around a scene in a layout.
constexpr int kAroundScene = 6;

/// By the place at which the library finds them.
using Elements = std::map<std::ptrdiff_t, GDataPtr>;

std::string attributeText(const Json::Value& value) {
    if (value.isBool())
        return value.asBool() ? "1" : "0";
    // Reals were floats before they were written, so 0.1 comes back as "0.1".
    if (value.type() == Json::realValue)
        return formatNumber(toFloat(formatNumber(value.asDouble())));
    return value.isArray() || value.isObject() ? std::string() : unescaped(value.asString());
}

/// `known` elements need no reading.
void fill(GData& element, const Json::Value& object, const Elements& known) {
    if (!object.isObject())
        return;
    GDataGroup children;
    element.reserveAttrs(
        std::count_if(object.begin(), object.end(), [](const Json::Value& member) { return !member.isArray(); }));
    for (auto member = object.begin(); member != object.end(); ++member) {
        const std::string name = member.name();
        if (!member->isArray() || !name.starts_with('_')) {
            element.setAttr(name, attributeText(*member));
            continue;
        }
        for (const Json::Value& item : *member) {
            const auto found = known.find(item.getOffsetStart());
            GDataPtr& child = children.emplace_back(found == known.end() ? std::make_shared<GData>() : found->second);
            child->setTag(name.substr(1));
            if (found == known.end())
                fill(*child, item, known);
        }
    }
    std::ranges::stable_sort(children, {}, [](const GDataPtr& child) { return child->getInt("ord", -1); });
    for (GDataPtr& child : children)
        element.appendChild(std::move(child));
}

/// Reads the scenes of a layout one by one and leaves "{}" for each in `outline`, since the library's values take many
/// times the room of their text. False for what only the library can judge as a whole.
bool readScenes(std::string_view text, std::string& outline, Elements& scenes) {
    std::vector<std::pair<std::string_view, GDataPtr>> found;
    std::size_t copied = 0;
    int depth = 0;
    bool isQuoted = false;
    for (std::size_t at = 0; at < text.size(); ++at) {
        const char c = text[at];
        if (c == '"') {
            isQuoted = !isQuoted;
        } else if (isQuoted) {
            at += c == '\\' ? 1 : 0;
        } else if (c == '{' || c == '[') {
            if (depth++ == kAroundScene) {
                outline += text.substr(copied, at - copied);
                copied = at;
            }
        } else if (c == '}' || c == ']') {
            if (--depth != kAroundScene)
                continue;
            found.emplace_back(text.substr(copied, at + 1 - copied), std::make_shared<GData>());
            scenes[std::ssize(outline)] = found.back().second;
            outline += "{}";
            copied = at + 1;
        }
        // A comment may hold any brackets.
        if (depth == 2 * kDeepestElement || (c == '/' && !isQuoted))
            return false;
    }
    outline += text.substr(copied);
    // Two threads share the work, and each takes the next one when it is done: scenes are far larger than screens.
    std::atomic<std::size_t> next = 0;
    const auto read = [&] {
        for (std::size_t at = next++; at < found.size(); at = next++) {
            const Result<Json::Value> scene = parseJson(found[at].first);
            if (!scene)
                return false;
            fill(*found[at].second, *scene, {});
        }
        return true;
    };
    std::future<bool> helper = std::async(read);
    return read() && helper.get();
}

} // namespace

LoadResult readJsonMirror(std::string_view text, GData& root) {
    std::string outline;
    Elements scenes;
    Result<Json::Value> document = readScenes(text, outline, scenes) ? parseJson(outline) : Failure{};
    // The message for a damaged text tells the place in it.
    if (!document) {
        scenes.clear();
        document = parseJson(text);
    }
    if (!document)
        return {"the JSON document is malformed", document.reason()};
    GData holder;
    fill(holder, *document, scenes);
    if (holder.children().empty())
        return {"the JSON document holds no element", {}};
    root = std::move(*holder.children().front());
    return {};
}

} // namespace tessarine::viewer
