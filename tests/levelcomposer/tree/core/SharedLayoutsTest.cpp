/*
 * Checks that work saved by several users of one project ends up in the layouts that should have
 * it. Random tests let two users add, move, delete and edit in turn, note what must have been
 * saved in a plain model, and compare that model with what a third editor reads from the files.
 * Both sides are turned into sorted lists of paths such as "n1/n2/n3 x=5", so a mismatch shows up
 * as a plain text difference. The tests after that set up single situations by hand: a write that
 * was cut short, an obstructed backup, a new layout and a deleted one.
 */
#include "tests/support/random/Seeds.h"
#include "tests/support/tree/TreeRig.h"

#include <QRegularExpression>

#include <random>

namespace tessarine::level {
namespace {

using test::TreeRig;

/// What the users have saved, kept without any of the editor's classes. Every name is used once.
struct SavedWork {
    // Where an object lies in one layout. A new object is recorded with the scene alone, so x
    // stays 0 until an edit is recorded.
    struct Place {
        QString scene;
        int x = 0;
    };
    // The keys of byLayout are layout names. A missing key means that the object has been deleted
    // from that layout, or was not there when the layout was added.
    struct Object {
        bool synchronised = true;
        QMap<QString, Place> byLayout;
    };
    QStringList screens;
    // Entries are not removed when their screen goes; pathsIn() passes over them instead. The same
    // holds for objects whose scene is gone.
    QMap<QString, QString> screenOfScene;
    QMap<QString, Object> objects;

    // The expected side of the comparison. With screen n1, scene n2 in it and object n3 at x 5,
    // the result is "n1", "n1/n2" and "n1/n2/n3 x=5".
    [[nodiscard]] QStringList pathsIn(const QString& layout) const {
        QStringList paths = screens;
        for (const QString& scene : screenOfScene.keys()) {
            // Skipping the scene skips its objects too, which is why deleting a screen need only
            // take its name out of the list.
            if (!screens.contains(screenOfScene[scene]))
                continue;
            const QString scenePath = screenOfScene[scene] + '/' + scene;
            paths << scenePath;
            for (auto object = objects.cbegin(); object != objects.cend(); ++object) {
                // For a layout that lacks the object, value() gives a default Place with an empty
                // scene name, which matches none of the generated names.
                if (object->byLayout.value(layout).scene == scene)
                    paths << QString("%1/%2 x=%3").arg(scenePath, object.key()).arg(object->byLayout[layout].x);
            }
        }
        // The model does not track the order of siblings, so both sides are sorted before they are
        // compared.
        paths.sort();
        return paths;
    }
};

// The actual side, in the same format as SavedWork::pathsIn(). A path starts at the screen's name
// and leaves out folders above it: the scene at "extras/level/field" in the tree gives
// "level/field" here.
QStringList pathsIn(const Layout& layout) {
    QStringList paths;
    for (const Screen* screen : layout.getScreens()) {
        paths << screen->getName();
        for (const Scene* scene : screen->getScenes()) {
            const QString scenePath = screen->getName() + '/' + scene->getName();
            paths << scenePath;
            for (const auto& object : scene->childObjects())
                paths << QString("%1/%2 x=%3").arg(scenePath, object->getName(), object->value("x"));
        }
    }
    paths.sort();
    return paths;
}

// Adds a layout and saves the project at once, so that other users can find it. For number 3 the
// name is "L3_Global_Free", which some tests below use to work out file paths.
Layout& addLayout(TreeRig& user, int number) {
    // In one of another size the scenes would lie elsewhere, and so would what is dragged from one to another.
    const Layout& size = user.layout();
    Layout& added =
        user.project.addLayout(std::make_unique<Layout>(user.document.context(), QString("L%1_Global_Free").arg(number),
                                                        LayoutVariant{number, 1, 1, size.width(), size.height()}));
    // A fatal assertion needs a function that returns void, so a failed save is reported here and
    // the caller goes on.
    EXPECT_TRUE(user.storage.saveProject()) << user.prompts.texts().join('\n');
    return added;
}

/// What a user does to an object in edit mode, with the states to which undo and redo lead.
struct EditedObject {
    // None marks the state in which editing began. No real step equals it, so the first change
    // adds a state and the starting point stays reachable by undo.
    enum class Step { None, Move, SwitchSync };
    struct State {
        Step step = Step::None;
        bool synchronised = true;
        int x = 0;
        /// What the other layouts have got of it; nothing while each keeps its own.
        std::optional<int> sharedX;
    };

    // From states [start] a move to 5 gives [start, 5], and a second move to 9 replaces it:
    // [start, 9]. After an undo to the start, the next change cuts off what redo could have
    // reached, because resize() drops the states from the current one onwards.
    void change(State state) {
        // A run of the same steps is undone at once.
        if (now().step != state.step)
            ++current;
        states.resize(current);
        states.push_back(state);
    }
    // Needs at least one state. beginEditing() puts the first one in, so an entry must come from
    // there before it is changed.
    [[nodiscard]] const State& now() const { return states[current]; }

    int id = 0;
    QString name;
    QString layout;
    // The undo history, oldest first; current is an index into it, and the states behind current
    // are what redo can reach.
    std::vector<State> states;
    std::size_t current = 0;
};

/// Two users who take turns at random, each from a view that may be long out of date.
class SharedLayouts : public testing::TestWithParam<unsigned> {
protected:
    /// In edit mode, `withUndo` takes many steps, back and forth, with saves in between.
    void workAndCheck(bool withUndo) {
        // step() and beginEditing() read this flag, so it has to be set before the first step.
        undoes = withUndo;
        constexpr int kSteps = 300;
        ASSERT_TRUE(bob.storage.openProject(path));
        for (int count = 0; count < kSteps; ++count) {
            TreeRig& user = chance(2) ? ann : bob;
            // The third layout comes at step 0, 40 or 80, depending on the seed: seed 11 gives 11
            // % 3 = 2 and so step 80. That way it meets projects of different fullness.
            ASSERT_NO_FATAL_FAILURE(count == static_cast<int>(GetParam() % 3) * 40 ? addThirdLayout(user) : step(user));
            ASSERT_TRUE(user.rowsMirrorItems()) << "step " << count;
            // Reading the whole project anew is done at one step in four; the rows of the user
            // whose turn it was are checked after each step.
            if (count % 4 == 0) {
                ASSERT_NO_FATAL_FAILURE(expectFilesHoldTheSavedWork()) << "step " << count;
            }
        }
        // Edits still open count as saved once edit mode ends, so both users must finish before
        // the last comparison. If Ann is sharing an object again, her call finishes Bob first, and
        // the second call then finds nothing to record.
        finishEditing(ann);
        finishEditing(bob);
        // Without a successful save and a recorded object the comparisons would prove little, so
        // such a run counts as a failure.
        EXPECT_GT(saves, 0);
        EXPECT_FALSE(saved.objects.isEmpty());

        bob.storage.closeProject();
        newcomer.storage.closeProject();
        // The same model must also match after the split project has been written as one file.
        ASSERT_TRUE(ann.storage.saveProject(path, SaveMode::OneFile)) << ann.prompts.texts().last();
        newcomer.prompts.answers = {Answer::Yes};
        expectFilesHoldTheSavedWork();
    }

private:
    // One turn of one user. Half of the turns first end a running edit. A user who stays in edit
    // mode edits on in the undo variant and does nothing in the other, while the colleague's work
    // goes on.
    void step(TreeRig& user) {
        if (chance(2))
            finishEditing(user);
        if (user.project.isInEditMode())
            return undoes ? edit(user) : void();
        // The 14 entries are equally likely, and repeated ones raise the weight: adding an object
        // comes up in 2 of 14 turns, adding a scene in 1. Tree commands note their result in the
        // model at once, without a save in between, so the files are expected to hold it straight
        // away.
        const std::function<void()> steps[] = {
            [&] { add(user, ItemKind::Screen); },
            [&] { add(user, ItemKind::Scene); },
            [&] { add(user, ItemKind::Object); },
            [&] { add(user, ItemKind::Object); },
            [&] { beginEditing(user); },
            [&] { beginEditing(user); },
            [&] {
                // Half of the deletions aim at an object, a quarter at a scene and a quarter at a
                // screen.
                remove(user, chance(2) ? ItemKind::Object : chance(2) ? ItemKind::Scene : ItemKind::Screen);
            },
            [&] { moveScene(user); },
            [&] { moveObject(user); },
            [&] { user.project.changeLayout(user.document.layoutAt(below(user.document.layouts().size()))); },
            [&] { user.project.changeLayout(user.document.layoutAt(below(user.document.layouts().size()))); },
            [&] { EXPECT_TRUE(user.storage.refresher().updateProject()); },
            [&] { saves += user.storage.saveProject(); },
            [&] { EXPECT_TRUE(!chance(2) || user.storage.openProject(path)); },
        };
        steps[below(std::size(steps))]();
    }

    // Makes the layout from an up-to-date view and copies the model's places from the user's
    // current layout to the new one. Objects which that layout no longer has are left out of the
    // new one as well.
    void addThirdLayout(TreeRig& user) {
        finishEditing(user);
        ASSERT_TRUE(user.storage.refresher().updateProject());
        layouts << addLayout(user, 3).getName();
        for (SavedWork::Object& object : saved.objects) {
            if (object.byLayout.contains(user.layout().getName()))
                object.byLayout[layouts.last()] = object.byLayout[user.layout().getName()];
        }
    }

    // Ends edit mode and enters in the model what that has saved. It may be called for a user who
    // is not editing: there is then no entry to record or to erase.
    void finishEditing(TreeRig& user) {
        // What is shared again comes out of every other scene that nobody is editing.
        if (sharesAgain == &user) {
            // Cleared here and nowhere else, so until the sharing user finishes, switchSync()
            // refuses to let the other one share something again.
            sharesAgain = nullptr;
            finishEditing(&user == &ann ? bob : ann);
        }
        // Sometimes a save comes right before the end of edit mode. Its result does not matter,
        // since the state recorded below is the same either way.
        if (user.project.isInEditMode() && chance(3))
            static_cast<void>(user.storage.saveProject());
        user.project.switchOffEditMode();
        // Must come before the erase, as it reads the entry.
        recordEdits(user);
        edited.erase(&user);
    }

    // Opens the project afresh in a third editor, so that what counts is the files and not what
    // Ann or Bob have in memory. No scene may be reported as lost either.
    void expectFilesHoldTheSavedWork() {
        test::TestEditor& reader = newcomer;
        ASSERT_TRUE(reader.storage.openProject(path)) << reader.prompts.texts().join('\n');
        ASSERT_EQ(reader.storage.getLayoutNames(), layouts);
        for (const auto& layout : reader.document.layouts()) {
            ASSERT_EQ(pathsIn(*layout), saved.pathsIn(layout->getName())) << layout->getName();
            ASSERT_TRUE(reader.storage.getLostScenes(layout->getName()).isEmpty()) << layout->getName();
        }
    }

    // True in one of oneIn cases on average: chance(3) holds for a third of the draws.
    bool chance(int oneIn) { return below(oneIn) == 0; }

    TreeRig ann{"Ann"};
    TreeRig bob{"Bob"};
    test::TestEditor newcomer{TreeRig::Types::Sample, "Cid"};
    // The order of these members matters: the project is created through ann, and the layout names
    // are read from her storage afterwards.
    const QString path = ann.createProject("Game", SaveMode::Split, 2);
    QStringList layouts = ann.storage.getLayoutNames();
    SavedWork saved;
    // Counts the successful saves drawn in step(), not those made while finishing or editing.
    int saves = 0;
    bool undoes = false;

    // The bound must not be 0. The generator's sequence is fixed by the C++ standard and the
    // remainder is plain arithmetic, so a seed makes the same draws with any standard library,
    // which a distribution would not promise.
    int below(std::size_t bound) { return static_cast<int>(random() % bound); }

    /// Invalid when the user sees none of that kind.
    QModelIndex anyRow(TreeRig& user, ItemKind kind) {
        // Walks the tree level by level: the list grows while it is read, hence the loop by index.
        // It starts with the layout's own row, so that add() finds a parent for a new screen.
        QModelIndexList rows{user.project.layoutModelIndex()};
        QModelIndexList found;
        for (int at = 0; at < rows.size(); ++at) {
            for (int row = 0; row < user.model.rowCount(rows[at]); ++row)
                rows << user.model.index(row, 0, rows[at]);
            if (TreeRows::ownerOf(rows[at])->kind() == kind)
                found << rows[at];
        }
        return found.isEmpty() ? QModelIndex() : found[below(found.size())];
    }

    void add(TreeRig& user, ItemKind kind) {
        // An object goes into a scene, a scene into a screen and a screen into the layout.
        const QModelIndex parent = anyRow(user, kind == ItemKind::Object  ? ItemKind::Scene
                                                : kind == ItemKind::Scene ? ItemKind::Screen
                                                                          : ItemKind::Layout);
        if (!parent.isValid())
            return;
        ModelContext& context = user.document.context();
        const int id = context.createID();
        const QString name = QString("n%1").arg(id);
        // Read before the tree changes, because a QModelIndex need not stay valid across a change
        // of the model.
        const QString parentName = parent.data().toString();
        DetachedItem item = kind == ItemKind::Object
                                ? DetachedItem::of(std::make_unique<SceneObject>(context, id, "image", name))
                            : kind == ItemKind::Scene
                                ? DetachedItem::of(std::make_unique<Scene>(context, id, name))
                                : DetachedItem::of(DetachedScreen{std::make_unique<Screen>(user.layout(), id, name)});
        // A refused command must leave the files as they were, so the model is left alone too.
        if (!TreeEditor(user.project).addItem(std::move(item), {parent, Placement::Into}))
            return;
        if (kind == ItemKind::Screen) {
            saved.screens << name;
        } else if (kind == ItemKind::Scene) {
            saved.screenOfScene[name] = parentName;
        } else {
            // A new object is synchronised and is expected in the same scene of each layout, at x
            // 0.
            for (const QString& layout : std::as_const(layouts))
                saved.objects[name].byLayout[layout] = {parentName};
        }
    }

    // Takes the name out of the model without asking for its kind. Names are used once, so the
    // removals that do not fit the kind find nothing.
    void remove(TreeRig& user, ItemKind kind) {
        const QModelIndex row = anyRow(user, kind);
        const QString name = row.data().toString();
        const QString layout = user.layout().getName();
        if (!row.isValid() || !TreeEditor(user.project).deleteItem(row))
            return;
        saved.screens.removeAll(name);
        saved.screenOfScene.remove(name);
        // For a screen or a scene value() gives a default object, which counts as synchronised, so
        // the removal does nothing and no empty record is created. An object that is not
        // synchronised goes from the user's layout alone.
        if (saved.objects.value(name).synchronised)
            saved.objects.remove(name);
        else
            saved.objects[name].byLayout.remove(layout);
    }

    void moveScene(TreeRig& user) {
        const QModelIndex scene = anyRow(user, ItemKind::Scene);
        const QModelIndex screen = anyRow(user, ItemKind::Screen);
        const QString sceneName = scene.data().toString();
        const QString screenName = screen.data().toString();
        // The row -1 names no particular position among the screen's children; the model does not
        // record one either.
        if (scene.isValid() && TreeEditor(user.project).moveItems({scene}, screen, -1, HistoryAction::MoveInTree))
            saved.screenOfScene[sceneName] = screenName;
    }

    void moveObject(TreeRig& user) {
        const QModelIndex object = anyRow(user, ItemKind::Object);
        const QModelIndex scene = anyRow(user, ItemKind::Scene);
        const QString objectName = object.data().toString();
        const QString sceneName = scene.data().toString();
        const QString own = user.layout().getName();
        if (!object.isValid() || !TreeEditor(user.project).moveItems({object}, scene, -1, HistoryAction::MoveInTree))
            return;
        SavedWork::Object& record = saved.objects[objectName];
        // A synchronised object moves in each layout, any other in the user's own alone. Only the
        // scene is set, since x may differ between layouts.
        for (const QString& layout : record.synchronised ? layouts : QStringList{own})
            record.byLayout[layout].scene = sceneName;
    }

    // Puts the scene of a random object into edit mode and makes the first changes to that object.
    // If the object turns out not to be editable, no entry is made, and edit() and recordEdits()
    // cope with its absence.
    void beginEditing(TreeRig& user) {
        const QModelIndex row = anyRow(user, ItemKind::Object);
        if (!row.isValid())
            return;
        const int id = TreeRows::ownerOf(row)->id();
        user.project.select(row);
        user.project.changeTreeItemEditMode();
        // Looked up again by id, because entering edit mode may have changed the tree since the
        // row was chosen.
        SceneObject* object = user.layout().findObject(id);
        // A colleague may have moved it out of the scene that is now locked.
        if (!object || !user.project.canEdit(object))
            return;
        const int x = object->value("x").toInt();
        // While the object is synchronised, the other layouts have the same x; otherwise there is
        // nothing they take from here.
        const std::optional<int> sharedX = object->isSync() ? std::optional(x) : std::nullopt;
        edited[&user] = {id, object->getName(), user.layout().getName(), {{{}, object->isSync(), x, sharedX}}};
        if (undoes)
            return edit(user);
        // Without undo an edit is at most one switch and then a move, so that a move is tested
        // both before and after an object has become independent.
        if (chance(3))
            switchSync(user, *object);
        move(user, *object);
    }

    // One random step in edit mode, applied to the editor and to the recorded history alike. Two
    // of the six draws are moves.
    void edit(TreeRig& user) {
        const auto found = edited.find(&user);
        // A colleague had moved the object out of the scene.
        if (found == edited.end())
            return;
        EditedObject& editing = found->second;
        SceneObject& object = *user.layout().findObject(editing.id);
        switch (below(6)) {
        case 0:
            return switchSync(user, object);
        case 1:
            // undo() must report whether there was a step to take back: at the first state it has
            // to return false and the index stays at 0.
            ASSERT_EQ(user.project.undo(), editing.current > 0);
            editing.current -= editing.current > 0 ? 1 : 0;
            return;
        case 2:
            // With two states and the index at 0, redo leads to 1; at the last state it must
            // return false.
            ASSERT_EQ(user.project.redo(), editing.current + 1 < editing.states.size());
            editing.current += editing.current + 1 < editing.states.size() ? 1 : 0;
            return;
        case 3:
            // What comes back out of other scenes does not return to them.
            if (sharesAgain == &user)
                return;
            // A successful save is recorded at once while editing goes on. If it fails, the user
            // leaves edit mode, which records the state instead.
            return user.storage.saveProject() ? recordEdits(user) : finishEditing(user);
        default:
            return move(user, object);
        }
    }

    // Switches between shared and independent. On switching off, sharedX keeps the last shared
    // value, because that is what the other layouts go on having.
    void switchSync(const TreeRig& user, SceneObject& object) {
        EditedObject::State state = edited[&user].now();
        // Of two who share something again, the first might find the other's scene locked. And until that is saved, the
        // object stays in another layout's scene.
        if (sharesAgain && (!state.synchronised || sharesAgain == &user))
            return;
        state.step = EditedObject::Step::SwitchSync;
        state.synchronised = !state.synchronised;
        // Sharing again gives this user's x to the other layouts. The pending mark stays even if
        // the step is undone, until finishEditing() clears it.
        if (state.synchronised) {
            sharesAgain = &user;
            state.sharedX = state.x;
        }
        object.changeProperty("sync", state.synchronised ? "1" : "0");
        edited[&user].change(state);
    }

    // Moves the object to an x from 1 to 1000 that differs from the present one. The sum steps
    // forward by 1 to 998 in a circle of 1000, so it cannot come back to where it was: from 5, a
    // draw of 997 gives 1 + 1002 % 1000 = 3.
    void move(const TreeRig& user, SceneObject& object) {
        EditedObject::State state = edited[&user].now();
        state.step = EditedObject::Step::Move;
        // Always elsewhere, or there would be nothing to undo.
        state.x = 1 + (state.x + below(998)) % 1000;
        if (state.synchronised)
            state.sharedX = state.x;
        object.changeProperty("x", QString::number(state.x));
        edited[&user].change(state);
    }

    // Enters the current state of an edit in the model, also in the middle of editing after a
    // save. If x was 5 when the object was switched off and 9 after that, the other layouts get 5
    // and the edited one 9.
    void recordEdits(const TreeRig& user) {
        const auto found = edited.find(&user);
        if (found == edited.end())
            return;
        const EditedObject& editing = found->second;
        const EditedObject::State& state = editing.now();
        SavedWork::Object& record = saved.objects[editing.name];
        record.synchronised = state.synchronised;
        // Copied first, because the loop below overwrites the places. Sharing again also brings
        // the object into this scene in the other layouts.
        const QString scene = record.byLayout[editing.layout].scene;
        for (const QString& layout : state.sharedX ? layouts : QStringList())
            record.byLayout[layout] = {scene, *state.sharedX};
        // Must follow the loop, which has just given this layout the shared x as well.
        record.byLayout[editing.layout] = {scene, state.x};
    }

    std::mt19937 random{GetParam()};
    /// Who is switching an object to "Synchronised".
    const TreeRig* sharesAgain = nullptr;
    /// What is saved of it once edit mode ends.
    std::map<const TreeRig*, EditedObject> edited;
};

TEST_P(SharedLayouts, WhatAnybodyHasSavedStaysInEveryLayoutThatShouldHaveIt) {
    workAndCheck(false);
}

// The parameter is printed into the test's name, so a failure shows the seed with which to repeat
// it.
INSTANTIATE_TEST_SUITE_P(Seed, SharedLayouts,
                         testing::ValuesIn(test::seedsOr({1, 2, 3, 4, 11, 25, 10080, 20008, 20015, 40016, 40031, 70028,
                                                          240016, 460004, 881004, 20529121, 824402002})),
                         testing::PrintToStringParamName());

// A fixture type of its own gives the undo variant its own, shorter list of seeds.
class SharedLayoutsWithUndo : public SharedLayouts {};

TEST_P(SharedLayoutsWithUndo, WhatAnybodyHasSavedStaysInEveryLayoutThatShouldHaveIt) {
    workAndCheck(true);
}

INSTANTIATE_TEST_SUITE_P(Seed, SharedLayoutsWithUndo, testing::ValuesIn(test::seedsOr({1, 40016})),
                         testing::PrintToStringParamName());

/// Leaves the second layout's files of "menu" and "back" as they were before the work.
void writeOnlyTheFirstLayout(TreeRig& user, const std::function<void()>& work) {
    const QString layout = user.document.layoutAt(1)->getName();
    const ProjectPaths& paths = user.storage.paths();
    // The paths are worked out before the work starts, while both rows are certain to be there.
    const QStringList behind{paths.splitFile(SplitKind::Scene, layout, user.objectAt("menu/back").id()),
                             paths.splitFile(SplitKind::Screen, layout, TreeRows::ownerOf(user.at("menu"))->id())};
    for (const QString& file : behind)
        ASSERT_TRUE(copyFile(file, file + ".old"));
    // Other files that the work writes in the second layout keep their new content; just the two
    // listed ones go back.
    work();
    for (const QString& file : behind)
        ASSERT_TRUE(copyFile(file + ".old", file, IfExists::Replace));
}

/// A killed program has written the first layout and not the second, which lacks an object and a scene.
class InterruptedWrite : public testing::TestWithParam<void (*)(TreeRig&)> {
protected:
    // The work is done from the second layout, but that one's files are then put back. Moon, front
    // and the sky's new x are left to be found in the first layout.
    static void interrupt(TreeRig& user) {
        writeOnlyTheFirstLayout(user, [&] {
            user.project.changeLayout(user.document.layoutAt(1));
            user.addObjectRow("menu/back", "image", "moon");
            user.create(TreeCommand::NewSceneInItem, "menu", "front");
            user.select({"menu/back/sky"});
            user.project.changeTreeItemEditMode();
            user.objectAt("menu/back/sky").setX(50);
            user.project.switchOffEditMode();
        });
    }
    // Reopens the project so that the files are judged. It asks for a superset, as the sample has
    // more objects and one of the repairs adds a star.
    static void expectAll(TreeRig& user, const QString& path) {
        ASSERT_TRUE(user.storage.openProject(path));
        for (const auto& layout : user.document.layouts())
            EXPECT_THAT(pathsIn(*layout),
                        testing::IsSupersetOf({"menu/back/moon x=0", "menu/back/sky x=50", "menu/front"}));
    }
};

TEST_P(InterruptedWrite, IsMadeGoodFromTheFirstLayout) {
    TreeRig ann;
    const QString path = ann.createSample(SaveMode::Split, 2);
    interrupt(ann);
    ASSERT_TRUE(ann.storage.openProject(path));
    ASSERT_EQ(ann.outline("menu"), "back(sky sun(ray) moon) front");
    EXPECT_TRUE(ann.prompts.said(ann.document.layoutAt(1)->getName() + ": moon, front"))
        << ann.prompts.texts().join('\n');
    // The parameter is the action after which both layouts must be complete on disk.
    GetParam()(ann);
    expectAll(ann, path);
}

TEST_P(InterruptedWrite, IsMadeGoodByAColleagueWhoHasTheProjectOpen) {
    TreeRig ann("Ann"), bob("Bob");
    const QString path = ann.createSample(SaveMode::Split, 2);
    // Bob opens the project before the interruption, so he has to notice from a view that is out
    // of date.
    ASSERT_TRUE(bob.storage.openProject(path));
    interrupt(ann);
    ann.storage.closeProject();
    GetParam()(bob);
    expectAll(bob, path);
}

INSTANTIATE_TEST_SUITE_P(By, InterruptedWrite,
                         testing::Values([](TreeRig& user) { user.project.changeLayout(user.document.layoutAt(1)); },
                                         [](TreeRig& user) { EXPECT_TRUE(user.storage.saveProject()); },
                                         [](TreeRig& user) { user.addObjectRow("menu/back", "image", "star"); },
                                         [](TreeRig& user) {
                                             // Deletes the one layout that has the whole work, so
                                             // the second must have received it for anything to be
                                             // left of it.
                                             user.project.deleteLayout(user.document.layoutAt(0));
                                             EXPECT_TRUE(user.storage.saveProject()) << user.prompts.texts().join('\n');
                                         }));

TEST(ASlowWrite, IsNotToldAsALackToWhoeverOpensTheProjectMeanwhile) {
    TreeRig ann("Ann"), bob("Bob");
    const QString path = ann.createSample(SaveMode::Split, 2);
    // Unlike in the interrupted case, Ann is still in edit mode when the second layout falls
    // behind, so the lack may yet be made good by her and Bob must not be told of it.
    writeOnlyTheFirstLayout(ann, [&] {
        ann.addObjectRow("menu/back", "image", "moon");
        ann.select({"menu/back/sky"});
        ann.project.changeTreeItemEditMode();
    });
    ASSERT_TRUE(bob.storage.openProject(path));
    EXPECT_THAT(bob.prompts.texts(), testing::IsEmpty());
    ann.project.switchOffEditMode();
    ASSERT_TRUE(bob.storage.refresher().updateProject());
    for (const auto& layout : bob.document.layouts())
        EXPECT_THAT(pathsIn(*layout), testing::Contains("menu/back/moon x=0")) << layout->getName();
}

TEST(InterruptedSharing, LeavesAnObjectOnceInEveryLayout) {
    // A write fails where a folder takes the place of its backup.
    for (const auto& [layoutIndex, sceneName] :
         {std::pair{0, "menu/back"}, {1, "menu/back"}, {0, "extras/level/field"}, {1, "extras/level/field"}}) {
        TreeRig ann;
        const QString path = ann.createSample(SaveMode::Split, 2);
        // The id is what identifies the sky, as it lies in different scenes of the two layouts.
        const int sky = ann.objectAt("menu/back/sky").id();
        const auto switchSync = [&](const QString& value) {
            ann.select({"menu/back/sky"});
            ann.project.changeTreeItemEditMode();
            ann.objectAt("menu/back/sky").changeProperty("sync", value);
            ann.project.switchOffEditMode();
        };
        // Afterwards the sky is in "menu/back" in the first layout and in "extras/level/field" in
        // the second. Sharing it again has to take it out of one scene and put it into another,
        // and the loop lets a different one of the four scene files fail each time.
        switchSync("0");
        ann.project.changeLayout(ann.document.layoutAt(1));
        ASSERT_TRUE(ann.drop({ann.at("menu/back/sky")}, ann.at("extras/level/field")));
        ann.project.changeLayout(ann.document.layoutAt(0));

        const QString file = ann.storage.paths().splitFile(
            SplitKind::Scene, ann.document.layoutAt(layoutIndex)->getName(), ann.objectAt(sceneName).id());
        ann.settings.editor.bakSaveMode = BackupMode::BesideFile;
        // The folder has another inside it, so it is not empty and cannot simply be replaced by a
        // file.
        ASSERT_TRUE(makeFolder(file + ".bak/full"));
        ann.prompts.answers = {Answer::No};
        switchSync("1");

        test::TestEditor bob(TreeRig::Types::Sample, "Bob");
        // The order counts: Bob opens the half-written project first, then the obstacle goes, and
        // after that the layouts are aligned.
        ASSERT_TRUE(bob.storage.openProject(path) && removeFolder(file + ".bak") &&
                    bob.storage.splitFiles().alignLayouts());
        for (const auto& layout : bob.document.layouts())
            EXPECT_EQ(std::ranges::count(layout->allObjects(), sky, &SceneObject::id), 1)
                << layout->getName() << " without " << file;
    }
}

TEST(InterruptedMove, IsCompletedOrUndoneByAColleagueWhoWorksOnEitherScene) {
    const QString scenes[] = {"menu/back", "extras/level/field"};
    // The run number holds three choices: run / 4 is the layout whose file cannot be written, run
    // / 2 % 2 the scene of that file and run % 2 the scene Bob works on. Run 6 blocks
    // "extras/level/field" in the second layout while Bob adds to "menu/back".
    for (int run = 0; run < 8; ++run) {
        TreeRig ann("Ann"), bob("Bob");
        const QString path = ann.createSample(SaveMode::Split, 2);
        ASSERT_TRUE(bob.storage.openProject(path));
        const int sun = ann.objectAt("menu/back/sun").id();
        const QString file = ann.storage.paths().splitFile(SplitKind::Scene, ann.document.layoutAt(run / 4)->getName(),
                                                           ann.objectAt(scenes[run / 2 % 2]).id());
        ann.settings.editor.bakSaveMode = BackupMode::BesideFile;
        ASSERT_TRUE(makeFolder(file + ".bak/full"));
        EXPECT_FALSE(ann.drop({ann.at("menu/back/sun")}, ann.at("extras/level/field")));
        ASSERT_TRUE(removeFolder(file + ".bak"));
        // Bob's ordinary command has to settle the move that Ann left half done; nothing else is
        // called for it.
        bob.addObjectRow(scenes[run % 2], "image", "moon");

        test::TestEditor cid(TreeRig::Types::Sample, "Cid");
        ASSERT_TRUE(cid.storage.openProject(path));
        EXPECT_THAT(cid.prompts.texts(), testing::IsEmpty());
        for (const auto& layout : cid.document.layouts()) {
            // Exactly one: the sun may end up in either scene, but must be neither lost nor
            // doubled.
            EXPECT_EQ(std::ranges::count(layout->allObjects(), sun, &SceneObject::id), 1) << run << layout->getName();
            EXPECT_EQ(layout->objectsOfType("image").size(), 5) << run << layout->getName();
        }
    }
}

TEST(NewLayout, NeverLeadsOverWhatAColleagueHasSavedWhileItWasFilled) {
    TreeRig ann("Ann"), bob("Bob");
    const QString path = ann.createSample(SaveMode::Split, 2);
    ASSERT_TRUE(bob.storage.openProject(path));
    // The lock keeps Ann from bringing her copies up to date, and Bob's commands write all the same.
    bob.select({"menu/back"});
    bob.project.changeTreeItemEditMode();
    bob.addObjectRow("menu/back", "image", "moon");
    // Ann fills the new layout from copies that lack the moon Bob has already saved.
    addLayout(ann, 3);
    ann.storage.closeProject();
    // The second call ends Bob's edit mode, so that his update and alignment below can bring the
    // moon into the new layout.
    bob.project.changeTreeItemEditMode();

    ASSERT_TRUE(bob.storage.refresher().updateProject() && bob.storage.splitFiles().alignLayouts());
    ASSERT_TRUE(ann.storage.openProject(path));
    ASSERT_EQ(ann.document.layouts().size(), 3U);
    for (const auto& layout : ann.document.layouts())
        EXPECT_THAT(pathsIn(*layout), testing::Contains("menu/back/moon x=0")) << layout->getName();
}

TEST(NewLayout, HasWhatWasSharedOfAnObjectBeforeAColleagueSwitchedItOff) {
    for (const auto& [layouts, comesFirst, lacksIt] :
         {std::tuple{1, true, false}, {1, false, false}, {2, true, false}, {2, false, false}, {2, false, true}}) {
        TreeRig ann("Ann"), bob("Bob");
        const QString path = ann.createSample(SaveMode::Split, layouts);
        ASSERT_TRUE(bob.storage.openProject(path));
        ann.select({"menu/back/sky"});
        ann.project.changeTreeItemEditMode();
        // The layout comes either before Ann's changes or after them, when her unsaved 77 exists
        // in her editor alone.
        if (comesFirst)
            addLayout(bob, 3);
        ann.objectAt("menu/back/sky").changeProperty("x", "77");
        ann.objectAt("menu/back/sky").changeProperty("sync", "0");
        if (!comesFirst)
            addLayout(bob, 3);
        const QString file =
            ann.storage.paths().splitFile(SplitKind::Scene, "L3_Global_Free", ann.objectAt("menu/back").id());
        QString text = QString::fromUtf8(readFile(file).valueOr({}));
        // As after a merge, when the layout comes from a clone that had no sky yet.
        if (lacksIt)
            text.remove(QRegularExpression("<obj [^>]*nm=\"sky\"[^>]*/>"));
        ASSERT_TRUE(writeFile(file, text.toUtf8()));
        // This x is set after the switch and belongs to her own layout, so the new layout must
        // still show 77.
        if (layouts == 2)
            ann.objectAt("menu/back/sky").changeProperty("x", "99");
        ann.project.switchOffEditMode();
        ASSERT_TRUE(bob.storage.openProject(path));
        EXPECT_THAT(pathsIn(*bob.document.layouts().back()), testing::Contains("menu/back/sky x=77"))
            << layouts << comesFirst;
    }
}

TEST(NewLayout, IsGoneForAColleagueToWhomTheProjectFileLooksAsBefore) {
    TreeRig ann("Ann"), bob("Bob");
    const QString path = ann.createSample(SaveMode::Split, 2);
    ASSERT_TRUE(bob.storage.openProject(path));
    // The project file's bytes from before the third layout. They are put back later, so that the
    // file again equals what Bob read first although he has since seen another.
    const QByteArray before = readFile(path).valueOr({});
    addLayout(ann, 3);
    bob.addObjectRow("menu/back", "image", "moon");
    ASSERT_EQ(bob.document.layouts().size(), 3U);
    ann.project.deleteLayout(ann.document.layoutAt(2));
    ASSERT_TRUE(ann.storage.saveProject() && writeFile(path, before));
    // Adding an object is what makes Bob look at the project again; the third layout must then be
    // gone from his document.
    bob.addObjectRow("menu/back", "image", "star");
    EXPECT_EQ(bob.document.layouts().size(), 2U);
}

TEST(NewLayout, TakesNothingFromOneOfItsNameThatWasCutShort) {
    TreeRig ann;
    const QString path = ann.createSample(SaveMode::Split, 2);
    const int scene = ann.objectAt("menu/back").id();
    // Where the new layout's file for this scene will lie. The file put there has the same scene
    // id but no objects, so taking it over would lose the moon.
    const QString leftOver = ann.storage.paths().splitFile(SplitKind::Scene, "L3_Global_Free", scene);
    ann.addObjectRow("menu/back", "image", "moon");
    ASSERT_TRUE(makeFolder(QFileInfo(leftOver).path()) &&
                writeFile(leftOver, QString("<scene id=\"%1\" nm=\"old\"/>").arg(scene).toUtf8()));
    EXPECT_THAT(pathsIn(addLayout(ann, 3)), testing::Contains("menu/back/moon x=0"));
    // The layout that was copied from must not take over the empty scene either.
    EXPECT_THAT(pathsIn(ann.layout()), testing::Contains("menu/back/moon x=0"));
}

/// How a colleague who is editing in the layout gets to know that it is gone.
class DeletedLayout : public testing::TestWithParam<void (*)(TreeRig&)> {};

TEST_P(DeletedLayout, PassesAColleaguesWorkInItOnAndStaysDeleted) {
    TreeRig ann("Ann"), bob("Bob");
    const QString path = ann.createSample(SaveMode::Split, 2);
    ASSERT_TRUE(bob.storage.openProject(path));
    bob.project.changeLayout(bob.document.layoutAt(1));
    const QString deleted = bob.layout().getName();
    bob.select({"menu/back/sky"});
    bob.project.changeTreeItemEditMode();
    // Not saved yet: this change exists in Bob's editor alone when his layout is deleted.
    bob.objectAt("menu/back/sky").setX(77);
    ann.project.deleteLayout(ann.document.layoutAt(1));
    ASSERT_TRUE(ann.storage.saveProject());
    // Saved after the deletion, so Bob's later saves must keep it although he began without it.
    ann.addObjectRow("extras/level/field", "image", "bush");

    GetParam()(bob);
    // The news must come exactly once, however Bob gets to know of it.
    const QStringList news = bob.prompts.texts().filter("Another user has deleted the layout \"" + deleted + '"');
    ASSERT_EQ(news.size(), 1);
    EXPECT_THAT(news.front().toStdString(), testing::HasSubstr("You are now in"));
    EXPECT_THAT(news.front().toStdString(), testing::HasSubstr("unsaved changes have come along"));
    EXPECT_EQ(bob.layout().getName(), ann.layout().getName());
    bob.project.switchOffEditMode();
    ASSERT_TRUE(bob.storage.refresher().updateProject());
    // Bob still had the deleted layout in memory a moment ago; his save must not write it to disk
    // again, which the missing folder proves below.
    EXPECT_TRUE(bob.storage.saveProject()) << bob.prompts.texts().join('\n');
    bob.addObjectRow("menu/back", "image", "moon");

    ASSERT_TRUE(ann.storage.openProject(path));
    EXPECT_EQ(ann.storage.getLayoutNames().size(), 1);
    EXPECT_FALSE(QFileInfo::exists(ann.storage.paths().splitFolder(SplitKind::Scene, deleted)));
    EXPECT_THAT(pathsIn(ann.layout()),
                testing::IsSupersetOf({"menu/back/sky x=77", "menu/back/moon x=0", "level/field/bush x=0"}));
}

INSTANTIATE_TEST_SUITE_P(NoticedBy, DeletedLayout,
                         testing::Values([](TreeRig& user) { EXPECT_TRUE(user.storage.refresher().updateProject()); },
                                         [](TreeRig& user) { user.project.switchOffEditMode(); },
                                         [](TreeRig& user) {
                                             // A command in another scene than the one Bob is
                                             // editing must notice the deletion too.
                                             user.run(TreeCommand::NewSceneObjectInItem, "extras/level/field");
                                         },
                                         [](TreeRig& user) { user.project.changeLayout(user.document.layoutAt(0)); }));

} // namespace
} // namespace tessarine::level
