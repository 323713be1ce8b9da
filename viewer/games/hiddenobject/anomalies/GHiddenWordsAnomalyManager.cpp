/*
 * Blanks out letters of the list's words while the game runs. After start(), timer() gives the
 * table time to be laid out, tracks the words in view, and from the first delay on strikes at a
 * random moment of each period. A strike takes a letter from what is left of a word, writes the
 * rest into the cell and sends off a copy of the flyer with the letter. onListChanged() adds words
 * that come into view later, with a delay of their own, and stop() writes the captions back.
 */
#include "viewer/games/hiddenobject/anomalies/GHiddenWordsAnomalyManager.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/games/hiddenobject/Pick.h"
#include "viewer/games/hiddenobject/list/GHiddenList.h"
#include "viewer/games/hiddenobject/object/GHiddenObject.h"
#include "viewer/widgets/motion/flyer/GFlyer.h"

#include <algorithm>

namespace tessarine::viewer::hidden {
namespace {

constexpr float kUsualFirstDelayMs = 60'000;
constexpr float kUsualNewWordDelayMs = 3000;
constexpr int kUsualPeriodMs = 10'000;

// Indices of the characters that are neither space nor line break: "a cat" gives 0, 2, 3, 4.
std::vector<std::size_t> letterPositions(std::u32string_view text) {
    std::vector<std::size_t> positions;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] != U' ' && text[i] != U'\n')
            positions.push_back(i);
    }
    return positions;
}

} // namespace

std::shared_ptr<GHiddenAnomalyManager> GHiddenWordsAnomalyManager::create(GHiddenList& list, const GData& element) {
    if (!list.settings().showsTexts()) {
        logMessage(
            "\nGHiddenWordsAnomalyManager::init() - this anomaly can not be applied to non-text hidden list type");
        return nullptr;
    }
    auto anomaly = std::make_shared<GHiddenWordsAnomalyManager>(list, element);
    // A "time" of zero or more is enough by itself. Otherwise the time limit must reach the first
    // delay: with 60000 ms, a limit of 45000 gives null.
    return element.getInt("time", -1) >= 0 || list.settings().timeLimit >= anomaly->m_firstDelay ? anomaly : nullptr;
}

GHiddenWordsAnomalyManager::GHiddenWordsAnomalyManager(GHiddenList& list, const GData& element)
    : m_list(list), m_firstDelay(element.getFloat("wait", kUsualFirstDelayMs)),
      m_newWordDelay(element.getFloat("wait2", kUsualNewWordDelayMs)), m_period(element.getInt("dt", kUsualPeriodMs)),
      m_leastLetters(std::max(element.getInt("min", 1), 0)), m_flyerId(element.getInt("fl", kNoId)) {}

void GHiddenWordsAnomalyManager::stop() {
    m_phase = Phase::Stopped;
    // The words are moved out first, so a second stop() writes nothing.
    for (const GWordInfo& word : std::exchange(m_words, {})) {
        if (const CellRef& cell = word.entry->cell)
            cell.table().setCellText(*cell.get(), word.entry->caption());
    }
}

// A word that is already tracked keeps its delay and the letters it has lost.
void GHiddenWordsAnomalyManager::track(float delay) {
    for (const GHiddenObject* object : m_list.roster().objectsToFind()) {
        if (object->cell().isInView() && std::ranges::find(m_words, object->entry, &GWordInfo::entry) == m_words.end())
            m_words.push_back({.entry = object->entry, .delay = delay});
    }
}

void GHiddenWordsAnomalyManager::timer(float dt) {
    m_time += dt;
    m_letters.advance(dt);
    for (GWordInfo& word : m_words)
        word.delay -= dt;
    // The countdown from 2 ends in the second frame. With frames of 16 ms and a first delay of
    // 60000, the words get 59968 and run out just as the first strike is due.
    if (m_phase == Phase::Waiting) {
        // The words of the start have waited since then, and are ready for the first strike.
        if (m_framesUntilTracking > 0 && --m_framesUntilTracking == 0)
            track(m_firstDelay - m_time);
        if (m_framesUntilTracking > 0 || m_time < m_firstDelay)
            return;
        m_phase = Phase::Striking;
        // The first strike comes at once, and a time is drawn for another within the same period.
        beginPeriod();
        strike();
    } else if (m_phase == Phase::Striking) {
        // Looked at before the period ends, so that a strike due in the last frame is not lost to
        // the new draw.
        if (m_strikeTime && m_time >= *m_strikeTime) {
            m_strikeTime.reset();
            strike();
        }
        if (m_time >= static_cast<float>(m_period))
            beginPeriod();
    }
}

void GHiddenWordsAnomalyManager::beginPeriod() {
    m_time = 0;
    m_strikeTime = m_list.engine().random.unit() * (static_cast<float>(m_period) - 1);
}

void GHiddenWordsAnomalyManager::strike() {
    std::erase_if(m_words, [](const GWordInfo& word) { return !word.entry->isInPlay(); });
    std::vector<GWordInfo*> ready;
    for (GWordInfo& word : m_words) {
        // A new word has an empty `given`, so its first strike fills `left`. Later that happens
        // only when the caption has changed, and the letters lost so far are then forgotten.
        if (const std::string caption = word.entry->caption(); std::exchange(word.given, caption) != caption)
            word.left = decodeUtf8(caption);
        // Strictly more, so that the least number remains: with 1, "cat" can lose two letters and
        // is then passed over.
        if (word.delay <= 0 && std::ssize(letterPositions(word.left)) > m_leastLetters)
            ready.push_back(&word);
    }
    Random& random = m_list.engine().random;
    GWordInfo* word = pickOne(ready, random);
    if (!word)
        return;
    const std::vector<std::size_t> letters = letterPositions(word->left);
    const auto letter = static_cast<std::size_t>(random.below(static_cast<int>(letters.size())));
    const CellRef cell = word->entry->cell;
    // Replaced by a blank, not erased, so the other letters keep their indices.
    const char32_t lost = std::exchange(word->left[letters[letter]], U' ');
    // Must come before the cell gets its new text, as flyOff() looks for the letter in the old
    // one.
    if (cell.isInView())
        flyOff(cell, letter, lost);
    cell.table().setCellText(*cell.get(), encodeUtf8(word->left));
}

void GHiddenWordsAnomalyManager::flyOff(const CellRef& cell, std::size_t number, char32_t letter) {
    auto* original = m_list.getObject<GFlyer>(m_flyerId);
    if (!original)
        return;
    // The layout drops the blanks that earlier letters have left, so only letters can be counted.
    TableLayout& layout = cell.table().layout();
    layout.format(*cell.get());
    const std::vector<std::size_t> positions = letterPositions(decodeUtf8(cell->text.getText()));
    // If `left` is " at" and the cell holds "at", letter number 1 has index 2 in the first and
    // index 1 in the second.
    const GVec2f place = layout.cellContentPoint(*cell.get(), number < positions.size() ? positions[number] : 0);
    if (GObject* copy = m_letters.spawnEffect(original, cell.table(), place, original->angle))
        copy->as<GFlyer>()->setText(encodeUtf8({&letter, 1}));
}

} // namespace tessarine::viewer::hidden
