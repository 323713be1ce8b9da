/*
 * Times the costly moments of four games: setting up a word level, the ticks of a gem chain and of
 * many bubbles, a bomb among those bubbles, and dealing and hinting a large memory field. Each
 * benchmark loads a scene from text in which object 1 is the game, then drives that object
 * directly by states, ticks and taps. Level and library files have to be written before the scene
 * is loaded. Several benchmarks end with a counter that shows whether the expected work took
 * place.
 */
#include "tests/support/viewer/SceneRig.h"
#include "viewer/games/gemslider/GGemSlider.h"
#include "viewer/games/tapthebubble/GTapTheBubble.h"
#include "viewer/games/words/GWords.h"
#include "viewer/games/words/WordField.h"

#include <benchmark/benchmark.h>

#include <ctime>

namespace tessarine::viewer {
namespace {

constexpr float kTick = 16;

/// The game has the id 1, and the image 1 is small enough for 100 x 100 of it to be on the screen.
struct Scene : test::SceneRig {
    Scene() {
        log.on = false;
        media.addImage(1, 4, 4, {.px = 2, .py = 2, .frames = 1});
    }
    // Ticks and draws object 1 alone, not the whole scene as a step of the rig would, so the other
    // objects add nothing to the time.
    void tickAndDraw() {
        object(1).timer(kTick);
        media.render.startFrame();
        media.render.clear();
        object(1).draw(media.render);
        media.render.endFrame();
    }
};

// Words have 3 to 10 letters, each followed by a space, the last one too. The letters are the 32
// from U+0430 to U+044F, two bytes each in UTF-8, so 200,000 words come to about 2.8 MB.
std::string randomWords(int count) {
    Random random;
    std::string text;
    for (int word = 0; word < count; ++word, text += ' ') {
        for (int letters = 3 + random.below(8); letters > 0; --letters)
            appendUtf8(text, U'а' + random.below(32));
    }
    return text;
}

// Object 2 is the machine that the game names in mletter, and wordsFromText passes the same one to
// the field it builds.
constexpr const char* kWordGame = R"(<obj id="2" type="machine"><st id="init"/><st id="end"/><st id="drag"/>
    <st id="select"><wait tm="90" go="end"/></st><st id="swap"><spline key="0,0,50,20,100,0" tm="300" go="end"/></st></obj>
    <obj id="1" type="words" w="800" h="600" mletter="2" levels_file="levels.xml"><lib path="library.xml"/></obj>)";

/// A level of 20 words from a library of 200,000. The goal is 150 ms.
void wordsFromLibrary(benchmark::State& state) {
    Scene scene;
    std::string field;
    // The rows read 11111111, 22222222, 11111111 and so on, 160 cells in all. Neighbouring rows
    // differ in their digit, which keeps them apart as 20 words.
    for (int row = 0; row < 20; ++row)
        field += std::string(8, static_cast<char>('1' + row % 2));
    scene.project.write("levels.xml", R"(<a><level id="1" w="8" h="20"><field>)" + field + "</field></level></a>");
    scene.project.write("library.xml", "<a>" + randomWords(200'000) + "</a>");
    scene.load(kWordGame);
    for (auto _ : state) {
        scene.object(1).state("restart");
        scene.engine().objects.collect();
    }
    state.counters["letters"] = static_cast<double>(scene.object<GWords>(1).field()->rules().grid().letters.size());
}
BENCHMARK(wordsFromLibrary)->Unit(benchmark::kMillisecond);

/// A level from a text of 500 words, with a machine for each letter. The goal is 100 ms.
void wordsFromText(benchmark::State& state) {
    Scene scene;
    scene.project.write("levels.xml", R"(<a><level id="1" txtID="1" ratio="0.1"/></a>)");
    scene.load(kWordGame);
    // The text is made once, when the lambda is created, and each call returns a copy, so making
    // random words is not timed.
    const words::WordSources sources{.level = {scene.engine().rootDir, "levels.xml", 1},
                                     .text = [text = randomWords(500)](int) { return text; }};
    for (auto _ : state) {
        // The field of the previous round went out of scope at the end of the body, so its
        // machines can be collected now.
        scene.engine().objects.collect();
        words::WordField field(*words::WordLevel::Load(sources, scene.object(1).params(), scene.engine().random),
                               scene.object<GMachine>(2), {800, 600});
        benchmark::DoNotOptimize(field.checkWords());
    }
}
BENCHMARK(wordsFromText)->Unit(benchmark::kMillisecond);

/// The longest tick, with its batching, while a chain of 10,000 gems with flyers goes. The goal is 16 ms.
void longestTickOfAGemChain(benchmark::State& state) {
    Scene scene;
    // One entry that differs from the other 9,999, for a board of 100 x 100.
    std::string field = "100";
    for (int gem = 1; gem < 100 * 100; ++gem)
        field += " 110";
    scene.project.write("levels.xml",
                        R"(<a><level id="0" scols="100" srows="100"><field>)" + field + "</field></level></a>");
    scene.load(R"(<obj id="3" type="flyer" res="1" state="end"/><obj id="2" type="image" x="400" y="300">
        <obj id="1" type="gemslider" res="1" color_1_res="1" general_match_flyer="3" level_file="levels.xml"/></obj>)");
    for (auto _ : state) {
        scene.object(1).start();
        // A first frame outside the measurement, so that the work left over from the start does
        // not pass for the longest tick.
        scene.tickAndDraw();
        // std::clock counts the processor time of the process, so time spent waiting is left out.
        std::clock_t longest = 0;
        for (int tick = 0; tick < 20; ++tick) {
            const std::clock_t start = std::clock();
            // The click falls inside the first measured tick, so its own cost counts. It lands at
            // (198, 102), the top left corner of a square of 100 x 4 = 400 pixels around (400,
            // 300).
            if (tick == 0)
                scene.click(400 - 202, 300 - 198);
            scene.tickAndDraw();
            scene.engine().objects.collect();
            longest = std::max(longest, std::clock() - start);
        }
        // Only the longest of the 20 ticks is reported for a round, so the result is the mean of
        // ten such maxima.
        state.SetIterationTime(static_cast<double>(longest) / CLOCKS_PER_SEC);
    }
    state.counters["score"] = scene.object<GGemSlider>(1).model()->board().scoring.gemScore();
}
BENCHMARK(longestTickOfAGemChain)->UseManualTime()->Iterations(10)->Unit(benchmark::kMillisecond);

// The huge game time and fever score keep the game from ending or changing its mode during a run.
// The boom radius of 9000 exceeds the 1000 pixels of the field's diagonal, so only the count of
// 999 limits the bomb; with the bomb itself that makes 1,000.
constexpr const char* kBubbleGame = R"(<obj id="2" type="machine"><st id="anim"><wait tm="500"/></st></obj>
    <obj id="3" type="counter" res="1"/><obj id="4" type="progress"/>
    <obj id="1" type="tapthebubble" w="800" h="600" amount_start="5000" game_time="2000000000" bonus_frequency="1"
         fever_score="2000000000" fever_progr="4" state="restart"><bubble_type res="1"/><bubble_size score="1"/>
        <bubble_bonus boom_radius="9000" boom_count="999"/><anim_remove res="1" scale="1"/>
        <machine_add_score mobj="2" cobj="3"/></obj>)";

/// One tick of 5,000 bubbles. The goal is 0.5 ms.
void bubblesTick(benchmark::State& state) {
    Scene scene;
    scene.load(kBubbleGame);
    for (auto _ : state)
        scene.object(1).timer(kTick);
}
BENCHMARK(bubblesTick)->Unit(benchmark::kMillisecond);

/// A bomb pops 1,000 of them, each with an animation and a pop-up. The goal is 5 ms.
void bubblesBomb(benchmark::State& state) {
    Scene scene;
    scene.load(kBubbleGame);
    auto& game = scene.object<GTapTheBubble>(1);
    const auto tapTopmost = [&] { game.mouseDn({game.bubbles().back().position, true}); };
    for (auto _ : state) {
        state.PauseTiming();
        // Far more than the 500 of the machine's wait, so the pop-ups of the previous round are
        // over before the objects are collected and the game restarts.
        game.timer(2000);
        scene.engine().objects.collect();
        game.state("restart");
        // Two taps are needed and only the second is timed. The bubble is looked up anew for each,
        // as the first tap changes the list.
        tapTopmost();
        state.ResumeTiming();
        tapTopmost();
    }
    state.counters["left"] = static_cast<double>(game.bubbles().size());
}
BENCHMARK(bubblesBomb)->Unit(benchmark::kMillisecond);

// The hint lasts 2,000,000,000, and memoHintTick jumps only half that far, so all its measured
// ticks of 16 fall within the hint.
constexpr const char* kMemoGame = R"(<obj id="1" type="memory" x="400" y="300" rows="100" cols="100" tmOpen="0"
    hint_open="2000000000"><memoClassicPars bg="1" pict0="1"/></obj>)";

/// Dealing 10,000 cards. The goal is 10 ms.
void memoDeal(benchmark::State& state) {
    Scene scene;
    scene.load(kMemoGame);
    for (auto _ : state)
        scene.object(1).start();
}
BENCHMARK(memoDeal)->Unit(benchmark::kMillisecond);

/// One tick, with its batching, while a hint opens all of them. The goal is 5 ms.
void memoHintTick(benchmark::State& state) {
    Scene scene;
    scene.load(kMemoGame);
    scene.step();
    scene.object(1).state("hint_show_field");
    scene.object(1).timer(1e9F);
    for (auto _ : state)
        scene.tickAndDraw();
    state.counters["quads"] = scene.media.render.statistics().lastQuads;
}
BENCHMARK(memoHintTick)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace tessarine::viewer
