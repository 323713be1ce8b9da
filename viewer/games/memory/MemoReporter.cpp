/*
 * Translates the calls of the rules into sounds, parameters of the game and changes to counters,
 * indicators, flyers and the battle. Sounds, parameters and player totals take effect at once; the
 * other displays and the news for the game or battle wait in m_queue until flush() runs them in
 * the order in which they came. Objects are looked up by id when a report runs, and one that is
 * absent is passed over. The values last shown are kept alongside, so that showAgain() can send
 * them to displays that have lost them.
 */
#include "viewer/games/memory/MemoReporter.h"

#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/script/GMachine.h"
#include "viewer/games/common/GameWiring.h"
#include "viewer/widgets/basic/displays/CounterValue.h"
#include "viewer/widgets/basic/displays/GCounter.h"
#include "viewer/widgets/motion/flyer/GFlyer.h"

namespace tessarine::viewer::memo {

// The settings are held by reference and must outlive the reporter. The counters go to 0 at once,
// without the queue. The call names its class because no override of a derived class can run
// during construction.
MemoReporter::MemoReporter(GObject& game, const MemoSettings& settings, Reactions reactions)
    : m_game(game), m_settings(settings), m_reactions(std::move(reactions)) {
    for (std::size_t player = 0; player < settings.players.size(); ++player)
        MemoReporter::onPlayerTotal(player, 0);
}

void MemoReporter::flush() {
    while (!m_queue.empty()) {
        // The report leaves the queue before it runs, since it may add further reports or have the
        // queue cleared. The local copy keeps it alive meanwhile, and the loop also runs what it
        // adds.
        const std::function<void()> report = std::move(m_queue.front());
        m_queue.pop_front();
        report();
    }
}

void MemoReporter::onSound(Sound sound) {
    // In the order of Sound, whose value is the index.
    static constexpr std::string_view kKeys[] = {"sndClick", "sndMissClick", "sndNode", "sndNodeFail", "sndWinGame"};
    const int id = m_game.getParamInt(kKeys[static_cast<std::size_t>(sound)], kNoId);
    // A game without a sound for winning plays the one for a match instead. The other sounds have
    // no such substitute, so this goes at most one step deep.
    if (id >= 0)
        m_game.engine().playSound(id);
    else if (sound == Sound::Win)
        onSound(Sound::Match);
}

// The parameters change at once, so a script that a queued report sets off already reads the new
// player. Every indicator gets a state, not just the two that change, which lets showAgain() use
// this as well.
void MemoReporter::onActivePlayer(std::size_t player) {
    m_activePlayer = player;
    m_game.setParamInt("active_player_index", static_cast<std::int64_t>(player));
    m_game.setParam("active_player_key", m_settings.players[player].key);
    m_game.setParam("active_player_name", m_settings.players[player].name);
    for (std::size_t each = 0; each < m_settings.players.size(); ++each) {
        m_queue.emplace_back([this, each, player] {
            if (auto* indicator = m_game.getObject<GMachine>(m_settings.players[each].indicatorId))
                indicator->state(each == player ? "active" : "inactive");
        });
    }
}

// Acts at once rather than through the queue, and does nothing before a first player has been
// active.
void MemoReporter::endTurn() const {
    if (auto* indicator =
            m_activePlayer ? m_game.getObject<GMachine>(m_settings.players[*m_activePlayer].indicatorId) : nullptr)
        indicator->state("inactive");
}

// The pair is kept for showAgain(), which sends it again through this method.
void MemoReporter::onLimit(int left, int whole) {
    m_limit = {left, whole};
    m_queue.emplace_back([this, left, whole] { setTimeValue(m_game.getParamObject("modvis"), left, whole); });
}

void MemoReporter::onTurnEnded() {
    m_queue.emplace_back([this] { reportMove(m_game.getParamObject("battle"), m_game); });
}

GObject* MemoReporter::scoreDisplay() const {
    return m_game.getObject(m_game.params().getValueInt("memoClassicPars.scCnt", kNoId));
}

void MemoReporter::onScoreReset() {
    m_score = 0;
    m_queue.emplace_back([this] { setObjectValue(scoreDisplay(), 0); });
}

void MemoReporter::onScore(int score) {
    m_score = score;
    m_queue.emplace_back([this, score] { setCounterValue(scoreDisplay(), score); });
}

void MemoReporter::onGroupWon(std::size_t player) {
    // In its turn, since a counter that has begun anew first gets its count back.
    m_queue.emplace_back([this, player] {
        // The count is read when the report runs, not when it is queued. Two wins waiting together
        // thus take a counter from 3 to 4 and then to 5.
        if (const auto* counter = m_game.getObject<GCounter>(m_settings.players[player].counterId))
            setCount(player, counter->value + 1.0);
    });
}

void MemoReporter::onPlayerTotal(std::size_t player, int total) {
    setCount(player, total);
}

void MemoReporter::setCount(std::size_t player, double count) {
    const int id = m_settings.players[player].counterId;
    if (auto* counter = m_game.getObject<GCounter>(id)) {
        counter->ensureInit();
        // The counts are kept by counter id rather than by player, so players who share a counter
        // also share its count.
        counter->showCount(m_counts[id] = truncateToInt(count));
    }
}

// Needs at least one place. The second flyer starts only if there is a second place and the game
// has a first flyer.
void MemoReporter::onFound(std::vector<GVec2f> places) {
    m_queue.emplace_back([this, places = std::move(places)] {
        restartFlyer("flyer", places.front());
        if (places.size() > 1 && m_game.getParamObject<GFlyer>("flyer"))
            restartFlyer("flyer2", places[1]);
    });
}

void MemoReporter::restartFlyer(std::string_view key, GVec2f place) {
    auto* flyer = m_game.getParamObject<GFlyer>(key);
    if (!flyer)
        return;
    flyerPlace = place;
    if (ownsFlyer)
        flyer->setPosition(place);
    else
        flyer->setScreenPos(m_game, place);
    // Passing through End first lets a flyer that is still under way start over from the new
    // place.
    flyer->state(GFlyer::State::End);
    flyer->state(GFlyer::State::Begin);
}

void MemoReporter::onBoardCleared() {
    m_queue.emplace_back([this] {
        // Whoever the battle tells may choose the next player.
        storeResults();
        if (GObject* opponent = m_game.getParamObject("battle"))
            opponent->say(&m_game, battle::kWon, 0);
    });
}

void MemoReporter::onOver(bool won) {
    m_queue.emplace_back([this, won] { m_reactions.over(won); });
}

// Takes its own copy of the frames, so showAgain() can pass m_playerFrames itself. There must not
// be more frames than players, as the index is used for both.
void MemoReporter::showPlayerFrames(std::vector<int> frames) {
    m_playerFrames = std::move(frames);
    for (std::size_t player = 0; player < m_playerFrames.size(); ++player) {
        if (auto* indicator = m_game.getObject<GMachine>(m_settings.players[player].indicatorId)) {
            indicator->setParamInt("player_frame", m_playerFrames[player]);
            indicator->clip.setFrame(m_playerFrames[player]);
        }
    }
}

// The counts go into the queue before anything that happens later, so a win reported afterwards
// adds to the restored count: 3 is shown again and then becomes 4.
void MemoReporter::showAgain() {
    m_queue.emplace_back([this] {
        for (const auto& [id, count] : m_counts) {
            if (auto* counter = m_game.getObject<GCounter>(id))
                counter->showCount(count);
        }
        setObjectValue(scoreDisplay(), m_score);
        showPlayerFrames(m_playerFrames);
    });
    if (m_limit)
        onLimit(m_limit->first, m_limit->second);
    if (m_activePlayer)
        onActivePlayer(*m_activePlayer);
}

// Works once for each reporter; later calls change nothing, even if the counters have moved on. A
// player without a key is left out, since the key begins the option's name, as in "p1.counter" for
// "p1". A player without a counter is stored with 0.
void MemoReporter::storeResults() {
    if (std::exchange(m_isStored, true))
        return;
    GOptions* options = m_game.engine().options();
    for (const PlayerSettings& player : m_settings.players) {
        if (!options || player.key.empty())
            continue;
        const auto* counter = m_game.getObject<GCounter>(player.counterId);
        options->setPlayerInt(player.key + ".counter", counter ? counter->value : 0);
        options->setPlayerStr(player.key + ".name", player.name);
    }
}

} // namespace tessarine::viewer::memo
