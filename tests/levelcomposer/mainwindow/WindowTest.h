#pragma once

#include "tests/support/qt/QtTesting.h"

#include "project/model/Messages.h"
#include "project/model/items/Scene.h"
#include "tests/support/window/WindowRig.h"

namespace tessarine::level {

/// The window with a saved project of two screens; the second shows a scene with one image.
struct WindowTest : testing::Test, test::WindowRig {
    WindowTest() : WindowRig(Types::Sample), path(createProject()), imageId(addImage("ball", {100, 50})) {
        addScreen("First");
        objectId =
            addObject(addScene(addScreen("Second"), "Stage"), "image", "ball", {{"res", QString::number(imageId)}})
                .id();
        saveAndOpen();
    }

    [[nodiscard]] SceneObject& object() const { return *layout().findObject(objectId); }
    void moveObject(const QString& x) const { object().changeProperty("x", x); }
    /// What another editor finds in the files.
    [[nodiscard]] QString savedX() const {
        TestEditor reader(Types::Sample, "Bob");
        EXPECT_TRUE(reader.storage.openProject(path, {.forExportProgram = true}));
        return reader.layout().findObject(objectId)->value("x");
    }
    template <typename Widget>
    static Widget& child(const QWidget& parent, const char* name) {
        return *parent.findChild<Widget*>(name);
    }

    QString path;
    int imageId;
    int objectId = 0;
    ProjectSession& session = bench().session;
    Project& project = bench().project;
};

} // namespace tessarine::level
