#pragma once

#include "tests/support/viewer/SceneRig.h"
#include "tests/viewer/games/bubbles/Fields.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/games/bubbles/first/GBSGame.h"
#include "viewer/games/bubbles/second/GBS2Game.h"
#include "viewer/widgets/basic/displays/GCounter.h"

namespace tessarine::viewer::bubbles {

/// Writes down the states and the messages that it gets.
class Spy : public GObject {
public:
    static constexpr ClassInfo kClass{"Spy", "spy", TypeCode::Any};
    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }

    int say(GObject*, Message message, int value) override {
        note(formatText("%d:%x", static_cast<int>(message), value));
        return 0;
    }
    /// What it has heard since the last time.
    std::string take() { return std::exchange(m_heard, {}); }

    std::function<void()> onState;

private:
    int enterNamedState(std::string_view name, GObject*) override {
        note(std::string(name));
        if (onState)
            onState();
        return 0;
    }
    void note(const std::string& text) { m_heard += (m_heard.empty() ? "" : " ") + text; }

    std::string m_heard;
};

/// Names the cases of a test that runs on both generations.
inline std::string tagOf(const testing::TestParamInfo<Generation>& each) {
    return each.param == Generation::First ? "bs" : "bs2";
}

struct ShooterSetup {
    std::string attributes;
    /// The game's blocks.
    std::string blocks;
    /// The text of the level file; none for a random field.
    std::string level;
    std::string objects;
};

/// A scene with a shooter whose field begins at the window's corner. Colour n has the image n, kind n the image 20 + n.
class ShooterRig : public test::SceneRig {
public:
    static constexpr int kGameId = 1;
    /// A spy that hears "won" and "lost", and another for the test's own use.
    static constexpr int kOutcomeId = 2;
    static constexpr int kSpyId = 3;
    /// Counters for the score and the steps.
    static constexpr int kScoreId = 4;
    static constexpr int kStepsId = 5;
    static constexpr int kKindImage = 20;
    static constexpr int kDotImage = 40;

    ShooterRig(Generation generation, const ShooterSetup& setup) {
        log.on = false;
        for (int image = 1; image < 60; ++image)
            media.addImage(image, 22, 22, {.px = 11, .py = 11});
        engine().factory.Register<Spy>();
        std::string attributes = setup.attributes;
        std::string blocks = setup.blocks;
        for (int n = 1; n < kKindCount; ++n) {
            // What the setup says comes later, and counts.
            attributes.insert(0, formatText(R"(res%d="%d" resf%d="%d" rest%d="27" )", n, n, n, kKindImage + n, n));
            blocks += formatText(R"(<bres col="%X" res="%d"/><fres f="%X" res="%d"/>)", n, n, n, kKindImage + n);
        }
        for (const std::string usual : {R"(fbx="67")", R"(fby="300")", R"(addrow="0")", R"(curres="40")"}) {
            if (attributes.find(usual.substr(0, usual.find('"'))) == attributes.npos)
                attributes += ' ' + usual;
        }
        if (!setup.level.empty()) {
            project.write("levels.xml", setup.level);
            attributes += R"( levelFile="levels.xml")";
        }
        load(formatText(R"(<obj id="99" type="options"/><obj id="1" type="%s" w="800" h="600" stv="5" %s>%s
            <tsv o="4"/><gost obj="2" st="won"/><gofst obj="2" st="lost"/></obj>
            <obj id="2" type="spy"/><obj id="3" type="spy"/>
            <obj id="4" type="counter" max="99999"/><obj id="5" type="counter" max="99"/>%s)",
                        generation == Generation::First ? "bs" : "bs2", attributes.c_str(), blocks.c_str(),
                        setup.objects.c_str()));
        awaitTurn();
    }

    [[nodiscard]] GBubbleShooter& shooter() { return object<GBubbleShooter>(kGameId); }
    [[nodiscard]] Board& board() { return shooter().play().board; }
    [[nodiscard]] Gun& gun() { return board().gun; }
    [[nodiscard]] std::string colors() { return colorsOf(board().field); }
    [[nodiscard]] std::string kinds() { return kindsOf(board().field); }
    [[nodiscard]] std::string outcome() { return object<Spy>(kOutcomeId).take(); }
    [[nodiscard]] Spy& spy() { return object<Spy>(kSpyId); }
    [[nodiscard]] GOptions& options() { return *engine().options(); }
    [[nodiscard]] int shown(int counterId) { return object<GCounter>(counterId).value; }

    /// The game's steps, without drawing.
    void run(int steps) {
        for (; steps > 0; --steps)
            game().update(kStepMs);
    }
    bool runUntil(const std::function<bool()>& done) {
        for (int steps = 0; steps < 3000 && !done(); ++steps)
            run(1);
        return done();
    }
    [[nodiscard]] bool isAiming() {
        return shooter().as<GBSGame>() ? shooter().is(GBSGame::State::Normal) : shooter().is(GBS2Game::State::Normal);
    }
    /// Until the player may shoot or the game is over.
    void awaitTurn() {
        EXPECT_TRUE(runUntil([this] { return isAiming() || shooter().status != 0 || !shooter().isRunning(); }))
            << "stuck in state " << shooter().getState();
    }
    /// Releases a bubble of that colour, straight up unless told otherwise.
    void launch(int color, GVec2f target = {kGun.x, 100}) {
        gun().current.color = color;
        const GVec2f point = shooter().localToScreen(target);
        click(point.x, point.y);
    }
    /// Gives the colours when the shot is over.
    std::string shoot(int color, GVec2f target = {kGun.x, 100}) {
        launch(color, target);
        awaitTurn();
        return colors();
    }
    void hint(int what) {
        shooter().setParamInt("hntt", what);
        shooter().init();
        shooter().state("hint");
    }
    /// The middles of the copies of an image in a new frame.
    std::vector<GVec2f> drawn(int image) {
        frame(0);
        std::vector<GVec2f> middles;
        for (const test::DrawnQuad& quad : media.drawnImages()) {
            if (quad.clip == image)
                middles.push_back({std::round(quad.bounds.centre().x), std::round(quad.bounds.centre().y)});
        }
        return middles;
    }
};

} // namespace tessarine::viewer::bubbles
