#pragma once

#include "viewer/platform/network/CurlLibrary.h"
#include "viewer/platform/network/Exchange.h"

namespace tessarine::viewer {

/// An exchange while libcurl works on it. It holds the rules: which addresses, redirects and sizes are allowed.
class CurlTransfer {
public:
    /// Why the request cannot be sent; empty when it can.
    [[nodiscard]] static std::string refusal(const Exchange& exchange);

    /// An empty `authorityFile` trusts the system's authorities.
    CurlTransfer(const CurlLibrary& curl, CURLM* multi, Exchange& exchange, const std::string& authorityFile);
    ~CurlTransfer();
    CurlTransfer(const CurlTransfer&) = delete;
    CurlTransfer& operator=(const CurlTransfer&) = delete;

    /// False, with the exchange's error set, when it does not begin.
    [[nodiscard]] bool start();
    /// Stores the outcome that libcurl reports. False when the transfer goes on at the address of a redirect.
    [[nodiscard]] bool finish(CURLcode result);
    [[nodiscard]] CURL* handle() const { return m_handle; }

private:
    static std::size_t receive(char* bytes, std::size_t size, std::size_t count, void* exchange);
    void configure(const std::string& authorityFile);
    void configurePost();
    [[nodiscard]] bool follow(const std::string& url);

    const CurlLibrary& m_curl;
    CURLM* m_multi;
    Exchange& m_exchange;
    CURL* m_handle;
    curl_slist* m_headers = nullptr;
    std::string m_url;
    int m_redirects = 0;
};

} // namespace tessarine::viewer
