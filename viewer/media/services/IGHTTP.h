#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace tessarine::viewer {

class IGHTTP;

/// Hears how a request ended.
class IGHTTPHandler {
public:
    virtual ~IGHTTPHandler() = default;
    /// No whole answer came.
    virtual void OnError() = 0;
    /// An answer came, whatever its status.
    virtual void OnComplete(IGHTTP& client) = 0;
};

/// An HTTP client for one request at a time: `setHandler`, `open`, then `post` or `send`. The handler runs in a later
/// frame. A client that is deleted reports nothing, but its POST still goes out.
class IGHTTP {
public:
    using Headers = std::vector<std::pair<std::string, std::string>>;
    static constexpr float kTimeoutSeconds = 60;
    static constexpr int kStatusOk = 200;
    static constexpr std::size_t kLargestAnswer = 8 << 20;

    virtual ~IGHTTP() = default;
    virtual void setHandler(IGHTTPHandler* handler) = 0;
    /// Abandons a request that is under way.
    virtual void open(const std::string& url, float timeoutSeconds) = 0;
    virtual void post(std::string_view body, const Headers& headers) = 0;
    /// The request without a body.
    virtual void send() = 0;
    /// The answer, for `OnComplete` to read.
    [[nodiscard]] virtual std::string_view getData() const = 0;
    /// The answer's HTTP status.
    [[nodiscard]] virtual int status() const { return kStatusOk; }
    [[nodiscard]] bool succeeded() const { return status() / 100 == kStatusOk / 100; }
};

/// The client of an engine without a network: nothing is sent and no answer ever comes.
class OSHTTP final : public IGHTTP {
public:
    void setHandler(IGHTTPHandler*) override {}
    void open(const std::string&, float) override {}
    void post(std::string_view, const Headers&) override {}
    void send() override {}
    [[nodiscard]] std::string_view getData() const override { return {}; }
};

} // namespace tessarine::viewer
