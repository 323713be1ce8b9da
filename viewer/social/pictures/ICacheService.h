#pragma once

#include "viewer/base/GData.h"
#include "viewer/core/services/IGService.h"

#include <optional>
#include <unordered_map>

namespace tessarine::viewer {
class GameClock;
class Host;
} // namespace tessarine::viewer

namespace tessarine::viewer::social {

/// Downloads kept on disk: a data file of records, each an address followed by its bytes, and an XML index that says
/// where each lies and when it expires. It makes no file until it is opened.
class ICacheService final : public IGService {
public:
    ICacheService(Host& host, const GameClock& clock) : m_host(host), m_clock(clock) {}
    ~ICacheService() override { close(); }

    /// Drops what has expired. A broken cache starts afresh; one that cannot be opened stays closed and finds nothing.
    void open();
    void close();
    void onScreenChange() override { flush(); }

    /// The index entry of an address, unless it is marked invalid.
    [[nodiscard]] const GData* find(std::string_view url) const;
    /// An entry that does not lead to the address's record is marked invalid.
    [[nodiscard]] std::optional<std::string> read(std::string_view url);
    void store(std::string_view url, std::string_view bytes, int minutesToLive);
    void invalidate(std::string_view url);

private:
    [[nodiscard]] bool openDB();
    void createIndex();
    void removeExpired();
    void compact();
    void flush();
    [[nodiscard]] std::int64_t currentMinute() const;

    Host& m_host;
    const GameClock& m_clock;
    std::filesystem::path m_dataFile;
    std::filesystem::path m_indexFile;
    std::filesystem::path m_temporaryFile;
    GData m_index;
    /// The valid entries by their keys.
    std::unordered_map<std::string, GDataPtr> m_entries;
    bool m_opened = false;
    bool m_dirty = false;
};

} // namespace tessarine::viewer::social
