/*
 * Finds out which values of an object differ from its design, so that they outlast a new design.
 * Adding an object keeps its design and marks its parameters with a digest of it. The digest
 * decides how a saved copy is read: under the same design the values are compared directly, under
 * another only the paths listed in the copy count, and these are carried over.
 */
#include "viewer/core/scene/DesignMark.h"

#include "viewer/base/Text.h"

#include <cstdint>
#include <map>

namespace tessarine::viewer {
namespace {

constexpr std::string_view kDesign = "design";
constexpr std::string_view kChanged = "changed";
constexpr std::string_view kSeparator = ",";

using Paths = std::set<std::string, std::less<>>;

Paths changesIn(const GData& params) {
    // Must outlive the views into it, until the set has made strings of them.
    const std::string all = params.getStr(kChanged);
    const std::vector<std::string_view> paths = strTok(all, kSeparator);
    return {paths.begin(), paths.end()};
}

void noteChanges(GData& params, const Paths& changes) {
    std::string all;
    for (const std::string& path : changes)
        all.append(all.empty() ? "" : kSeparator).append(path);
    // A list that has become empty is still written over an old one, or the old names would stay.
    if (!all.empty() || params.has(kChanged))
        params.setAttr(kChanged, all);
}

/// As dotted paths, which lead to the first child of a tag.
void findChanges(const GData& params, const GData& design, const std::string& path, Paths& changes) {
    // Goes through what the parameters have, so an attribute that only the design has is not
    // found.
    for (const GData::Attribute& each : params.attrs()) {
        const bool isMark = each.name == kDesign || each.name == kChanged || each.name.ends_with('.');
        if (!isMark && each.value != design.getStr(each.name))
            changes.insert(path + each.name);
    }
    const GData nothing;
    for (const GDataPtr& child : params.children()) {
        // Nested objects are matched by id in `markChanges`. A second child of the same tag is
        // left out because no path leads to it.
        if (child->tag() == "obj" || params.findChild(child->tag()) != child.get())
            continue;
        const GData* designed = design.findChild(child->tag());
        // An attribute "x" in a child "pos" gives "pos.x".
        findChanges(*child, designed ? *designed : nothing, path + child->tag() + '.', changes);
    }
}

/// FNV-1a: it is saved with the players' games, so it must be the same in every build.
std::uint64_t digestOf(std::string_view text) {
    constexpr std::uint64_t kStart = 14695981039346656037U;
    constexpr std::uint64_t kPrime = 1099511628211U;
    std::uint64_t digest = kStart;
    // Without the cast, a signed char 0xE9 would also set all the higher bits. The product wraps
    // at 64 bits.
    for (const char byte : text)
        digest = (digest ^ static_cast<unsigned char>(byte)) * kPrime;
    return digest;
}

} // namespace

void KeptDesigns::add(int objectId, GData& params) {
    // A clone has its template's.
    if (params.has(kDesign))
        return;
    // Both the kept copy and the digest are taken before the mark is set, so neither contains it.
    m_designs[objectId] = params.copy();
    params.setAttr(kDesign, std::to_string(digestOf(params.toXml())));
}

void forgetChanges(GData& params) {
    params.removeAttr(kChanged);
    for (const GDataPtr& child : params.findGroup("obj"))
        forgetChanges(*child);
}

GDataPtr KeptDesigns::of(int objectId) const {
    const auto found = m_designs.find(objectId);
    return found != m_designs.end() ? found->second : nullptr;
}

void markChanges(GData& params, const GData& design) {
    // Begins with the names already there, so a value that has returned to the designed one stays
    // listed.
    Paths changes = changesIn(params);
    findChanges(params, design, "", changes);
    noteChanges(params, changes);
    // Paired by id, so their order may differ. One that the design lacks gets no list.
    std::map<std::string, GDataPtr> designed;
    for (const GDataPtr& child : design.findGroup("obj"))
        designed[child->getStr("id")] = child;
    for (const GDataPtr& child : params.findGroup("obj")) {
        if (const auto found = designed.find(child->getStr("id")); found != designed.end())
            markChanges(*child, *found->second);
    }
}

Paths changesFor(const GData& params, const GData& copy) {
    Paths changes;
    // Under another design a difference may be the designer's, so only the list tells what the
    // game has changed.
    if (!isOfSameDesign(copy, params))
        return changesIn(copy);
    findChanges(copy, params, "", changes);
    return changes;
}

void takeChanges(GData& params, const GData& copy) {
    const Paths changes = changesIn(copy);
    for (const std::string& path : changes) {
        params.setValue(path, copy.getValue(path));
        if (const std::string* start = copy.findAttr(startMark(path)))
            params.setAttr(startMark(path), *start);
    }
    // The list goes along, so that these values also outlast the next design.
    if (!changes.empty())
        params.setAttr(kChanged, copy.getStr(kChanged));
}

void takeBackChange(GData& copy, const std::string& path, const GData& params) {
    // The name goes too, or `takeChanges` would bring the value back under another design.
    Paths changes = changesIn(copy);
    changes.erase(path);
    noteChanges(copy, changes);
    copy.setValue(path, params.getValue(path));
}

bool isOfSameDesign(const GData& copy, const GData& params) {
    const std::string design = params.getStr(kDesign);
    // Without a mark the copy falls back on that of the parameters, which equals itself.
    return copy.getStr(kDesign, design) == design;
}

bool isAsDesigned(const GData& params) {
    // The digest was taken without the mark, so it is removed here, from a copy. A list of changes
    // still in the text counts as a difference.
    const GDataPtr unmarked = params.copy();
    unmarked->removeAttr(kDesign);
    return params.getStr(kDesign) == std::to_string(digestOf(unmarked->toXml()));
}

} // namespace tessarine::viewer
