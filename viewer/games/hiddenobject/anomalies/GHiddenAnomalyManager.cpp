/*
 * Picks the one anomaly that the list's settings name and binds it to an object that the list can
 * look up. Night and colours share a class that steers one ambient light of an effect, smoke sends
 * states to an object of its own, and words are handed to their own manager. The classes here keep
 * no time: a call on them becomes a state name for the object.
 */
#include "viewer/games/hiddenobject/anomalies/GHiddenAnomalyManager.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/games/common/RandomPicks.h"
#include "viewer/games/hiddenobject/anomalies/AmbientLight.h"
#include "viewer/games/hiddenobject/anomalies/GHiddenWordsAnomalyManager.h"
#include "viewer/games/hiddenobject/hint/GHiddenHint.h"
#include "viewer/games/hiddenobject/list/GHiddenList.h"

namespace tessarine::viewer::hidden {
namespace {

/// Night, or changed colours: one of the ambient lights of an effect.
class LightAnomaly final : public GHiddenAnomalyManager {
public:
    LightAnomaly(const char* name, AmbientLight light) : m_name(name), m_light(std::move(light)) {}

    void start() override {
        logMessage("\n%s::start() _tag = %d", m_name, m_light.tag());
        m_light.enter("awl_beg");
    }
    void stop() override { m_light.enter("awl_end"); }
    void leave() override { m_light.enter("idle"); }
    // A frozen effect resumes at "awl_run"; any other has to go through "awl_beg" again.
    void goOn() override { m_light.enter(m_light.isKept() ? "awl_run" : "awl_beg"); }

private:
    // Not owned: the text must outlive the anomaly, as the literals passed by create() do.
    const char* m_name;
    AmbientLight m_light;
};

/// Smoke is the designer's own object, which is only switched on and off.
class GHiddenSmokeAnomalyManager final : public GHiddenAnomalyManager {
public:
    explicit GHiddenSmokeAnomalyManager(GObject& smoke) : m_smoke(&smoke) {}

    void start() override { enter("beg"); }
    void stop() override { enter("end"); }
    // leave() sends smoke nothing, so a frozen cloud needs no new state; one that is not frozen
    // gets "beg" again.
    void goOn() override {
        if (m_smoke && !m_smoke->isFrozen())
            start();
    }

private:
    void enter(std::string_view state) const {
        if (m_smoke)
            m_smoke->state(state);
    }

    Handle<GObject> m_smoke;
};

std::shared_ptr<GHiddenAnomalyManager> createLight(GHiddenList& list, const GData& element,
                                                   const std::vector<int>& tags, const char* name) {
    auto* effect = list.getObject<GEffect>(element.getInt("ef", kNoId));
    if (!effect || tags.empty())
        return nullptr;
    // Drawn once, without a second try: with tags {2, 5} and 5 drawn, an effect that has only
    // light 2 yields no anomaly.
    const AmbientLight light(effect, pickRandom(tags, list.engine().random));
    // The lamp among the hints widens the light that is in use.
    if (GHiddenHint* hint = list.hint())
        hint->setParamInt("eftag", light.tag());
    const bool exists = light.element() != nullptr;
    logMessage("\n%s::init() returns %d", name, exists);
    return exists ? std::make_shared<LightAnomaly>(name, light) : nullptr;
}

} // namespace

std::shared_ptr<GHiddenAnomalyManager> GHiddenAnomalyManager::create(GHiddenList& list) {
    // Gives a group only for the kind that is set, so at most one branch below is taken; a missing
    // group falls through to null.
    const auto group = [&](AnomalyKind kind, std::string_view tag) {
        return list.settings().anomaly == kind ? list.params().findChild(tag) : nullptr;
    };
    if (const GData* words = group(AnomalyKind::Words, "hlPars"))
        return GHiddenWordsAnomalyManager::create(list, *words);
    if (const GData* night = group(AnomalyKind::Night, "nightPars"))
        return createLight(list, *night, {night->getInt("eftag")}, "GHiddenNightAnomalyManager");
    if (const GData* colours = group(AnomalyKind::Colours, "colInvPars"))
        return createLight(list, *colours, colours->getIntArray("eftags"), "GHiddenColorTransformationAnomalyManager");
    const GData* smoke = group(AnomalyKind::Smoke, "smokePars");
    GObject* cloud = smoke ? list.getObject(smoke->getInt("ef", kNoId)) : nullptr;
    return cloud ? std::make_shared<GHiddenSmokeAnomalyManager>(*cloud) : nullptr;
}

} // namespace tessarine::viewer::hidden
