/*
 * Decides which of two copies of a player's game is to be kept, and carries over to it what the
 * other one has of purchases and achievements. `Standing` tells version and progress,
 * `GameChanges` tells which copy has seen the other, and `compare` makes one verdict of both.
 * `outlive` keeps a game in its place, while `takeOver` builds a new options tree from a record
 * with the values and other players of this device. Such joins ask what is new before they note
 * the other game as seen, since both work on the same counts.
 */
#include "viewer/social/common/SaveRecord.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/BoughtCurrencies.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/options/Installation.h"
#include "viewer/core/options/UnsavedOptions.h"
#include "viewer/social/common/GameChanges.h"

#include <algorithm>

namespace tessarine::viewer::social {
namespace {

std::string playerTag(int player) {
    return 'p' + std::to_string(player);
}

/// -1 for an element that is no player's.
int indexOf(const GData& element) {
    const std::string& tag = element.tag();
    // "p12" gives 12, while "p", "p1x" and "player" are no player's.
    const bool isPlayer = tag.size() > 1 && tag[0] == 'p' && tag.find_first_not_of("0123456789", 1) == tag.npos;
    return isPlayer ? toInt(tag.substr(1)) : -1;
}

/// Deleted players are kept too.
bool isOfSomePlayer(const GData& element) {
    return element.tag() == "deleted" || indexOf(element) >= 0;
}

using Verdict = GameChanges::Verdict;

/// Keeps how far the game had come when its changes were last counted.
std::string countedProgressPath(int player) {
    return playerTag(player) + ".cloud.progress";
}

bool isAsFarAsCounted(const PlayerGame& game, int progress) {
    const std::string* counted = game.options->findValue(countedProgressPath(game.player));
    // False when no progress was ever noted, so a game that was not counted yet gets no leniency
    // in `compare`.
    return counted && toInt(*counted) == progress;
}

// The first rule that fits decides: a game begun anew, then the further progress, then the changes
// alone. The two sides are not treated alike, as only `ours` can turn a replacement by the other
// into Both.
Verdict compare(const PlayerGame& theirs, const PlayerGame& ours, const std::string& majorPath) {
    const GameChanges changes(*theirs.options, theirs.player);
    const GameChanges ownChanges(*ours.options, ours.player);
    const int progress = Standing::of(theirs, majorPath).progress;
    const int ownProgress = Standing::of(ours, majorPath).progress;
    if (changes.replaces(ownChanges))
        return Verdict::Theirs;
    // It may be a daily gift that has become ready, or a week of play. Only the player knows.
    if (changes.replaces(ownChanges, isAsFarAsCounted(ours, ownProgress)))
        return Verdict::Both;
    if (ownChanges.replaces(changes, isAsFarAsCounted(theirs, progress)))
        return Verdict::Ours;
    // Neither game replaces the other here, so 12 against 9 wins whatever has changed.
    if (progress != ownProgress)
        return progress > ownProgress ? Verdict::Theirs : Verdict::Ours;
    return GameChanges::compare(changes, ownChanges);
}

bool isAlone(const GOptions& local) {
    return std::ranges::all_of(local.players(), [&](int each) { return each == local.currentPlayer(); });
}

/// Puts the record's player in the place of the current one, and leaves the others of this device as they are. A device
/// with one player takes over all that the record has.
void keepOtherPlayers(GData& record, int playerOfRecord, GOptions& local) {
    if (isAlone(local)) {
        record.setValueInt("cur_player", playerOfRecord);
        return;
    }
    // Taken before the players are removed, so that this group keeps the element alive until it is
    // put back.
    const GDataGroup own = record.findGroup(playerTag(playerOfRecord));
    // Walks over a copy of the list, because the loop removes children from the record.
    for (const GDataPtr& child : GDataGroup(record.children())) {
        if (isOfSomePlayer(*child))
            record.removeChild(child.get());
    }
    const int current = local.currentPlayer();
    const std::string ownTag = playerTag(current);
    for (const GDataPtr& child : local.getData().children()) {
        if (isOfSomePlayer(*child) && child->tag() != ownTag)
            record.appendChild(child->copy());
    }
    // The record's player takes the index and name that the current one has here: its p3 becomes
    // p1 when player 1 is playing. A record without that player gives an empty one.
    const GDataPtr player = own.empty() ? std::make_shared<GData>() : own.front();
    player->setTag(ownTag);
    player->setAttr("name", local.playerName(current));
    record.appendChild(player);
    // These indices must fit the players of this device, which the record now holds.
    for (const char* key : {"cur_player", "max_player"})
        record.setValueInt(key, local.getInt(key));
}

/// The player goes on at the same place among the players, and has not begun anew elsewhere.
bool isSameGame(const GData& record, GOptions& local) {
    const int player = local.currentPlayer();
    const std::string number = formatText("p%d.%s.%s", player, OptionsStore::kCloud, OptionsStore::kGameNumber);
    // A game number that is missing on both sides counts as equal.
    return record.getInt("cur_player") == player && record.getValueInt(number) == local.getData().getValueInt(number);
}

/// Currencies are the player's own, unlike the other purchases.
void joinCurrencies(const PlayerGame& game, const PlayerGame& other) {
    if (const GData* theirs = other.options->findChild(playerTag(other.player)))
        BoughtCurrencies::join(game.options->addChild(playerTag(game.player), true), *theirs);
}

void joinBought(const PlayerGame& game, const PlayerGame& other, bool isNew) {
    joinAwards(*game.options, *other.options, isNew);
    joinCurrencies(game, other);
}

} // namespace

PlayerGame PlayerGame::ofThis(GOptions& options) {
    return {&options.getData(), options.currentPlayer()};
}

Standing Standing::of(const PlayerGame& game, const std::string& majorPath) {
    constexpr std::string_view kOfPlayer = "p.";
    constexpr std::int64_t kStep = 1000;
    Standing standing;
    const GData* record = game.options;
    if (!record)
        return standing;
    // Each part gets three decimal digits, so 2, 5 and 13 make 2005013, and versions compare as
    // plain numbers while the later parts stay below 1000.
    for (const char* part : {"VersionMain", "VersionGraphic", "VersionLogic"})
        standing.version = standing.version * kStep + record->getInt(part);
    // With the prefix, "p.level" is looked up only as "p0.level" for player 0. Without it, the
    // value at the top of the tree goes first, and the player's own is read only if that one is
    // negative.
    const bool onlyOfPlayer = majorPath.starts_with(kOfPlayer);
    const std::string path = onlyOfPlayer ? majorPath.substr(kOfPlayer.size()) : majorPath;
    if (!onlyOfPlayer)
        standing.progress = record->getValueInt(path, -1);
    if (standing.progress < 0)
        standing.progress = record->getValueInt(formatText("p%d.%s", game.player, path.c_str()), -1);
    return standing;
}

Standing Standing::ofThisGame(GOptions& options, const std::string& majorPath) {
    return of(PlayerGame::ofThis(options), majorPath);
}

KnownRecord KnownRecord::compare(const PlayerGame& record, GOptions& game, const std::string& majorPath) {
    const PlayerGame ours = PlayerGame::ofThis(game);
    KnownRecord known{.seen = true,
                      .isNewer = Standing::of(record, majorPath).isNewerThan(Standing::of(ours, majorPath))};
    // A record of a newer version, or none at all, gets no verdict, and the other flags keep their
    // defaults.
    if (!record.options || known.isNewer)
        return known;
    const Verdict better = social::compare(record, ours, majorPath);
    known.isDue = better == Verdict::Theirs || better == Verdict::Both;
    known.isContested = better == Verdict::Both;
    // Further progress in the record loses only to a game that was begun anew here after it.
    known.isDeclined =
        better == Verdict::Ours && Standing::of(record, majorPath).progress > Standing::of(ours, majorPath).progress;
    return known;
}

bool prefersSecond(const char* operation, const PlayerGame& firstGame, const PlayerGame& secondGame, Sent sent,
                   const Standing& game, const std::string& majorPath) {
    const Standing first = Standing::of(firstGame, majorPath);
    const Standing second = Standing::of(secondGame, majorPath);
    logMessage("\n%s -> verA = %lld, valA = %d, verB = %lld, valB = %d", operation,
               static_cast<long long>(first.version), first.progress, static_cast<long long>(second.version),
               second.progress);
    // A game that is missing or of a newer version than `game` cannot be chosen. The second is
    // tested first, so the first is the answer when neither can be used.
    if (second.isNewerThan(game) || !secondGame.options)
        return false;
    if (first.isNewerThan(game) || !firstGame.options)
        return true;
    // The sent game takes the part of `ours`, as `compare` does not treat its sides alike. On Both
    // that side loses, and on Neither the first game is kept.
    if (sent == Sent::Second)
        return compare(firstGame, secondGame, majorPath) == Verdict::Ours;
    const Verdict better = compare(secondGame, firstGame, majorPath);
    return better == Verdict::Theirs || better == Verdict::Both;
}

GDataPtr parseRecord(std::string_view text) {
    auto record = std::make_shared<GData>();
    return record->loadFromString(text) ? record : nullptr;
}

void keepDeviceValues(GData& record, GOptions& local, std::span<const std::string_view> morePaths) {
    // Two devices must not share one.
    (void)installId(local);
    // A value that this device lacks is removed from the record, so none of the other device's
    // stays behind.
    for (const auto paths : {std::span<const std::string_view>(kDeviceValues), morePaths}) {
        for (const std::string_view path : paths) {
            if (const std::string* value = local.getData().findValue(path))
                record.setValue(path, *value);
            else
                record.removeAttr(path);
        }
    }
}

int counterpartIn(const GData& record, const GOptions& local) {
    // Must agree with `keepOtherPlayers`: a device with one player follows the record's current
    // player, and one with several looks for its own index there.
    return isAlone(local) ? record.getInt("cur_player") : local.currentPlayer();
}

void outlive(const PlayerGame& game, const PlayerGame& other) {
    GameChanges changes(*game.options, game.player);
    const GameChanges theirs(*other.options, other.player);
    // Asked before `noteSeen`, which takes over the very counts that this question compares.
    joinBought(game, other, theirs.isNewRecordTo(changes));
    changes.noteSeen(theirs);
    changes.writeTo(*game.options, game.player);
}

void joinBought(const PlayerGame& game, const PlayerGame& other) {
    // The other game may have changed since it was counted, hence not the test for records.
    // Nothing is noted as seen here.
    joinBought(game, other, GameChanges(*other.options, other.player).isNewTo(GameChanges(*game.options, game.player)));
}

void countChanges(const PlayerGame& game, GOptions& local, const std::string& majorPath) {
    GameChanges changes(*game.options, game.player);
    changes.count(installId(local));
    changes.writeTo(*game.options, game.player);
    // Read again by `isAsFarAsCounted`, so it has to be noted together with the counts.
    game.options->setValueInt(countedProgressPath(game.player), Standing::of(game, majorPath).progress);
}

// The order matters: the kept game first takes in the one given up, then its changes are counted,
// and only then does the game on this device note those final counts as seen.
void settle(const PlayerGame& kept, const PlayerGame& givenUp, GOptions& local, const std::string& majorPath) {
    outlive(kept, givenUp);
    countChanges(kept, local, majorPath);
    outlive(PlayerGame::ofThis(local), kept);
}

GDataPtr takeOver(const PlayerGame& record, GOptions& local, std::span<const std::string_view> morePaths) {
    const GameChanges theirs(*record.options, record.player);
    // Taken from the local tree but written into the new one, so the counts of this device live on
    // in the game that replaces its own.
    GameChanges changes(local.getData(), local.currentPlayer());
    const GDataPtr game = record.options->copy();
    keepDeviceValues(*game, local, morePaths);
    keepOtherPlayers(*game, record.player, local);
    // `cur_player` is read from the copy because `keepOtherPlayers` has just settled it: the
    // record's player on a device with one, else the local index.
    joinBought({game.get(), game->getInt("cur_player")}, PlayerGame::ofThis(local), changes.isNewTo(theirs));
    changes.noteSeen(theirs);
    changes.writeTo(*game, game->getInt("cur_player"));
    return game;
}

void keepBetterPlayers(const PlayerGame& game, GData& copy, const std::string& majorPath) {
    GData& record = *game.options;
    // Read once before the loop raises it. If `copy` lists p4 before p3 and 3 was the maximum, p3
    // would otherwise pass for deleted once p4 was added.
    const int known = record.getInt("max_player");
    for (const GDataPtr& theirs : copy.children()) {
        const int index = indexOf(*theirs);
        // Null for a player that only the copy has. Such a one is taken over if its index is not
        // below `known`.
        const GData* ours = record.findChild(theirs->tag());
        // One whose index was given away here has been deleted.
        if (index < 0 || index == game.player || (!ours && index < known))
            continue;
        const Verdict better = compare({&copy, index}, {&record, index}, majorPath);
        if (ours && better != Verdict::Theirs && better != Verdict::Both) {
            joinCurrencies({&record, index}, {&copy, index});
            continue;
        }
        // Goes into the copy first, because the record's own element is removed next and its
        // currencies would go with it.
        joinCurrencies({&copy, index}, {&record, index});
        record.removeChildren(theirs->tag());
        record.appendChild(theirs->copy());
        // The maximum lies one above the highest index, so adding p4 makes it at least 5.
        record.setValueInt("max_player", std::max(record.getInt("max_player"), index + 1));
    }
}

Status writeOptionsFile(GOptions& options, const GData& record) {
    // A failed save returns before anything in memory has been changed.
    Status written = record.save(options.engine().host.userFolder() / GOptions::kFile);
    if (!written)
        return written;
    UnsavedOptions::set(options.engine(), nullptr);
    // Compares the record with the options still loaded, so this has to run before
    // `rereadOptions`. If another game takes the place, the old player's group is retagged and the
    // services are told.
    if (!isSameGame(record, options)) {
        options.getPlayerGroup().setTag(OptionsStore::kGonePlayer);
        options.engine().services.playerGoneAll(options.currentPlayer());
    }
    return written;
}

void rereadOptions(GOptions& options) {
    logMessage("\nGGameCenter::applyCloudData -> Options-> Reinit");
    options.load();
    options.init();
}

} // namespace tessarine::viewer::social
