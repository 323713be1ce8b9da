#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

namespace tessarine::viewer {

/// The game's settings from its ".icf" files. Sections and keys ignore case, and the first entry of a key wins.
class GameConfig {
public:
    /// Reads "app.icf" and then "platform.icf"; either may be missing.
    [[nodiscard]] static GameConfig load(const std::filesystem::path& folder) { return load(folder, folder); }
    /// The same when the editor has put its copy of "app.icf" elsewhere.
    [[nodiscard]] static GameConfig load(const std::filesystem::path& folder, const std::filesystem::path& gameFolder);

    /// Adds the entries of one file.
    void read(std::string_view text);
    /// Replaces an entry, as the command line does.
    void set(std::string_view section, std::string_view key, std::string value);

    /// Empty when the key is missing.
    [[nodiscard]] std::string getIcfValue(std::string_view section, std::string_view key) const;
    /// Nothing when the key is missing; 0 for a value that is no number.
    [[nodiscard]] std::optional<int> getIcfInt(std::string_view section, std::string_view key) const;

private:
    void readLine(std::string_view line, std::string& section);

    std::map<std::pair<std::string, std::string>, std::string> m_values;
};

} // namespace tessarine::viewer
