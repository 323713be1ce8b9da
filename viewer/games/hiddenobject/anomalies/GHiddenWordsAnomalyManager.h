#pragma once

#include "viewer/games/common/TempObjects.h"
#include "viewer/games/hiddenobject/anomalies/GHiddenAnomalyManager.h"
#include "viewer/games/hiddenobject/list/ListEntry.h"

namespace tessarine::viewer::hidden {

/// Takes one letter after the other from the words of the list.
class GHiddenWordsAnomalyManager final : public GHiddenAnomalyManager {
public:
    /// Null for a list without words, and for a game that ends before the first letter would go.
    [[nodiscard]] static std::shared_ptr<GHiddenAnomalyManager> create(GHiddenList& list, const GData& element);
    GHiddenWordsAnomalyManager(GHiddenList& list, const GData& element);

    void start() override { m_phase = Phase::Waiting; }
    void stop() override;
    void timer(float dt) override;
    void onListChanged() override { track(m_newWordDelay); }
    void leave() override { m_letters.clear(); }

private:
    enum class Phase { Stopped, Waiting, Striking };
    struct GWordInfo {
        std::shared_ptr<ListEntry> entry;
        /// Until it may lose letters.
        float delay = 0;
        /// What the list last wrote into the cell, and what is left of that.
        std::string given;
        std::u32string left;
    };

    void track(float delay);
    void beginPeriod();
    void strike();
    /// `number` counts the letters of the cell.
    void flyOff(const CellRef& cell, std::size_t number, char32_t letter);

    GHiddenList& m_list;
    std::vector<GWordInfo> m_words;
    TempObjects m_letters;
    float m_firstDelay;
    float m_newWordDelay;
    int m_period;
    int m_leastLetters;
    int m_flyerId;
    Phase m_phase = Phase::Stopped;
    /// The table must have been laid out before it is known which words it shows.
    int m_framesUntilTracking = 2;
    float m_time = 0;
    /// Within the period; nothing once it has had its strike.
    std::optional<float> m_strikeTime;
};

} // namespace tessarine::viewer::hidden
