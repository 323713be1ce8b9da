/*
 * Runs an object by its script. Entering a state cancels the processes of the last one and runs
 * the new commands in order; each may lead on at once or leave a process behind. The timer and the
 * pointer drive these processes, and when some finish, the first with a goal leads to the next
 * state. Since commands and processes can change the state under a running loop, m_entry is raised
 * on each cancel and on destruction, and the loops compare it to know when to stop. Sounds outlive
 * a state and are paused and resumed with the screen.
 */
#include "viewer/core/script/GMachine.h"

#include "viewer/core/DrawScope.h"
#include "viewer/core/Engine.h"
#include "viewer/core/scene/GScreen.h"
#include "viewer/core/scene/OnceTold.h"
#include "viewer/core/script/Commands.h"
#include "viewer/core/script/FormerNames.h"
#include "viewer/media/sound/ISoundManager.h"

#include <algorithm>
#include <ranges>

namespace tessarine::viewer {
namespace {

/// Whether anything that an object holds, and that hears of presses, is there at a point of that object's own. What a
/// list has scrolled away or cut off is not.
bool isFilledAt(const GObject& object, GVec2f point) {
    // The point is turned into each child's own coordinates on the way down. A child that takes no
    // input or is scrolled away rules out all that it holds.
    return object.cutBox().shows(point) && std::ranges::any_of(object.children(), [point](GObject* child) {
               const GVec2f local = child->globalToLocal(point);
               return child->takesInput() && !child->isScrolledAway &&
                      (child->hitTest(local) || isFilledAt(*child, local));
           });
}

/// The looping music that was asked for last, and the last "memo" machine to choose what is heard at the next visit.
struct ChosenMusic : IGService {
    int loop = kNoId;
    Handle<GMachine> keeper;
};

/// Whether a question is about what the state sets behind it, such as a price.
bool asksForPrice(const GDataGroup& commands, int question) {
    // An "if" whether par "coins" of obj 5 is at least 10, with a "set" behind it that takes 10
    // from the same "coins", is such a question. Only what follows the question counts, and "obj"
    // and "par" must be written alike.
    const GData& asked = *commands[question];
    return isQuestion(asked) && std::any_of(commands.begin() + question, commands.end(), [&](const GDataPtr& each) {
               return each->tag() == "set" && each->getStr("obj") == asked.getStr("obj") &&
                      each->getStr("par") == asked.getStr("par");
           });
}

} // namespace

GMachine::GMachine(Engine& engine, GDataPtr params) : GObject(engine, std::move(params)) {
    recordState(-1);
}

void GMachine::onScreenVisit() {
    // A machine that does not begin anew keeps its state, and start then only resumes its sounds.
    // Otherwise all is cleared, so that start enters the first state again.
    if (!begins())
        return;
    cancelProcesses();
    stopLoops();
    engine().stopSoundChannel(std::exchange(m_voice, kNoId), 0);
    // Only forgotten, not stopped: what plays now goes on until something asks for other music.
    m_music = kNoId;
    recordState(-1);
    m_stateName.clear();
    m_toldState.clear();
    m_entered = false;
}

void GMachine::start() {
    // Foresight's firstStateOf relies on this order. A first state without an id can only be
    // entered by its number, 0.
    if (!m_entered) {
        const GData* first = params().findChild("st");
        if (params().has("state"))
            state(getParamStr("state"));
        else if (first && first->has("id"))
            state(first->getStr("id"));
        else if (first)
            state(0);
    }
    for (const auto& [sound, channel] : m_loops)
        engine().sound->resumeChannel(channel);
    if (m_voice != kNoId)
        engine().sound->resumeChannel(m_voice);
    m_isCutShort = false;
    // A machine that begins anew has its music chosen by its state. One that stays asks for its
    // old loop, which playMusic leaves alone if it is still playing.
    if (!begins() && m_music != kNoId)
        playMusic(m_music, true, m_musicFade);
    GObject::start();
}

void GMachine::sayToAll(Broadcast message) {
    if (message == Broadcast::Leave) {
        for (const auto& [sound, channel] : m_loops)
            engine().sound->pauseChannel(channel);
        // Where the script has come to its end, nobody waits for the rest.
        m_isCutShort = m_voice != kNoId && staysOnLeave() && !m_processes.empty();
        if (m_isCutShort)
            engine().sound->pauseChannel(m_voice);
        // Only the last keeper holds on to its music, so that machines coming back do not each ask
        // for their own.
        if (m_music != kNoId && engine().services.registerService<ChosenMusic>().keeper != this)
            m_music = kNoId;
    }
    GObject::sayToAll(message);
}

void GMachine::onDestroy() {
    // A loop over commands or processes may still be under way when the object is destroyed; the
    // new number makes it return.
    ++m_entry;
    stopLoops();
}

void GMachine::playSound(int soundId, SoundPlayParams params) {
    params.crossScreen = params.loop && getParamBool("memo");
    // The state may be entered again, and only the newest channel is remembered.
    if (params.loop && m_loops.contains(soundId))
        engine().stopSoundChannel(m_loops[soundId], 0);
    const bool speaks = params.category == SoundCategory::Voice;
    // A machine speaks with one voice at a time, so the last one is ended before the new one
    // starts.
    if (speaks)
        engine().stopSoundChannel(m_voice, params.fade);
    const int channel = engine().sound->playSound(soundId, params);
    if (speaks)
        m_voice = channel;
    if (params.loop)
        m_loops[soundId] = channel;
    // What another screen has set off here waits for the player to come.
    if (params.crossScreen && !isInPlay(*this))
        engine().sound->pauseChannel(channel);
}

void GMachine::playMusic(int soundId, bool loop, int fade) {
    const bool stops = soundId == kNoId;
    ISoundManager& sound = *engine().sound;
    auto& chosen = engine().services.registerService<ChosenMusic>();
    // What plays on and on goes on when another room asks for it.
    const bool goesOn = loop && chosen.loop == soundId && sound.isMusicPlaying();
    if (stops)
        sound.stopMusic(fade);
    else if (!goesOn)
        sound.playMusic(soundId, loop, fade);
    // After a stop or music that plays once no loop is noted, so the next request for a loop
    // starts it afresh.
    chosen.loop = loop ? soundId : kNoId;
    // Music that plays once is not kept for the next visit. A stop is: the machine becomes keeper
    // with kNoId, so the others drop their music on leaving and start has none to bring back here.
    if ((loop || stops) && getParamBool("memo")) {
        chosen.keeper = this;
        m_music = soundId;
        m_musicFade = fade;
    }
}

void GMachine::stopLoops() {
    // The map is emptied before the channels are stopped, so a second call finds nothing left to
    // stop.
    for (const auto& [sound, channel] : std::exchange(m_loops, {}))
        engine().stopSoundChannel(channel, 0);
}

void GMachine::getResources(ResourceLists& lists) {
    GObject::getResources(lists);
    // Takes in the images of every state, whether or not the script ever comes to it.
    for (const GDataPtr& element : params().findGroup("st")) {
        for (const GDataPtr& command : element->children())
            lists.addImage(*command, "res");
    }
}

// Before a state has been entered, this answers by the one in which the machine would begin. A
// present name goes before a former one: if "new" was once "old", asking for "old" asks for "new",
// unless another state is called "old" now.
bool GMachine::isState(std::string_view name) const {
    const GData* first = params().findChild("st");
    const GData* renamed = findState(name) ? nullptr : findFormerState(params(), name);
    const std::string asked = renamed ? renamed->getStr("id") : std::string(name);
    return m_entered ? GObject::isState(asked)
                     : !asked.empty() && asked == getParamStr("state", first ? first->getStr("id") : "");
}

GData* GMachine::findState(std::string_view name) const {
    for (const GDataPtr& element : params().children()) {
        if (element->tag() == "st" && element->getStr("id") == name)
            return element.get();
    }
    return nullptr;
}

// Follows the goals of all commands that need no player, and every case of a question, within this
// machine alone. A state comes to itself at once, and names already reached are not added again,
// so circles end.
bool GMachine::comesByItself(const std::string& from, const std::string& to) const {
    std::vector<std::string> reached = {from};
    const auto add = [&](std::string_view state) {
        if (std::ranges::count(reached, state) == 0)
            reached.emplace_back(state);
    };
    // This only stops early when the target was the last name added; the count at the end finds it
    // anywhere in the list.
    for (std::size_t i = 0; i < reached.size() && reached.back() != to; ++i) {
        const GData* state = findState(reached[i]);
        for (const GDataPtr& command : state ? state->children() : GDataGroup()) {
            if (command->tag() == "click" || command->tag() == "drag")
                continue;
            add(command->getStr("go"));
            if (const int target = command->getInt("obj", kNoId); target == kThis || target == id())
                add(command->getStr("st"));
            const std::string cases = command->getStr("cases");
            for (const std::string_view each : strTok(cases, ","))
                add(trimmed(each.substr(each.rfind(':') + 1)));
        }
    }
    return std::ranges::count(reached, to) > 0;
}

std::optional<std::string_view> GMachine::findStateName(std::string_view name) const {
    const GData* state = findState(name);
    if (!state)
        state = findFormerState(params(), name);
    if (!state)
        return std::nullopt;
    // The caller gets a view, so the text is kept in m_lastingNames to outlive this call. A name
    // that is there already is used again.
    return *m_lastingNames.emplace(state->getStr("id")).first;
}

// Enters a state of which the first commands count as done. With done = 2, the first two pass
// through runAgain and the third is the first to run as usual. The reset is for a state that was
// not entered and so did not take the number.
void GMachine::goOn(const std::string& state, int done) {
    m_done = done;
    follow(state, sender());
    m_done = 0;
}

void GMachine::leadOn(const std::string& state, bool byClick) {
    // The step is noted before any command of the new state runs, and what noteStep answers is
    // handed to telling for that time.
    engine().telling.during(OnceTold::of(*this).noteStep(*this, state, byClick), [&] { follow(state, sender()); });
}

void GMachine::follow(std::string_view name, GObject* sender) {
    // Tells enterNamedState that the script itself leads on, so that m_toldState keeps the state
    // last asked for from outside. Cleared afterwards in case the call never got there.
    m_follows = true;
    state(name, sender);
    m_follows = false;
}

int GMachine::enterNamedState(std::string_view name, GObject* sender) {
    name = findStateName(name).value_or(name);
    // The mark is taken at once, so that it does not also count for states entered from within
    // this one.
    if (!std::exchange(m_follows, false))
        m_toldState = name;
    const GData* wanted = findState(name);
    if (!wanted) {
        const int code = GObject::enterNamedState(name, sender);
        if (code < 0)
            log("GMachine::state: no state: %s\n", nameOrNull(name).c_str());
        return code;
    }
    const GDataGroup states = params().findGroup("st");
    // The code is the place among the "st" elements, by which enterState finds the state again.
    // Searching by pointer picks the very element that findState gave.
    const auto code = static_cast<int>(std::ranges::find(states, wanted, &GDataPtr::get) - states.begin());
    // Set before the state runs, as its first command may already ask for kGuest.
    setSender(sender);
    state(code);
    return code;
}

void GMachine::enterState(int code) {
    const GDataGroup states = params().findGroup("st");
    if (code < 0 || code >= std::ssize(states))
        return;
    const GData& element = *states[static_cast<std::size_t>(code)];
    cancelProcesses();
    if (std::exchange(m_isCutShort, false))
        engine().stopSoundChannel(std::exchange(m_voice, kNoId), 0);
    // The new state is recorded before its commands run, so that they and the debugger find the
    // machine in it.
    recordState(code);
    m_stateName = element.getStr("id");
    m_entered = true;
    // Read after cancelProcesses has raised it. If the debugger's break changes the state, the
    // number differs and the commands of this one are not run.
    const unsigned entry = m_entry;
    if (auto* debugger = engine().debugMode ? engine().services.find<IBreakPoints>() : nullptr)
        debugger->onBreakPoint(*this);
    if (entry == m_entry)
        runCommands(element);
}

void GMachine::runCommands(const GData& stateElement) {
    const unsigned entry = m_entry;
    // Taken and cleared, so that a state entered by one of these commands starts with nothing
    // done.
    const int done = std::exchange(m_done, 0);
    const GDataGroup commands = stateElement.children();
    // Who has paid is not asked again whether he can.
    const bool isPaid = OnceTold::of(*this).isPaid(*this);
    for (int i = 0; i < std::ssize(commands); ++i) {
        m_begun = i + 1;
        if (isPaid && asksForPrice(commands, i))
            continue;
        // Behind a gift, one that repeats its state, as for each round of a bar, has done so as often as was due.
        if (done > 0 && i >= done && isQuestion(*commands[i]) && commands[i]->getStr("go") == m_stateName)
            continue;
        const int nextScreen = engine().navigation.nextScreenId;
        CommandResult result = i < done ? runAgain(*commands[i], i + 1 == done) : runCommand(*this, *commands[i]);
        if (engine().navigation.nextScreenId != nextScreen)
            OnceTold::of(*this).takeBackClick(*this);
        // The command itself has led to another entry. Its result belongs to the state that was
        // left and is dropped, or an old process would run on in the new state.
        if (entry != m_entry)
            return;
        if (i >= done && isQuestion(*commands[i]))
            OnceTold::of(*this).noteQuestion(*this, *commands[i]);
        // A process does not hold up the commands behind it; they run on beside it. A goal is
        // entered on the spot, and the check below then ends this loop. If there is no such state,
        // the next command follows.
        if (result.process) {
            running = running || result.process->isTimed();
            m_processes.push_back(std::move(result.process));
        } else if (!result.go.empty()) {
            follow(result.go, sender());
        }
        if (entry != m_entry)
            return;
    }
    m_begun = 0;
    if (running)
        OnceTold::of(*this).noteWaiting(*this);
}

// For a command that counts as done. Questions, "set" and "init" are not carried out again, and
// only the last one's "go" is followed, since the script got past the others. The rest, such as
// "wait" or "click", run anew.
CommandResult GMachine::runAgain(const GData& command, bool isLast) {
    const bool isOver = isQuestion(command) || command.tag() == "set" || command.tag() == "init";
    if (!isOver)
        return runCommand(*this, command);
    return {nullptr, isLast ? command.getStr("go") : ""};
}

void GMachine::cancelProcesses() {
    ++m_entry;
    m_processes.clear();
    running = false;
}

void GMachine::updateRunning() {
    running = std::ranges::any_of(m_processes, &Process::isTimed);
}

template <typename Action>
void GMachine::driveProcesses(Action action) {
    const unsigned entry = m_entry;
    bool anyDone = false;
    for (std::size_t i = 0; i < m_processes.size(); ++i) {
        // The action may cancel all processes, itself included. This copy keeps the process alive
        // until its call has returned and its result is written.
        const std::shared_ptr<Process> process = m_processes[i];
        process->done = action(*process);
        if (entry != m_entry)
            return;
        anyDone = anyDone || process->done;
    }
    if (!anyDone)
        return;
    // Several may finish in one round. If a wait without a goal and a move to "b" end together,
    // both are removed and "b" is entered; of two goals the first in order wins.
    const auto leading =
        std::ranges::find_if(m_processes, [](const auto& each) { return each->done && !each->go.empty(); });
    const std::string go = leading != m_processes.end() ? (*leading)->go : std::string();
    // Worked out before erase_if, which makes the iterator invalid. An end that did not come from
    // the clock counts as the player's click.
    const bool isPlayers = !go.empty() && !(*leading)->isTimed();
    std::erase_if(m_processes, [](const auto& each) { return each->done; });
    updateRunning();
    if (!go.empty())
        leadOn(go, isPlayers);
}

void GMachine::timer(float dt) {
    if (!visible)
        return;
    const unsigned entry = m_entry;
    GObject::timer(dt);
    // If the base timer has led to another state, its new processes must not be given time that
    // passed before they began.
    if (entry == m_entry)
        driveProcesses([&](Process& process) { return process.advance(*this, dt); });
}

void GMachine::draw(IGRender& render) {
    if (!visible || alpha() == 0)
        return;
    const DrawScope scope(render, *this);
    clip.draw(render);
    GObject::draw(render);
}

bool GMachine::hitTest(GVec2f point) {
    // A window without a picture of its own is hit only where something that it holds is, so the
    // gaps let a press through.
    return GObject::hitTest(point) ||
           (!clip.hasImage() && getParamBool("iswindow") && recordHit(isFilledAt(*this, point), HitKind::Rectangle));
}

bool GMachine::mouseDn(const PointerEvent& event) {
    if (!takesInput())
        return false;
    const unsigned entry = m_entry;
    const PointerEvent local = toLocal(event);
    const bool childTookIt = pointerRoute().offerToChildren(&GObject::mouseDn, local);
    const bool hit = !childTookIt && hitTest(local.pos);
    // What it holds may have passed the press on.
    if (!childTookIt && !hit && !engine().press.isWithin(*this))
        return false;
    if (hit)
        engine().press.touch(this);
    // One press must not also count in a state that a child's reaction to it has entered.
    const bool acts = entry == m_entry && !std::ranges::all_of(m_processes, &Process::isTimed);
    if (acts)
        driveProcesses([&](Process& process) { return process.press(*this, event.pos); });
    return childTookIt || ((hit || acts) && keepsInput());
}

bool GMachine::capturedMove(GVec2f screenPoint) {
    if (!isInSight())
        return keepsInput();
    const GVec2f from = position();
    const GVec2f point = screenToParent(screenPoint);
    driveProcesses([&](Process& process) { return process.drag(*this, point); });
    // Counts as dragged only if a process has really moved the machine and the press has become a
    // drag.
    if (position() != from && engine().press.isDrag(screenPoint))
        engine().press.drag(*this);
    return keepsInput();
}

bool GMachine::capturedRelease(GVec2f) {
    // Whoever has hidden it meanwhile has taken it from the player.
    if (!engine().press.isTakenBack() && isInSight())
        driveProcesses([](Process& process) { return process.release(); });
    return false;
}

// Resolves the ids that scripts use: kThis is the machine, kGuest whoever sent it into its state.
// What is found is initialised before it is handed out; null is logged, and callers have to check
// for it.
GObject* GMachine::target(int id) {
    GObject* object = id == kThis ? this : (id == kGuest ? sender() : getObject(id));
    if (!object)
        log("GMachine::target: no object: %d\n", id);
    return object ? &object->ensureInit() : nullptr;
}

} // namespace tessarine::viewer
