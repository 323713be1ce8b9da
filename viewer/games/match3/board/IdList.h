#pragma once

#include "viewer/base/GData.h"
#include "viewer/core/ClassInfo.h"

#include <optional>

namespace tessarine::viewer::match3 {

/// The ids that one attribute has in each element of a group; the position of an element is its meaning.
class IdList {
public:
    IdList() = default;
    IdList(const GData& params, std::string_view group, std::string_view key) {
        for (const GDataPtr& element : params.findGroup(group))
            m_ids.push_back(element->getInt(key, kNoId));
    }

    /// Nothing outside the list.
    [[nodiscard]] std::optional<int> at(int position) const {
        return position >= 0 && position < std::ssize(m_ids) ? std::optional(m_ids[position]) : std::nullopt;
    }

private:
    std::vector<int> m_ids;
};

} // namespace tessarine::viewer::match3
