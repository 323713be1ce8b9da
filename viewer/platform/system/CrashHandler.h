#pragma once

namespace tessarine::viewer {

/// How much "viewer_crash.mdmp" is to hold: the calls that led to the crash, or those and the memory map.
enum class CrashDump { Full, Mini, None };

/// Both run inside a signal handler of a broken process, so they should do as little as they can.
struct CrashQuestions {
    CrashDump (*askForDump)();
    void (*reportUnsaved)();
    /// A box may never open after a crash in the allocator or the window system, so the program ends after this time.
    unsigned patienceSeconds = 60;
};

/// From now on a crash offers to write a dump into the working folder, and then ends the program with its signal.
void installCrashHandler(CrashQuestions questions);

} // namespace tessarine::viewer
