#pragma once

#include "viewer/games/common/PrivateCopy.h"
#include "viewer/games/words/LetterMachine.h"
#include "viewer/games/words/SwapPath.h"
#include "viewer/games/words/WordLevel.h"

namespace tessarine::viewer::words {

/// A level on the screen: a machine for each letter, and the player's ways of pairing two of them. The field's top left
/// corner is the origin.
class WordField {
public:
    /// The field becomes as large as fits into `area`.
    WordField(WordLevel level, const GMachine& letterMachine, GVec2f area);

    /// Selects or lets go of the letter at a point. True when it is the second of a pair, whose exchange is then due.
    [[nodiscard]] bool press(GVec2f point);
    /// True when the pressed letter follows the pointer.
    [[nodiscard]] bool drag(GVec2f point);
    /// Ends a drag, and with `exchanges` lets the letter change places with the nearest. True when that was a move.
    [[nodiscard]] bool drop(bool exchanges);
    void release() { m_held.reset(); }

    /// Each is true when it has found something to do. After the first an exchange is due.
    [[nodiscard]] bool hintLetter();
    [[nodiscard]] bool hintWord();
    /// From the next check on, correct letters are marked even in words that are not yet solved.
    void hintCorrect() { m_showsCorrect = true; }

    /// Sends the letters of the exchange that is due on their way.
    void beginExchange();
    /// True when that was a move of the player's.
    [[nodiscard]] bool finishExchange();
    /// Tells whether all words are solved.
    [[nodiscard]] bool checkWords();
    void advance(float dt);

    [[nodiscard]] bool isBusy() const;
    [[nodiscard]] const WordRules& rules() const { return m_rules; }
    [[nodiscard]] const LetterMachine& machine(LetterId letter) const { return *m_machines[letter].get(); }
    [[nodiscard]] float cellSide() const { return m_cellSide; }
    [[nodiscard]] GVec2f size() const;
    [[nodiscard]] GVec2f centreOf(LetterId letter) const;
    [[nodiscard]] std::optional<LetterId> letterAt(GVec2f point) const;
    /// The letter that the pointer has hold of, and the one that it would change places with.
    [[nodiscard]] std::optional<LetterId> held() const { return m_dragged ? m_dragged : m_held; }
    [[nodiscard]] std::optional<LetterId> dropTarget() const { return m_dropTarget; }

private:
    using Mode = LetterMachine::Mode;
    struct TaskSwap {
        LetterId one;
        LetterId other;
        bool counts;
    };

    template <typename Test>
    [[nodiscard]] std::optional<LetterId> findLetter(Test test) const;
    [[nodiscard]] std::optional<LetterId> findSelected() const;
    [[nodiscard]] std::optional<LetterId> findDropTarget(LetterId dragged) const;
    void unselect();
    void putBack(LetterId letter) { m_machines[letter]->setPosition(centreOf(letter)); }
    bool exchange(TaskSwap task);

    WordRules m_rules;
    SwapPath m_swapPath;
    float m_cellSide;
    std::vector<PrivateCopy<LetterMachine>> m_machines;
    std::optional<TaskSwap> m_task;
    std::optional<LetterId> m_held;
    std::optional<LetterId> m_dragged;
    std::optional<LetterId> m_dropTarget;
    GVec2f m_pressPoint;
    bool m_showsCorrect = false;
};

} // namespace tessarine::viewer::words
