#pragma once

namespace tessarine::viewer::economy {

class Economy;

/// Replaces the notifications that bring the player back: for the tasks, full energy and a falling reputation.
void planReminders(Economy& economy);

} // namespace tessarine::viewer::economy
