#pragma once

#include "project/storage/ProjectDataManager.h"
#include "tests/support/qt/Fakes.h"
#include "tests/support/qt/QtTesting.h"

#include <QColor>

namespace tessarine::test {

/// The size of a generated project.
struct ProjectSize {
    int screens = 100;
    int scenes = 500;
    int objects = 50'000;
};

/// An editor without windows, with settings and a folder of its own. It makes projects for tests and opens them.
class TestEditor {
public:
    /// The shipped object catalogue, or a small fixed one with "image", "text", "button", "machine", "options",
    /// "isomap", "levels" and "stat".
    enum class Types { Shipped, Sample };

    explicit TestEditor(Types types = Types::Shipped, const QString& userName = "Ann");

    /// Creates and opens an empty project in `folder`, with layouts "L1_Global_Free", "L2_Global_Free", ... of 1024 by
    /// 768 and the resource base "res". Gives the path of its project file.
    QString createProject(const QString& name = "Game", level::SaveMode mode = level::SaveMode::OneFile,
                          int layouts = 1);

    [[nodiscard]] level::Layout& layout() const { return *document.currentLayout(); }

    // These add to the current layout with new ids, and write no project file.
    level::Screen& addScreen(const QString& name, level::ProjectFolder* parent = nullptr);
    level::ProjectFolder& addFolder(const QString& name);
    /// It fills the screen.
    level::Scene& addScene(level::Screen& screen, const QString& name);
    level::SceneObject& addObject(level::SceneObject& parent, const QString& type, const QString& name,
                                  const level::PropertyList& values = {});

    /// Puts a picture of one colour, with its pivot in the middle, into the resource base. Gives its id.
    int addImage(const QString& name, QSize size, const QColor& colour = Qt::red);
    /// Puts the picture with the id 0 there, which every export needs. AssetComposer would at its first start.
    void addSystemImage();
    /// Puts an English text into the texts base. Gives its id.
    int addText(const QString& text);

    /// Fills the open project evenly with groups of images, buttons and scripted machines, as far as the catalogue has
    /// these types.
    void generate(ProjectSize size);

    QtTemporaryFolder folder;
    RecordingPrompts prompts;
    /// Waiting for a lock takes no real time.
    ManualClock clock;
    level::ObjectTypeSets sets;
    level::EditorSettings settings;
    level::ProjectDocument document{sets, prompts};
    level::ProjectDataManager storage{document, sets, settings, clock};

private:
    void storeImage(int id, const QString& name, QSize size, const QColor& colour);
};

} // namespace tessarine::test
