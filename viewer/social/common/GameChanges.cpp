#include "viewer/social/common/GameChanges.h"

#include "viewer/base/Text.h"
#include "viewer/social/common/Md5.h"

#include <algorithm>

namespace tessarine::viewer::social {
namespace {

constexpr std::string_view kNew = "_new";
constexpr std::string_view kAchievements = "gamecenter";
constexpr std::string_view kHistory = "purchases_history";
constexpr std::string_view kPurchaseCount = "purchases_conunt";
constexpr std::string_view kLastPurchase = "store_last_purchase_date";
constexpr const char* kCounts = ".cloud.changes";
constexpr const char* kCounted = ".cloud.counted";
constexpr const char* kStored = ".cloud.stored";
constexpr const char* kList = ".cloud.list";

/// What a game that is only opened writes. A "#" stands for an object's id or a place, "p" for the player, and a "*"
/// in front for any name. Whatever else a designer has the game remember is a change, but for `kDeviceValues`.
constexpr std::string_view kNoChange[] = {
    // This copy of the game
    "x", "y", "deviceID", "appTitle", "market", "packStats", "downloadErrCode", "store", "store_last_purchase_date",
    "was_parse_patch", "fl1stspl", "notifNum", "ad#", "esocial#.taken#",
    // Players and screens
    "max_player", "num_players", "cur_player", "curScrID", "prevScrID", "prevScrIDs", "reloadScrID", "ecomics#play",
    // Time
    "r_hours", "r_playtime", "cur_day", "cur_mon", "cur_time", "cur_hours", "cur_mins", "cur_weekd",
    "time_curr_session_start", "time_prev_session_start", "time_gltimer#", "time_spent_hidden", "time_spent_match",
    "*.time_spent",
    // Levels that were looked at
    "dragbox_hints_used", "dragbox_hints_used_cur", "dragbox_hints_total_ls",
    // What passes with the time, or is offered by it
    "p.ecomics#itms", "p.ecomics#.energy", "p.ecomics#.rep", "p.ecomics#.ittimes", "p.ecomics#.plfl",
    "p.ecomics#.timer", "p.ecomics#.timerms", "p.ecomics#.timerval", "p.ecomics#.timerrep", "p.ecomics#.timermax",
    "p.ecomics#.timermac", "p.ecomics#.timermacat", "p.ecomics#.loc#.an", "p.ecomics#.loc#.mo", "p.salesmanager#",
    "p.tasks#.acttskn", "p.tasks#.t#.s", "p.tasks#.lastnotif", "p.solved_puzzles", "p.time_gltimer#",
    // By what name an updated game finds what is saved by place
    "p.ecomics#.locids", "p.ecomics#.monids", "p.ecomics#.anids", "p.ecomics#col#ids", "p.tasks#.gtids",
    "p.tasks#.t#.g#", "p.azones.z#.ids", "p.azones.z#.done",
    // What others tell of the player, and what follows from the achievements
    "p.name", "p.ParseUserID", "p.cloud", "p.parsecloud#", "p.ParseCurrentPollID",
    "p.public.GamecenterAchivementsCompleted"};

bool isDigit(char c) {
    return c >= '0' && c <= '9';
}

bool matches(std::string_view pattern, std::string_view path) {
    if (pattern.starts_with('*'))
        return path.ends_with(pattern.substr(1));
    for (const char expected : pattern) {
        if (path.empty() || (expected == '#' ? !isDigit(path[0]) : path[0] != expected))
            return false;
        path.remove_prefix(expected == '#' ? std::min(path.find_first_not_of("0123456789"), path.size()) : 1);
    }
    return path.empty();
}

bool isChange(std::string_view path) {
    return std::ranges::count(kDeviceValues, path) == 0 &&
           std::ranges::none_of(kNoChange, [path](std::string_view each) { return matches(each, path); });
}

/// A purchase sets a root value with the product's name, and another one that says that it is new.
bool isProduct(const GData& options, std::string_view name) {
    return options.findAttr(std::string(name).append(kNew)) ||
           (name.ends_with(kNew) && options.findAttr(name.substr(0, name.size() - kNew.size())));
}

bool isAward(const GData& options, std::string_view name) {
    return name == kHistory || name == kPurchaseCount || name == kPurchasesByInstall || name == kAchievements ||
           isProduct(options, name);
}

/// One line for each value that says something.
using Lines = std::vector<std::string>;

void describeValue(const std::string& path, const GData::Attribute& value, Lines& lines) {
    if (!value.value.empty() && value.value != "0")
        lines.push_back(path + value.name + '=' + value.value);
}

/// `name` is the element's own path, and `path` tells it apart from others of the same name.
void describe(const GData& element, const std::string& name, const std::string& path, Lines& lines) {
    for (const GData::Attribute& each : element.attrs()) {
        if (isChange(name + each.name))
            describeValue(path, each, lines);
    }
    std::map<std::string_view, int> places;
    for (const GDataPtr& child : element.children()) {
        if (isChange(name + child->tag()))
            describe(*child, name + child->tag() + '.',
                     path + child->tag() + std::to_string(places[child->tag()]++) + '/', lines);
    }
}

/// Empty for a game that has yet to begin.
std::string digestOf(Lines lines) {
    if (lines.empty())
        return {};
    std::ranges::sort(lines);
    std::string text;
    for (const std::string& line : lines)
        text.append(line).push_back('\n');
    return md5Hex(text);
}

/// Two versions of the Viewer that differ in what they take for a change cannot compare their digests.
const std::string& listOfThis() {
    static const std::string kDigest = [] {
        Lines all(std::begin(kNoChange), std::end(kNoChange));
        all.insert(all.end(), std::begin(kDeviceValues), std::end(kDeviceValues));
        return digestOf(std::move(all));
    }();
    return kDigest;
}

std::string playerTag(int player) {
    return 'p' + std::to_string(player);
}

bool isPlayer(std::string_view tag) {
    return tag == "deleted" || (tag.starts_with('p') && tag.find_first_not_of("0123456789", 1) == tag.npos);
}

std::vector<int> purchasesByDevice(const GData& options) {
    std::vector<int> all;
    if (const GData* devices = options.findChild(kPurchasesByInstall)) {
        for (const GData::Attribute& device : devices->attrs())
            std::ranges::copy(parseIntList(device.value), std::back_inserter(all));
    }
    return all;
}

/// From before each device had a list of its own.
std::map<int, int> oldPurchases(const GData& options) {
    std::map<int, int> counts;
    for (const int id : options.getIntArray(kHistory))
        ++counts[id];
    for (const int id : purchasesByDevice(options))
        --counts[id];
    return counts;
}

/// Of two copies of one save folder, both count what they change as the same device, so that one that has bought may
/// look as if it were known. Their runs differ.
bool hasUnknownPurchases(const GData& options, const GData& other) {
    const GData* ours = options.findChild(kPurchasesByInstall);
    const GData* theirs = other.findChild(kPurchasesByInstall);
    return theirs && std::ranges::any_of(theirs->attrs(), [ours](const GData::Attribute& run) {
               return run.value.size() > (ours ? ours->getStr(run.name).size() : 0);
           });
}

void joinPurchases(GData& options, const GData& other) {
    if (other.getInt64(kLastPurchase) > options.getInt64(kLastPurchase))
        options.setAttr(kLastPurchase, other.getStr(kLastPurchase));
    std::map<int, int> missing = oldPurchases(options);
    for (const auto& [id, count] : oldPurchases(other))
        missing[id] = std::max(missing[id], count);
    if (const GData* theirs = other.findChild(kPurchasesByInstall)) {
        GData& devices = options.addChild(kPurchasesByInstall, true);
        for (const GData::Attribute& device : theirs->attrs()) {
            // A run only adds to its own list, so the longer one is the later.
            if (device.value.size() > devices.getStr(device.name).size())
                devices.setAttr(device.name, device.value);
        }
    }
    for (const int id : purchasesByDevice(options))
        ++missing[id];
    std::vector<int> history = options.getIntArray(kHistory);
    for (const int id : history)
        --missing[id];
    for (const auto& [id, count] : missing)
        history.insert(history.end(), static_cast<std::size_t>(std::max(count, 0)), id);
    if (history.empty())
        return;
    options.setAttr(kHistory, joinInts(history));
    const int known = std::max(options.getInt(kPurchaseCount), other.getInt(kPurchaseCount));
    options.setAttr(kPurchaseCount, std::to_string(std::max(known, static_cast<int>(history.size()))));
}

void joinProducts(GData& options, const GData& other) {
    for (const GData::Attribute& each : other.attrs()) {
        if (each.name.ends_with(kNew) || each.value != "1" || options.getBool(each.name) ||
            !isProduct(other, each.name))
            continue;
        options.setAttr(each.name, each.value);
        options.setAttr(each.name + std::string(kNew), other.getStr(each.name + std::string(kNew)));
    }
}

void joinAchievements(GData& options, const GData& other) {
    for (const GData::Attribute& each : other.attrs()) {
        if (toInt(each.value) > options.getInt(each.name))
            options.setAttr(each.name, each.value);
    }
    for (const GDataPtr& child : other.children())
        joinAchievements(options.addChild(child->tag(), true), *child);
}

} // namespace

GameChanges::GameChanges(const GData& options, int player) {
    const std::string path = playerTag(player);
    Lines game;
    Lines awards;
    for (const GData::Attribute& each : options.attrs()) {
        if (isAward(options, each.name))
            describeValue({}, each, awards);
        else if (isChange(each.name))
            describeValue({}, each, game);
    }
    for (const GDataPtr& child : options.children()) {
        if (isAward(options, child->tag()))
            describe(*child, child->tag() + '.', child->tag() + '/', awards);
        else if (!isPlayer(child->tag()) && isChange(child->tag()))
            describe(*child, child->tag() + '.', child->tag() + '/', game);
    }
    if (const GData* own = options.findChild(path))
        describe(*own, "p.", "p/", game);
    m_now = {digestOf(std::move(game)), digestOf(std::move(awards))};

    const auto digestAt = [&](const char* key) {
        const std::string both = options.getValue(path + key);
        const std::size_t middle = std::min(both.find('/'), both.size() - 1);
        return both.empty() ? Digest() : Digest{both.substr(0, middle), both.substr(middle + 1)};
    };
    m_counted = digestAt(kCounted);
    m_stored = digestAt(kStored);
    m_list = options.getValue(path + kList);
    m_game = options.getValueInt(formatText("%s.%s.%s", path.c_str(), OptionsStore::kCloud, OptionsStore::kGameNumber));
    const std::string allCounts = options.getValue(path + kCounts);
    for (const std::string_view each : strTok(allCounts, ", ")) {
        const std::size_t colon = each.find(':');
        if (colon != each.npos)
            m_counts[std::string(each.substr(0, colon))] = toInt(each.substr(colon + 1));
    }
}

void GameChanges::writeTo(GData& options, int player) const {
    const std::string path = playerTag(player);
    std::string counts;
    for (const auto& [device, count] : m_counts)
        counts += (counts.empty() ? "" : ", ") + device + ':' + std::to_string(count);
    options.setValue(path + kCounts, counts);
    options.setValue(path + kCounted, m_counted.game + '/' + m_counted.awards);
    options.setValue(path + kStored, m_stored.game + '/' + m_stored.awards);
    options.setValue(path + kList, m_list);
}

bool GameChanges::isNewTo(const GameChanges& other) const {
    if (m_now == other.m_now || m_now == other.m_stored)
        return false;
    return m_now != m_counted || !other.hasSeenCountsOf(*this);
}

bool GameChanges::hasSeenCountsOf(const GameChanges& other) const {
    return std::ranges::all_of(other.m_counts, [&](const auto& each) {
        const auto seen = m_counts.find(each.first);
        return seen != m_counts.end() && seen->second >= each.second;
    });
}

bool GameChanges::isNewRecordTo(const GameChanges& other) const {
    const bool isKnown = m_list != listOfThis() && m_counted == other.m_stored && m_counted != Digest();
    return !isKnown && isNewTo(other);
}

GameChanges::Verdict GameChanges::compare(const GameChanges& theirs, const GameChanges& ours) {
    const auto verdict = [](bool isTheirs, bool isOurs) {
        return isTheirs ? (isOurs ? Verdict::Both : Verdict::Theirs) : isOurs ? Verdict::Ours : Verdict::Neither;
    };
    const Verdict whole = verdict(theirs.isNewRecordTo(ours), ours.isNewTo(theirs));
    if (whole != Verdict::Both)
        return whole;
    // Nobody has heard whether the last save of a run got through, but a game that has seen it tells.
    const std::string& common = (theirs.hasSeenCountsOf(ours) ? ours.m_counted : ours.m_stored).game;
    const bool differ = theirs.m_now.game != ours.m_now.game;
    return verdict(differ && theirs.m_now.game != common, differ && ours.m_now.game != common);
}

void GameChanges::noteSeen(const GameChanges& other) {
    for (const auto& [device, count] : other.m_counts)
        m_counts[device] = std::max(m_counts[device], count);
    m_counted = m_stored = other.m_now;
    m_list = listOfThis();
}

void GameChanges::count(const std::string& device) {
    if (m_now != m_counted)
        ++m_counts[device];
    m_counted = m_now;
    m_list = listOfThis();
}

void joinAwards(GData& options, const GData& other, bool isNew) {
    if (isNew || hasUnknownPurchases(options, other))
        joinProducts(options, other);
    joinPurchases(options, other);
    if (const GData* theirs = other.findChild(kAchievements))
        joinAchievements(options.addChild(kAchievements, true), *theirs);
}

} // namespace tessarine::viewer::social
