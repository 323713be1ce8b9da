/*
 * Checks the English translations of the four editors from two sides. The first test scans the C++
 * sources for string literals and compares them with the translation files, so that no Russian
 * text lacks a translation and no entry outlives its text. The others build real windows and
 * dialogs and search the texts they show for Cyrillic, or check which translation file is chosen.
 * The loaded translation outlasts a test body, so the fixture resets it after each test.
 */
#include "tests/support/qt/QtTesting.h"

#include "assetcomposer/app/TAssetComposer.h"
#include "assetcomposer/app/dialogs/InputDialogs.h"
#include "assetcomposer/base/UserTexts.h"
#include "common/environment/Translation.h"
#include "common/ui/MessageBoxPrompts.h"
#include "project/model/items/Scene.h"
#include "tests/support/files/TestFolders.h"
#include "tests/support/programs/RecordingLink.h"
#include "tests/support/qt/ScriptedFileChooser.h"
#include "tests/support/window/WindowRig.h"

#include <QAbstractItemView>
#include <QApplication>
#include <QComboBox>
#include <QDirIterator>
#include <QRegularExpression>
#include <QTabBar>
#include <QTimer>
#include <QXmlStreamReader>

namespace tessarine {
namespace {

using testing::IsEmpty;

// Keeps the texts with a Cyrillic letter anywhere. The dot has to match line breaks, or a text
// whose first line is Latin, such as "a\nтип", would slip through.
QStringList russian(const QStringList& texts) {
    // AssetComposer's preview of a Cyrillic font is meant to be in it. An alphabet is no text, nor are the truth values
    // of spreadsheets.
    return texts.filter(QRegularExpression("^(?!Чушь: гид|Чуєш їх|абвгд|TRUE WAHR|FALSE FALSCH).*\\p{Cyrillic}",
                                           QRegularExpression::DotMatchesEverythingOption));
}

/// The string literals of a C++ file, with neighbours joined as the compiler joins them.
QStringList literalsOf(const QString& code) {
    // Group 1 holds the body of a raw string, group 2 that of an ordinary one, where a backslash
    // takes the next character with it so that an escaped quote does not end the literal.
    static const QString literal = R"re(R"\((.*?)\)"|"((?:\\.|[^"\\\n])*)")re";
    static const QRegularExpression piece(literal);
    // Comments and character constants come first so that a quote inside them cannot open a
    // string. The literal pattern brings its own numbered groups along, hence the name for the
    // whole run.
    static const QRegularExpression token(R"(//[^\n]*|'(?:\\.|[^'\\])'|(?<run>(?:(?:)" + literal + R"()\s*)+))");
    QStringList literals;
    for (auto tokens = token.globalMatch(code); tokens.hasNext();) {
        // A comment or character constant adds an empty entry too, as its run is empty; the
        // Cyrillic filter drops it later.
        QString& text = *literals.insert(literals.end(), QString());
        for (auto pieces = piece.globalMatch(tokens.next().captured("run")); pieces.hasNext();) {
            const QRegularExpressionMatch match = pieces.next();
            // One of the two captures is empty for each piece, so both can be appended. Escapes
            // are resolved in ordinary literals alone: "a\n" "b" becomes a, a line break and b.
            text += match.captured(1) + match.captured(2).replace("\\n", "\n").replace("\\\"", "\"");
        }
    }
    return literals;
}

QStringList literalsIn(const QStringList& folders) {
    QStringList literals;
    for (const QString& folder : folders) {
        QDirIterator files(fromPath(test::sourceFolder()) + '/' + folder, {"*.cpp", "*.h"}, QDir::Files,
                           QDirIterator::Subdirectories);
        while (files.hasNext())
            literals << literalsOf(QString::fromUtf8(*readFile(files.next())));
    }
    return literals;
}

struct Source {
    QByteArray context;
    QString text;
};

// In a .ts file the name of a context precedes its messages, so the latest name read belongs to
// every source up to the next one. An XML error also ends the loop, as atEnd() is then true.
QList<Source> translatedSources(Program program) {
    QXmlStreamReader xml(
        *readFile(fromPath(test::sourceFolder()) + "/translations/" + programName(program) + "_en.ts"));
    QByteArray context;
    QList<Source> sources;
    while (!xml.atEnd()) {
        const bool starts = xml.readNext() == QXmlStreamReader::StartElement;
        if (starts && xml.name() == QLatin1String("name"))
            context = xml.readElementText().toUtf8();
        else if (starts && xml.name() == QLatin1String("source"))
            sources << Source{context, xml.readElementText()};
    }
    return sources;
}

// Descends through the children of column 0; the first call passes an invalid index to start at
// the top.
void addTextsOfRows(const QAbstractItemModel& model, const QModelIndex& parent, QStringList& texts) {
    for (int row = 0; row < model.rowCount(parent); ++row) {
        const QModelIndex index = model.index(row, 0, parent);
        texts << index.data().toString() << index.data(Qt::ToolTipRole).toString();
        addTextsOfRows(model, index, texts);
    }
}

QStringList textsOf(const QWidget& window) {
    QStringList texts{window.windowTitle()};
    for (const QObject* child : window.findChildren<QObject*>()) {
        // An object without such a property returns an invalid variant, which becomes a harmless
        // empty string.
        for (const char* property : {"text", "title", "windowTitle", "toolTip", "statusTip", "whatsThis"})
            texts << child->property(property).toString();
        if (const auto* view = qobject_cast<const QAbstractItemView*>(child); view && view->model())
            addTextsOfRows(*view->model(), {}, texts);
        // Tab titles are not properties of the bar, so they are fetched one by one.
        if (const auto* tabs = qobject_cast<const QTabBar*>(child)) {
            for (int tab = 0; tab < tabs->count(); ++tab)
                texts << tabs->tabText(tab);
        }
    }
    return texts;
}

struct Translations : testing::Test {
    static void speakEnglish(Program program) {
        loadTranslation(chosenTranslation(program, fromPath(test::binFolder())));
    }
    void TearDown() override { loadTranslation({}); }
};

TEST_F(Translations, CoverEveryRussianTextAndNoneThatIsGone) {
    const std::pair<Program, QStringList> editors[] = {
        {Program::LevelComposer, {"levelcomposer", "project", "common", "export"}},
        {Program::AssetComposer, {"assetcomposer", "common"}},
        {Program::TextComposer, {"textcomposer", "common/link"}},
        {Program::EditorHub, {"editorhub"}}};
    for (const auto& [program, folders] : editors) {
        SCOPED_TRACE(programName(program));
        speakEnglish(program);
        const QStringList literals = literalsIn(folders);
        for (const QString& text : russian(literals))
            EXPECT_THAT(russian({localised(text)}), IsEmpty());
        for (const auto& [context, source] : translatedSources(program)) {
            // Qt returns the source itself when it finds no translation, which the inequality
            // below detects.
            const QString english = QCoreApplication::translate(context, source.toUtf8());
            EXPECT_TRUE(literals.contains(source)) << source;
            EXPECT_NE(english, source);
            // Placeholders must agree in number: a source with %1 and %2 needs two percent signs
            // in English as well.
            EXPECT_EQ(english.count('%'), source.count('%')) << source;
        }
    }
}

TEST_F(Translations, ReachLevelComposersWindowWhichShowsTheSourceTextsWithoutThem) {
    // Builds a new window on each call, so that its texts are made under the translation loaded at
    // that time.
    const auto shownTexts = [] {
        test::WindowRig rig(test::WindowRig::Types::Sample);
        rig.createProject();
        const int id = rig.addObject(rig.addScene(rig.addScreen("First"), "Stage"), "image", "ball").id();
        rig.saveAndOpen();
        // Gives the properties panel an object, so that the texts of its rows are collected too.
        rig.bench().properties.setOwner(rig.layout().findObject(id));
        return textsOf(rig.bench().window);
    };
    speakEnglish(Program::LevelComposer);
    EXPECT_THAT(russian(shownTexts()), IsEmpty());
    // An empty folder offers no translation, and the Russian word then found shows that the check
    // above does look at translated texts.
    loadTranslation(chosenTranslation(Program::LevelComposer, test::QtTemporaryFolder().path()));
    EXPECT_THAT(shownTexts(), testing::Contains("тип"));
}

TEST_F(Translations, ReachAssetComposersWindowAndItsQuestions) {
    speakEnglish(Program::AssetComposer);
    MessageBoxPrompts prompts;
    test::ScriptedFileChooser files;
    SystemClock clock;
    test::RecordingStarter starter;
    test::RecordingLink link{peer::kAssetComposer};
    EXPECT_THAT(russian(textsOf(assets::TAssetComposer({prompts, files, clock, starter, link}))), IsEmpty());
    EXPECT_THAT(russian(textsOf(assets::TCreateNewProjectDialog(prompts, files, nullptr))), IsEmpty());

    QStringList asked;
    // The question blocks in its own event loop, so the timer must be set beforehand; it fires
    // inside that loop, reads the dialog and closes it, which counts as Cancel.
    QTimer::singleShot(0, [&asked] {
        asked = textsOf(*QApplication::activeModalWidget());
        QApplication::activeModalWidget()->close();
    });
    EXPECT_EQ(assets::askToReplace(prompts, "hero.png"), Answer::Cancel);
    EXPECT_THAT(russian(asked), IsEmpty());
    EXPECT_EQ(asked.filter("\nhero.png").size(), 1);
}

TEST_F(Translations, FollowLevelComposersLanguageOrElseTakeTheFirst) {
    const test::QtTemporaryFolder folder;
    // The files can be empty because they are found by name and not loaded here.
    for (const QString name : {"AssetComposer_de", "AssetComposer_fr", "TextComposer_de", "TextComposer_en"})
        folder.write("translations/" + name + ".qm", {});
    const auto settings = openSettings(Program::LevelComposer, getAppNameSuffix());
    // Only the language is carried over: fr selects AssetComposer_fr, while TextComposer has no fr
    // and gets de, the first of its two.
    settings->setValue("editor_current_lang", "LevelComposer_fr");
    EXPECT_EQ(chosenTranslation(Program::AssetComposer, folder.path()), folder / "translations/AssetComposer_fr");
    EXPECT_EQ(chosenTranslation(Program::TextComposer, folder.path()), folder / "translations/TextComposer_de");
    // A value left behind would steer the language of other tests. The checks above are EXPECT, so
    // a failure still reaches this line.
    settings->remove("editor_current_lang");
}

} // namespace
} // namespace tessarine
