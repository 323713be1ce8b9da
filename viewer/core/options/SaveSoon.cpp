/*
 * Gathers the wishes to save and decides when the options are written. A DueSave service holds
 * them all: saveSoon() starts a countdown that update() runs down frame by frame, while
 * saveAfterStep() and reloadAfterStep() wait for the outermost WholeStep to end, or act at once
 * when none runs. A reload is carried out after a waiting save, since the new layout reads what
 * has been saved.
 */
#include "viewer/core/options/SaveSoon.h"

#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/scene/Actions.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

/// Longer than what a win sets off usually pauses.
constexpr int kQuietMs = 3000;
/// A script may go on setting values for as long as the game runs.
constexpr int kLongestWaitMs = 10'000;

/// Knows what is to be written, and when.
class DueSave : public IGService {
public:
    struct Request {
        Handle<GObject> sender;
        CloudSave toCloud = CloudSave::No;
        const char* reason = "";
    };

    explicit DueSave(Engine& engine) : m_engine(engine) {}

    // Each call starts the quiet time again but leaves the longest wait running, so steady calls
    // cannot put off the save for ever.
    void soon() {
        if (!m_wait)
            m_wait.emplace();
        m_wait->quietLeft = kQuietMs;
    }
    void update(int elapsedMs) override {
        // The countdown is tested before it is reduced. With frames of 1000 ms the third one
        // reaches 0 and the fourth one saves.
        if (!m_wait)
            return;
        // The game has yet to go on by the time of this frame, and may ask anew.
        if (m_wait->quietLeft > 0 && m_wait->left > 0) {
            m_wait->quietLeft -= elapsedMs;
            m_wait->left -= elapsedMs;
            return;
        }
        // Cleared before saving, so that a call of soon() during the save starts a new wait and is
        // not lost.
        m_wait.reset();
        save({.reason = "won"});
    }

    void beginStep() { ++m_steps; }
    // Steps may be nested, and just the outermost one gets past 0. The options finish their step
    // first, so that the save includes what they change there.
    void endStep() {
        --m_steps;
        if (GOptions* options = m_steps == 0 ? m_engine.singletons.options : nullptr)
            options->endStep();
        write();
    }
    // Several requests become one: the last sender and reason count, but the highest cloud wish of
    // all is kept.
    void afterStep(Request request) {
        if (m_request)
            request.toCloud = std::max(request.toCloud, m_request->toCloud);
        m_request = request;
        write();
    }
    void reloadAfterStep() {
        m_reloads = true;
        write();
    }
    // The step count stays, as the WholeStep objects that are still alive will lower it.
    void onReload() override {
        m_request.reset();
        m_reloads = false;
    }

private:
    struct Wait {
        int quietLeft = kQuietMs;
        int left = kLongestWaitMs;
    };

    void save(const Request& request) {
        if (GOptions* options = m_engine.singletons.options)
            (void)options->save(request.sender, request.toCloud, request.reason);
    }
    void write() {
        if (m_steps > 0)
            return;
        // Taken out before saving, so that a nested write() does not save it twice.
        if (const std::optional<Request> request = std::exchange(m_request, std::nullopt))
            save(*request);
        if (!std::exchange(m_reloads, false))
            return;
        // The objects store their state first, then that is saved, and then the reload may begin.
        tellAllInPlay(m_engine, Broadcast::Persist);
        save({.reason = "reload"});
        m_engine.navigation.needReload = true;
    }

    Engine& m_engine;
    std::optional<Wait> m_wait;
    int m_steps = 0;
    std::optional<Request> m_request;
    bool m_reloads = false;
};

DueSave& dueSave(Engine& engine) {
    return engine.services.registerService<DueSave>(engine);
}

} // namespace

void saveSoon(Engine& engine) {
    dueSave(engine).soon();
}

WholeStep::WholeStep(Engine& engine) : m_engine(engine) {
    dueSave(engine).beginStep();
}

WholeStep::~WholeStep() {
    dueSave(m_engine).endStep();
}

void saveAfterStep(Engine& engine, GObject* sender, CloudSave toCloud, const char* reason) {
    dueSave(engine).afterStep({sender, toCloud, reason});
}

void reloadAfterStep(Engine& engine) {
    dueSave(engine).reloadAfterStep();
}

} // namespace tessarine::viewer
