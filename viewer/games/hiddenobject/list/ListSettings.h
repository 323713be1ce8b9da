#pragma once

#include "viewer/games/hiddenobject/Flight.h"
#include "viewer/games/hiddenobject/rules/Scorer.h"
#include "viewer/games/hiddenobject/rules/Selection.h"

namespace tessarine::viewer::hidden {

/// How a list names the things to find.
enum class ListKind { Nothing, Word, Sentence, VanishingIcon, Icon, Difference };
enum class AnomalyKind { None, Words, Night, Colours, Smoke };
/// The pictures that are attached to a text row.
enum class RowImage { Actor = 0, Icon = 1, FoundIcon = 2 };

/// The values that a list reads when it is initialised. Times are milliseconds.
struct ListSettings {
    ListSettings() = default;
    explicit ListSettings(const GObject& list);

    [[nodiscard]] bool showsTexts() const { return kind == ListKind::Word || kind == ListKind::Sentence; }
    [[nodiscard]] bool showsIcons() const { return kind == ListKind::VanishingIcon || kind == ListKind::Icon; }
    /// Whether the cell of a found object makes room for another.
    [[nodiscard]] bool freesCells() const { return keepsFoundCells ? kind == ListKind::VanishingIcon : !stays; }

    ListKind kind = ListKind::Nothing;
    AnomalyKind anomaly = AnomalyKind::None;
    SelectionRules selection;
    ScoreRules scoring;
    int kit = -1;

    /// No limit unless it is above 0.
    float timeLimit = -1;
    bool endsWhenTimeIsUp = false;
    float missTimePenalty = 0;
    float blockTime = 0;
    float closeDelay = 0;

    bool takesTaps = false;
    bool dragsAreMisses = false;
    bool refindsAreMisses = false;
    float dragTolerance = 0;
    /// An object can be found while its cell is scrolled out of view.
    bool findsOutOfView = true;
    bool keepsFoundCells = false;
    bool reportsHints = false;

    // What a found object does.
    Flight::Speeds speeds;
    bool stays = false;
    bool shrinks = false;
    bool fades = false;
    bool hidesActors = true;
    bool fliesAsRowImage = false;
    float actorTime = 0;
    float actorHideDelay = 0;
    int differenceBehaviour = 0;
};

} // namespace tessarine::viewer::hidden
