/*
 * Makes variants of game objects that are given as XML, and tells which blocks of a game type name
 * states. The catalogue of types is read from the editor's file on first use and kept from then
 * on. For a variant, changed() parses the objects, change() walks down through them and gives some
 * of their settings a drawn or an empty value, and the result is written out as XML again, along
 * with a list of the changes. All choices come from the caller's dice, so the same seed and
 * objects lead to the same variant.
 */
#include "tests/viewer/games/every/Settings.h"

#include "tests/support/files/TestFolders.h"
#include "viewer/base/GData.h"
#include "viewer/base/Math.h"
#include "viewer/base/Text.h"

#include <algorithm>
#include <limits>
#include <map>
#include <set>
#include <stdexcept>

namespace tessarine::test {
namespace {

using viewer::GData;
using viewer::GDataPtr;

/// Larger boards, longer times and higher goals only take longer.
constexpr int kMostOfAnything = 12;
constexpr int kLongestTimeMs = 800;
/// So do slower movements. In pixels or degrees per second.
constexpr float kLeastSpeed = 10;

/// A property of a type, and the values that a designer can give it.
class Setting {
public:
    // A property without limits may go down to -1 and up to the largest float; draw() then relies
    // on its own caps. Whether it is a time or a speed is told only by the wording of its hint.
    explicit Setting(const GData& property)
        : name(property.getStr("id")), m_type(property.getStr("type")), m_usual(property.getFloat("value")),
          m_least(property.getFloat("min", -1)), m_most(property.getFloat("max", std::numeric_limits<float>::max())),
          m_isTime(property.getStr("hint").find("milliseconds") != std::string::npos) {
        const std::string hint = property.getStr("hint");
        if (hint.find("pixels per second") != std::string::npos || hint.find("degrees per second") != std::string::npos)
            m_least = std::max(m_least, kLeastSpeed);
        // An option such as "Left=0" is kept as "0". Without a "=", find() returns npos, and npos
        // + 1 wraps round to 0, so the whole option is kept.
        const std::string options = property.getStr("regexp");
        for (const std::string_view option : viewer::strTok(options, ","))
            m_options.emplace_back(option.substr(option.find('=') + 1));
    }

    // A property with options counts whatever its type, because draw() can pick one of them. Other
    // types, such as references and free texts, offer nothing to draw from.
    [[nodiscard]] bool isNumber() const {
        return m_type == "bool" || m_type == "int" || m_type == "float" || !m_options.empty();
    }
    [[nodiscard]] std::string draw(viewer::Random& dice) const {
        if (!m_options.empty())
            return m_options[dice.below(static_cast<int>(m_options.size()))];
        if (m_type == "bool")
            return std::to_string(dice.below(2));
        // This cap bounds only the last candidate below. Twice the usual value may exceed it: a
        // usual time of 1000 ms can still become 2000.
        const float highest = std::min(m_most, static_cast<float>(m_isTime ? kLongestTimeMs : kMostOfAnything));
        // The least value, twice the usual, half of it, or anything between the least and the cap.
        // With a least of 1, a usual value of 8 and no maximum, these are 1, 16, 4 and a number
        // from 1 to 12. If the least is above the cap, the last candidate is the least itself.
        const float candidates[] = {m_least, std::min(m_usual * 2, m_most), m_usual / 2,
                                    std::lerp(m_least, std::max(highest, m_least), dice.unit())};
        // Half the usual value can fall below the minimum: a least of 5 and a usual value of 8
        // give 4, which is raised to 5.
        const float value = std::max(candidates[dice.below(std::size(candidates))], m_least);
        return m_type == "float" ? viewer::formatText("%.2f", value) : std::to_string(viewer::truncateToInt(value));
    }

    std::string name;

private:
    std::string m_type;
    std::vector<std::string> m_options;
    float m_usual;
    float m_least;
    float m_most;
    bool m_isTime;
};

/// Whether it names something that has to be there as well, such as a level, places the game on the screen or ends it
/// for good after some sessions.
bool needsMore(const GData& property) {
    constexpr const char* kNames[] = {"levelNum", "level_num", "lvlnum",  "level_id",  "lib_tag", "memoType",
                                      "iType",    "field_w",   "field_h", "cell_size", "sesLim",  "edge_t_min"};
    return property.has("sc_type") || std::ranges::find(kNames, property.getStr("id")) != std::end(kNames);
}

// Flattens nested groups into one list, so a setting is known by its name alone, whichever group
// it was in.
void collect(const GData& element, std::vector<Setting>& settings) {
    for (const GDataPtr& property : element.findGroup("property")) {
        if (property->getStr("type") == "group")
            collect(*property, settings);
        else if (const Setting setting(*property); setting.isNumber() && !needsMore(*property))
            settings.push_back(setting);
    }
}

// A block is taken if at least one of its direct fields is a state name. Groups are only searched,
// never listed themselves.
void collectGroups(const GData& element, std::vector<std::string>& groups) {
    for (const GDataPtr& property : element.findGroup("property")) {
        const auto fields = property->findGroup("property");
        const auto isState = [](const GDataPtr& field) { return field->getStr("type") == "statename"; };
        if (property->getStr("type") == "group")
            collectGroups(*property, groups);
        else if (std::ranges::any_of(fields, isState))
            groups.push_back(property->getStr("id"));
    }
}

struct Type {
    std::vector<Setting> settings;
    std::vector<std::string> groupsOfStates;
};

/// The games, by their type.
std::map<std::string, Type, std::less<>> readCatalogue() {
    GData sets;
    if (!sets.load(binFolder() / "system/LevelComposer_en_US.sets"))
        throw std::runtime_error("there is no catalogue");
    const GData& types = *sets.findChild("types")->findChild("objects");
    // What an image has too is treated as common to all objects and is removed from each game
    // below, by name only.
    std::vector<Setting> common;
    collect(*types.findChild("image"), common);
    constexpr const char* kGames[] = {"Match three", "Bubble shooters", "Mini-games", "Puzzles", "Hidden objects"};
    std::map<std::string, Type, std::less<>> games;
    for (const GDataPtr& type : types.children()) {
        if (std::ranges::find(kGames, type->getStr("group")) == std::end(kGames))
            continue;
        auto& [own, groups] = games[type->tag()];
        collect(*type, own);
        collectGroups(*type, groups);
        std::erase_if(own, [&](const Setting& each) {
            return std::ranges::find(common, each.name, &Setting::name) != common.end();
        });
    }
    return games;
}

const auto& catalogue() {
    // Read once. If reading throws, the static stays uninitialised and the next call tries again.
    static const auto games = readCatalogue();
    return games;
}

enum class Change { Draw, Remove };

void change(GData& object, Change kind, viewer::Random& dice, std::string& changes) {
    constexpr int kOneOf[] = {3, 10, 30};
    if (const auto type = catalogue().find(object.getStr("type")); type != catalogue().end()) {
        // Chosen anew for each object, so that one may have about a third of its settings changed
        // and another only a thirtieth.
        const int oneOf = kOneOf[dice.below(std::size(kOneOf))];
        for (const Setting& setting : type->second.settings) {
            // The die is thrown before the object is asked for the setting, so on removal the
            // number of throws does not depend on which attributes are present.
            if (dice.below(oneOf) != 0 || (kind == Change::Remove && !object.has(setting.name)))
                continue;
            const std::string value = kind == Change::Draw ? setting.draw(dice) : std::string();
            object.setAttr(setting.name, value);
            changes += object.getStr("id") + "." + setting.name + "=" + value + " ";
        }
    }
    // Children are visited even if the type of their parent is not in the catalogue, as with a
    // plain container.
    for (const GDataPtr& child : object.findGroup("obj"))
        change(*child, kind, dice, changes);
}

OtherSettings changed(const std::string& objects, Change kind, viewer::Random& dice) {
    GData scene;
    // The text may hold several objects side by side, but XML needs a single root. Only the
    // children are written back, so the wrapper never reaches the caller.
    if (!scene.loadFromString("<scene>" + objects + "</scene>"))
        throw std::runtime_error("no objects: " + objects);
    OtherSettings other;
    for (const GDataPtr& object : scene.children()) {
        change(*object, kind, dice, other.changes);
        other.objects += object->toXml();
    }
    return other;
}

} // namespace

OtherSettings withRandomSettings(const std::string& objects, viewer::Random& dice) {
    return changed(objects, Change::Draw, dice);
}

OtherSettings withoutSomeSettings(const std::string& objects, viewer::Random& dice) {
    return changed(objects, Change::Remove, dice);
}

const std::vector<std::string>& groupsOfStates(std::string_view type) {
    // Static because a reference to it is returned for types that the catalogue does not have.
    static const std::vector<std::string> none;
    const auto found = catalogue().find(type);
    return found != catalogue().end() ? found->second.groupsOfStates : none;
}

} // namespace tessarine::test
