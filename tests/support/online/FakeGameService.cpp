/*
 * Plays a platform's game service from the public fields of the script object. The service that
 * `create` hands out has no state besides a reference to that script, which must outlive it; there
 * it records calls and queues answers. `update` runs the queue, and login and cloud answers go to
 * the listener stored by `create`, while a task stores its results in the network object and
 * reports its end there.
 */
#include "tests/support/online/FakeGameService.h"

namespace tessarine::test {

using namespace viewer;
using namespace viewer::social;

class FakeGameService::Service final : public IGCService {
public:
    explicit Service(FakeGameService& script) : m_script(script) {}
    // The queued answers capture this service, so they must not outlive it.
    ~Service() override { m_script.m_due.clear(); }

    bool isAvailable() override { return true; }
    void authenticate(bool withCloud) override {
        record(withCloud ? "authenticate with cloud" : "authenticate");
        // Stores the outcome before the listener is told, so both agree by then.
        later([this] { m_script.listener->onAuthenticated(m_script.loggedIn = m_script.acceptsLogin); });
    }
    void afterLogin() override { record("afterLogin"); }
    void logout() override { m_script.loggedIn = false; }
    bool isLoggedIn() override { return m_script.loggedIn; }

    void reportAchievement(const std::string& id, int total, int added) override {
        record(formatText("achievement %s %d +%d", id.c_str(), total, added));
    }
    void reportScore(const std::string& id, std::int64_t score) override {
        record("score " + id + ' ' + std::to_string(score));
    }
    void showAchievements() override { record("show achievements"); }
    void showLeaderboards(const std::string& id) override { record("show " + id); }
    void showSettings() override { record("show settings"); }

    // The type of the parameters decides what is recorded; a task with other parameters leaves no
    // entry in `calls` but is answered all the same.
    void startTask(GSocialCommon& network, const StateTask& task, int) override {
        if (const auto* deletion = dynamic_cast<const ParamDeleteRequest*>(task.params.get()))
            record("delete " + deletion->messageId);
        if (const auto* post = dynamic_cast<const ParamPostRequest*>(task.params.get()))
            record("request " + post->request.data + " to " + post->request.userId);
        // Copies the task's code, as the task need not last until the answer. The network is held
        // by reference and must.
        later([this, &network, code = task.task] {
            for (const auto& [job, xml] : m_script.results) {
                if (const auto element = std::make_shared<GData>();
                    network.taskOf(job) == code && element->loadFromString(xml)) {
                    // An element with the same tag is replaced, so repeating a task does not pile
                    // up results.
                    network.params().removeChildren(element->tag());
                    network.params().appendChild(element);
                }
            }
            // Sent even if no result fits, so that the task always ends.
            network.tasks().sendComplete();
        });
    }

    void loadCloudCopy() override {
        later([this] {
            constexpr int kFailure = 1;
            // A scripted failure wins over an empty copy. Both are read when the answer runs, not
            // when loading was asked for.
            const int status = m_script.cloudFails          ? kFailure
                               : m_script.cloudCopy.empty() ? CloudEvent::kStatusNoCopy
                                                            : CloudEvent::kStatusOk;
            m_script.listener->onCloudEvent(
                {.kind = CloudEvent::Kind::Load, .status = status, .serverData = m_script.cloudCopy});
        });
    }
    void saveCloudCopy(const std::string& options) override { m_script.cloudCopy = options; }
    void resolveCloudConflict(const std::string&, const std::string& options) override { m_script.cloudCopy = options; }

private:
    void record(std::string call) { m_script.calls.push_back(std::move(call)); }
    void later(std::function<void()> answer) { m_script.m_due.push_back(std::move(answer)); }

    FakeGameService& m_script;
};

std::unique_ptr<IGCService> FakeGameService::create(Kind chosen, IGCServiceListener& given) {
    // From here on `fixedKind` reports this choice.
    kind = chosen;
    listener = &given;
    return std::make_unique<Service>(*this);
}

void FakeGameService::update(int) {
    // Answers queued by these answers wait for the next frame.
    for (const auto& answer : std::exchange(m_due, {}))
        answer();
}

} // namespace tessarine::test
