#include "editorhub/server/Peers.h"

#include <QJsonArray>

namespace tessarine::hub {

std::optional<Program> programOfPeer(const QString& peerId) {
    for (Program program :
         {Program::LevelComposer, Program::AssetComposer, Program::TextComposer, Program::Viewer, Program::Export}) {
        if (peerIdOf(program) == peerId)
            return program;
    }
    return std::nullopt;
}

QString peerIdOf(Program program) {
    switch (program) {
    case Program::LevelComposer:
        return peer::kLevelComposer;
    case Program::AssetComposer:
        return peer::kAssetComposer;
    case Program::TextComposer:
        return peer::kTextComposer;
    case Program::Viewer:
        return peer::kViewer;
    case Program::Export:
        return peer::kExport;
    case Program::EditorHub:
        break;
    }
    return peer::kHub;
}

std::optional<ProcessCall> requestedCall(Program program, const QJsonValue& params, const QString& buildSuffix,
                                         bool fromThisMachine) {
    if (buildSuffix.contains('/') || buildSuffix.contains('\\'))
        return std::nullopt;
    const QString folder = fromThisMachine ? params["path"].toString() : programFolder();
    ProcessCall call{folder + '/' + programFileName(program, buildSuffix)};
    for (const auto& argument : params["args"].toArray())
        call.arguments << argument.toString();
    return call;
}

} // namespace tessarine::hub
