#pragma once

#include <array>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace tessarine::viewer {

class GameConfig;
class GData;
class Random;

/// The game's texts in every language. A row is an entry's id; what is not there reads as "" or -1.
class GResTxt {
public:
    static constexpr std::array<std::string_view, 13> kLanguages{"ru", "en", "de", "fr", "es", "cn", "pt",
                                                                 "uk", "it", "ja", "tr", "cz", "ar"};

    GResTxt(const GameConfig& config, Random& random);

    /// A failure keeps the texts that were there.
    [[nodiscard]] bool load(const std::string& path);
    /// The language's index, or -1 and no change. With `loadFile`, reads the language's own file when it has one.
    int setLanguage(std::string_view code, bool loadFile);
    /// The one that is shown: the current one, or what `getText` falls back on if no text has that.
    [[nodiscard]] std::string_view language() const;

    /// In the current language, else in English, Russian or any other.
    [[nodiscard]] std::string getText(int row, int part = 0, bool alternative = false) const;
    /// The first part in English.
    [[nodiscard]] std::string getFirstText(int row) const;
    /// The sound id of a part's voice.
    [[nodiscard]] int textIndex(int row, int part) const;
    /// The resource that is linked to the row with this type; any of them for a negative type.
    [[nodiscard]] int getVariantId(int row, int type) const;

private:
    /// One language of an entry, or one market of an address.
    struct Lang {
        std::string code;
        std::vector<int> refs;
        std::vector<std::string> texts;
        std::vector<std::string> alt;
    };
    struct Sense {
        bool isUrl = false;
        std::vector<Lang> langs;
        std::vector<int> rid;
        std::vector<int> tps;
    };

    static void readSense(const GData& entry, Sense& sense);
    static void readUrl(const GData& entry, Sense& sense);
    [[nodiscard]] const Sense* find(int row) const;
    [[nodiscard]] std::string marketText(const Sense& sense) const;

    const GameConfig& m_config;
    Random& m_random;
    std::map<int, Sense> m_senses;
    std::size_t m_current = 0;
    std::string m_basePath;
    std::string m_loadedFile;
};

} // namespace tessarine::viewer
