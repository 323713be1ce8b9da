/*
 * Turns a history entry into the texts of a log record: first the number and name of its action,
 * then a detail if there is one. For a tree edit the detail comes from a switch over the action,
 * for a model edit from a visitor with an overload for each kind of change. The texts read the
 * items through their pointers, so a record has to be made while those are alive.
 */
#include "levelcomposer/history/HistoryText.h"

namespace tessarine::level {
namespace {

/// By action number.
constexpr const char* kActionNames[] = {
    "changeFocus",      "deleteObject",      "deleteScene",     "deleteScreen", "deleteFolder",  "addObject",
    "addScene",         "addScreen",         "addFolder",       "moveObject",   "moveInTree",    "cutPasteInTree",
    "paramChange",      "typeChange",        "addedPropChange", "addProperty",  "delAddedProp",  "addedPropListChanged",
    "smAddState",       "smDelState",        "smRenameState",   "unknown",      "smAddProperty", "smDelProperty",
    "smChangePropList", "smChangeParamValue"};

// Numbers become strings first, because the `arg` overload that takes several values at once works
// on strings.
QString number(int value) {
    return QString::number(value);
}

// Gives "7 (Door)". Both values go into one `arg` call, which replaces in a single pass, so a "%2"
// inside a name stays as it is.
QString named(const PropertyOwner& item) {
    return QString("%1 (%2)").arg(number(item.id()), item.getName());
}

// Needs a place with a parent; row 2 in the item above would give "7 (Door) [2]".
QString named(const TreePlace& place) {
    return QString("%1 [%2]").arg(named(*place.parent), number(place.row));
}

// The screens are read from `detached`, so they are listed only while the edit holds the folder.
QString deletedFolderText(const TreeEdit& edit) {
    QString text = QString("Folder %1 deleted. Included screens:").arg(edit.object->getName());
    for (const DetachedScreen& detached : edit.detached.screens)
        text += QString("\n   Screen [%1] %2").arg(number(detached.screen->id()), detached.screen->getName());
    return text;
}

QString detailOf(const TreeEdit& edit) {
    const QString item = named(*edit.object);
    // An addition names the parent it leads to; a deletion has none there and names the one it
    // came from.
    const PropertyOwner& parent = edit.to.parent ? *edit.to.parent : *edit.from.parent;
    const QString row = number(edit.from.row);
    switch (edit.action) {
    case HistoryAction::DeleteObject:
        return QString("Object: %1 deleted from parent %2").arg(item, named(parent));
    case HistoryAction::DeleteScene:
        return QString("Scene %1 deleted. Parent screen: %2; index: <%3>").arg(item, named(parent), row);
    case HistoryAction::DeleteScreen:
        return QString("Screen %1 deleted. Parent: %2; index: <%3>").arg(item, named(parent), row);
    case HistoryAction::DeleteFolder:
        return deletedFolderText(edit);
    case HistoryAction::AddObject:
        return QString("Object added %1  in parent %2").arg(item, named(parent));
    case HistoryAction::AddScene:
        return QString("Scene added %1  in screen %2").arg(item, named(parent));
    case HistoryAction::AddScreen:
        return QString("Screen added %1  to parent %2 (is folder = %3)")
            .arg(item, named(parent), number(parent.kind() == ItemKind::Folder));
    case HistoryAction::AddFolder:
        return QString("Folder added %1 ").arg(item);
    // Both kinds of move need a parent at each end, since `named` dereferences it.
    case HistoryAction::CutPasteInTree:
        return QString("Object: %1 moved BY CTRLX in tree from %2 to %3").arg(item, named(edit.from), named(edit.to));
    default:
        return QString("Object: %1 moved in tree from %2 to %3").arg(item, named(edit.from), named(edit.to));
    }
}

QString pairLine(int index, const Property& pair) {
    return QString("\n   %1: %2 = %3").arg(number(index), pair.id, pair.value);
}

// The overload is chosen by the type of the change. An empty text leaves the record with its
// action line alone.
struct ModelEditDetail {
    const PropertyOwner& item;

    QString operator()(const ObjectMoved& edit) const {
        return subject() + QString("moved from <%1:%2> to <%3:%4>").arg(edit.from.x, edit.from.y, edit.to.x, edit.to.y);
    }
    QString operator()(const ParamChanged& edit) const {
        if (item.kind() == ItemKind::State)
            return {};
        return subject() +
               QString("param \"%1\" changed from <%2> to <%3>").arg(edit.param, edit.oldValue, edit.newValue);
    }
    // Passes the inner value on to the overload for a changed parameter, so it is worded alike and
    // is also empty for a state.
    QString operator()(const SpecialValueChanged& edit) const { return (*this)(edit.value); }
    QString operator()(const TypeChanged& edit) const {
        return subject() + QString("type changed from <%1> to <%2>").arg(edit.oldType, edit.newType);
    }
    QString operator()(const AddedValueChanged& edit) const {
        if (item.kind() == ItemKind::State)
            return {};
        return subject() + QString("added param \"%1:%2\" changed from <%3> to <%4>")
                               .arg(number(edit.propertyIndex), edit.propertyId, edit.oldValue, edit.newValue);
    }
    QString operator()(const BlockAdded& edit) const {
        QString text = blockTitle("add new property", edit.propertyIndex, edit.block);
        // The first pair is already in the title and the last one is left out: a block of four
        // pairs at 10 lists the pairs 11 and 12.
        for (int at = 1; at + 1 < edit.block.size(); ++at)
            text += pairLine(edit.propertyIndex + at, edit.block[at]);
        return text;
    }
    // Unlike an addition, this lists the first and the last pair too, so three pairs at 10 give
    // three lines that begin with 10.
    QString operator()(const BlockDeleted& edit) const {
        QString text = blockTitle("delete added property", edit.propertyIndex, edit.block);
        // The pairs are taken out one by one, each from the place where the block began.
        for (const Property& pair : edit.block)
            text += pairLine(edit.propertyIndex, pair);
        return text;
    }
    QString operator()(const BlockContentChanged& edit) const {
        // The content starts one place after the block does, so with the block at 10 its first
        // pair is shown as 11. A side that has run out of pairs gives an empty cell.
        const auto cell = [&](const PropertyList& pairs, int at) {
            return at < pairs.size()
                       ? QString("%1:%2=%3").arg(number(edit.propertyIndex + 1 + at), pairs[at].id, pairs[at].value)
                       : QString();
        };
        QString text = subject() + QString("added property list changed (%1:%2)\n From:\t\tTo:")
                                       .arg(number(edit.propertyIndex), edit.propertyId);
        // Goes on to the end of the longer side, so that surplus pairs stand against a blank.
        for (int at = 0; at < std::max(edit.oldContent.size(), edit.newContent.size()); ++at)
            text += '\n' + cell(edit.oldContent, at) + '\t' + cell(edit.newContent, at);
        return text;
    }
    QString operator()(const StateAdded& edit) const {
        return QString("Machine %1 - added state \"%2\" to pos <%3> ")
            .arg(named(item), edit.state->getName(), number(edit.index));
    }
    QString operator()(const StateDeleted& edit) const {
        return QString("Machine %1 - deleted state \"%2\" from pos <%3> ")
            .arg(named(item), edit.state->getName(), number(edit.index));
    }

    QString operator()(const StateMoved&) const { return {}; }
    QString operator()(const SwitchedInGame&) const { return {}; }
    QString operator()(const CommentChanged&) const { return {}; }

    QString subject() const { return (item.kind() == ItemKind::State ? "State: " : "Object: ") + named(item) + " - "; }

    // An empty block gives a title without an id.
    QString blockTitle(const QString& verb, int index, const PropertyList& pairs) const {
        return subject() +
               QString("%1 <%2:%3> with values:").arg(verb, number(index), pairs.isEmpty() ? QString() : pairs[0].id);
    }
};

QString detailOf(const ModelEdit& edit) {
    return std::visit(ModelEditDetail{*edit.object}, edit.change);
}

} // namespace

QString actionName(HistoryAction action) {
    // A negative action becomes a huge number here and so falls outside the table as well.
    const auto index = static_cast<std::size_t>(action);
    return index < std::size(kActionNames) ? kActionNames[index] : "unknown";
}

// The number that the table itself names "unknown" counts as logged too.
bool isLogged(HistoryAction action) {
    return static_cast<std::size_t>(action) < std::size(kActionNames);
}

QStringList recordTexts(const HistoryEntry& entry) {
    const HistoryAction action = entry.action();
    // Reads like "action: 9(moveObject)".
    QStringList texts{QString("action: %1(%2)").arg(number(static_cast<int>(action)), actionName(action))};
    if (const QString detail = std::visit([](const auto& edit) { return detailOf(edit); }, entry.edit());
        !detail.isEmpty())
        texts << detail;
    return texts;
}

} // namespace tessarine::level
