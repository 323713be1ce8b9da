/*
 * Turns scene objects, scenes and screens into elements on a saver, attributes first and child
 * elements after them, as XML needs. An object is written with its states, special data and child
 * objects, recursively, whereas a screen names its scenes by id only. Property lists pass through
 * two routes: the main list becomes attributes, and the added properties become nested elements,
 * one for each block between an opening and a closing marker. `m_links` is shared along the way:
 * an object sets it up, each value written is added to it, and the note is taken while the element
 * still accepts attributes.
 */
#include "project/storage/elements/ElementWriter.h"

#include "project/model/ValueCodec.h"
#include "project/model/items/ObjectState.h"
#include "project/model/special/SpecialData.h"
#include "project/objects/SpecialXml.h"
#include "project/storage/ProjectPaths.h"
#include "project/storage/elements/ElementNames.h"

#include <QPoint>

namespace tessarine::level {

namespace {

// Decides whether a value is quoted in the JSON mirror. A property without a definition counts as
// undefined and so stays text, even if it looks like a number.
Saver::ValueKind valueKindOf(const PropertyDef* def) {
    using enum PropertyTypeCode;
    switch (def ? def->code : Undefined) {
    case Float:
        return Saver::ValueKind::Real;
    case Int:
    case Bool:
    case Enum:
    case ResId:
    case SndId:
    case VideoId:
    case StrId:
    case ScrId:
    case ObjId:
    case FontId:
    case MagicPId:
    case Config:
        return Saver::ValueKind::Integer;
    default:
        return Saver::ValueKind::Text;
    }
}

/// A size typed into the panel leaves a scene's pivot behind; the file gets the one that reading it will give.
QPoint storedPivot(const SceneObject& object) {
    // Halved and cut to a whole number, so a scene 101 wide gets the pivot 50, whatever pivot the
    // object itself holds.
    if (object.kind() == ItemKind::Scene)
        return {truncateToInt(object.getW() / 2), truncateToInt(object.getH() / 2)};
    return {object.getPivotX(), object.getPivotY()};
}

/// The closing marker, before `limit`, of the block that opens at `index`; -1 when the pair opens none.
int blockEndAt(const PropertyList& pairs, int index, int limit, const PropertyDefList& definitions) {
    const Property& pair = pairs[index];
    // The marker alone does not make a block: a defined property of any type but `Add` may hold
    // the same text as a plain value. An id without a definition is taken for a block, so unknown
    // blocks survive.
    if (pair.value != kBlockBegin || isGroupId(pair.id))
        return -1;
    if (const PropertyDef* def = definitions.find(pair.id); def && def->code != PropertyTypeCode::Add)
        return -1;
    const int end = pairs.findBlockEnd(index);
    // An end at or past the limit belongs to an outer span. With a limit of 6, an end at 5 counts
    // and one at 6 gives -1.
    return end < limit ? end : -1;
}

} // namespace

void ElementWriter::saveObjectElement(const SceneObject& object) {
    saveSceneObject(object, xml::kObject);
}

void ElementWriter::saveSceneElement(const Scene& scene, const QString& tag) {
    saveSceneObject(scene, tag);
}

void ElementWriter::saveSceneObject(const SceneObject& object, const QString& tag) {
    m_saver.startElement(tag);
    m_saver.writeIntAttribute(xml::kId, object.id());
    // An error object keeps the type that its file gave it among what is unknown.
    if (object.kind() == ItemKind::Object && !object.unknownXml().attributes.containsProperty(xml::kType))
        m_saver.writeAttribute(xml::kType, object.type());
    m_saver.writeAttribute(kNameProperty, object.getName());
    // Has to be set before the first value is written, since `saveValue` adds to it. An export
    // starts with no birthmarks.
    m_links = LinkNotes(m_options.forExport ? LinkedBirthmarks() : object.linkedBirthmarks());
    saveMainList(object);
    // Older versions write what they do not know in this place, and no line changes.
    saveBirthmark(object);
    const QPoint pivot = storedPivot(object);
    // A zero coordinate is left out, each axis for itself: a pivot of 0, 20 writes only the second
    // attribute.
    if (pivot.x() != 0)
        m_saver.writeIntAttribute(xml::kPivotX, pivot.x());
    if (pivot.y() != 0)
        m_saver.writeIntAttribute(xml::kPivotY, pivot.y());
    if (object.isHiddenInGame())
        m_saver.writeIntAttribute(xml::kVisible, 0);
    if (object.isLocked() && !m_options.forExport)
        m_saver.writeIntAttribute(xml::kLock, 1);

    // Child elements start here, so an attribute added to this method belongs above this line.
    saveCommentAndBlocks(object);
    for (const auto& state : object.states())
        saveState(*state);
    if (object.specialData()) {
        for (const auto& element :
             writeSpecialData(*object.specialData(), {.forExport = m_options.forExport, .links = &m_links}))
            m_saver.writeElement(*element);
    }
    // The notes serve this object's own values, states and special data, which are all written by
    // now. Each child object below replaces `m_links` with its own, so nothing after this point
    // may count on the parent's.
    m_links = LinkNotes();
    saveUnknownChildren(object);
    for (const auto& child : object.childObjects())
        saveObjectElement(*child);
    m_saver.endElement();
}

// A state keeps its name in the id attribute. It is written while its object's `m_links` is still
// in place, so its values are added to the same notes.
void ElementWriter::saveState(const PropertyOwner& state) {
    m_saver.startElement(xml::kState);
    m_saver.writeAttribute(xml::kId, state.getName());
    saveMainList(state);
    saveCommentAndBlocks(state);
    m_saver.endElement();
}

void ElementWriter::saveScreenElement(Screen& screen, const QString& tag) {
    m_saver.startElement(tag);
    m_saver.writeIntAttribute(xml::kId, screen.id());
    m_saver.writeAttribute(kNameProperty, screen.getName());
    saveMainList(screen);
    saveBirthmark(screen);
    if (screen.isLocked() && !m_options.forExport)
        m_saver.writeIntAttribute(xml::kLock, 1);

    saveCommentAndBlocks(screen);
    // Only a reference to each scene is written, its id and any differing birthmark; the scene's
    // contents come from `saveSceneElement`.
    for (const Scene* scene : screen.getScenes()) {
        m_saver.startElement(kSceneType);
        m_saver.writeIntAttribute(xml::kId, scene->id());
        saveBirthmark(*scene);
        m_saver.endElement();
    }
    saveResourceLists(screen);
    saveUnknownChildren(screen);
    m_saver.endElement();
}

// A birthmark equal to the id is left out, because the reader falls back to the id: id 7 with
// birthmark 7 writes nothing. The cast compares a negative id by its unsigned value, so -1 counts
// as 4294967295.
template <typename Item>
void ElementWriter::saveBirthmark(const Item& item) {
    if (item.birthmark() != static_cast<quint32>(item.id()) && !m_options.forExport)
        m_saver.writeAttribute(xml::kBirthmark, birthmarkText(item.birthmark(), item.id()));
}

void ElementWriter::saveMainList(const PropertyOwner& item) {
    const PropertyDefList& definitions = item.definitions();
    const bool isState = item.kind() == ItemKind::State;
    int position = 0;
    for (const Property& pair : item.properties()) {
        // The caller has already written the name, which for a state stands under the id
        // attribute. Writing it again here would give the element the same attribute twice.
        const bool isWritten = isState ? pair.id == xml::kId : pair.id == kNameProperty;
        if (isWritten || isGroupId(pair.id) || (item.kind() == ItemKind::Object && pair.id == xml::kType))
            continue;
        const PropertyDef* def = definitions.findNext(pair.id, position);
        // An empty value is written only where the reader would otherwise take the default.
        if ((!def || xml::holdsValue(*def)) && (!pair.value.isEmpty() || (def && !def->value.isEmpty())))
            saveValue(pair, def);
    }
    for (const Property& pair : item.unknownXml().attributes)
        m_saver.writeAttribute(pair.id, pair.value);
    // Comes after the last value, so that the note covers them all, and before any child element,
    // so that it lands on this one.
    saveLinkNote();
}

void ElementWriter::saveValue(const Property& pair, const PropertyDef* def) {
    m_saver.writeAttribute(pair.id, pair.value, valueKindOf(def));
    m_links.add(def, pair.value);
}

void ElementWriter::saveLinkNote() {
    if (const QString note = m_links.take(); !note.isEmpty())
        m_saver.writeAttribute(kLinkNote, note);
}

void ElementWriter::saveCommentAndBlocks(const PropertyOwner& item) {
    if (!m_options.forExport && !item.getComment().trimmed().isEmpty()) {
        m_saver.startElement(xml::kComment);
        for (const QString& line : item.getComment().split('\n')) {
            // Blank lines are dropped, and each other line is a separate text: a comment of "a",
            // an empty line and "b" gives two calls.
            if (!line.trimmed().isEmpty())
                m_saver.writeText(line);
        }
        m_saver.endElement();
    }
    // Only the blocks of a state are numbered, and only for an export.
    if (const PropertyList& added = item.addedProperties(); !added.isEmpty())
        saveBlocks({added, 0, added.size()}, item.definitions(), m_options.forExport && item.kind() == ItemKind::State);
}

// Writes each block of the span as an element and recurses into its content. Plain values at this
// level are passed over, as `saveBlockValues` has written them for the enclosing block. The number
// counts blocks, not pairs, and starts at 0 again in each nested block. If block A opens at 0 and
// closes at 2, and block B opens at 3 and closes at 4, A gets 0 with the content from 1 up to 2,
// and B gets 1 with none.
void ElementWriter::saveBlocks(Span span, const PropertyDefList& definitions, bool numbered) {
    int position = 0;
    for (int index = span.begin; index < span.end; ++index) {
        const int end = blockEndAt(span.pairs, index, span.end, definitions);
        if (end < 0)
            continue;
        const PropertyDef* def = definitions.find(span.pairs[index].id);
        const PropertyDefList& inner = (def ? *def : undefinedDef()).children;
        const Span content{span.pairs, index + 1, end};
        m_saver.startElement(span.pairs[index].id);
        // The block's values, note and number are attributes, so they go out before the recursion
        // starts its child elements.
        saveBlockValues(content, inner);
        saveLinkNote();
        if (numbered)
            m_saver.writeIntAttribute(QStringLiteral("ord"), position++);
        saveBlocks(content, inner, numbered);
        m_saver.endElement();
        // Continues behind the closing marker; otherwise the nested blocks would be written a
        // second time at this level.
        index = end;
    }
}

// Collects the values that stand directly in the block, then writes them in the order of the
// definitions. Of a repeated id the first value wins. With a and b defined, the pairs b=1, z=2,
// a=3, b=4 are written as a=3, b=1, z=2. Unlike in the main list, empty values are written too.
void ElementWriter::saveBlockValues(Span span, const PropertyDefList& definitions) {
    PropertyList values;
    for (int index = span.begin; index < span.end; ++index) {
        const Property& pair = span.pairs[index];
        if (const int end = blockEndAt(span.pairs, index, span.end, definitions); end >= 0)
            index = end;
        // An attribute that stood twice would make the file unreadable.
        else if (!isGroupId(pair.id) && !values.containsProperty(pair.id))
            values << pair;
    }
    // In the order in which the reader gives them back: as defined, then what is unknown.
    const auto saveDefined = [&](const auto& self, const PropertyDefList& list) -> void {
        for (const PropertyDef& def : list) {
            // A group has no value of its own; its members are written in its place, as attributes
            // of the same element.
            if (def.code == PropertyTypeCode::Group)
                self(self, def.children);
            else if (const int index = values.propertyIndex(def.id); index >= 0)
                saveValue(values.takeAt(index), &def);
        }
    };
    saveDefined(saveDefined, definitions);
    for (const Property& pair : values)
        saveValue(pair, nullptr);
}

void ElementWriter::saveUnknownChildren(const PropertyOwner& item) {
    for (const auto& element : item.unknownXml().children)
        m_saver.writeElement(*element);
}

void ElementWriter::saveResourceLists(Screen& screen) {
    const ScreenResources::Lists& used = m_options.screenResources->of(screen);
    m_saver.startElement(xml::kNextScreens);
    // Updates the screen's preload ids and writes the result, before the ids that are switched off
    // are read. This is why the screen cannot be const.
    m_saver.writeAttribute(xml::kIds, intListToString(screen.updatePreloadIds(used.screens)));
    m_saver.writeAttribute(xml::kIdsOff, intListToString(screen.preloadIdsOff()));
    m_saver.endElement();

    m_saver.startElement(xml::kImages);
    m_saver.writeAttribute(xml::kIds, intListToString(used.images));
    if (m_options.forExport) {
        IdList files;
        // An image without an entry in the map adds no files: with images 3 and 5 and files 10 and
        // 11 listed for 3 alone, the list is built from 10 and 11.
        for (const int id : used.images) {
            for (const int fileId : m_options.resourceFileIds.value(id))
                files.add(fileId);
        }
        m_saver.writeAttribute("fids", intListToString(files.list()));
    }
    m_saver.endElement();

    m_saver.startElement(xml::kFonts);
    m_saver.writeAttribute(xml::kIds, intListToString(used.fonts));
    m_saver.endElement();
}

// The root takes the tag that split files use for a scene, not the default one of
// `saveSceneElement`.
QByteArray splitFileText(const Scene& scene, const WriteOptions& options) {
    return xmlText([&](Saver& saver) {
        ElementWriter(saver, options).saveSceneElement(scene, ProjectPaths::wordFor(SplitKind::Scene));
    });
}

QByteArray splitFileText(Screen& screen, const WriteOptions& options) {
    return xmlText([&](Saver& saver) {
        ElementWriter(saver, options).saveScreenElement(screen, ProjectPaths::wordFor(SplitKind::Screen));
    });
}

} // namespace tessarine::level
