#pragma once

#include "viewer/core/services/IGService.h"
#include "viewer/media/services/IGHTTP.h"
#include "viewer/social/ads/AdConfig.h"

namespace tessarine::viewer {
class Engine;
} // namespace tessarine::viewer

namespace tessarine::viewer::social {

/// Whether the player is to see advertisements: in debug mode, or when the option "ad", or "r_ad" in its place, is 1.
/// True in a game without options.
[[nodiscard]] bool isAdEnabled(const Engine& engine);

/// Downloads the placements' rules from "[Advertisement] ConfigUrl", once in a run.
class IAdConfigService final : public IGService, private IGHTTPHandler {
public:
    explicit IAdConfigService(Engine& engine) : m_engine(engine) {}

    void onOptionsCreate() override;
    /// Null while there is none of exactly that name.
    [[nodiscard]] const IGAdPlacement* findPlacement(std::string_view name) const;

private:
    void OnError() override;
    void OnComplete(IGHTTP& client) override;

    Engine& m_engine;
    std::unique_ptr<IGHTTP> m_request;
    std::optional<std::vector<IGAdPlacement>> m_placements;
    bool m_loading = false;
};

} // namespace tessarine::viewer::social
