#include "viewer/social/pictures/ICacheService.h"

#include "common/files/Entries.h"
#include "common/files/Files.h"
#include "common/files/LinkGuard.h"
#include "common/files/Paths.h"
#include "viewer/base/FileExists.h"
#include "viewer/base/GameClock.h"
#include "viewer/base/Log.h"
#include "viewer/base/Math.h"
#include "viewer/core/Host.h"
#include "viewer/media/services/IGHTTP.h"
#include "viewer/social/common/Md5.h"

#include <fstream>

namespace tessarine::viewer::social {
namespace {

namespace fs = std::filesystem;

constexpr int kIndexVersion = 1'000'000;

bool isValid(const GData& entry) {
    return entry.getInt("v", 1) != 0;
}

/// 0 for a file that is not there.
std::int64_t sizeOf(const fs::path& file) {
    std::error_code error;
    const std::uintmax_t size = fs::file_size(file, error);
    return error ? 0 : static_cast<std::int64_t>(size);
}

/// The key part and the data part of an entry; nothing unless they lie within the file.
std::optional<std::string> readRecord(const fs::path& file, const GData& entry) {
    constexpr std::int64_t kLargestPart = IGHTTP::kLargestAnswer;
    const std::int64_t offset = entry.getInt64("kO");
    const std::int64_t keySize = entry.getInt64("kS");
    const std::int64_t dataSize = entry.getInt64("dS");
    if (std::min({offset, keySize, dataSize}) < 0 || std::max(keySize, dataSize) > kLargestPart)
        return std::nullopt;
    const std::int64_t size = keySize + dataSize;
    if (size == 0 || offset > sizeOf(file) - size)
        return std::nullopt;
    std::string record(static_cast<std::size_t>(size), '\0');
    std::ifstream stream(file, std::ios::binary);
    return stream.seekg(offset).read(record.data(), size) ? std::optional(std::move(record)) : std::nullopt;
}

/// Also tells the entry, whose "kS" is set, where its record now lies.
bool appendRecord(const fs::path& file, std::string_view record, GData& entry) {
    const std::int64_t offset = sizeOf(file);
    if (!(std::ofstream(file, std::ios::binary | std::ios::app) << record << std::flush))
        return false;
    entry.setValueInt64("kO", offset);
    entry.setValueInt64("dO", offset + entry.getInt64("kS"));
    return true;
}

} // namespace

std::int64_t ICacheService::currentMinute() const {
    return m_clock.now() / kSecondsPerMinute;
}

void ICacheService::open() {
    if (m_opened)
        return;
    const fs::path folder = m_host.userFolder();
    m_dataFile = folder / "cache_data.db";
    m_indexFile = folder / "cache_indx.db";
    m_temporaryFile = folder / "cache_data.tmp";
    m_opened = openDB();
    if (!m_opened)
        return;
    removeExpired();
    for (const GDataPtr& entry : m_index.findGroup("i")) {
        if (isValid(*entry))
            m_entries.emplace(entry->getStr("h"), entry);
    }
}

bool ICacheService::openDB() {
    if (!fileExists(m_indexFile)) {
        createIndex();
    } else if (!m_index.load(m_indexFile)) {
        logMessage("\nICacheService::openDB error load index file %s ", pathToUtf8(m_indexFile).c_str());
        createIndex();
    }
    removeLink(m_dataFile);
    if (std::ofstream(m_dataFile, std::ios::binary | std::ios::app))
        return true;
    logMessage("\nICacheService::openDB error open db file %s ", pathToUtf8(m_dataFile).c_str());
    return false;
}

void ICacheService::createIndex() {
    std::error_code ignored;
    for (const fs::path& file : {m_temporaryFile, m_dataFile, m_indexFile})
        removeEntry(file, ignored);
    m_index = GData("indexes");
    m_index.setValueInt("ver", kIndexVersion);
    m_dirty = true;
    flush();
}

void ICacheService::close() {
    flush();
    m_entries.clear();
    m_opened = false;
}

void ICacheService::flush() {
    if (!std::exchange(m_dirty, false))
        return;
    m_index.setValueInt64("count", std::ssize(m_index.children()));
    if (const Status written = writeFile(m_indexFile, m_index.toXml(), Durability::Derived); !written)
        logMessage("\n%s", written.reason().c_str());
}

void ICacheService::removeExpired() {
    GDataGroup kept = m_index.findGroup("i");
    const auto hasExpired = [now = currentMinute()](const GDataPtr& entry) {
        return entry->getInt64("t") < now || !isValid(*entry);
    };
    if (std::erase_if(kept, hasExpired) == 0)
        return;
    m_index.clearChildren();
    for (GDataPtr& entry : kept)
        m_index.appendChild(std::move(entry));
    m_dirty = true;
    compact();
}

void ICacheService::compact() {
    if (replaceEntry(m_dataFile, m_temporaryFile))
        return;
    // Entries that claim the same bytes must not make the file grow.
    std::int64_t room = sizeOf(m_temporaryFile);
    for (const GDataPtr& entry : m_index.children()) {
        const std::optional<std::string> record = room > 0 ? readRecord(m_temporaryFile, *entry) : std::nullopt;
        room -= record ? std::ssize(*record) : 0;
        if (!record || room < 0 || !appendRecord(m_dataFile, *record, *entry))
            entry->setValueInt("v", 0);
    }
    std::error_code ignored;
    removeEntry(m_temporaryFile, ignored);
    flush();
}

const GData* ICacheService::find(std::string_view url) const {
    const auto found = m_entries.empty() ? m_entries.end() : m_entries.find(md5Hex(url));
    return found != m_entries.end() ? found->second.get() : nullptr;
}

std::optional<std::string> ICacheService::read(std::string_view url) {
    const GData* entry = find(url);
    if (!entry)
        return std::nullopt;
    const std::optional<std::string> record = readRecord(m_dataFile, *entry);
    if (record && entry->getInt64("kS") == std::ssize(url) && record->starts_with(url))
        return record->substr(url.size());
    invalidate(url);
    return std::nullopt;
}

void ICacheService::invalidate(std::string_view url) {
    if (const auto entry = m_entries.extract(md5Hex(url))) {
        entry.mapped()->setValueInt("v", 0);
        m_dirty = true;
    }
}

void ICacheService::store(std::string_view url, std::string_view bytes, int minutesToLive) {
    if (!m_opened)
        return;
    invalidate(url);
    auto entry = std::make_shared<GData>("i");
    entry->setAttr("h", md5Hex(url));
    entry->setValueInt64("t", currentMinute() + minutesToLive);
    entry->setValueInt("v", 1);
    entry->setValueInt64("kS", std::ssize(url));
    entry->setValueInt64("dS", std::ssize(bytes));
    if (!appendRecord(m_dataFile, std::string(url).append(bytes), *entry))
        return;
    m_entries.emplace(entry->getStr("h"), entry);
    m_index.appendChild(std::move(entry));
    m_dirty = true;
}

} // namespace tessarine::viewer::social
