/*
 * Turns fuzz bytes into two kinds of work: an XML fragment that becomes an object's special data
 * and is edited, and debugger frames split at NUL bytes. The special data path picks the edit by
 * the editor code of the object's type, writes the result, reads it into a second object and
 * expects the same text from both. The debugger path gives the same bytes to the viewer's side
 * first and then to the editor's server. One test editor and one task file are shared by all
 * inputs of a process, while the scene objects are made anew for each input.
 */
#include "common/formats/xml/XmlText.h"
#include "common/link/LinkMessage.h"
#include "levelcomposer/debugger/DebugServer.h"
#include "levelcomposer/editors/core/IsomapTables.h"
#include "levelcomposer/editors/core/StatEvents.h"
#include "levelcomposer/editors/core/TaskList.h"
#include "levelcomposer/editors/core/curves/CurveEvaluator.h"
#include "levelcomposer/editors/core/curves/KnotTrack.h"
#include "levelcomposer/exchange/TaskExchange.h"
#include "project/model/items/SceneObject.h"
#include "project/objects/SpecialXml.h"
#include "tests/fuzz/targets/Targets.h"
#include "tests/support/project/TestEditor.h"
#include "tests/support/viewer/SceneRig.h"
#include "tests/support/viewer/ScriptedChannel.h"
#include "viewer/app/debug/ODebugger.h"

#include <QJsonObject>

namespace tessarine::fuzz {
namespace {

using namespace level;

// Copies by length rather than up to a terminator, so NUL bytes inside the input are kept.
// debugger() needs them to split its frames.
QByteArray bytesOf(std::string_view input) {
    return {input.data(), static_cast<int>(input.size())};
}

void editRoads(SpecialData& data) {
    ObjectIsomap map(data);
    IsomapTables tables(map);
    // The minimum with 1 asks for one row at most, and for none when the table is empty.
    tables.deleteRows(IsomapTables::Nodes, 0, std::min(tables.rowCount(IsomapTables::Nodes), 1));
    // The tables go back into the map only when check() gives a value that tests false.
    if (!tables.check())
        tables.store(map);
}

void editStatistics(SpecialData& data) {
    StatEvents events(data);
    // The tree has two levels, with the empty item as its root. An event must report the same row
    // that it was fetched by, or a view on this model would lose its place.
    for (int row = 0; row < events.childCount({}); ++row) {
        const StatEvents::Item group = events.child({}, row);
        for (int event = 0; event < events.childCount(group); ++event)
            EXPECT_EQ(events.rowOf(events.child(group, event)), event);
    }
    events.storeInTreeOrder();
    events.regroup();
}

void editTasks(SpecialData& data, ProjectDataManager& storage, const QString& taskFile) {
    TaskList list(data, kTaskKind);
    // A file that can't be imported counts as an empty set of tasks, so the merge runs either way.
    list.merge(importTasks(storage, data, kTaskKind, taskFile).value_or(ImportedTasks()).tasks, "f");
    const auto count = static_cast<int>(list.tasks().size());
    if (count == 0)
        return;
    // The target is counted while the first task is still in its old place. With 3 tasks, move(0,
    // 3) puts the first behind the last, and its new index is 2.
    EXPECT_EQ(list.move(0, count, {}), count - 1);
    // Refused when the task has parts that the catalogue does not know.
    std::ignore = list.paste(0, deserializeProperties(list.copy(0)));
}

void editCurves(SpecialData& data) {
    for (const PropertyDef* curve : data.kindsBelow({})) {
        KnotTrack knots(data, curve->id);
        // This curve takes each change first, and the point that comes out of it is then handed to
        // the knot track. Both get the same sequence of edits.
        GraphCurve shown = knots.curve();
        if (const auto evaluator = CurveEvaluator::createCurve(shown))
            std::ignore = evaluator->getValue(GraphCurve::kLastTime / 2);
        // Gives the index of the new point, or kNoPoint when none was added. That index is used
        // again for the knot track, so a refusal skips the rest for this curve.
        const int added = shown.insertPoint({GraphCurve::kLastTime / 2, 1});
        if (added == kNoPoint)
            continue;
        knots.insertPoint(added, shown.points[added]);
        shown.movePoint(0, {0, 2}, GraphCurve::kLastTime);
        // Passes on the point as the curve holds it after the move, which need not be the {0, 2}
        // that was asked for.
        knots.movePoint(0, shown.points.front());
        knots.removePoint(added);
    }
}

QByteArray textOf(const XmlElement::Children& elements) {
    QByteArray text;
    for (const auto& element : elements)
        text += toXml(*element);
    return text;
}

void speakToTheViewer(std::string_view frames) {
    constexpr int kLooksAtABreakpoint = 3;
    constexpr int kMachineId = 2;
    test::SceneRig rig(R"(<obj id="2" type="machine"><st id="idle"/><st id="run"/></obj>)");
    rig.log.on = false;
    auto channel = std::make_unique<test::ScriptedChannel>();
    // Taken before the pointer is moved into the service, because the test still has to feed the
    // channel afterwards.
    test::ScriptedChannel& hub = *channel;
    // The counter lives inside the lambda: it gives true, true, false and then starts over. Each
    // third look therefore differs, so that a stop is not answered in the same way for good.
    hub.whileStopped = [looks = 0]() mutable { return ++looks % kLooksAtABreakpoint != 0; };
    rig.engine().services.registerService<viewer::ODebugger>(rig.game().player(), std::move(channel));
    rig.media.config.read("[Game]\nDebuggerIP=localhost\nDebuggerPort=7");
    rig.game().onKeyDown(viewer::Key::F6);
    rig.step();
    // The NUL is added as a character, since a string made from a literal would end before it. It
    // closes this frame, so the input's first frame starts on its own.
    hub.arrived = std::string(R"({"command":2})") + '\0';
    hub.deliver("");
    hub.arrived += frames;
    // No state is asked for twice in a row, so each request names a different state from the one
    // before.
    for (const char* state : {"run", "idle", "run"}) {
        rig.step(100);
        rig.object(kMachineId).state(state);
    }
    // The lines are reached through a free function and not through the rig, so they are emptied
    // here to keep them from piling up over many inputs.
    viewer::consoleLines().clear();
}

} // namespace

void specialdata(std::string_view input) {
    static test::TestEditor editor;
    // This first write is there to get the path. The content is replaced by each input further
    // down.
    static const QString taskFile = editor.folder.write("item.expobj", {});
    const auto root = parseXml(bytesOf(input));
    // The root is named after the object's type.
    if (!root || !editor.sets.getObjectTypeInfo(root->name()))
        return;
    SceneObject object(editor.document.context(), 1, root->name(), "a");
    SpecialData* data = object.specialData();
    if (!data)
        return;

    // Plain pointers into the parsed tree, which must stay alive until readSpecialData() has
    // returned.
    std::vector<const XmlElement*> elements;
    for (const auto& child : root->children())
        elements.push_back(child.get());
    readSpecialData(*data, elements);
    // The task import reads the same bytes that the special data was just read from.
    editor.folder.write("item.expobj", bytesOf(input));
    // A type with another editor code gets no edit but is still written and read back.
    switch (data->traits().editorCode) {
    case PropertyTypeCode::IsomapEditor:
        editRoads(*data);
        break;
    case PropertyTypeCode::EventsEditor:
        editStatistics(*data);
        break;
    case PropertyTypeCode::TaskOrganizerEditor:
        editTasks(*data, editor.storage, taskFile);
        break;
    case PropertyTypeCode::AnimationsEditor:
        editCurves(*data);
        break;
    default:
        break;
    }

    const XmlElement::Children written = writeSpecialData(*data);
    // The list now points into the written elements. It is emptied first so that the second object
    // gets nothing from the input directly.
    elements.clear();
    for (const auto& element : written)
        elements.push_back(element.get());
    SceneObject again(editor.document.context(), 2, root->name(), "b");
    // The second object has the type of the first, which did have special data, so the pointer is
    // used without a check.
    readSpecialData(*again.specialData(), elements);
    // Compares the first written text with the second, not with the input, which the edits may
    // have changed.
    EXPECT_EQ(textOf(writeSpecialData(*again.specialData())), textOf(written)) << "saving keeps the data";
}

void debugger(std::string_view input) {
    speakToTheViewer(input);
    test::RecordingPrompts prompts;
    DebugServer server(prompts);
    // A NUL at the end leaves an empty last piece: "a", NUL, "b", NUL gives three frames. Pieces
    // that are no link message are passed over.
    for (const QByteArray& frame : bytesOf(input).split('\0')) {
        if (const std::optional<LinkMessage> message = LinkMessage::fromText(frame))
            server.handleMessage(message->params.toObject());
    }
}

} // namespace tessarine::fuzz
