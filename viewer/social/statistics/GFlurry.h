#pragma once

#include "viewer/core/scene/Keeper.h"
#include "viewer/core/services/ServiceInterfaces.h"
#include "viewer/social/ads/IGAdProvider.h"

namespace tessarine::viewer::social {

/// Lets scripts send analytics events: they write "event", "param_name" and "param_value" and enter "event". The state
/// "init" collects a pair and makes room for the next. It is also an advertisement provider, which only logs.
class GFlurry : public GObject, public Keeper, public IGAdProvider {
public:
    static constexpr ClassInfo kClass{"GFlurry", "flurryobject", TypeCode{25}};
    enum class State { Idle, Event, EventBegin, EventEnd, Clean, AdPreload, AdShow, AdHide };

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void setParam(std::string_view path, std::string_view value) override;
    bool supportsAd() const override { return true; }
    bool supportsMg() const override { return false; }

protected:
    void readParams() override;
    void enterState(int code) override;

private:
    void collect();
    void log_event(bool timed);
    void endTimedEvent();

    std::string m_event;
    std::vector<std::string> m_names;
    std::vector<std::string> m_values;
    EventTargets m_targets = EventTargets::Both;
};

} // namespace tessarine::viewer::social
