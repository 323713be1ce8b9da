#pragma once

#include "viewer/games/jigsaw/PuzzleSave.h"

#include <QByteArray>

namespace tessarine::test {

/// The saved board of the jigsaw that `solvingJigsaw` plays; nothing unless it is whole.
[[nodiscard]] std::optional<viewer::jigsaw::PuzzleSave> jigsawIn(const QByteArray& bytes);

} // namespace tessarine::test
