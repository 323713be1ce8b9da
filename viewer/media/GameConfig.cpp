/*
 * Gathers the settings into one map keyed by upper-case section and key. load passes the files
 * through read and readLine, which keep an entry that is already there, so the order of the files
 * decides which value wins; set alone overwrites.
 */
#include "viewer/media/GameConfig.h"

#include "common/files/Files.h"
#include "viewer/base/Text.h"

namespace tessarine::viewer {

GameConfig GameConfig::load(const std::filesystem::path& folder, const std::filesystem::path& gameFolder) {
    GameConfig config;
    // Entries of app.icf win over both platform files. A file that cannot be read counts as empty,
    // and one that is read twice adds nothing.
    for (const std::filesystem::path& file : {folder / "app.icf", gameFolder / "platform.icf", folder / "platform.icf"})
        config.read(readFile(file).valueOr({}));
    return config;
}

void GameConfig::read(std::string_view text) {
    // Entries above the first header belong to NONE, and each file starts there again.
    std::string section = "NONE";
    for (const std::string_view line : strTok(withoutByteOrderMark(text), "\r\n"))
        readLine(line, section);
}

void GameConfig::readLine(std::string_view line, std::string& section) {
    if (line.size() <= 2 || line.starts_with('#'))
        return;
    if (line.starts_with('[')) {
        if (const std::size_t end = line.find(']'); end != std::string_view::npos && end > 1)
            section = toUpper(line.substr(1, end - 1));
        return;
    }
    const std::size_t equals = line.find('=');
    // A key with nothing after its equals sign is not stored, so a later file can still supply it.
    if (equals == std::string_view::npos || equals == 0 || equals + 1 == line.size())
        return;
    std::string_view value = line.substr(equals + 1);
    if (value.starts_with('"'))
        value = value.size() < 2 ? std::string_view() : value.substr(1, value.size() - 2);
    // Older editors wrote their system's encoding.
    m_values.try_emplace({section, toUpper(line.substr(0, equals))},
                         isValidUtf8(value) ? std::string(value) : fromWindows1251(value));
}

void GameConfig::set(std::string_view section, std::string_view key, std::string value) {
    m_values[{toUpper(section), toUpper(key)}] = std::move(value);
}

std::string GameConfig::getIcfValue(std::string_view section, std::string_view key) const {
    const auto found = m_values.find({toUpper(section), toUpper(key)});
    return found == m_values.end() ? std::string() : found->second;
}

std::optional<int> GameConfig::getIcfInt(std::string_view section, std::string_view key) const {
    const auto found = m_values.find({toUpper(section), toUpper(key)});
    return found == m_values.end() ? std::nullopt : std::optional(toInt(found->second));
}

} // namespace tessarine::viewer
