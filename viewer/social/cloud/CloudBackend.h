#pragma once

#include "viewer/media/services/IGHTTP.h"
#include "viewer/social/cloud/CloudContext.h"

namespace tessarine::viewer::social {

/// Posts the cloud's requests to the server that "[Cloud] url" names.
class CloudBackend {
public:
    enum class Posted { Yes, NoKeys, NoNetwork };

    CloudBackend(GObject& owner, IGHTTPHandler& handler) : m_owner(owner), m_handler(handler) {}

    /// The settings go before the parameters "app" and "key".
    void readKeys();
    /// As far as can be told without a request.
    [[nodiscard]] bool isReachable() const;
    /// Abandons the last request. The handler hears the answer.
    [[nodiscard]] Posted Post(const CloudRequest& request);
    /// Beside the request under way, and nobody hears the answer.
    [[nodiscard]] Posted postAndForget(const CloudRequest& request) const;
    void close() { m_client.reset(); }

private:
    /// Ends in "/"; empty without a server.
    [[nodiscard]] std::string serverUrl() const;
    [[nodiscard]] Posted post(const CloudRequest& request, IGHTTP& client) const;

    GObject& m_owner;
    IGHTTPHandler& m_handler;
    CloudRequest::Keys m_keys;
    std::unique_ptr<IGHTTP> m_client;
};

} // namespace tessarine::viewer::social
