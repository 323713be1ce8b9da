#pragma once

#include "viewer/core/ClassInfo.h"

// What both a button and a script can ask of the game around them.

namespace tessarine::viewer {

class Engine;
class GData;
class GObject;

/// Asks for the screen that "back", the visited list "wscr" or "scr" names, after "delay" milliseconds.
void requestScreen(Engine& engine, const GData& element);
/// Acts on "exit" and "reload".
void requestExitOrReload(Engine& engine, const GData& element);
/// `Persist` or `Save`, which reach only what is in play.
void tellAllInPlay(const Engine& engine, Broadcast message);
/// Asks for the "scr" of the first element of a group whose object "was" has been initialised.
bool checkVisited(Engine& engine, const GData& element, std::string_view group);
/// A key puts the entry's "obj" into "st". False when that is on a screen that is neither shown nor global.
bool actOnKey(GObject& sender, const GData& entry);
/// Starts the purchase "buyID".
void buy(Engine& engine, const GData& element);
/// Asks for the content pack "content".
void download(Engine& engine, const GData& element);

/// Opens the link of the group's last element.
void openUrl(GObject& object, std::string_view group);
/// These act on the object's groups "buy", "content" and "mail".
void buyInApp(GObject& object);
void downloadContent(GObject& object);
void sendMail(GObject& object);

} // namespace tessarine::viewer
