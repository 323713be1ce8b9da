/*
 * Reads and writes the notes that displays keep beside a value, and drops those whose limits the
 * value has left. A note is one attribute text, such as "100 min=50 max=200", which read() splits
 * and toText() joins again. forgetBeyondLimits() applies them after a change.
 */
#include "viewer/core/options/ValueNote.h"

#include "viewer/base/Text.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr std::string_view kLeast = "min=";
constexpr std::string_view kMost = "max=";
/// How the notes of a value go on after its name. Else they would be those of "coins_won" beside "coins".
constexpr std::string_view kKinds[] = {"_told", "_range_told"};

} // namespace

// The parts may come in any order. Of several plain words the last one is kept, so the text must
// be a single word.
ValueNote ValueNote::read(std::string_view saved) {
    ValueNote note;
    for (const std::string_view part : strTok(saved, " ")) {
        if (part.starts_with(kLeast))
            note.least = toFloat(part.substr(kLeast.size()));
        else if (part.starts_with(kMost))
            note.most = toFloat(part.substr(kMost.size()));
        else
            note.text = part;
    }
    return note;
}

std::string ValueNote::toText() const {
    std::string saved = text;
    if (least)
        saved.append(" ").append(kLeast).append(formatNumber(*least));
    if (most)
        saved.append(" ").append(kMost).append(formatNumber(*most));
    return saved;
}

void ValueNote::forgetBeyondLimits(GData& tree, std::string_view path) {
    const float now = tree.getValueFloat(path);
    GData* owner = &tree;
    // For "shop.coins" this steps into the child "shop" and leaves "coins" as the name. A child
    // that is missing ends the search with no notes.
    for (auto dot = path.find('.'); owner && dot != path.npos; dot = path.find('.')) {
        owner = owner->findChild(path.substr(0, dot));
        path.remove_prefix(dot + 1);
    }
    // A copy, since the loop removes attributes from the owner.
    const auto all = owner ? owner->attrs() : std::vector<GData::Attribute>();
    for (const auto& [name, saved] : all) {
        const std::string_view rest = std::string_view(name).substr(std::min(path.size(), name.size()));
        const auto isKind = [&](std::string_view kind) { return rest.starts_with(kind); };
        if (!name.starts_with(path) || std::ranges::none_of(kKinds, isKind))
            continue;
        const ValueNote note = read(saved);
        // The limits themselves still belong to the range: with "max=200" a value of 200 keeps the
        // note and 201 drops it. A limit that is not set is replaced by the value itself and so
        // cannot be passed.
        if (now < note.least.value_or(now) || now > note.most.value_or(now))
            owner->removeAttr(name);
    }
}

} // namespace tessarine::viewer
