#pragma once

#include "viewer/games/bubbles/rules/field/ColorSet.h"
#include "viewer/games/bubbles/rules/field/Dice.h"
#include "viewer/games/bubbles/rules/field/SpringMesh.h"

#include <optional>

namespace tessarine::viewer::bubbles {

class Particles;

/// A number for each colour.
using ColorCounts = std::array<int, kHighestColor + 1>;

/// The steps after which the first bubble of a group pops, and those between it and each further one.
struct PopPace {
    int first;
    int between;
};
inline constexpr PopPace kUsualPops{2, 5};
inline constexpr PopPace kNumberPops{2, 3};
inline constexpr PopPace kTallPops{2, 2};
inline constexpr PopPace kQuickPops{1, 1};

/// The ways in which one game's field differs from another's.
struct FieldRules {
    /// Shots bounce off the top edge.
    bool ceilingBounce = false;
    /// A removal also pops the bubbles that it leaves alone.
    bool popIsolated = false;
    PopPace pace = kUsualPops;
    /// The rows down to this one hold the field up.
    int anchorRow = 0;
    /// How near a shot has to come to a predator; 0 for as near as to any bubble.
    float predatorReach = 0;
    /// Above 0 the colours are numbers, and a group that is not of this one becomes the next.
    int topNumber = 0;
    Bump bump;
};

/// The bubbles of the grid and the springs on which they hang.
class GBSField {
public:
    enum class Status { Playing, Cleared, Overflowed };

    GBSField(Generation generation, Dice& dice) : m_generation(generation), m_dice(dice) {}
    GBSField(const GBSField&) = delete;
    GBSField& operator=(const GBSField&) = delete;

    /// An empty grid of that size.
    void layout(const Geometry& geometry, const Physics& physics);
    void appendRow();
    void shiftY(float distance);
    /// Fills the top rows with equal shares of the colours.
    void fillRandom(int lines, int colorCount);
    /// One entry for each cell, as far as they go.
    void fill(std::span<const GBSBubbleInfo> cells, int colorCount);

    [[nodiscard]] Generation generation() const { return m_generation; }
    [[nodiscard]] bool isSecond() const { return m_generation == Generation::Second; }
    [[nodiscard]] const Geometry& geometry() const { return m_geometry; }
    [[nodiscard]] Dice& dice() { return m_dice; }
    [[nodiscard]] SpringMesh& mesh() { return m_mesh; }
    [[nodiscard]] const SpringMesh& mesh() const { return m_mesh; }
    [[nodiscard]] GBSBubble& at(Cell cell) { return m_cells[m_geometry.indexOf(cell)]; }
    [[nodiscard]] const GBSBubble& at(Cell cell) const { return m_cells[m_geometry.indexOf(cell)]; }
    /// Row by row.
    [[nodiscard]] std::span<GBSBubble> cells() { return m_cells; }
    [[nodiscard]] std::span<const GBSBubble> cells() const { return m_cells; }

    /// Takes the bubble out, with all that was special about it.
    void clear(Cell cell);
    /// The same for one that the player has got rid of, which counts.
    void remove(Cell cell);
    /// A joker counts toward its goal whatever takes it, also one that still sleeps: there is no other to replace it.
    void countJoker(const GBSBubble& bubble) {
        jokersRemoved[bubble.color] += bubble.kind == BSFunc::Joker || bubble.kind == BSFunc::JokerGhost;
    }
    void clearMarks();
    /// Makes `target` the same sort of bubble as `source`, in its own place and state.
    void copyBubble(GBSBubble& target, const GBSBubble& source);
    /// A shot comes to rest, and swings into its cell from where it is.
    void settle(Cell cell, const GBSBubble& shot);
    /// Starts an animation on these cells in random order, `pace` hundredths of a step apart.
    void setStateShuffled(GBSBubble::State state, int pace, std::vector<Cell> chosen);

    /// One step of every cell's animation. Gives the number of bursts that are to be heard.
    int update(Particles& particles);
    /// One step of the springs.
    void wobble(const GBSBubble* shot = nullptr, float speed = 0);
    void syncPositions();

    /// Row by row.
    template <typename Test>
    [[nodiscard]] std::vector<Cell> collect(Test&& test) const {
        std::vector<Cell> found;
        for (int index = 0; index < std::ssize(m_cells); ++index) {
            if (test(m_cells[index]))
                found.push_back(m_geometry.cellOf(index));
        }
        return found;
    }
    [[nodiscard]] std::vector<Cell> occupiedCells() const;
    [[nodiscard]] Neighbours neighboursOfKind(Cell cell, BSFunc kind) const;
    [[nodiscard]] bool holds(BSFunc kind) const;
    /// Whether a shot of its colour could join it.
    [[nodiscard]] bool isMatchable(const GBSBubble& bubble) const;
    /// The ordinary colours in the field.
    [[nodiscard]] ColorSet colors() const;

    /// No cell is in an animation.
    [[nodiscard]] bool isIdle() const;
    [[nodiscard]] bool anyInState(std::initializer_list<GBSBubble::State> states) const;
    [[nodiscard]] bool anyPopping() const;
    [[nodiscard]] bool anyFalling() const { return std::ranges::any_of(m_cells, &GBSBubble::isFalling); }
    [[nodiscard]] bool allHidden() const;
    /// Nothing is left to shoot at, once the bubbles that pop are gone.
    [[nodiscard]] bool isCleared() const;
    [[nodiscard]] Status status() const;
    [[nodiscard]] std::optional<int> firstSettledRow() const;
    /// From row 0 to the last that holds a bubble.
    [[nodiscard]] int usedRows() const;
    /// Those of them that are below the top edge.
    [[nodiscard]] int visibleRows() const;
    /// From the first row that holds a bubble to the last.
    [[nodiscard]] int massHeight() const;

    /// Writes `removed`, or every node, to the log.
    void printCalcBubbles() const;
    void printPosVel() const;

    FieldRules rules;
    /// What matches, bombs and drops have taken since the last report.
    ColorCounts removed{};
    /// The jokers that have left the field in this game.
    ColorCounts jokersRemoved{};
    /// Thorns travel with the rows meanwhile.
    bool shifting = false;

private:
    void addRow(int row);
    /// Gives false while the bubble has to wait for room in a pool.
    bool release(Cell cell, Particles& particles);

    Generation m_generation;
    Dice& m_dice;
    Geometry m_geometry;
    SpringMesh m_mesh{m_geometry};
    std::vector<GBSBubble> m_cells;
};

} // namespace tessarine::viewer::bubbles
