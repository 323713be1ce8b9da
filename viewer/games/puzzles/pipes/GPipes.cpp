/*
 * Runs the pipes puzzle on screen: it reads the board from parameters or a level file, takes
 * presses as quarter turns, and draws the pieces with their lights. The board object holds the
 * pieces and works out the flows, while the code here adds sounds, saving and the announcement of
 * a solution. A press only starts or queues a turn; the timer moves it on, checks the flow once it
 * ends and then starts the queued ones. Parameters have to be read before a reset, since the size,
 * enters and exits decide how open places are filled.
 */
#include "viewer/games/puzzles/pipes/GPipes.h"

#include "viewer/core/Engine.h"
#include "viewer/core/options/SaveSoon.h"
#include "viewer/games/common/LevelFile.h"
#include "viewer/games/puzzles/BoardLimit.h"
#include "viewer/widgets/basic/Look.h"

namespace tessarine::viewer::pipes {
namespace {

constexpr int kDefaultSide = 2;
constexpr int kDefaultPlace = 2;
constexpr float kDefaultTurnTime = 500;
constexpr int kDiagnosticsFontSize = 5;
/// From a node's centre toward each side.
constexpr GVec2f kDirections[kSides] = {{0, -1}, {1, 0}, {0, 1}, {-1, 0}};

} // namespace

StateNames GPipes::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Idle, "idle"},
        {State::Skip, "skip", "Turns every pipe into place"},
        {State::HideEffect, "hide_effect", "Puts the lights out"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

void GPipes::readParams() {
    readBoard();
    m_nodeSize = {clip.w(), clip.h()};
    for (std::size_t look = 0; look < m_lights.size(); ++look)
        readLook(m_lights[look], *this, "light" + std::to_string(look + 1));
    m_turnTime = getParamFloat("rott", kDefaultTurnTime);
    m_crossingsTurn = getParamInt("rotcross", 1) != 0;
}

// The enters and exits shape the layout only where ways were dealt between them; a level that
// fills the board stays as it is when they move.
bool GPipes::needsReset() const {
    return isAnotherGiven({"res", "cols", "rows", "level", "levels_file", "level_id"}) ||
           (m_hasDealtWays &&
            isAnotherGiven({"free", "en_x", "en_y", "en_e", "enters", "ex_x", "ex_y", "ex_e", "exits"}));
}

void GPipes::reset() {
    m_board.nodes.clear();
    m_isSolved = m_isSkipping = false;
    if (const std::string* field = params().findAttr("level"))
        parseField(*field);
    else
        loadLevel(getParamStr("levels_file"), getParamInt("level_id"));
    // Compared before fillUp, which brings the count to the full board: 4 pieces given for 3 x 3
    // places mean that ways are dealt.
    m_hasDealtWays = std::ssize(m_board.nodes) != m_board.cols * m_board.rows;
    if (!m_board.fillUp(clip.getFrameCount(), engine().random) && clip.hasImage())
        logError("The pipes %s(%d) can't be solved: there is no way from an enter to its exit", getNameOrUnknown(),
                 id());
    if (!isOnBoard("en_", 0) || !isOnBoard("ex_", kDefaultPlace))
        logError("The pipes %s(%d) have their enter or exit beside their board of %d x %d", getNameOrUnknown(), id(),
                 m_board.cols, m_board.rows);
    // Lights the starting layout. The result is not used, so a solution is told only after a turn
    // has ended or on a skip.
    m_board.updateFlow();
}

bool GPipes::isOnBoard(const std::string& prefix, int defaultPlace) const {
    return getParamInt(prefix + "x", defaultPlace) < m_board.cols &&
           getParamInt(prefix + "y", defaultPlace) < m_board.rows;
}

void GPipes::readBoard() {
    m_board.cols = std::max(getParamInt("cols", kDefaultSide), 1);
    m_board.rows = std::max(getParamInt("rows", kDefaultSide), 1);
    if (!acceptBoardSize(kClass.name, m_board.cols, m_board.rows))
        m_board.cols = m_board.rows = kDefaultSide;
    m_board.strict = getParamInt("free") != 0;
    m_board.enters = readEnds("en_", "enters", 0, "Incorrect enter coords");
    m_board.exits = readEnds("ex_", "exits", kDefaultPlace, "Incorrect exit coords");
    if (m_board.enters.size() != m_board.exits.size()) {
        const char* complaint = "GPipes::init() - Different number of exits and enters in Pipe Puzzle!";
        logMessage("\n%s\n", complaint);
        consoleLog("%s", complaint);
    }
}

std::vector<GEnterInfo> GPipes::readEnds(const std::string& prefix, const char* group, int firstDefault,
                                         const char* complaint) const {
    const auto read = [&](const GData& element, int place) {
        // In 64 bits, so that large parameters can't overflow the product. With 4 columns, x 1 and
        // y 2 give node 9.
        const std::int64_t row = element.getInt(prefix + "y", place);
        return GEnterInfo{row * m_board.cols + element.getInt(prefix + "x", place), element.getInt(prefix + "e")};
    };
    // There is at least this one end, which drawDiagnostics relies on when it takes the first
    // exit.
    std::vector<GEnterInfo> ends{read(params(), firstDefault)};
    if (ends.front().node >= m_board.cols * m_board.rows)
        consoleLog("%s", complaint);
    for (const GDataPtr& element : params().findGroup(group))
        ends.push_back(read(*element, kDefaultPlace));
    return ends;
}

// A failure at any step leaves the pieces as reset cleared them, and fillUp then deals the whole
// board. The "fixed" pairs name pieces by index, so they wait until the field has been parsed.
void GPipes::loadLevel(const std::string& file, int id) {
    if (file.empty())
        return;
    const Result<LevelFile> levels = LevelFile::load(engine().rootDir, file);
    if (!levels) {
        logMessage("\nGPipes::loadLevel %s",
                   levels.reason() == LevelFile::kNoRoot ? "error: root is missing" : "document.LoadFile error");
        logError("The level file \"%s\" cannot be read: %s", file.c_str(), levels.reason().c_str());
        return;
    }
    const LevelElement level = levels->findLevel(id);
    const std::optional<std::string_view> field = level.findStr("field");
    if (!level)
        logMessage("\nGPipes::loadLevel error: level[%d] not found", id);
    else if (!field)
        logMessage("\nGPipes::loadLevel error: field is empty");
    else if (parseField(*field))
        m_board.fix(parseIntList(level.getStr("fixed")));
}

bool GPipes::parseField(std::string_view text) {
    const std::vector<int> pairs = parseIntList(text);
    if (!acceptBoardSize(kClass.name, std::ssize(pairs) / 2, 1))
        return false;
    m_board.parseField(pairs, clip.getFrameCount(), engine().random);
    return true;
}

void GPipes::getResources(ResourceLists& lists) {
    addImageParams(lists, {"light1", "light2", "light3"});
    GObject::getResources(lists);
}

void GPipes::enterState(int code) {
    recordState(code);
    if (is(State::HideEffect))
        m_board.darken();
    if (!is(State::Skip))
        return;
    // One sound serves all the pieces. The solution is announced now, not when they come to rest,
    // so the timer finds it told and plays no winning sound.
    engine().playSound(getParamInt("sRot", kNoId));
    m_board.turnToSolution();
    m_isSkipping = true;
    announce();
}

void GPipes::announce() {
    // Sets the mark and leaves if it was set already, so a solution is saved and told once until
    // the mark is cleared.
    if (std::exchange(m_isSolved, true))
        return;
    saveSoon(engine());
    setStateObjects("chg,nst");
}

GVec2f GPipes::centreOf(std::size_t node) const {
    const auto index = static_cast<int>(node);
    return {static_cast<float>(index % m_board.cols) * m_nodeSize.x,
            static_cast<float>(index / m_board.cols) * m_nodeSize.y};
}

// Takes the nearest centre, the lower index on a tie, if it is no further than one node's width,
// so a press a little outside the board still counts. An empty board gives nothing, and without a
// width any distance will do.
std::optional<std::size_t> GPipes::nodeAt(GVec2f point) const {
    std::optional<std::size_t> nearest;
    float least = 0;
    for (std::size_t node = 0; node < m_board.nodes.size(); ++node) {
        if (const float distance = (centreOf(node) - point).lengthSquared(); !nearest || distance < least) {
            nearest = node;
            least = distance;
        }
    }
    return m_nodeSize.x <= 0 || least <= m_nodeSize.x * m_nodeSize.x ? nearest : std::nullopt;
}

bool GPipes::mouseDn(const PointerEvent& event) {
    return routePointer(&GObject::mouseDn, event, takesInput(), [&](GVec2f point) {
        const std::optional<std::size_t> pressed = nodeAt(point);
        if (!pressed)
            return false;
        GPipeNode& node = m_board.nodes[*pressed];
        const bool isCross = node.kind == Kind::Full || node.kind == Kind::Crossing;
        // These pieces don't turn, yet the press is answered like one that turns them. During a
        // skip, a queued turn would carry a piece away from its solution.
        if (node.kind == Kind::Empty || (isCross && !m_crossingsTurn) || (node.turning && m_isSkipping))
            return keepsInput();
        // Four quarter turns bring a piece back, so a fourth press during one turn cancels the
        // three before it.
        if (node.turning)
            node.turnsAhead = (node.turnsAhead + 1) % kSides;
        else
            turn(*pressed);
        return keepsInput();
    });
}

void GPipes::turn(std::size_t node) {
    m_board.turnNode(node);
    engine().playSound(getParamInt("sRot", kNoId));
}

void GPipes::timer(float dt) {
    GObject::timer(dt);
    const PipeBoard::Ended ended = m_board.advance(dt, m_turnTime);
    for (int piece = 0; piece < ended.inSolution; ++piece)
        setStateObjects("tokenst");
    const bool isSolved = ended.count > 0 && m_board.updateFlow();
    // A piece that still turns counts as if it lay, and would announce the same solution again.
    const bool isAtRest = std::ranges::none_of(m_board.nodes, &GPipeNode::turning);
    // A solution that comes undone may be announced again later. While a skip is under way its own
    // pieces pass through unsolved layouts, which must not clear the mark.
    if (ended.count > 0 && !isSolved && !(m_isSkipping && !isAtRest))
        m_isSolved = false;
    if (isSolved && isAtRest && !m_isSolved) {
        // Presses still queued would turn pieces out of the solution just found.
        m_board.forgetTurnsAhead();
        engine().playSound(getParamInt("sWin", kNoId));
        announce();
    }
    m_isSkipping = m_isSkipping && !isAtRest;
    // Comes last, so that a solution is noticed before queued turns move its pieces on.
    for (const std::size_t node : m_board.takeTurnsAhead())
        turn(node);
}

void GPipes::draw(IGRender& render) {
    if (!visible)
        return;
    const DrawScope scope(render, *this);
    render.setFontSize(kDiagnosticsFontSize);
    render.setColor(kWhite);
    for (std::size_t node = 0; node < m_board.nodes.size(); ++node) {
        // Each node has a scope of its own, since centreOf counts from the board's origin and the
        // shifts must not add up.
        const DrawScope place(render);
        render.translate(centreOf(node).x, centreOf(node).y);
        drawNode(render, m_board.nodes[node]);
        if (engine().showFrames)
            drawDiagnostics(render, node);
    }
}

void GPipes::drawNode(IGRender& render, const GPipeNode& node) const {
    const DrawScope scope(render);
    render.rotate(node.angle);
    GClip piece = clip;
    piece.setFrame(static_cast<int>(node.kind));
    piece.draw(render);
    if (node.lights.empty())
        return;
    // Added to the piece's own angle, so the light turns with the piece.
    render.rotate(node.lights.back().angle);
    m_lights[static_cast<std::size_t>(node.lights.back().look)].draw(render);
}

void GPipes::drawDiagnostics(IGRender& render, std::size_t node) const {
    if (const GEnterInfo& exit = m_board.exits.front(); std::cmp_equal(exit.node, node)) {
        render.setHighlight(IGColor::fromRgb(0x00FF00));
        // An exit's side is a side of the board, so it is drawn before the piece's rotation. A new
        // node has no turns, and its localSide just wraps the number: 5 becomes 1.
        drawEdge(render, GPipeNode().localSide(exit.side));
    }
    render.rotate(m_board.nodes[node].angle);
    render.setHighlight(IGColor::fromRgb(0xFF0000));
    for (int side = 0; side < kSides; ++side) {
        if (m_board.nodes[node].firstFlow >> side & 1U)
            drawEdge(render, side);
        render.drawText(std::to_string(side), kDirections[side].x * m_nodeSize.x / 3,
                        kDirections[side].y * m_nodeSize.y / 3);
    }
}

void GPipes::drawEdge(IGRender& render, int side) const {
    const auto corners = GRectf{-m_nodeSize.x / 2, -m_nodeSize.y / 2, m_nodeSize.x, m_nodeSize.y}.corners();
    const GVec2f from = corners[side];
    const GVec2f to = corners[(side + 1) % kSides];
    render.drawLine3D(from.x, from.y, 0, to.x, to.y, 0);
}

} // namespace tessarine::viewer::pipes
