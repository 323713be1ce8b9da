#pragma once

#include "viewer/social/facebook/FacebookDialogs.h"
#include "viewer/social/facebook/FacebookGraph.h"

namespace tessarine::viewer::social {

/// Connects a game to Facebook through the platform's extension. A state queues the task of its name; "fb_login" tells
/// whether the player is logged in. On the desktop the login waits for ever.
class GFacebook : public GSocialCommon, public IFacebook {
public:
    static constexpr ClassInfo kClass{"GFacebook", "facebook", TypeCode{37}};
    using Task = FacebookTask;

    GFacebook(Engine& engine, GDataPtr params) : GSocialCommon(engine, std::move(params), kClass.name) {}
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void onLoaded() override;

    Network network() const override { return Network::Facebook; }
    int taskOf(Job job) const override;
    bool isLoggedIn() override { return m_session.isLoggedIn(); }
    void logEventCustom(const std::string& name, const IAnalytics::Parameters& parameters) override;
    void stPostStory(const Story& story, bool forced) override;

protected:
    void readParams() override;
    void enterState(int code) override;

private:
    void executeTask(const StateTask& task) override;
    void executeLoggedIn(Task task);
    void taskCompleted(int task) override;
    void taskFailed(int task, TaskError error) override;

    FacebookSession m_session{*this};
    FacebookPermissions m_permissions{m_session};
    FacebookGraph m_graph{m_session, m_permissions};
    FacebookDialogs m_dialogs{m_session};
};

} // namespace tessarine::viewer::social
