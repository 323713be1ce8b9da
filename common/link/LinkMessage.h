#pragma once

#include <QByteArray>
#include <QJsonValue>
#include <QMap>
#include <QString>

#include <optional>

class QJsonObject;

namespace tessarine {

/// The names that senders and addressees go by on the editor link.
namespace peer {
inline const QString kLevelComposer = QStringLiteral("LC");
inline const QString kAssetComposer = QStringLiteral("AC");
inline const QString kTextComposer = QStringLiteral("TC");
inline const QString kViewer = QStringLiteral("VE");
inline const QString kExport = QStringLiteral("EX");
inline const QString kHub = QStringLiteral("SR");
inline const QString kAll = QStringLiteral("All");
/// LevelComposer's debugger panel.
inline const QString kDebugger = QStringLiteral("DEBUGGER");
} // namespace peer

/// The commands of the editor link, with their numbers on the wire. A received message may hold any other number.
enum class Command {
    GetPort = 1,
    Register = 2,
    StartEditor = 3,
    StopEditor = 4,
    ShowError = 5,
    EditorOnTop = 6,
    CheckResourceUsage = 7,
    CheckUsage = 8,
    TextComposerStarted = 9,
    AssetComposerStarted = 10,
    TextComposerStopped = 11,
    AssetComposerStopped = 12,
    LevelComposerStopped = 13,
    TextComposerEndDelete = 14,
    AssetComposerEndDelete = 15,
    UpdateGraphResources = 16,
    DeleteText = 17,
    DeleteResources = 18,
    IsServerUp = 19,
    ServerUp = 20,
    UndefinedCommand = 21,
    Reconnect = 22,
    IsConnectedServer = 23,
    UpdateTextResources = 24,
    ImportResource = 25,
    ResourceImported = 26,
    Ping = 27,
    Pong = 28,
    Debugger = 29,
    RegisterFailed = 30,
    ReadMode = 31,
    EndExport = 32,
    ViewerStarted = 33,
    ViewerStopped = 34,
    AssetComposerSave = 35,
    UpdateAlwaysOneFlag = 36,
    UnsavedWork = 37,
    FollowProject = 38,
};

/// What the hub's answer to a registration may carry.
inline const QString kReadOnlyNotice = QStringLiteral("read_only");
inline const QString kViewerStartedNotice = QStringLiteral("viewer_started");
/// What follows the name of a program that a message could not be delivered to.
inline const QString kAbsenceNotice = QStringLiteral(" is not connected or not Running.");

/// One message of the editor link.
struct LinkMessage {
    QString from;
    QString to;
    Command command{};
    QJsonValue params = QJsonValue::Undefined;
    /// Asks the hub to report back when the addressee is not connected.
    bool answer = false;

    [[nodiscard]] bool hasParams() const { return !params.isUndefined(); }
    [[nodiscard]] QJsonObject toObject() const;
    /// The JSON text, without the terminator.
    [[nodiscard]] QByteArray toText() const;
    /// Nothing unless the text is a JSON object with "from", "to" and "command".
    [[nodiscard]] static std::optional<LinkMessage> fromText(const QByteArray& text);

    bool operator==(const LinkMessage&) const = default;
};

/// Old ids with their new ones as the members "idArray" and "valueArray".
[[nodiscard]] QJsonObject idMapToParams(const QMap<int, int>& oldToNew);
/// The reverse. Ids without a partner are left out.
[[nodiscard]] QMap<int, int> idMapFromParams(const QJsonObject& params);

} // namespace tessarine
