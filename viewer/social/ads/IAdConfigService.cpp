/*
 * Downloads the placements' advertising rules and hands them out by name. When the options have
 * been created a request goes out, unless advertising is off, no address is set, or a download
 * runs or has succeeded. OnComplete() stores the list that findPlacement() searches; until then it
 * finds nothing and callers keep their own rules.
 */
#include "viewer/social/ads/IAdConfigService.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/media/GameConfig.h"

namespace tessarine::viewer::social {

bool isAdEnabled(const Engine& engine) {
    const GOptions* options = engine.options();
    // "r_ad" goes before "ad" wherever it exists: with "ad" 1 and "r_ad" 0 the answer is false.
    return engine.debugMode || !options || options->getInt("r_ad", options->getInt("ad")) == 1;
}

void IAdConfigService::onOptionsCreate() {
    const std::string url = m_engine.config.getIcfValue("Advertisement", "ConfigUrl");
    if (!isAdEnabled(m_engine)) {
        logMessage("\nIAdConfigService::onOptionsCreate(): ad is not enabled, don't need to load ad config");
    } else if (m_loading || m_placements) {
        logMessage("\nIAdConfigService::onOptionsCreate(): config is loading (%d) or loaded(%d), don't need to load ad "
                   "config",
                   m_loading, m_placements.has_value());
    } else if (url.empty()) {
        logMessage("\nIAdConfigService::onOptionsCreate(): url not set");
    } else {
        logMessage("\nIAdConfigService::onOptionsCreate(): url = %s", url.c_str());
        m_loading = true;
        m_request = m_engine.createHttp();
        m_request->setHandler(this);
        m_request->open(url, IGHTTP::kTimeoutSeconds);
        m_request->send();
    }
}

void IAdConfigService::OnError() {
    logMessage("\nIAdConfigService::OnError()");
    // With the flag cleared and no placements stored, the next onOptionsCreate() tries again.
    m_loading = false;
}

void IAdConfigService::OnComplete(IGHTTP& client) {
    if (!client.succeeded())
        return OnError();
    logMessage("\nIAdConfigService::OnComplete()");
    m_loading = false;
    m_placements = readAdConfig(client.getData());
}

const IGAdPlacement* IAdConfigService::findPlacement(std::string_view name) const {
    if (!m_placements)
        return nullptr;
    const auto found = std::ranges::find(*m_placements, name, &IGAdPlacement::name);
    // Points into m_placements, so it holds only as long as that list is not replaced.
    return found != m_placements->end() ? &*found : nullptr;
}

} // namespace tessarine::viewer::social
