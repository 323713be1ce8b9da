#pragma once

// The undoable edits that the model reports by itself. Edits of the tree are reported by the commands that make them.

#include "project/model/PropertyList.h"
#include "project/model/items/ObjectState.h"
#include "project/model/items/SceneObject.h"
#include "project/model/special/SpecialData.h"

#include <functional>
#include <memory>
#include <variant>

namespace tessarine::level {

/// An edit's number in the history log.
enum class HistoryAction {
    ChangeFocus = 0,
    DeleteObject = 1,
    DeleteScene = 2,
    DeleteScreen = 3,
    DeleteFolder = 4,
    AddObject = 5,
    AddScene = 6,
    AddScreen = 7,
    AddFolder = 8,
    MoveObject = 9,
    MoveInTree = 10,
    CutPasteInTree = 11,
    ParamChange = 12,
    TypeChange = 13,
    AddedPropChange = 14,
    AddProperty = 15,
    DelAddedProp = 16,
    AddedPropListChanged = 17,
    SmAddState = 18,
    SmDelState = 19,
    SmRenameState = 20,
    SmAddProperty = 22,
    SmDelProperty = 23,
    SmChangePropList = 24,
    SmChangeParamValue = 25,
    // These have no number in the log, which leaves them out.
    ChangeComment = -2,
    SwitchInGame = -1,
    SmMoveState = 26,
    SmChangeComment = 27,
};

struct TextPosition {
    QString x;
    QString y;
    bool operator==(const TextPosition&) const = default;
};

struct ObjectMoved {
    TextPosition from;
    TextPosition to;
};

struct ParamChanged {
    QString param;
    QString oldValue;
    QString newValue;
};

/// A value of the object's special data. Playing it does nothing once its block is gone.
struct SpecialValueChanged {
    qint64 blockKey = 0;
    ParamChanged value;
};

struct TypeChanged {
    QString oldType;
    QString newType;
    /// What the object held under the type that it does not have at the moment.
    TypeContent other;
};

struct AddedValueChanged {
    int propertyIndex = 0;
    QString propertyId;
    QString oldValue;
    QString newValue;
};

/// A block, with both its markers, that came or went at `propertyIndex`.
struct BlockAdded {
    int propertyIndex = 0;
    PropertyList block;
};
struct BlockDeleted {
    int propertyIndex = 0;
    PropertyList block;
};

/// The pairs between the markers of the block that opens at `propertyIndex`.
struct BlockContentChanged {
    int propertyIndex = 0;
    QString propertyId;
    PropertyList oldContent;
    PropertyList newContent;
};

/// A state that came or went. The edit owns it for as long as its object does not.
struct StateAdded {
    ObjectState* state = nullptr;
    int index = 0;
    std::unique_ptr<ObjectState> detached;
};
struct StateDeleted {
    ObjectState* state = nullptr;
    int index = 0;
    std::unique_ptr<ObjectState> detached;
};

struct StateMoved {
    int from = 0;
    int to = 0;
};

/// A scene or an object was switched on or off in the game.
struct SwitchedInGame {
    bool hidden = false;
};

struct CommentChanged {
    QString oldComment;
    QString newComment;
};

/// One edit of one item, able to play itself in both directions. Playing records nothing new.
struct ModelEdit {
    PropertyOwner* object = nullptr;
    std::variant<ObjectMoved, ParamChanged, TypeChanged, AddedValueChanged, BlockAdded, BlockDeleted,
                 BlockContentChanged, StateAdded, StateDeleted, StateMoved, SwitchedInGame, CommentChanged,
                 SpecialValueChanged>
        change;

    /// Runs the edits of one command, which are undone and redone as a whole.
    static void asOneStep(ModelContext& context, const std::function<void()>& edits);
    /// The same for edits that the user may still cancel. They merge with nothing earlier, unless this `goesOn` with
    /// what was last tried out.
    static void tryOut(ModelContext& context, const std::function<void()>& edits, bool goesOn = false);
    /// Runs edits that cancel what was tried out. The history forgets both.
    static void takeBack(ModelContext& context, const std::function<void()>& edits);

    [[nodiscard]] HistoryAction action() const;
    void undo();
    void redo();
};

/// An edit by the user. Nothing happens for the comment that the item has already.
void changeComment(PropertyOwner& item, const QString& comment);

/// Where the model reports its edits.
class HistorySink {
public:
    virtual ~HistorySink() = default;
    /// Dropping the edit frees whatever it has taken out of the project.
    virtual void record(ModelEdit edit) = 0;
    virtual void recordAsOneStep(const std::function<void()>& edits) { edits(); }
    virtual void tryOut(const std::function<void()>& edits, bool /*goesOn*/) { edits(); }
    virtual void takeBack(const std::function<void()>& edits) { edits(); }
};

} // namespace tessarine::level
