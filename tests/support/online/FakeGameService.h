#pragma once

#include "viewer/core/services/IGService.h"
#include "viewer/social/gamecenter/IGCService.h"

namespace tessarine::test {

/// A platform with a game service that follows the test's script, and answers in the next frame.
class FakeGameService final : public viewer::IGService, public viewer::social::IGCServiceFactory {
public:
    using Kind = viewer::social::GameServiceKind;
    using Job = viewer::social::GSocialCommon::Job;

    std::optional<Kind> kind = Kind::Google;
    bool loggedIn = false;
    bool acceptsLogin = true;
    /// The options in its cloud; empty for none.
    std::string cloudCopy;
    bool cloudFails = false;
    /// The XML element that a job stores in the game service object.
    std::map<Job, std::string> results;

    std::vector<std::string> calls;
    viewer::social::IGCServiceListener* listener = nullptr;

    std::optional<Kind> fixedKind() const override { return kind; }
    std::unique_ptr<viewer::social::IGCService> create(Kind chosen, viewer::social::IGCServiceListener& given) override;
    void update(int) override;

private:
    class Service;

    std::vector<std::function<void()>> m_due;
};

} // namespace tessarine::test
