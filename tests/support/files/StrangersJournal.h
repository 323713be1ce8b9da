#pragma once

#include <cstdint>
#include <string>

namespace tessarine::test {

[[nodiscard]] inline std::string bigEndian(std::uint32_t number) {
    std::string bytes;
    for (int shift = 24; shift >= 0; shift -= 8)
        bytes += static_cast<char>(number >> shift);
    return bytes;
}

inline const std::string kJournalMark = "\xD9\xD5\x05\xF9\x20\xA1\x63\xD7";

/// What SQLite finds beside a database after a transaction over several was cut short. It deletes `file` when it undoes
/// that.
[[nodiscard]] inline std::string journalNaming(const std::string& file) {
    std::string journal = kJournalMark + bigEndian(0) + bigEndian(1) + bigEndian(2) + bigEndian(512) + bigEndian(4096);
    journal.resize(512);
    std::uint32_t sum = 0;
    for (const char letter : file)
        sum += static_cast<std::uint32_t>(letter);
    return journal + bigEndian((1 << 30) / 4096 + 1) + file + bigEndian(static_cast<std::uint32_t>(file.size())) +
           bigEndian(sum) + kJournalMark;
}

/// After that of a single one, SQLite makes `page` the whole file.
[[nodiscard]] inline std::string journalRestoring(std::string page) {
    page.resize(512);
    std::string journal = kJournalMark + bigEndian(1) + bigEndian(0) + bigEndian(1) + bigEndian(512) + bigEndian(512);
    journal.resize(512);
    const auto sum = static_cast<std::uint32_t>(page[312]) + static_cast<std::uint32_t>(page[112]);
    return journal + bigEndian(1) + page + bigEndian(sum);
}

} // namespace tessarine::test
