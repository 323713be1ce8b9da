#include "viewer/platform/system/SingleInstance.h"

#include <cerrno>
#include <string>
#include <tuple>

#include <fcntl.h>
#include <sys/file.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <unistd.h>

namespace tessarine::viewer {

SingleInstance::SingleInstance(const std::filesystem::path& folder)
    : m_lock(open((folder / "TvmViewerMutex").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, S_IRUSR | S_IWUSR)),
      m_socket(socket(AF_UNIX, SOCK_DGRAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0)),
      m_first(flock(m_lock, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) {
    const std::string path = folder / "TvmViewerSocket";
    sockaddr_un address{.sun_family = AF_UNIX};
    if (path.size() >= sizeof address.sun_path)
        return;
    path.copy(address.sun_path, path.size());
    const auto* name = reinterpret_cast<const sockaddr*>(&address);
    // Without the socket the first window is merely not raised.
    if (m_first) {
        unlink(path.c_str());
        std::ignore = bind(m_socket, name, sizeof address);
    } else {
        sendto(m_socket, "!", 1, 0, name, sizeof address);
    }
}

SingleInstance::~SingleInstance() {
    close(m_socket);
    close(m_lock);
}

bool SingleInstance::takeKnock() const {
    char knock = 0;
    return recv(m_socket, &knock, 1, 0) > 0;
}

} // namespace tessarine::viewer
