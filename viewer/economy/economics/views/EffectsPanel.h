#pragma once

namespace tessarine::viewer::economy {

class Economy;

/// Shows each running effect in one of the designer's slots, with the time that it has left.
void showEffectsPanel(Economy& economy);

} // namespace tessarine::viewer::economy
