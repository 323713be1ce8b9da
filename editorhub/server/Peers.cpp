/*
 * Translates between programs and peer ids. The pairs stand only in the switch of `peerIdOf`;
 * `programOfPeer` searches by calling it for five programs. The hub is not among them, so its id
 * yields nothing, although `peerIdOf` does answer for it.
 */
#include "editorhub/server/Peers.h"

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

} // namespace tessarine::hub
