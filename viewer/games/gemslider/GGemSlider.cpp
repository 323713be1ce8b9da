/*
 * Runs a gem game by joining a rules model, the field that shows it and the scripts and battle
 * around it. Presses, tools and clock ticks all reach the model through play, which lets it work,
 * shows the resulting board, updates the score and only then reports the model's events. While the
 * rules or the field's items are at work, a further play is refused, so a tool that arrives then
 * waits for the next tick. A new game replaces model and field together, and a game that is kept
 * only has its sound and counters restored.
 */
#include "viewer/games/gemslider/GGemSlider.h"

#include "viewer/core/DrawScope.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/options/SaveSoon.h"
#include "viewer/core/services/ObjectInterfaces.h"
#include "viewer/games/common/GameWiring.h"
#include "viewer/games/gemslider/view/GGemSliderField.h"
#include "viewer/widgets/basic/displays/CounterValue.h"
#include "viewer/widgets/basic/displays/GProgress.h"

namespace tessarine::viewer {

using namespace gemslider;

namespace {

GemRules readRules(const GData& params) {
    GemRules rules;
    rules.shortestChain = params.getInt("min_chain_length", rules.shortestChain);
    rules.futileTurns = params.getInt("futile_turns", rules.futileTurns);
    ScoreRules& scores = rules.scores;
    scores.perGem = params.getInt("score_per_gem", scores.perGem);
    scores.perExtraGem = params.getInt("megamatch_coef", scores.perExtraGem);
    scores.perUnlock = params.getInt("score_per_unlock", scores.perUnlock);
    scores.perGray = params.getInt("score_per_gray", scores.perGray);
    // The fraction is dropped, so a factor of 1.5 counts as 1. Without parameters the factor is 1
    // and the time 0.
    scores.comboFactor = truncateToInt(params.getFloat("timed_combo_coef", 1));
    scores.comboTime = truncateToInt(params.getFloat("timed_combo_time"));
    return rules;
}

} // namespace

StateNames GGemSlider::stateNames() const {
    static constexpr StateName kStates[] = {
        {Model::Action::Spray, "spray", "Gives a spray that hits the gems around an empty cell"},
        {Model::Action::CrossBomb, "cross_bomb", "Gives a bomb for a row and a column"},
        {Model::Action::BreakGem, "break_gem", "Gives a hammer for a grey stone"},
        {Model::Action::UnlockGem, "unlock_gem", "Gives a key for a locked gem"},
        {Model::Action::MixField, "mix_field", "Mixes the gems"},
        {Model::Action::RemoveColor, "remove_color", "Removes the gems of one colour"},
    };
    // enterState casts a state's number straight to an action, so the table must follow the order
    // of the enumeration.
    static_assert(inOrder(kStates));
    return kStates;
}

void GGemSlider::readParams() {
    m_futileDisplay =
        findPartner<GProgress>(*this, "futile_turns_progress", "GGemSlider::init() wrong futile_turns_progress");
    if (m_futileDisplay) {
        m_futileDisplay->setParamInt("minVal", 0);
        // Taken from the parameters and not from the model, which need not exist yet.
        m_futileDisplay->setParamInt("maxVal", readRules(params()).futileTurns);
    }
    centreBoard();
}

void GGemSlider::getResources(ResourceLists& lists) {
    GObject::getResources(lists);
    std::ranges::copy(GGemSliderResources(params()).images(), std::back_inserter(lists.video));
}

bool GGemSlider::isPlayedOut() const {
    // Without a model there is nothing to go on with, so a level that failed to load counts as
    // played out too.
    return !m_model || m_hasEnded || m_level.hasChanged() || hasEnded(findBattle(*this, "btl"));
}

void GGemSlider::start() {
    // A kept game goes on here. Field and model are used unchecked, so this branch relies on both
    // being there.
    if (!begins()) {
        m_field->resumeSound();
        showCountdown();
        return setObjectValue(getParamObject("score_counter"), m_shownScore);
    }
    release();
    m_level.follow();
    // It still shows that of the last game.
    setObjectValue(getParamObject("score_counter"), 0);
    const auto level = GGemSliderLevel::Load({engine().rootDir, getParamStr("level_file"), getParamInt("level_num")});
    // release has already run, so after a failed load there is no model, and play and centreBoard
    // do nothing.
    if (!level)
        return;
    GGemSliderField& field = engine().create<GGemSliderField>(nullptr, params(), level->grid);
    m_field = &field;
    addChild(field);
    GemRules rules = readRules(params());
    // The number of colours comes from the field and not from the parameters. The model also takes
    // the field itself, so the field has to be built first.
    rules.colorCount = field.colorCount();
    m_model = std::make_shared<Model>(*level, rules, engine().random, field);
    centreBoard();
    showCountdown();
    // Empty work still runs the rest of play, which shows the new board and reports the events
    // that the model already holds.
    play([](Model&) {});
}

void GGemSlider::showCountdown() const {
    const Launchpads& launchpads = m_model->launchpads();
    setObjectValue(getParamObject("top_border_progress"), launchpads.countdown(Top), launchpads.period(Top));
}

void GGemSlider::centreBoard() {
    if (!m_model || !m_field)
        return;
    constexpr int kLaunchpadsAcross = 2;
    const GVec2f cell = m_field->cellSize();
    // The launchpads add one cell on either side. With 8 columns of cells 50 wide, w is (8 + 2) *
    // 50 = 500 and x becomes (50 - 500) / 2 = -225.
    w = static_cast<float>(m_model->board().grid().cols() + kLaunchpadsAcross) * cell.x;
    h = static_cast<float>(m_model->board().grid().rows() + kLaunchpadsAcross) * cell.y;
    setPosition((cell - GVec2f{w, h}) * 0.5F);
}

void GGemSlider::release() {
    // May run while play is still busy with this model. Play holds a pointer of its own, so the
    // model lives until it returns.
    m_model.reset();
    m_shownScore = 0;
    m_hasEnded = false;
    m_loss.forget();
    m_waitingAction.reset();
    m_early.clear();
    if (m_field)
        m_field->destroy();
}

void GGemSlider::sayToAll(Broadcast message) {
    GObject::sayToAll(message);
    if (message == Broadcast::Leave && !staysOnLeave())
        release();
    else if (message == Broadcast::Resize)
        centreBoard(); // a pinned object has been placed anew
}

template <typename Work>
void GGemSlider::play(Work work) {
    // This pointer keeps the model alive when the work or a report ends the game, and lets the
    // loop below notice that another has taken its place.
    const std::shared_ptr<Model> model = m_model;
    if (!model || !m_field || m_rulesAtWork)
        return;
    m_rulesAtWork = true;
    work(*model);
    // Asked again, since the work may have led to the field's release.
    if (m_field)
        m_field->show(model->board().grid(), model->launchpads());
    m_rulesAtWork = false;

    // The counter is touched only when the total has changed, and the new total is noted before
    // anything can react to it.
    if (const int score = model->board().scoring.total(); std::exchange(m_shownScore, score) != score)
        setCounterValue(getParamObject("score_counter"), score);
    // Events are told after the flag is down, so a script that answers one can act on the model at
    // once. If it releases or restarts the game, the remaining events of the old model are
    // dropped.
    for (auto event = model->takeEvent(); event && model == m_model; event = model->takeEvent())
        report(*model, *event);
}

void GGemSlider::enterState(int code) {
    // A tool was given for the game of its day.
    if (engine().telling.isAgain)
        return;
    if (!isVisible() || code < 0 || code >= std::ssize(stateNames()) || hasEnded(findBattle(*this, "btl")))
        return;
    const auto action = static_cast<Model::Action>(code);
    // The last two play out a shot that is under way. A tool may have been paid for, and waits for its end.
    const bool isTool = action != Model::Action::MixField && action != Model::Action::RemoveColor;
    // A kept command comes back through enterState, so every check above is made anew when it
    // runs.
    if (isTool && !m_rulesAtWork && m_early.keepsCommand([this, code] { enterState(code); }))
        return;
    // Must come before the action, so that a loss which the tool fails to avert can be told again.
    m_loss.onHelp();
    // Play would refuse the action now, so it is left for the next visible tick. There is room for
    // one: a later action replaces an earlier one.
    if (m_rulesAtWork)
        m_waitingAction = action;
    else
        play([action](Model& model) { model.act(action); });
}

void GGemSlider::timer(float dt) {
    if (m_futileDisplay && m_model)
        m_futileDisplay->showValue(m_model->futileTurns(), 0);
    if (!visible)
        return;
    // Emptied before the action runs, so that one which has to wait again is not wiped out
    // afterwards.
    if (const auto action = std::exchange(m_waitingAction, std::nullopt))
        state(*action);
    // The field is a child, and its items may start scripts as they move on.
    m_rulesAtWork = true;
    GObject::timer(dt);
    m_rulesAtWork = false;
    // A shot that was still under way would win what the battle has lost.
    if (!hasEnded(findBattle(*this, "btl")))
        play([dt](Model& model) { model.advance(dt); });
    // Comes last, so that early input meets the board as this tick has left it.
    m_early.advance();
}

void GGemSlider::draw(IGRender& render) {
    if (!visible || alpha() == 0)
        return;
    const DrawScope scope(render, *this);
    GObject::draw(render);
}

bool GGemSlider::mouseDn(const PointerEvent& event) {
    const bool listens = takesInput() && !hasEnded(findBattle(*this, "btl"));
    if (listens && m_early.keepsPress(event))
        return keepsInput();
    return routePointer(&GObject::mouseDn, event, listens, [this](GVec2f point) {
        const std::optional<GridPos> at = positionAt(point);
        // A press that meets no piece is not claimed by the game.
        if (!at)
            return false;
        play([at](Model& model) { model.press(*at); });
        return keepsInput();
    });
}

std::optional<GridPos> GGemSlider::positionAt(GVec2f local) const {
    // The point is in the game's coordinates, and the field converts it to its own. A place
    // without a piece counts as no hit.
    const auto at = m_field && m_model ? m_field->positionAt(m_field->globalToLocal(local)) : std::nullopt;
    return at && m_model->pieceAt(*at) ? at : std::nullopt;
}

std::optional<EarlyInput::Target> GGemSlider::pieceAt(GVec2f point) const {
    const std::optional<GridPos> at = positionAt(globalToLocal(point));
    if (!at)
        return std::nullopt;
    // Numbers the places of the grid with a frame one cell wide around it, so that none share a
    // number. With 8 columns, row 0 and column 0 give 1 * 10 + 0 + 1 = 11, while row -1 and column
    // 0 give 1.
    const int place = (at->row + 1) * (m_model->board().grid().cols() + 2) + at->col + 1;
    return EarlyInput::Target{place, static_cast<int>(*m_model->pieceAt(*at))};
}

void GGemSlider::report(const Model& model, Model::Event event) {
    if (event == Model::Event::Won || event == Model::Event::Lost) {
        // Set before any script hears of the end, so that isPlayedOut already holds for one that
        // starts the game anew.
        m_hasEnded = true;
        // A tool that waits may still save a lost game.
        if (event == Model::Event::Won || !m_early.awaitsCommand())
            m_early.clear();
        saveSoon(engine());
    }
    if (event == Model::Event::TurnDone) {
        // A tool may have brought a lost game back.
        m_hasEnded = false;
        m_loss.forget();
    }
    switch (event) {
    case Model::Event::TurnDone:
        return reportTurn(model.launchpads());
    case Model::Event::Won:
        return reportWin(model.board().scoring);
    case Model::Event::Lost:
        // A loss reported again stays silent unless help has been used since the last telling.
        return m_loss.tell([this] {
            fireEvent(*this, "game_lost");
            if (GObject* opponent = findBattle(*this, "btl"))
                opponent->say(this, battle::kLost, 0);
        });
    case Model::Event::GemsDropped:
        return fireEvent(*this, "additional_gems_generated");
    case Model::Event::ColorRemoved:
        return fireEvent(*this, "color_removed");
    case Model::Event::BonusFutile:
        return fireEvent(*this, "bonus_placing_futile");
    case Model::Event::BonusPlaced:
        return fireEvent(*this, "bonus_placed");
    case Model::Event::BombEarned:
        return fireEvent(*this, "bomb_match");
    case Model::Event::TileEarned:
        return fireEvent(*this, "tile_match");
    case Model::Event::LineRemoverEarned:
        return fireEvent(*this, "line_remover_match");
    }
}

void GGemSlider::reportTurn(const Launchpads& launchpads) {
    static constexpr std::pair<Side, const char*> kBorders[] = {{Top, "top_border_changed"},
                                                                {Bottom, "bottom_border_changed"},
                                                                {Left, "left_border_changed"},
                                                                {Right, "right_border_changed"}};
    reportMove(findBattle(*this, "btl"), *this);
    fireEvent(*this, "turn_done");
    setCounterValue(getParamObject("top_border_progress"), launchpads.countdown(Top), launchpads.period(Top));
    for (const auto& [side, event] : kBorders) {
        // Several borders may stand at 0 after one turn; each then fires its own event, in the
        // order of the table.
        if (launchpads.countdown(side) == 0)
            fireEvent(*this, event);
    }
}

void GGemSlider::reportWin(const Scoring& scoring) {
    // Before the win is told, since whoever hears of it may choose the next player.
    GObject* opponent = findBattle(*this, "btl");
    // Without a battle there are no bonuses: nothing is stored and the counter keeps the plain
    // score.
    if (opponent)
        storeScores(scoring, *opponent->as<IBattle>());
    fireEvent(*this, "game_won");
    if (opponent)
        opponent->say(this, battle::kWon, 0);
}

void GGemSlider::storeScores(const Scoring& scoring, const IBattle& limits) {
    const auto worth = [this](int count, std::string_view key) {
        // Multiplied as double, because the product of two large ints could overflow.
        return truncateToInt(static_cast<double>(count) * getParamInt(key, 1));
    };
    const bool byTime = limits.mode() == IBattle::Mode::Time;
    const bool byTurns = limits.mode() == IBattle::Mode::Turns || limits.mode() == IBattle::Mode::HitPoints;
    // Only whole seconds count: 12,700 ms left at 5 points a second give 12 * 5 = 60. A battle by
    // hit points is paid for its turns, and any other mode earns neither bonus.
    const int timeBonus = byTime ? worth(limits.timeLeftMs() / kMillisecondsPerSecond, "score_per_time_left") : 0;
    const int turnsBonus = byTurns ? worth(limits.turnsLeft(), "score_per_turns_left") : 0;
    // The bonuses go to the counter but not into m_shownScore. Play therefore leaves them standing
    // until the model's own total changes.
    setCounterValue(getParamObject("score_counter"),
                    truncateToInt(static_cast<double>(scoring.total()) + timeBonus + turnsBonus));
    const std::pair<const char*, int> results[] = {{"scbsc", scoring.gemScore()},
                                                   {"sclng", scoring.chainScore()},
                                                   {"sctim", timeBonus},
                                                   {"sctrn", turnsBonus},
                                                   {"sccmb", scoring.comboScore()}};
    if (GOptions* options = engine().options()) {
        // The object's id keeps several games apart, as in "gemslider7.sctim" for id 7. Each win
        // writes all five keys, so a bonus that was not earned is stored as 0 and no older value
        // remains.
        for (const auto& [key, value] : results)
            options->setPlayerInt(formatText("gemslider%d.%s", id(), key), value);
    }
}

} // namespace tessarine::viewer
