/*
 * Assigns a new player one split per split set by weighted draw, stores the choice in his options
 * and writes the chosen values into other objects' parameters. Initialisation and the resumption
 * of a game both lead to serve(), which chooses where needed and then applies. A check in every
 * frame notices another player, has the former player's changes given up and initialises the
 * affected objects again. The list of changes links these steps, as it tells which parameters were
 * touched.
 */
#include "viewer/economy/sales/GSplitManager.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/scene/OwnSettings.h"
#include "viewer/economy/common/Numbers.h"
#include "viewer/economy/common/Reports.h"
#include "viewer/economy/common/Screens.h"
#include "viewer/economy/economics/Resumption.h"
#include "viewer/media/resources/GResTxt.h"

#include <set>

namespace tessarine::viewer {

using namespace economy;

namespace {

// A split without a weight counts as 1, and a negative weight as 0, so the sum in choose() can't
// be lowered by one.
int weightOf(const GData& split) {
    return std::max(split.getInt("weight", 1), 0);
}

} // namespace

void GSplitManager::onLoaded() {
    // The player may go on where this object does not stand. A new one gets his splits when it starts.
    engine().services.registerService<Resumption>().prepare(*this, [this] {
        if (GOptions* options = engine().options(); options && !isNewPlayer(*options))
            serve(*options);
    });
    inEachFrame(*this, [this] { followPlayer(); });
}

void GSplitManager::readParams() {
    if (GOptions* options = engine().options())
        serve(*options);
    else
        consoleLog("GSplitManager::init() - No Options Error");
}

void GSplitManager::followPlayer() {
    GOptions* options = engine().options();
    if (!options || !m_player.hasChanged(engine()))
        return;
    // Copied first, because serve() empties the list when the player has changed. Together, the
    // old and new entries cover parameters that only the last player's splits had set as well as
    // those set just now.
    std::vector<Change> changed = m_changes;
    serve(*options);
    changed.insert(changed.end(), m_changes.begin(), m_changes.end());
    // As a script would, or what is in play would go on as it was for the last player.
    for (const auto& [target, key] : changed) {
        // The handle is tested because the object may be gone by now.
        if (target && target->params().hasPath(key)) {
            target->setField(key, target->params().getValueFloat(key));
            target->noteGiven(key);
        }
    }
    // Initialised only after all values are in place, and once each, however many of an object's
    // parameters have changed. Objects that were never initialised are left to read the values
    // when their time comes.
    std::set<GObject*> targets;
    for (const Change& change : changed) {
        if (GObject* target = change.target; target && target->initCount() > 0 && targets.insert(target).second)
            target->init();
    }
}

void GSplitManager::serve(GOptions& options) {
    if (m_player.follow(engine())) {
        // The list is emptied as it is walked, so that afterwards it holds only what apply() sets
        // for the present player.
        for (const auto& [target, key] : std::exchange(m_changes, {})) {
            if (target)
                beginChange(*target, key);
        }
    }
    // Asked once before the loop: the first choice that is stored makes the player count as known,
    // and the remaining sets would then get no choice.
    const bool isNew = isNewPlayer(options);
    for (const GDataPtr& set : params().findGroup("splitset")) {
        if (isNew)
            choose(*set, options);
        // What is stored is the position in the set, not the split's id, so reordering the splits
        // changes what a known player gets. With nothing stored the -1 selects no split.
        const GDataGroup splits = set->findGroup("split");
        if (const GDataPtr* chosen = elementAt(splits, options.getPlayerInt(choiceKey(*set), -1)))
            apply(**chosen);
    }
}

void GSplitManager::beginChange(GObject& target, const std::string& key) const {
    engine().services.registerService<OwnSettings>(engine()).note(target, key);
}

// Manager 4 and set 2 give "splitmanager4.split2". Changing either id makes stored choices
// unreachable.
std::string GSplitManager::choiceKey(const GData& set) const {
    return formatText("splitmanager%d.split%d", id(), set.getInt("id"));
}

// A choice in any one set is enough to be known, as is a value under the key that "old_ver" names.
// A set added later is therefore not drawn for players who already have a choice in another.
bool GSplitManager::isNewPlayer(const GOptions& options) const {
    const auto hasValue = [&](const std::string& key) { return !key.empty() && options.getPlayerInt(key, -1) >= 0; };
    return !hasValue(getParamStr("old_ver")) &&
           std::ranges::none_of(params().findGroup("splitset"),
                                [&](const GDataPtr& set) { return hasValue(choiceKey(*set)); });
}

void GSplitManager::choose(const GData& set, GOptions& options) {
    const GDataGroup splits = set.findGroup("split");
    int total = 0;
    for (const GDataPtr& split : splits)
        total = plus(total, weightOf(*split));
    // With no splits, or only weights of 0, there is nothing to draw from, and no choice is
    // stored.
    if (total == 0)
        return;
    std::size_t chosen = 0;
    // Each split takes up as many draws as its weight. With weights 1, 0 and 3 the draw is 0 to 3:
    // 0 picks the first, while 1 is reduced to 0, passes the second since 0 >= 0, and stops at the
    // third. A weight of 0 is thus never picked.
    for (int draw = engine().random.below(total); draw >= weightOf(*splits[chosen]); ++chosen)
        draw -= weightOf(*splits[chosen]);
    options.setPlayerInt(choiceKey(set), static_cast<int>(chosen));
    reportChoice(*splits[chosen]);
}

// The name comes from the text row with the split's id. Without one nothing is reported, but the
// choice is already stored and still applies.
void GSplitManager::reportChoice(const GData& split) {
    const int row = split.getInt("id");
    const std::string name = engine().texts ? engine().texts->getFirstText(row) : "";
    if (name.empty()) {
        logWithConsole("\n GSplitManager::init() ERROR splitter name doesn't exists for id %d", row);
        return;
    }
    report(engine(), "split_choose", {{"split_id", name}});
    reportSplit(engine(), name);
}

void GSplitManager::apply(const GData& split) {
    for (const GDataPtr& change : split.findGroup("param")) {
        const int targetId = change->getInt("obj", kNoId);
        GObject* target = targetId >= 0 ? getObject(targetId) : nullptr;
        if (!target || !target->hasParams() || !change->has("par"))
            continue;
        const std::string key = change->getStr("par");
        // Has to precede setValue(), while the parameter still has its former value.
        beginChange(*target, key);
        target->params().setValue(key, change->getStr("val"));
        // Every initialisation applies the splits again, so a pair that is already listed isn't
        // added twice.
        if (!contains(m_changes, Change{target, key}))
            m_changes.push_back({target, key});
    }
}

} // namespace tessarine::viewer
