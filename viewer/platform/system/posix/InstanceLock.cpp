/*
 * Keeps one copy per folder with a file lock, and lets the others reach it through a datagram
 * socket beside that file. The lock file also holds the game's folder as plain text. tellGame()
 * comes after a successful tryLock(), since it overwrites that text and takes over the socket's
 * name.
 */
#include "viewer/platform/system/InstanceLock.h"

#include <algorithm>
#include <array>
#include <cerrno>
#include <climits>
#include <tuple>

#include <fcntl.h>
#include <sys/file.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <unistd.h>

namespace tessarine::viewer {

struct InstanceLock::Shared {
    /// A file that is locked, and names the game.
    int lock;
    /// The first copy hears the others here.
    int socket;
    // The path starts as zeros, which ends a copied name and makes hasName() false until there is
    // one.
    sockaddr_un address{.sun_family = AF_UNIX};

    [[nodiscard]] const sockaddr* name() const { return reinterpret_cast<const sockaddr*>(&address); }
    /// Without a socket the first window is merely not raised.
    [[nodiscard]] bool hasName() const { return address.sun_path[0] != '\0'; }
};

// O_CLOEXEC matters for the lock: a program started from here would otherwise inherit the file and
// hold the lock after this copy has ended.
InstanceLock::InstanceLock(const std::filesystem::path& folder)
    : m_shared(new Shared{
          open((folder / "TvmViewerMutex").c_str(), O_RDWR | O_CREAT | O_CLOEXEC | O_NOFOLLOW, S_IRUSR | S_IWUSR),
          socket(AF_UNIX, SOCK_DGRAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0)}) {
    const std::string path = folder / "TvmViewerSocket";
    // A path that just fills the array would leave no room for its closing zero, so it counts as
    // no name.
    if (path.size() < sizeof m_shared->address.sun_path)
        path.copy(m_shared->address.sun_path, path.size());
}

InstanceLock::~InstanceLock() {
    close(m_shared->socket);
    close(m_shared->lock);
}

bool InstanceLock::tryLock() {
    // EWOULDBLOCK means that another copy has the lock. Any other error, such as a file that could
    // not be opened, counts as success.
    return flock(m_shared->lock, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

void InstanceLock::tellGame(const std::string& folder) {
    // Without this a shorter folder would keep the tail of a longer one.
    std::ignore = ftruncate(m_shared->lock, 0);
    std::ignore = pwrite(m_shared->lock, folder.data(), folder.size(), 0);
    if (m_shared->hasName()) {
        // The socket's file outlives the copy that made it, and bind() fails on a name that
        // exists.
        unlink(m_shared->address.sun_path);
        std::ignore = bind(m_shared->socket, m_shared->name(), sizeof m_shared->address);
    }
}

bool InstanceLock::takeKnock() const {
    char knock = 0;
    // The socket doesn't block, so without a knock this gives -1. Each call takes one knock.
    return recv(m_shared->socket, &knock, 1, 0) > 0;
}

std::string InstanceLock::toldGame() const {
    std::array<char, PATH_MAX> text;
    const ssize_t length = pread(m_shared->lock, text.data(), text.size(), 0);
    // A failed read gives -1, which becomes an empty text.
    return {text.data(), static_cast<std::size_t>(std::max<ssize_t>(length, 0))};
}

void InstanceLock::knock() const {
    if (m_shared->hasName())
        sendto(m_shared->socket, "!", 1, 0, m_shared->name(), sizeof m_shared->address);
}

} // namespace tessarine::viewer
