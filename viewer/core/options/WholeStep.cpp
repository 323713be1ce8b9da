/*
 * Puts off saves and reloads until the outermost step has ended. The constructor and destructor of
 * WholeStep raise and lower a count in the StepSave service, and the two free functions leave
 * their wishes there. write() is tried after each of these wishes and at each end, and does
 * nothing while a step runs, so outside a step a wish is carried out within the call.
 */
#include "viewer/core/options/WholeStep.h"

#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/scene/Actions.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

/// Does at the end of a step what was asked for in it.
class StepSave : public IGService {
public:
    struct Request {
        Handle<GObject> sender;
        CloudSave toCloud = CloudSave::No;
        const char* reason = "";
    };

    explicit StepSave(Engine& engine) : m_engine(engine) {}

    // Wishes of the old layout are dropped, but the count stays, since open steps still have to
    // end.
    void onReload() override {
        m_request.reset();
        m_reloads = false;
    }

    void begin() { ++m_steps; }
    void end() {
        --m_steps;
        write();
    }
    // A later request replaces sender and reason but cannot lower the cloud wish of an earlier
    // one.
    void request(Request request) {
        if (m_request)
            request.toCloud = std::max(request.toCloud, m_request->toCloud);
        m_request = request;
        write();
    }
    void requestReload() {
        m_reloads = true;
        write();
    }

private:
    void write() {
        if (m_steps > 0)
            return;
        // Emptied even when there are no options to save, so an old request does not turn up at a
        // later step.
        const std::optional<Request> request = std::exchange(m_request, std::nullopt);
        if (GOptions* options = request ? m_engine.singletons.options.get() : nullptr)
            (void)options->save(request->sender, request->toCloud, request->reason);
        // Comes after the save above, so both happen when both were asked for. The flag is cleared
        // first, lest a nested write() reloads again.
        if (std::exchange(m_reloads, false))
            reload();
    }
    void reload() {
        // Must precede the save, which would otherwise miss what the copies add.
        saveCopies(m_engine);
        if (GOptions* options = m_engine.options())
            (void)options->save(nullptr, CloudSave::No, "reload");
        m_engine.navigation.needReload = true;
    }

    Engine& m_engine;
    int m_steps = 0;
    std::optional<Request> m_request;
    bool m_reloads = false;
};

} // namespace

WholeStep::WholeStep(Engine& engine) : m_engine(engine) {
    engine.services.registerService<StepSave>(engine).begin();
}

// The end of a scope may therefore write to the disk.
WholeStep::~WholeStep() {
    m_engine.services.registerService<StepSave>(m_engine).end();
}

void saveAfterStep(Engine& engine, GObject* sender, CloudSave toCloud, const char* reason) {
    engine.services.registerService<StepSave>(engine).request({sender, toCloud, reason});
}

void reloadAfterStep(Engine& engine) {
    engine.services.registerService<StepSave>(engine).requestReload();
}

} // namespace tessarine::viewer
