/*
 * Gathers economies and preparing actions until the start, then runs the actions and lets each
 * economy resume its play, join the map and join its displays, in that order.
 */
#pragma once

#include "viewer/core/services/IGService.h"
#include "viewer/core/services/IResumption.h"
#include "viewer/economy/economics/GEconomics.h"

#include <functional>

namespace tessarine::viewer::economy {

/// Tells the economies where the player goes on.
class Resumption : public IGService, public IResumption {
public:
    void add(GEconomics& economics) { m_economics.emplace_back(&economics); }
    /// Acts before the economies go on.
    void prepare(GObject& object, std::function<void()> act) { m_preparations.emplace_back(&object, std::move(act)); }

    void onStart(bool goesOn) override {
        // The list is emptied before the first action runs, so an entry acts at one start only,
        // and one that an action adds here waits for the next. An economy added by an action still
        // takes part in this start.
        for (const auto& [object, act] : std::exchange(m_preparations, {})) {
            if (object)
                act();
        }
        for (GEconomics* economics : std::exchange(m_economics, {})) {
            if (!economics)
                continue;
            economics->resumePlay(goesOn);
            economics->joinMap();
            economics->joinDisplays();
        }
    }

private:
    std::vector<std::pair<Handle<GObject>, std::function<void()>>> m_preparations;
    std::vector<Handle<GEconomics>> m_economics;
};

} // namespace tessarine::viewer::economy
