/*
 * Exports items from a source project into a folder and imports them into a target project,
 * comparing the tree, the ids and the copied files. An export writes the item file together with
 * the pictures, texts, data and scripts it uses. An import hands the resources and texts to the
 * editors, which answer with maps from old to new ids, and then rewrites the references in the
 * item. Here the editors are scripted, so a test sets their answers before it imports. Other tests
 * cover undo, several layouts, locks, and files that must not be copied or replaced.
 */
#include "tests/support/qt/QtTesting.h"

#include "common/formats/models/ModelTables.h"
#include "common/formats/xml/XmlText.h"
#include "levelcomposer/exchange/BaseImports.h"
#include "levelcomposer/exchange/ItemExporter.h"
#include "levelcomposer/exchange/ItemImporter.h"
#include "tests/support/files/FullDisk.h"
#include "tests/support/tree/TreeRig.h"

#include <QDir>

namespace tessarine::level {

namespace {

// Answers the importer with results set by the test and records the paths it was given. An empty
// optional stands for an import that did not take place.
struct ScriptedEditors : BaseEditors {
    // Present but without ids by default, so the import counts as done and renumbers nothing.
    std::optional<ImportedResources> resources = ImportedResources();
    std::optional<IdMap> texts = IdMap();
    QStringList paths;

    std::optional<ImportedResources> importResources(const QString& path, Source) override {
        // Checked during the call, because the importer may hand over a temporary copy that is
        // gone when the test looks at the paths.
        EXPECT_TRUE(QFileInfo::exists(path)) << path;
        paths << path;
        return resources;
    }
    std::optional<IdMap> importTexts(const QString& path, const IdMap&, Source) override {
        paths << path;
        return texts;
    }
};

/// The source has the screens "one" and "two", which share the scene "hud". The target's picture has another id.
struct ItemExchange : testing::Test {
    // The order matters: pictures, texts and screens come before the objects, whose properties
    // quote their ids.
    ItemExchange() {
        source.createProject();
        ball = source.addImage("ball", {100, 50});
        source.addImage("unused", {4, 4});
        source.addText("unused");
        text = source.addText("Hello");
        one = &source.addScreen("one");
        two = &source.addScreen("two");
        hud = &source.addScene(*one, "hud");
        // The same scene is put into the second screen, not a copy of it.
        two->addScene(*hud);
        source.addObject(*hud, "image", "ball", {{"res", QString::number(ball)}, {"w", "100"}});
        source.addObject(*hud, "button", "next", {{"scr", QString::number(two->id())}});
        levels = &source.addObject(*hud, "levels", "levels",
                                   {{"data", "data/a.json"}, {"script", "run"}, {"txtID", QString::number(text)}});
        source.folder.write("Game/data/a.json", "theirs");
        source.folder.write("Game/script/run.lua", "go()");

        target.createSample();
        // Takes up an id first, so that the ball gets another number here than in the source.
        target.addImage("other", {8, 8});
        newBall = target.addImage("ball", {100, 50});
        // The old id is the key and the new one the value. Ids without an entry have no new
        // number.
        editors.resources->newIds = {{ball, newBall}};
        editors.texts = {{text, 77}};
        // Drops what the setup has shown, so that the tests see only messages of their own.
        target.prompts.shown.clear();
    }

    bool exportItem(PropertyOwner& item) { return ItemExporter(source.storage, out.path()).exportItem(item); }
    // The row is a path of names in the tree, and an empty one means the root. The default file is
    // what exportItem writes, while exportScreens writes items.expobj.
    bool importAt(const QString& row, const QString& file = "item.expobj") {
        return ItemImporter(target.project, editors, out / file, target.prompts).importItem(target.at(row));
    }
    void replaceInItemFile(const QByteArray& before, const QByteArray& after) const {
        // Without this check a changed export format would leave the file as it is, and the test
        // would pass or fail for the wrong reason.
        ASSERT_TRUE(out.read("item.expobj").contains(before));
        out.write("item.expobj", out.read("item.expobj").replace(before, after));
    }

    test::TestEditor source{test::TestEditor::Types::Sample};
    test::TreeRig target;
    test::QtTemporaryFolder out;
    ScriptedEditors editors;
    // The pointers lead into the source project, which owns the items.
    Screen* one;
    Screen* two;
    Scene* hud;
    SceneObject* levels;
    int ball;
    int newBall;
    int text;
};

TEST_F(ItemExchange, AnExportHoldsWhatTheItemUsesAndNothingElse) {
    ASSERT_TRUE(exportItem(*hud));
    EXPECT_EQ(out.files(), (std::vector<std::string>{"data/a.json", "imgs/ball.png", "imgs/imgs.vova", "item.expobj",
                                                     "script/run.lua", "text.xml"}));
    const auto base = parseXml(out.read("imgs/imgs.vova"));
    // The sections of the resource base are written even where they are empty, so the count does
    // not depend on the single picture.
    EXPECT_EQ(base->children().size(), 8U);
    ASSERT_EQ(base->child("images")->children().size(), 1U);
    const XmlElement* image = base->child("images")->child("img");
    EXPECT_EQ(image->attribute("hasmask"), "0");
    EXPECT_EQ(image->attribute("use"), "1");
    const auto texts = parseXml(out.read("text.xml"));
    ASSERT_EQ(texts->child("ts")->children().size(), 1U);
    EXPECT_EQ(texts->child("ts")->child("t")->intAttribute("iid"), text);
}

TEST_F(ItemExchange, PicturesTakeTheSizesOfTheirCanvasesAndFilesAlong) {
    constexpr int kWalk = 50;
    ResourceBase& base = source.storage.resources().base;
    // The sizes differ from the real 100 by 50 pixels, so they can only come from the resource
    // base and not from the picture file.
    base.images[ball].readXml(*parseXml("<img src='ball.png' sw='99' sh='98' fw='97' fh='96'/>"));
    base.animations[kWalk].readXml(*parseXml("<animation sw='99' sh='98' alwaysOne='1'>"
                                             "<img src='ball.png' fw='97' fh='96'/></animation>"));
    source.addObject(*hud, "image", "walk", {{"res", QString::number(kWalk)}});
    ASSERT_TRUE(exportItem(*hud));
    const QByteArray exported = out.read("imgs/imgs.vova");
    // Each size is expected twice, once for the picture itself and once for the animation that
    // uses it.
    for (const char* size : {R"(sw="99")", R"(sh="98")", R"(fw="97")", R"(fh="96")"})
        EXPECT_EQ(exported.count(size), 2) << size;
    EXPECT_TRUE(exported.contains(R"(alwaysOne="1")"));
}

TEST_F(ItemExchange, ModelsOfOneNameGetFilesOfTheirOwn) {
    ASSERT_TRUE(openViewerDatabase(toPath(source.storage.getProjectDir())));
    ASSERT_TRUE(writeFile(source.storage.resources().filePath("skin.png"), "skin"));
    // Two models share the name box, and the third has a slash in its name and a texture that does
    // not exist.
    for (const auto& [id, name, skin] :
         {std::tuple(91, "box", "skin.png"), {92, "box", "skin.png"}, {93, "a/b", "lost.png"}}) {
        ModelResourceInfo& model = source.storage.resources().base.models[id];
        model.name = name;
        model.texture.src = skin;
        source.addObject(*hud, "image", name, {{"res", QString::number(id)}});
    }
    // A missing texture is reported but does not make the export fail.
    ASSERT_TRUE(exportItem(*hud)) << source.prompts.texts().join('\n');
    EXPECT_TRUE(source.prompts.said("lost.png"));
    QStringList names;
    const auto base = parseXml(out.read("imgs/imgs.vova"));
    for (const XmlElement* model : base->child("models")->children("mdl")) {
        names << model->attribute("nm") + ' ' + model->attribute("obj_name");
        EXPECT_TRUE(out.exists("imgs/" + model->attribute("obj_name")));
    }
    // The second box gets a number in its file name, and a/b, which cannot be a file name, becomes
    // model.obj. The names of the models stay as they are.
    EXPECT_EQ(names, (QStringList{"box box.obj", "box box_1.obj", "a/b model.obj"}));
}

TEST_F(ItemExchange, AFailedExportSaysWhyAndMayBeDeleted) {
    {
        // Lives only in this block, so that the next export fails for its own reason and not for
        // the full disk.
        const test::FullDisk full;
        EXPECT_FALSE(exportItem(*hud));
    }
    EXPECT_TRUE(source.prompts.said("item.expobj"));

    QFile::remove(source.storage.resources().shownImagePath(ball));
    EXPECT_FALSE(exportItem(*hud));
    EXPECT_TRUE(source.prompts.said("Image file not copied."));
    // The answer has to be queued before the question. Ok agrees to delete the folder of the
    // failed export.
    source.prompts.answers = {Answer::Ok};
    ItemExporter(source.storage, out.path()).reportOutcome(false);
    EXPECT_FALSE(QFileInfo::exists(out.path()));
}

TEST_F(ItemExchange, AnExportWithoutItsTextsIsAFailedOne) {
    // The text file is cut off within a tag, so the text of the levels object cannot be read.
    source.folder.write("Game/text.xml", "<p");
    EXPECT_FALSE(exportItem(*hud));
}

TEST_F(ItemExchange, AScreenTakesItsCursorAlong) {
    const int arrow = source.addImage("arrow", {8, 8});
    one->changeProperty("curs", QString::number(arrow));
    ASSERT_TRUE(exportItem(*one));
    EXPECT_TRUE(out.exists("imgs/arrow.png"));

    // The cursor was added after the setup, so its new id must be entered before the import.
    editors.resources->newIds[arrow] = 90;
    ASSERT_TRUE(importAt("extras"));
    EXPECT_EQ(TreeRows::itemOf(target.at("extras/one"))->getPropertyOwner()->value("curs"), "90");
}

TEST_F(ItemExchange, AnImportedSceneHasNewIdsAndTheSameContent) {
    ASSERT_TRUE(exportItem(*hud));
    target.select({"menu/back"});
    // Carries the number that the ball has in the source. It belongs to the target already, so the
    // import must not renumber it, although the map has an entry for that number.
    const PropertyList untouched{{"res", QString::number(ball)}};
    target.addObjectRow("menu/back", "image", "mine", untouched);

    ASSERT_TRUE(importAt("menu"));
    // The second import of the same file must get fresh object ids again. It also finds the script
    // already copied with the same content, which is no reason to complain.
    ASSERT_TRUE(importAt("extras/level"));
    EXPECT_FALSE(target.prompts.said("not copied"));
    EXPECT_EQ(target.outline("extras/level"), "field(tree) hud(ball next levels)");
    EXPECT_EQ(target.objectAt("menu/hud/ball").value("res").toInt(), newBall);
    EXPECT_EQ(target.objectAt("menu/hud/ball").getW(), 100);
    EXPECT_EQ(target.objectAt("menu/hud/levels").value("txtID"), "77");
    EXPECT_EQ(target.objectAt("menu/back/mine").value("res").toInt(), ball);
    EXPECT_EQ(target.folder.read("Game/script/run.lua"), "go()");

    QSet<int> ids;
    for (const SceneObject* object : target.layout().allObjects())
        ids << object->id();
    // A set drops duplicates, so equal sizes mean that no two objects share an id.
    EXPECT_EQ(ids.size(), target.layout().allObjects().size());
    // Another clone may import something under the same id.
    const SceneObject& imported = target.objectAt("menu/hud/ball");
    EXPECT_EQ(imported.birthmark(), target.document.context().birthmarkFor(imported.id()));
}

TEST_F(ItemExchange, ImportedScreensShareTheirSceneAndLeadToEachOther) {
    // A different file of this name is already in the project. It stays, and the import still
    // succeeds.
    target.folder.write("Game/data/a.json", "ours");
    ASSERT_TRUE(ItemExporter(source.storage, out.path()).exportScreens({one, two}));
    ASSERT_TRUE(importAt("extras", "items.expobj"));

    // The addresses are compared, since two equal copies of the scene would look the same in the
    // outline.
    EXPECT_EQ(&target.objectAt("extras/one/hud"), &target.objectAt("extras/two/hud"));
    // The button leads to the other screen, whose new id is known only once both screens have been
    // given theirs.
    EXPECT_EQ(target.objectAt("extras/one/hud/next").value("scr").toInt(),
              TreeRows::ownerOf(target.at("extras/two"))->id());
    EXPECT_EQ(target.folder.read("Game/data/a.json"), "ours");
    EXPECT_EQ(target.folder.read("Game/script/run.lua"), "go()");
    EXPECT_TRUE(target.rowsMirrorItems());

    // One step takes back the whole import, with both screens and the shared scene.
    EXPECT_TRUE(target.project.undo());
    EXPECT_EQ(target.outline("extras"), "level(field(tree))");
}

TEST_F(ItemExchange, WhatAScriptGivesFollowsTheNewIds) {
    ASSERT_TRUE(writeFile(source.storage.resources().filePath("easy.cfg"), "{}"));
    ConfigResourceInfo& easy = source.storage.resources().base.configs[900];
    easy.name = "easy";
    easy.src = "easy.cfg";
    // The objects that the script changes stand in another screen than the script, so the
    // references must hold across the whole file.
    Scene& late = source.addScene(*two, "late");
    const SceneObject& lamp = source.addObject(late, "image", "lamp");
    const SceneObject& saving = source.addObject(late, "options", "saving");
    SceneObject& rules = source.addObject(source.addScene(*one, "early"), "machine", "rules");
    // What the value of a set block means depends on the object and the parameter. For res it is a
    // picture and for txtID a text, so both are renumbered. For x it is a plain number and stays,
    // although it equals the id of the ball. Configuration 900 does not exist in the target and
    // becomes kNoId.
    const struct {
        const SceneObject& object;
        QString parameter;
        int given;
        int imported;
    } cases[] = {
        {lamp, "res", ball, newBall}, {saving, "res", ball, newBall}, {*levels, "txtID", text, 77},
        {lamp, "x", ball, ball},      {*levels, "rules", 900, kNoId},
    };
    for (const auto& [object, parameter, given, imported] : cases)
        rules.addState().setAddedProperties(SpecialBlock{
            "set", {{"obj", QString::number(object.id())}, {"par", parameter}, {"val", QString::number(given)}}}
                                                .toPairs());
    // With an options object already present, saving is not brought in again, yet the value meant
    // for it must still follow the new ids.
    target.addObjectRow("menu/back", "options", "present");
    ASSERT_TRUE(ItemExporter(source.storage, out.path()).exportScreens({one, two}));
    ASSERT_TRUE(importAt("extras", "items.expobj"));

    const auto& states = target.objectAt("extras/one/early/rules").states();
    // The states were added in the order of the cases, so one index serves both.
    for (std::size_t index = 0; index < std::size(cases); ++index)
        EXPECT_EQ(states[index]->addedProperties().value("val").toInt(), cases[index].imported) << index;
    EXPECT_TRUE(target.prompts.said("rules: easy (id=900)"));
}

TEST_F(ItemExchange, AnImportIsWholeInEveryLayoutUntilItIsUndone) {
    const Layout& wide = target.project.addLayout(
        std::make_unique<Layout>(target.document.context(), "Wide", LayoutVariant{2, 1, 1, 1280, 768}));
    // Even with sync at 0 the new object has to reach the second layout.
    levels->setPropertyValueSilently("sync", "0");
    // A screen goes into a folder, a scene into a screen and an object into a scene. Each of them
    // brings exactly one levels object.
    const std::pair<PropertyOwner*, const char*> imports[] = {{one, "extras"}, {hud, "menu"}, {levels, "menu/back"}};
    for (const auto& [item, row] : imports) {
        // Counted anew in each round, because the import of the round before is left in place by
        // the redo.
        const int before = wide.objectsOfType("levels").size();
        const test::QtTemporaryFolder exported;
        ASSERT_TRUE(ItemExporter(source.storage, exported.path()).exportItem(*item));
        ASSERT_TRUE(
            ItemImporter(target.project, editors, exported / "item.expobj", target.prompts).importItem(target.at(row)));
        // The second layout takes over changes only when the layouts are synchronised, so this
        // comes before each count.
        target.document.syncLayouts();
        EXPECT_EQ(wide.objectsOfType("levels").size(), before + 1) << row;
        ASSERT_TRUE(target.project.undo());
        target.document.syncLayouts();
        EXPECT_EQ(wide.objectsOfType("levels").size(), before) << row;
        ASSERT_TRUE(target.project.redo());
        target.document.syncLayouts();
        EXPECT_EQ(wide.objectsOfType("levels").size(), before + 1) << row;
    }
}

TEST_F(ItemExchange, WhatAColleagueKeepsOutComesIntoNoLayout) {
    ASSERT_TRUE(exportItem(*levels));
    test::TreeRig ann("Ann");
    test::TreeRig bob("Bob");
    // Both users work on the same project folder, so Bob's lock is visible to Ann.
    ASSERT_TRUE(bob.storage.openProject(ann.createSample(SaveMode::Split, 2)));
    bob.select({"menu/back"});
    // Takes the selected scene into Bob's hands, which is why Ann's import into it is refused.
    bob.project.changeTreeItemEditMode();
    ItemImporter importer(ann.project, editors, out / "item.expobj", ann.prompts);
    EXPECT_FALSE(importer.importItem(ann.at("menu/back")));
    EXPECT_TRUE(ann.prompts.said("File has been locked by user ("));
    for (const auto& layout : ann.document.layouts())
        EXPECT_THAT(layout->objectsOfType("levels"), testing::IsEmpty());
}

TEST_F(ItemExchange, WhatAGameHasOnceIsImportedOnce) {
    SceneObject& saving = source.addObject(*hud, "options", "saving");
    // The button refers to the saving object, so the reference has to be led to the one that the
    // target keeps.
    source.addObject(*hud, "button", "save")
        .setAddedProperties(SpecialBlock{"nst", {{"obj", QString::number(saving.id())}}}.toPairs());
    ASSERT_TRUE(ItemExporter(source.storage, out.path()).exportScreens({one, two}));
    // The first round brings the options object into the target, and the second finds it there.
    for (const char* folder : {"extras", ""})
        ASSERT_TRUE(importAt(folder, "items.expobj"));
    EXPECT_EQ(target.outline("extras/one"), "hud(ball next levels saving save)");
    // The second copy of the scene lacks saving, while its save button leads to the object of the
    // first copy.
    EXPECT_EQ(target.outline("one"), "hud(ball next levels save)");
    EXPECT_EQ(target.objectAt("one/hud/save").addedProperties().value("obj").toInt(),
              target.objectAt("extras/one/hud/saving").id());
    EXPECT_TRUE(target.prompts.said("saving"));
}

TEST_F(ItemExchange, AReferenceStaysOnlyWhereItLeadsToWhatWasMeant) {
    const QString sun = QString::number(target.objectAt("menu/back/sun").id());
    target.addObjectRow("menu/back", "machine", "rules");
    SceneObject& rules = target.objectAt("menu/back/rules");
    rules.addState().setAddedProperties(SpecialBlock{"set", {{"obj", sun}}}.toPairs());
    // The exported object refers to the sun, which is not part of the export itself.
    ASSERT_TRUE(ItemExporter(target.storage, out.path()).exportItem(rules));

    // Saved before the copy is made, so that the colleague gets the same project with the same
    // objects.
    ASSERT_TRUE(target.storage.saveProject());
    test::TreeRig colleague;
    test::TreeRig stranger;
    ASSERT_TRUE(copyFolder(target.storage.getProjectDir(), colleague.folder / "Later", IfExists::Fail));
    ASSERT_TRUE(colleague.storage.openProject(colleague.folder / "Later/Game.ridova"));
    // Built separately from the same sample: its sun has the same id and name but is another
    // object.
    stranger.createSample();
    const auto targetOfRules = [&](test::TreeRig& rig) {
        EXPECT_TRUE(ItemImporter(rig.project, editors, out / "item.expobj", rig.prompts)
                        .importItem(rig.at("extras/level/field/tree")));
        // The imported object is the last child, so repeated calls look at the newest one.
        const SceneObject& imported = *rig.objectAt("extras/level/field/tree").childObjects().back();
        return imported.states().front()->addedProperties().value("obj");
    };
    EXPECT_EQ(targetOfRules(target), sun);
    EXPECT_EQ(targetOfRules(colleague), sun);
    // A new name does not break the reference, because the object is still the same one.
    colleague.objectAt("menu/back/sun").setName("star");
    EXPECT_EQ(targetOfRules(colleague), sun);
    EXPECT_EQ(colleague.prompts.texts(), QStringList());
    EXPECT_EQ(targetOfRules(stranger), "-1") << "whose sun has the same id and name";
    EXPECT_TRUE(stranger.prompts.said("rules: sun (id=" + sun + ')'));
}

TEST_F(ItemExchange, AReferenceToAConfigurationFileEndsWhereThereIsNone) {
    ASSERT_TRUE(exportItem(*levels));
    replaceInItemFile("data=", "rules=\"900\" data=");
    const auto addTo = [](const QString& baseFile) {
        QByteArray base = readFile(baseFile).valueOr({});
        // An empty section is taken out first, so that the base does not end up with two of them.
        base.replace("<configs/>", "")
            .replace("</resources>", "<configs><cfg id='900' nm='easy' src='a.cfg'/></configs></resources>");
        ASSERT_TRUE(writeFile(baseFile, base, Durability::Derived));
    };
    // First only the exported base knows configuration 900. This gives the import the name for its
    // message but nothing in the target to refer to.
    addTo(out / "imgs/imgs.vova");
    ASSERT_TRUE(importAt("menu/back"));
    EXPECT_EQ(target.objectAt("menu/back/levels").value("rules"), "-1");
    EXPECT_TRUE(target.prompts.said("levels: easy (id=900)"));

    // Now the target's own base file has the entry, so the reference may stay and nothing is
    // reported.
    addTo(target.project.storage().resources().resourceBaseFile());
    target.prompts.shown.clear();
    ASSERT_TRUE(importAt("menu/back"));
    EXPECT_EQ(target.prompts.texts(), QStringList());
}

TEST_F(ItemExchange, ARefusedOrCancelledImportAddsNothing) {
    ASSERT_TRUE(exportItem(*one));
    const QString before = target.outline();
    // A screen does not fit into a scene. This is found before the editors are asked, so no
    // resources are imported in vain.
    EXPECT_FALSE(importAt("menu/back"));
    EXPECT_TRUE(target.prompts.texts().last().endsWith("import file:screen"));
    EXPECT_EQ(editors.paths, QStringList());

    // The answers are taken away step by step: first no texts, then resources that are incomplete,
    // then none.
    editors.texts.reset();
    EXPECT_FALSE(importAt(""));
    editors.resources->complete = false;
    EXPECT_FALSE(importAt(""));
    editors.resources.reset();
    EXPECT_FALSE(importAt(""));

    // The screen names scene 2, but the file holds no such scene.
    out.write("item.expobj", R"(<exp_object><screens><scr id="1"><stg id="2"/></scr></screens></exp_object>)");
    EXPECT_FALSE(importAt(""));
    EXPECT_TRUE(target.prompts.said("is invalid!"));
    EXPECT_EQ(target.outline(), before);
}

TEST_F(ItemExchange, AnImportReplacesFilesOfTheProjectOnlyWhenTold) {
    ASSERT_TRUE(exportItem(*levels));
    target.folder.write("Game/script/run.lua", "ours()");
    ASSERT_TRUE(importAt("menu/back"));
    // Without a yes the project's script stays, and the message ends with the list of files that
    // differ.
    EXPECT_TRUE(target.prompts.texts().last().endsWith("\nscript/run.lua"));
    EXPECT_EQ(target.folder.read("Game/script/run.lua"), "ours()");

    target.prompts.answers = {Answer::Yes};
    ASSERT_TRUE(importAt("menu/back"));
    EXPECT_EQ(target.folder.read("Game/script/run.lua"), "go()");
}

TEST_F(ItemExchange, LevelFilesFollowTheNewIds) {
    // A level's own id may be the number of a picture, too.
    const auto level = [this](int textId, int imageId) {
        // The odd spacing, the mixed quotes and the comment with a letter outside ASCII must
        // survive byte for byte, so only the numbers may be exchanged. Picture 900 has no new id
        // and stays.
        const QString xml =
            "<levels><!-- \u044f -->\n<level id='%1' txtID=\"%2\" clipImgs = '%3' clipBgs='900' res='%3'/>\n</levels>";
        return xml.arg(ball).arg(textId).arg(imageId).toUtf8();
    };
    source.folder.write("Game/data/a.xml", level(text, ball));
    levels->changeProperty("data", "data/a.xml");
    ASSERT_TRUE(exportItem(*levels));
    // The second round finds the file of the first one. It must be compared after the ids are
    // exchanged, or it would seem to differ and cause a question.
    for (int round = 0; round < 2; ++round) {
        ASSERT_TRUE(importAt("menu/back"));
        EXPECT_EQ(target.folder.read("Game/data/a.xml"), level(77, newBall));
    }
    EXPECT_EQ(target.prompts.texts(), QStringList());
}

TEST_F(ItemExchange, NoFileOfAnImportLeavesTheProject) {
    ASSERT_TRUE(exportItem(*levels));
    // Seen from the project folder Game, this path leads to the file written below, next to the
    // project.
    replaceInItemFile("data/a.json", "../secret");
    replaceInItemFile("script=\"run\"", "script=\"../../run\"");
    target.folder.write("secret", "kept");

    EXPECT_TRUE(importAt("menu/back/sun"));
    // One message is for the data file and one for the script. The object itself is imported all
    // the same.
    EXPECT_EQ(target.prompts.texts().filter("File not copied.").size(), 2);
    EXPECT_EQ(target.folder.read("secret"), "kept");
}

TEST_F(ItemExchange, AnImportPlantsNoProgram) {
    ASSERT_TRUE(exportItem(*levels));
    replaceInItemFile("data/a.json", ".git/hooks/pre-commit");
    // The file does exist in the export, so it is the path and not a missing source that keeps it
    // out.
    out.write(".git/hooks/pre-commit", "#!/bin/sh");
    // The script may be copied, but without the permission to run it.
    QFile::setPermissions(out / "script/run.lua", QFile::ReadOwner | QFile::ExeOwner);

    EXPECT_TRUE(importAt("menu/back/sun"));
    EXPECT_EQ(target.prompts.texts().filter("File not copied.").size(), 1);
    EXPECT_FALSE(QFileInfo::exists(target.storage.getProjectDir() + "/.git"));
    const QFileInfo script(target.storage.getProjectDir() + "/script/run.lua");
    EXPECT_TRUE(script.exists() && !script.isExecutable());
}

TEST_F(ItemExchange, AnImportBringsNoFileThatTheProjectObeys) {
    ASSERT_TRUE(exportItem(*levels));
    const QByteArray item = out.read("item.expobj");
    // The last name is a script given as a data file. It is refused here, although the script
    // property may bring in a file of the same folder.
    for (const QString name : {"viewer.db-journal", "survey.txt", "app.icf", "viewer.xml", "script/new.lua"}) {
        // Read beforehand, because the project may already have a file of this name, which must
        // keep its content.
        const QByteArray before = target.folder.read("Game/" + name);
        out.write("item.expobj", QByteArray(item).replace("data/a.json", name.toUtf8()));
        out.write(name, "theirs");
        // A yes is ready in each round, so the refusal cannot be due to a missing answer.
        target.prompts.answers = {Answer::Yes};
        EXPECT_TRUE(importAt("menu/back/sun")) << name;
        EXPECT_EQ(target.folder.read("Game/" + name), before) << name;
    }
    EXPECT_EQ(target.prompts.texts().filter("files of this kind").size(), 5);
}

TEST_F(ItemExchange, AProjectWithoutTextsAdoptsThemWithItsOwnResourceIds) {
    ASSERT_TRUE(exportItem(*levels));
    const auto texts = parseXml(out.read("text.xml"));
    // Several resource ids stand in one attribute, divided by commas, and 900 has no new id.
    texts->child("ts")->child("t")->setAttribute("rid", QString("%1,900").arg(ball));
    out.write("text.xml", toXml(*texts));
    ProjectResources& resources = target.storage.resources();
    // Both the file and its remembered location must go, so that the project counts as one without
    // texts.
    QFile::remove(resources.textBaseFile());
    resources.textLocation = {};

    ASSERT_TRUE(importAt("menu/back"));
    EXPECT_EQ(resources.textBaseFile(), target.folder / "Game/text.xml");
    EXPECT_TRUE(target.folder.read("Game/text.xml").contains(R"(rfile="res/res.vova")"));
    // The text file is taken over whole, so the text keeps its old id. In its list the ball is
    // renumbered and 900 stays.
    EXPECT_EQ(resources.texts.texts[text].imageIds, (QList{newBall, 900}));
}

TEST_F(ItemExchange, AFileInThePlaceOfTheTextsIsFoundBeforeAnythingIsTakenOver) {
    ASSERT_TRUE(exportItem(*levels));
    target.storage.resources().textLocation = {};
    // The project knows of no texts, but a file stands where the adopted ones would go.
    target.folder.write("Game/text.xml", "mine");
    EXPECT_FALSE(importAt("menu/back"));
    // The refusal comes before the editors are called, so no resources have been added by then.
    EXPECT_EQ(editors.paths, QStringList());
    EXPECT_EQ(target.folder.read("Game/text.xml"), "mine");
}

TEST_F(ItemExchange, AFontIdIsNotTakenForTheResourceIdOfTheSameNumber) {
    const QString number = QString::number(ball);
    // Both properties hold the same number, so a replacement that looked at the number alone would
    // change the font as well.
    ASSERT_TRUE(exportItem(source.addObject(*hud, "text", "label", {{"res", number}, {"fn", number}})));
    ASSERT_TRUE(importAt("menu/back"));
    EXPECT_EQ(target.objectAt("menu/back/label").value("res").toInt(), newBall);
    EXPECT_EQ(target.objectAt("menu/back/label").value("fn"), number);
}

TEST_F(ItemExchange, AHiddenConfigIsImportedFromACopyThatIsGoneAfterwards) {
    // Only openFile gives a path. The other choices return nothing, as if the user had cancelled.
    struct : FileChooser {
        QString path;
        QString openFile(const QString&, const QString&, const QString&) override { return path; }
        QStringList openFiles(const QString&, const QString&, const QString&) override { return {}; }
        QString saveFile(const QString&, const QString&, const QString&) override { return {}; }
        QString folder(const QString&, const QString&) override { return {}; }
    } files;
    files.path = out.write("room/config.json", "{}");
    // The folder and the file in it are there beforehand, so cleaning up must not remove them.
    out.write("temp_cfg/mine.txt", "kept");
    editors.resources->configId = 12;

    EXPECT_EQ(importHiddenConfig(files, editors, target.prompts), "12");
    // The editors get a copy under another path, which existed during the call, as the scripted
    // editors check.
    EXPECT_NE(editors.paths.last(), files.path);
    // The copy must also go when the import fails, and the result is then an empty string.
    editors.resources.reset();
    EXPECT_EQ(importHiddenConfig(files, editors, target.prompts), "");
    EXPECT_EQ(out.files(), (std::vector<std::string>{"room/config.json", "temp_cfg/mine.txt"}));
}

TEST_F(ItemExchange, FontsOfOneFileMayBecomeOneFont) {
    out.write("res/main.ttf", "font");
    // Two font numbers name the same file, and the file itself lies in the folder given to the
    // import.
    source.folder.write("Game/app.icf", "[Fonts]\nfont_0=main\nfont_1=main\n");
    const SceneObject& label = source.addObject(*hud, "text", "label", {{"fn", "1"}});
    // Ok agrees to make one font of the two.
    source.prompts.answers = {Answer::Ok};
    SilentProgress progress;

    importProjectFonts(source.storage, editors, progress, out.path());
    ASSERT_EQ(editors.paths.size(), 1);
    // The folder of the imported file was temporary and is gone after the call.
    EXPECT_FALSE(QFileInfo::exists(QFileInfo(editors.paths.front()).path()));
    // The label used the second number and now uses the first, which stands for both.
    EXPECT_EQ(label.value("fn"), "0");
}

} // namespace

} // namespace tessarine::level
