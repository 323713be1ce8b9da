/*
 * Ties the task book to the values of the current player and to the economy and items objects that
 * the parameters name. Operations hold a scope of `busy`. While one is open, loading does nothing,
 * and saves and new definitions are only noted for `finishOperation` to carry out. It also keeps
 * track of which task is current and which one a button belongs to.
 */
#include "viewer/economy/tasks/Tasks.h"

#include "viewer/economy/common/Screens.h"
#include "viewer/economy/economics/GEconomics.h"
#include "viewer/economy/items/GEItems.h"

namespace tessarine::viewer::economy {

Tasks::Tasks(GObject& sceneObject)
    : object(sceneObject), engine(sceneObject.engine()), ui(sceneObject), busy([this] { finishOperation(); }),
      m_values(engine) {}

void Tasks::define() {
    // Set anew with each call, so the late call from `finishOperation` also clears it.
    m_defineWaiting = static_cast<bool>(busy);
    if (m_defineWaiting)
        return;
    book.define(object.params());
    load();
}

void Tasks::load() {
    if (busy)
        return;
    // First, since it may ask for the tasks as it is initialised.
    const TaskStorage storage = this->storage();
    if (m_values.areAnothers()) {
        book.forgetPlayer();
        // Resets only the base part, that is what was shown to the previous player. The book and
        // the private members stay.
        static_cast<ShownTasks&>(*this) = {};
    }
    m_values.noteLoad(storage.values().tag());
    // Copied before the load, which overwrites them. Whatever differs afterwards came from the
    // saved game. The flags are only ever raised here and stay so until the organizer takes them.
    const TaskBook::Due known = book.due();
    const auto knownEnds = book.unseenEnds;
    storage.load(book, object.sharedParams());
    rewardsLeftBehind = rewardsLeftBehind || book.due() != known;
    endsLeftBehind = endsLeftBehind || book.unseenEnds != knownEnds;
    m_savedSinceLoad = false;
}

void Tasks::followPlayer() {
    if (m_values.areAnothers())
        load();
}

void Tasks::save() {
    const Busy::Scope scope(busy);
    m_saveWaiting = true;
}

void Tasks::saveNow() {
    m_saveWaiting = false;
    // The book still holds the previous player's tasks, which must not end up in the values of the
    // new one.
    if (m_values.areAnothers())
        return;
    // Writing every task again gives the same values, unless somebody has wiped them meanwhile.
    const TaskStorage storage = this->storage();
    // The first save after a load passes true below, and later ones false as long as "lcnt" is
    // still stored. With "optsaves" set it is false each time.
    const bool isWhole = std::exchange(m_savedSinceLoad, true) && storage.values().has("lcnt");
    storage.save(book, !isWhole && !object.getParamBool("optsaves"));
}

void Tasks::finishOperation() {
    // The save has to come first, because `define` loads and would replace unsaved changes with
    // the stored values.
    if (m_saveWaiting)
        saveNow();
    if (m_defineWaiting)
        define();
}

TaskStorage Tasks::storage() {
    const Economy* bank = economy();
    return {m_values.element(), object.id(), bank ? &bank->model : nullptr};
}

GData& Tasks::storedValues() {
    return TaskStorage(m_values.element(), object.id(), nullptr).values();
}

Economy* Tasks::economy() const {
    auto* economics = object.getParamObject<GEconomics>("economics");
    return economics ? &economics->core() : nullptr;
}

GEItems* Tasks::items() const {
    return object.getParamObject<GEItems>("items");
}

void Tasks::earn(const Reward& reward) const {
    if (Economy* bank = economy())
        bank->earn(reward, bank->rewardsHaveBonus());
}

void Tasks::openWhenSeen(const Widget& window, std::function<void()> open) {
    if (!window)
        return open();
    // The window may come up much later. The handle guards `this`, and the remembered player keeps
    // a window meant for one player from opening for another.
    economy::openWhenSeen(*window.object(),
                          [this, self = Handle<GObject>(&object), player = m_values.player(), open = std::move(open)] {
                              if (!self)
                                  return;
                              followPlayer();
                              const Busy::Scope scope(busy);
                              if (!player.hasChanged(engine))
                                  open();
                          });
}

int Tasks::iconOf(const Task& task) const {
    const int own = pictureOf(engine, task.id);
    return own >= 0 ? own : pictureOf(engine, task.titleText);
}

void Tasks::select(int taskIndex) {
    current = taskIndex;
    currentGeneratedGoal = -1;
    hasJustSelected = true;
}

void Tasks::selectFor(const GObject* button) {
    // If a script selects task 5 and a button in the window of task 3 asks within the same tick,
    // task 5 stays selected.
    if (const int index = taskAround(button); index != current && !hasJustSelected)
        select(index);
}

// Climbs from the object through its parents, so the nearest recorded window or table decides.
// Null gives the current task.
int Tasks::taskAround(const GObject* object) const {
    for (; object; object = object->parent()) {
        if (const auto shown = shownIn.find(object->id()); shown != shownIn.end())
            return shown->second;
    }
    return current;
}

void Tasks::countInParam(std::string_view key) const {
    object.setParamInt(key, plus(object.getParamInt(key), 1));
}

} // namespace tessarine::viewer::economy
