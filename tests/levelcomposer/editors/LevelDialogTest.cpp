/*
 * Drives the level dialogs of several object types through the widgets a user touches and checks
 * what reaches the stored XML. EditorsRig supplies the sample project, the dialog and the recorded
 * prompts; the fixtures here add opening with given XML and importing effect archives. A test
 * edits rows in list(n) and values in browser(n), then reads the result through dataOf, xmlOf or
 * an outline. A list shows one kind of block inside the row selected one level up, so that
 * selection has to come first.
 */
#include "tests/support/editors/EditorsRig.h"

#include "levelcomposer/editors/BlockPage.h"
#include "levelcomposer/properties/dialogs/ObjectEditorDialog.h"
#include "project/model/scans/ReferenceRemap.h"
#include "tests/support/archives/Zip.h"
#include "tests/support/panels/BrowserGestures.h"

#include <QComboBox>
#include <QListWidget>
#include <QPushButton>
#include <QTest>
#include <QTimer>
#include <QTranslator>

namespace tessarine::level {
namespace {

using test::chooseFromMenu;
using test::outline;
using test::selectRow;

struct LevelEditor : testing::Test, test::EditorsRig {
    // The XML is stored before the dialog opens, so the dialog starts out from it.
    void open(const QString& type, const QByteArray& xml = {}) {
        createSample({type});
        setXml(type, xml);
        openEditor(type);
    }
    // Acts on the row that is current at that level; a call after add(level) relies on the new row
    // being current.
    void rename(int level, const QString& name) const {
        test::typeInCell(list(level), list(level).currentIndex(), name);
    }
    [[nodiscard]] bool isEnabled(const char* name) const { return widget<QWidget>(name).isEnabled(); }
};

TEST_F(LevelEditor, AnEconomyIsFilledRenamedAndReordered) {
    open("economics");
    EXPECT_EQ(dialog->focusWidget(), &list(1));
    EXPECT_FALSE(isEnabled("deleteLevel1PushButton") || isEnabled("addLevel2PushButton"));
    for (const char* name : {"  Park ", "Mill", "Dock"}) {
        add(1);
        rename(1, name);
    }
    // A name of spaces only is refused, so Dock keeps its name.
    rename(1, "   ");
    EXPECT_EQ(outline(list(1)), "Park Mill Dock");
    // The cell editor is driven by hand, because a commit has to fall between two words. The field
    // stays open with "Old " in it; if the commit trimmed the field too, the next keys would give
    // "Olddock".
    list(1).edit(list(1).currentIndex());
    QWidget* name = list(1).indexWidget(list(1).currentIndex());
    QTest::keyClicks(name, "Old ");
    static_cast<ObjectEditorDialog*>(static_cast<QDialog*>(dialog))->commitPendingEdit();
    QTest::keyClicks(name, "dock");
    QTest::keyClick(name, Qt::Key_Return);
    // Qt's item delegates queue the commit that Return causes, so the name can be read only after
    // the events have run.
    QCoreApplication::processEvents();
    EXPECT_EQ(list(1).currentIndex().data().toString(), "Old dock") << "saved between two words";
    rename(1, "Dock");

    // Park gets two blocks of the same kind; the length goes to the second, which add left
    // current.
    selectRow(list(1), "Park");
    add(2, "level");
    add(2);
    setValue(browser(2), "len", "5");
    EXPECT_TRUE(dropOnRow(browser(1), "preview", *imageDrag(imageId)) &&
                dropOnRow(browser(1), "name", *textDrag(textId)));
    showKind(2, "ingr");
    EXPECT_EQ(outline(list(2)), "");
    EXPECT_TRUE(test::dragCurrentRow(list(1), "Dock", true));
    EXPECT_EQ(outline(list(1)), "Mill Dock Park");

    reopen();
    // section() counts the text before the first separator as field 0, so field 3 is the third
    // loc_hid, which is Park after the drag.
    EXPECT_EQ(
        xmlOf("economics").section("<loc_hid ", 3),
        QString(R"(_nm_="Park" name="%1" preview="%2" rnd="0">)").arg(textId).arg(imageId) +
            R"(<level _nm_="Skill level" hdn_usediff="0" lsneeditemnum="1"/><level _nm_="Skill level" len="5" hdn_usediff="0" lsneeditemnum="1"/></loc_hid>)");
}

TEST_F(LevelEditor, ALocationAndAMonsterTakeTheObjectsOfTheirOwnScreen) {
    createSample({"economics"});
    Screen& cellar = addScreen("Cellar");
    // The object lies on the Cellar screen, so its id does not resolve until scr names that
    // screen.
    const QString object = QString::number(addObject(addScene(cellar, "../Shelf"), "image", "finds").id());
    setXml("economics",
           QString(R"(<loc_hid _nm_="Cellar" hdn="%1"/><monster _nm_="Rat" mbattle="%1"/>)").arg(object).toUtf8());
    openEditor("economics");
    for (const auto& [tab, name, id] : {std::tuple{"Location", "Cellar", "hdn"}, {"Monster", "Rat", "mbattle"}}) {
        showTab(tab);
        test::selectRow(list(1), name);
        const auto shown = [&] { return browser(1).findRow(id)->text(PropertyRow::kValueColumn); };
        EXPECT_TRUE(shown().contains("not on this screen"));
        setValue(browser(1), "scr", QString::number(cellar.id()));
        EXPECT_TRUE(shown().startsWith("finds"));
        // Going through -1 makes the next setValue a real change, so choosing the object after the
        // screen is covered as well.
        setValue(browser(1), id, "-1");
        setValue(browser(1), id, object);
        EXPECT_TRUE(shown().startsWith("finds"));
    }
}

TEST_F(LevelEditor, StartViewerOffersToSaveWhatIsBeingTyped) {
    open("economics", R"(<loc_hid _nm_="Park"/>)");
    // After this save only the name still being typed is left to save, so the question can come
    // from nothing else.
    press("savePushButton");
    test::typeInCell(list(1), list(1).currentIndex(), "Mill", false);
    press("runViewerPushButton");
    EXPECT_TRUE(prompts.said("Do you want to save the project?"));
}

TEST_F(LevelEditor, TheToolButtonsTakeWhatIsBeingTypedAndTheCurrentText) {
    open("economics", R"(<loc_hid _nm_="Park" name="125"/>)");
    test::typeInCell(list(1), list(1).currentIndex(), "Mill", false);
    // The open edit is committed before the document is written; a commit after the save would
    // leave the document modified.
    press("savePushButton");
    EXPECT_FALSE(document.isModified());
    EXPECT_EQ(dataOf("economics").blockName({{"loc_hid", 0}}), "Mill");

    auto& page = widget<BlockPage>();
    for (const auto& [row, text] : {std::pair("name", 125), std::pair("descr", kNoId), std::pair("n", kNoId)}) {
        browser(1).setCurrentItem(browser(1).findRow(row));
        EXPECT_EQ(page.currentTextId(), text) << row;
    }
}

TEST_F(LevelEditor, EachActiveZoneHasADialogOfItsOwn) {
    open("activezone");
    const QPointer<QDialog> first = dialog;
    openEditor("activezone2");
    EXPECT_EQ(widget<QPushButton>("addLevel1PushButton").text(), "Добавить реакцию");
    add(1);
    EXPECT_TRUE(first->isVisible() && first != dialog);
    EXPECT_EQ(xmlOf("activezone"), "");
    EXPECT_EQ(dataOf("activezone2").blocks().size(), 1u);
}

TEST_F(LevelEditor, EachLevelListsOneKindInsideTheSelectionAbove) {
    open("builder", R"(<building nm="A"><step nm="a1"><cost nm="c1"/><reward nm="r1"/><cost nm="c2"/></step>
        <step nm="a2"/></building><building nm="B"><step nm="b1"/></building>)");
    // No step is selected yet, so there is nothing to delete at level 2 and no parent for a new
    // block at level 3.
    EXPECT_FALSE(isEnabled("deleteLevel2PushButton") || isEnabled("addLevel3PushButton"));
    selectRow(list(2), "a1");
    EXPECT_EQ(outline(list(3)), "c1 c2");
    showKind(3, "reward");
    add(3);
    setValue(browser(3), "count", "4");
    EXPECT_EQ(outline(list(3)), "r1 Reward");
    // An index in a path counts blocks of its own kind: the new reward is {"reward", 1} after r1,
    // although costs stand among the same children.
    EXPECT_EQ(dataOf("builder").value({{"building", 0}, {"step", 0}, {"reward", 1}}, "count"), "4");

    press("deleteLevel3PushButton");
    EXPECT_EQ(list(3).currentIndex().data(), "Reward") << "until the user has said yes";
    // Four deletions use four of the five answers: Reward, step a1, building A and building B. The
    // last press finds nothing selected and must not ask.
    prompts.answers.assign(5, Answer::Yes);
    press("deleteLevel3PushButton");
    EXPECT_EQ(list(3).currentIndex().data(), "r1");
    press("deleteLevel2PushButton");
    // The neighbour a2 becomes current and has no children, hence nothing after the slash.
    EXPECT_EQ(outline(list(2)) + '/' + outline(list(3)), "a2/");
    press("deleteLevel1PushButton");
    EXPECT_EQ(outline(list(2)), "b1");
    EXPECT_TRUE(browser(2).rows().isEmpty());
    press("deleteLevel1PushButton");
    EXPECT_FALSE(press("deleteLevel1PushButton"));
    EXPECT_EQ(xmlOf("builder"), "");
    EXPECT_EQ(prompts.answers.size(), 1U) << "nothing is asked when nothing is selected";
}

TEST_F(LevelEditor, ARemapShowsAtOnceAndKeepsTheSelection) {
    open("builder", R"(<building/><building><step/><step res="5"/></building>)");
    // Both rows are the second of their level. If the selection fell back to the first, the
    // browser would show a block without res.
    list(1).setCurrentIndex(list(1).model()->index(1, 0));
    list(2).setCurrentIndex(list(2).model()->index(1, 0));
    // Changes id 5 to 9 in the stored object and not through the dialog, which has to follow
    // without being opened again.
    ASSERT_TRUE(updateResIdProps(object("builder"), {{5, 9}}, {}));
    EXPECT_EQ(browser(2).findRow("res")->value, "9");
}

TEST_F(LevelEditor, APetGetsAndLosesGroupsThroughTheMenu) {
    open("pet");
    add(1);
    for (const char* entry : {"Add food", "Add gift", "Add food"})
        EXPECT_TRUE(chooseFromMenu(browser(1), entry));
    test::type(browser(1), browser(1).rows().last(), "3");
    browser(1).setCurrentItem(browser(1).findRow("title"));
    EXPECT_FALSE(chooseFromMenu(browser(1), "delete property"));
    // findRow gives the row of the food added first. The No keeps three groups and the Yes leaves
    // two; the food with count 3, the one added last, has to survive.
    browser(1).setCurrentItem(browser(1).findRow("item"));
    prompts.answers = {Answer::No, Answer::Yes};
    for (const int groups : {3, 2}) {
        EXPECT_TRUE(chooseFromMenu(browser(1), "delete property"));
        EXPECT_EQ(dataOf("pet").blocks().at(0).children.size(), groups);
    }

    reopen();
    EXPECT_EQ(xmlOf("pet"), R"(<animal _nm_="Pet"><gift _nm_="Gift"/><food _nm_="Food" count="3"/></animal>)");
}

struct SalesEditor : LevelEditor {
    [[nodiscard]] QListWidget& campaign() const { return widget<QListWidget>("preloadTreeWidget"); }
    [[nodiscard]] QString stored(int group = 0) const {
        return dataOf("salesmanager").value({{"users_group", group}, {"campaign", 0}}, "ev_evs");
    }
};

TEST_F(SalesEditor, ACampaignIsComposedOfDeclaredEvents) {
    open("salesmanager");
    // The six groups are present without any XML, and on this tab rows can be neither added nor
    // deleted.
    EXPECT_EQ(list(1).model()->rowCount(), 6);
    EXPECT_FALSE(isEnabled("addLevel1PushButton") || isEnabled("deleteLevel1PushButton"));
    showTab("Declared event");
    EXPECT_FALSE(isEnabled("pushButton") || isEnabled("addLevel2ComboBox"));
    for (const char* id : {"7", "3", "9"}) {
        add(1);
        rename(1, QString("e") + id);
        setValue(browser(1), "ev_id", id);
    }
    press("deleteLevel1PushButton");
    EXPECT_EQ(outline(list(1)), "e7 e3 e9");
    prompts.answers = {Answer::Yes};
    press("deleteLevel1PushButton");
    EXPECT_TRUE(prompts.said("Are you sure you want to delete property?\ne"));

    showTab("Users group");
    add(2, "campaign");
    press("pushButton");
    // Takes both declared events, 7 and 3. Moving e7 once more gives 7,3,7, as a campaign may hold
    // an event twice.
    press("moveAllRight");
    selectRow(widget<QListWidget>("screensList"), "e7");
    press("moveRight");
    EXPECT_EQ(stored(), "7,3,7");
    selectRow(campaign(), "e3");
    // e3 stays selected while it moves: up to 3,7,7, no further at the top, down again to 7,3,7,
    // then out of the list, which leaves 7,7.
    for (const auto& [button, ids] :
         {std::pair("moveUp", "3,7,7"), std::pair("moveUp", "3,7,7"), std::pair("moveDown", "7,3,7"),
          std::pair("moveLeft", "7,7"), std::pair("moveAllLeft", "")}) {
        press(button);
        EXPECT_EQ(stored(), ids) << button;
    }
}

TEST_F(SalesEditor, TheCampaignFollowsTheSelectionAndNamesWhatIsMissing) {
    open("salesmanager", R"(<users_group _nm_="A"><event/><campaign ev_evs="1,8"/></users_group><users_group _nm_="B"/>
        <event_declaration _nm_="one" ev_id="1"/>)");
    press("pushButton");
    selectRow(list(2), "Event");
    // The selected block is an event and not a campaign, so there is nothing to move the declared
    // events into.
    EXPECT_FALSE(press("moveAllRight"));
    showKind(2, "campaign");
    selectRow(list(2), "Campaign");
    EXPECT_EQ(outline(campaign()), "one");
    // The whole list of messages is compared, so the missing event may be reported only once.
    EXPECT_EQ(prompts.texts(), QStringList{"Event with id = 8 was not found"});

    selectRow(list(1), "B");
    EXPECT_EQ(outline(campaign()), "");
    EXPECT_FALSE(press("moveAllLeft"));
    // The undeclared id 8 has no row in the list, yet showing the campaign must not drop it from
    // the stored value.
    EXPECT_EQ(stored(), "1,8");
}

TEST_F(SalesEditor, AFixedGroupShowsInTheUsersLanguageAndKeepsItsStoredName) {
    // A QTranslator without a loaded file reports itself empty, so isEmpty is overridden. The null
    // string for other texts makes Qt fall back to the source text.
    struct English : QTranslator {
        [[nodiscard]] bool isEmpty() const override { return false; }
        QString translate(const char*, const char* source, const char*, int) const override {
            return QString(source) == "Сломавшие игру" ? "Cheaters" : QString();
        }
    } english;
    QCoreApplication::installTranslator(&english);
    // The change of language is announced later, and would build the open editor anew.
    QCoreApplication::sendPostedEvents();
    open("salesmanager");
    const QString before = xmlOf("salesmanager");
    selectRow(list(1), "Cheaters");
    // The displayed name, the same with spaces around it and an empty one count as no change.
    // Storing "Cheaters" would overwrite the source text with its translation.
    for (const char* typed : {"Cheaters", " Cheaters ", ""}) {
        rename(1, typed);
        EXPECT_EQ(list(1).currentIndex().data(), "Cheaters");
    }
    EXPECT_EQ(xmlOf("salesmanager"), before);
    rename(1, "Hackers");
    EXPECT_EQ(dataOf("salesmanager").blockName({{"users_group", 5}}), "Hackers");
}

struct EffectEditor : LevelEditor {
    /// Without a `path` the wizard has the archive of the last time.
    void import(const QString& path, int effect = 0) {
        files.answers = QStringList{path};
        // The press below returns only when the wizard is done, so the steps inside it are posted
        // first and run in the wizard's event loop. After a refused archive the next button is not
        // visible, and cancelling lets the press return.
        QTimer::singleShot(0, dialog, [this, effect] {
            press("openEffectArchive");
            widget<QComboBox>("effectSelect").setCurrentIndex(effect);
            press(dialog->findChild<QWidget*>("nextPushButton")->isVisible() ? "nextPushButton" : "cancelPushButton");
        });
        press("importEffect");
    }
    [[nodiscard]] QString archive(const QByteArray& effects) const {
        // Shape 3 has a full path with a capital letter while the zip entry is spark.png, so
        // images are matched by file name regardless of case. The broken image has an index equal
        // to an image id of the project: left in res by mistake, it would pass for a real image.
        const QByteArray shapes = R"(<SHAPES><IMAGE INDEX="3" URL="C:\fx\Spark.png"/><IMAGE INDEX="5" URL="smoke.png"/>
            <IMAGE INDEX=")" + QByteArray::number(imageId) +
                                  R"(" URL="broken.png"/></SHAPES>)";
        return folder.write("fx.eff", test::zipOf({{"spark.png", test::pngOf({8, 8})},
                                                   {"smoke.png", test::pngOf({6, 4})},
                                                   {"broken.png", "no image"},
                                                   {"data.xml", "<FX>" + effects + shapes + "</FX>"}}));
    }
    static QByteArray particle(int shape) {
        return "<PARTICLE><SHAPE_INDEX>" + QByteArray::number(shape) + "</SHAPE_INDEX></PARTICLE>";
    }
    [[nodiscard]] QString imageOf(int effect, int particle) const {
        const QString id = dataOf("effect").value({{"EFFECT", effect}, {"PARTICLE", particle}}, "res");
        return id.isEmpty() ? id : bench().storage.resources().base.images.value(id.toInt()).fileName();
    }
};

TEST_F(EffectEditor, TwoEffectsOfAnArchiveBringTheirImagesAndAreEditedToTheFourthLevel) {
    open("effect");
    import(archive(R"(<EFFECT NAME="Fire">)" + particle(3) + particle(3) + R"(</EFFECT><EFFECT NAME="../Fog">)" +
                   particle(5) + particle(imageId) + "</EFFECT>"));
    // broken.png is used by the second effect alone, so importing Fire must not mention it.
    EXPECT_EQ(prompts.texts(), QStringList());
    import({}, 1);
    EXPECT_TRUE(prompts.said("broken.png"));
    EXPECT_EQ(outline(list(1)), "Fire ../Fog");

    selectRow(list(2), "Particle");
    add(3);
    add(4);
    add(4);
    setValue(browser(4), "VALUE", "0.5");
    // Deletes the first key, so the one that gets stored must be the second, with 0.5.
    list(4).setCurrentIndex(list(4).model()->index(0, 0));
    prompts.answers = {Answer::Yes};
    press("deleteLevel4PushButton");
    dialog->close();
    reopen();
    EXPECT_TRUE(xmlOf("effect").contains(R"(<TRACK nm="Track"><KEY nm="Key" VALUE="0.5"/></TRACK>)"))
        << xmlOf("effect");
    // Both Fire particles share one image. The effect's name becomes the folder, and ../Fog turns
    // into _._Fog, so it cannot lead out of its parent folder. The broken image leaves res empty.
    EXPECT_EQ((QStringList{imageOf(0, 0), imageOf(0, 1), imageOf(1, 0), imageOf(1, 1)}),
              (QStringList{"Fire/Spark.png", "Fire/Spark.png", "_._Fog/smoke.png", ""}));
}

TEST_F(EffectEditor, AFailedImportSaysSoAndChangesNothing) {
    open("effect");
    import(folder.write("text.eff", "no zip"));
    EXPECT_TRUE(prompts.said("no zip archive"));
    import(archive(R"(<EFFECT NAME="Fire" NOVEL="1"/>)"));
    EXPECT_TRUE(prompts.said("NOVEL"));
    // One message for each of the two failed imports; neither may leave a part of an effect
    // behind.
    EXPECT_EQ(prompts.shown.size(), 2U);
    EXPECT_EQ(xmlOf("effect"), "");
}

} // namespace
} // namespace tessarine::level
