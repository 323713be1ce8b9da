#pragma once

namespace tessarine::viewer::economy {

class Economy;

// Gifts that came with patches of the options wait on a stack among the player's values.

/// Shows the newest, or drops it when it is empty.
void checkRedeem(Economy& economy);
/// Pays the newest and takes it off the stack.
void addRedeem(Economy& economy);

} // namespace tessarine::viewer::economy
