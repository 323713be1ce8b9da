/*
 * Turns stored property values into what a browser row shows, and gathers the choices that its
 * editor can offer. `rowKindOf` maps a type code to a way of editing, `show` gives text, icon and
 * a missing mark for one value, and `choices` lists the alternatives. Both depend on the subject
 * and on the screen worked out from it, which decide what objects are in reach. Objects looked up
 * by id are remembered until `setSubject` is called, so a new subject has to be set before its
 * rows are filled. States and parameters are resolved through the object that a neighbouring row
 * names, or else through the subject itself.
 */
#include "levelcomposer/properties/browser/PropertyValues.h"

#include "common/environment/Translation.h"
#include "levelcomposer/properties/ObjectIcons.h"
#include "levelcomposer/properties/browser/ColorText.h"
#include "project/model/Messages.h"
#include "project/model/scans/PropertyWalk.h"
#include "project/model/scans/StateReferences.h"
#include "project/model/types/BuiltInStates.h"
#include "project/storage/elements/ElementNames.h"

#include <QCoreApplication>
#include <QFileInfo>

#include <algorithm>

namespace tessarine::level {

namespace {

using Code = PropertyTypeCode;

const QString kNone = QString::number(kNoId);
const QString kVisibleParameter = "vis";

// Options come from `regexp`, separated by commas. One without "=" is stored as its position:
// "Off,On=5,Auto" gives Off as "0", On as "5" and Auto as "2".
QList<PropertyChoice> fixedChoices(const PropertyDef& def) {
    if (def.code == Code::Bool)
        return {{message(Message::No), "0"}, {message(Message::Yes), "1"}};
    QList<PropertyChoice> options;
    for (const QString& option : def.regexp.split(',', Qt::SkipEmptyParts)) {
        // The last "=", since a caption may hold one too.
        const int split = option.lastIndexOf('=');
        if (split < 0)
            options.append({option.trimmed(), QString::number(options.size())});
        else
            options.append({option.left(split).trimmed(), option.mid(split + 1).trimmed()});
    }
    return options;
}

// An empty optional means that the value is not among the choices, which differs from a choice
// whose text is empty.
std::optional<QString> textOf(const QList<PropertyChoice>& choices, const QString& value) {
    const auto found = std::ranges::find(choices, value, &PropertyChoice::value);
    return found == choices.end() ? std::nullopt : std::optional(found->text);
}

/// The row with the object whose state or parameter a row names: that of the related property, or else the nearest one
/// above the row in the same block. Null when it is always the subject itself.
const PropertyRow* targetRowOf(const PropertyRow& row) {
    // A related property decides alone: if no neighbour has that id the result is null, and no
    // nearer object row is tried in its place.
    if (!row.def.rel.isEmpty())
        return row.sibling(row.def.rel);
    if (isOwnState(row.def))
        return nullptr;
    const QTreeWidgetItem* above = row.parent() ? row.parent() : row.treeWidget()->invisibleRootItem();
    const PropertyRow* target = nullptr;
    // The loop stops at the row itself, so rows below it never count, and the last match is the
    // nearest one above. It relies on the row being a child of `above`.
    for (int i = 0; above->child(i) != &row; ++i) {
        if (const auto* sibling = static_cast<const PropertyRow*>(above->child(i)); sibling->def.code == Code::ObjId)
            target = sibling;
    }
    return target;
}

QString blockOf(const PropertyRow& row) {
    return row.parentRow() ? row.parentRow()->def.id : QString();
}

// Empty both when there is no target row and when that row is empty. `targetOf` reads either as
// the subject, so callers that need to tell them apart ask `namesNobody`.
QString targetIdOf(const PropertyRow& row) {
    const PropertyRow* target = targetRowOf(row);
    return target ? target->value : QString();
}

/// The game gives no object a state where the field is empty, and nobody knows yet who the guest will be.
bool namesNobody(const PropertyRow* target) {
    // A null target is not nobody, since it stands for the subject. An empty or negative id is
    // nobody unless `meansItself` says that this field then means the object itself.
    return target && (target->value.isEmpty() || target->value.toInt() < 0) &&
           !meansItself(blockOf(*target), target->def.id, target->value);
}

} // namespace

// References and special editors are sorted out first, so the switch only has to deal with the
// remaining codes. A code without a way of editing gives an empty optional.
std::optional<RowKind> rowKindOf(PropertyTypeCode code) {
    if (const ReferenceType reference = referenceTypeOf(code); reference.kind != ReferenceKind::None)
        return reference.isList ? RowKind::List : RowKind::Choice;
    if (isSpecialEditor(code))
        return RowKind::Button;
    switch (code) {
    case Code::Int:
    case Code::Float:
        return RowKind::Number;
    case Code::Bool:
    case Code::Enum:
        return RowKind::Choice;
    case Code::String:
    case Code::File:
    case Code::Script:
    case Code::HidCfg:
    case Code::SplineEditor:
    case Code::Undefined:
        return RowKind::Text;
    case Code::StateName:
    case Code::ObjParam:
    case Code::NodeId:
        return RowKind::Suggestions;
    case Code::Color:
    case Code::ColorA:
        return RowKind::Color;
    case Code::Checkbox:
        return RowKind::CheckBox;
    case Code::ObjectType:
    case Code::Add:
        return RowKind::Button;
    case Code::Group:
        return RowKind::Label;
    default:
        return std::nullopt;
    }
}

// Until other special ids are set, "No" is the only one, stored as the text of `kNoId`.
PropertyValues::PropertyValues(const PanelContext& context)
    : m_context(context), m_specialIds({{message(Message::No), kNone}}) {}

void PropertyValues::setSubject(PropertyOwner* object) {
    m_subject = object;
    // What an id resolves to depends on the subject's screen, so results found for the previous
    // subject must not be kept.
    m_foundObjects.clear();
}

// A screen set in `m_screen` wins over both the subject's own and the current one.
Screen* PropertyValues::screen() const {
    if (m_screen)
        return m_screen;
    // An editor may stay open while another screen is current; its object then still means its own screen.
    Screen* current = m_context.document.currentScreen();
    const Scene* scene = m_subject ? m_subject->holdingScene() : nullptr;
    // If the scene lies on several screens, the first is taken. If it lies on none, the current
    // screen has to do.
    if (scene && !scene->getParentScreens().contains(current))
        return scene->getParentScreens().value(0, current);
    return current;
}

// The own screen comes first, so that its objects lead the lists. It may occur a second time when
// all screens of the layout follow, so callers have to cope with repeats. All of them are added if
// that was asked for, or if the own screen is global.
QList<Screen*> PropertyValues::screens() const {
    QList<Screen*> screens;
    Screen* own = screen();
    if (own)
        screens << own;
    const Layout* layout = m_context.document.currentLayout();
    if (layout && (m_allScreens || (own && own->getGlobalType() > 0)))
        screens << layout->getScreens();
    return screens;
}

QVector<SceneObject*> PropertyValues::nearObjects() const {
    QVector<SceneObject*> objects;
    if (const Layout* layout = m_context.document.currentLayout())
        layout->forEachGlobalScreen(screen(), objects);
    return objects;
}

// An object may occur more than once, for example when its scene belongs to two of the screens.
QVector<SceneObject*> PropertyValues::reachableObjects() const {
    QVector<SceneObject*> objects = nearObjects();
    for (const Screen* each : screens())
        each->collectObjects(objects);
    return objects;
}

const PropertyOwner* PropertyValues::findObject(int id) const {
    if (!m_foundObjects.contains(id)) {
        // Null is stored before the search, so that an id that leads nowhere is remembered as well
        // and is not searched for again with each repaint.
        m_foundObjects.insert(id, nullptr);
        for (SceneObject* object : reachableObjects()) {
            if (object->id() == id)
                m_foundObjects.insert(id, object);
        }
        // Every script may save values in it.
        const Layout* layout = m_context.document.currentLayout();
        // The search of the whole layout runs only if nothing in reach has the id. Its result
        // counts only for an options object whose scene still belongs to a screen; other distant
        // objects stay unfound, and `showReference` then marks them as missing.
        SceneObject* other = layout && !m_foundObjects.value(id) ? layout->findObject(id) : nullptr;
        if (other && other->type() == xml::kOptionsType && !other->holdingScene()->getParentScreens().isEmpty())
            m_foundObjects.insert(id, other);
    }
    return m_foundObjects.value(id);
}

const PropertyOwner* PropertyValues::targetOf(const QString& objectId) const {
    // Empty and negative ids both lead to the subject, so the result is null if there is none.
    // Where such an id means nobody, the caller has to check that beforehand.
    return objectId.isEmpty() || objectId.toInt() < 0 ? m_subject.data() : findObject(objectId.toInt());
}

PropertyValues::Shown PropertyValues::show(const PropertyDef& def, const QString& value) const {
    if (referenceTypeOf(def.code).kind != ReferenceKind::None)
        return showReference(def, value);
    // A value outside the fixed choices is shown as it is stored, so that it stays visible.
    if (def.code == Code::Bool || def.code == Code::Enum)
        return {textOf(fixedChoices(def), value).value_or(value)};
    if (def.code == Code::Color || def.code == Code::ColorA) {
        // Text that is no valid colour is still shown, only without a swatch.
        const QColor color = colorFromText(value, def.code == Code::ColorA);
        return {value, color.isValid() ? colorSwatch(color) : QIcon()};
    }
    // File values are relative to the project folder. An empty one is not missing, while one that
    // names a folder is.
    const bool isMissing =
        def.code == Code::File && !value.isEmpty() && !QFileInfo(m_context.host.projectFolder() + '/' + value).isFile();
    return {value, {}, isMissing};
}

PropertyValues::Shown PropertyValues::showReference(const PropertyDef& def, const QString& value) const {
    const ReferenceKind kind = referenceTypeOf(def.code).kind;
    // Special ids are tried before the number is looked up, since they name no object that
    // `findObject` could find. They count for object references only; other kinds may use the same
    // number for something else.
    if (const auto special = textOf(m_specialIds, value); special && kind == ReferenceKind::Object)
        return {*special};
    // An empty value stays blank, whereas a stored `kNone` reads "No".
    if (value.isEmpty() || value == kNone)
        return {value.isEmpty() ? QString() : message(Message::No)};

    const int id = value.toInt();
    if (kind == ReferenceKind::Object || kind == ReferenceKind::Screen) {
        const Layout* layout = m_context.document.currentLayout();
        const PropertyOwner* item = kind == ReferenceKind::Object ? findObject(id) : nullptr;
        if (kind == ReferenceKind::Screen && layout)
            item = layout->getScreenById(id);
        if (item)
            return {nameWithId(item->getName(), id), itemIcon(*item)};
    } else if (const auto name = m_context.resources.nameOf(kind, id)) {
        return {nameWithId(*name, id), m_context.resources.iconOf(kind, id)};
    }
    const char* text = kind == ReferenceKind::Object ? QT_TRANSLATE_NOOP("PropertyValues", "%1 (not on this screen)")
                                                     : QT_TRANSLATE_NOOP("PropertyValues", "%1 (not found)");
    // The stored value stays in the text, so object 42 out of reach reads "42 (not on this
    // screen)". The last field marks it as missing.
    return {QCoreApplication::translate("PropertyValues", text).arg(value), {}, true};
}

QList<PropertyChoice> PropertyValues::choices(const PropertyRow& row) const {
    QList<PropertyChoice> choices;
    // A target that names nobody gets no suggestions. Without this check its empty id would lead
    // to the subject, and the wrong object's states would be offered.
    if (row.def.code == Code::StateName)
        return namesNobody(targetRowOf(row)) ? choices : stateChoices(targetIdOf(row));
    // By `rowKindOf`, object parameters are the only suggestions left here besides node names.
    if (row.kind == RowKind::Suggestions && row.def.code != Code::NodeId)
        return parameterChoices(targetIdOf(row));
    if (row.kind == RowKind::Suggestions) {
        for (const QString& name : nodeNames())
            choices.append({name, name});
        return choices;
    }
    if (referenceTypeOf(row.def.code).kind != ReferenceKind::None)
        return referenceChoices(row.def);

    choices = fixedChoices(row.def);
    // Without a default, no value at all is a choice of its own: "leave it as it is".
    if (row.def.value.isEmpty() && row.block != PropertyRow::kNoBlock)
        choices.append(PropertyChoice());
    return choices;
}

// "No" leads the list, except for list properties, where choosing a value appends it and "No"
// would become an entry. It is stored as `kNone` for screens and fonts and as an empty value for
// other resources; objects use the special ids instead.
QList<PropertyChoice> PropertyValues::referenceChoices(const PropertyDef& def) const {
    const ReferenceType reference = referenceTypeOf(def.code);
    QList<PropertyChoice> none = {{message(Message::No), kNone}};
    QList<PropertyChoice> items;
    if (reference.kind == ReferenceKind::Screen) {
        items = screenChoices(def);
    } else if (reference.kind == ReferenceKind::Object) {
        none = m_specialIds;
        items = objectChoices();
    } else {
        if (reference.kind != ReferenceKind::Font)
            none.first().value.clear();
        for (const auto& [id, name] : m_context.resources.entriesOf(reference.kind))
            items.append({nameWithId(name, id), QString::number(id)});
    }
    return reference.isList ? items : none + items;
}

QList<PropertyChoice> PropertyValues::screenChoices(const PropertyDef& def) const {
    QList<PropertyChoice> choices;
    const Layout* layout = m_context.document.currentLayout();
    const bool onlyGlobal = def.id == "scrg";
    for (const Screen* candidate : layout ? layout->getScreens() : QList<Screen*>()) {
        // With the id "scrg" only global screens are offered, plus the subject's own screen even
        // if it is not global.
        if (!onlyGlobal || candidate->getGlobalType() > 0 || candidate == screen())
            choices.append({nameWithId(candidate->getName(), candidate->id()), QString::number(candidate->id())});
    }
    return choices;
}

QList<PropertyChoice> PropertyValues::objectChoices() const {
    QList<PropertyChoice> choices;
    // A scene that two of the screens share is met twice.
    QSet<int> listed;
    // The first offer of an object wins and fixes the place shown beside it: one on a scene shared
    // by screens A and B appears once, under A. The objects are taken by value, so sorting leaves
    // the caller's list alone, and those of equal name keep their order.
    const auto offer = [&](QVector<SceneObject*> objects, const QString& place) {
        std::ranges::stable_sort(objects, {}, &SceneObject::getName);
        for (const SceneObject* object : objects) {
            if (!listed.contains(object->id()))
                choices.append({nameWithId(object->getName(), object->id()), QString::number(object->id()), place});
            listed.insert(object->id());
        }
    };
    offer(nearObjects(), {});
    if (const Layout* layout = m_context.document.currentLayout()) {
        // `findObject` accepts these same objects from anywhere in the layout, so one chosen here
        // is later shown by its name.
        for (SceneObject* options : layout->objectsOfType(xml::kOptionsType)) {
            // A lost scene has none.
            for (const Screen* holder : options->holdingScene()->getParentScreens())
                offer({options}, holder->getName());
        }
    }
    for (const Screen* each : screens()) {
        QVector<SceneObject*> objects;
        each->collectObjects(objects);
        offer(objects, each->getName());
    }
    return choices;
}

QStringList PropertyValues::stateNames() const {
    QStringList names;
    if (m_subject) {
        for (const auto& state : m_subject->states())
            names << state->getName();
    }
    return names;
}

bool PropertyValues::namesLostState(const PropertyRow& row) const {
    // A list of cases always refers to the subject's states, so its target id stays empty below. A
    // state name refers to the target row's object and is not judged when that row names nobody.
    const bool isList = isCases(blockOf(row), row.def.id);
    const bool isState = row.def.code == Code::StateName && !namesNobody(targetRowOf(row));
    if (row.value.isEmpty() || !(isList || isState))
        return false;
    const QString targetId = isList ? QString() : targetIdOf(row);
    // Only a script tells all states that there are.
    const PropertyOwner* target = targetOf(targetId);
    if (!target || !target->hasPropertyOfType(Code::StatesEditor))
        return false;
    const QList<PropertyChoice> known = stateChoices(targetId);
    const QStringList named = isList ? statesOfCases(row.value) : QStringList(row.value);
    // One unknown name is enough: if the object knows "open" and "closed", a list of cases for
    // "open" and "ajar" gives true. Built-in states count as known, because `stateChoices` adds
    // them.
    return !std::ranges::all_of(named, [&](const QString& state) { return textOf(known, state).has_value(); });
}

QList<PropertyChoice> PropertyValues::stateChoices(const QString& objectId) const {
    QList<PropertyChoice> choices;
    const PropertyOwner* target = targetOf(objectId);
    if (!target)
        return choices;
    for (const auto& state : target->states())
        choices.append({state->getName(), state->getName()});
    // The object's own states come first, and a built-in state of the same name is left out, so no
    // name is offered twice on its account.
    for (const BuiltInState& state : builtInStates(target->type())) {
        if (!textOf(choices, state.name))
            choices.append({state.name, state.name, state.hint});
    }
    return choices;
}

QList<PropertyChoice> PropertyValues::parameterChoices(const QString& objectId) const {
    const PropertyOwner* target = targetOf(objectId);
    if (!target)
        return {};
    // It is no property, as the tree's tick box stands for it.
    QList<PropertyChoice> choices{
        {kVisibleParameter, kVisibleParameter, QCoreApplication::translate("PropertyValues", "Shown: 1 or 0")}};
    for (const Property& pair : target->properties()) {
        const PropertyDef* def = target->definitions().find(pair.id);
        // Ids without a definition are skipped, as are group ids and values edited behind a
        // button.
        if (def && rowKindOf(def->code) != RowKind::Button && !isGroupId(pair.id))
            choices.append({pair.id, pair.id, localised(def->name)});
    }
    // Sorting comes last, so "vis" takes its place among the ids instead of staying on top.
    // `QString` compares by character code, which puts capitals before small letters.
    std::sort(choices.begin(), choices.end(),
              [](const PropertyChoice& a, const PropertyChoice& b) { return a.value < b.value; });
    return choices;
}

QStringList PropertyValues::nodeNames() const {
    QStringList names;
    for (const SceneObject* object : reachableObjects()) {
        const SpecialData* data = object->specialData();
        // Only objects whose special data belongs to the isomap editor contribute nodes.
        if (!data || data->traits().editorCode != Code::IsomapEditor)
            continue;
        for (const SpecialBlock* node : data->children({}, "node"))
            names << node->pairs.value(kNameProperty);
    }
    // A node without a name yields an empty string, which is no useful suggestion. Repeats go too,
    // since nodes may share a name and `reachableObjects` may return an object twice.
    names.removeAll({});
    names.removeDuplicates();
    return names;
}

} // namespace tessarine::level
