/*
 * Settles in its constructor whether this copy runs first, and afterwards just answers from what
 * it found. A copy without the lock reads the running game, knocks if it is the same one, and then
 * keeps trying for the lock.
 */
#include "viewer/platform/system/SingleInstance.h"

#include "common/files/Entries.h"
#include "common/files/Paths.h"

#include <thread>

namespace tessarine::viewer {
namespace {

constexpr std::chrono::milliseconds kRetryTime{20};

std::string nameOf(const std::filesystem::path& game) {
    return pathToUtf8(resolvedPath(game));
}

} // namespace

SingleInstance::SingleInstance(const std::filesystem::path& folder, const std::filesystem::path& game,
                               std::chrono::milliseconds patience)
    : m_lock(folder), m_first(m_lock.tryLock()) {
    const std::string running = m_first ? std::string() : m_lock.toldGame();
    // An unknown game counts as the same one, so that copy knocks too.
    const bool isOther =
        !running.empty() && comparablePath(pathFromUtf8(running)) != comparablePath(pathFromUtf8(nameOf(game)));
    if (!m_first && !isOther)
        m_lock.knock();
    // The default patience of 3 s allows about 150 tries. A copy that gets the lock here becomes
    // the first and reports no other game.
    for (const auto deadline = std::chrono::steady_clock::now() + patience;
         !m_first && std::chrono::steady_clock::now() < deadline; m_first = m_lock.tryLock())
        std::this_thread::sleep_for(kRetryTime);
    if (m_first)
        m_lock.tellGame(nameOf(game));
    else if (isOther)
        m_otherGame = running;
}

} // namespace tessarine::viewer
