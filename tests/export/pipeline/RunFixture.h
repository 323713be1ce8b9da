/*
 * Builds a small project on disk, exports it and reads back what the export left. The members
 * create the project's content in the order of their declaration, then the constructor adds the
 * rest, saves, and selects the first layout. A test may change `settings`, `host` or `tools`
 * before it calls `run()`, which notes the output folders; the helpers for the log and the
 * layout's files depend on those.
 */
#pragma once

#include "tests/support/exporting/AssetStage.h"

#include "export/pipeline/ExportRun.h"

#include <QDirIterator>

namespace tessarine::exporting {

/// A saved project of two layouts with a picture and a text, and its export.
class RunFixture : public testing::Test {
protected:
    RunFixture() {
        editor.addSystemImage();
        editor.settings.editor.exportHelperPath = editor.folder / "cache";
        editor.addObject(scene, "image", "logo", {{"res", QString::number(picture)}});
        editor.addText("Unused");
        write("text.xml", editor.folder.read("Game/text.xml").replace("<ts>", R"(<ls><l n="en" e="1"/></ls><ts>)"));
        write("text.db", "all texts");
        // GoogleTest's ASSERT macros cannot be used in a constructor, so after a failed save the
        // test still runs.
        EXPECT_TRUE(editor.storage.saveProject());
        settings.exportRoot = editor.folder / "out";
        settings.checkedLayoutNames = QStringList{kFirstLayout};
        host.skipping = true;
    }

    bool run(RunKind kind = RunKind::Program) {
        editor.clock.sleep(1000);
        ExportRun run(editor.storage, host, settings, kind, tools);
        const bool succeeded = run.exportProject();
        // Noted even when the export fails, so that a test can print `log()` to explain the
        // failure.
        dated = run.exportFolder();
        build = run.exportPvrFolder() + '/';
        return succeeded;
    }

    void write(const QString& name, const QByteArray& bytes) const { editor.folder.write("Game/" + name, bytes); }
    // A file that can't be read gives the same empty bytes as an empty one.
    static QByteArray read(const QString& path) { return readFile(path).valueOr({}); }
    [[nodiscard]] QString layoutFile(const QString& name) const {
        return build + "platforms/" + kFirstLayout + '/' + name;
    }
    [[nodiscard]] QString log() const { return read(dated + "exportLog.txt"); }

    /// The lines of the log that have a time, without it.
    [[nodiscard]] QStringList steps() const {
        return log().split('\n').filter(QRegExp("^\\[")).replaceInStrings(QRegExp(R"(^\[\d\d-\d\d-\d\d\])"), "");
    }
    // `indexOf` must match the whole line, hence the ".*" for what precedes the words. Found at
    // index 5, it gives 4, the lines between the first and it; not found, it gives -2.
    [[nodiscard]] int echoedLines() const { return log().split('\n').indexOf(QRegExp(".*Update resource base")) - 1; }

    static QMap<QString, QByteArray> filesIn(const QString& folder) {
        QMap<QString, QByteArray> files;
        for (QDirIterator file(folder, QDir::Files, QDirIterator::Subdirectories); file.hasNext();) {
            const QString path = file.next();
            // Keyed by relative path, so that the contents of two folders can be compared
            // directly.
            files.insert(QDir(folder).relativeFilePath(path), read(path));
        }
        return files;
    }

    static inline const QString kFirstLayout = "L1_Global_Free";
    static inline const QString kSecondLayout = "L2_Global_Free";

    // Must stay first: the members below are initialised through it, and `levels` also needs
    // `text`.
    test::TestEditor editor{test::TestEditor::Types::Sample};
    QString projectFile = editor.createProject("Game", level::SaveMode::OneFile, 2);
    level::Screen& screen = editor.addScreen("first");
    level::Scene& scene = editor.addScene(screen, "scene");
    int picture = editor.addImage("logo", {40, 30});
    int text = editor.addText("Hello");
    level::SceneObject& levels = editor.addObject(scene, "levels", "levels", {{"txtID", QString::number(text)}});

    ExportSettings settings;
    test::RecordingExportHost host;
    ToolRunner* tools = nullptr;
    /// The folders of the last run; both end with "/".
    QString dated;
    QString build;
};

} // namespace tessarine::exporting
