/*
 * Keeps all options in one tree, where a player's values are ordinary paths below his tag, so his
 * setters end in setStr like the global ones. A setter that alters a value calls onChange and
 * notes the path, and endStep passes the noted paths to ValueNote. The current player and the
 * player counters are values of the tree themselves. Removing a player renames his element, and
 * his cloud element can go on into his next game.
 */
#include "viewer/core/options/OptionsStore.h"

#include "viewer/base/LetterCase.h"
#include "viewer/core/options/ValueNote.h"

#include <algorithm>
#include <limits>

namespace tessarine::viewer {
namespace {

std::string playerTag(int index) {
    return 'p' + std::to_string(index);
}

} // namespace

std::string OptionsStore::getStr(std::string_view path, std::string_view fallback) const {
    return getData().getValue(path, fallback);
}

int OptionsStore::getInt(std::string_view path, int fallback) const {
    return getData().getValueInt(path, fallback);
}

std::int64_t OptionsStore::getInt64(std::string_view path, std::int64_t fallback) const {
    return getData().getValueInt64(path, fallback);
}

void OptionsStore::setStr(std::string_view path, std::string_view value) {
    // A missing value reads as empty, so writing an empty text over it is no change and isn't
    // noted.
    if (getStr(path) != value) {
        onChange();
        m_values->changed.emplace(path);
    }
    getData().setValue(path, value);
}

void OptionsStore::endStep() {
    // The set is emptied before the loop, so a path noted meanwhile waits for the next step and
    // doesn't disturb the iteration.
    for (const std::string& path : std::exchange(m_values->changed, {}))
        ValueNote::forgetBeyondLimits(getData(), path);
}

std::string OptionsStore::playerPath(std::string_view key) const {
    return playerTag(currentPlayer()).append(".").append(key);
}

std::string OptionsStore::getPlayerStr(std::string_view key, std::string_view fallback) const {
    return getStr(playerPath(key), fallback);
}

std::string OptionsStore::getPlayerStrOf(std::string_view key, int player, std::string_view fallback) const {
    return getStr(playerTag(player).append(".").append(key), fallback);
}

int OptionsStore::getPlayerInt(std::string_view key, int fallback) const {
    return getInt(playerPath(key), fallback);
}

float OptionsStore::getPlayerFloat(std::string_view key, float fallback) const {
    return getData().getValueFloat(playerPath(key), fallback);
}

std::vector<int> OptionsStore::getPlayerIntList(std::string_view key) const {
    return parseIntList(getPlayerStr(key));
}

void OptionsStore::setWishList(std::span<const int> ids) {
    setPlayerStr("public.colWishList", joinInts(ids));
}

GData* OptionsStore::findPlayerValue(std::string_view key) const {
    const GDataGroup group = getData().getGroupAt(playerPath(key));
    return group.empty() ? nullptr : group.front().get();
}

GData& OptionsStore::getPlayerGroup() {
    return getData().addChild(playerTag(currentPlayer()), true);
}

GDataPtr OptionsStore::sharedPlayerGroup() {
    // getPlayerGroup has made the element if there was none, so the group has a front.
    return getData().findGroup(getPlayerGroup().tag()).front();
}

std::vector<int> OptionsStore::players() const {
    std::vector<int> indices;
    for (const GDataPtr& child : getData().children()) {
        const int index = child->tag().starts_with('p') ? toInt(child->tag().substr(1)) : -1;
        // With "max_player" at 3, "p3" is left out. The lookup by the rebuilt tag keeps a second
        // "p1" from being listed twice.
        if (index >= 0 && index < getInt("max_player") && getData().findChild(playerTag(index)) == child.get())
            indices.push_back(index);
    }
    // The tree's order needn't be that of the indices, and both playerIndexByOrdinal and
    // removePlayer count on a sorted list.
    std::ranges::sort(indices);
    return indices;
}

bool OptionsStore::playerExists(int index) const {
    return getData().findChild(playerTag(index)) != nullptr;
}

int OptionsStore::playerIndexByOrdinal(int ordinal) const {
    const std::vector<int> indices = players();
    return ordinal >= 0 && ordinal < std::ssize(indices) ? indices[static_cast<std::size_t>(ordinal)] : -1;
}

std::optional<int> OptionsStore::findPlayer(std::string_view name, NameMatch match) const {
    for (const int index : players()) {
        const std::string other = getPlayerStrOf("name", index);
        if (match == NameMatch::Exact ? other == name : equalsButForCase(trimmed(other), trimmed(name)))
            return index;
    }
    return std::nullopt;
}

bool OptionsStore::isNameFree(std::string_view name) const {
    return !name.empty() && !findPlayer(name, NameMatch::IgnoreCase);
}

void OptionsStore::selectPlayer(int index) {
    if (playerExists(index))
        setInt("cur_player", index);
}

int OptionsStore::createPlayer(std::string_view name) {
    // Indices aren't filled up: with "max_player" at 3 the new player is 3, even if 1 is gone. The
    // upper limit keeps index + 1 from overflowing.
    const int index = std::clamp(getInt("max_player"), 0, std::numeric_limits<int>::max() - 1);
    // This comes before the name, which is written to the current player, and "max_player" is
    // raised before the count, which ignores indices from there on.
    setInt("cur_player", index);
    setInt("max_player", index + 1);
    setPlayerStr("name", name);
    setInt("num_players", countPlayers());
    return index;
}

GDataPtr OptionsStore::retirePlayer(int index) {
    GDataPtr cloud;
    if (const GDataGroup known = getData().getGroupAt(playerTag(index).append(".").append(kCloud)); !known.empty()) {
        // A copy, since the original stays below the retired element with its old number: game 4
        // there, 5 in the copy.
        cloud = known.front()->copy();
        cloud->setAttr(kGameNumber, std::to_string(cloud->getInt(kGameNumber) + 1));
    }
    // Each element of this tag is renamed, or a second one would take the place of the first and
    // the player would still exist.
    for (const GDataPtr& element : getData().findGroup(playerTag(index)))
        element->setTag(kGonePlayer);
    return cloud;
}

void OptionsStore::beginAnew(const GData& defaults) {
    const GDataPtr cloud = retirePlayer(currentPlayer());
    for (const int index : players())
        (void)retirePlayer(index);
    getData() = std::move(*defaults.copy());
    // Whom this belongs to is now read from the defaults' "cur_player". The cloud elements of the
    // other players are not taken over.
    if (cloud)
        getPlayerGroup().appendChild(cloud);
}

bool OptionsStore::removePlayer(int index, bool keepName) {
    if ((!keepName && countPlayers() < 2) || !playerExists(index))
        return false;
    // Read before he is retired, as his path finds nothing afterwards.
    const std::string name = getPlayerStrOf("name", index);
    const GDataPtr cloud = retirePlayer(index);
    if (keepName) {
        // Writing the name starts a new element under the same tag, which then takes the cloud
        // element.
        setStr(playerTag(index) + ".name", name);
        if (cloud)
            getData().findChild(playerTag(index))->appendChild(cloud);
    } else if (index == currentPlayer()) {
        // At least two were counted above, so one is left. Of 0, 2 and 5 with 5 removed, 2 becomes
        // current.
        selectPlayer(players().back());
    }
    setInt("num_players", countPlayers());
    return true;
}

} // namespace tessarine::viewer
