/*
 * Shows how far the player has come on a map of places and steps, and moves a pointer along it.
 * The numbers come from player options, go through ProgressGraph, which decides what is open and
 * where the pointer belongs, and are partly published back for others to read. Entering the
 * animated state puts the pointer at its goal and starts a clock; the timer then moves it along
 * the glide that the graph worked out. Taps on open places and filled steps are stored as
 * parameters before a listener is told.
 */
#include "viewer/widgets/motion/graph/GGraphProgress.h"

#include "viewer/core/DrawScope.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/media/images/IGResImg.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr int kDefaultAnimTime = 2000;
constexpr int kHighestNumber = 999;

} // namespace

StateNames GGraphProgress::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Idle, "idle"},
        {State::Value, "value", "Shows the player's progress"},
        {State::ValueAnimation, "value_animation",
         "Moves to the player's progress; to a step, it glides only while the map is shown"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

void GGraphProgress::readParams() {
    // An image that cannot be found becomes kNoId here, so the rest of the class need not look it
    // up again.
    const auto image = [this](std::string_view key) {
        const int id = getParamInt(key, kNoId);
        return engine().images.findClip(id) ? id : kNoId;
    };
    m_graph.read(params());
    m_images = {image("node_open"), image("node_closed"), image("step_open"), image("step_closed"), image("digits")};
    m_digitShift = getParamFloat("digshift");
    m_rotateSteps = getParamBool("rotst");
    m_animTime = static_cast<float>(getParamInt("anim_time", kDefaultAnimTime));
    // The pointer has to be known before the progress is shown, since that also places it.
    m_pointer = getParamObject("pointer");
    // A fixed value only fills steps; it opens no places and gives the pointer no place. Entering
    // one of the value states replaces it with the player's progress.
    if (const int value = getParamInt("value", -1); value >= 0)
        m_graph.spread(value);
    else
        showPlayerProgress();
}

/// A glide that the player left has ended. One that another screen has set off is still to come.
void GGraphProgress::onScreenVisit() {
    // An empty clock compares as less than zero, and a clock that was set but has not ticked is
    // exactly zero. Both are left alone; only a glide under way is dropped.
    if (m_animClock > 0)
        m_animClock.reset();
}

void GGraphProgress::start() {
    GObject::start();
    if (m_pointer && m_pointer->parent() != this)
        insert(*m_pointer);
    // A kept map has not read how far the player has come elsewhere.
    if (!begins() && getParamInt("value", -1) < 0)
        showPlayerProgress();
    // The pointer's own initialisation and the change of parent have both moved it.
    placePointer();
}

void GGraphProgress::getResources(ResourceLists& lists) {
    addImageParams(lists, {"node_open", "node_closed", "step_open", "step_closed", "digits"});
    GObject::getResources(lists);
}

void GGraphProgress::enterState(int code) {
    recordState(code);
    // The state is recorded first because these tests read it. The progress must be applied before
    // the clock starts, as that is what sets the glide.
    if (is(State::Value) || is(State::ValueAnimation))
        showPlayerProgress();
    if (is(State::ValueAnimation))
        m_animClock = 0;
}

void GGraphProgress::showPlayerProgress() {
    const auto playerValue = [this](std::string_view key) {
        // A missing key, or an engine without options, counts as no progress.
        return params().has(key) && engine().options() ? engine().options()->getPlayerInt(getParamStr(key)) : 0;
    };
    m_graph.apply({playerValue("value_opt1"), playerValue("value_opt2"), playerValue("value_opt3")});
    placePointer();
    // Zero means that the pointer is on a place; step 0 is published as 1.
    publish("segment_flag", m_graph.currentStep() + 1);
    // This is the number of filled steps, not the length of the edge. On a place that no edge
    // leaves, the former value stays.
    if (const ProgressGraph::GEdge* edge = m_graph.currentEdge())
        publish("segment_max", edge->filled);
}

void GGraphProgress::publish(const std::string& key, int value) {
    setParamInt(key, value);
    if (GOptions* options = engine().options())
        options->setPlayerInt("graph_progress." + key, value);
}

void GGraphProgress::placePointer() {
    if (m_pointer && m_graph.pointerPlace())
        m_pointer->setPosition(*m_graph.pointerPlace());
}

void GGraphProgress::timer(float dt) {
    GObject::timer(dt);
    if (!m_pointer || !m_animClock)
        return;
    const ProgressGraph::Glide& glide = m_graph.glide();
    // The clock advances before the test, so an animation time of zero goes straight to the end
    // and is never a divisor. With a time of 2000 and a clock at 500, the pointer is a quarter of
    // the way between the two path positions.
    if ((*m_animClock += dt) < m_animTime && glide.path.count() > 0) {
        m_pointer->setPosition(glide.path.pointAt(std::lerp(glide.from, glide.to, *m_animClock / m_animTime)));
    } else {
        // Sets the exact goal, which the last frame of the glide need not have reached.
        placePointer();
        m_animClock.reset();
    }
}

bool GGraphProgress::mouseDn(const PointerEvent& event) {
    // Places are tried before steps, so a place wins where the two overlap.
    return routePointer(&GObject::mouseDn, event, takesInput(),
                        [this](GVec2f point) { return (tapNode(point) || tapStep(point)) && keepsInput(); });
}

bool GGraphProgress::tapNode(GVec2f point) {
    // The closed image sets the touch area, although only open places react. The area is centred
    // on the place, and the first match in the list wins.
    const GVec2f size{engine().images.w(m_images.nodeClosed), engine().images.h(m_images.nodeClosed)};
    const GRectf box{-size.x / 2, -size.y / 2, size.x, size.y};
    const auto& nodes = m_graph.nodes();
    const auto node = std::ranges::find_if(
        nodes, [&](const ProgressGraph::GNode& each) { return each.open && box.contains(point - each.pos); });
    if (node == nodes.end())
        return false;
    reportTap(static_cast<int>(node - nodes.begin()), -1, "obj", "st");
    return true;
}

bool GGraphProgress::tapStep(GVec2f point) {
    const IGResImg& images = engine().images;
    const int image = m_images.stepClosed;
    const GRectf box{-images.px(image), -images.py(image), images.w(image), images.h(image)};
    // Numbers the steps across the whole map, counting an open starting place as one for each
    // edge. If two edges have 3 filled steps each and both starts are open, step 1 of the second
    // edge gets 1 + 3 + 1 + 1 = 6.
    std::int64_t total = 0;
    for (const ProgressGraph::GEdge& edge : m_graph.edges()) {
        total += m_graph.nodes()[edge.n1].open ? 1 : 0;
        // The second bound matters for an edge whose path is too short to lay out: it can count
        // filled steps and yet hold none.
        for (int step = 0; step < edge.filled && step < std::ssize(edge.steps); ++step) {
            if (box.contains(point - edge.steps[step].pos)) {
                setParamInt("node_step_tot", total + step);
                reportTap(edge.n1, step, "obj_st", "st_st");
                return true;
            }
        }
        total += edge.filled;
    }
    return false;
}

// The parameters are set before the listener changes state, so it can read them from the sender it
// is given. A step of -1 means that the place itself was tapped.
void GGraphProgress::reportTap(int node, int step, std::string_view objectKey, std::string_view stateKey) {
    setParamInt("node_ind", node);
    setParamInt("node_step", step);
    setParam("node_name", m_graph.nodes()[node].name);
    if (GObject* listener = getParamObject(objectKey))
        listener->state(getParamStr(stateKey), this);
}

void GGraphProgress::draw(IGRender& render) {
    if (!visible || alpha() == 0)
        return;
    const DrawScope scope(render, *this);
    if (engine().debugMode)
        drawDiagnostics(render);
    // The order sets what covers what: places lie over steps, and whatever GObject draws lies over
    // both.
    drawSteps(render);
    drawNodes(render);
    GObject::draw(render);
}

void GGraphProgress::drawDiagnostics(IGRender& render) const {
    constexpr IGColor kGreen = IGColor::fromRgb(0x00FF00);
    constexpr IGColor kRed = IGColor::fromRgb(0xFF0000);
    constexpr int kDotsPerStretch = 20;
    constexpr float kMarkRadius = 3;
    constexpr float kNameOffset = 5;
    render.setHighlight(kGreen);
    render.setRGB(kGreen);
    for (const ProgressGraph::GEdge& edge : m_graph.edges()) {
        // A path of 3 points has 2 stretches and so gets 40 dots, 0.05 apart in path position.
        for (int dot = 0; dot < (edge.path.count() - 1) * kDotsPerStretch; ++dot) {
            const GVec2f point = edge.path.pointAt(static_cast<float>(dot) / kDotsPerStretch);
            render.drawStateRect(point.x, point.y, 1, 1);
        }
    }
    render.setRGB(kRed);
    render.setColor(kRed);
    for (const ProgressGraph::GNode& node : m_graph.nodes()) {
        render.drawStateRect(node.pos.x - kMarkRadius, node.pos.y - kMarkRadius, 2 * kMarkRadius, 2 * kMarkRadius);
        render.drawText(node.name, node.pos.x + kNameOffset, node.pos.y + kNameOffset);
    }
}

void GGraphProgress::drawSteps(IGRender& render) const {
    IGResImg& images = engine().images;
    for (const ProgressGraph::GEdge& edge : m_graph.edges()) {
        int index = 0;
        for (const ProgressGraph::Step& step : edge.steps) {
            const DrawScope scope(render);
            render.translate(step.pos.x, step.pos.y);
            if (m_rotateSteps)
                render.rotate(step.direction);
            const int image = index++ < edge.filled ? m_images.stepOpen : m_images.stepClosed;
            // The frame is picked anew on each draw, so a step image with several frames flickers.
            images.draw(image, engine().random.below(images.frameCount(image)), render);
        }
    }
}

void GGraphProgress::drawNodes(IGRender& render) const {
    int number = 0;
    for (const ProgressGraph::GNode& node : m_graph.nodes()) {
        // Closed places are counted too, so a place keeps its number whatever is open before it.
        ++number;
        const DrawScope scope(render);
        render.translate(node.pos.x, node.pos.y);
        engine().images.draw(node.open ? m_images.nodeOpen : m_images.nodeClosed, 0, render);
        if (node.open)
            drawNumber(render, std::min(number, kHighestNumber));
    }
}

void GGraphProgress::drawNumber(IGRender& render, int number) const {
    const std::string digits = std::to_string(number);
    const float digitWidth = engine().images.w(m_images.digits);
    // Moves back by half the width of all digits but one. Three digits 10 wide are drawn at -10, 0
    // and 10, which centres the row if each picture is centred on its own origin.
    render.translate(-digitWidth * static_cast<float>(digits.size() - 1) / 2, m_digitShift);
    for (const char digit : digits) {
        // Frame n of the image has to show digit n. The moves add up along the row, and the
        // caller's scope undoes them.
        engine().images.draw(m_images.digits, digit - '0', render);
        render.translate(digitWidth, 0);
    }
}

} // namespace tessarine::viewer
