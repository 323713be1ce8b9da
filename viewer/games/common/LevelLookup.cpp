/*
 * Finds the level a game asks for in its XML file and answers questions about it. Control runs
 * from loading the file to the level's id and then, for a preset of 0 or more, to the rule inside
 * that level. The file travels in the result because both elements are valid only as long as it
 * is.
 */
#include "viewer/games/common/LevelLookup.h"

#include "viewer/base/Log.h"
#include "viewer/core/scene/LevelValue.h"
#include "viewer/games/common/Digits.h"

namespace tessarine::viewer {

std::optional<int> FoundLevel::findInt(const char* name) const {
    const std::optional<int> overriding = rule.findInt(name);
    return overriding ? overriding : level.findInt(name);
}

void FoundLevel::copyUserData(GData& params) const {
    const std::string path = "user_data.";
    // Names left from an earlier level are blanked first, or they would outlive a level that lacks
    // them. The loop runs over a temporary list, so setting parameters cannot disturb it.
    const GData* former = params.findChild("user_data");
    for (const GData::Attribute& each : former ? former->attrs() : std::vector<GData::Attribute>())
        setForLevel(params, path + each.name, "");
    for (const auto& [name, value] : level.child("user_data").attributes())
        setForLevel(params, path + std::string(name), std::string(value));
}

std::optional<FoundLevel> lookUpLevel(const LevelChoice& choice, const LevelComplaints& complaints) {
    const Result<LevelFile> file =
        choice.file.empty() ? Failure{"none is named"} : LevelFile::load(choice.projectFolder, choice.file);
    if (!file) {
        if (file.reason() == LevelFile::kNoRoot)
            logMessage("\n%s not found root XML", complaints.loader);
        else
            logMessage("\n%s", complaints.unreadable);
        logError("The level file \"%s\" cannot be read: %s", choice.file.c_str(), file.reason().c_str());
        return std::nullopt;
    }
    const LevelElement level = file->findLevel(choice.id);
    if (!level) {
        logMessage("\n%s level[%d] not found", complaints.loader, choice.id);
        return std::nullopt;
    }
    return FoundLevel{*file, level,
                      choice.preset >= 0 ? level.child("rules").childWithId("rule", choice.preset) : LevelElement()};
}

void readDigitGrid(std::string_view text, CellGrid<int>& grid) {
    std::size_t at = text.find_first_not_of(" \t\r\n");
    // Separators are optional: "12,3" fills three cells with 1, 2 and 3. Surplus text is ignored.
    for (auto cell = grid.begin(); cell != grid.end() && at != text.npos; ++cell) {
        *cell = charToDigit(text[at]);
        at = text.find_first_not_of(" \t\r\n,", at + 1);
    }
}

} // namespace tessarine::viewer
