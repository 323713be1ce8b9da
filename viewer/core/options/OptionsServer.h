#pragma once

#include "viewer/media/services/IGHTTP.h"

#include <memory>

namespace tessarine::viewer {

class GData;
class GOptions;

/// The options' exchange with the studio's server: fetches development patches and uploads options files.
class OptionsServer : private IGHTTPHandler {
public:
    enum class Upload { Options, BrokenOptions };

    explicit OptionsServer(GOptions& options) : m_options(options) {}

    void checkServer();
    /// Sends a file of the user folder as plain XML, if "[Statistics] Host" names a server.
    void sendOptions(const std::string& file, Upload kind);
    void saveAndSend();
    /// Applies a served document of patches, plain or scrambled, and saves. True when it held a field.
    bool receivePatches(std::string_view served);
    /// This platform has none, which is logged.
    [[nodiscard]] static std::string deviceId();

private:
    void OnError() override;
    void OnComplete(IGHTTP& client) override;
    IGHTTP& client();
    [[nodiscard]] bool applyPatches(const std::string& xml);
    bool applyFields(const GData& parent);
    bool storeRedeemPatch(const GData& patch);

    GOptions& m_options;
    std::unique_ptr<IGHTTP> m_client;
    bool m_uploading = false;
};

} // namespace tessarine::viewer
