#pragma once

namespace tessarine::viewer::economy {

class Tasks;

/// Unlocks every logbook entry whose conditions hold.
void logCheck(Tasks& tasks);
/// Lists the unlocked entries of the chosen category in the order of their unlocking.
void logShow(Tasks& tasks);

} // namespace tessarine::viewer::economy
