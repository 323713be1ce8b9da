#include "viewer/economy/sales/GSplitManager.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/economy/common/Numbers.h"
#include "viewer/economy/common/Reports.h"
#include "viewer/media/resources/GResTxt.h"

namespace tessarine::viewer {

using namespace economy;

namespace {

int weightOf(const GData& split) {
    return std::max(split.getInt("weight", 1), 0);
}

} // namespace

bool GSplitManager::init() {
    if (!GObject::init())
        return false;
    GOptions* options = engine().options();
    if (!options) {
        consoleLog("GSplitManager::init() - No Options Error");
        return false;
    }
    const bool isNew = isNewPlayer(*options);
    for (const GDataPtr& set : params().findGroup("splitset")) {
        if (isNew)
            choose(*set, *options);
        const GDataGroup splits = set->findGroup("split");
        if (const GDataPtr* chosen = elementAt(splits, options->getPlayerInt(choiceKey(*set), -1)))
            apply(**chosen);
    }
    return true;
}

std::string GSplitManager::choiceKey(const GData& set) const {
    return formatText("splitmanager%d.split%d", id(), set.getInt("id"));
}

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
    if (total == 0)
        return;
    std::size_t chosen = 0;
    for (int draw = engine().random.below(total); draw >= weightOf(*splits[chosen]); ++chosen)
        draw -= weightOf(*splits[chosen]);
    options.setPlayerInt(choiceKey(set), static_cast<int>(chosen));
    reportChoice(*splits[chosen]);
}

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
        const GObject* target = targetId >= 0 ? getObject(targetId) : nullptr;
        if (target && target->hasParams() && change->has("par"))
            target->params().setValue(change->getStr("par"), change->getStr("val"));
    }
}

} // namespace tessarine::viewer
