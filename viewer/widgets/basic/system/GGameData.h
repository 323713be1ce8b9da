#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

/// The list of the content packs that a game can download.
class GGameData : public GObject {
public:
    static constexpr ClassInfo kClass{"GGameData", "gamedata", TypeCode{31}};

    struct GPack {
        int nameTextId = kNoId;
        std::string internalId;
        int serverId = kNoId;
    };

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }

    void onLoaded() override;
    [[nodiscard]] const std::vector<GPack>& packs() const { return m_packs; }

private:
    void readParams() override;

    std::vector<GPack> m_packs;
};

} // namespace tessarine::viewer
