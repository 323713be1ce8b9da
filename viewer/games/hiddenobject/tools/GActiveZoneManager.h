#pragma once

#include "viewer/games/hiddenobject/tools/GActiveZone.h"

namespace tessarine::viewer {

/// Points at the zones that are ready: with one marker when it is asked to, and with another from time to time.
class GActiveZoneManager : public GObject {
public:
    static constexpr ClassInfo kClass{"GActiveZoneManager", "azmanager", TypeCode{101}};
    enum class State { Idle, Hint, HintId, HintSeq, HintTool };

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void start() override;
    void timer(float dt) override;
    void draw(IGRender& render) override;

protected:
    void enterState(int code) override;

private:
    void collect(GActiveZone* zone);
    [[nodiscard]] std::vector<GActiveZone*> readyZones() const;
    /// Tries each zone once at most, and leaves the cursor behind the last that it tried.
    [[nodiscard]] GActiveZone* nextReadyZone(std::size_t& cursor) const;
    [[nodiscard]] GActiveZone* zoneToHint();

    std::vector<Handle<GActiveZone>> m_zones;
    Handle<GActiveZone> m_hintedZone;
    Handle<GActiveZone> m_remindedZone;
    std::size_t m_hintCursor = 0;
    std::size_t m_reminderCursor = 0;
    float m_sinceReminder = 0;
};

} // namespace tessarine::viewer
