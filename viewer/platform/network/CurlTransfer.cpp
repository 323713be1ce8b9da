/*
 * Drives one exchange through libcurl's multi interface. The owner asks refusal() first, then
 * constructs the transfer, which sets the options, and calls start() to put the handle into the
 * multi handle. Bytes arrive through receive() while the owner performs the transfers, and
 * finish() takes the result. For a redirected GET, finish() checks the new address and starts the
 * same handle again, so it may be called several times before it returns true. The Exchange must
 * outlive the transfer, which keeps a reference to it.
 */
#include "viewer/platform/network/CurlTransfer.h"

#include "viewer/base/Text.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr int kMostRedirects = 5;
constexpr const char* kNoWebAddress = "the address is no http or https address";

bool isSecure(std::string_view url) {
    return toLower(url).starts_with("https://");
}

bool hasControlCharacter(std::string_view text) {
    // Line breaks are among these: in a header's value one would begin another header.
    return std::ranges::any_of(text, [](unsigned char c) { return c < ' '; });
}

bool isWebAddress(std::string_view url) {
    return (isSecure(url) || toLower(url).starts_with("http://")) && !hasControlCharacter(url);
}

} // namespace

std::string CurlTransfer::refusal(const Exchange& exchange) {
    if (!isWebAddress(exchange.url))
        return kNoWebAddress;
    for (const auto& [name, value] : exchange.headers) {
        if (hasControlCharacter(name) || hasControlCharacter(value))
            return "a header holds a control character";
    }
    return {};
}

CurlTransfer::CurlTransfer(const CurlLibrary& curl, CURLM* multi, Exchange& exchange, const std::string& authorityFile)
    : m_curl(curl), m_multi(multi), m_exchange(exchange), m_handle(curl.easy_init()), m_url(exchange.url) {
    if (m_handle)
        configure(authorityFile);
}

CurlTransfer::~CurlTransfer() {
    // The handle leaves the multi handle before it is freed, and the headers go last, since
    // libcurl uses the list without copying it.
    m_curl.multi_remove_handle(m_multi, m_handle);
    m_curl.easy_cleanup(m_handle);
    m_curl.slist_free_all(m_headers);
}

void CurlTransfer::configure(const std::string& authorityFile) {
    constexpr long kVerifyHostName = 2;
    m_curl.easy_setopt(m_handle, CURLOPT_PROTOCOLS_STR, "http,https");
    m_curl.easy_setopt(m_handle, CURLOPT_SSL_VERIFYPEER, 1L);
    m_curl.easy_setopt(m_handle, CURLOPT_SSL_VERIFYHOST, kVerifyHostName);
    // As in browsers, a list of revoked certificates that Windows cannot reach shuts nobody out.
    m_curl.easy_setopt(m_handle, CURLOPT_SSL_OPTIONS, static_cast<long>(CURLSSLOPT_REVOKE_BEST_EFFORT));
    if (!authorityFile.empty())
        m_curl.easy_setopt(m_handle, CURLOPT_CAINFO, authorityFile.c_str());
    m_curl.easy_setopt(m_handle, CURLOPT_NOSIGNAL, 1L);
    // Otherwise giving up a request waits for a name server that does not answer.
    m_curl.easy_setopt(m_handle, CURLOPT_QUICK_EXIT, 1L);
    m_curl.easy_setopt(m_handle, CURLOPT_WRITEFUNCTION, &receive);
    m_curl.easy_setopt(m_handle, CURLOPT_WRITEDATA, &m_exchange);
    if (m_exchange.body)
        configurePost();
}

void CurlTransfer::configurePost() {
    // The size is passed because the body may hold zero bytes. libcurl does not copy the body, so
    // it has to stay unchanged in the exchange while the transfer lives.
    m_curl.easy_setopt(m_handle, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(m_exchange.body->size()));
    m_curl.easy_setopt(m_handle, CURLOPT_POSTFIELDS, m_exchange.body->data());
    for (const auto& [name, value] : m_exchange.headers)
        m_headers = m_curl.slist_append(m_headers, (name + ": " + value).c_str());
    // A large body would first wait a second for the server's leave, and at exit there are only two.
    m_headers = m_curl.slist_append(m_headers, "Expect:");
    m_curl.easy_setopt(m_handle, CURLOPT_HTTPHEADER, m_headers);
}

bool CurlTransfer::start() {
    using namespace std::chrono;
    if (m_handle) {
        // Each redirect gets only what is left of the one deadline. libcurl takes 0 for no limit
        // at all, so a deadline that has passed becomes 1 ms.
        const auto left = duration_cast<milliseconds>(m_exchange.deadline - steady_clock::now()).count();
        m_curl.easy_setopt(m_handle, CURLOPT_TIMEOUT_MS, std::max(static_cast<long>(left), 1L));
        if (m_curl.easy_setopt(m_handle, CURLOPT_URL, m_url.c_str()) == CURLE_OK &&
            m_curl.multi_add_handle(m_multi, m_handle) == CURLM_OK)
            return true;
    }
    m_exchange.error = "the request cannot be made";
    return false;
}

std::size_t CurlTransfer::receive(char* bytes, std::size_t size, std::size_t count, void* exchange) {
    Exchange& target = *static_cast<Exchange*>(exchange);
    if (target.answer.size() + size * count > IGHTTP::kLargestAnswer) {
        target.error = "the answer is too long";
        // Taking fewer bytes than came makes libcurl end the transfer with a write error. finish()
        // then keeps the reason set here instead of libcurl's text.
        return 0;
    }
    target.answer.append(bytes, size * count);
    return size * count;
}

bool CurlTransfer::finish(CURLcode result) {
    if (result != CURLE_OK) {
        if (m_exchange.error.empty())
            m_exchange.error = m_curl.easy_strerror(result);
        return true;
    }
    long status = 0;
    const char* redirect = nullptr;
    m_curl.easy_getinfo(m_handle, CURLINFO_RESPONSE_CODE, &status);
    m_curl.easy_getinfo(m_handle, CURLINFO_REDIRECT_URL, &redirect);
    m_exchange.status = static_cast<int>(status);
    // A POST carries keys, which are for the server that the game names and no other.
    return !redirect || m_exchange.body || !follow(redirect);
}

// libcurl could follow by itself, but cannot refuse just the step from https to http.
bool CurlTransfer::follow(const std::string& url) {
    // Five redirects are followed, and the sixth fails.
    if (++m_redirects > kMostRedirects)
        m_exchange.error = "too many redirects";
    else if (!isWebAddress(url))
        m_exchange.error = kNoWebAddress;
    else if (isSecure(m_url) && !isSecure(url))
        m_exchange.error = "a redirect leads from https to http";
    if (!m_exchange.error.empty())
        return false;
    m_url = url;
    // What the redirecting server sent is no part of the answer.
    m_exchange.answer.clear();
    // A handle that is done runs again only after it was removed and added anew; start() does the
    // adding.
    m_curl.multi_remove_handle(m_multi, m_handle);
    return start();
}

} // namespace tessarine::viewer
