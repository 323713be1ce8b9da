/*
 * Opens the input as a project in the level editor, saves it, closes it and opens it again. Input
 * that does not open, has no current layout or can't be saved is passed over; after a successful
 * save the project must open again with the same number of objects. The settings and the catalogue
 * come from a model editor that is built once per process, while the document and its storage are
 * new for each input.
 */
#include "project/model/scans/ReferenceScans.h"
#include "tests/fuzz/targets/InputFiles.h"
#include "tests/fuzz/targets/Targets.h"
#include "tests/support/project/TestEditor.h"

namespace tessarine::fuzz {
namespace {

using namespace level;

/// An editor with nothing open, on the settings and the catalogue that it takes too long to read for every input.
struct Editor {
    explicit Editor(const test::TestEditor& model) : sets(model.sets) {
        settings.editor = model.settings.editor;
        settings.user = model.settings.user;
        settings.layouts = model.settings.layouts;
        settings.platforms = model.settings.platforms;
        // These two folders must not come from the model, or the inputs would share options and
        // backups and no longer run alone.
        settings.editor.projectOptionsDir = own.path();
        settings.editor.bakSaveDir = own / "backups";
    }

    test::QtTemporaryFolder own;
    test::RecordingPrompts prompts;
    test::ManualClock clock;
    ObjectTypeSets sets;
    EditorSettings settings;
    // The document and the storage get references to the members above, so they must be declared
    // after them. This order also destroys them first.
    ProjectDocument document{sets, prompts};
    ProjectDataManager storage{document, sets, settings, clock};
};

// The scenes add to one list, so its size is the sum over the whole layout.
int countObjects(const Layout& layout) {
    QVector<SceneObject*> objects;
    for (const Scene* scene : layout.getScenes())
        scene->collectChildren(objects, false);
    return objects.size();
}

} // namespace

void project(std::string_view input) {
    static const test::TestEditor model;
    const test::TemporaryFolder folder;
    writeProject(folder, input);
    const QString path = fromPath(folder / "project.ridova");

    Editor editor(model);
    if (!editor.storage.openProject(path, {.projectName = "Game"}) || !editor.document.currentLayout())
        return;
    // The ids are not looked at afterwards; the walk over each scene is what is being tried.
    ResIds used;
    for (const Scene* scene : editor.document.currentLayout()->getScenes())
        getResIds(*scene, used);
    if (!editor.storage.saveProject())
        return;

    // Counted before the project is closed, while the current layout is still there.
    const int objects = countObjects(*editor.document.currentLayout());
    editor.storage.closeProject();
    // What the editor has saved itself must open again. The texts of the prompts are added because
    // they may tell why it did not.
    ASSERT_TRUE(editor.storage.openProject(path, {.projectName = "Game"})) << editor.prompts.texts().join('\n');
    EXPECT_EQ(countObjects(*editor.document.currentLayout()), objects);
}

} // namespace tessarine::fuzz
