#include "project/model/types/PropertyDef.h"

namespace tessarine::level {

void PropertyDefList::append(PropertyDef def) {
    index(def, {size(), -1, -1}, 1);
    m_defs.push_back(std::move(def));
}

void PropertyDefList::index(const PropertyDef& def, Route route, std::size_t depth) {
    if (def.code != PropertyTypeCode::Group) {
        if (!m_routes.contains(def.id))
            m_routes.insert(def.id, route);
    } else if (depth < route.size()) {
        for (const PropertyDef& member : def.children) {
            ++route[depth];
            index(member, route, depth + 1);
        }
    }
}

const PropertyDef* PropertyDefList::begin() const {
    return m_defs.data();
}

const PropertyDef* PropertyDefList::end() const {
    return m_defs.data() + m_defs.size();
}

int PropertyDefList::size() const {
    return static_cast<int>(m_defs.size());
}

const PropertyDef* PropertyDefList::findDirect(const QString& id) const {
    for (const PropertyDef& def : m_defs) {
        if (def.id == id)
            return &def;
    }
    return nullptr;
}

const PropertyDef* PropertyDefList::find(const QString& id) const {
    const auto route = m_routes.constFind(id);
    if (route == m_routes.constEnd())
        return nullptr;
    const PropertyDef* def = nullptr;
    for (int position : *route) {
        if (position >= 0)
            def = (def ? def->children.begin() : begin()) + position;
    }
    return def;
}

const PropertyDef& undefinedDef() {
    static const PropertyDef def{.code = PropertyTypeCode::Undefined,
                                 .name = "undefined",
                                 .hint = "undefined property",
                                 .label = "undefined property",
                                 .dis = true,
                                 .regexp = "*",
                                 .colname = "undefined"};
    return def;
}

} // namespace tessarine::level
