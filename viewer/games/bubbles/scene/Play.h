#pragma once

#include "viewer/games/bubbles/rules/RowOrders.h"
#include "viewer/games/bubbles/scene/BattleLink.h"
#include "viewer/games/bubbles/scene/LandingResolver.h"
#include "viewer/games/bubbles/scene/ShooterSettings.h"

namespace tessarine::viewer {
class GOptions;
}

namespace tessarine::viewer::bubbles {

struct SavedGame;

/// A board in its scene, with the moves that the state machines of both shooters are made of.
class Play {
public:
    Play(GObject& game, Generation generation);

    // Starting

    /// An empty board of that size, with a new record.
    void reset(int columns, int rows, int colorCount);
    void fillRandomField();
    /// That of the level which now begins. Nothing unless the game is one that saves.
    [[nodiscard]] std::optional<SavedGame> loadSavedGame();
    /// Keeps the game as it is between two shots; during one only the help that the player has paid for.
    void save(bool betweenShots) const;
    /// Brings the save up to what the player has used or bought since.
    void saveUse(bool betweenShots) const;
    /// For a game that has ended.
    void forgetSave() const;
    /// Lays a save of the field's size over the game that has just been set up.
    void restore(const SavedGame& saved);
    /// Counts a timed game's first step and shows the numbers.
    void open();
    void letFieldAppear();

    // The player's turn

    /// Moves the bubbles up and draws for a bomb. False when those of a restored game are to stay as they are.
    bool advanceGun();
    /// Tells the battle, saves and lays the aim. Gives the rows to add, or -1 to remove one, or 0.
    [[nodiscard]] int beginTurn();
    /// Whether a promised row is to go now, before the shot is judged and its turn ends.
    [[nodiscard]] bool takeRemoval();
    /// Whether the time has brought rows, whose number is then in `rowsToAdd`.
    [[nodiscard]] bool runRowTimer();
    void switchCursor(bool on);
    void hint();
    void giveBomb(EBomb bomb);
    void swapBubbles();

    // A shot

    void launchShots(bool slow);
    void launchBullet();
    /// One step of it; the bubbles that it pops go to `shot`.
    Bullet::Step flyBullet();
    void resolve(const Landing& landing);
    /// Enters `shot` into the record, and tells whether it has removed anything.
    bool countShot();
    /// Whether a miss brings rows, whose number is then in `rowsToAdd`.
    [[nodiscard]] bool countMiss();
    /// Tells the battle what has gone and shows the shot's points. Gives the number of bubbles.
    int reportRemovals();
    /// Doubles the score for each colour that has left the field, and orders the rows for them.
    void rewardVanishedColors();
    void addScore(std::int64_t points);
    /// False when there is no pest.
    bool wakePests();
    /// Whether a special bubble still holds play up.
    [[nodiscard]] bool isAnimating() const;

    // The end

    /// Ends whatever is in the air or on its way, for a state that comes from outside.
    void interrupt();
    /// For "gover": takes the outcome from "got", and gives false when that names none.
    [[nodiscard]] bool endOnRequest();
    /// Fires the groups of an outcome, unless the battle has told of one.
    void tellEnd(const char* groups);
    /// A lost game whose score is the number of its shots has none.
    void forfeitShots();
    void popField();
    [[nodiscard]] bool hasPopped() const;
    void close();

    /// `change` is what the rows that are on their way will add, or take away when negative.
    void publishRows(int change);
    void publishColors();
    [[nodiscard]] bool addsRows() const { return settings.addsRows && levelAddsRows; }
    [[nodiscard]] int colorsPresent() const { return board.presentColors().size(); }

    ShooterSettings settings;
    Board board;
    Scenery scenery;
    BattleLink battle{scenery};
    GBSRes resources;
    Animations animations{{board.field, scenery, resources}};
    RowOrders rowOrders;
    /// Where the shots of the last release go. A player's release queues one.
    std::vector<GVec2f> targets;
    ShotResult shot;
    int shotPoints = 0;
    /// Those as the last shot ended, with its bubbles still in the field, and those that it has set free.
    ColorSet colorsBefore;
    int rowsToAdd = 0;
    bool levelAddsRows = true;
    /// Until the gun has been loaded with the colours of a saved game.
    bool keepsRestoredColors = false;
    bool won = false;

private:
    /// Null unless the game is one that saves.
    [[nodiscard]] GOptions* saves() const;
    /// These two keep a game until its battle has ended. The first does so in memory alone.
    void keepBoard() const;
    void writeSave(int rowsToRemove) const;
    void beginShot(const char* stateName);
    void moveFlames(const char* state);
    [[nodiscard]] bool countStep();

    GObject& m_game;
    /// What is played. No other level and no other fight takes up its save.
    std::string m_level;
};

} // namespace tessarine::viewer::bubbles
