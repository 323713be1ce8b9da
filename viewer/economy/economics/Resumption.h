#pragma once

#include "viewer/core/services/IGService.h"
#include "viewer/core/services/IResumption.h"
#include "viewer/economy/economics/GEconomics.h"

namespace tessarine::viewer::economy {

/// Tells the economies where the player goes on.
class Resumption : public IGService, public IResumption {
public:
    void add(GEconomics& economics) { m_economics.emplace_back(&economics); }

    void onStart(bool goesOn) override {
        for (GEconomics* economics : std::exchange(m_economics, {})) {
            if (!economics)
                continue;
            economics->resumePlay(goesOn);
            economics->joinMap();
            economics->joinDisplays();
        }
    }

private:
    std::vector<Handle<GEconomics>> m_economics;
};

} // namespace tessarine::viewer::economy
