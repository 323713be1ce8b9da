/*
 * Reads and stores the hub's port in the settings of the hub program, picks the next port to try,
 * and finds the hub's host in a separate file.
 */
#include "common/link/ServerOptions.h"

#include "common/environment/Programs.h"

#include <QHostAddress>

namespace tessarine {

namespace {

constexpr char kPortKey[] = "editor_port";
constexpr int kFirstFallbackPort = 53221;

} // namespace

ServerOptions ServerOptions::readServerOptions() {
    const auto settings = openSettings(Program::EditorHub);
    // Picks up what another program has stored meanwhile.
    settings->sync();
    const int port = settings->value(kPortKey).toInt();
    // A missing or unreadable entry converts to 0 and so gives the default.
    return {port > 0 && port <= kHighestPort ? port : kDefaultPort};
}

bool ServerOptions::writeServerOptions() const {
    const auto settings = openSettings(Program::EditorHub);
    settings->setValue(kPortKey, port);
    settings->sync();
    // setValue() only changes memory; a failed write shows in the status after sync().
    return settings->status() == QSettings::NoError;
}

ServerOptions ServerOptions::fallback() const {
    if (port == kDefaultPort)
        return {kFirstFallbackPort};
    // From 49152 the way leads to 53221, 53222 and so on to 65535, then back to 49152. A port
    // below 53220, such as 50000, also goes back to 49152.
    return {port + 1 >= kFirstFallbackPort && port < kHighestPort ? port + 1 : kDefaultPort};
}

QString configuredHubHost() {
    const QSettings file(programFolder() + "/server_settings.ini", QSettings::IniFormat);
    return file.value("ServerAddress/address", "localhost").toString();
}

bool isLoopback(const QString& hubHost) {
    // Names are not resolved: any name but "localhost" counts as another host.
    return hubHost.isEmpty() || hubHost.compare("localhost", Qt::CaseInsensitive) == 0 ||
           QHostAddress(hubHost).isLoopback();
}

} // namespace tessarine
