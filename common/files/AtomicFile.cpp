/*
 * Bytes go to a draft in the target's folder, and a rename puts that draft in the target's place.
 * The constructor opens the draft, write and seek work on it, and commit closes and renames it. A
 * failure is kept in m_status and drops the draft, after which write and seek do nothing, so a
 * caller need only look at what commit returns.
 */
#include "common/files/AtomicFile.h"

#include "common/files/Drafts.h"
#include "common/files/Entries.h"
#include "common/files/LinkGuard.h"
#include "common/files/Paths.h"
#include "common/files/ResolvedPath.h"

#include <cerrno>
#include <utility>

namespace tessarine {

namespace fs = std::filesystem;

namespace {

bool isWritable(fs::perms permissions) {
    using fs::perms;
    // One write bit of the three is enough: 0444 & 0222 is 0 and counts as protected, while 0464
    // leaves 020 and does not.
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
    // With the link resolved here, the later rename replaces the file that it leads to and not the
    // link.
    if (m_durability == Durability::Precious && entryKind(m_target) == EntryKind::Link &&
        fs::exists(statusAt(m_target)) && !isLedOutside(m_target, LinkUse::Writing))
        m_target = resolvedPath(m_target);
    const Result<HeldFolder> held = HeldFolder::of("write", m_target);
    if (!held) {
        m_status = held.failure();
        return;
    }
    // A link that is still there leads nowhere, or where it must not: the new file takes its place.
    const bool replacesLink = entryKind(held->entry()) == EntryKind::Link;
    const fs::file_status existing = replacesLink ? fs::file_status(fs::file_type::not_found) : statusAt(held->entry());
    if (!m_target.has_filename() || fs::is_directory(existing))
        return fail(std::make_error_code(std::errc::is_a_directory));
    // A rename would get past the write protection that somebody put on the file.
    if (fs::exists(existing) && !isWritable(existing.permissions()))
        return fail(std::make_error_code(std::errc::permission_denied));

    const fs::path temporary = draftBeside(m_target);
    const fs::path place = held->entry().parent_path() / temporary.filename();
    m_file = openFile(place, OpenFor::Creating, error);
    if (!m_file)
        return fail(error);
    // Set only once the draft is open, so that after a failed opening discard removes nothing.
    m_temporary = temporary;
    if (fs::exists(existing))
        setAccess(place, existing.permissions());
}

void AtomicFile::write(std::string_view bytes) {
    if (m_file && !bytes.empty() && std::fwrite(bytes.data(), 1, bytes.size(), m_file.get()) != bytes.size())
        failWithErrno();
}

void AtomicFile::seek(std::uint64_t position) {
    if (m_file && !seekFile(m_file.get(), position))
        failWithErrno();
}

Status AtomicFile::commit(const BeforeReplacing& mayReplace) {
    if (!m_file)
        return m_status;
    // The file is given up with release before fclose, so that discard cannot close it a second
    // time.
    if (std::fflush(m_file.get()) != 0 || (m_durability == Durability::Precious && !flushToDisk(m_file.get())) ||
        std::fclose(m_file.release()) != 0) {
        failWithErrno();
        return m_status;
    }
    if (Status allowed = mayReplace ? mayReplace() : Status(); !allowed) {
        discard();
        m_status = allowed;
    } else if (const Result<HeldFolder> held = HeldFolder::of("write", m_target); !held) {
        discard();
        m_status = held.failure();
    } else if (const std::error_code error =
                   replaceEntry(held->entry().parent_path() / m_temporary.filename(), held->entry())) {
        fail(error);
    }
    // By now the draft bears the target's name or has been discarded, so the destructor has
    // nothing left to remove.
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
    // Closed first, since Windows does not as a rule remove a file that is open.
    m_file.reset();
    std::error_code ignored;
    if (!m_temporary.empty())
        removeEntry(std::exchange(m_temporary, {}), ignored);
}

} // namespace tessarine
