/*
 * Runs the same checks on the editor of each object type in kEditors. The fixture stores the row's
 * XML in a sample object before any editor opens, and the tests then find widgets by Qt class or
 * by object name, so they need no knowledge of a single editor's layout. Two walks do most of the
 * work: tryEverythingShown() pokes at the visible widgets of an editor that must not edit, and
 * faultsWithBlocksFrom() adds blocks level by level to look for cut texts. Both run once per tab
 * through eachTab().
 */
#include "tests/support/editors/EditorsRig.h"
#include "tests/support/smallscreen/SmallScreen.h"
#include "tests/support/smallscreen/WholeTexts.h"

#include <QAbstractButton>
#include <QApplication>
#include <QComboBox>
#include <QHeaderView>
#include <QOpenGLWidget>
#include <QPlainTextEdit>
#include <QTabWidget>
#include <QTest>

namespace tessarine::level {
namespace {

struct Editor {
    // Names the object in the sample as well as its type, and ends the test's name, so it must be
    // unique and made of letters, digits and underscores.
    const char* type;
    const char* title;
    /// Empty when the place is not remembered.
    const char* settingsName;
    /// With something that the catalogue does not know.
    const char* xml;
    /// A row that the data makes the editor show.
    const char* shownRow;
};

// Each XML needs new="1", which has to survive opening and closing the editor. An <odd/> is looked
// for afterwards just in the rows that have one.
const Editor kEditors[] = {
    {"economics", "Economics setup", "economics", R"(<loc_hid _nm_="A" new="1"><level/><odd/></loc_hid><loc_hid/>)",
     "A"},
    {"activezone", "Activezone setup", "activezone", R"(<reaction _nm_="A" new="1"/><reaction/>)", "A"},
    {"salesmanager", "Salesmanager setup", "ObjectSalesmanagerDialog",
     R"(<users_group _nm_="A" new="1"><campaign ev_evs="1"/></users_group><event_declaration ev_id="1"/>)", "A"},
    {"stat", "Stat setup", "ObjectStatDialog",
     R"(<events><globalparam/><event folder="2" name="A" new="1"/><event folder="1" name="B"><param/></event>
        <odd/><event folder="2" name="C"/></events>)",
     "A"},
    {"splitmanager", "Splitmanager setup", "ObjectSplitManagerDialog",
     R"(<splitset nm="A" new="1"><split/></splitset>)", "A"},
    {"taskorganizer", "Taskorganizer setup", "ObjectTaskorganizerDialog",
     R"(<task _nm_="A" new="1"><subt1/></task><task/>)", "A"},
    {"effect", "Effect setup", "ObjectEffectDialog", R"(<EFFECT nm="A" new="1"><PARTICLE/></EFFECT>)", "A"},
    {"builder", "Builder setup", "", R"(<building nm="A" new="1"><step/></building>)", "A"},
    {"pet", "Petmanager setup", "ObjectPetsDialog", R"(<animal _nm_="A" new="1"><food/></animal>)", "A"},
    {"isomap", "Isomap setup", "ObjectIsomapDialog",
     R"(<edge n1="7" n2="-3"/><node nm="A" new="1"/><crossroad n="9" nodes="4,5"/>)", "A"},
    {"animation", "Animations setup", "ObjectAnimationsDialog", R"(<rotation new="1"><knot end_value="9"/></rotation>)",
     ""},
};

struct EveryEditor : testing::TestWithParam<Editor>, test::EditorsRig {
    EveryEditor() {
        createSample({type});
        setXml(type, GetParam().xml);
    }

    // Looks at views on hidden tabs too, since findChildren() does not ask for visibility. An
    // empty text stands for no row to look for and passes.
    [[nodiscard]] bool showsRow(const QString& text) const {
        const auto shows = [&](const QAbstractItemView* view) { return test::rowNamed(*view, text).isValid(); };
        return text.isEmpty() || std::ranges::any_of(dialog->findChildren<QAbstractItemView*>(), shows);
    }

    /// Whatever mouse and keys can do to the rows of a view.
    static void tryEverythingIn(QAbstractItemView& view) {
        // The -1 lifts the limit on hits and the recursive flag goes down into child rows, so
        // nested blocks are tried as well as top ones.
        for (const QModelIndex& index : view.model()->match(view.model()->index(0, 0), Qt::DisplayRole, "*", -1,
                                                            Qt::MatchWildcard | Qt::MatchRecursive)) {
            // A property browser is tried in its second column, other views in their first.
            const QModelIndex cell = index.siblingAtColumn(qobject_cast<CommonPropertyBrowser*>(&view) ? 1 : 0);
            EXPECT_FALSE(test::typeInCell(view, cell, "7"));
            for (const Qt::Key key : {Qt::Key_Delete, Qt::Key_Space})
                QTest::keyClick(&view, key);
        }
        EXPECT_FALSE(view.dragEnabled()) << view.objectName();
    }

    void tryEverythingShown() const {
        for (QWidget* each : dialog->findChildren<QWidget*>()) {
            // A header is itself a QAbstractItemView, so it has to be left out before the branch
            // for views below. Visibility is asked at each widget's turn because an earlier click
            // may have changed it.
            if (!each->isVisible() || qobject_cast<QHeaderView*>(each))
                continue;
            if (auto* button = qobject_cast<QAbstractButton*>(each))
                button->click();
            else if (auto* view = qobject_cast<QAbstractItemView*>(each))
                tryEverythingIn(*view);
            else if (qobject_cast<QOpenGLWidget*>(each))
                QTest::mouseClick(each, Qt::RightButton);
            else if (qobject_cast<QPlainTextEdit*>(each))
                QTest::keyClicks(each, "typed");
        }
    }

    // An editor without tabs gets one visit. Events are processed first so that the page just
    // chosen is laid out when visit() looks at it.
    void eachTab(const std::function<void()>& visit) const {
        auto* tabs = dialog->findChild<QTabWidget*>();
        for (int tab = 0; tab < (tabs ? tabs->count() : 1); ++tab) {
            if (tabs)
                tabs->setCurrentIndex(tab);
            QCoreApplication::processEvents();
            visit();
        }
    }

    void tryEverythingOnEveryTab() const {
        eachTab([this] { tryEverythingShown(); });
    }

    /// What is cut while the editor shows a new block of each kind of that level and of those below.
    [[nodiscard]] QStringList faultsWithBlocksFrom(int level) const {
        QStringList found;
        // The object names carry the level, and the recursion ends at the first level that has no
        // add button. A level with a button but no list of kinds gets one block. With two kinds on
        // level 1, for example, level 2 is gone through twice, once inside a block of each kind.
        auto* kinds = dialog->findChild<QComboBox*>(QString("addLevel%1ComboBox").arg(level));
        auto* add = dialog->findChild<QAbstractButton*>(QString("addLevel%1PushButton").arg(level));
        for (int kind = 0; add && kind < (kinds ? kinds->count() : 1); ++kind) {
            if (kinds)
                kinds->setCurrentIndex(kind);
            add->click();
            // A new block may start with its name being edited. Return ends that, so the texts are
            // measured with the row itself on show.
            if (auto* name = qobject_cast<QLineEdit*>(dialog->focusWidget()))
                QTest::keyClick(name, Qt::Key_Return);
            QCoreApplication::processEvents();
            found += test::cutTexts(*dialog) + faultsWithBlocksFrom(level + 1);
        }
        // The same cut text turns up again with each further block, so it is reported once.
        found.removeDuplicates();
        return found;
    }

    const QString type = GetParam().type;
};

TEST_P(EveryEditor, ShowsItsObjectKeepsWhatItDoesNotKnowAndRemembersItsSize) {
    openEditor(type);
    ASSERT_TRUE(dialog);
    EXPECT_EQ(dialog->windowTitle(), QString(GetParam().title) + "  " + type);
    // A change of language sets the title anew, and the object's name has to be put back behind
    // it.
    QEvent languageChange(QEvent::LanguageChange);
    QApplication::sendEvent(dialog, &languageChange);
    EXPECT_EQ(dialog->windowTitle(), QString(GetParam().title) + "  " + type);
    EXPECT_TRUE(showsRow(GetParam().shownRow));

    dialog->resize(1300, 777);
    QTest::keyClick(dialog, Qt::Key_Escape);
    EXPECT_FALSE(dialog->isVisible());
    const QString key = GetParam().settingsName;
    // Where no settings name is given, the size must not be found under the dialog's object name
    // either. For "economics" both sides are true, for "builder" both are false.
    EXPECT_EQ(settings.editor.dialogSize(key.isEmpty() ? dialog->objectName() : key) == QSize(1300, 777),
              !key.isEmpty());

    reopen();
    EXPECT_THAT(xmlOf(type).toStdString(), testing::HasSubstr(R"(new="1")"));
    EXPECT_EQ(xmlOf(type).contains("<odd/>"), QString(GetParam().xml).contains("<odd/>"));
    EXPECT_EQ(prompts.texts(), QStringList());
}

TEST_P(EveryEditor, FitsASmallScreen) {
    // Has to exist before the dialog opens, so that the dialog is sized for it.
    const test::SmallScreen screen;
    openEditor(type);
    EXPECT_EQ(screen.faultsOf(*dialog), QStringList());
    eachTab([&] { EXPECT_EQ(faultsWithBlocksFrom(1), QStringList()); });
}

TEST_P(EveryEditor, LeavesAFreshObjectAsItIsUntilItIsEdited) {
    // Storing the XML in the constructor was a change, so the document is reopened to start out
    // unmodified. The object with the 2 in its name was given no XML by this test, and merely
    // visiting its tabs must not write defaults into it.
    reopen();
    const QString fresh = type + '2';
    const QString before = xmlOf(fresh);
    openEditor(fresh);
    eachTab([] {});
    dialog->close();
    EXPECT_EQ(xmlOf(fresh), before);
    EXPECT_FALSE(document.isModified());
}

TEST_P(EveryEditor, OnlyShowsASceneThatThisUserHasNotLocked) {
    trigger(Action::SaveProjectSplit);
    ASSERT_TRUE(bench().project.isMultiUser());
    const QString before = xmlOf(type);
    bench().project.selectById(object(type).id());
    ASSERT_TRUE(bench().objectEditors.openObjectEditor(object(type)));
    dialog = window.findChild<ObjectEditorDialog*>();
    EXPECT_TRUE(showsRow(GetParam().shownRow));
    // Comparing the XML alone would miss an edit that is made and then taken back; counting the
    // signals catches it. The count starts after the dialog is open.
    int changes = 0;
    QObject::connect(&document.context(), &ModelContext::itemChanged, dialog, [&] { ++changes; });

    tryEverythingOnEveryTab();
    dialog->close();
    EXPECT_FALSE(dialog->isVisible());
    EXPECT_EQ(xmlOf(type), before);
    EXPECT_EQ(changes, 0);
    EXPECT_TRUE(starter.calls.empty());
}

TEST_P(EveryEditor, OnlyShowsForAsLongAsReadModeLasts) {
    openEditor(type);
    const QString before = xmlOf(type);
    const auto rows = [&] {
        QStringList rows;
        for (const auto* view : dialog->findChildren<QAbstractItemView*>()) {
            // The list that drops down from a combo box is a view too, but lives in a window of
            // its own, so the window test leaves it out.
            if (view->window() == dialog && !view->inherits("QHeaderView") &&
                !qobject_cast<const CommonPropertyBrowser*>(view))
                rows << view->currentIndex().data().toString();
        }
        for (const auto* box : dialog->findChildren<QComboBox*>(QRegularExpression("^addLevel")))
            rows << box->currentText();
        return rows.join(' ');
    };
    // The second time, the inner lists are filled.
    for (int level = 0; level < 2; ++level) {
        for (auto* box : dialog->findChildren<QComboBox*>(QRegularExpression("^addLevel")))
            box->setCurrentIndex(box->count() - 1);
        for (auto* view : dialog->findChildren<QAbstractItemView*>()) {
            // Picks the second row where there is one, so that a view falling back to its first
            // row would show up in the comparison.
            if (view->window() == dialog && view->model() && view->model()->rowCount() > 0)
                view->setCurrentIndex(view->model()->index(std::min(view->model()->rowCount() - 1, 1), 0));
        }
    }
    const QString place = rows();
    // Going into read mode and out again must both leave the chosen rows alone.
    for (const bool exporting : {true, false})
        bench().project.setReadMode(exporting);
    EXPECT_EQ(rows(), place);
    bench().project.setReadMode(true);
    ASSERT_FALSE(qobject_cast<ObjectEditorDialog*>(dialog)->isEditable());
    EXPECT_TRUE(dialog->isVisible() && showsRow(GetParam().shownRow));
    tryEverythingOnEveryTab();
    EXPECT_EQ(xmlOf(type), before);

    bench().project.setReadMode(false);
    EXPECT_TRUE(qobject_cast<ObjectEditorDialog*>(dialog)->isEditable());
}

TEST_P(EveryEditor, ClosesWhenItsDataGoes) {
    // The clone has equal contents but is another object, so an editor that went on would hold
    // data no longer in use. The change of type has to come last, since after it the object has no
    // such editor to open.
    const std::function<void()> ways[] = {
        [&] { object(type).setSpecialData(dataOf(type).clone()); },
        [&] { object(type).changeProperty("type", "image"); },
    };
    for (const auto& takeAway : ways) {
        openEditor(type);
        // With an edit under way.
        if (auto* view = dialog->findChild<QAbstractItemView*>("level1PropertyListWidget"))
            test::typeInCell(*view, test::rowNamed(*view, "A"), "typed", false);
        takeAway();
        EXPECT_FALSE(dialog && dialog->isVisible());
        // Carries out pending deleteLater() calls now, so that the old dialog is gone before the
        // next round opens one.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }
}

INSTANTIATE_TEST_SUITE_P(Of, EveryEditor, testing::ValuesIn(kEditors),
                         [](const auto& each) { return each.param.type; });

} // namespace
} // namespace tessarine::level
