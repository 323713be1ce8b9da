#pragma once

#include "viewer/games/bubbles/rules/field/GBSField.h"

namespace tessarine::viewer::bubbles {

/// Where a shot goes.
struct ShotPath {
    struct Turn {
        GVec2f point;
        /// Off a wall or the ceiling, and not off a bouncer.
        bool atEdge;
    };

    std::vector<Turn> turns;
    /// Nothing for a shot that finds no free cell.
    std::optional<Cell> landing;
    /// The rest holds only with a landing cell.
    GVec2f end;
    /// The bubble that has stopped it.
    std::optional<Cell> touched;
    /// It has come back down through the last row.
    bool fallsOut = false;
};

/// Walks a shot through the field, a pixel at a time, until it sticks.
class GBSPathQuery {
public:
    enum class Purpose { Prediction, Shot };

    GBSPathQuery(const GBSField& field, Purpose purpose) : m_field(field), m_purpose(purpose) {}

    /// The way in which a shot leaves the gun for a point above it. A level one would go from wall to wall for minutes.
    [[nodiscard]] static GVec2f launchDirection(GVec2f toPoint);
    /// In any direction. `planned` are the cells of other shots that are on their way. The path is good until the next
    /// walk.
    const ShotPath& walk(GVec2f start, GVec2f direction, std::span<const Cell> planned = {});

private:
    /// A bubble beside the current cell.
    struct Contact {
        Cell cell;
        GVec2f centre;
        float reachSquared;
        bool bounces;
    };

    /// False when the walk has gone on for too long.
    bool advance();
    void reflectAtEdges();
    void turn(float& component, bool atEdge);
    [[nodiscard]] int rowAt(float y) const;
    /// Tells whether the shot stops, and leaves the last free cell on top of those passed.
    bool stopsIn(Cell cell);
    bool stopsInside(Cell occupied);
    bool stopsBeside(Cell cell);
    void listContacts(Cell cell);
    [[nodiscard]] float reachSquared(const GBSBubble& bubble) const;
    [[nodiscard]] bool isBouncer(const GBSBubble& bubble) const;
    void land();

    const GBSField& m_field;
    Purpose m_purpose;
    ShotPath m_path;
    std::span<const Cell> m_planned;
    GVec2f m_point;
    GVec2f m_step;
    int m_stepsLeft = 0;
    /// The y at which row 0 begins, and the row that a shot sticks to.
    float m_origin = 0;
    int m_topRow = 0;
    /// The free cells so far, the latest last.
    std::vector<Cell> m_passed;
    std::vector<Contact> m_contacts;
};

} // namespace tessarine::viewer::bubbles
