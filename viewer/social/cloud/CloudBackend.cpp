/*
 * Sends the cloud's requests over HTTP with the application's keys in the headers. Post() uses one
 * lasting client whose answers reach the handler, and postAndForget() a client of its own; both go
 * through post(), which checks keys and network before it sends. readKeys() has to come first, or
 * only requests with their own keys get out.
 */
#include "viewer/social/cloud/CloudBackend.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/media/GameConfig.h"
#include "viewer/social/common/DebugFiles.h"

namespace tessarine::viewer::social {

void CloudBackend::readKeys() {
    const auto setting = [this](std::string_view key) {
        const std::string configured = m_owner.engine().config.getIcfValue("Cloud", key);
        return configured.empty() ? m_owner.getParamStr(key) : configured;
    };
    // An object without parameters keeps the keys it has.
    if (m_owner.hasParams())
        m_keys = {setting("app"), setting("key")};
}

std::string CloudBackend::serverUrl() const {
    std::string url = m_owner.engine().config.getIcfValue("Cloud", "url");
    if (!url.empty() && !url.ends_with('/'))
        url += '/';
    return url;
}

bool CloudBackend::isReachable() const {
    return !serverUrl().empty() && m_owner.engine().host.isOnline();
}

CloudBackend::Posted CloudBackend::Post(const CloudRequest& request) {
    if (!m_client) {
        m_client = m_owner.engine().createHttp();
        m_client->setHandler(&m_handler);
    }
    return post(request, *m_client);
}

CloudBackend::Posted CloudBackend::postAndForget(const CloudRequest& request) const {
    // This client gets no handler, and m_client with its request stays untouched.
    return post(request, *m_owner.engine().createHttp());
}

CloudBackend::Posted CloudBackend::post(const CloudRequest& request, IGHTTP& client) const {
    // Keys in the request replace both of the cloud's own; an empty one among them is not filled
    // in.
    const auto [app, key] = request.keys.value_or(m_keys);
    if (app.empty() || key.empty()) {
        logCriticalError("GCloud::Post app= %s , key= %s", app.c_str(), key.empty() ? "" : "********");
        return Posted::NoKeys;
    }
    // Body and address are recorded before the network is tested, so a request that stays unsent
    // leaves a trace too.
    writeDebugFile(m_owner, "parse_req.log", request.body);
    const std::string url = serverUrl() + "functions/" + request.function;
    logMessage("\n\n\nGCloud::Post url = %s\n\n\n", url.c_str());
    if (!isReachable())
        return Posted::NoNetwork;
    client.open(url, IGHTTP::kTimeoutSeconds);
    client.post(request.body, {{"X-Parse-Application-Id", app},
                               {"X-Parse-REST-API-Key", key},
                               {"X-HTTP-Method-Override", "POST"},
                               {"Content-Type", "application/json"}});
    return Posted::Yes;
}

} // namespace tessarine::viewer::social
