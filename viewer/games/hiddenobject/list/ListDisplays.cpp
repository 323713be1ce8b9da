/*
 * Passes score, finds, combo and multiplier on to the objects that the list's parameters name. The
 * displays are looked up again on each call, so nothing here has to be refreshed when a parameter
 * leads to another object. Total score and found count each go to one main counter and to a whole
 * group of further displays, while the other values have a single display.
 */
#include "viewer/games/hiddenobject/list/ListDisplays.h"

#include "viewer/widgets/basic/displays/CounterValue.h"
#include "viewer/widgets/basic/displays/GCounter.h"

namespace tessarine::viewer::hidden {
namespace {

// The bar's range and its value are both scaled by this, so a level of 0.25 stands at 250.
constexpr float kFullBar = 1000;

/// The counter of a parameter, and the displays that the elements of a group name.
template <typename Further>
std::vector<GObject*> displays(const GObject& list, std::string_view key, std::string_view group) {
    // Entries are not filtered, so one may be null where no fitting object is named. The callers
    // hand them on as they are.
    std::vector<GObject*> found{list.getParamObject<GCounter>(key)};
    for (const GDataPtr& element : list.params().findGroup(group))
        found.push_back(list.getObject<Further>(element->getInt("cnt", kNoId)));
    return found;
}

std::vector<GObject*> scoreDisplays(const GObject& list) {
    return displays<GCounter>(list, "score_counter", "scoreCnt");
}

// Further displays of the found count may be objects of any type, whereas those of the score have
// to be counters.
std::vector<GObject*> foundDisplays(const GObject& list) {
    return displays<GObject>(list, "hdncnt", "objcnt");
}

} // namespace

void ListDisplays::reset() const {
    for (const auto& group : {scoreDisplays(m_list), foundDisplays(m_list)}) {
        for (GObject* display : group)
            setObjectValue(display, 0);
    }
    for (const char* key : {"score_counter_test", "objScCnt", "cmbScCnt", "cmbRwCnt"}) {
        // The method is called on the counter itself, so a parameter without one must be skipped.
        if (auto* counter = m_list.getParamObject<GCounter>(key))
            counter->beginAnew();
    }
    setProgressRange(m_list.getParamObject("cmb2Pr"), 0, kFullBar);
    showMultiplier(0);
}

void ListDisplays::showFound(int count) const {
    for (GObject* display : foundDisplays(m_list))
        setCounterValue(display, count);
}

void ListDisplays::showScore(const Score& score) const {
    for (GObject* display : scoreDisplays(m_list))
        setCounterValue(display, score.total);
    setCounterValue(m_list.getParamObject<GCounter>("score_counter_test"), score.normal);
}

void ListDisplays::showFind(int points) const {
    setCounterValue(m_list.getParamObject<GCounter>("objScCnt"), points);
}

void ListDisplays::showCombo(const Score& score) const {
    setCounterValue(m_list.getParamObject<GCounter>("cmbScCnt"), score.combo);
    setCounterValue(m_list.getParamObject<GCounter>("cmbRwCnt"), score.longestComboRow);
}

void ListDisplays::showMultiplier(float level) const {
    setProgressValue(m_list.getParamObject("cmb2Pr"), level * kFullBar);
}

} // namespace tessarine::viewer::hidden
