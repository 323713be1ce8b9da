/*
 * Plays through what happens when several people work on clones of one project and git brings
 * their files together. Each person is a rig with its own folder, and helpers copy or patch files
 * the way a merge or a pull would, often behind the back of an open editor. The program then has
 * to notice, on opening, refreshing, editing or saving, and bring everybody's work into every
 * layout. The results are read by a further editor that opens the files anew, so they hold for
 * what is on disk.
 */
#include "common/formats/xml/XmlText.h"
#include "project/storage/elements/ElementNames.h"
#include "tests/support/tree/TreeRig.h"

#include <QDirIterator>

namespace tessarine::level {
namespace {

using test::TreeRig;

using FirstStep = void (*)(TreeRig&);

// What Bob does before he saves: nothing, an edit that cancels itself, a look into the other
// layout, or a refresh. None of them may change the outcome.
constexpr FirstStep kFirstSteps[] = {
    [](TreeRig&) {},
    [](TreeRig& user) {
        user.addObjectRow("menu/back/sky", "image", "bird");
        user.remove({"menu/back/sky/bird"});
    },
    [](TreeRig& user) {
        // Two changes lead back to the layout that was current: 0, 1, 0 or 1, 0, 1.
        for (int count = 0; count < 2; ++count)
            user.project.changeLayout(user.document.layoutAt(1 - user.document.currentLayoutIndex()));
    },
    [](TreeRig& user) { EXPECT_TRUE(user.storage.refresher().updateProject()); },
};

/// Two clones of a repository, which git has merged without a conflict. Ann has added a layout in hers, and Bob has
/// worked on in his.
class MergedProject : public testing::TestWithParam<std::tuple<SaveMode, int, FirstStep>> {
protected:
    // Ann's project is saved and closed before it is copied, so both clones start from the same
    // complete files. From there each changes only their own.
    MergedProject() {
        const QString base = ann.createSample(mode);
        EXPECT_TRUE(ann.storage.saveProject());
        ann.storage.closeProject();
        EXPECT_TRUE(copyFolder(ann.folder / "Game", bob.folder / "Game"));
        EXPECT_TRUE(ann.storage.openProject(base) && bob.storage.openProject(path));
        // The new layout is made from the common state, so it knows nothing of what Bob does
        // below.
        ann.project.addLayout(
            std::make_unique<Layout>(ann.document.context(), "L2_Global_Free", LayoutVariant{2, 1, 1, 1280, 768}));
        EXPECT_TRUE(ann.storage.saveProject());

        // Each kind of change that the second layout must catch up with: new objects, a move to
        // another scene, a new screen with a scene and a local object, and a new position.
        bob.addObjectRow("menu/back", "image", "moon");
        bob.addObjectRow("extras/level/field", "image", "star");
        bob.drop({bob.at("menu/back/sun")}, bob.at("extras/level/field"));
        bob.create(TreeCommand::NewScreen, "", "bonus");
        bob.create(TreeCommand::NewSceneInItem, "bonus", "night");
        bob.addObjectRow("bonus/night", "image", "background", {{"sync", "0"}});
        bob.select({"menu/back/sky"});
        bob.project.changeTreeItemEditMode();
        bob.objectAt("menu/back/sky").setX(50);
        bob.project.switchOffEditMode();
        EXPECT_TRUE(bob.storage.saveProject());
    }

    // Imitates git in Bob's folder. A failed ASSERT ends this helper only, and the test goes on
    // after it.
    void merge() {
        // Which of these exist depends on the save mode, so those that Ann has not got are
        // skipped.
        for (const QString name : {"Game_L2_Global_Free.xml", "screens_L2_Global_Free", "scenes_L2_Global_Free"}) {
            const QString from = ann.folder / "Game/" + name;
            const QString to = bob.folder / "Game/" + name;
            if (!QFileInfo::exists(from))
                continue;
            ASSERT_TRUE(QFileInfo(from).isDir() ? copyFolder(from, to) : copyFile(from, to));
        }
        // Both have the project file, so it cannot simply be copied: Ann's second layout is
        // appended to Bob's list, and all else stays as Bob wrote it. The current layout is set
        // too, so that the project opens in either of the two.
        const auto theirs = readXmlFile(ann.storage.getProjectFilePath());
        const auto merged = readXmlFile(path);
        ASSERT_TRUE(theirs && merged);
        (*merged)->child("layouts")->append((*theirs)->child("layouts")->children("layout").at(1)->clone());
        (*merged)->child("settings")->setAttribute("lay", currentLayout);
        ASSERT_TRUE(writeFile(path, toXml(**merged)));
    }

    void expectAllInEveryLayout() {
        test::TestEditor reader(TreeRig::Types::Sample, "Cid");
        // The answer is only there to keep an unexpected question from blocking the way; the last
        // check demands that none was asked.
        reader.prompts.answers = {Answer::Yes};
        ASSERT_TRUE(reader.storage.openProject(path));
        ASSERT_EQ(reader.document.layouts().size(), 2U);
        for (const auto& layout : reader.document.layouts()) {
            QStringList objects;
            for (const SceneObject* object : layout->allObjects()) {
                // Entries without a parent object are passed over. The rest read like `back/sky
                // 50`, so an object in the wrong place, with a wrong position or there twice makes
                // the lists differ.
                if (object->parentObject())
                    objects << object->parentObject()->getName() + '/' + object->getName() + ' ' + object->value("x");
            }
            EXPECT_THAT(objects,
                        testing::UnorderedElementsAre("back/sky 50", "back/moon 0", "field/tree 0", "field/star 0",
                                                      "field/sun 10", "sun/ray 1.50", "night/background 0"))
                << layout->getName();
        }
        EXPECT_THAT(reader.prompts.texts(), testing::IsEmpty());
    }

    const SaveMode mode = std::get<0>(GetParam());
    const int currentLayout = std::get<1>(GetParam());
    const FirstStep firstStep = std::get<2>(GetParam());
    TreeRig ann{"Ann"};
    TreeRig bob{"Bob"};
    // Needs `bob` for its value, and members are initialised in the order of their declaration, so
    // it has to stay below him.
    const QString path = bob.folder / "Game/Game.ridova";
};

TEST_P(MergedProject, HasEverybodysWorkInEveryLayoutWhateverIsDoneFirst) {
    merge();
    ASSERT_TRUE(bob.storage.openProject(path));
    // Bob is told which layout lacked what. The reader later gets no message, as by then the save
    // has written the united state.
    EXPECT_TRUE(bob.prompts.said("L2_Global_Free: moon, star, bonus")) << bob.prompts.texts().join('\n');
    firstStep(bob);
    ASSERT_TRUE(bob.storage.saveProject());
    expectAllInEveryLayout();
}

TEST_P(MergedProject, HasItAlsoForThoseWhoHadItOpen) {
    // Nobody saves over a project in one file that has changed meanwhile, unless the user wants it.
    if (mode == SaveMode::OneFile)
        return;
    merge();
    // The first step runs on what Bob has in memory, before the refresh below takes in the merged
    // files.
    firstStep(bob);
    ASSERT_TRUE(bob.storage.refresher().updateProject() && bob.storage.saveProject());
    expectAllInEveryLayout();
}

// Two save modes, two current layouts and four first steps make 16 runs of each test.
INSTANTIATE_TEST_SUITE_P(In, MergedProject,
                         testing::Combine(testing::Values(SaveMode::OneFile, SaveMode::Split), testing::Values(0, 1),
                                          testing::ValuesIn(kFirstSteps)));

/// Git changes the files of a project that is open, and brings what was made in a clone without its newest layout.
class Pull : public testing::Test {
protected:
    // Bob's clone is copied before Ann adds her second layout, so he can only ever change the
    // first. Split mode is needed, as the helpers below carry single scene and screen files.
    Pull() {
        const QString path = ann.createSample(SaveMode::Split);
        EXPECT_TRUE(ann.storage.saveProject());
        ann.storage.closeProject();
        EXPECT_TRUE(copyFolder(ann.folder / "Game", bob.folder / "Game"));
        EXPECT_TRUE(ann.storage.openProject(path) && bob.storage.openProject(bob.folder / "Game/Game.ridova"));
        ann.project.addLayout(
            std::make_unique<Layout>(ann.document.context(), "L2_Global_Free", LayoutVariant{2, 1, 1, 1280, 768}));
        EXPECT_TRUE(ann.storage.saveProject());
    }

    /// Git writes only what differs. Bob has not got the second layout.
    static void carry(const TreeRig& from, const TreeRig& to, const QString& layout = "L1_Global_Free") {
        for (const QString& folder : {"Game/scenes_" + layout + '/', "Game/screens_" + layout + '/'}) {
            for (const QString& name : QDir(from.folder / folder).entryList({"*.scene", "*.screen"}, QDir::Files)) {
                const QByteArray news = readFile(from.folder / folder + name).valueOr({});
                const QString path = to.folder / folder + name;
                // An unreadable file counts as empty. The right side of the `or` runs only when
                // the contents differ, so an equal file is not touched.
                ASSERT_TRUE(readFile(path).valueOr({}) == news || writeFile(path, news));
            }
        }
    }
    void push() {
        carry(ann, bob);
        ASSERT_TRUE(bob.storage.refresher().updateProject());
    }
    // Unlike `push()` this does not refresh: when Ann notices the new files is just what the tests
    // vary.
    void pull() { carry(bob, ann); }

    /// What the user had not looked at since it came is united, and told, on opening.
    void expectInEveryLayout(const QStringList& objects, bool mayBeTold = false) {
        test::TestEditor reader(TreeRig::Types::Sample, "Dot");
        ASSERT_TRUE(reader.storage.openProject(ann.folder / "Game/Game.ridova"));
        EXPECT_TRUE(mayBeTold || reader.prompts.shown.empty()) << reader.prompts.texts().join('\n');
        for (const auto& layout : reader.document.layouts()) {
            QStringList found;
            // Each object goes in twice, as `sky` and as `sky 3`, so the caller can ask for a name
            // alone or for a name with its position. The count has to be exactly 1, so a duplicate
            // fails as much as a loss.
            for (const SceneObject* object : layout->allObjects())
                found << object->getName() << object->getName() + ' ' + object->value("x");
            for (const QString& object : objects)
                EXPECT_EQ(found.count(object), 1) << object << " in " << layout->getName();
        }
    }

    /// Another clone has given a new object the id and the name of Ann's "star".
    void bringStar(const QString& home, const QString& x) {
        // Writes into the files of both layouts without telling the open editor. Ann's own star
        // has to be in the file of `menu/back` already, as it is the pattern for the other one.
        for (const auto& layout : ann.document.layouts()) {
            const auto pathOf = [&](const QString& scene) {
                return ann.storage.paths().splitFile(SplitKind::Scene, layout->getName(), ann.objectAt(scene).id());
            };
            const auto ours = readXmlFile(pathOf("menu/back"));
            const auto merged = readXmlFile(pathOf(home));
            ASSERT_TRUE(ours && merged);
            const auto isStar = [](const auto& object) { return object->attribute(kNameProperty) == "star"; };
            const auto star = std::ranges::find_if((*ours)->children(), isStar);
            // The clone goes in front, so it comes before Ann's star in `menu/back`. Another call
            // finds this clone first, which has the same id and name.
            XmlElement& other = (*merged)->insert(0, (*star)->clone());
            other.setAttribute("x", x);
            // Besides x, the birthmark is all that tells the two apart: with x 222 and id 40 it
            // would be `222:40`.
            other.setAttribute(xml::kBirthmark, x + ':' + other.attribute(xml::kId));
            ASSERT_TRUE(writeFile(pathOf(home), toXml(**merged)));
        }
    }

    TreeRig ann{"Ann"};
    TreeRig bob{"Bob"};
};

TEST_F(Pull, TakesNothingOutOfTheOtherLayoutsUnasked) {
    const auto refresh = [&] { ASSERT_TRUE(ann.storage.refresher().updateProject()); };
    // Adds 1 to the present position, so that each edit is a real change, also in later rounds.
    const auto edit = [&] { ann.objectAt("menu/back/sky").setX(ann.objectAt("menu/back/sky").getX() + 1); };
    // The orders in which Ann's edit, the arrival of Bob's file and its discovery can follow each
    // other, all within one open edit. In the third a new row, and in the last nothing but the end
    // of the edit, comes after the pull.
    const std::vector<std::function<void()>> ways[] = {
        {edit, [&] { pull(); }},
        {edit, [&] { pull(); }, refresh, edit},
        {edit, [&] { pull(); }, [&] { ann.addObjectRow("menu/back", "image", "cloud"); }},
        {[&] { pull(); }, refresh, edit},
        {[&] { pull(); }},
    };
    // Counts on through all rounds: two answers, two layouts and five ways make `star1` to
    // `star20`. The files are not reset, so a name used twice would spoil the count of 1.
    int number = 0;
    for (const Answer answer : {Answer::Yes, Answer::No}) {
        for (const int layout : {0, 1}) {
            ann.project.changeLayout(ann.document.layoutAt(layout));
            for (const auto& way : ways) {
                const QString name = QString("star%1").arg(++number);
                SCOPED_TRACE(name);
                ann.prompts = {};
                ann.prompts.answers = {answer};
                // Bob gets Ann's latest state before he adds anything. Otherwise his file would
                // carry back an older scene and undo the round before.
                push();
                bob.addObjectRow("menu/back", "image", name);
                ann.select({"menu/back/sky"});
                ann.project.changeTreeItemEditMode();
                for (const auto& step : way)
                    step();
                // No way of learning about the new file may end the edit that is going on.
                EXPECT_TRUE(ann.project.isInEditMode());
                // Read before edit mode ends, since the answer Yes may throw this position away.
                const QString edited = "sky " + ann.objectAt("menu/back/sky").value("x");
                ann.project.switchOffEditMode();
                const bool asked = ann.prompts.said("Another program has changed this file while you were editing it");
                EXPECT_EQ(ann.prompts.shown.size(), asked ? 1U : 0U) << ann.prompts.texts().join('\n');
                // Without a question both changes have to be there. With one, Yes takes the file
                // with Bob's star, and No keeps Ann's position; what becomes of the other side is
                // left open.
                QStringList expected;
                if (!asked || answer == Answer::Yes)
                    expected << name + " 0";
                if (!asked || answer == Answer::No)
                    expected << edited;
                expectInEveryLayout(expected);
            }
        }
    }
}

TEST_F(Pull, BringsTheWorkOfTwoIntoEveryLayoutAlsoWhenOneHasNotGotTheNewest) {
    TreeRig cid("Cid");
    // Cid's clone is copied with the second layout in it, so unlike Bob, Cid has both.
    ann.storage.closeProject();
    ASSERT_TRUE(copyFolder(ann.folder / "Game", cid.folder / "Game"));
    ASSERT_TRUE(ann.storage.openProject(ann.folder / "Game/Game.ridova") &&
                cid.storage.openProject(cid.folder / "Game/Game.ridova"));
    // Ann edits `sun`, while Bob changes `sky` in the same scene and so in the same file.
    const auto begin = [&] {
        ann.select({"menu/back/sun"});
        ann.project.changeTreeItemEditMode();
        ann.objectAt("menu/back/sun").setX(ann.objectAt("menu/back/sun").getX() + 1);
    };
    const auto end = [&] { ann.project.switchOffEditMode(); };
    // The first layout comes from Bob, who has Cid's work in it as well, and the second from Cid,
    // who knows nothing of Bob's. So Bob's star, scene and position are missing in the second and
    // have to be brought there.
    const auto pullBoth = [&] {
        carry(bob, ann);
        carry(cid, ann, "L2_Global_Free");
    };
    const auto refresh = [&] { ASSERT_TRUE(ann.storage.refresher().updateProject()); };
    const auto save = [&] { ASSERT_TRUE(ann.storage.saveProject()); };
    const auto changeLayout = [&] {
        ann.project.changeLayout(ann.document.layoutAt(1 - ann.document.currentLayoutIndex()));
    };
    // From a mere save to an edit that was already open when the files came. Changing the layout
    // twice makes Ann look at both before she saves.
    const std::vector<std::function<void()>> ways[] = {
        {pullBoth, begin, end},
        {pullBoth, refresh, begin, end},
        {pullBoth, save},
        {pullBoth, refresh, save, changeLayout, begin, end},
        {pullBoth, changeLayout, changeLayout, save},
        {begin, pullBoth, end},
        {begin, pullBoth, refresh, end},
    };
    int number = 0;
    for (const auto& way : ways) {
        SCOPED_TRACE(++number);
        const QString count = QString::number(number);
        // The round's number is in each name and in the position of `sky`, so leftovers of an
        // earlier round cannot pass for the present one.
        cid.addObjectRow("menu/back", "image", "moon" + count);
        cid.create(TreeCommand::NewSceneInItem, "menu", "day" + count);
        ASSERT_TRUE(cid.storage.saveProject());
        // Bob has to take in Cid's work before he adds his own, or his file would not hold both.
        carry(cid, bob);
        ASSERT_TRUE(bob.storage.refresher().updateProject());
        bob.addObjectRow("menu/back", "image", "star" + count);
        bob.create(TreeCommand::NewSceneInItem, "menu", "night" + count);
        bob.select({"menu/back/sky"});
        bob.project.changeTreeItemEditMode();
        bob.objectAt("menu/back/sky").setX(static_cast<float>(number));
        bob.project.switchOffEditMode();
        ASSERT_TRUE(bob.storage.saveProject());

        ann.prompts = {};
        ann.prompts.answers = {Answer::Yes};
        for (const auto& step : way)
            step();
        const bool asked = ann.prompts.said("Another program has changed this file while you were editing it");
        EXPECT_EQ(ann.prompts.shown.size(), asked ? 1U : 0U) << ann.prompts.texts().join('\n');
        // The files have to hold everything without a further step of Ann's, so she closes the
        // project before they are read.
        ann.storage.closeProject();
        expectInEveryLayout(
            {"moon" + count + " 0", "star" + count + " 0", "day" + count, "night" + count, "sky " + count}, true);
        ASSERT_TRUE(ann.storage.openProject(ann.folder / "Game/Game.ridova"));
        // All three start the next round from Ann's files. Bob gets no second layout here either.
        carry(ann, bob);
        carry(ann, cid);
        carry(ann, cid, "L2_Global_Free");
        ASSERT_TRUE(bob.storage.refresher().updateProject() && cid.storage.refresher().updateProject());
    }
}

TEST_F(Pull, TakesAwayWhatIsBeingEditedOnlyOnceTheWorkIsInItsFile) {
    // Takes the contents of all project, screen and scene files, so that a later step can turn the
    // folder back to them.
    const auto readFiles = [this] {
        std::map<QString, QByteArray> files;
        QDirIterator file(ann.folder / "Game", {"*.ridova", "*.screen", "*.scene"}, QDir::Files,
                          QDirIterator::Subdirectories);
        while (file.hasNext()) {
            const QString path = file.next();
            files[path] = readFile(path).valueOr({});
        }
        return files;
    };
    const auto refresh = [this] { EXPECT_TRUE(ann.storage.refresher().updateProject()); };
    struct Case {
        QString screen, moonX;
        std::function<void()> takeIn;
    };
    // The loss is noticed by a refresh or by a command on the scene that has just gone. In the
    // last case the whole screen disappears with it. Each round has its own x, as the files of
    // earlier rounds stay.
    for (const Case& c : {Case{"menu", "77", refresh},
                          {"menu", "78", [this] { ann.run(TreeCommand::NewSceneObjectInItem, "menu/night"); }},
                          {"bonus", "79", refresh}}) {
        SCOPED_TRACE(c.moonX);
        std::map<QString, QByteArray> formerFiles = readFiles();
        if (c.screen == "bonus")
            ann.create(TreeCommand::NewScreen, "", "bonus");
        ann.create(TreeCommand::NewSceneInItem, c.screen, "night");
        ann.addObjectRow(c.screen + "/night", "image", "moon");
        ann.select({c.screen + "/night/moon"});
        ann.project.changeTreeItemEditMode();
        ann.objectAt(c.screen + "/night/moon").changeProperty("x", c.moonX);
        // Turns the folder back while `moon` is being edited: files from before get their old
        // text, and those made since are removed.
        for (const auto& [path, text] : readFiles())
            ASSERT_TRUE(formerFiles.contains(path) ? writeFile(path, formerFiles[path]).ok() : removeFile(path));

        c.takeIn();
        // The tree follows the files, so `night` is gone from it. Yet the moon has to be found on
        // disk below, with the x that was never saved: the edit was written before it was taken
        // away.
        EXPECT_EQ(ann.outline(), "menu(back(sky sun(ray))) extras(level(field(tree)))");
        // Exactly one message may tell of it. The exchange empties the list for the next round.
        EXPECT_EQ(std::exchange(ann.prompts.shown, {}).size(), 1U);
        expectInEveryLayout({"moon " + c.moonX}, true);
    }
}

/// Clones often give the objects that are new there the same id, and the same name.
TEST_F(Pull, LosesNoneOfTheObjectsThatShareAnId) {
    ann.addObjectRow("menu/back", "image", "star", {{"x", "111"}});
    // Looks a star up by its x, since the stars have the same name and id. It walks down the rows
    // from the first, so a star with that x has to be in the scene.
    const auto starAt = [&](const QString& scene, int x) {
        QModelIndex star = ann.model.index(0, 0, ann.at(scene));
        while (TreeRows::itemOf(star)->sceneOrObject()->getX() != static_cast<float>(x))
            star = star.siblingAtRow(star.row() + 1);
        return star;
    };
    const auto switchSync = [&](const QString& value) {
        ann.project.select(starAt("menu/back", 111));
        ann.project.changeTreeItemEditMode();
        SceneObject& object = *ann.project.currentItem()->sceneOrObject();
        // Beginning an edit can take in a file with another star of the same id. The edit must
        // still be on Ann's own, or the change would hit the wrong one.
        EXPECT_EQ(object.getX(), 111);
        object.changeProperty("sync", value);
        ann.project.switchOffEditMode();
    };
    // It is only seen once the user begins.
    bringStar("menu/back", "222");
    switchSync("0");
    // The move within the scene puts Ann's star above its double while it is local, so the two
    // also have to be told apart by more than their place.
    EXPECT_TRUE(ann.drop({starAt("menu/back", 111)}, ann.at("menu/back"), 0));
    switchSync("1");

    bringStar("menu/back", "333");
    ASSERT_TRUE(ann.storage.refresher().updateProject());
    // This one has the same id too, but is in another scene. The move below brings it together
    // with the three that are already in `menu/back`.
    bringStar("extras/level/field", "444");
    ASSERT_TRUE(ann.storage.refresher().updateProject());
    EXPECT_TRUE(ann.drop({starAt("extras/level/field", 444)}, ann.at("menu/back"), 2));
    switchSync("0");
    // They get ids of their own once she opens the project anew, and the newcomer is told.
    expectInEveryLayout({"star 111", "star 222", "star 333", "star 444"}, true);
    EXPECT_THAT(ann.prompts.texts(), testing::IsEmpty());
}

TEST_F(Pull, LeavesTheSelectionOnWhatAColleagueHasGivenAnotherId) {
    ann.addObjectRow("menu/back", "image", "star", {{"x", "111"}});
    TreeRig cid("Cid");
    // Cid opens Ann's own folder and not a clone, so what Cid's editor writes there reaches her
    // without `carry()`.
    ASSERT_TRUE(cid.storage.openProject(ann.folder / "Game/Game.ridova"));
    bringStar("menu/back", "222");
    // Selected while Ann's tree does not show the second star yet, so the path can only mean hers.
    // It has to be still hers when she begins to edit below.
    ann.select({"menu/back/star"});
    cid.select({"menu/back/sky"});
    cid.project.changeTreeItemEditMode();
    cid.project.switchOffEditMode();
    ann.project.changeTreeItemEditMode();
    EXPECT_EQ(ann.project.currentItem()->sceneOrObject()->getX(), 111);
}

TEST_F(Pull, BringsNoIdThatANewItemGetsToo) {
    bob.create(TreeCommand::NewSceneInItem, "menu", "night");
    bob.addObjectRow("menu/night", "image", "moon");
    bob.addObjectRow("menu/back", "image", "star");
    // Only the files have come, and Ann has not refreshed. Her next new items must not get ids
    // that Bob's already have, or the refresh would bring two items with one id.
    pull();
    ann.create(TreeCommand::NewSceneInItem, "extras/level", "front");
    ann.addObjectRow("extras/level/front", "image", "bush");
    ann.addObjectRow("extras/level/front", "image", "rock");
    ASSERT_TRUE(ann.storage.refresher().updateProject() && ann.storage.saveProject());
    EXPECT_EQ(ann.outline(), "menu(back(sky sun(ray) star) night(moon)) extras(level(field(tree) front(bush rock)))");
    expectInEveryLayout({"moon 0", "star 0", "bush 0", "rock 0"});
}

TEST_F(Pull, LeavesEachIdToOneItemWhateverTwoClonesHaveGivenIt) {
    // The id of the new screen is a scene here, that of its scene an object, and that of its object another one.
    ann.create(TreeCommand::NewSceneInItem, "menu", "night");
    ann.addObjectRow("menu/night", "image", "star");
    ann.addObjectRow("menu/night", "image", "moon");
    bob.create(TreeCommand::NewScreen, "", "cave");
    bob.create(TreeCommand::NewSceneInItem, "cave", "hall");
    bob.addObjectRow("cave/hall", "image", "bat");
    // Makes sure of the clash. Both clones count on from the same id, so with 40 as the next one
    // 40, 41 and 42 are `night`, `star` and `moon` here, and `cave`, `hall` and `bat` there.
    ASSERT_EQ(ann.objectAt("menu/night/star").id(), bob.objectAt("cave/hall").id());
    const QString path = ann.storage.getProjectFilePath();
    const auto theirs = readXmlFile(bob.storage.getProjectFilePath());
    ann.storage.closeProject();
    pull();
    const auto merged = readXmlFile(path);
    // The list of screens is in the project file, which `pull()` leaves out. Bob's last entry, the
    // new screen, is therefore appended by hand, or nothing would lead to its files.
    ASSERT_TRUE(theirs && merged);
    (*merged)->child("folders")->append((*theirs)->child("folders")->children().back()->clone());
    ASSERT_TRUE(writeFile(path, toXml(**merged)));

    ASSERT_TRUE(ann.storage.openProject(path));
    EXPECT_TRUE(ann.prompts.said("Name: moon , ID: "));
    EXPECT_EQ(ann.outline(), "menu(back(sky sun(ray)) night(star moon)) extras(level(field(tree))) cave(hall(bat))");
    expectInEveryLayout({"star 0", "moon 0", "bat 0", "night", "hall"});
    test::TestEditor reader(TreeRig::Types::Sample, "Dot");
    ASSERT_TRUE(reader.storage.openProject(path));
    for (const auto& layout : reader.document.layouts()) {
        // Screens, scenes and objects share one range of ids, so they are counted together: a set
        // smaller than the list means that an id is there twice.
        QList<int> ids = layout->getScreenIds();
        for (const SceneObject* object : layout->allObjects())
            ids << object->id();
        EXPECT_EQ(QSet<int>(ids.begin(), ids.end()).size(), ids.size()) << layout->getName();
        EXPECT_TRUE(reader.storage.getLostScenes(layout->getName()).isEmpty());
    }
}

TEST_F(Pull, DoesWithoutWhatAColleagueHasDeletedOnlyWhenThatWasOnPurpose) {
    const QString path = ann.storage.getProjectFilePath();
    // The link puts `back` into two screens, so the message has to name both users, and its loss
    // has to clear both.
    ann.paste("menu/back", TreeCommand::PasteLinkInto, "extras/level");
    ASSERT_TRUE(ann.storage.saveProject());
    // The kind of file, the item, what the message says of its users, and the tree that is left.
    // The second case goes on from the tree of the first, where `back` is already gone.
    const std::tuple<SplitKind, QString, QString, QString> cases[] = {
        {SplitKind::Scene, "menu/back", " (used by: menu, level)", "menu extras(level(field(tree)))"},
        {SplitKind::Screen, "menu", "", "extras(level(field(tree)))"},
    };
    for (const auto& [kind, item, users, rest] : cases) {
        SCOPED_TRACE(item);
        // The id and the paths are needed once the project is closed, so they are taken while it
        // is open.
        const int id = TreeRows::ownerOf(ann.at(item))->id();
        const QString before = ann.outline();
        QStringList files;
        for (const auto& layout : ann.document.layouts())
            files << ann.storage.paths().splitFile(kind, layout->getName(), id);
        ann.storage.closeProject();
        // Moves the files away as if a copy of the folder were still under way. With the answer No
        // the project stays closed, and nothing may be written that would drop the item for good.
        for (const QString& file : files)
            ASSERT_TRUE(moveFile(file, file + ".late"));
        ann.prompts.answers = {Answer::No};
        EXPECT_FALSE(ann.storage.openProject(path));
        EXPECT_TRUE(ann.prompts.said(files.first() + users));

        for (const QString& file : files)
            ASSERT_TRUE(moveFile(file + ".late", file));
        ASSERT_TRUE(ann.storage.openProject(path));
        EXPECT_EQ(ann.outline(), before) << "the copy is complete now";
        ann.storage.closeProject();

        // Now the files are really gone, and the answer Yes accepts that.
        for (const QString& file : files)
            ASSERT_TRUE(removeFile(file));
        ann.prompts.answers = {Answer::Yes};
        ASSERT_TRUE(ann.storage.openProject(path));
        EXPECT_EQ(ann.outline(), rest);
        ann.storage.closeProject();
        ann.prompts.shown.clear();
        // Opening once more has to be silent: the loss was accepted, so no entry may still lead to
        // the missing files.
        ASSERT_TRUE(ann.storage.openProject(path));
        EXPECT_EQ(ann.outline(), rest);
        EXPECT_THAT(ann.prompts.texts(), testing::IsEmpty());
    }
}

TEST_F(Pull, LeavesTheCounterAboveAllIds) {
    // Drives Bob's ids far beyond the counter in Ann's project file, which does not come with the
    // pull.
    for (int count = 0; count < 20; ++count)
        bob.addObjectRow("menu/back", "image", "star");
    const int next = bob.storage.session().sharedNextId().value_or(0);
    pull();
    ann.storage.closeProject();
    // Ann has only closed the project, without a refresh or a save of her own. Still the counter
    // has to be where Bob's is, or her next item would get the id of one of his stars.
    const auto file = readXmlFile(ann.folder / "Game/Game.ridova");
    ASSERT_TRUE(file);
    EXPECT_EQ((*file)->child("settings")->intAttribute("uid"), next);
}

} // namespace
} // namespace tessarine::level
