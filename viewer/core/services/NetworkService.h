#pragma once

#include "viewer/core/services/IGService.h"
#include "viewer/media/services/INetwork.h"

namespace tessarine::viewer {

/// Hands the game its answers, once in a frame. An engine without a network has no such service.
class NetworkService final : public IGService {
public:
    explicit NetworkService(INetwork& network) : network(network) {}
    void update(int) override { network.deliver(); }

    INetwork& network;
};

} // namespace tessarine::viewer
