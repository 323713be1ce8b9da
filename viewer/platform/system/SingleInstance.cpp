#include "viewer/platform/system/SingleInstance.h"

#include <algorithm>
#include <array>
#include <cerrno>
#include <climits>
#include <thread>
#include <tuple>

#include <fcntl.h>
#include <sys/file.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <unistd.h>

namespace tessarine::viewer {
namespace {

constexpr std::chrono::milliseconds kRetryTime{20};

std::string nameOf(const std::filesystem::path& game) {
    std::error_code failed;
    const std::filesystem::path whole = std::filesystem::canonical(game, failed);
    return (failed ? game : whole).string();
}

void writeLine(int file, const std::string& text) {
    std::ignore = ftruncate(file, 0);
    std::ignore = pwrite(file, text.data(), text.size(), 0);
}

std::string readLine(int file) {
    std::array<char, PATH_MAX> text;
    const ssize_t length = pread(file, text.data(), text.size(), 0);
    return {text.data(), static_cast<std::size_t>(std::max<ssize_t>(length, 0))};
}

} // namespace

SingleInstance::SingleInstance(const std::filesystem::path& folder, const std::filesystem::path& game,
                               std::chrono::milliseconds patience)
    : m_lock(open((folder / "TvmViewerMutex").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, S_IRUSR | S_IWUSR)),
      m_socket(socket(AF_UNIX, SOCK_DGRAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0)), m_first(tryLock()) {
    const std::string path = folder / "TvmViewerSocket";
    sockaddr_un address{.sun_family = AF_UNIX};
    // Without the socket the first window is merely not raised.
    const bool hasName = path.copy(address.sun_path, sizeof address.sun_path - 1) == path.size();
    const auto* name = reinterpret_cast<const sockaddr*>(&address);
    const std::string running = m_first ? std::string() : readLine(m_lock);
    const bool isOther = !running.empty() && running != nameOf(game);
    if (!m_first && !isOther && hasName)
        sendto(m_socket, "!", 1, 0, name, sizeof address);
    for (const auto deadline = std::chrono::steady_clock::now() + patience;
         !m_first && std::chrono::steady_clock::now() < deadline; m_first = tryLock())
        std::this_thread::sleep_for(kRetryTime);
    if (!m_first && isOther)
        m_otherGame = running;
    if (m_first)
        writeLine(m_lock, nameOf(game));
    if (m_first && hasName) {
        unlink(path.c_str());
        std::ignore = bind(m_socket, name, sizeof address);
    }
}

bool SingleInstance::tryLock() const {
    return flock(m_lock, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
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
