/*
 * Saves, opens, copies and exports whole projects in a temporary folder and checks what is on disk
 * and in memory afterwards. A fixture builds a sample project with two layouts; a typical test
 * saves it, edits or damages the files as text, reopens it and compares objects, file snapshots
 * and the prompts shown. The fixture's storage, document, settings and prompts are shared by these
 * steps, so a reopening must follow the save whose form it is to read. Some tests drive a single
 * batch of file writes directly, and one has another process killed in the middle of a save.
 */
#include "tests/support/qt/QtTesting.h"

#include "common/files/LockHolder.h"
#include "common/formats/xml/XmlText.h"
#include "project/model/items/ObjectState.h"
#include "project/model/scans/ReferenceScans.h"
#include "project/model/special/SpecialData.h"
#include "project/settings/AppIcfOptions.h"
#include "project/storage/project/FileBatch.h"
#include "project/storage/project/ProjectReader.h"
#include "project/storage/resources/ChangeStamp.h"
#include "tests/support/files/FolderLink.h"
#include "tests/support/files/FullDisk.h"
#include "tests/support/project/TestEditor.h"
#include "tests/support/qt/OtherProcess.h"

#include <QDirIterator>
#include <QRegularExpression>
#include <json/reader.h>

namespace tessarine::level {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr char kProjectFile[] = "Game/Game.ridova";
constexpr char kLayoutFile[] = "Game/Game_L1_Global_Free.xml";

/// A project with something of everything.
class ProjectFiles : public testing::Test, public test::TestEditor {
public:
    // The order of the calls fixes the ids that later tests write out as numbers: screens menu 1
    // and level 2, scenes 3 and 4, then the button go 5 and the machine m 6. Another item added in
    // between would shift them and break the texts that those tests search for. What is built here
    // is in memory; the files on disk are still those that createProject wrote.
    ProjectFiles() : TestEditor(Types::Sample) {
        path = createProject("Game", SaveMode::OneFile, 2);
        const QString picture = QString::number(addImage("hero", {100, 50}));
        Screen& menu = addScreen("menu");
        Screen& level = addScreen("level", &addFolder("levels"));
        Scene& scene = addScene(menu, "главная <сцена>");
        // The first scene now stands on both screens, which makes it a shared one. Removing the
        // screen level therefore takes scene 4 away but leaves scene 3, on which several tests
        // count.
        level.addScene(scene);
        addScene(level, "second").setLocked(true);
        scene.changeProperty("w", "2000");
        menu.setComment("first & <only>\n\n    indented 日本語");
        sceneId = scene.id();

        SceneObject& button = addObject(scene, "button", "go",
                                        {{"res", picture}, {"scr", QString::number(level.id())}, {"curs", picture}});
        button.addProperty("nst");
        button.setHiddenInGame(true);
        button.setLocked(true);
        SceneObject& machine = addObject(button, "machine", "m");
        ObjectState& state = machine.addState();
        state.setComment("a state's comment");
        // The calls run from the inside out and give the order move, wait, move. One type on both
        // sides of another shows whether the order survives a format that groups entries by type.
        state.addProperty("move", state.addProperty("wait", state.addProperty("move")));
        addObject(scene, "text", "empty", {{"txt", ""}, {"fn", "2"}});
        // Quotes, a line break, a tab, a backslash and a character beyond 16 bits: XML and JSON
        // escape these differently, so one text tries both writers.
        addObject(scene, "text", "label", {{"txt", "line \"1\"\n\tstrøke \\ 😀"}});
        SpecialData& map = *addObject(scene, "isomap", "map").specialData();
        map.setValue(*map.add({}, "node"), "x", "7");
        SpecialData& events = *addObject(scene, "stat", "events").specialData();
        events.setValue(*events.add({}, "event"), "name", "won");
        // The level gets pack 2 in this profile; the build test looks for the same 2 as "p" of the
        // first screen listed in the pack.
        layout().setPackProfiles({{"small", {{level.id(), 2}}}});
        layout().setPreloadProfiles({{"eager", {{menu.id(), {level.id()}}}}});
    }

    // Maps full paths to contents, hidden files and subfolders included, so that two calls compare
    // a whole project at once. Files with ".user" anywhere in the path and projectID are left out,
    // so a change in them goes unnoticed here. Since the keys are full paths, snapshots of two
    // different folders are never equal unless both are empty.
    [[nodiscard]] QMap<QString, QByteArray> snapshot(const QString& project = "Game") const {
        QMap<QString, QByteArray> files;
        for (QDirIterator file(folder / project, QDir::Files | QDir::Hidden, QDirIterator::Subdirectories);
             file.hasNext();) {
            if (const QString name = file.next(); !name.contains(".user") && !name.endsWith("projectID"))
                files[name] = *readFile(name);
        }
        return files;
    }

    // Replaces each occurrence, not just the first. A failed assertion leaves this helper alone:
    // the caller runs on with the file unchanged, and later failures in the same test may merely
    // follow from that.
    void replaceIn(const QString& name, const QByteArray& before, const QByteArray& after) const {
        ASSERT_TRUE(folder.read(name).contains(before)) << before.constData();
        folder.write(name, folder.read(name).replace(before, after));
    }

    [[nodiscard]] SceneObject& object(const QString& name) const {
        // The list is kept in a member because the search returns an iterator into it; a temporary
        // list would be gone before the iterator is used. The name must exist, as the result is
        // dereferenced without a check, and of several objects with one name the first is
        // returned. Reopening a project replaces its objects, so a reference from here must not be
        // kept across it.
        return **std::ranges::find(objects = layout().allObjects(), name, &SceneObject::getName);
    }

    /// Saving in the other form changes the work mode, which opening asks about.
    bool reopen() {
        settings.setWorkMode(storage.saveMode() == SaveMode::Split ? WorkMode::MultiUser : WorkMode::SingleUser);
        return storage.openProject(path);
    }

    /// Without the mark by which it is known.
    [[nodiscard]] QByteArray viewersCopy() const {
        // The pattern takes the space before the attribute along, so that the rest can equal the
        // project file byte for byte, as several tests demand.
        return QString(folder.read("Game/project.ridova")).remove(QRegularExpression(R"( copy="[^"]*")")).toUtf8();
    }

    QString path;
    int sceneId = 0;
    mutable QVector<SceneObject*> objects;
};

TEST_F(ProjectFiles, ANewProjectHasAllItsFilesAndIsOpen) {
    // The editor reads its layouts back from XML, while JSON is written beside it; one file of
    // each kind is looked for.
    for (const char* name : {"Game.ridova", "project.ridova", "viewer.xml", "app.icf", "text.xml", "project.resproj",
                             "res/res.vova", "Game_L1_Global_Free.xml", "Game_L2_Global_Free.json"})
        EXPECT_TRUE(folder.exists(QString("Game/") + name)) << name;
    EXPECT_THAT(storage.getLayoutNames(), ElementsAre("L1_Global_Free", "L2_Global_Free"));
    EXPECT_THAT(prompts.texts(), IsEmpty());

    NewProject copy{
        folder.path(), "Sequel", {}, folder / "Game/project.resproj", {{{1, "L", 10, 10}, {1, "M"}, {1, "D"}}}};
    // With the pictures out of reach the copying of the base fails halfway. The new folder already
    // holds a .git of the user, and clearing up after the failure must leave that alone. The
    // second attempt then has to succeed although the folder exists.
    ASSERT_TRUE(QFile::rename(folder / "Game/res", folder / "Game/away"));
    folder.write("Sequel/.git/HEAD", "");
    EXPECT_FALSE(storage.createProject(copy));
    EXPECT_TRUE(folder.exists("Sequel/.git/HEAD"));
    ASSERT_TRUE(QFile::rename(folder / "Game/away", folder / "Game/res"));
    ASSERT_TRUE(storage.createProject(copy)) << "after a failed attempt";
    EXPECT_TRUE(QFileInfo::exists(storage.resources().shownImagePath(1)));
    EXPECT_TRUE(storage.resources().shownImagePath(1).startsWith(folder / "Sequel/res/"));
    EXPECT_TRUE(folder.read("Sequel/app.icf").contains("WinTitle=Sequel"));
    // One name belongs to an existing project and the other leads out of the parent folder. Both
    // are refused, and the project that was open stays open.
    for (const char* name : {"Game", "../Outside"}) {
        copy.name = name;
        EXPECT_FALSE(storage.createProject(copy)) << name;
    }
    EXPECT_EQ(storage.getProjectName(), "Sequel");

    // A colon cannot stand in a file name on Windows, so the folder gets an underscore in its
    // place while the window title keeps the name as typed.
    copy.name = "Mystery: The House";
    ASSERT_TRUE(storage.createProject(copy));
    EXPECT_TRUE(folder.read("Mystery_ The House/app.icf").contains("WinTitle=Mystery: The House"));
}

TEST_F(ProjectFiles, ANewProjectCopiesNoFolderToWhichItsChosenBaseHasALink) {
    ASSERT_TRUE(copyFolder(folder / "Game", folder / "chosen"));
    folder.write("private/letter", "mine");
    // The link stands inside the resources that are copied and points to a folder beside them.
    // Following it would put the private letter into the new project.
    const test::FolderLink link(toPath(folder / "private"), toPath(folder / "chosen/res/art"));
    ASSERT_TRUE(storage.createProject(
        {folder.path(), "Sequel", {}, folder / "chosen/project.resproj", {{{1, "L", 10, 10}, {1, "M"}, {1, "D"}}}}));
    EXPECT_TRUE(folder.exists("Sequel/res/res.vova"));
    EXPECT_FALSE(folder.exists("Sequel/res/art/letter"));
}

TEST_F(ProjectFiles, ANewProjectIsNoRepositoryOfTheMakerOfItsChosenBase) {
    folder.write("chosen/.Git/.Git.vova", "<resources/>");
    // The base is itself called .Git. A file system that ignores case takes that for .git, so a
    // copy under this name would turn the new project's folder into a repository with somebody
    // else's contents. The creation is refused as a whole.
    folder.write("chosen/project.resproj", R"(<project><bases><base nm=".Git"/></bases></project>)");
    EXPECT_FALSE(storage.createProject(
        {folder.path(), "Sequel", {}, folder / "chosen/project.resproj", {{{1, "L", 10, 10}, {1, "M"}, {1, "D"}}}}));
    EXPECT_FALSE(folder.exists("Sequel/.Git"));
}

TEST_F(ProjectFiles, OpeningGivesBackWhatWasSavedAndSavingAgainGivesTheSameBytes) {
    // Three rounds cover the change of form in both directions, from one file to split files and
    // back. The end of each round also checks that the files of the other form are gone.
    for (const SaveMode mode : {SaveMode::OneFile, SaveMode::Split, SaveMode::OneFile}) {
        // Taken before the save, since the reopening replaces the objects and what is compared
        // later must not come from the file itself.
        const PropertyList script = object("m").states()[0]->addedProperties();
        const quint64 birthmark = object("go").birthmark();
        ASSERT_TRUE(storage.saveProject(path, mode));
        const auto first = snapshot();
        ASSERT_TRUE(reopen());
        EXPECT_FALSE(document.isModified());

        EXPECT_EQ(object("label").value("txt"), "line \"1\"\n\tstrøke \\ 😀");
        EXPECT_EQ(object("empty").value("txt"), "");
        EXPECT_EQ(object("m").states()[0]->addedProperties(), script);
        EXPECT_EQ(object("m").states()[0]->getComment(), "a state's comment");
        EXPECT_EQ(object("map").specialData()->value({{"node", 0}}, "x"), "7");
        EXPECT_EQ(object("events").specialData()->value({{"event", 0}}, "name"), "won");
        EXPECT_TRUE(object("go").isHiddenInGame() && object("go").isLocked());
        // The pivot is in the middle of the picture: hero is 100 wide, which gives 50. The width
        // is read from the resources, so this also shows that they were found.
        EXPECT_EQ(object("go").getPivotX(), 50);
        EXPECT_EQ(object("go").birthmark(), birthmark);
        EXPECT_TRUE(layout().getSceneById(sceneId)->isShared());
        // Two line breaks went in and one comes out: the blank line is dropped, while the four
        // spaces of the indent stay.
        EXPECT_EQ(layout().getScreens()[0]->getComment(), "first & <only>\n    indented 日本語");
        EXPECT_THAT(layout().getPackProfileNames(), ElementsAre("small"));
        EXPECT_EQ(document.folderTree().folders()[0]->screenIds().size(), 1);

        // A split save skips scenes that have not changed. Marking them all as modified forces
        // them to be written again, without which the equal bytes below would prove nothing.
        for (const auto& each : document.layouts()) {
            for (Scene* scene : each->getScenes())
                scene->setProjectModified();
        }
        ASSERT_TRUE(storage.saveProject());
        EXPECT_EQ(snapshot(), first);
        EXPECT_EQ(folder.exists(kLayoutFile), mode == SaveMode::OneFile);
        EXPECT_EQ(folder.exists("Game/scenes_L1_Global_Free"), mode == SaveMode::Split);
    }
    EXPECT_THAT(prompts.texts(), IsEmpty());
}

TEST_F(ProjectFiles, AProjectOpenedByItsNameInAnotherCaseKeepsTheNamesOfItsFiles) {
    // Layout files begin with the project's name. Had the name been taken as it was typed here,
    // the save would have named GAME_L1_Global_Free.xml in the project file.
    ASSERT_TRUE(storage.openProject(folder / "Game/GAME.ridova"));
    ASSERT_TRUE(storage.saveProject());
    EXPECT_TRUE(folder.read("Game/Game.ridova").contains(R"(file="Game_L1_Global_Free.xml")"));
}

TEST_F(ProjectFiles, WhatThisVersionDoesNotKnowIsWrittenBack) {
    ASSERT_TRUE(storage.saveProject());
    // Each pair plants an attribute or element that the reader does not know at another level: an
    // object, a step of a script, a child of an object, a screen, special data and the layout. The
    // two replacements after the loop do the same for a folder and the project itself.
    const QList<std::pair<QByteArray, QByteArray>> inLayout{
        {R"(nm="go")", R"(nm="go" glow="3")"},
        {R"(<wait tm="100"/>)", R"(<wait tm="100" soft="b"/><warp to="1"><via p="2"/></warp>)"},
        {R"(<nst )", R"(<halo r="4"/><nst )"},
        {R"(nm="menu")", R"(nm="menu" music="9")"},
        {"<node ", R"(<node cost="5" )"},
        {"<cursors ", R"(<credits by="us"/><cursors )"}};
    for (const auto& [before, after] : inLayout)
        replaceIn(kLayoutFile, before, after);
    replaceIn(kProjectFile, R"(nm="levels")", R"(nm="levels" colour="red")");
    replaceIn(kProjectFile, "<layouts>", R"(<cloud on="1"/><layouts>)");

    // The first round reads the edited single file and writes split files, the second goes back.
    // What is unknown must therefore survive both readers and both writers.
    for (const SaveMode mode : {SaveMode::Split, SaveMode::OneFile}) {
        ASSERT_TRUE(reopen());
        ASSERT_TRUE(storage.saveProject(path, mode));
    }
    // Collapsing white space to single spaces makes the search independent of indentation. The
    // long text below then also proves the order: the unknown warp still stands between wait and
    // the second move.
    const QByteArray saved = folder.read(kLayoutFile).simplified() + folder.read(kProjectFile);
    for (const char* kept :
         {R"(glow="3")", R"(<wait tm="100" soft="b"/> <warp to="1"> <via p="2"/> </warp> <move)", R"(<halo r="4"/>)",
          R"(music="9")", R"(cost="5")", R"(<credits by="us"/>)", R"(colour="red")", R"(<cloud on="1"/>)"})
        EXPECT_TRUE(saved.contains(kept)) << kept;
}

TEST_F(ProjectFiles, ALinkTellsWhatItMeansWhereItStands) {
    ObjectState& state = *object("m").states()[0];
    SpecialData& events = *object("events").specialData();
    QStringList ids;
    for (const char* name : {"lamp", "cat"}) {
        ids << QString::number(addObject(*layout().getSceneById(sceneId), "image", name).id());
        state.changeAddedProperty(state.addProperty("set") + 1, ids.last());
        // The new event goes to position 0, so the cat, added last, comes before the lamp. That is
        // the order expected at the end.
        events.setValue(*events.add({}, "event", 0), "obj", ids.last());
    }
    ASSERT_TRUE(storage.saveProject());
    for (const QString& id : std::as_const(ids)) {
        // A link carries the target's birthmark beside the id, and the part after the colon
        // repeats that id. Two matches are expected for each object, one in the machine's state
        // and one in the statistics.
        const QRegularExpression link(QString(R"(<(set|event) [^>]*obj="%1" linkedBirthmarks="\w+:%1"/>)").arg(id));
        EXPECT_EQ(QString(folder.read(kLayoutFile)).count(link), 2);
    }
    ASSERT_TRUE(saveExportProjectType0(document, layout(), folder.path(), {"imgs", "text", "texts"}));
    EXPECT_FALSE(folder.read("layout.json").contains("linkedBirthmarks"));
    // Two clones have given the objects one id, and each has its link in the same machine and the same statistics.
    for (const QString& name : {QString(kLayoutFile), QString(kLayoutFile).replace("L1", "L2")}) {
        // The three forms are the object's own id, the id in links and the one after the colon of
        // a birthmark. After this the cat and the lamp share an id throughout the file, and only
        // the part of the birthmark before the colon tells them apart. Each link must find its own
        // object by that.
        for (const char* form : {"<obj id=\"%1\"", "obj=\"%1\"", ":%1\""})
            replaceIn(name, QString(form).arg(ids[1]).toUtf8(), QString(form).arg(ids[0]).toUtf8());
    }
    ASSERT_TRUE(reopen());
    for (const auto& each : document.layouts()) {
        for (const char* holder : {"m", "events"}) {
            QList<int> linked;
            getObjectIds(*each->findTwin(object(holder)), linked);
            QStringList names;
            for (const int id : std::as_const(linked))
                names << each->findObject(id)->getName();
            EXPECT_THAT(names, ElementsAre("cat", "lamp")) << holder;
        }
    }
}

TEST_F(ProjectFiles, ACopyMadeByAVersionThatKnowsNoBirthmarksHasNone) {
    // A birthmark is a hexadecimal number, a colon and the id of the object that it was given to.
    // Here 70 equals the object's id, so 0x100000046 is accepted. In the next line the object is
    // 71 but the mark still says 70: it was carried over by copying, so it is ignored and the
    // object's own id, 71, serves instead.
    const auto original = parseXml(R"(<obj id="70" type="image" birthmark="100000046:70"/>)");
    const auto copy = parseXml(R"(<obj id="71" type="image" birthmark="100000046:70"/>)");
    ASSERT_TRUE(original && copy);
    ElementReader reader(document.context());
    EXPECT_EQ(reader.readObject(*original)->birthmark(), 0x100000046U);
    EXPECT_EQ(reader.readObject(*copy)->birthmark(), 71U);
}

TEST_F(ProjectFiles, AScreenListsWhatTheViewerLoadsForIt) {
    const int shared = addImage("pointer", {8, 8});
    // This object stands on another screen, global, yet its picture 2 must be listed for the menu
    // beside the menu's own picture 1.
    addObject(addScene(addScreen("global"), "settings"), "options", "options", {{"res", QString::number(shared)}});
    ASSERT_TRUE(storage.saveProject(path, SaveMode::Split));
    // Birthmarks are cut out so that the rest can be compared as one fixed text. In that text, the
    // 2 in nextscr is the level, to which the button go leads.
    const QRegularExpression birthmark(R"( birthmark="\w+:\d+")");
    EXPECT_EQ(QString(folder.read("Game/screens_L1_Global_Free/1.screen")).remove(birthmark).toStdString(),
              R"(<?xml version="1.0" encoding="UTF-8" standalone="no"?>
<screen id="1" nm="menu" w="1024" h="768" gl="0" packId="0">
    <com>
            first &amp; &lt;only&gt;
                indented 日本語
    </com>
    <stg id="3"/>
    <nextscr ids="" idsOff="2"/>
    <images ids="1,2"/>
    <fonts ids="2"/>
</screen>)");
}

TEST_F(ProjectFiles, ABuildGetsTypedJsonWithoutWhatIsForTheEditor) {
    // The 7 and 8 handed over at the end must come back as "fids" of the first screen's images.
    ASSERT_TRUE(saveExportProjectType0(document, layout(), folder.path(), {"imgs", "text", "texts"}, {{1, {7, 8}}}));
    EXPECT_TRUE(folder.read("project.ridova").contains(R"(file="layout.json")"));
    EXPECT_FALSE(folder.exists("layout.xml"));
    const QByteArray text = folder.read("layout.json");
    Json::Value root;
    ASSERT_TRUE(Json::Reader().parse(text.toStdString(), root)) << text.constData();
    // Comments, locks and birthmarks serve the editor alone and must not reach the game.
    EXPECT_FALSE(text.contains("_com") || text.contains("lock") || text.contains("birthmark"));

    const Json::Value& stored = root["_layout"][0];
    const Json::Value& children = stored["_stages"][0]["_stg"][0]["_obj"];
    EXPECT_EQ(children[0]["w"].type(), Json::realValue);
    EXPECT_EQ(children[0]["res"], 1);
    EXPECT_EQ(children[0]["vis"], 0);
    EXPECT_EQ(children[0]["_nst"][0]["obj"], "") << "an empty reference must not become object 0";
    // The text keeps its XML escapes inside the JSON string: the quotes become &quot;, the line
    // break &#10; and the tab &#9;. The backslash is left to JSON and reads back as a single one.
    EXPECT_EQ(children[2]["txt"], "line &quot;1&quot;&#10;&#9;strøke \\ 😀");
    const Json::Value& state = children[0]["_obj"][0]["_st"][0];
    // JSON groups the steps by type, which loses their order, so each carries its position. Of
    // move, wait, move the wait has 1 and the second move has 2.
    EXPECT_EQ(state["_wait"][0]["ord"], 1);
    EXPECT_EQ(state["_move"][1]["ord"], 2);
    EXPECT_EQ(stored["_screens"][0]["_scr"][0]["_images"][0]["fids"], "7,8");
    EXPECT_EQ(stored["_cursors"][0]["ids"], "1");
    EXPECT_EQ(stored["_packs"][0]["_pack"][0]["_scr"][0]["p"], 2);

    const Status failed = saveExportProjectType0(document, layout(), folder / "missing", {"imgs"});
    EXPECT_THAT(failed.reason(), testing::StartsWith("Project file has not been created."));
}

TEST_F(ProjectFiles, ABadFileIsNamedAndNeitherItNorTheOpenProjectChanges) {
    using Damage = std::function<QByteArray(QByteArray)>;
    // An empty result stands for a missing file: expectRefused deletes the file when the damage
    // leaves nothing of it.
    const Damage remove = [](const QByteArray&) { return QByteArray(); };
    const Damage cutOff = [](const QByteArray& text) { return text.left(text.size() / 2); };
    // Well-formed XML with the wrong root, which a mere check of the syntax would let through.
    const Damage foreign = [](const QByteArray&) { return QByteArray("<html/>"); };
    const auto replace = [](const char* before, const char* after) -> Damage {
        return [=](QByteArray text) { return text.replace(before, after); };
    };
    // A second editor with an unsaved project of its own does the opening. Its name, screen,
    // modified state and picture width show afterwards whether the failed attempt has disturbed
    // anything.
    TestEditor other(Types::Sample, "Bob");
    other.createProject("Other");
    const int width = 33;
    const int image = other.addImage("own", {width, 1});
    other.addScreen("unsaved");

    const auto expectRefused = [&](const QString& name, const Damage& damage) {
        const QByteArray whole = folder.read(name);
        ASSERT_FALSE(whole.isEmpty()) << name;
        folder.write(name, damage(whole));
        if (damage(whole).isEmpty())
            QFile::remove(folder / name);
        // Taken after the damage, so that the comparison shows that the refused opening neither
        // repaired nor removed anything. The whole text is written back at the end, which lets the
        // next damage start from a good project.
        const auto damaged = snapshot();
        other.prompts.shown.clear();
        EXPECT_FALSE(other.storage.openProject(path)) << name;
        EXPECT_TRUE(other.prompts.said(QFileInfo(name).fileName())) << name << ": " << other.prompts.texts().join('|');
        EXPECT_EQ(snapshot(), damaged);
        EXPECT_EQ(other.storage.getProjectName(), "Other");
        EXPECT_TRUE(other.document.isModified() && other.layout().getScreens().size() == 1);
        EXPECT_EQ(other.document.context().resources().imageGeometry(image)->width, width);
        folder.write(name, whole);
    };
    const auto expectAllRefused = [&](const QStringList& names) {
        for (const QString& name : names) {
            for (const Damage& damage : {remove, cutOff, foreign})
                expectRefused(name, damage);
        }
    };

    ASSERT_TRUE(storage.saveProject());
    expectAllRefused({kProjectFile, kLayoutFile, "Game/Game_L2_Global_Free.xml", "Game/res/res.vova", "Game/text.xml"});
    // From here the XML is intact but its values are not acceptable: a far higher editor version,
    // another project type, and a layout file and a layout name that lead out of the project's
    // folder.
    expectRefused(kProjectFile, replace(R"(editorVer="161")", R"(editorVer="999")"));
    expectRefused(kProjectFile, replace(R"(type="0")", R"(type="2")"));
    expectRefused(kProjectFile, replace(R"(file="Game_L1)", R"(file="../Game_L1)"));
    expectRefused(kProjectFile, replace(R"(nm="L1)", R"(nm="../L1)"));

    // Just one layout is left before the split, so the screen and scene files damaged below belong
    // to the first. The deleted layout's file must go with the same save.
    document.deleteLayout(document.layoutAt(1));
    ASSERT_TRUE(storage.saveProject(path, SaveMode::Split));
    EXPECT_FALSE(folder.exists("Game/Game_L2_Global_Free.xml"));
    expectAllRefused({"Game/screens_L1_Global_Free/2.screen", "Game/scenes_L1_Global_Free/3.scene"});
}

TEST_F(ProjectFiles, AFailedSaveLeavesEveryFileAsItWas) {
    ASSERT_TRUE(storage.saveProject());
    const auto before = snapshot();
    // The text is twice as long as the 10,000 that the disk below lets through, so whichever file
    // holds the label cannot be completed: the layout file in one form, the scene file in the
    // other.
    object("label").changeProperty("txt", QString(20'000, 'x'));
    for (const SaveMode mode : {SaveMode::OneFile, SaveMode::Split}) {
        const test::FullDisk disk(10'000);
        EXPECT_FALSE(storage.saveProject(path, mode));
    }
    EXPECT_TRUE(prompts.said("Layout file has not been created.") && prompts.said("Scene file has not been created."));

    // The layouts are written by the time that the project file fails.
    QFile::setPermissions(path, QFile::ReadOwner);
    EXPECT_FALSE(storage.saveProject());
    EXPECT_FALSE(storage.saveProject(path, SaveMode::Split));
    // One comparison covers all four failed saves. The modified state and the save mode must not
    // have moved either, or the next plain save would use a form that never reached the disk.
    EXPECT_EQ(snapshot(), before);
    EXPECT_TRUE(document.isModified());
    EXPECT_EQ(storage.saveMode(), SaveMode::OneFile);
}

TEST_F(ProjectFiles, AProjectIsNotMadeAnewWhereItsDiskWasConnected) {
    // The rename plays a disk that has been taken away. Saving must not create the folder again in
    // its place, and once the folder is back the same save succeeds, so the refusal leaves no
    // lasting state behind.
    ASSERT_TRUE(storage.saveProject() && QDir().rename(folder / "Game", folder / "OnTheDisk"));
    EXPECT_FALSE(storage.saveProject());
    EXPECT_TRUE(prompts.said("Nothing was saved."));
    EXPECT_FALSE(folder.exists("Game"));
    ASSERT_TRUE(QDir().rename(folder / "OnTheDisk", folder / "Game"));
    EXPECT_TRUE(storage.saveProject());
}

TEST_F(ProjectFiles, ABatchThatCannotBeTakenBackKeepsWhatItsLaterFilesName) {
    const QString screen = folder.write("Game/1.screen", "no scenes");
    FileBatch batch(storage.context());
    // The scene is written before the screen that names it. This order matters for taking back as
    // well, which has to stop where a later file cannot be restored.
    ASSERT_TRUE(batch.write(folder / "Game/2.scene", "new", kSceneFileMessages));
    ASSERT_TRUE(batch.write(screen, "shows scene 2", kScreenFileMessages));
    // Now the screen cannot get its former text back and goes on naming scene 2. Removing that
    // scene would leave a screen that points at nothing, so it stays, and the user is told once.
    QFile::setPermissions(screen, QFile::ReadOwner);
    batch.restore();
    EXPECT_EQ(prompts.shown.size(), 1);
    EXPECT_EQ(folder.read("Game/1.screen"), "shows scene 2");
    EXPECT_TRUE(folder.exists("Game/2.scene"));
}

TEST_F(ProjectFiles, AFailedSaveTakesBackOnlyItsOwnFiles) {
    const QString layoutFile = folder.write("Game/Game_L.xml", "former");
    FileBatch batch(storage.context());
    ASSERT_TRUE(batch.write(layoutFile, "new", kLayoutFileMessages));
    // The file no longer holds what the batch wrote. Taking back compares with that, and so leaves
    // the colleague's text instead of putting "former" over it.
    ASSERT_TRUE(writeFile(layoutFile, "a colleague's"));
    batch.restore();
    EXPECT_EQ(folder.read("Game/Game_L.xml"), "a colleague's");
}

TEST_F(ProjectFiles, ASaveThatIsOvertakenWhileTheDiskHangsTakesBackWhatItWrote) {
    std::vector<KnownFile> files;
    for (const char* name : {"Game/Game_A.xml", "Game/Game_B.xml", "Game/Game.ridova"})
        files.push_back(KnownFile::of(folder.write(name, "former")));
    // The lock belongs to the project file, the last of the three, and the batch is told how all
    // three looked at the start. It can thus notice when somebody else has changed one of them
    // meanwhile.
    SaveLock lock(toPath(files.back().path));
    FileBatch batch(storage.context());
    batch.keepTo(lock, files);
    ASSERT_TRUE(batch.write(files[0].path, "new", kLayoutFileMessages));
    // This writer runs while the batch is busy with the second file. In it a colleague removes the
    // lock, as one does with a lock that seems abandoned, and saves the project file. The batch
    // must notice this before it counts its own file as written, and then put both layouts back.
    const TextWriter writeSlowly = [&](const TextSink& sink) {
        const std::filesystem::path lockFile = toPath(folder / "Game/.saving-lock-Game.ridova");
        EXPECT_TRUE(removeLockOf(lockHolder(lockFile).value_or(LockHolder()), lockFile));
        folder.write("Game/Game.ridova", "a colleague's");
        sink("new");
    };
    EXPECT_FALSE(batch.write(files[1].path, writeSlowly, kLayoutFileMessages));
    batch.restore();
    for (const int layout : {0, 1})
        EXPECT_EQ(readFile(files[layout].path).valueOr({}), "former");
    EXPECT_TRUE(prompts.shown.back().informativeText.contains("changed Game.ridova"));
}

TEST_F(ProjectFiles, ACopyForANewLayoutNeverTakesThePlaceOfAColleaguesFile) {
    const QString scene = folder / "Game/2.scene";
    FileBatch batch(storage.context());
    ASSERT_TRUE(batch.writeCopy(scene, "copy", kSceneFileMessages));
    ASSERT_TRUE(writeFile(scene, "a colleague's"));
    // Nothing is taken back, as the file is the colleague's by now. The second writeCopy still
    // succeeds without writing: a copy is wanted only where no file exists, and writtenVersion
    // then reports none of the batch's own.
    batch.restore();
    EXPECT_TRUE(batch.writeCopy(scene, "copy", kSceneFileMessages));
    EXPECT_EQ(folder.read("Game/2.scene"), "a colleague's");
    EXPECT_FALSE(batch.writtenVersion(scene).exists());
}

TEST_F(ProjectFiles, AnObjectOfAnUnknownTypeOpensButStopsTheSave) {
    ASSERT_TRUE(storage.saveProject());
    replaceIn(kLayoutFile, R"(type="machine")", R"(type="robot")");
    const auto before = snapshot();
    ASSERT_TRUE(reopen());
    // The object is kept under a type of its own for errors, while its text still says robot. The
    // project can thus be looked at, but a save is refused and names the object, so the file on
    // disk stays as it was.
    EXPECT_EQ(object("m").type(), kErrorObjectType);
    EXPECT_TRUE(splitFileText(*layout().getSceneById(sceneId)).contains(R"(type="robot")"));
    EXPECT_FALSE(storage.saveProject());
    EXPECT_TRUE(prompts.said("Corrupt objects list:\nL1_Global_Free: m (id="));
    EXPECT_EQ(snapshot(), before);
}

TEST_F(ProjectFiles, AScreenThatALargerLayoutLacksComesToItsMiddle) {
    Layout& large =
        document.addLayout(std::make_unique<Layout>(document.context(), "Large", LayoutVariant{3, 1, 1, 2048, 1536}));
    adoptMissingScreens(document.layouts(), document.folderTree().getScreenIDs());
    ASSERT_NE(large.getSceneById(sceneId), nullptr);
    // The missing screens come over centred. With a layout 1024 wide the scene moves by (2048 -
    // 1024) / 2 = 512.
    EXPECT_EQ(large.getSceneById(sceneId)->getX() - layout().getSceneById(sceneId)->getX(),
              (large.width() - layout().width()) / 2);
}

TEST_F(ProjectFiles, RepeatedIdsAreReportedAndLoseNothing) {
    ASSERT_TRUE(storage.saveProject());
    replaceIn(kLayoutFile, "</stages>",
              R"(<stg id="3" nm="twin"><obj id="5" type="image" nm="copy"/></stg><stg id="90"/></stages>)");
    // The machine now has the button's id, 5. Together with the inserted text, id 5 occurs three
    // times in this layout and scene 3 twice.
    replaceIn(kLayoutFile, R"(<obj id="6")", R"(<obj id="5")");
    ASSERT_TRUE(reopen());
    EXPECT_TRUE(prompts.said("Layout: L1_Global_Free\nName: m , ID: 5\nName: go , ID: 5\nName: twin , ID: 3\n"));
    EXPECT_TRUE(storage.getDuplicateIds("L1_Global_Free").contains({"copy", 5})) << "inside the repeated scene";
    QStringList lost;
    // The twin and the nameless scene 90 stand on no screen. They are listed as lost rather than
    // dropped.
    for (const Scene* scene : storage.getLostScenes("L1_Global_Free"))
        lost << scene->getName();
    EXPECT_THAT(lost, ElementsAre("scene", "twin"));
    // Three items need a new id: one of go and m, the twin, and the copy inside it. The highest id
    // in the file is 90, so they take 91 to 93 and the next is 94.
    EXPECT_EQ(document.nextId(), 94);
}

TEST_F(ProjectFiles, ScreensKeepTheirOwnScenesAfterAMerge) {
    // Returns the text of a scene and of a screen as one clone would have saved them. Scene 60
    // exists in each clone with another birthmark, and the screen names the one it means by that
    // birthmark. It also shows the shared scene 3, which has none here.
    const auto itemsOf = [](const char* clone, int screenId) {
        return std::pair(
            QString(R"(<stg id="60" nm="scene of %1" birthmark="%1:60"/>)").arg(clone),
            QString(R"(<scr id="%2" nm="%1" birthmark="%1:%2"><stg id="60" birthmark="%1:60"/><stg id="3"/></scr>)")
                .arg(clone)
                .arg(screenId));
    };
    // Two clones have also given their screens one id.
    const auto a = itemsOf("a", 50), b = itemsOf("b", 50), c = itemsOf("c", 51);
    // Folders of the tree may have put the screens into another order than the scenes.
    for (const QString& screens : {a.second + b.second + c.second, c.second + b.second + a.second}) {
        ASSERT_TRUE(storage.saveProject(path, SaveMode::OneFile));
        replaceIn(kLayoutFile, "</stages>", (a.first + b.first + c.first + "</stages>").toUtf8());
        replaceIn(kLayoutFile, "</screens>", (screens + "</screens>").toUtf8());
        // The second layout comes from a single clone.
        const char* secondFile = "Game/Game_L2_Global_Free.xml";
        replaceIn(secondFile, "</stages>", (b.first + "</stages>").toUtf8());
        replaceIn(secondFile, "</screens>", (b.second + "</screens>").toUtf8());
        ASSERT_TRUE(reopen());
        // Ids were given out while opening, so the document differs from its files and must ask to
        // be saved.
        EXPECT_TRUE(document.isModified());
        QList<QStringList> shown;
        for (const auto& each : document.layouts()) {
            shown.append(QStringList());
            // The first two screens are the fixture's menu and level; what follows came from the
            // clones.
            for (const Screen* screen : each->getScreens().mid(2)) {
                shown.last() << screen->getName();
                for (const Scene* scene : screen->getScenes())
                    shown.last().last() += ", " + scene->getName();
            }
        }
        // The second file held clone b alone, yet both layouts must end with the same screens in
        // the same order. Only after this comparison is the list sorted, since the two rounds
        // bring the screens in different orders.
        EXPECT_EQ(shown[0], shown[1]);
        shown[0].sort();
        EXPECT_THAT(shown[0], ElementsAre("a, scene of a, главная <сцена>", "b, scene of b, главная <сцена>",
                                          "c, scene of c, главная <сцена>"));
        // Takes the merged screens out again, so that the second round starts from the fixture's
        // two.
        for (Screen* screen : layout().getScreens().mid(2))
            layout().removeScreen(*screen);
    }
}

TEST_F(ProjectFiles, WhatRepeatsAnIdInEachLayoutGetsTheSameNewOneInAll) {
    ASSERT_TRUE(storage.saveProject());
    for (const char* file : {kLayoutFile, "Game/Game_L2_Global_Free.xml"}) {
        replaceIn(file, "</stages>", R"(<stg id="3" nm="twin"/><stg id="3" nm="third"/></stages>)");
        replaceIn(file, "</screens>", R"(<scr id="1" nm="again"><stg id="3"/></scr></screens>)");
    }
    ASSERT_TRUE(reopen());
    // Scenes 3 and 4 are joined by the twin and the third, which makes four, and screens 1 and 2
    // by one more. The lists of both layouts must be equal, because an item is the same one across
    // layouts by its id.
    EXPECT_EQ(layout().getSceneIds().size(), 4);
    EXPECT_EQ(document.layoutAt(1)->getSceneIds(), layout().getSceneIds());
    EXPECT_EQ(layout().getScreenIds().size(), 3);
    EXPECT_EQ(document.layoutAt(1)->getScreenIds(), layout().getScreenIds());
}

TEST_F(ProjectFiles, ARepeatedSceneForWhichNoIdIsLeftIsRefusedAndNotDropped) {
    ASSERT_TRUE(storage.saveProject());
    // 2147483647 is the largest 32-bit int. New ids are counted up from the highest in use, so
    // none is left for the second scene 3. Opening fails instead of losing it.
    replaceIn(kLayoutFile, "</stages>", R"(<stg id="2147483646"/><stg id="2147483647"/><stg id="3"/></stages>)");
    EXPECT_FALSE(reopen());
}

TEST_F(ProjectFiles, ASplitSaveWritesOnlyWhatHasChangedAndDeletesWhatIsGone) {
    ASSERT_TRUE(storage.saveProject(path, SaveMode::Split));
    const QString other = folder / "Game/scenes_L1_Global_Free/4.scene";
    // The time of a file that the change does not concern. It must stay the same, which shows that
    // the second save did not write that file at all.
    const QDateTime time = fileTimeOf(other);
    object("go").setX(12);
    ASSERT_TRUE(storage.saveProject());
    EXPECT_EQ(fileTimeOf(other), time);
    // The button was moved in the first layout, but the second layout's file must hold the new x
    // as well.
    for (const char* scene : {"Game/scenes_L1_Global_Free/3.scene", "Game/scenes_L2_Global_Free/3.scene"})
        EXPECT_TRUE(folder.read(scene).contains(R"(x="12")")) << scene;

    // Screen 2 takes scene 4 with it, as no other screen shows that scene. Scene 3 also stands on
    // the menu and remains. The files of both layouts have to go.
    layout().removeScreen(*layout().getScreenById(2));
    ASSERT_TRUE(storage.saveProject());
    EXPECT_FALSE(QFileInfo::exists(other) || folder.exists("Game/screens_L2_Global_Free/2.screen"));
    EXPECT_TRUE(reopen());
    EXPECT_THAT(layout().getSceneIds(), ElementsAre(sceneId));
}

TEST_F(ProjectFiles, SplittingAgainBringsNoDeletedSceneBack) {
    ASSERT_TRUE(storage.saveProject(path, SaveMode::Split));
    // The split files are left on disk on purpose. The screen is then deleted in the single-file
    // form, so 4.scene is out of date when the project is split again and must not find its way
    // back in.
    ASSERT_TRUE(storage.saveProject(path, SaveMode::OneFile, {.removeOld = false}));
    layout().removeScreen(*layout().getScreenById(2));
    ASSERT_TRUE(storage.saveProject());
    ASSERT_TRUE(storage.saveProject(path, SaveMode::Split));
    ASSERT_TRUE(reopen());
    EXPECT_THAT(layout().getSceneIds(), ElementsAre(sceneId));
}

TEST_F(ProjectFiles, ACopyInTheSameFolderLeavesTheOriginalItsScreensAndScenes) {
    const QString copy = folder / "Game/Copy.ridova";
    for (const SaveMode mode : {SaveMode::OneFile, SaveMode::Split}) {
        ASSERT_TRUE(storage.saveProject(path, SaveMode::Split));
        // Saving into a folder that another project uses is asked about, and the answer lets it go
        // on.
        prompts.answers = {Answer::Yes};
        ASSERT_TRUE(storage.saveProject(copy, mode, {.removeOld = false}));
        if (mode == SaveMode::OneFile)
            document.deleteLayout(document.layoutAt(1));
        // The copy has the same layout names, so its split files would lie in the original's
        // folders. Clearing up after the copy, here and after its deleted layout, must spare the
        // files that the original still names.
        ASSERT_TRUE(storage.saveProject(copy, SaveMode::OneFile));
        settings.setWorkMode(WorkMode::MultiUser);
        ASSERT_TRUE(storage.openProject(path)) << prompts.texts().join('\n');
        for (const auto& each : document.layouts())
            EXPECT_EQ(each->getSceneIds().size(), 2);
        EXPECT_EQ(document.layouts().size(), 2U);
    }
}

TEST_F(ProjectFiles, AnotherOfTheFolderKeepsItsScenesWhileAMergeConflictOrASaveCutShortMakesItUnreadable) {
    // The first name is a project file with a merge conflict, the second one that a save had put
    // aside when it was cut short. Neither can tell which scenes it uses, so the split files are
    // kept although this project no longer needs them.
    for (const char* name : {"Game/Other.ridova", "Game/Other.ridova.replaced"}) {
        ASSERT_TRUE(storage.saveProject(path, SaveMode::Split));
        const QString other = folder.write(name, "<<<<<<< mine");
        ASSERT_TRUE(storage.saveProject(path, SaveMode::OneFile));
        EXPECT_TRUE(folder.exists("Game/scenes_L1_Global_Free/3.scene")) << name;
        QFile::remove(other);
    }
}

const test::OtherProcess::Part saveUntilKilled("save until killed", [](const QStringList& arguments) {
    // The label's text is made twice this long, 100,000 characters, so the limit is passed in the
    // middle of the file that holds it. That ends the process with a file half written.
    constexpr int kDeadlySize = 50'000;
    test::TestEditor editor(test::TestEditor::Types::Sample);
    // The process knows nothing of the test's save mode. A projectID beside the project file
    // belongs to the split form, and the work mode must fit before opening, or the opening would
    // end in a question.
    const bool isSplit = QFileInfo::exists(QFileInfo(arguments[0]).path() + "/projectID");
    editor.settings.setWorkMode(isSplit ? WorkMode::MultiUser : WorkMode::SingleUser);
    if (editor.storage.openProject(arguments[0])) {
        const QVector<SceneObject*> objects = editor.layout().allObjects();
        (*std::ranges::find(objects, "label", &SceneObject::getName))
            ->changeProperty("txt", QString(2 * kDeadlySize, 'x'));
        const test::FullDisk disk(kDeadlySize, test::FullDisk::Effect::Kill);
        static_cast<void>(editor.storage.saveProject());
    }
    return std::shared_ptr<void>();
});

TEST_F(ProjectFiles, AProcessKilledInTheMiddleOfAFileLeavesAProjectThatOpens) {
    for (const SaveMode mode : {SaveMode::OneFile, SaveMode::Split}) {
        ASSERT_TRUE(storage.saveProject(path, mode));
        // Runs the part above in a process of its own. If the save got through without being
        // killed, the test would prove nothing, hence the check that it died.
        EXPECT_EQ(test::OtherProcess(saveUntilKilled, {path}).await(), test::OtherProcess::Outcome::Died);

        ASSERT_TRUE(reopen());
        // The label still has its former text, so none of the long one has come into the project.
        EXPECT_TRUE(object("label").value("txt").startsWith("line"));
        // Despite the locks that the dead process held.
        object("label").setX(object("label").getX() + 1);
        EXPECT_TRUE(storage.saveProject());
    }
    EXPECT_THAT(prompts.texts(), IsEmpty());
}

TEST_F(ProjectFiles, ThatASaveHasTakenAwayAndNotYetReplacedComeBack) {
    const QMap<QString, QByteArray> before = snapshot();
    // This is the moment in a save when the old file has been moved away and the new one is not
    // yet in place. Opening has to take the old ones back under their names.
    for (const char* name : {kProjectFile, kLayoutFile, "Game/app.icf", "Game/text.xml"})
        ASSERT_TRUE(moveFile(folder / name, folder / (QString(name) + ".replaced"))) << name;
    ASSERT_TRUE(storage.openProject(path)) << prompts.texts().join('\n');
    // app.icf has a reader of its own, which is called so that this file too is read before the
    // snapshots are compared.
    AppIcfOptions().readEditorOptions(storage.getProjectDir(), "Game");
    EXPECT_EQ(snapshot(), before);
}

TEST_F(ProjectFiles, TheBackupBesideAFileHoldsItsEarlierContent) {
    settings.editor.bakSaveMode = BackupMode::BesideFile;
    // Read before the save: it is the file from the project's creation, without the screens that
    // the fixture has since added in memory.
    const QByteArray earlier = folder.read(kLayoutFile);
    ASSERT_TRUE(storage.saveProject());
    EXPECT_EQ(folder.read(QString(kLayoutFile) + ".bak"), earlier);
}

TEST(DeletedLayout, GoesToTheBackups) {
    for (const SaveMode mode : {SaveMode::OneFile, SaveMode::Split}) {
        test::TestEditor ann(test::TestEditor::Types::Sample);
        ann.settings.editor.bakSaveMode = BackupMode::ChosenFolder;
        ann.settings.editor.bakSaveDir = ann.folder / "backups";
        ann.createProject("Game", mode, 2);
        const Scene& scene = ann.addScene(ann.addScreen("menu"), "field");
        ASSERT_TRUE(ann.storage.saveProject());
        const QString name = ann.document.layoutAt(1)->getName();
        const ProjectPaths& paths = ann.storage.paths();
        // A deleted layout loses one file in the single-file form and a folder of scenes in the
        // split form, so one scene stands for the latter. An item has the same id in each layout,
        // which is why the scene's id also names the file of the second.
        const QString file = mode == SaveMode::OneFile ? paths.file(paths.layoutFileName(name))
                                                       : paths.splitFile(SplitKind::Scene, name, scene.id());
        const QByteArray last = readFile(file).valueOr({});
        ann.document.deleteLayout(ann.document.layoutAt(1));
        ASSERT_TRUE(ann.storage.saveProject());
        EXPECT_FALSE(QFileInfo::exists(file));
        QList<QByteArray> backups;
        for (const QFileInfo& backup : QDir(ann.folder / "backups/Game").entryInfoList(QDir::Files))
            backups << readFile(backup.filePath()).valueOr({});
        EXPECT_TRUE(!last.isEmpty() && backups.contains(last)) << file;
    }
}

TEST_F(ProjectFiles, NoLinkOfAProjectLeadsItsEditorAstray) {
    const QByteArray project = folder.read(kProjectFile);
    const auto linkOutside = [&](const QString& name) {
        // The target lies outside the project's folder but holds a valid project, so a refusal
        // cannot come from its contents.
        folder.write("keys", project);
        ASSERT_TRUE(QFile::remove(folder / name) && QFile::link(folder / "keys", folder / name));
    };
    linkOutside(kProjectFile);
    if (!QFileInfo(folder / kProjectFile).isSymLink())
        GTEST_SKIP() << "Few accounts may link files here, and Qt makes a shortcut.";
    EXPECT_FALSE(reopen());
    // The save puts a real file in the place of the link. Writing through the link would have
    // changed the file outside, which is compared next.
    ASSERT_TRUE(storage.saveProject());
    EXPECT_EQ(folder.read("keys"), project);
    EXPECT_FALSE(QFileInfo(folder / kProjectFile).isSymLink());
    ASSERT_TRUE(reopen());

    linkOutside("Game/res/hero.png");
    EXPECT_EQ(storage.resources().filePath("hero.png"), "");
}

TEST_F(ProjectFiles, AFolderThatIsALinkOutIsNeitherReadNorWritten) {
    ASSERT_TRUE(storage.saveProject(path, SaveMode::Split));
    const auto replaceByLink = [&](const QString& name) {
        // The real folder moves out of the project and a link takes its place, so that reading
        // through the link would still find all files.
        EXPECT_TRUE(QDir().rename(folder / name, folder / QFileInfo(name).fileName()));
        return test::FolderLink(toPath(folder / QFileInfo(name).fileName()), toPath(folder / name));
    };
    const test::FolderLink pictures = replaceByLink("Game/res");
    EXPECT_EQ(storage.resources().filePath("hero.png"), "");

    const test::FolderLink scenes = replaceByLink("Game/scenes_L1_Global_Free");
    const QByteArray scene = folder.read("scenes_L1_Global_Free/3.scene");
    EXPECT_FALSE(scene.isEmpty());
    // Without a change the split save would skip this scene and might succeed without ever meeting
    // the link.
    object("go").setX(12);
    EXPECT_FALSE(storage.saveProject());
    EXPECT_EQ(folder.read("scenes_L1_Global_Free/3.scene"), scene);
    EXPECT_FALSE(reopen());
}

TEST_F(ProjectFiles, SavedElsewhereAProjectStillFindsItsBasesAndHasItsFiles) {
    ASSERT_TRUE(makeFolder(folder / "Copy"));
    for (const char* file :
         {"Game/script/main.lua", "Game/script/tools/list.lua", "Game/levels/1.xml", "Game/platform.icf"})
        folder.write(file, "old");
    folder.write("Game/script/empty.lua", "");
    folder.write("Game/viewer.xml", "<viewer/>");
    // The target already has a script of this name. It is kept and named to the user, while what
    // is missing there is copied: "own" for main.lua, then "old" for the other two files.
    folder.write("Copy/script/main.lua", "own");
    addObject(*layout().getSceneById(sceneId), "levels", "levels", {{"data", "levels/1.xml"}});
    ASSERT_TRUE(storage.saveProject(folder / "Copy/Second.ridova", SaveMode::OneFile));
    // Resources are not copied; the new project file points back to them by a relative path. The
    // button's width of 100, taken from the picture, later shows that the path works.
    EXPECT_TRUE(folder.read("Copy/Second.ridova").contains(R"(path="../Game/res")"));
    EXPECT_TRUE(folder.exists(kLayoutFile) && folder.exists("Copy/app.icf") && folder.exists("Copy/platform.icf"));
    EXPECT_EQ(folder.read("Copy/script/main.lua") + folder.read("Copy/script/tools/list.lua") +
                  folder.read("Copy/levels/1.xml"),
              "ownoldold");
    EXPECT_TRUE(folder.exists("Copy/script/empty.lua"));
    EXPECT_EQ(folder.read("Copy/viewer.xml"), "<viewer/>");
    EXPECT_TRUE(prompts.said("script/main.lua"));
    ASSERT_TRUE(storage.openProject(folder / "Copy/Second.ridova"));
    EXPECT_EQ(object("go").getW(), 100);
}

TEST_F(ProjectFiles, SavedBehindALinkAProjectFindsItsBasesByEachOfItsNames) {
    ASSERT_TRUE(makeFolder(folder / "other/disk/Projects"));
    const test::FolderLink link(toPath(folder / "other/disk/Projects"), toPath(folder / "Projects"));
    ASSERT_TRUE(storage.saveProject(folder / "Projects/Copy/Second.ridova", SaveMode::OneFile));
    const QByteArray saved = folder.read("Projects/Copy/Second.ridova");
    // The path is counted from the real folder, other/disk/Projects/Copy, which takes four steps
    // up. Counted from the link's name, Projects/Copy, it would be two, and that would fail for
    // whoever opens the project by its real name.
    EXPECT_TRUE(saved.contains(R"(path="../../../../Game/res")"));
    // As older versions wrote it.
    const QByteArray old = QByteArray(saved).replace("../../../../Game", "../../Game");
    // Both names of the folder are tried with the new text, and the link's name with the old one.
    // After each opening a plain save must write the four steps, so an old file is brought up to
    // date.
    for (const auto& [text, name] : {std::pair(saved, "Projects"), {saved, "other/disk/Projects"}, {old, "Projects"}}) {
        folder.write("Projects/Copy/Second.ridova", text);
        ASSERT_TRUE(storage.openProject(folder / name + "/Copy/Second.ridova")) << name;
        EXPECT_EQ(object("go").getW(), 100) << name;
        ASSERT_TRUE(storage.saveProject());
        EXPECT_TRUE(folder.read("Projects/Copy/Second.ridova").contains(R"(path="../../../../Game/res")")) << name;
    }
}

TEST_F(ProjectFiles, SavedOverAnEarlierCopyAProjectReplacesAllThatBelongsToItAndNothingElse) {
    // Files that the project has at the time of both copies and whose new text must replace the
    // old.
    const QStringList kept{"script/main.lua", "levels/1.xml", "levels/listed.json", "app.icf", "viewer.xml"};
    // Files that are in the first copy but have been deleted from the project since, so the second
    // copy must remove them.
    const QStringList gone{"script/gone.lua", "levels/2.xml", "default.dat"};
    // Files that somebody put into the copy. The project does not name them, though one lies in
    // the script folder, and so they must survive.
    const QStringList own{"notes.txt", "script/notes.txt", "art/hero.png", "res/res.vova"};
    const auto write = [&](const QString& place, const QStringList& names, const QByteArray& content) {
        for (const QString& name : names)
            folder.write(place + name, content);
    };
    const auto addLevel = [&](const QString& file) {
        addObject(*layout().getSceneById(sceneId), "levels", file, {{"data", file}});
    };
    addLevel("levels/1.xml");
    object("levels/1.xml").changeProperty("configFile", "levels/list.json");
    // listed.json is named in this list alone and not by an object, so the files of the project
    // have to be followed through the list.
    folder.write("Game/levels/list.json", R"({"levels": [{"file": "levels/listed.json"}]})");
    ASSERT_TRUE(storage.saveProject());
    write("Game/", kept + gone, "<old/>");
    addLevel("levels/2.xml");
    ASSERT_TRUE(makeFolder(folder / "Copy"));
    ASSERT_TRUE(storage.saveProject(folder / "Copy/Game.ridova", SaveMode::Split));
    storage.closeProject();
    write("Copy/", own, "own");
    const auto earlier = snapshot("Copy");

    settings.setWorkMode(WorkMode::SingleUser);
    ASSERT_TRUE(storage.openProject(path));
    // The copy still has this layout's split files, and its name must not be found there at the
    // end.
    const QString formerLayout = document.deleteLayout(document.layoutAt(1))->getName();
    for (const QString& name : gone)
        ASSERT_TRUE(QFile::remove(folder / "Game/" + name));
    write("Game/", kept, "<new/>");
    prompts.shown.clear();
    const QString blocked = folder / "Copy/levels/1.xml";
    // A folder stands where a file has to be written, so the replacement fails partway. What had
    // been replaced by then must return, as the snapshot shows once the block is lifted.
    ASSERT_TRUE(QFile::rename(blocked, blocked + ".away") && makeFolder(blocked));
    EXPECT_FALSE(storage.saveProject(folder / "Copy/Game.ridova", SaveMode::OneFile));
    EXPECT_TRUE(prompts.said("Nothing was saved.")) << prompts.texts().join('\n');
    ASSERT_TRUE(removeFolder(blocked) && QFile::rename(blocked + ".away", blocked));
    EXPECT_EQ(snapshot("Copy"), earlier);
    EXPECT_EQ(storage.getProjectFilePath(), path);

    prompts.shown.clear();
    // No question this time: the target is an earlier copy of this very project, so its files may
    // be replaced.
    ASSERT_TRUE(storage.saveProject(folder / "Copy/Game.ridova", SaveMode::OneFile));
    EXPECT_TRUE(prompts.shown.empty()) << prompts.texts().join('\n');
    const QStringList left = snapshot("Copy").keys();
    for (const QString& name : kept)
        EXPECT_EQ(folder.read("Copy/" + name), "<new/>") << name;
    for (const QString& name : own)
        EXPECT_EQ(folder.read("Copy/" + name), "own") << name;
    // The copy was split and is now a single file, so its split folders and projectID must go
    // along with the deleted files and the deleted layout.
    for (const QString& name : gone + QStringList{"scenes_", "screens_", formerLayout, "projectID"})
        EXPECT_TRUE(left.filter(name).isEmpty()) << left.join('\n');
}

TEST_F(ProjectFiles, AProjectWhoseFolderWasMovedReplacesNothing) {
    folder.write("Game/script/main.lua", "own");
    ASSERT_TRUE(QFile::rename(folder / "Game", folder / "Moved"));
    const auto moved = snapshot("Moved");
    // The project still looks for its files in the old folder, where there are none. Taken for an
    // earlier copy, the moved folder would seem to hold scripts that have been deleted since, and
    // would lose them. Saving to a fresh folder is still allowed.
    EXPECT_FALSE(storage.saveProject(folder / "Moved/Game.ridova", SaveMode::OneFile));
    EXPECT_TRUE(prompts.said("Has it been renamed or moved"));
    EXPECT_EQ(snapshot("Moved"), moved);
    EXPECT_TRUE(storage.saveProject(folder / "Rescued/Game.ridova", SaveMode::OneFile)) << prompts.texts().join('\n');
}

TEST_F(ProjectFiles, TheViewersCopySavedOverItsOriginalLeavesTheGameItsFiles) {
    const QStringList names{"script/main.lua", "levels/1.xml", "app.icf", "default.dat"};
    addObject(*layout().getSceneById(sceneId), "levels", "levels", {{"data", "levels/1.xml"}});
    ASSERT_TRUE(storage.saveProject());
    for (const QString& name : names)
        folder.write("Game/" + name, "<own/>");
    ASSERT_TRUE(storage.openProject(folder / "Game/project.ridova"));
    // Source and target are the same folder here. Replacing what belongs to the project would
    // remove the very files that were to be copied.
    ASSERT_TRUE(storage.saveProject(path, SaveMode::OneFile));
    for (const QString& name : names)
        EXPECT_EQ(folder.read("Game/" + name), "<own/>") << name;
}

TEST_F(ProjectFiles, WorkThatWasSavedInTheViewersCopyStays) {
    const QString copy = folder / "Game/project.ridova";
    // This name begins as the files of a project_1 would. That number is therefore passed over,
    // and the work of the first round goes to project_2.
    folder.write("Game/project_1_L.xml", "left by another");
    for (const SaveMode mode : {SaveMode::OneFile, SaveMode::Split}) {
        settings.setWorkMode(WorkMode::SingleUser);
        ASSERT_TRUE(storage.openProject(path) && storage.saveProject() && storage.openProject(copy));
        addScreen("work");
        ASSERT_TRUE(storage.saveProject(copy, mode));
        // Former versions leave the mark, and so may a merge by git.
        ASSERT_TRUE(writeFile(
            copy,
            folder.read("Game/project.ridova").replace("<settings", R"(<settings copy="Game_L1_Global_Free.xml")")));
        settings.setWorkMode(WorkMode::SingleUser);
        ASSERT_TRUE(storage.openProject(path));
        prompts.shown.clear();
        // F5, and then a save, which finds a copy again.
        ASSERT_TRUE(storage.saveViewerFiles({}) && storage.saveProject());
        EXPECT_EQ(prompts.shown.size(), 1U) << prompts.texts().join('\n');
        EXPECT_EQ(viewersCopy(), folder.read(kProjectFile));
        // What is saved under that name next has files of its own.
        ASSERT_TRUE(storage.openProject(copy) && storage.saveProject() && storage.openProject(path));
        ASSERT_TRUE(storage.saveProject());

        const QString kept = folder / (mode == SaveMode::OneFile ? "Game/project_2.ridova" : "Game/project_4.ridova");
        // The project put aside keeps the form in which the work was saved, so the work mode
        // follows the round and not the original.
        settings.setWorkMode(mode == SaveMode::Split ? WorkMode::MultiUser : WorkMode::SingleUser);
        ASSERT_TRUE(storage.openProject(kept)) << prompts.texts().join('\n');
        EXPECT_EQ(layout().getScreens().back()->getName(), "work");
    }
}

TEST_F(ProjectFiles, AScreenThatWasAddedToTheViewersCopyOfASharedProjectStays) {
    ASSERT_TRUE(storage.saveProject(path, SaveMode::Split));
    settings.setWorkMode(WorkMode::MultiUser);
    ASSERT_TRUE(storage.openProject(folder / "Game/project.ridova"));
    addScreen("work");
    ASSERT_TRUE(storage.saveProject() && storage.openProject(path));
    // The second call must find an ordinary copy again, otherwise the same work would be put aside
    // twice and two messages would appear.
    ASSERT_TRUE(storage.saveViewerFiles({}) && storage.saveViewerFiles({}));
    EXPECT_EQ(prompts.shown.size(), 1U) << prompts.texts().join('\n');
    ASSERT_TRUE(storage.openProject(folder / "Game/project_1.ridova"));
    EXPECT_EQ(layout().getScreens().back()->getName(), "work");
}

TEST_F(ProjectFiles, TheViewersCopyIsNoWorkWhoeverHasWrittenOrRenamedIt) {
    const QString copy = folder / "Game/project.ridova";
    for (const SaveMode mode : {SaveMode::OneFile, SaveMode::Split}) {
        ASSERT_TRUE(storage.saveProject(path, mode));
        settings.setWorkMode(mode == SaveMode::Split ? WorkMode::MultiUser : WorkMode::SingleUser);
        // As former versions have left it, with a screen that a colleague has deleted since.
        ASSERT_TRUE(writeFile(copy, viewersCopy().replace("<folders>", R"(<folders><scr id="999"/>)")));
        ASSERT_TRUE(storage.saveViewerFiles({}));
        // Its layouts keep the former name.
        ASSERT_TRUE(storage.openProject(copy) && storage.saveProject());
        // The mode in the name keeps the two rounds apart. The renamed copy then writes a viewer's
        // copy of its own, twice and without a question.
        const QString renamed = folder / QString("Game/Night %1.ridova").arg(static_cast<int>(mode));
        ASSERT_TRUE(QFile::rename(copy, renamed) && storage.openProject(renamed));
        ASSERT_TRUE(storage.saveViewerFiles({}) && storage.saveViewerFiles({}));
        ASSERT_TRUE(storage.openProject(path));
    }
    EXPECT_TRUE(prompts.shown.empty()) << prompts.texts().join('\n');
    EXPECT_FALSE(folder.exists("Game/project_1.ridova"));
}

TEST_F(ProjectFiles, AGameThatIsCalledProjectHasACopyLikeAnyOther) {
    // The project and its copy differ by the case of one letter. The second save meets the files
    // of the first and must not take them for another project's.
    for (int save = 0; save < 2; ++save)
        ASSERT_TRUE(storage.saveProject(folder / "Other/Project.ridova", SaveMode::OneFile));
    EXPECT_TRUE(prompts.shown.empty()) << prompts.texts().join('\n');
    EXPECT_TRUE(folder.exists("Other/project.ridova"));
}

TEST_F(ProjectFiles, ACopyAmongTheScriptsDoesNotHoldItself) {
    ASSERT_TRUE(storage.saveProject());
    folder.write("Game/script/main.lua", "own");
    // The target lies inside the script folder that is copied along. In the second round it
    // already exists there, and copying it as a script would nest it one level deeper with each
    // save.
    for (int round = 0; round < 2; ++round) {
        ASSERT_TRUE(storage.openProject(path));
        ASSERT_TRUE(storage.saveProject(folder / "Game/script/copy/Copy.ridova", SaveMode::OneFile));
    }
    EXPECT_TRUE(folder.exists("Game/script/copy/script/main.lua"));
    EXPECT_FALSE(folder.exists("Game/script/copy/script/copy"));
}

TEST_F(ProjectFiles, AnotherProjectOfTheFolderIsNotSavedOverUnasked) {
    const QString scenes = "Other/scenes_" + layout().getName();
    for (const QString& theirs : {QString("Other/project.ridova"), scenes + "/1.scene"})
        folder.write(theirs, "theirs");
    for (const SaveMode mode : {SaveMode::OneFile, SaveMode::Split}) {
        prompts.shown.clear();
        EXPECT_FALSE(storage.saveProject(folder / "Other/Mine.ridova", mode));
        // The foreign scenes are in danger only when the save writes split files, so the question
        // mentions their folder in that mode alone.
        EXPECT_EQ(prompts.said("scenes_"), mode == SaveMode::Split);
    }
    EXPECT_EQ(folder.read("Other/project.ridova"), "theirs");
    EXPECT_FALSE(folder.exists("Other/Mine.ridova"));
    // Without an answer the saves above were refused. With a Yes the same save goes through and
    // replaces the other project's file.
    prompts.answers = {Answer::Yes};
    EXPECT_TRUE(storage.saveProject(folder / "Other/Mine.ridova", SaveMode::OneFile));
    EXPECT_NE(folder.read("Other/project.ridova"), "theirs");
}

TEST_F(ProjectFiles, TwoLayoutsOfOneNameAreNotSavedOverEachOther) {
    // Layout files are named after their layouts, so both would go to the same file and one would
    // be lost.
    document.layoutAt(1)->setNameWithoutCheck(layout().getName());
    EXPECT_FALSE(storage.saveProject());
}

TEST_F(ProjectFiles, SavedElsewhereAProjectTakesAllThatItNamesAlongAndLooksBehindNoLinkOut) {
    const QStringList names{"levels/1.xml", "levels/a.json", "levels/b.json", "script/main.lua"};
    for (const QString& name : names)
        folder.write("Game/" + name, "own");
    folder.write("private/diary.lua", "own");
    const test::FolderLink link(toPath(folder / "private"), toPath(folder / "Game/script/common"));
    Scene& scene = *layout().getSceneById(sceneId);
    // The paths come in two spellings: one with a backslash, and a list of two files divided by a
    // semicolon. All three files must be recognised and taken along.
    addObject(scene, "levels", "named", {{"data", "levels\\1.xml"}, {"configFile", "levels/a.json;levels/b.json"}});
    // No file has this name. It is passed over without a message, unlike the link below, which the
    // user is told about because its contents stay behind.
    addObject(scene, "levels", "imported", {{"configFile", "987654"}});
    ASSERT_TRUE(makeFolder(folder / "Copy"));
    ASSERT_TRUE(storage.saveProject(folder / "Copy/Game.ridova", SaveMode::OneFile));
    for (const QString& name : names)
        EXPECT_TRUE(folder.exists("Copy/" + name)) << name;
    EXPECT_TRUE(prompts.said("script/common"));
    EXPECT_FALSE(prompts.said("diary") || prompts.said("987654"));
}

TEST_F(ProjectFiles, ALayoutRenamedToTheNameOfADeletedOneKeepsItsFiles) {
    ASSERT_TRUE(storage.saveProject());
    const QString name = document.deleteLayout(document.layoutAt(1))->getName();
    // The name, and with it the file, was the deleted layout's. The save writes that file for the
    // renamed layout, and clearing up after the deleted one must not remove it again.
    layout().changeProperty("nm", name);
    ASSERT_TRUE(storage.saveProject());
    ASSERT_TRUE(reopen());
    EXPECT_EQ(object("go").getW(), 100);
}

TEST_F(ProjectFiles, TheViewersCopyPointsAtValidExportedAtlases) {
    storage.resources().base.validExport = true;
    // A picture without the imgs.vova that describes it is no finished export, so the viewer's
    // copy goes on naming the project's own resources.
    folder.write("Game_Game_exported_atlasses/imgs/left by a failed run.png", "");
    ASSERT_TRUE(storage.saveProject());
    EXPECT_EQ(viewersCopy(), folder.read(kProjectFile));

    const auto shown = storage.resources().base.images.cbegin();
    const QString record = R"(<resources><images><img id="%1" timestamp="%2"/></images></resources>)";
    // The record names one picture with its present change stamp. That is enough for the atlas to
    // count as current, and the copy then points to it.
    folder.write("Game_Game_exported_atlasses/imgs/imgs.vova",
                 record.arg(shown.key()).arg(changeStamp(storage.resources(), *shown, fileNamesOf(*shown))).toUtf8());
    // Cut off in the middle of a tag. The broken text is put aside as .bak, and a new file is
    // written in its place.
    folder.write("Game/viewer.xml", "<viewer><dev");
    ASSERT_TRUE(storage.saveViewerFiles({.screen = 7, .layout = 1}));
    EXPECT_TRUE(
        folder.read("Game/project.ridova").contains(R"(base_name="imgs" path="../Game_Game_exported_atlasses/imgs")"));
    EXPECT_TRUE(folder.read("Game/project.ridova").contains("<viewer_db "));
    const std::unique_ptr<XmlElement> own = parseXml(folder.read(kProjectFile));
    const std::unique_ptr<XmlElement> copy = parseXml(folder.read("Game/project.ridova"));
    EXPECT_EQ(copy->child("settings")->child("own_resource")->attributes(),
              own->child("settings")->child("resource")->attributes())
        << "for a copy of the project, which has no atlases";
    EXPECT_EQ(folder.read("Game/viewer.xml.bak"), "<viewer><dev");
    // A plain save names no screen or layout, so the 7 and 1 of the call before must be kept.
    ASSERT_TRUE(storage.saveProject());
    EXPECT_TRUE(folder.read("Game/viewer.xml").contains(R"(<default prj="project.ridova" scr="7" lay="1"/>)"));
}

TEST_F(ProjectFiles, AChangeOfWorkModeOrCatalogueVersionIsTheUsersDecision) {
    ASSERT_TRUE(storage.saveProject(path, SaveMode::Split));
    EXPECT_FALSE(storage.openProject(path));
    EXPECT_TRUE(prompts.said("Cannot open multi-user project in single-user mode"));
    // With no answer prepared the opening was refused. A Yes opens the project and switches the
    // settings to the multi-user mode.
    prompts.answers = {Answer::Yes};
    ASSERT_TRUE(storage.openProject(path));
    EXPECT_TRUE(settings.editor.isMultiUser());

    replaceIn(kProjectFile, R"(setsVer="")", R"(setsVer="100")");
    EXPECT_FALSE(storage.openProject(path));
    // A No is an answer here and lets the project open, whereas no answer at all has just refused
    // it. The export program gets through without any answer.
    prompts.answers = {Answer::No};
    EXPECT_TRUE(storage.openProject(path));
    EXPECT_TRUE(storage.openProject(path, {.forExportProgram = true})) << "a build machine lacks the older types";

    replaceIn(kProjectFile, R"(setsVer="100")", R"(setsVer="999")");
    ASSERT_TRUE(storage.openProject(path, {.forExportProgram = true}));
    // The export program saves a project of a far higher catalogue version without putting its own
    // number in its place.
    ASSERT_TRUE(storage.saveProject(path, SaveMode::Split, {.forExportProgram = true}));
    EXPECT_TRUE(folder.read(kProjectFile).contains(R"(setsVer="999")"));
}

} // namespace
} // namespace tessarine::level
