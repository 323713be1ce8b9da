#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer::dragbox {

/// Counts levels and hints in the options, and reports them as analytics events.
class HintStatistics {
public:
    explicit HintStatistics(GObject& board) : m_board(board) {}

    /// Counts a visit, and reports the hints of every ten.
    void updateHintWindow() const;
    void countLevelStart() const;
    void countHintUse();
    void countLevelFinish() const;

    int levelHintsUsed = 0;

private:
    [[nodiscard]] std::string levelName() const { return m_board.getRoot().getNameOrUnknown(); }

    GObject& m_board;
};

} // namespace tessarine::viewer::dragbox
