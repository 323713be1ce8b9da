/*
 * Checks how property panels and the states editor turn clicks, typing, choices, drops and key
 * commands into stored values. The fixtures build a small project around object 10 and show a real
 * panel or dialog on it. The tests then act through widgets and compare the object's values, the
 * undo history and the prompts. Typed text stays pending until it is committed or something else
 * ends the edit, and many cases are about that moment. Changes made silently or directly on the
 * model need the owner set again or the panel updated before its rows can be relied on.
 */
#include "tests/support/panels/PanelRig.h"

#include "common/ui/WindowRules.h"
#include "levelcomposer/properties/Drops.h"
#include "levelcomposer/properties/ExtendedPropertyBrowser.h"
#include "levelcomposer/properties/ProjectPropertyBrowser.h"
#include "levelcomposer/properties/browser/NumberEditor.h"
#include "levelcomposer/properties/dialogs/ChooseObjectDialog.h"
#include "levelcomposer/properties/dialogs/EnablePropertiesDialog.h"
#include "levelcomposer/properties/states/StateColumn.h"
#include "levelcomposer/properties/states/SwitchCaseDialog.h"
#include "project/model/scans/ReferenceRemap.h"
#include "tests/support/panels/BrowserGestures.h"
#include "tests/support/smallscreen/SmallScreen.h"

#include <QComboBox>
#include <QListWidget>
#include <QMenu>
#include <QMimeData>
#include <QPlainTextEdit>
#include <QScrollArea>
#include <QScrollBar>
#include <QTest>

namespace tessarine::level {
namespace {

using test::choose;
using test::click;
using test::dropOn;
using test::resourceDrag;
using test::trigger;
using test::type;
using test::valuePoint;

// A shown panel whose owner is object 10 of type "every", the source of the property ids used
// below. The object is declared before the panel, so it exists before the panel does and outlives
// it.
struct PropertyPanel : testing::Test, test::PanelRig {
    PropertyPanel() {
        panel.resize(360, 760);
        panel.show();
        panel.setOwner(&object);
    }
    // Drops onto the value of the row with this id and returns whether the drop was accepted.
    bool drop(const QString& id, const QMimeData& data) {
        return dropOn(*panel.viewport(), valuePoint(panel, panel.findRow(id)), data);
    }

    SceneObject& object = addObject(*scene, 10, "every");
    ProjectPropertyBrowser panel{panels, editors};
};

TEST(PropertyTypes, EveryKeywordHasAnEditor) {
    // Code 0 is left out. A code without a keyword passes, as it cannot be named in a definition;
    // one with a keyword needs a row kind.
    for (int code = 1; code <= static_cast<int>(PropertyTypeCode::Config); ++code) {
        const auto type = static_cast<PropertyTypeCode>(code);
        EXPECT_TRUE(getTypeKeyword(type).isEmpty() || rowKindOf(type)) << code;
    }
}

TEST_F(PropertyPanel, TypedValuesAreStoredWithinTheirDefinition) {
    // The cases build on each other, as one object takes them all: an empty x keeps the 12.5
    // stored just before, and the unfit "12" leaves the colour 00FF7F. Numbers are rounded or
    // limited, so 0.456 becomes 0.46, 7 becomes 1 and -4 becomes 0. Six digits for argb get FF in
    // front.
    const char* cases[][3] = {{"y", "1234567.5", "1234567.5"}, {"x", "12,5", "12.5"},   {"x", "", "12.5"},
                              {"al", "0.456", "0.46"},         {"al", "7", "1"},        {"count", "-4", "0"},
                              {"rgb", "#00ff7f", "00FF7F"},    {"rgb", "12", "00FF7F"}, {"argb", "102030", "FF102030"},
                              {"nm", "door", "door"},          {"nm", "", "door"}};
    for (const auto& [id, typed, stored] : cases) {
        type(panel, panel.findRow(id), typed);
        EXPECT_EQ(object.value(id), stored) << id << " typed " << typed;
    }
}

TEST_F(PropertyPanel, AFileThatIsNotThereIsMarkedAsMissing) {
    folder.write("levels.xml", "");
    // The first file exists though it is empty, the second does not, and no name at all counts as
    // nothing missing.
    for (const auto& [file, isMissing] : {std::pair("levels.xml", false), {"gone.xml", true}, {"", false}}) {
        object.changeProperty("file", file);
        panel.updateContent();
        // The row has a text colour of its own only while it is marked, so a valid foreground is
        // the mark.
        EXPECT_EQ(panel.findRow("file")->data(1, Qt::ForegroundRole).isValid(), isMissing) << file;
    }
}

TEST_F(PropertyPanel, LookingAtAValueOrEscapingChangesNothing) {
    // Has more decimals than the two that typing keeps, so an editor that wrote back its rounded
    // text would show up as a change. Set silently, it does not itself mark the document as
    // modified.
    object.setPropertyValueSilently("al", "0.12345");
    panel.updateContent();
    click(panel, panel.findRow("al"));
    // Opening another row closes the editor of "al", which was only looked at.
    QWidget* editor = click(panel, panel.findRow("x"));
    QTest::keyClicks(editor, "5");
    QTest::keyClick(editor, Qt::Key_Escape);
    EXPECT_FALSE(document.isModified());
}

TEST_F(PropertyPanel, TypingGoesOnAfterASaveOrALookIntoAnotherWindow) {
    setWindowRules(*qApp);
    QWidget other;
    const std::function<void()> save = [&] { panel.commitPendingEdit(); };
    // Goes to another window of the application and back, handling events each time so that the
    // focus really moves.
    const std::function<void()> look = [&] {
        other.show();
        for (QWidget* next : {&other, static_cast<QWidget*>(&panel)}) {
            QApplication::setActiveWindow(next);
            QCoreApplication::processEvents();
        }
    };
    const auto typeWith = [&](const std::function<void()>& interrupt, const char* id, const char* before,
                              const char* after) {
        QApplication::setActiveWindow(&panel);
        QCoreApplication::processEvents();
        QTest::keyClicks(click(panel, panel.findRow(id)), before);
        interrupt();
        // Typed into whatever has the focus now instead of the editor clicked before, since
        // keeping the focus is part of what is checked.
        QTest::keyClicks(QApplication::focusWidget(), after);
        panel.commitPendingEdit();
        return object.value(id);
    };
    // Both interruptions must keep the text and the cursor: "12" and then "5" give 125. In the
    // last case x was only clicked, so "7" has to replace the whole 125 instead of being added to
    // it.
    for (const auto& interrupt : {save, look}) {
        EXPECT_EQ(typeWith(interrupt, "nm", "har", "bour"), "harbour");
        EXPECT_EQ(typeWith(interrupt, "x", "12", "5"), "125");
        EXPECT_EQ(typeWith(interrupt, "x", "", "7"), "7") << "only clicked before";
    }

    QTest::keyClicks(click(panel, panel.findRow("x")), "5");
    // Here the application as a whole loses its active window, which leaves the 5 pending; going
    // to another of its own windows stores it.
    QApplication::setActiveWindow(nullptr);
    QApplication::setActiveWindow(&panel);
    EXPECT_EQ(object.value("x"), "7") << "Escape can still take it back";
    look();
    EXPECT_EQ(object.value("x"), "5") << "Undo in the other window would take back an older step";
    // The click opens the list, so it is closed first and only the choice itself is left open when
    // the window changes.
    static_cast<QComboBox*>(click(panel, panel.findRow("kind")))->hidePopup();
    look();
    EXPECT_EQ(QApplication::focusWidget(), &panel) << "a list that would lack what is new";
}

TEST_F(PropertyPanel, TabGoesToTheNextValueAlsoFromAFinishedOne) {
    QApplication::setActiveWindow(&panel);
    // Leaves x finished with no editor open, so Tab has to find the next value from the row alone.
    type(panel, panel.findRow("x"), "5");
    QTest::keyClick(&panel, Qt::Key_Tab);
    QTest::keyClicks(QApplication::focusWidget(), "7");
    panel.commitPendingEdit();
    EXPECT_EQ(object.value("x") + ' ' + object.value("y"), "5 7");
}

TEST_F(PropertyPanel, ANumberTypedAfterAStepOrASaveReplacesIt) {
    setWindowRules(*qApp);
    type(panel, panel.findRow("x"), "55");
    QWidget* number = click(panel, panel.findRow("x"));
    // A step is stored at once, without a commit, so 55 is already 56 when the next check reads
    // it.
    QTest::keyClick(number, Qt::Key_Up);
    EXPECT_EQ(object.value("x"), "56");
    // The number must be selected after the step; otherwise the result would mix 56 and 250.
    QTest::keyClicks(number, "250");
    panel.commitPendingEdit();
    EXPECT_EQ(object.value("x"), "250");

    // Saved and tried, it is clicked again.
    QTest::mouseClick(number->findChild<QLineEdit*>(), Qt::LeftButton, {}, {30, 5});
    // The click in the field must not cancel the replacing either, or digits of 250 would remain
    // around the 60.
    QTest::keyClicks(number, "60");
    panel.commitPendingEdit();
    EXPECT_EQ(object.value("x"), "60");

    // An emptied number is not stored; after the commit the field has to show the object's value
    // again.
    static_cast<NumberEditor*>(number)->clear();
    panel.commitPendingEdit();
    EXPECT_EQ(static_cast<NumberEditor*>(number)->text(), object.value("x")) << "no object is without a place";
}

TEST_F(PropertyPanel, ARowThatBecomesCurrentStaysUnderThePointer) {
    // Small enough that the rows do not fit, so making one current could scroll the others.
    panel.resize(200, 300);
    for (int y = 0; y < panel.viewport()->height(); ++y) {
        // Every pixel starts from the same state, with no current row and the scroll bar halfway,
        // so that one round cannot hide a shift in the next.
        panel.setCurrentItem(nullptr);
        panel.verticalScrollBar()->setValue(panel.verticalScrollBar()->maximum() / 2);
        QTreeWidgetItem* row = panel.itemAt(50, y);
        panel.setCurrentItem(row);
        EXPECT_EQ(panel.itemAt(50, y), row) << "a drop would miss it at " << y;
    }
}

TEST_F(PropertyPanel, ReloadedResourcesKeepWhatIsBeingTyped) {
    // A stored colour comes first, so the end result tells the typed 405060 from a return to
    // 102030.
    type(panel, panel.findRow("rgb"), "102030");
    QTest::keyClicks(click(panel, panel.findRow("rgb")), "405060");
    // Comes while 405060 is still pending; rebuilding the rows must neither drop the text nor
    // close its edit for good.
    loaded.reloaded();
    panel.commitPendingEdit();
    EXPECT_EQ(object.value("rgb"), "405060");
}

TEST_F(PropertyPanel, TheWheelScrollsPastAChoice) {
    setWindowRules(*qApp);
    QWidget* editor = click(panel, panel.findRow("kind"));
    // The click has opened the list, and the wheel is meant for the closed choice.
    static_cast<QComboBox*>(editor)->hidePopup();
    // One notch each way, since a choice at an end of its list could change in one direction only.
    for (const int turn : {120, -120}) {
        QWheelEvent wheel({5, 5}, editor->mapToGlobal({5, 5}), {}, {0, turn}, {}, {}, Qt::NoScrollPhase, false);
        QApplication::sendEvent(editor, &wheel);
    }
    EXPECT_FALSE(document.isModified());
}

TEST_F(PropertyPanel, TypingIntoAClosedChoiceSearchesItsList) {
    auto* editor = static_cast<QComboBox*>(click(panel, panel.findRow("kind")));
    editor->hidePopup();
    // Only marks the entry that begins with "h" in the list. Return then takes it and stores 7,
    // the value behind "high".
    QTest::keyClicks(editor, "h");
    EXPECT_FALSE(document.isModified());
    QTest::keyClick(editor->view(), Qt::Key_Return);
    EXPECT_EQ(object.value("kind"), "7");
}

TEST_F(PropertyPanel, ChoicesStoreValuesAndIds) {
    addObject(addScene(addScreen(3), 4), 11);
    // Object 11 is on another screen than object 10; with "gl" set on its screen, the row "obj"
    // offers it all the same.
    layout->getScreenById(3)->setPropertyValueSilently("gl", "1");
    // The text shown and the value stored differ: "high" gives 7, an entry with an id gives the
    // id, and "no" gives -1. A list grows by each choice, so red and then blue make "5,6".
    const char* cases[][3] = {
        {"on", "yes", "1"},           {"kind", "high", "7"},         {"scr", "screen3 (id=3)", "3"},
        {"obj", "o11 (id=11)", "11"}, {"obj", "no", "-1"},           {"snd", "ding (id=8)", "8"},
        {"imgs", "red (id=5)", "5"},  {"imgs", "blue (id=6)", "5,6"}};
    for (const auto& [id, chosen, stored] : cases) {
        choose(panel, panel.findRow(id), chosen);
        EXPECT_EQ(object.value(id), stored) << id;
    }
    // A box needs no list or typing; the click itself stores "on".
    click(panel, panel.findRow("box"));
    EXPECT_EQ(object.value("box"), "on");
}

TEST_F(PropertyPanel, AnArrowKeyOpensAListAndTakesNothing) {
    const QString former = object.value("kind");
    for (const Qt::Key key : {Qt::Key_Down, Qt::Key_PageDown, Qt::Key_End}) {
        auto* box = qobject_cast<QComboBox*>(click(panel, panel.findRow("kind")));
        ASSERT_TRUE(box);
        // The click opens the list too, so it is closed here to make sure that the key is what
        // opens it again.
        box->hidePopup();
        QTest::keyClick(box, key);
        EXPECT_TRUE(box->view()->isVisible());
        EXPECT_EQ(object.value("kind"), former);
        box->hidePopup();
    }
}

TEST_F(PropertyPanel, AnObjectOfAnotherScreenIsOfferedWhereItCanBeMeant) {
    addObject(addScene(addScreen(3), 4), 11);
    // Object 11 is on screen 3. With "gl" at 0 on the own screen, "obj" does not offer it but
    // "seen" does; with 1, "obj" offers it as well.
    for (const auto& [ownIsGlobal, id, isOffered] :
         {std::tuple("0", "obj", false), {"0", "seen", true}, {"1", "obj", true}}) {
        screen->setPropertyValueSilently("gl", ownIsGlobal);
        object.setPropertyValueSilently(id, "11");
        // The values before were set silently, so setting the owner again makes the panel read
        // them.
        panel.setOwner(&object);
        const PropertyRow& row = *panel.findRow(id);
        const QList<PropertyChoice> choices = panel.choicesFor(row);
        const PropertyChoice& last = choices.last();
        // The last choice tells which scenes were gathered: scene 4 with its screen as a hint, or
        // just the own scene 2 with no hint.
        EXPECT_EQ(last.text + " " + last.hint, isOffered ? "scene4 (id=4) screen3" : "scene2 (id=2) ") << id;
        EXPECT_EQ(row.text(PropertyRow::kValueColumn) == "o11 (id=11)", isOffered) << id;
    }
}

TEST_F(PropertyPanel, TheObjectForSavedValuesIsOfferedOnEachScreen) {
    // The type "options" is what matters: "gl" is set on neither screen here, yet the object is
    // offered.
    addObject(addScene(addScreen(3), 4), 11, "options");
    object.setPropertyValueSilently("obj", "11");
    panel.setOwner(&object);
    const PropertyRow& row = *panel.findRow("obj");
    const PropertyChoice options = panel.choicesFor(row).last();
    EXPECT_EQ(options.text + ' ' + options.hint, "o11 (id=11) screen3");
    EXPECT_EQ(row.text(PropertyRow::kValueColumn), options.text);
    // Empties the screen while the object's value stays 11, so the choices have to come from the
    // screens and not from the value.
    layout->getScreenById(3)->setScenes({});
    EXPECT_NE(panel.choicesFor(row).last().text, options.text) << "a lost scene is on no screen";
}

TEST_F(PropertyPanel, DropsFillReferencesAndDeleteEmptiesThem) {
    // The drop sets more than its own row: the width follows the animation and shows in the panel
    // as well.
    EXPECT_TRUE(drop("res", *resourceDrag(DraggedType::Animation, {7})));
    EXPECT_EQ(object.value("w"), "100");
    EXPECT_EQ(panel.findRow("w")->value, "100");
    EXPECT_EQ(calls, QStringList{"one atlas 7"});
    // The image dropped twice is kept once, giving "5,6", while the texts keep both nines.
    drop("imgs", *resourceDrag(DraggedType::Image, {5, 6, 5}));
    drop("txts", *dragMimeData(encodeDrag(TextsDrag{"/project", "text", {9, 9}})));
    drop("obj", *dragMimeData(encodeDrag(ObjectsDrag{folder.path(), {10}})));
    EXPECT_EQ(object.value("imgs") + ' ' + object.value("txts") + ' ' + object.value("obj"), "5,6 9,9 10");

    // Both rows are looked up before the first deletion, so the row of "res" has to survive the
    // change to "imgs". Deleting the child row takes just image 5 out; deleting "res" empties it.
    for (PropertyRow* row : {panel.findRow("imgs")->childRow(0), panel.findRow("res")}) {
        panel.setCurrentItem(row);
        QTest::keyClick(&panel, Qt::Key_Delete);
    }
    EXPECT_EQ(object.value("imgs") + '|' + object.value("res"), "6|");
}

TEST_F(PropertyPanel, UnfitDropsAreRefused) {
    // The wrong kind of resource is refused without a message. The next two are sounds, so they
    // get further and are told by text: an unknown id, then a base that is not the project's.
    EXPECT_FALSE(drop("snd", *resourceDrag(DraggedType::Image, {5})));
    drop("snd", *resourceDrag(DraggedType::Sound, {99}));
    drop("snd", *resourceDrag(DraggedType::Sound, {8}, "other"));
    EXPECT_EQ(
        prompts.texts(),
        (QStringList{
            "Sound resource (id=99) not found!",
            "Invalid resource base info:\npath: /project\nname: other\nIt does not belong to the open project."}));
    // Stands for the object current in the tree. The same drag without the tree's marker is
    // accepted elsewhere, so the marker is what makes the difference.
    treeObject = &object;
    // The press in the tree has brought the panel of what is dragged from there.
    EXPECT_FALSE(drop("obj", *dragMimeData(encodeDrag(ObjectsDrag{folder.path(), {10}}, kProjectTreeDragMarker))));
    // With the marker, an object of another project and an unknown id are still reported.
    for (const ObjectsDrag& objects : {ObjectsDrag{"/arcade", {11}}, ObjectsDrag{folder.path(), {99}}})
        drop("obj", *dragMimeData(encodeDrag(objects, kProjectTreeDragMarker)));
    EXPECT_TRUE(prompts.said("another project:\n/arcade") && prompts.said("Object (id=99) not found!"));
    // The sound fits and would be taken by an editable panel; here neither the drop nor a click
    // for an editor gets through.
    panel.setEditable(false);
    EXPECT_FALSE(drop("snd", *resourceDrag(DraggedType::Sound, {8})));
    EXPECT_FALSE(click(panel, panel.findRow("x")));
    EXPECT_FALSE(document.isModified());
}

TEST_F(PropertyPanel, BlocksAreAddedExtendedDeletedAndFollowUndo) {
    // A click on the row of a block adds the block, with its opening and closing pair around the
    // parameters.
    click(panel, panel.findRow("nst"));
    type(panel, panel.findRow("st"), "run");
    EnablePropertiesDialog dialog;
    dialog.prepareForEnabling(object, 0);
    // Entry 1 is "st" and stays checked, so its "run" is kept. Entry 2 adds "delay", which nobody
    // types, so its 5 is the value it starts with.
    dialog.findChild<QListWidget*>()->item(0)->setCheckState(Qt::Unchecked);
    dialog.findChild<QListWidget*>()->item(2)->setCheckState(Qt::Checked);
    dialog.accept();
    EXPECT_EQ(object.addedProperties(), (PropertyList{{"nst", "b"}, {"st", "run"}, {"delay", "5"}, {"nst", "e"}}));

    // The parent is the heading of the block, so Delete takes the whole block and not just
    // "delay"; the prompt for it is answered with yes.
    panel.setCurrentItem(panel.findRow("delay")->parent());
    prompts.answers = {Answer::Yes};
    QTest::keyClick(&panel, Qt::Key_Delete);
    EXPECT_FALSE(panel.findRow("delay"));
    // Four entries for four changes: adding, typing, extending and deleting. One undo therefore
    // brings back the complete block.
    EXPECT_EQ(history.actionNumbers(), (std::vector{15, 14, 17, 16}));
    undo();
    EXPECT_TRUE(panel.findRow("delay"));
}

TEST_F(PropertyPanel, ChoosingParametersKeepsTheUnknownBlocksOfACommand) {
    // A nested block that the definitions do not know. Taking "st" away has to leave it in its
    // place between the outer pairs.
    const PropertyList unknown = {{"later", "b"}, {"p", "2"}, {"later", "e"}};
    object.setAddedProperties(PropertyList{{"nst", "b"}, {"st", "run"}} + unknown + PropertyList{{"nst", "e"}});
    EnablePropertiesDialog dialog;
    dialog.prepareForEnabling(object, 0);
    dialog.findChild<QListWidget*>()->item(1)->setCheckState(Qt::Unchecked);
    dialog.accept();
    EXPECT_EQ(object.addedProperties(), (PropertyList{{"nst", "b"}} + unknown + PropertyList{{"nst", "e"}}));
}

TEST_F(PropertyPanel, WhatAnInputMethodTypesOpensAValueAsAKeyDoes) {
    // Ends with the value finished, so no editor is open when the composed text arrives at the
    // panel itself.
    type(panel, panel.findRow("x"), "5");
    QCoreApplication::processEvents();
    QInputMethodEvent composed;
    composed.setCommitString("7");
    QApplication::sendEvent(&panel, &composed);
    QWidget* editor = panel.indexWidget(panel.currentIndex());
    ASSERT_TRUE(editor);
    // Goes on in the editor that the 7 has opened: "78" shows that the old 5 was replaced and the
    // 7 was not selected again.
    QTest::keyClicks(editor, "8");
    panel.commitPendingEdit();
    EXPECT_EQ(object.value("x"), "78");
}

TEST_F(PropertyPanel, AValueStillBeingTypedStaysWithItsObject) {
    SceneObject& other = addObject(*scene, 11, "every", {{"x", "4"}});
    // Gives both objects a block, so that each has a row "st" to type into.
    for (SceneObject* owner : {&object, &other})
        owner->addProperty("nst");
    const auto startTyping = [&](const char* id, const char* text) {
        QTest::keyClicks(click(panel, panel.findRow(id)), text);
    };
    startTyping("x", "7");
    // Changing the owner ends the edit, and the 7 must go to the object it was typed for: 7 for
    // the first, still 4 for the other.
    panel.setOwner(&other);
    startTyping("st", "run");
    panel.setOwner(&object);
    EXPECT_EQ(object.value("x") + ' ' + other.value("x"), "7 4");
    EXPECT_TRUE(other.addedProperties().contains({"st", "run"}));
    EXPECT_FALSE(object.addedProperties().contains({"st", "run"}));

    // Still pending when its object is removed, so the panel has to give up both the edit and the
    // rows.
    startTyping("st", "walk");
    scene->removeChild(&object);
    EXPECT_TRUE(panel.rows().isEmpty());
}

TEST_F(PropertyPanel, SeveralObjectsShareOnlyTheMarkedProperties) {
    SceneObject& other = addObject(*scene, 11, "every", {{"x", "4"}});
    panel.setOwners({&object, &other});
    EXPECT_FALSE(panel.findRow("nm"));
    // The objects have different values for x, and the panel shows that as an empty one.
    EXPECT_EQ(panel.findRow("x")->value, "");
    // There is no common number to step from, so both keep their own, read here as "04". A typed
    // 9, by contrast, goes to both.
    QTest::keyClick(click(panel, panel.findRow("x")), Qt::Key_Up);
    EXPECT_EQ(object.value("x") + other.value("x"), "04");
    type(panel, panel.findRow("x"), "9");
    EXPECT_EQ(object.value("x") + other.value("x"), "99");
    object.changeProperty("res", "5");
    // The row shows nothing because just one object has a value, so Delete must act on the objects
    // and not on what is shown.
    panel.setCurrentItem(panel.findRow("res"));
    QTest::keyClick(&panel, Qt::Key_Delete);
    EXPECT_EQ(object.value("res"), "") << "though the panel shows none where they differ";
    // One owner gone is enough to empty the panel, though the first object is still there.
    scene->removeChild(&other);
    EXPECT_TRUE(panel.rows().isEmpty());
}

TEST_F(PropertyPanel, TypeChangeRefusesSecondSingleAndCorruptTypes) {
    // There may be only one object of type "options", so a second is refused with the id of the
    // first; the error type cannot be chosen at all.
    addObject(*scene, 11, "options");
    panel.changeType("options");
    panel.changeType(kErrorObjectType);
    EXPECT_TRUE(prompts.said("Ids of existing object is 11") && prompts.said("to corrupt object"));
    // An allowed type takes effect at once: the panel now has the rows of a machine.
    panel.changeType("machine");
    EXPECT_TRUE(panel.findRow("states"));
}

TEST_F(PropertyPanel, ChooseObjectDialogNarrowsByParent) {
    // Added as 12 before 11, yet 12 is expected in the last of three rows, so the list does not
    // follow the order of adding.
    addObject(object, 12);
    addObject(object, 11);
    ChooseObjectDialog dialog;
    dialog.load({screen, screen}, 12);
    auto* objects = dialog.findChild<QListWidget*>("objectsListWidget");
    EXPECT_EQ(objects->count(), 3);
    EXPECT_EQ(objects->currentRow(), 2);
    // Narrowing the list drops the choice, so accepting gives -1 until a row is picked again.
    dialog.findChild<QListWidget*>("parentslistWidget")->setCurrentRow(1);
    dialog.accept();
    EXPECT_EQ(dialog.chosenId(), -1);
    objects->setCurrentRow(0);
    dialog.accept();
    EXPECT_EQ(dialog.chosenName(), "o11");

    dialog.load({screen}, -1);
    dialog.show();
    QApplication::setActiveWindow(&dialog);
    // A Qt list may make its first row current when it gets the focus, and that must not count as
    // a choice.
    objects->setFocus();
    dialog.accept();
    EXPECT_EQ(dialog.chosenId(), -1) << "nothing was chosen";
}

TEST_F(PropertyPanel, SpecialBlocksAreEditedThroughTheColumnFilter) {
    SceneObject& pet = addObject(*scene, 11, "pet");
    // An empty address stands for the top level; what comes back is the address of the new block
    // "A".
    const SpecialAddress first = *pet.specialData()->add({}, "A");
    ExtendedPropertyBrowser browser(panels);
    browser.show();
    // Shows only the part of the data at this address, so "q" has no row.
    browser.setOwner(&pet, first);
    EXPECT_FALSE(browser.findRow("q"));
    // The click adds a block "B" inside "A", and the typed value is then found at the address of
    // "A" extended by B, 0.
    click(browser, browser.findRow("B"));
    type(browser, browser.findRow("r"), "tail");
    EXPECT_EQ(pet.specialData()->value(first + SpecialAddress{{"B", 0}}, "r"), "tail");

    // A page may copy the whole block by the same keys.
    QTest::keyClick(&browser, Qt::Key_C, Qt::ControlModifier);
    // Changes the value after the copy, so that the paste visibly brings "tail" back.
    type(browser, browser.findRow("r"), "head");
    QTest::keyClick(&browser, Qt::Key_V, Qt::ControlModifier);
    browser.commitPendingEdit();
    EXPECT_EQ(browser.findRow("r")->value, "tail");
}

// Opens the states dialog for machine 10 while the members are built, so they have to stay in this
// order: folder, machine, dialog. Changing project makes later pastes look as if they came to
// another folder.
struct StatesEditor : testing::Test, test::PanelRig {
    [[nodiscard]] QString projectFolder() const override { return project; }
    // Asks for the current column at each call, so the result changes as soon as a state is added
    // or selected.
    StateMachinePropertyBrowser& browser() { return dialog->currentColumn()->browser(); }
    void addState(const QString& name) {
        ASSERT_TRUE(trigger(*dialog, "addState"));
        // The new column gets its place and focus through events, which have to run before its
        // name is typed.
        QCoreApplication::processEvents();
        type(browser(), browser().findRow("id"), name);
    }
    // Entry is a place in the command menu: 0 adds "click", 1 adds "set". The new command goes
    // where the browser would insert it.
    void addCommand(int entry) {
        QMenu menu;
        browser().fillCommandMenu(menu, browser().insertionBlock());
        menu.actions()[entry]->trigger();
    }
    // Writes the pairs as id=value in one line, with "b" and "e" where a block begins and ends.
    QString script(int state) {
        QStringList words;
        for (const Property& pair : machine.states()[state]->addedProperties())
            words << pair.id + '=' + pair.value;
        return words.join(' ');
    }

    QString project = folder.path();
    SceneObject& machine = addObject(*scene, 10, "machine");
    // Becomes null when Qt deletes the dialog, so a test can go on asking after it has closed.
    QPointer<ObjectStatesDialog> dialog =
        static_cast<ObjectStatesDialog*>(editors.showEditor(machine, PropertyTypeCode::StatesEditor));
};

// The small screen is the first base, so it is in force before StatesEditor builds its dialog.
struct SmallStatesEditor : test::SmallScreen, StatesEditor {};

TEST_F(SmallStatesEditor, ShowsItsColumnsAndCommandsWhole) {
    // A long name and three commands make the column as demanding as it gets here; no fault may be
    // listed for the dialog.
    addState("taken_from_the_second_shelf");
    for (const int command : {0, 1, 2})
        addCommand(command);
    EXPECT_EQ(faultsOf(*dialog), QStringList());
}

TEST_F(StatesEditor, AScriptIsWrittenCopiedAndUndone) {
    addState("idle");
    addState("take");
    addCommand(1);
    choose(browser(), browser().findRow("obj"), "this");
    QStringList states;
    for (const PropertyChoice& choice : browser().choicesFor(*browser().findRow("st")))
        states << choice.text;
    EXPECT_EQ(states.join(' '), "idle take init") << "its own, then what the Viewer adds";
    type(browser(), browser().findRow("st"), "idle");
    // Copies the whole "set" command that the current row belongs to, not the text of one value.
    QTest::keyClick(&browser(), Qt::Key_C, Qt::ControlModifier);

    dialog->selectStateColumn("idle");
    addCommand(0);
    setWindowRules(*qApp);
    // The paste happens in an open field of "click", yet it adds the command behind that block and
    // leaves "go" empty.
    QTest::keyClick(click(browser(), browser().findRow("go")), Qt::Key_V, Qt::ControlModifier);
    EXPECT_EQ(script(0), "click=b go= click=e set=b obj=-2 st=idle set=e");
    auto& comment = *dialog->findChild<QPlainTextEdit*>();
    comment.setPlainText("waits");
    ASSERT_TRUE(trigger(*dialog, "historyUndoSM"));
    // The dialog is brought up to date with a delay, so the comment is awaited instead of read at
    // once.
    editors.updateObjectStatesDialog();
    EXPECT_TRUE(test::waitUntil([&] { return comment.toPlainText().isEmpty(); }));
    EXPECT_EQ(machine.states()[0]->getComment(), "");

    // Every change made here has its own way back; undoing them all has to remove the columns
    // along with the states.
    while (!history.edits.empty())
        ASSERT_TRUE(trigger(*dialog, "historyUndoSM"));
    EXPECT_TRUE(machine.states().empty() && dialog->columns().isEmpty());
}

TEST_F(StatesEditor, ACommandIsMovedAlsoFromAnOpenField) {
    QApplication::setActiveWindow(dialog);
    addState("idle");
    // Gives "click" and then "set", so moving "set" up swaps the two.
    for (const int command : {0, 1})
        addCommand(command);
    QCoreApplication::processEvents();
    auto* choice = qobject_cast<QComboBox*>(click(browser(), browser().findRow("st")));
    choice->hidePopup();
    // Sent to the choice itself, which would otherwise use an arrow key to change its value.
    QTest::keyClick(choice, Qt::Key_Up, Qt::ControlModifier);
    EXPECT_EQ(script(0), "set=b obj= st= set=e click=b go= click=e");
}

TEST_F(StatesEditor, AKeyThatCommandsNothingStoresNothing) {
    addState("fly");
    addCommand(0);
    // A tree view searches its rows for typed letters by default; the current row has to stay on
    // the new command.
    QTest::keyClicks(&browser(), "fl");
    EXPECT_EQ(browser().currentRow()->def.id, "click") << "the new command's heading";
    QWidget* name = click(browser(), browser().findRow("id"));
    QTest::keyClicks(name, "ho");
    // Ctrl alone is no command yet, so the pending "ho" is neither stored nor in place of "fly".
    QTest::keyClick(name, Qt::Key_Control, Qt::ControlModifier);
    EXPECT_EQ(machine.states()[0]->getName(), "fly");
}

TEST_F(StatesEditor, ANewStateGetsTheKeysAndSoItsOwnName) {
    QApplication::setActiveWindow(dialog);
    // Runs the events after each command, since the focus moves to the new state only then.
    const auto act = [&](const char* command) {
        ASSERT_TRUE(trigger(*dialog, command));
        QCoreApplication::processEvents();
    };
    for (const char* name : {"closed", "locked", "open"}) {
        act("addState");
        // Typed without a click. The name stays open, and the next command has to store it first.
        QTest::keyClicks(QApplication::focusWidget(), name);
    }
    act("copyState");
    act("pasteState");
    // A pasted state gets a number behind its name to keep names unique. The name is selected, so
    // "wide" replaces all of it.
    EXPECT_EQ(dialog->currentColumn()->state()->getName(), "open_1");
    QTest::keyClicks(QApplication::focusWidget(), "wide");
    dialog->commitPendingEdit();
    QStringList names;
    for (const auto& state : machine.states())
        names << state->getName();
    EXPECT_EQ(names.join(' '), "closed locked open wide");
}

TEST_F(StatesEditor, CommandsGoOnInTheStateThatWasDroppedInto) {
    addState("idle");
    addCommand(1);
    // Kept from before the second state is added, since browser() then means the column of "take".
    StateMachinePropertyBrowser& idle = browser();
    addState("take");
    const auto dragged = dragMimeData(encodeDrag(ObjectsDrag{project, {10}}));
    // The drop goes to a column that is not current and has to make it so, or the next command
    // would land in "take".
    ASSERT_TRUE(dropOn(*idle.viewport(), valuePoint(idle, idle.findRow("obj")), *dragged));
    EXPECT_EQ(&browser(), &idle);
}

TEST_F(StatesEditor, ARenamedStateIsFollowedAndALostOneIsRed) {
    for (const char* name : {"idle", "roll"})
        addState(name);
    dialog->selectStateColumn("idle");
    // Written directly to the state, so the browser is updated afterwards to show it.
    machine.states()[0]->setAddedProperties(
        SpecialBlock{"set", {{"obj", "-2"}, {"st", "roll"}, {"go", "roll"}}}.toPairs() +
        SpecialBlock{"set", {{"obj", ""}, {"st", "roll"}}}.toPairs() +
        SpecialBlock{"switch", {{"obj", ""}, {"cases", "1:roll,2:idle"}}}.toPairs());
    browser().updatePropertyBrowser();
    const auto isRed = [&](const char* id) { return browser().findRow(id)->data(1, Qt::ForegroundRole).isValid(); };
    dialog->selectStateColumn("roll");
    type(browser(), browser().findRow("id"), "fly");
    dialog->selectStateColumn("idle");
    // The name follows for the machine itself, in "go" and in the cases. It stays "roll" in the
    // second "set", which names no object and so does not mean this machine.
    EXPECT_EQ(script(0), "set=b obj=-2 st=fly go=fly set=e set=b obj= st=roll set=e switch=b obj= cases=1:fly,2:idle "
                         "switch=e");
    EXPECT_FALSE(isRed("go") || isRed("st") || isRed("cases"));
    // The deleted state is the one just renamed, so all three rows now name a state that does not
    // exist.
    machine.deleteState(machine.states()[1].get());
    EXPECT_TRUE(isRed("go") && isRed("st") && isRed("cases"));
}

TEST_F(StatesEditor, WhatElseNamesARenamedStateFollowsOrIsTold) {
    addState("roll");
    Scene& far = addScene(addScreen(20), 21);
    // Only the "st" of the first block means machine 10. "go" and the block for object 22 speak of
    // the script's own machine, whose "roll" is another state and has to stay.
    const auto scriptWith = [](const QString& state) {
        return SpecialBlock{"set", {{"obj", "10"}, {"st", state}, {"go", "roll"}}}.toPairs() +
               SpecialBlock{"set", {{"obj", "22"}, {"st", "roll"}}}.toPairs();
    };
    ObjectState& script = addObject(far, 22, "machine").addState();
    script.setAddedProperties(scriptWith("roll"));
    const PropertyList press = SpecialBlock{"nst", {{"obj", "10"}, {"st", "roll"}}}.toPairs();
    SceneObject& button = addObject(far, 23, "every");
    SceneObject& locked = addObject(far, 24, "every");
    button.setAddedProperties(press);
    locked.setAddedProperties(press);
    // A locked object is not changed; it is listed in the message instead.
    locked.setLocked(true);
    const PropertyList toGuest = SpecialBlock{"set", {{"obj", "-3"}, {"st", "roll"}}}.toPairs();
    addObject(far, 25, "machine").addState().setAddedProperties(toGuest);
    addObject(far, 26, "machine").addState().setAddedProperties(toGuest);
    // Makes machine 10 a setter of 25 and not of 26. Both scripts address -3, which can therefore
    // mean machine 10 in the first only, and just that one is reported.
    machine.states()[0]->setAddedProperties(SpecialBlock{"set", {{"obj", "25"}, {"st", "a"}}}.toPairs());
    type(browser(), browser().findRow("id"), "fly");
    EXPECT_EQ(script.addedProperties(), scriptWith("fly"));
    EXPECT_EQ(button.addedProperties().value("st"), "fly");
    EXPECT_EQ(locked.addedProperties(), press);
    // The scene has to be saved as well, though it is not the one being edited.
    EXPECT_TRUE(far.isChanged());
    EXPECT_TRUE(prompts.said(":\nscene21/o24\nscene21/o25")) << prompts.texts().join('\n');
    EXPECT_FALSE(prompts.said("o26")) << "the machine never sets it";
}

TEST_F(StatesEditor, ARenamedStateIsFollowedInEveryLayout) {
    addState("roll");
    SceneObject& button = addObject(*scene, 11, "every");
    button.setAddedProperties(SpecialBlock{"nst", {{"obj", "10"}, {"st", "roll"}}}.toPairs());
    // With "sync" at 1 both objects have the same values in each layout once the layouts are
    // synchronised.
    for (SceneObject* object : {&machine, &button})
        object->setProperties(object->properties() + PropertyList{{"sync", "1"}});
    Layout& other = addLayout("M");
    document.syncLayouts();
    // Synchronises before reading, so it sees what layout M really ends up with: the state's name
    // and the name the button uses.
    const auto names = [&] {
        document.syncLayouts();
        return other.findObject(10)->states()[0]->getName() + ' ' + other.findObject(11)->addedProperties().value("st");
    };
    EditStates& states = document.editStates();
    // The machine has values of its own there, then the button, too, and then the button alone.
    for (const auto& [object, sync] : {std::pair(&machine, "0"), {&button, "0"}, {&machine, "1"}}) {
        // The values add up over the rounds: first the machine is on its own in M, then both are,
        // then just the button.
        object->changeProperty("sync", sync);
        const int before = states.current();
        // Cleared so that the undo loop below takes back the renaming alone and not the change of
        // "sync".
        history.edits.clear();
        states.advance();
        type(browser(), browser().findRow("id"), "fly");
        EXPECT_EQ(names(), "fly fly");
        states.returnTo(before);
        while (!history.edits.empty())
            undo();
        EXPECT_EQ(names(), "roll roll");
    }
    machine.changeProperty("sync", "0");
    // In M the machine already has a state "fly" of its own, so the name cannot follow there, and
    // the message says where.
    other.findObject(10)->addState().setName("fly");
    type(browser(), browser().findRow("id"), "fly");
    EXPECT_TRUE(prompts.said(":\nM/scene2/o10")) << prompts.texts().join('\n');
}

TEST_F(StatesEditor, OfTwoStatesWithOneNameAScriptMeansTheFirst) {
    for (const char* name : {"idle", "roll", "late"})
        addState(name);
    machine.states()[0]->setAddedProperties(SpecialBlock{"click", {{"go", "roll"}}}.toPairs());
    // In each round states 1 and 2 are both called "roll". Renaming the later one leaves the
    // script as it is; renaming the first changes "go" to "fly".
    for (const auto& [renamed, next] : {std::pair(2, "roll"), {1, "fly"}}) {
        // Set directly on the state, as typing the name in the dialog would be refused for a
        // second one.
        machine.states()[2]->setName("roll");
        StateMachinePropertyBrowser& column = dialog->columns()[renamed]->browser();
        column.updatePropertyBrowser();
        type(column, column.findRow("id"), "fly");
        EXPECT_EQ(script(0), QString("click=b go=%1 click=e").arg(next));
    }
}

TEST_F(StatesEditor, AStateIsOfferedWhereTheGameGivesIt) {
    addState("mine");
    addCommand(1);
    // Finds the row again at each call, since choosing an object or updating the browser may
    // rebuild it.
    const auto offered = [&] { return browser().choicesFor(*browser().findRow("st")).size(); };
    // Neither an empty object nor the guest has states that can be listed here.
    EXPECT_EQ(offered(), 0);
    choose(browser(), browser().findRow("obj"), "guest");
    EXPECT_EQ(offered(), 0);
    machine.states()[0]->setAddedProperties(SpecialBlock{"if", {{"obj", "-1"}, {"st", ""}}}.toPairs());
    browser().updatePropertyBrowser();
    EXPECT_GT(offered(), 0) << "an If without an object asks the machine itself";
}

TEST_F(StatesEditor, AColumnThatIsCutOffTakesTheFirstPressAndComesIntoView) {
    addState("left");
    addState("right");
    dialog->selectStateColumn("left");
    // Room for 1.6 columns, so one is whole and the other is always cut off.
    dialog->resize(dialog->columns()[0]->width() * 8 / 5, dialog->height());
    QCoreApplication::processEvents();
    const QWidget& room = *dialog->findChild<QScrollArea*>()->viewport();
    // Maps the column into the visible area and asks for its full rectangle, so a partly hidden
    // one does not count.
    const auto isWhole = [&](int column) {
        const QWidget& shown = *dialog->columns()[column];
        return room.rect().contains({shown.mapTo(&room, QPoint()), shown.size()});
    };
    // Right before left: bringing the right column into view cuts the left one off, which sets up
    // the second round.
    for (const int column : {1, 0}) {
        ASSERT_FALSE(isWhole(column));
        StateMachinePropertyBrowser& pressed = dialog->columns()[column]->browser();
        const QPoint value(pressed.columnViewportPosition(PropertyRow::kValueColumn) + 10,
                           valuePoint(pressed, pressed.findRow("id")).y());
        // In the window, since the pointer stays where it is when a column moves.
        const QPoint place = pressed.viewport()->mapTo(dialog, value);
        QTest::mousePress(dialog->windowHandle(), Qt::LeftButton, {}, place);
        QCoreApplication::processEvents();
        QTest::mouseRelease(dialog->windowHandle(), Qt::LeftButton, {}, place);
        // The one press has to do both, open the value and bring its column into view.
        EXPECT_TRUE(pressed.indexWidget(pressed.currentIndex())) << column;
        EXPECT_TRUE(isWhole(column)) << column;
    }
    // Moving there by keyboard has to scroll as well.
    dialog->columns()[1]->browser().setFocus(Qt::TabFocusReason);
    QCoreApplication::processEvents();
    EXPECT_TRUE(isWhole(1));
}

TEST_F(StatesEditor, ACommandOfAnotherProjectComesWithoutItsIds) {
    addState("take");
    addCommand(1);
    machine.states()[0]->setAddedProperties(SpecialBlock{"set", {{"obj", "10"}, {"st", "take"}}}.toPairs());
    const QString copied = "set=b obj=10 st=take set=e";
    // The heading is made current so that the copy takes the whole command.
    browser().setCurrentItem(browser().findRow("set"));
    browser().copy();
    browser().paste();
    EXPECT_EQ(script(0), copied + ' ' + copied);
    EXPECT_EQ(prompts.texts(), QStringList());
    // Only the folder differs now, as if the project had been saved elsewhere, so the ids still
    // hold and nothing is said.
    project = "/elsewhere";
    browser().paste();
    EXPECT_EQ(script(0), copied + ' ' + copied + ' ' + copied) << "since it was only saved there";
    EXPECT_EQ(prompts.texts(), QStringList());
    // A different birthmark is what makes it another project. The object's id is then replaced by
    // -1 and reported, while the state's name stays.
    machine.setBirthmark(1);
    browser().paste();
    EXPECT_EQ(script(0), copied + ' ' + copied + ' ' + copied + " set=b obj=-1 st=take set=e");
    EXPECT_TRUE(prompts.said("(id=10)"));
}

TEST(PropertyPanels, WhatMayBeAReferenceIsClearedInACommandOfAnotherProject) {
    test::PanelRig rig;
    rig.sets.loadSets(rig.prompts);
    const ObjectState& state = rig.addObject(*rig.scene, 10, "machine").addState();
    // A film's "snd" is a sound, that of another type a switch.
    for (const auto& [parameter, value] : {std::pair{"snd", "-1"}, {"res", "-1"}, {"x", "5"}}) {
        PropertyList pairs = SpecialBlock{"set", {{"obj", "-2"}, {"par", parameter}, {"val", "5"}}}.toPairs();
        // The function given says that no reference is known, so whatever could be one gets
        // cleared. The returned list must be empty exactly when the value was kept.
        const QStringList cleared =
            clearIds(pairs, state.definitions(), rig.sets, [](ReferenceKind, int) { return false; });
        EXPECT_EQ(pairs.value("val"), value) << parameter;
        EXPECT_EQ(cleared.isEmpty(), pairs.value("val") == "5") << parameter;
    }
}

TEST(PropertyPanels, AParameterMayBeTypedAsItsPanelNamesIt) {
    test::PanelRig rig;
    rig.sets.loadSets(rig.prompts);
    ObjectState& state = rig.addObject(*rig.scene, 10, "machine").addState();
    state.setAddedProperties(SpecialBlock{"set", {{"obj", "-2"}, {"par", ""}, {"val", "5"}}}.toPairs());
    StateMachinePropertyBrowser browser(rig.panels, state, true, nullptr);
    browser.show();
    // A title such as "Opacity" is stored as its id "al". An id typed directly is kept, and so is
    // "val".
    for (const auto& [typed, stored] : {std::pair("X", "x"), {"Opacity", "al"}, {"al", "al"}, {"val", "val"}}) {
        type(browser, browser.findRow("par"), typed);
        EXPECT_EQ(browser.findRow("par")->value, stored);
    }
}

TEST_F(StatesEditor, StatesAreCopiedMovedAndDeletedAndKeepUniqueNames) {
    addState("a");
    // The name is taken, so this state keeps the one it was created with, "new_state".
    addState("a");
    EXPECT_TRUE(prompts.said("already a state"));
    for (const char* command : {"moveStateLeft", "copyState", "pasteState", "deleteState"})
        EXPECT_TRUE(trigger(*dialog, command)) << command;
    // The states are now new_state, its copy and "a": the deletion had no yes yet, so all three
    // remain.
    EXPECT_EQ(machine.states().size(), 3U);
    prompts.answers = {Answer::Yes};
    trigger(*dialog, "deleteState");
    // With a yes the pasted copy goes, and what is left shows that the move to the left held.
    ASSERT_EQ(dialog->columns().size(), 2);
    EXPECT_EQ(dialog->columns()[0]->state()->getName() + dialog->columns()[1]->state()->getName(), "new_statea");
}

TEST_F(StatesEditor, OneDialogForEachObjectWhichClosesWithIt) {
    EXPECT_EQ(editors.showEditor(machine, PropertyTypeCode::StatesEditor), dialog);
    EXPECT_TRUE(editors.openObjectEditor(machine));
    EXPECT_FALSE(document.isModified()) << "by a mere look";
    // Reading only, the editor can still be opened, but it adds no state.
    readOnly = true;
    EXPECT_TRUE(editors.openObjectEditor(machine));
    EXPECT_FALSE(trigger(*dialog, "addState") || document.isModified());
    // An object whose type has no editor gives false instead of an empty window.
    EXPECT_FALSE(editors.openObjectEditor(addObject(*scene, 11)));

    const auto deleted = scene->removeChild(&machine);
    editors.updateObjectStatesDialog();
    // Closing comes after the removal, and the dialog may be deleted or just hidden by then; both
    // count.
    EXPECT_TRUE(test::waitUntil([&] { return !dialog || !dialog->isVisible(); }));
}

TEST_F(StatesEditor, DebuggerSnapshotsDoNotTakeOverTheEditor) {
    // Twice, so that the second report meets the snapshot window of the first.
    for (int report = 0; report < 2; ++report) {
        auto state = std::make_unique<ObjectState>(context, "params");
        state->setProperties({{"id", "state 3 at T"}, {"st", "idle"}, {"a", "1 (5)"}});
        // Has the same id 10 as the machine being edited, so an editor found by id alone would be
        // the wrong one.
        editors.showDebuggerState(std::make_unique<SceneObject>(context, 10, "machine", "m"), {}, std::move(state));
    }
    EXPECT_EQ(dialog->object(), &machine);
    for (QWidget* window : QApplication::topLevelWidgets()) {
        // Takes the first visible states window other than the fixture's; it has to hold one
        // column and show the reported value as it came.
        if (auto* snapshot = qobject_cast<ObjectStatesDialog*>(window);
            snapshot && snapshot != dialog && snapshot->isVisible()) {
            ASSERT_EQ(snapshot->columns().size(), 1);
            EXPECT_EQ(snapshot->columns()[0]->browser().findRow("a")->value, "1 (5)");
            return;
        }
    }
    // Reached only if no such window was found, since finding one returns.
    FAIL() << "no snapshot is shown";
}

TEST(SwitchCases, TakeAStatesNameAsItIsTypedThoughItBeginsAnother) {
    SwitchCaseDialog dialog;
    // The longer name comes first, so a field that completes what is typed could turn "fly" into
    // "fly_home".
    dialog.load("1:", {"fly_home", "fly"});
    dialog.show();
    QApplication::setActiveWindow(&dialog);
    auto* state = dialog.findChild<QComboBox*>();
    state->setFocus();
    QTest::keyClicks(state->lineEdit(), "fly");
    EXPECT_EQ(dialog.cases(), "1:fly");
}

TEST(SwitchCases, KeepTheirOrderAndDropThoseWithoutAState) {
    SwitchCaseDialog dialog;
    // The "x" has no state behind a colon and is dropped; case 2 stays before case 1, as the order
    // is not by number.
    dialog.load("2:b,x,1:a", {"a", "b"});
    EXPECT_EQ(dialog.cases(), "2:b,1:a");
}

} // namespace
} // namespace tessarine::level
