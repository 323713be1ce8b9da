/*
 * Writes other values into the data of an ambient light for a set time. `begin` finds the light
 * and saves its values before it applies those of the hint, and `end` writes the saved ones back.
 */
#include "viewer/games/hiddenobject/hint/actions/GLampHintAction.h"

#include "viewer/games/hiddenobject/hint/GHiddenHint.h"

namespace tessarine::viewer::hidden {
namespace {

struct Setting {
    std::string_view lightKey;
    float lightDefault;
    std::string_view lampKey;
    float lampDefault;
};

// Each row pairs a key of the light with the key in the hint's element that replaces it, each with
// its default. The order of the rows is the index into `Values`, so both arrays must keep its
// length.
constexpr std::array<Setting, 3> kSettings{{{"lr", 100, "er", 50}, {"lb", 10, "eb", 10}, {"tr", 100, "etr", 100}}};

} // namespace

GLampHintAction::GLampHintAction(GHiddenHint& hint, const GData& element)
    : GAction(hint), m_effect(hint.getParamObject("lampef")), m_time(element.getFloat("tm", kUsualLongTimeMs)) {
    // The hint's own "lampef" goes before the "ef" of the element.
    if (!m_effect)
        m_effect = objectOf(element, "ef");
    for (std::size_t i = 0; i < kSettings.size(); ++i)
        m_lit[i] = element.getFloat(kSettings[i].lampKey, kSettings[i].lampDefault);
}

GAction::Progress GLampHintAction::begin(const HintContext&) {
    m_light = AmbientLight(m_effect ? m_effect->as<GEffect>() : nullptr, hint().getParamInt("eftag", -1));
    // Without an "eftag" the tag is -1, and the hint fails before it has changed anything.
    const GData* element = m_light.tag() >= 0 && m_light.isLit() ? m_light.element() : nullptr;
    if (!element)
        return Progress::Failed;
    Values& unlit = m_unlit.emplace();
    for (std::size_t i = 0; i < kSettings.size(); ++i)
        unlit[i] = element->getFloat(kSettings[i].lightKey, kSettings[i].lightDefault);
    apply(m_lit);
    m_watch.restart();
    return Progress::Running;
}

void GLampHintAction::end() {
    // Taking the values out makes a second call do nothing, which matters because `leave` calls
    // this too.
    if (const std::optional<Values> unlit = std::exchange(m_unlit, std::nullopt))
        apply(*unlit);
}

void GLampHintAction::apply(const Values& values) const {
    GData* element = m_light.element();
    if (!element)
        return;
    for (std::size_t i = 0; i < kSettings.size(); ++i)
        element->setValueFloat(kSettings[i].lightKey, values[i], 2);
    m_light.enter("awl_upd", &hint());
}

} // namespace tessarine::viewer::hidden
