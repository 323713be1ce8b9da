/*
 * Builds a small game project from images, an animation, a sound and a 3D model, then lets real
 * programs use it. The constructor has to add the resources before writeGame can put their ids
 * into the layout. One test starts the viewer and compares single pixels and recorded sound; the
 * other drives the editor's menus to pack atlases, then exports the game and opens the result.
 */
#include "tests/support/assets/AssetProject.h"

#include "tests/support/media/SmallestGame.h"
#include "tests/support/programs/Installation.h"
#include "tests/support/programs/ScriptedPeer.h"

#include <QBuffer>
#include <QPainter>

namespace tessarine::test {
namespace {

constexpr QRgb kRed = qRgb(255, 0, 0);
constexpr QRgb kGreen = qRgb(0, 255, 0);
constexpr QRgb kBlue = qRgb(0, 0, 255);
constexpr QRgb kWhite = qRgb(255, 255, 255);

/// A game whose resources have all come in through AssetComposer's commands.
struct AssetsInGameJourney : testing::Test, AssetProject {
    AssetsInGameJourney() {
        // With the pivot at the source's centre, an image stays where its uncropped 200 by 200
        // picture would lie, whatever the crop and the border change.
        project->options() = {.hPivot = assets::PivotPlacement::SourceCenter,
                              .vPivot = assets::PivotPlacement::SourceCenter,
                              .vBorder = 2,
                              .showFontAlert = false};
        project->saveProjectFile();
        adder.addImages(base(), {square("plate.png", kWhite), square("ring.png", kBlue, {60, 60, 80, 80})});
        // The hole covers 60 to 139 of the picture. With the picture's corner at (50, 50) on the
        // screen it lies from 110 to 189; through the mask, clicks there pass to the plate.
        find<assets::TImageResource>("ring")->setHasMask(true);
        assets::TAnimationResource* blink =
            adder.addAnimation(base(), {square("blink/1.png", kGreen), square("blink/2.png", kBlue)});
        blink->setFps(2);
        blink->setLoop(true);
        adder.addSounds(base(), {artFile("bell.wav", QByteArray::fromStdString(encodeWav(300)))});
        // A square of 100 by 100 at height 50, listed twice with opposite winding so that it has a
        // face to both sides. The pivot is put on its edge at x = 100.
        adder.add3DModels(base(), {objModel("wall.obj", "v 0 50 0\nv 100 50 0\nv 100 50 100\nv 0 50 100\nvt 0.5 0.5\n"
                                                        "f 1/1 2/1 3/1 4/1\nf 4/1 3/1 2/1 1/1\n")});
        find<assets::T3DModelResource>("wall")->setPivots(100, 50, 50);
        EXPECT_TRUE(project->saveBases());
        writeGame();
    }

    /// 160 pixels wide, inside a transparent margin of 20.
    QString square(const QString& name, QRgb colour, QRect hole = {}) const {
        QImage image(200, 200, QImage::Format_ARGB32);
        image.fill(Qt::transparent);
        QPainter painter(&image);
        painter.setClipRegion(QRegion(image.rect()) - hole);
        painter.fillRect(20, 20, 160, 160, QColor(colour));
        QBuffer encoded;
        image.save(&encoded, "png");
        return artFile(name, encoded.data());
    }

    void writeGame() const {
        QString layout = R"(<layout><stages><stg id="3" nm="all" x="0" y="0" w="800" h="600">
            <obj id="10" type="machine" x="150" y="150" res="%1">
                <st id="idle"><click go="hit"/></st><st id="hit"><init y="450"/></st></obj>
            <obj id="11" type="machine" x="150" y="150" z="1" res="%2">
                <st id="idle"><click go="hit"/></st><st id="hit"><play snd="%3"/><init x="400" y="450"/></st></obj>
            <obj id="12" type="image" x="400" y="150" res="%4"/>
            <obj id="13" type="object3d" x="700" y="300" mdl="%5"/>
            <obj id="14" type="options" sound="1"/>
            </stg></stages><screens><scr id="1" nm="one" w="800" h="600" c="ff203040"><stg id="3"/></scr></screens>
            </layout>)";
        // A call of arg() fills the lowest marker left, so the names have to stand in the order of
        // %1 to %5.
        for (const char* name : {"plate", "ring", "bell", "blink", "wall"})
            layout = layout.arg(find<assets::TBaseResource>(name)->id());
        std::map<std::string, std::string> files = smallestGameFiles();
        for (const char* name : {"app.icf", "viewer.xml"})
            folder.write(QString("project/") + name, QByteArray::fromStdString(files[name]));
        folder.write("project/layout.xml", layout.toUtf8());
        folder.write("project/project.ridova", R"(<project>
            <settings uid="99" type="0" lay="0" setsVer="161" editorVer="161">
                <resource base_name="main" path="main" rp="1"/></settings>
            <layouts><layout id="1" ltid="1" mtid="1" dtid="1" w="800" h="600" nm="Tablet_Global_Free"
                             file="layout.xml"/></layouts>
            <folders><scr id="1"/></folders></project>)");
    }

    Display display;
    Installation installation{&display};
};

TEST_F(AssetsInGameJourney, TheViewerDrawsThemHitsByTheMaskAndPlaysTheSound) {
    // SDL's disk driver writes the samples into the named file instead of playing them; both
    // variables must be set before the viewer starts.
    installation.environment().insert("SDL_AUDIODRIVER", "disk");
    installation.environment().insert("SDL_DISKAUDIOFILE", folder / "heard");
    const auto heardSomething = [&] {
        const QByteArray samples = folder.read("heard");
        // Silence is taken to be zero bytes, so one other byte means sound. A file still empty
        // gives 0 < 0 and counts as silent.
        return samples.count('\0') < samples.size();
    };
    display.xdotool({"mousemove", "0", "0"});
    RunningProgram& viewer = installation.start(Program::Viewer, {}, project->folder());
    const QString window = display.awaitWindow(kViewerWindow);
    const auto shows = [&](const std::vector<std::pair<QPoint, QRgb>>& pixels) {
        const auto isRight = [&](const QImage& shown) {
            // The pixels must be right in one and the same picture, not one after another.
            return std::ranges::all_of(pixels, [&](const auto& one) { return shown.pixel(one.first) == one.second; });
        };
        return !display.awaitPicture(window, isRight).isNull();
    };

    // The ring lies over the plate, cropped and bordered, yet where it was drawn.
    ASSERT_TRUE(shows({{{69, 150}, kFirstScreenColor}, {{70, 150}, kBlue}, {{109, 150}, kBlue}, {{110, 150}, kWhite}}))
        << viewer.output();
    for (const QRgb frame : {kGreen, kBlue, kGreen})
        EXPECT_TRUE(shows({{{400, 150}, frame}}));
    // The wall ends at its pivot.
    EXPECT_TRUE(shows({{{615, 275}, kRed}, {{715, 275}, kFirstScreenColor}})) << viewer.output();

    // The point is in the ring's hole: the plate moves to y = 450 while the ring's left side stays
    // at (90, 150).
    display.click(window, {150, 150});
    ASSERT_TRUE(shows({{{150, 450}, kWhite}, {{90, 150}, kBlue}})) << "a click into the hole is the plate's";
    EXPECT_FALSE(heardSomething());
    display.click(window, {90, 150});
    // The ring's centre is now (400, 450), so its left side runs from 400 - 100 + 20 = 320 to 359,
    // and 340 is in it.
    EXPECT_TRUE(shows({{{340, 450}, kBlue}}));
    EXPECT_TRUE(waitUntil(heardSomething)) << viewer.output();

    viewer.requestEnd();
    EXPECT_EQ(viewer.awaitExit(), 0);
}

TEST_F(AssetsInGameJourney, ExportAtlassesPacksThemAndAnExportMadeMeanwhileCanBeOpened) {
    // Gives up the fixture's own hold on the project before another program opens it; nothing
    // below may go through project.
    project.reset();
    const QString game = folder / "project/project.ridova";
    installation.start(Program::EditorHub);
    ScriptedPeer levelComposer(peer::kLevelComposer);
    ASSERT_TRUE(levelComposer.join(installation.hubPort(), folder / "project"));
    RunningProgram& editor = installation.start(Program::AssetComposer, {game});
    ASSERT_TRUE(levelComposer.await(Command::AssetComposerStarted));
    const QString window = display.awaitWindow("^Asset Composer .*project.resproj$");
    // The keys count from the first menu, which the click opens, so a menu or entry added to the
    // editor may shift what they choose.
    const auto choose = [&](const QString& keysFromFirstMenu) {
        display.click(window, {20, 10});
        display.press(keysFromFirstMenu + " Return");
    };

    choose("Right Right Right Up Up");
    ASSERT_TRUE(waitUntil([&] { return folder.read("project/main/main.vova").contains(R"(valid_export="1")"); }))
        << editor.output();
    EXPECT_TRUE(folder.read("project_project_exported_atlasses/imgs/imgs.vova").contains("<msk "));
    // An export process still running has to end before the next is started.
    ASSERT_TRUE(waitUntil([&] { return installation.processesOf(Program::Export).isEmpty(); }));

    // The exporter has to manage without a screen. The editor, already running, keeps the
    // environment it was started with.
    installation.environment().remove("DISPLAY");
    RunningProgram& exporter = installation.start(Program::Export, {"project_path", game, "path", folder / "out"});
    ASSERT_EQ(exporter.awaitExit(), 0) << exporter.output();
    choose("Up Up Up Up");
    EXPECT_FALSE(display.awaitWindow("/out/.*read-only").isEmpty()) << editor.output();
}

} // namespace
} // namespace tessarine::test
