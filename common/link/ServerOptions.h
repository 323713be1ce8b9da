#pragma once

#include <QString>

namespace tessarine {

/// The hub's main port, a setting that all programs share.
struct ServerOptions {
    static constexpr int kDefaultPort = 49152;
    static constexpr int kHighestPort = 65535;

    int port = kDefaultPort;

    [[nodiscard]] static ServerOptions readServerOptions();
    /// False when it could not be stored.
    bool writeServerOptions() const;

    /// The port to try when something that is no hub holds this one.
    [[nodiscard]] ServerOptions fallback() const;
};

/// The hub's host as "server_settings.ini" beside the program names it, else "localhost".
[[nodiscard]] QString configuredHubHost();
/// Loopback is this account's alone. With any other host a studio has opened its hub to everybody who reaches it.
[[nodiscard]] bool isLoopback(const QString& hubHost);

} // namespace tessarine
