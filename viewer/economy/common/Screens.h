#pragma once

#include "viewer/core/scene/GScreen.h"

#include <functional>
#include <set>

namespace tessarine::viewer::economy {

/// The objects that the layout puts on a screen, whether they have been built into a tree yet or not.
[[nodiscard]] std::set<int> objectsOf(const GScreen& screen);
/// Where the player sees an object, also before the first visit there; null for one that is on global screens only.
[[nodiscard]] GScreen* screenOf(GObject& object);
/// Acts once the player has come to a screen and seen it for a moment.
void whenSeen(GScreen& screen, std::function<void()> act);
/// Acts each time the player comes to a screen, once its objects have started.
void atEachVisit(GScreen& screen, std::function<void()> act);
/// Has an object that no screen shows start and go on with this one, as if it stood there.
void accompany(GScreen& screen, GObject& object);
/// Acts in each frame, whichever screen the player is on.
void inEachFrame(GObject& object, std::function<void()> act);
/// Opens a window at once, or when the player has come to its screen: a visit there would shut it again.
void openWhenSeen(GObject& window, std::function<void()> open);

} // namespace tessarine::viewer::economy
