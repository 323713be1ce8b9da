#pragma once

#include "viewer/games/bubbles/rules/field/GBSField.h"
#include "viewer/games/bubbles/second/GBS2Label.h"

#include <map>

namespace tessarine::viewer::bubbles {

/// The two kinds of bubble that count shots, with their labels. A label stays with its bubble wherever that goes.
class FogAndFire {
public:
    FogAndFire(GBSField& field, Scenery& scenery) : m_field(field), m_scenery(scenery) {}

    /// Gives every fog bubble its label.
    void start();
    void clear() { m_labels.clear(); }
    /// Covers the fog beside the cell and counts the other down, lights the fire beside it and lets all fire burn on.
    void onLanding(Cell landed);
    /// One step. Also ends the labels whose bubbles have gone.
    void update();
    [[nodiscard]] const GClip* pictureOf(int label) const;

private:
    struct Labelled {
        Labelled(Scenery& scenery, const char* block, Cell place) : label(scenery, block), cell(place), origin(place) {}

        GBS2Label label;
        Cell cell;
        /// Where its fire began; it climbs in a zigzag above that.
        Cell origin;
        bool leansLeft = false;
        /// The shot that lights a fire does not count.
        bool skipsShot = false;
        bool found = false;
    };

    Labelled& attach(Cell cell, const char* block);
    Labelled& light(Cell cell);
    [[nodiscard]] Labelled* labelAt(Cell cell);
    void passFog(GBS2Label& label, bool touched);
    void spread(Labelled& fire);
    /// Flips the fire's side when it has to take the other.
    [[nodiscard]] std::optional<Cell> nextToBurn(Labelled& fire) const;
    void follow();

    GBSField& m_field;
    Scenery& m_scenery;
    std::map<int, Labelled> m_labels;
    int m_lastId = 0;
};

} // namespace tessarine::viewer::bubbles
