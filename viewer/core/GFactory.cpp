/*
 * Maps the tags of scene files to functions that build objects. `add` fills two tables, one from
 * tag to creator and one from type code to class name, and `Create` looks up the first and lets
 * the creator build the object in the engine.
 */
#include "viewer/core/GFactory.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"

namespace tessarine::viewer {

bool GFactory::add(std::string_view tag, const ClassInfo& info, Creator creator) {
    const std::string_view name = info.name;
    // `emplace` keeps an entry that is there, so this is the first class to claim the code. The
    // same class may come again with a second tag, as GMachine does with "mwindow".
    // `TypeCode::Any` can be shared.
    const std::string_view holder =
        info.type == TypeCode::Any ? name : m_classes.emplace(info.type, name).first->second;
    if (holder != name)
        logError("GFactory::Register %s has the type code %d of %s", info.name, static_cast<int>(info.type),
                 std::string(holder).c_str());
    else if (!m_creators.emplace(tag, creator).second)
        logError("GFactory::Register %s: the tag \"%s\" is taken", info.name, std::string(tag).c_str());
    else
        return true;
    return false;
}

GObject* GFactory::Create(std::string_view tag, Engine& engine, GDataPtr params) const {
    const auto found = m_creators.find(tag);
    if (found == m_creators.end()) {
        logError("GFactory::Create creator for class %s not found!", std::string(tag).c_str());
        return nullptr;
    }
    return &found->second(engine, std::move(params));
}

std::vector<std::string> GFactory::tags() const {
    std::vector<std::string> result;
    for (const auto& [tag, creator] : m_creators)
        result.push_back(tag);
    return result;
}

} // namespace tessarine::viewer
