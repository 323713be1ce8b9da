/*
 * Plays random deeds on two devices that share an imitated server and checks that no progress,
 * purchase or award is lost; further tests compare two games directly. World picks a device and a
 * deed, keeps its own books of what was bought and won, and carries requests from a device's
 * network to the backend and the answers back. Along the way a save is held against the record
 * that the device was last served. At the end both devices come online and must agree with the
 * books. The direct tests write single options and compare the GameChanges made from them.
 */
#include "tests/support/online/OnlineRig.h"
#include "tests/support/random/Seeds.h"
#include "tests/support/server/StandInBackend.h"
#include "viewer/core/options/BoughtCurrencies.h"
#include "viewer/core/options/Installation.h"
#include "viewer/social/common/GameChanges.h"

#include <QJsonDocument>

#include <gmock/gmock.h>

#include <random>

namespace tessarine::viewer::social {
namespace {

using namespace test;
using namespace testing;

// These two repeat the ids of the cloud and the salesmanager in the markup that Device loads.
constexpr int kCloudId = 1;
constexpr int kOffersId = 5;
constexpr std::array kNames{"ann", "bob"};
// No economy is loaded here. buyCoins writes this group of a player's options itself, and
// checkAwards reads it back.
constexpr const char* kEconomy = "ecomics1";

/// A device with both players on it, and what its cloud requests are held against.
class Device : public OnlineRig {
public:
    // A device that asks is one with auto_apply 0. cloud_major names the player's level, which
    // play raises.
    explicit Device(bool asks) {
        log.on = false;
        setVersion(1);
        load(formatText(R"(<obj type="cloud" id="1" app="A" key="K" cloud_major="p.level" auto_apply="%d">)", !asks) +
                 hooks({"cloudst", "cloudaskst", "cloudaskst2", "cloudparseresolve"}) +
                 R"(</obj><obj type="gamecenter" id="2"><ach achID="a0"/><ach achID="a1"/><ach achID="a2"/></obj>
                <obj type="notification" id="3"/><obj type="ad" id="4"/>
                <obj type="salesmanager" id="5"><users_group t_last_buy_max="99999"><event ev_id="1" ev_repeat="1"/></users_group></obj>)",
             R"(max_player="0")");
        begin();
    }

    // Only the main part differs between versions; the other two stay 0.
    void setVersion(int version) {
        for (const auto& [part, value] : {std::pair{"Main", version}, {"Graphic", 0}, {"Logic", 0}})
            media.config.set("Game", std::string("Version") + part, std::to_string(value));
    }
    /// As a script does at the start.
    void begin() {
        // These three belong to a single run. products and online are left alone, since a purchase
        // has to outlive the run it was made in.
        questions = 0;
        declined.clear();
        seen.clear();
        // The player is chosen and his name told before the load is asked for, so that the request
        // is made for him.
        choose(player());
        tellName();
        object(kOffersId).state("check");
        object(kCloudId).state("parse_load");
        step();
    }
    /// A game that was killed early has no players yet.
    void choose(std::string name) {
        name = name.empty() ? kNames[0] : name;
        options().addPlayer(name);
        // With 0 coins nothing is bought or saved. This only makes sure that the player has an
        // economy with res1 filled in.
        buyCoins(0);
    }
    /// As a script does on every screen, so the last player's name stays until the next one.
    void tellName() { object(kCloudId).setParam("username", player()); }
    [[nodiscard]] std::string player() { return options().getPlayerStr("name"); }
    // Counts on from the present level, so a record taken from the cloud is played further and not
    // overwritten by an absolute number.
    void play(int levels) { options().setPlayerInt("level", options().getPlayerInt("level") + levels); }
    void buy(int product) {
        (void)options().setBuy(formatText("product%d", product), product);
        // Kept across restarts: after each deed World::step checks that all of these are still
        // marked as bought.
        products.insert(product);
    }
    /// As an economy credits them. It begins with what was bought before.
    void buyCoins(int coins) {
        GData& economy = options().getPlayerGroup().addChild(kEconomy, true);
        BoughtCurrencies bought(economy);
        // The total is read before the new purchase is added. Without a stored res1, 3 coins
        // bought before and 2 now must give 5; read afterwards, the total would already hold the 2
        // and the result would be 7.
        economy.setAttr("res1", std::to_string(economy.getInt("res1", bought.total()[0]) + coins));
        if (coins == 0)
            return;
        // Noted under the id of this run, which keeps it apart from what other runs have bought
        // when two games are merged.
        bought.add(runId(engine()), {coins, 0});
        (void)options().save(nullptr, CloudSave::No, "coins");
    }
    void win(int achievement, int percent) {
        const std::string key = formatText("gamecenter.a%d", achievement);
        // A lower percentage takes nothing back: 40 after 70 leaves 70. The key has no player in
        // it, so both players of a device share their achievements.
        options().setInt(key, std::max(options().getInt(key), percent));
        (void)options().save(nullptr, CloudSave::No, "award");
    }
    void visitNextScreen() {
        // Goes back and forth between two screens. The name is told only after the change, so
        // between choose and the next visit the cloud object still works with the last player's
        // name.
        engine().navigation.nextScreenId = screenId() == kScreenId ? kOtherScreenId : kScreenId;
        ASSERT_TRUE(settle());
        tellName();
        step();
        ASSERT_TRUE(settle());
    }
    /// The game may also be closed with the question open.
    void answerQuestion(bool agrees) {
        // Both hooks are read each time, since reading takes the fired ones away. 0 means that no
        // question is open.
        const int asked = takeFired("cloudaskst") + takeFired("cloudaskst2");
        if (asked == 0)
            return;
        questions += asked;
        if (agrees) {
            object(kCloudId).state("parse_apply_server");
            object(kCloudId).state("parse_apply");
        } else {
            // From here on World no longer expects this player's best level to be kept in what
            // this device does, because he chose to go on with his own game.
            declined.insert(player());
        }
        object(kCloudId).state("parse_idle");
    }

    // While this is false, requests still end, but without a result and without having reached the
    // server.
    bool online = true;
    std::set<int> products;
    int questions = 0;
    /// Who goes on with the game of this device.
    std::set<std::string> declined;
    /// The records that were served to this run, as they were then.
    std::map<QString, QString> seen;
};

/// Two devices on one server. A game that saves over what its player has not seen fails at once, since the server would
/// hide that.
class World {
public:
    // Each device tosses for itself whether it asks, so a pair can be mixed.
    explicit World(std::uint32_t seed) : m_random(seed) {
        for (auto& device : m_devices)
            device = std::make_unique<Device>(chance(50));
        // The save folder of one was copied to the other. The server then takes their changes for one device's.
        m_areCopies = chance(30);
        // Comes after both devices exist, as it overwrites the install id in their options.
        for (auto& device : m_devices) {
            if (m_areCopies)
                device->options().setStr(kInstallId, "copied");
        }
    }
    // Both devices are alike and no copies. The fixed seed still counts, since reopen draws from
    // it.
    explicit World(bool asks) : m_random(1) {
        for (auto& device : m_devices)
            device = std::make_unique<Device>(asks);
    }

    void step() {
        Device& device = *m_devices[below(m_devices.size())];
        // Of the 17 deeds 14, 15 and 16 fall to the default and answer a request. That is about
        // one in six, so requests stay pending while other deeds go on.
        const std::size_t what = below(17);
        SCOPED_TRACE("deed " + std::to_string(what));
        act(device, what);
        // Checked after each deed and not only at the end, so a failure points to the deed that
        // lost the purchase.
        for (const int product : device.products)
            EXPECT_TRUE(device.options().getBool(formatText("product%d", product))) << "it was bought here";
    }
    void act(Device& device, std::size_t what) {
        switch (what) {
        case 0:
        case 1:
        case 2:
            return device.play(1 + static_cast<int>(below(3)));
        case 3:
            return device.choose(kNames[below(kNames.size())]);
        case 4:
            device.online = !device.online;
            return;
        case 5:
            return restart(device);
        case 6:
            (void)device.options().save(nullptr, CloudSave::No, "reload");
            device.game().reloadProject();
            ASSERT_TRUE(device.settle());
            // Chooses the player that the reloaded game has, which also fills in res1 where his
            // options lack it.
            return device.choose(device.player());
        case 7:
            return device.answerQuestion(chance(80));
        case 8:
            device.object(kCloudId).state(chance(50) ? "parse_forced_save" : "parse_load");
            return;
        case 9:
        case 10:
            device.clock.elapsedMs += 20'000;
            return device.visitNextScreen();
        case 11:
            // Gold does not touch the level, so this makes two games differ that stand equally
            // far.
            return device.options().setPlayerInt("gold", static_cast<int>(below(1000)));
        // The number of a product is also its price in coins: product 3 brings 3 and product 0
        // none. The purchase itself counts for the whole device, the coins for the player who is
        // chosen now.
        case 12: {
            const int product = static_cast<int>(below(5));
            ++m_bought[product];
            device.buy(product);
            m_coins[device.player()] += product;
            return device.buyCoins(product);
        }
        case 13: {
            const int achievement = static_cast<int>(below(5));
            // Draws from 99 to 199 all end at 100, so about half of the awards are complete ones.
            const int percent = std::min(1 + static_cast<int>(below(200)), 100);
            m_won[achievement] = std::max(m_won[achievement], percent);
            return device.win(achievement, percent);
        }
        default:
            serve(device);
        }
    }
    /// Everybody comes back online and plays on for a while.
    void settle() {
        // 2 is the highest version that restart gives, so neither device is left older than a
        // record that the other has saved.
        for (const auto& device : m_devices)
            reopen(*device, 2);
        // The players take turns, so each gets 6 of the 12 rounds on both devices. That leaves
        // time for a record to go up from one, down to the other and back.
        for (int round = 0; round < 12; ++round) {
            for (const auto& device : m_devices) {
                device->online = true;
                device->choose(kNames[static_cast<std::size_t>(round) % kNames.size()]);
                for (int visit = 0; visit < 2; ++visit) {
                    // A question may still be open from the round before, so it is answered before
                    // the next screen comes.
                    device->answerQuestion(true);
                    device->clock.elapsedMs += 20'000;
                    device->visitNextScreen();
                    for (int request = 0; request < 5; ++request)
                        serve(*device);
                }
            }
        }
        for (const auto& device : m_devices) {
            // No request and no question may be left over after the last round.
            EXPECT_EQ(device->stateOf(kCloudId), "parse_idle");
            SCOPED_TRACE("on a device");
            checkAwards(device->options().getData());
            // Deeds also win a3 and a4, which the gamecenter object does not list. They stay in
            // the options but do not count as completed.
            const auto isComplete = [](const auto& won) { return won.first < 3 && won.second == 100; };
            EXPECT_EQ(device->options().getPlayerInt("public.GamecenterAchivementsCompleted"),
                      std::ranges::count_if(m_won, isComplete));
        }
        for (const StandInBackend::Player& player : m_backend.players) {
            SCOPED_TRACE("in a record of " + player.name.toStdString());
            // The records on the server are held to the same books as the devices. One whose
            // options do not load is passed over.
            if (GData stored; stored.loadFromString(player.options.toStdString()))
                checkAwards(stored);
        }
    }
    [[nodiscard]] Device& device(std::size_t index) { return *m_devices[index]; }
    /// Closes the game and opens it again, with all that the server has to say.
    void reopen(Device& device, int version, bool isKilled = false) {
        // Answers that arrive while the device waits for its network. It uses reply and not serve,
        // since serve would step the device in the middle of its own waiting. In one of five cases
        // nothing comes.
        device.network.whileAwaited = [&] {
            if (chance(80))
                (void)reply(device);
        };
        isKilled ? device.kill() : device.game().close();
        // Set between the two runs, so the old one ends with its own version and the new one
        // starts with the next.
        device.setVersion(version);
        device.restart();
        // What the last run has posted at its end is no business of the next.
        serveAll(device);
        // Comes after the old requests are served, because it clears seen: what they brought was
        // not loaded by the new run.
        device.begin();
    }
    void serveAll(Device& device) {
        // Each answer may lead to a further request, so this goes on until the device asks for
        // nothing more.
        while (serve(device)) {
        }
    }

private:
    // The limit must not be 0. Each draw moves the generator on, so a draw added or left out
    // changes what all the seeds play.
    std::size_t below(std::size_t limit) { return m_random() % limit; }
    bool chance(int percent) { return below(100) < static_cast<std::size_t>(percent); }

    void restart(Device& device) {
        // Drawn in a statement of its own. Among the arguments below, the order of the two draws
        // would be up to the compiler, and a seed would not play the same everywhere.
        const bool isKilled = chance(30);
        reopen(device, 1 + static_cast<int>(below(2)), isKilled);
    }
    void checkAwards(const GData& options) const {
        const std::vector<int> history = options.getIntArray("purchases_history");
        for (const auto& [product, count] : m_bought) {
            EXPECT_TRUE(options.getBool(formatText("product%d", product)));
            // The exact count matters: a product bought once on each device must be there twice,
            // neither merged into one nor doubled by a second merge.
            EXPECT_EQ(std::ranges::count(history, product), count) << "times product " << product;
        }
        for (const auto& [achievement, percent] : m_won)
            EXPECT_EQ(options.getValueInt(formatText("gamecenter.a%d", achievement)), percent);
        // The coins are checked for the current player of these options. With cur_player 1 the
        // value read is p1.ecomics1.res1.
        const std::string own = formatText("p%d.", options.getInt("cur_player"));
        const auto coins = m_coins.find(options.getValue(own + "name"));
        EXPECT_EQ(options.getValueInt(own + kEconomy + ".res1"), coins == m_coins.end() ? 0 : coins->second);
    }

    [[nodiscard]] int bestOf(const QString& name) const {
        // A player without a record counts as -1, so his first record, even at level 0, is a step
        // forward. Several records can bear one name; the best of them counts.
        int best = -1;
        for (const StandInBackend::Player& record : m_backend.players) {
            if (record.name == name)
                best = std::max(best, StandInBackend::standingOf(record.options).level);
        }
        return best;
    }

    /// False when nothing was asked for.
    bool serve(Device& device) {
        const bool wasAsked = reply(device);
        // The device gets a step to act on the answer, but only if there was one.
        if (wasAsked)
            device.step();
        return wasAsked;
    }
    /// The game has yet to hear of it.
    bool reply(Device& device) {
        // Requests are answered in the order in which they were made.
        const auto request = std::ranges::find(device.network.requests, false, &FakeNetwork::Request::answered);
        if (request == device.network.requests.end())
            return false;
        const auto function = QByteArray::fromStdString(request->url).split('/').last();
        const QJsonObject body = QJsonDocument::fromJson(QByteArray::fromStdString(request->body)).object();
        // Stays empty when the device is offline. The server is then not called at all, so it
        // cannot have stored what the device believes to have failed.
        std::optional<std::string> answer;
        if (device.online)
            answer = QJsonDocument(QJsonObject{{"result", call(device, function, body, !request->listener.expired())}})
                         .toJson()
                         .toStdString();
        // Nobody waits for this answer any more, as after a restart, but the server has acted on
        // the request all the same.
        if (request->listener.expired())
            request->answered = true;
        else
            EXPECT_TRUE(device.network.answer(request->url, answer));
        // Done last, since request points into this list and is no longer valid afterwards.
        device.network.requests.remove_if(std::mem_fn(&FakeNetwork::Request::answered));
        return true;
    }

    QJsonValue call(Device& device, const QByteArray& function, const QJsonObject& body, bool isHeard) {
        // The id stands in one of two places, depending on the function. The place that is missing
        // gives an empty string, so joining both yields the one that is there.
        const QString id = body[function == "resolve" ? "master" : "user"]["user"]["objectId"].toString() +
                           body["user"]["objectId"].toString();
        // Must come before the backend is called, which would replace the very record that the
        // save is compared with.
        if (function == "save")
            checkSave(device, id, body["data"]["content"].toString());
        const QString name = m_backend.players.value(m_backend.heirOf(id)).name;
        const int before = bestOf(name);
        const QString heir = m_backend.heirOf(id);
        // A copy, so that it still holds the former options after the call.
        const QString replaced = m_backend.players.value(heir).options;
        const QJsonValue result = m_backend.call(function, body);
        if (const QString& now = m_backend.players.value(heir).options; now != replaced) {
            const auto seen = StandInBackend::standingOf(device.seen[heir]);
            const auto stored = StandInBackend::standingOf(replaced);
            // Both the changes and the level must be those the device was last served. With a
            // copied save folder the server takes both devices for one, so there it may let such a
            // save through.
            EXPECT_TRUE(function != "save" || m_areCopies ||
                        (seen.changes == stored.changes && seen.level == stored.level))
                << "a save replaced what this device has not seen";
            // What the device has just stored counts as seen, or its next save would be reported.
            device.seen[heir] = now;
        }
        if (!device.declined.contains(name.toStdString())) {
            EXPECT_GE(bestOf(name), before) << function.data() << " for " << name.toStdString();
        }
        for (const QJsonValue& record : result.toArray()) {
            const QString served = record["user"]["objectId"].toString();
            // An answer that nobody hears teaches the device nothing, so it must not excuse a
            // later save.
            if (isHeard)
                device.seen[served] = m_backend.players[served].options;
        }
        return result;
    }

    void checkSave(const Device& device, const QString& id, const QString& content) {
        const QString heir = m_backend.heirOf(id);
        const StandInBackend::Player record = m_backend.players.value(heir);
        // The device may have loaded the record under the id it sends or under that of the heir,
        // and either will do.
        const QString& known = device.seen.contains(id) ? id : heir;
        ASSERT_TRUE(device.seen.contains(known)) << "saved over a record that was never loaded";
        GData options;
        ASSERT_TRUE(options.loadFromString(content.toStdString()));
        const std::string own = formatText("p%d.", options.getInt("cur_player"));
        // Catches a save made after the player has changed, while the cloud object still has the
        // record of the last one.
        EXPECT_EQ(options.getValue(own + "name"), record.name.toStdString()) << "in another player's record";
        // The levels are compared only if the device knows the latest record and the player has
        // not chosen his own game. A device that is behind is the server's business, which call
        // checks.
        if (device.seen.at(known) == record.options && !device.declined.contains(record.name.toStdString())) {
            const auto sent = StandInBackend::standingOf(content);
            const auto before = StandInBackend::standingOf(record.options);
            EXPECT_GE(sent.level, before.level);
            EXPECT_GE(sent.gameVersion, before.gameVersion);
        }
    }

    std::mt19937 m_random;
    bool m_areCopies = false;
    std::map<int, int> m_bought;
    std::map<int, int> m_won;
    std::map<std::string, int> m_coins;
    // The backend is built on the server, so the server is declared before it.
    StandInServer m_server;
    StandInBackend m_backend{m_server};
    // Declared last and so destroyed first: the callback in a device's network uses the generator
    // and the backend.
    std::array<std::unique_ptr<Device>, 2> m_devices;
};

TEST(CloudProgress, OfTwoGamesThatHaveComeEquallyFarTheOneThatHasChangedWins) {
    // Up to the first conflict it must make no difference whether a device asks.
    for (const bool asks : {false, true}) {
        World world(asks);
        Device& first = world.device(0);
        Device& second = world.device(1);
        const auto open = [&](Device& device) {
            world.reopen(device, 1);
            world.serveAll(device);
        };
        first.options().setPlayerInt("gold", 5);
        first.play(3);
        // The first is opened before and after the second, so both start from one record with 5
        // gold at level 3. From here on the level stays equal and only gold changes.
        for (Device* device : {&first, &second, &first}) {
            open(*device);
            device->answerQuestion(true);
            world.serveAll(*device);
        }
        const auto goldAfter = [&](Device& device, bool agrees) {
            open(device);
            device.answerQuestion(agrees);
            world.serveAll(device);
            return device.options().getPlayerInt("gold");
        };
        // He buys gold on the first, and only opens and closes the second.
        first.options().setPlayerInt("gold", 100);
        open(first);
        EXPECT_EQ(goldAfter(second, true), 100);
        // He plays without a network, while the second is only looked at again.
        first.online = false;
        first.options().setPlayerInt("gold", 150);
        // The first keeps its 150 to itself, as it is offline. The second is opened twice without
        // a change, which must not make its 100 look newer.
        for (Device* device : {&first, &second, &second})
            open(*device);
        first.online = true;
        EXPECT_EQ(goldAfter(first, true), 150);
        // begin sets the count back, so this is about the last opening alone.
        EXPECT_EQ(first.questions, 0);

        // Both have changed, so he is asked.
        for (const bool agrees : {true, false}) {
            SCOPED_TRACE(agrees);
            second.online = false;
            // The second changes offline and the first online, so the record on the server is news
            // to the second, which has news of its own. The numbers differ between the rounds, so
            // each round is a real change.
            second.options().setPlayerInt("gold", agrees ? 7 : 8);
            open(second);
            first.options().setPlayerInt("gold", agrees ? 200 : 300);
            open(first);
            second.online = true;
            // Agreeing takes the 200 of the record, refusing keeps the 8 of this device.
            EXPECT_EQ(goldAfter(second, agrees), agrees ? 200 : 8);
            EXPECT_EQ(second.questions, 1);
            // Opened once more to bring the decision to the server, so that the first can then
            // come to the same gold.
            open(second);
            EXPECT_EQ(goldAfter(first, true), agrees ? 200 : 8);
        }
    }
}

TEST(GameChanges, AreWhatTheGameRemembersAndNotWhatItsObjectsNoteAsItIsOpened) {
    // Several pairs differ only at the end, such as p0.ecomics1col50, which is a change, and
    // p0.ecomics1col50ids, which is not. A rule by the start of a name would take them for the
    // same.
    for (const auto& [path, isChange] : {std::pair{"p0.gold", true},
                                         {"cur_chapter", true},
                                         {"time_left", true},
                                         {"adventure", true},
                                         {"ad.won", true},
                                         {"p0.ecomics1.level", true},
                                         {"cur_time", false},
                                         {"ad12.lastShowTime", false},
                                         {"notifNum", false},
                                         {"dragbox_hints_used_cur", false},
                                         {"p0.attic.kind0.total_score", true},
                                         {"p0.attic.kind0.time_spent", false},
                                         {"esocial1.taken0", false},
                                         {"p0.salesmanager3.ev1", false},
                                         {"p0.tasks2.lastnotif", false},
                                         {"p0.parsecloud1.poll.a0", false},
                                         {"p0.ecomics1.loc3.an", false},
                                         {"p0.ecomics1.timer", false},
                                         {"p0.ecomics1col50", true},
                                         {"p0.ecomics1col50ids", false},
                                         {"p0.ecomics1.locids", false},
                                         {"p0.azones.z3.ids", false},
                                         {"p0.azones.z3.done", false},
                                         {"p1.gold", false}}) {
        // New options for each path, so no change hides behind an earlier one. The 0 is the player
        // whose game is looked at, which is why p1.gold is no change.
        GData options;
        const GameChanges before(options, 0);
        options.setValue(path, "7");
        EXPECT_EQ(GameChanges(options, 0).isNewTo(before), isChange) << path;
    }
}

TEST(GameChanges, OfARecordThatAnotherViewerHasCountedAreKnownWhereItWasStored) {
    const auto gameOf = [](const char* gold, const char* counted, const char* stored) {
        GData options;
        for (const auto& [key, value] : {std::pair{"gold", gold}, {"cloud.counted", counted}, {"cloud.stored", stored}})
            options.setValue(std::string("p0.") + key, value);
        return GameChanges(options, 0);
    };
    using enum GameChanges::Verdict;
    // Gold differs in all three cases, so the marks decide. In the first both games were counted
    // as b/b and that is what this device stored, so only its gold is new. In the second the
    // record has gone on to c/c. In the third there are no marks to go by, so both count as
    // changed.
    for (const auto& [what, record, device, verdict] :
         {std::tuple{"played offline", gameOf("1", "b/b", "a/a"), gameOf("2", "b/b", "b/b"), Ours},
          {"also elsewhere", gameOf("1", "c/c", "b/b"), gameOf("2", "b/b", "b/b"), Both},
          {"never stored", gameOf("1", "", ""), gameOf("2", "", ""), Both}})
        EXPECT_EQ(GameChanges::compare(record, device), verdict) << what;
}

TEST(GameChanges, AreOnlyOursWhenTheOtherGameHasSeenOurLastSaveAndWonAnAchievementSince) {
    GData options;
    GData record;
    for (GData* game : {&options, &record})
        game->setValue("p0.gold", "1");
    GameChanges saved(options, 0);
    saved.count("here");
    saved.writeTo(options, 0);
    // Changed after the count was written, so it is a change that the last save does not hold.
    options.setValue("p0.gold", "2");
    record.setValue("gamecenter.a0", "100");
    GameChanges theirs(record, 0);
    // The record knows our last save and has then been counted elsewhere. Its own news is an
    // achievement, which lies outside the player's p0 group, so it does not stand against our
    // gold.
    theirs.noteSeen(saved);
    theirs.count("there");
    EXPECT_EQ(GameChanges::compare(theirs, GameChanges(options, 0)), GameChanges::Verdict::Ours);
}

TEST(GameChanges, AGameBegunAnewReplacesTheFormerOneThoughAnotherPlayerHasWonAnAchievementThere) {
    GData former;
    former.setValue("p0.gold", "1");
    GameChanges counted(former, 0);
    counted.count("there");
    counted.writeTo(former, 0);
    GData options;
    options.setValue("p0.cloud.game", "1");
    GameChanges anew(options, 0);
    anew.noteSeen(counted);
    // former keeps what is set in it, so the second round has the achievement as well as the gold.
    // The gold must come last, or it would spoil the round that expects true.
    for (const auto& [path, isReplaced] : {std::pair{"gamecenter.a0", true}, {"p0.gold", false}}) {
        former.setValue(path, "100");
        EXPECT_EQ(anew.replaces(GameChanges(former, 0)), isReplaced) << path;
    }
}

class RandomProgress : public Test, public WithParamInterface<unsigned> {};

TEST_P(RandomProgress, IsNeverLostUnlessThePlayerChoosesSo) {
    World world(GetParam());
    // Stops at the first failure, since whatever follows would only be its consequence.
    for (int step = 0; step < 150 && !HasFailure(); ++step)
        world.step();
    if (!HasFailure())
        world.settle();
}

// The seed is the name of the test, so a failing run can be played again just as it was.
INSTANTIATE_TEST_SUITE_P(Seed, RandomProgress, ValuesIn(seedsOr({1, 2, 3, 4, 522, 787114925})),
                         PrintToStringParamName());

} // namespace
} // namespace tessarine::viewer::social
