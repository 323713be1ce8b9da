#pragma once

#include "viewer/base/GData.h"
#include "viewer/core/services/IGService.h"

#include <set>
#include <unordered_map>

namespace tessarine::viewer {

/// The attribute beside a parameter that follows what a player has: what the designer or a script has it begin with. No
/// path ends in a dot, so no script can give this name to a parameter of its own.
[[nodiscard]] inline std::string startMark(std::string_view path) {
    return std::string(path) + '.';
}

/// Has the parameters of the objects that are kept, as the designer wrote them.
class KeptDesigns : public IGService {
public:
    /// Marks parameters so that a copy saved from another design can be told apart.
    void add(int objectId, GData& params);
    /// Null for an object that has not been added.
    [[nodiscard]] GDataPtr of(int objectId) const;

private:
    std::unordered_map<int, GDataPtr> m_designs;
};

/// Names in each object's element the values that the game has changed since, and those that it once had.
void markChanges(GData& params, const GData& design);
/// Takes these names out again.
void forgetChanges(GData& params);
/// As dotted paths: where the copy differs, or what it names in that way if it was saved from another design.
[[nodiscard]] std::set<std::string, std::less<>> changesFor(const GData& params, const GData& copy);
/// Takes over what an element names in that way, from a copy saved from another design.
void takeChanges(GData& params, const GData& copy);
/// Gives a value of a copy back to the designer.
void takeBackChange(GData& copy, const std::string& path, const GData& params);
/// True also for a copy without a mark.
[[nodiscard]] bool isOfSameDesign(const GData& copy, const GData& params);
/// Whether marked parameters still are what the designer wrote.
[[nodiscard]] bool isAsDesigned(const GData& params);

} // namespace tessarine::viewer
