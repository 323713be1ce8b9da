#include "common/files/AtomicFile.h"

#include "common/files/Drafts.h"
#include "common/files/LinkGuard.h"
#include "common/files/Paths.h"

#include <cerrno>
#include <utility>

#ifdef _WIN32
#include <io.h>
#else
#include <unistd.h>
#endif

namespace tessarine {

namespace fs = std::filesystem;

namespace {

bool flushToDisk(std::FILE* file) {
#ifdef _WIN32
    return _commit(_fileno(file)) == 0;
#else
    // Some network file systems cannot sync; that is no failure of the write.
    return fsync(fileno(file)) == 0 || errno == EINVAL;
#endif
}

bool isWritable(fs::perms permissions) {
    using fs::perms;
    return (permissions & (perms::owner_write | perms::group_write | perms::others_write)) != perms::none;
}

} // namespace

AtomicFile::AtomicFile(fs::path target, Durability durability) : m_target(std::move(target)), m_durability(durability) {
    open();
}

AtomicFile::~AtomicFile() {
    discard();
}

void AtomicFile::open() {
    std::error_code error;
    if (fs::is_symlink(m_target, error) && !isLedOutside(m_target)) {
        if (fs::path linked = fs::canonical(m_target, error); !error)
            m_target = std::move(linked);
    }
    if (m_status = checkLinks("write", m_target.parent_path()); !m_status)
        return;
    // A link that is still there leads nowhere, or where it must not: the new file takes its place.
    const bool replacesLink = fs::is_symlink(m_target, error);
    const fs::file_status existing =
        replacesLink ? fs::file_status(fs::file_type::not_found) : fs::status(m_target, error);
    if (!m_target.has_filename() || fs::is_directory(existing))
        return fail(std::make_error_code(std::errc::is_a_directory));
    // A rename would get past the write protection that somebody put on the file.
    if (fs::exists(existing) && !isWritable(existing.permissions()))
        return fail(std::make_error_code(std::errc::permission_denied));

    const fs::path temporary = draftBeside(m_target);
    m_file = std::fopen(temporary.string().c_str(), "wbx");
    if (!m_file)
        return failWithErrno();
    m_temporary = temporary;
    if (fs::exists(existing))
        fs::permissions(m_temporary, existing.permissions(), error);
}

void AtomicFile::write(std::string_view bytes) {
    if (m_file && !bytes.empty() && std::fwrite(bytes.data(), 1, bytes.size(), m_file) != bytes.size())
        failWithErrno();
}

void AtomicFile::seek(std::uint64_t position) {
    if (m_file && std::fseek(m_file, static_cast<long>(position), SEEK_SET) != 0)
        failWithErrno();
}

Status AtomicFile::commit() {
    if (!m_file)
        return m_status;
    if (std::fflush(m_file) != 0 || (m_durability == Durability::Precious && !flushToDisk(m_file)) ||
        std::fclose(std::exchange(m_file, nullptr)) != 0) {
        failWithErrno();
        return m_status;
    }
    std::error_code error;
    fs::rename(m_temporary, m_target, error);
    if (error)
        fail(error);
    m_temporary.clear();
    return m_status;
}

void AtomicFile::fail(std::error_code error) {
    m_status = fileFailure("write", m_target, error);
    discard();
}

void AtomicFile::failWithErrno() {
    fail({errno, std::generic_category()});
}

void AtomicFile::discard() {
    if (m_file)
        std::fclose(std::exchange(m_file, nullptr));
    std::error_code ignored;
    if (!m_temporary.empty())
        fs::remove(std::exchange(m_temporary, {}), ignored);
}

} // namespace tessarine
