#include "project/model/ModelEdit.h"

#include "project/model/special/ObjectStat.h"

#include <QScopedValueRollback>

namespace tessarine::level {
namespace {

struct Numbering {
    bool ofState;

    HistoryAction operator()(const ObjectMoved&) const { return HistoryAction::MoveObject; }
    /// All that a state has beside its script are its names.
    HistoryAction operator()(const ParamChanged&) const {
        return ofState ? HistoryAction::SmRenameState : HistoryAction::ParamChange;
    }
    HistoryAction operator()(const SpecialValueChanged&) const { return HistoryAction::ParamChange; }
    HistoryAction operator()(const TypeChanged&) const { return HistoryAction::TypeChange; }
    HistoryAction operator()(const AddedValueChanged&) const {
        return ofState ? HistoryAction::SmChangeParamValue : HistoryAction::AddedPropChange;
    }
    HistoryAction operator()(const BlockAdded&) const {
        return ofState ? HistoryAction::SmAddProperty : HistoryAction::AddProperty;
    }
    HistoryAction operator()(const BlockDeleted&) const {
        return ofState ? HistoryAction::SmDelProperty : HistoryAction::DelAddedProp;
    }
    HistoryAction operator()(const BlockContentChanged&) const {
        return ofState ? HistoryAction::SmChangePropList : HistoryAction::AddedPropListChanged;
    }
    HistoryAction operator()(const StateAdded&) const { return HistoryAction::SmAddState; }
    HistoryAction operator()(const StateDeleted&) const { return HistoryAction::SmDelState; }
    HistoryAction operator()(const StateMoved&) const { return HistoryAction::SmMoveState; }
    HistoryAction operator()(const SwitchedInGame&) const { return HistoryAction::SwitchInGame; }
    HistoryAction operator()(const CommentChanged&) const {
        return ofState ? HistoryAction::SmChangeComment : HistoryAction::ChangeComment;
    }
};

struct Player {
    PropertyOwner& object;
    bool forwards;

    void operator()(const ObjectMoved& edit) const {
        // The other coordinate may have been taken back meanwhile.
        const TextPosition& position = forwards ? edit.to : edit.from;
        if (edit.from.x != edit.to.x)
            object.changeProperty(QStringLiteral("x"), position.x);
        if (edit.from.y != edit.to.y)
            object.changeProperty(QStringLiteral("y"), position.y);
    }
    void operator()(const ParamChanged& edit) const {
        object.changeProperty(edit.param, forwards ? edit.newValue : edit.oldValue);
    }
    void operator()(const SpecialValueChanged& edit) const {
        const auto& [id, oldValue, newValue] = edit.value;
        SpecialData* data = object.specialData();
        if (!data)
            return;
        const SpecialAddress address = data->addressOf(edit.blockKey);
        const QString& value = forwards ? newValue : oldValue;
        // Adding and moving blocks leave no history, so another block may have taken the name meanwhile.
        if (!ObjectStat(*data).isTakenName(address, id, value))
            data->playValue(address, id, value);
    }
    void operator()(TypeChanged& edit) const { static_cast<SceneObject&>(object).exchangeTypeContent(edit.other); }
    void operator()(const AddedValueChanged& edit) const {
        object.changeAddedProperty(edit.propertyIndex, forwards ? edit.newValue : edit.oldValue);
    }
    void operator()(const BlockAdded& edit) const { playBlock(edit.propertyIndex, edit.block, forwards); }
    void operator()(const BlockDeleted& edit) const { playBlock(edit.propertyIndex, edit.block, !forwards); }
    void operator()(const BlockContentChanged& edit) const {
        object.setBlockContent(edit.propertyIndex, forwards ? edit.newContent : edit.oldContent);
    }
    void operator()(StateAdded& edit) const { playState(edit.state, edit.index, edit.detached); }
    void operator()(StateDeleted& edit) const { playState(edit.state, edit.index, edit.detached); }

    void operator()(const StateMoved& edit) const {
        object.moveState(forwards ? edit.from : edit.to, forwards ? edit.to : edit.from);
    }
    void operator()(const SwitchedInGame& edit) const {
        static_cast<SceneObject&>(object).setHiddenInGame(edit.hidden == forwards);
        object.setProjectModified();
    }

    void operator()(const CommentChanged& edit) const {
        changeComment(object, forwards ? edit.newComment : edit.oldComment);
    }

    void playBlock(int index, const PropertyList& block, bool comes) const {
        if (comes)
            object.insertProperties(index, block);
        else
            object.deleteAddedProperty(index);
    }

    void playState(const ObjectState* state, int index, std::unique_ptr<ObjectState>& detached) const {
        if (detached)
            object.insertState(index, std::move(detached));
        else
            detached = object.takeState(state);
    }
};

} // namespace

HistoryAction ModelEdit::action() const {
    return std::visit(Numbering{object->kind() == ItemKind::State}, change);
}

void ModelEdit::asOneStep(ModelContext& context, const std::function<void()>& edits) {
    if (context.m_history)
        context.m_history->recordAsOneStep(edits);
    else
        edits();
}

void ModelEdit::tryOut(ModelContext& context, const std::function<void()>& edits, bool goesOn) {
    if (context.m_history)
        context.m_history->tryOut(edits, goesOn);
    else
        edits();
}

void ModelEdit::takeBack(ModelContext& context, const std::function<void()>& edits) {
    if (context.m_history)
        context.m_history->takeBack(edits);
    else
        edits();
}

void ModelEdit::undo() {
    const QScopedValueRollback replaying(object->context().m_replaying, true);
    std::visit(Player{*object, false}, change);
}

void ModelEdit::redo() {
    const QScopedValueRollback replaying(object->context().m_replaying, true);
    std::visit(Player{*object, true}, change);
}

void changeComment(PropertyOwner& item, const QString& comment) {
    if (comment == item.getComment())
        return;
    item.context().record({&item, CommentChanged{item.getComment(), comment}});
    item.setComment(comment);
    item.setProjectModified();
}

} // namespace tessarine::level
