/*
 * Keeps texts by row and picks one for the current language, or for the configured market if the
 * row is a url. load merges a file into m_senses, and setLanguage can load a language's own file
 * over what is there; getText and textIndex then try the current language first and kFallbackOrder
 * after it. A text row has one Lang for each position in kLanguages, but a url row has one for
 * each market in file order, so isUrl must be tested before langs is indexed by language.
 */
#include "viewer/media/resources/GResTxt.h"

#include "common/files/Paths.h"
#include "viewer/base/FileExists.h"
#include "viewer/base/GData.h"
#include "viewer/base/Log.h"
#include "viewer/base/Random.h"
#include "viewer/media/GameConfig.h"

#include <algorithm>
#include <optional>
#include <utility>

namespace tessarine::viewer {
namespace {

constexpr std::size_t kEnglish = 1;
/// English, Russian, then the rest.
constexpr std::array<std::size_t, GResTxt::kLanguages.size()> kFallbackOrder{1, 0, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12};
// Part numbers become positions in a list, so this bounds how far a single entry can make one
// grow.
constexpr int kMaxPart = 9999;

std::optional<std::size_t> languageIndex(std::string_view code) {
    const auto found = std::ranges::find(GResTxt::kLanguages, code);
    if (found == GResTxt::kLanguages.end())
        return std::nullopt;
    return found - GResTxt::kLanguages.begin();
}

void store(std::vector<std::string>& texts, std::size_t part, std::string text) {
    // The list grows but never shrinks: storing part 3 in a list of one text leaves parts 1 and 2
    // empty.
    texts.resize(std::max(texts.size(), part + 1));
    texts[part] = std::move(text);
}

} // namespace

GResTxt::GResTxt(const GameConfig& config, Random& random) : m_config(config), m_random(random) {}

bool GResTxt::load(const std::string& path) {
    GData tree;
    if (!tree.load(pathFromUtf8(path)) || tree.tag() != "p" || tree.getInt("iid") <= 0)
        return false;
    // Only the first file loaded sets the base, from which setLanguage builds its names:
    // "texts.xml" gives "texts", and that gives "texts_ar.xml".
    if (m_basePath.empty()) {
        constexpr std::size_t kExtension = 4;
        const bool hasExtension = path.size() > kExtension && path[path.size() - kExtension] == '.';
        m_basePath = hasExtension ? path.substr(0, path.size() - kExtension) : path;
    }
    m_loadedFile = path;
    const int rowCount = tree.getInt("iid");
    for (const GDataPtr& entry : tree.getGroupAt("ts.t")) {
        if (const int row = entry->getInt("iid", -1); row >= 0 && row < rowCount)
            entry->getStr("t") == "url" ? readUrl(*entry, m_senses[row]) : readSense(*entry, m_senses[row]);
    }
    return true;
}

void GResTxt::readSense(const GData& entry, Sense& sense) {
    // A language's own file adds to what was read before, which stays to fall back on.
    if (std::exchange(sense.isUrl, false))
        sense.langs.clear();
    // From here on each position of kLanguages exists, so the getters can index langs by language
    // without a check.
    sense.langs.resize(kLanguages.size());
    // rid and tps belong together by position, so they are replaced as a pair or not at all.
    if (entry.findAttr("rid")) {
        sense.rid = entry.getIntArray("rid");
        sense.tps = entry.getIntArray("tps");
    }
    for (const GDataPtr& language : entry.findGroup("l")) {
        const std::optional<std::size_t> index = languageIndex(language->getStr("n"));
        if (!index)
            continue;
        Lang& lang = sense.langs[*index];
        lang.refs = language->getIntArray("r");
        for (const GDataPtr& text : language->findGroup("c")) {
            const int part = text->getInt("n");
            if (part < 0 || part > kMaxPart)
                continue;
            const std::string* alternative = text->findAttr("o");
            // Beside an Arabic text as it was written, "v" has it for players that cannot order it.
            const bool isWritten = alternative && !alternative->empty() && kLanguages[*index] == "ar";
            store(lang.texts, part, isWritten ? *alternative : text->getStr("v"));
            if (alternative)
                store(lang.alt, part, *alternative);
        }
    }
}

void GResTxt::readUrl(const GData& entry, Sense& sense) {
    // Starts the row anew, so nothing from an earlier file remains, its variants included.
    sense = {.isUrl = true};
    for (const GDataPtr& market : entry.findGroup("l")) {
        Lang& lang = sense.langs.emplace_back(Lang{.code = market->getStr("n")});
        for (const GDataPtr& text : market->findGroup("c"))
            lang.texts.push_back(text->getStr("v"));
    }
}

int GResTxt::setLanguage(std::string_view code, bool loadFile) {
    const std::optional<std::size_t> index = languageIndex(code);
    if (!index)
        return -1;
    if (*index != m_current && loadFile && !m_basePath.empty()) {
        std::string path = m_basePath + "_" + std::string(code) + ".xml";
        if (!fileExists(pathFromUtf8(path)))
            path = m_basePath + ".xml";
        // Languages without files of their own share the base file, which is not read again if it
        // was the last one loaded. After a failed load the language still changes, and getText
        // falls back to what is there.
        if (path != m_loadedFile && !load(path))
            logError("GResTxt::setLanguage: Cannot load file %s", path.c_str());
    }
    m_current = *index;
    return static_cast<int>(m_current);
}

std::string_view GResTxt::language() const {
    const auto isUsed = [this](std::size_t language) {
        return std::ranges::any_of(m_senses, [language](const auto& entry) {
            const Sense& sense = entry.second;
            return !sense.isUrl && std::ranges::any_of(sense.langs[language].texts,
                                                       [](const std::string& text) { return !text.empty(); });
        });
    };
    if (isUsed(m_current))
        return kLanguages[m_current];
    // kFallbackOrder has to list each position once. Its size follows kLanguages, so an entry left
    // out at its end would become zero and repeat position 0.
    const auto other = std::ranges::find_if(kFallbackOrder, isUsed);
    return kLanguages[other == kFallbackOrder.end() ? m_current : *other];
}

const GResTxt::Sense* GResTxt::find(int row) const {
    const auto found = m_senses.find(row);
    return found == m_senses.end() ? nullptr : &found->second;
}

std::string GResTxt::marketText(const Sense& sense) const {
    const std::string market = m_config.getIcfValue("Game", "Market");
    for (const Lang& lang : sense.langs) {
        // A market without texts, or none configured, leads to the first market of the row.
        if (!market.empty() && lang.code == market && !lang.texts.empty())
            return lang.texts.front();
    }
    return sense.langs.empty() || sense.langs.front().texts.empty() ? std::string() : sense.langs.front().texts.front();
}

std::string GResTxt::getText(int row, int part, bool alternative) const {
    const Sense* sense = find(row);
    if (sense && sense->isUrl)
        return marketText(*sense);
    if (!sense || part < 0)
        return {};
    const Lang& current = sense->langs[m_current];
    const bool hasPart = part < std::ssize(current.texts);
    if (hasPart && !current.texts[part].empty())
        return alternative && part < std::ssize(current.alt) ? current.alt[part] : current.texts[part];
    for (const std::size_t language : kFallbackOrder) {
        const std::vector<std::string>& texts = sense->langs[language].texts;
        // If the current language has the part but left it empty, only a text that is not empty
        // will do. If its list is too short, the first language whose list reaches the part wins,
        // even with an empty text: for part 2, the English texts "a", "", "" end the search.
        if (part < std::ssize(texts) && !(hasPart && texts[part].empty()))
            return texts[part];
    }
    return {};
}

std::string GResTxt::getFirstText(int row) const {
    const Sense* sense = find(row);
    if (sense && sense->isUrl)
        return marketText(*sense);
    return sense && !sense->langs[kEnglish].texts.empty() ? sense->langs[kEnglish].texts.front() : std::string();
}

int GResTxt::textIndex(int row, int part) const {
    const Sense* sense = find(row);
    if (!sense || sense->isUrl || part < 0)
        return -1;
    // A missing or negative number means there is none. With refs 7, -1 in the current language
    // and 3, 4 in English, part 1 gives 4, whichever language getText takes the text from.
    const auto voiceIn = [&](std::size_t language) {
        const std::vector<int>& refs = sense->langs[language].refs;
        return part < std::ssize(refs) ? refs[part] : -1;
    };
    if (voiceIn(m_current) >= 0)
        return voiceIn(m_current);
    const auto other = std::ranges::find_if(kFallbackOrder, [&](std::size_t index) { return voiceIn(index) >= 0; });
    return other == kFallbackOrder.end() ? -1 : voiceIn(*other);
}

int GResTxt::getVariantId(int row, int type) const {
    const Sense* sense = find(row);
    if (!sense || sense->rid.empty() || sense->rid.size() != sense->tps.size())
        return -1;
    if (type < 0)
        return sense->rid[m_random.below(static_cast<int>(sense->rid.size()))];
    // The first match wins: with rid 10, 11, 12 and tps 0, 1, 1, type 1 gives 11.
    const auto found = std::ranges::find(sense->tps, type);
    return found == sense->tps.end() ? -1 : sense->rid[found - sense->tps.begin()];
}

} // namespace tessarine::viewer
