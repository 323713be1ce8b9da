#pragma once

#include "viewer/core/services/IGService.h"

namespace tessarine::viewer {

class Engine;

namespace jigsaw {

/// The boards that a player has left unfinished go with him, since his index may be given to another.
class LeftBoards : public IGService {
public:
    explicit LeftBoards(const Engine& engine) : m_engine(engine) {}
    void onPlayerGone(std::optional<int> player) override;

private:
    const Engine& m_engine;
};

} // namespace jigsaw
} // namespace tessarine::viewer
