#pragma once

#include <set>

namespace tessarine::viewer {

/// A search for hidden things.
class ISearch {
public:
    virtual ~ISearch() = default;
    /// Whether any of these objects is a thing that it could name. They need not have been on a screen yet. The kind is
    /// a value of its parameter "kind".
    [[nodiscard]] virtual bool canName(const std::set<int>& objects, int kind) const = 0;
};

} // namespace tessarine::viewer
