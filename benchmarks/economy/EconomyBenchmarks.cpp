/*
 * Generates scenes as XML text, runs them in an EconomyRig and times the economy's objects at
 * work: items, tasks and the world with its levels and collections. The functions shop, quests and
 * world only describe a scene, and each benchmark builds its rig from one before its loop starts.
 * Where a round needs a fresh state, measure restores it while the clock is paused and then times
 * the operation alone.
 */
#include "tests/support/economy/EconomyRig.h"
#include "viewer/core/services/IItems.h"

#include <benchmark/benchmark.h>

namespace tessarine::test {
namespace {

using viewer::formatText;
using Rig = EconomyRig;

// Generated ids start here, clear of the small numbers that the scenes write out by hand.
constexpr int kFirstId = 1000;
// In seconds, for a year of 365 days.
constexpr std::int64_t kYear = 365 * 24 * 3600;

std::string repeated(std::int64_t count, const std::function<std::string(int)>& element) {
    std::string all;
    for (int index = 0; index < count; ++index)
        all += element(index);
    return all;
}

// The rows of the table grow with the number of items while rShw stays at 10, so runs of different
// size differ in the stock and not in that setting.
Rig::Scene shop(std::int64_t items) {
    return {
        {"", repeated(items,
                      [](int i) { return formatText(R"(<item nm="%d" res1="5" en="%d"/>)", kFirstId + i, i % 10); })},
        {R"(table="10" storeTemplate="11")"},
        formatText(R"(<obj id="10" type="table" w="400" h="500" rows="%d" rShw="10"/>)", static_cast<int>(items)) +
            R"(<obj id="11" type="estoreitem" eitems="2" name="12" price="13"><obj id="12" type="text" txt="An item"/>
                   <obj id="13" type="counter" res="1"/></obj>)"};
}

/// One task in five is due, and wants the item 5 or, for the one that is listed last, the item 6.
Rig::Scene quests() {
    // Every fifth of the 5,000 tasks gets lvl 0, which makes 1,000 due ones; the others get lvl 9.
    // Only task 0 asks for the item 6.
    const std::string tasks = repeated(5000, [](int i) {
        return formatText(R"(<task id="%d" lvl="%d" tres1="5" texp="5"><subt1 item="%d"/><subt2 loc="-1"/></task>)",
                          kFirstId + i, i % 5 == 0 ? 0 : 9, i == 0 ? 6 : 5);
    });
    return {{"", R"(<item nm="5"/><item nm="6"/><loc_hid><level iitems="5,6"/></loc_hid>)"},
            {},
            R"(<obj id="3" type="taskorganizer" economics="1" items="2" table="10">)" + tasks + "</obj>" +
                Rig::table(10)};
}

Rig::Scene world() {
    // Each level names an item of its own and one that its owner's ten levels share. Level 3 of
    // owner 150 gets 1000 + 1500 + 3 = 2503 and 3000 + 150 = 3150.
    const auto levels = [](const char* tag, int owner) {
        return repeated(10, [&](int i) {
            return formatText(R"(<%s len="5" lres1="9" lexp="3" litems="%d,%d"/>)", tag, kFirstId + owner * 10 + i,
                              kFirstId + 2000 + owner);
        });
    };
    // The 500 collections divide the ids 1000 to 3499 into groups of five. The owners run from 0
    // to 249, so each item that a level names lies in exactly one collection.
    const auto collection = [](int i) {
        const int first = kFirstId + 5 * i;
        return formatText(R"(<collection name="%d" items="%d,%d,%d,%d,%d"/>)", i, first, first + 1, first + 2,
                          first + 3, first + 4);
    };
    return {{R"(maxEn="100" begRep="900" KOfflineRep="-0.001")",
             repeated(200, [&](int i) { return "<loc_hid>" + levels("level", i) + "</loc_hid>"; }) +
                 repeated(100, [&](int i) { return "<monster>" + levels("slevel", 150 + i % 100) + "</monster>"; }) +
                 repeated(500, collection)}};
}

template <typename Prepare, typename Measured>
void measure(benchmark::State& state, Rig& rig, Prepare prepare, Measured measured) {
    // Without this, writing the log would count as part of the measured time.
    rig.log.on = false;
    for (auto _ : state) {
        state.PauseTiming();
        prepare();
        state.ResumeTiming();
        measured();
    }
}

// The scene is an argument of the captured call, so it is generated before the loop and not timed.
// All rounds share one rig; from the second on, init meets an object that has already been
// started.
void initAndStart(benchmark::State& state, const Rig::Scene& scene, int id) {
    Rig rig(scene);
    measure(
        state, rig, [] {}, [&] { rig.object(id).init(), rig.object(id).start(); });
}
BENCHMARK_CAPTURE(initAndStart, tasks, quests(), Rig::kTasks)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(initAndStart, world, world(), Rig::kEconomy)->Unit(benchmark::kMillisecond);

/// Reading the definitions is part of it.
void itemsLoadAndSave(benchmark::State& state) {
    Rig rig(shop(5000));
    measure(
        state, rig, [] {}, [&] { rig.object(Rig::kItems).init(); });
}
BENCHMARK(itemsLoadAndSave)->Unit(benchmark::kMillisecond);

void itemsAddAndTake(benchmark::State& state) {
    Rig rig(shop(5000));
    auto& items = rig.object<viewer::IItems>(Rig::kItems);
    // 5999 is the id of the last item that the shop defines. It is taken again in the same round,
    // so the stock does not pile up.
    for (auto _ : state)
        items.addItem(kFirstId + 4999, 1), items.takeItem(kFirstId + 4999);
}
BENCHMARK(itemsAddAndTake)->Unit(benchmark::kMillisecond);

void itemsFrame(benchmark::State& state) {
    Rig rig(shop(state.range(0)));
    for (auto _ : state)
        rig.step();
}
// The two sizes show how far the cost of a frame depends on the number of items.
BENCHMARK(itemsFrame)->Arg(50)->Arg(5000)->Unit(benchmark::kMicrosecond);

void forgetTasks(Rig& rig) {
    // The saved value has to go before init runs, or init could read back the tasks of the round
    // before.
    rig.options().removePlayerValue("tasks3");
    rig.object(Rig::kTasks).init();
}

void tasksGenerate(benchmark::State& state) {
    Rig rig(quests());
    measure(
        state, rig, [&] { forgetTasks(rig); }, [&] { rig.command(Rig::kTasks, "generate"); });
}
BENCHMARK(tasksGenerate)->Iterations(20)->Unit(benchmark::kMillisecond);

/// It completes the last of 1,000 rows, saves and refreshes.
void tasksCheck(benchmark::State& state) {
    Rig rig(quests());
    const auto prepare = [&] {
        forgetTasks(rig);
        rig.command(Rig::kTasks, "generate");
        // Only task 0 wants this item, so the check that follows has just that one to complete.
        rig.object<viewer::IItems>(Rig::kItems).addItem(6, 1);
    };
    measure(state, rig, prepare, [&] { rig.command(Rig::kTasks, "check"); });
}
BENCHMARK(tasksCheck)->Iterations(20)->Unit(benchmark::kMillisecond);

void worldUpdate(benchmark::State& state) {
    Rig rig(world());
    measure(
        state, rig, [] {}, [&] { rig.run("update"); });
}
BENCHMARK(worldUpdate)->Unit(benchmark::kMillisecond);

/// With a drift so slow that it never comes to rest.
void worldStartAfterYears(benchmark::State& state) {
    Rig rig(world());
    const auto leave = [&] {
        // Starting after an absence can change this value, so each round sets it back to the 900
        // that the scene begins with. The clock then moves on by the given number of years from
        // where the last round left it.
        rig.options().setPlayerInt("ecomics1.rep", 900);
        rig.clock.start += kYear * state.range(0);
    };
    measure(state, rig, leave, [&] { rig.object(Rig::kEconomy).start(); });
}
// With 0 the clock stands still, which gives the cost of a start without any absence to make up
// for.
BENCHMARK(worldStartAfterYears)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

} // namespace

} // namespace tessarine::test
