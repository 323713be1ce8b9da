/*
 * Completes the fixed user groups of a sales manager, working on a copy of the first-level blocks
 * that goes back in one call. A group counts as present by its id alone, so one that was renamed
 * is kept, and a second run adds nothing.
 */
#include "project/model/special/ObjectSalesmanager.h"

#include <algorithm>

namespace tessarine::level {
namespace {

struct FixedGroup {
    const char* id;
    const char* name;
};

constexpr FixedGroup kFixedGroups[] = {
    {"notpaying_playing", "Не платившие, продолжающие играть"},
    {"paying_stoppedpaying_playing", "Платившие, но переставшие платить, продолжающие играть"},
    {"paying_stoppedplaying", "Платившие, покинувшие игру"},
    {"notpaying_stoppedplaying", "Не платившие, покинувшие игру"},
    {"paying_playing", "Платящие, играющие"},
    {"cheating", "Сломавшие игру"},
};

} // namespace

void setUserGroupId(SpecialBlock& group, const QString& groupId) {
    if (!group.pairs.setValue(kUsersGroupIdKey, groupId))
        group.pairs.insertProperties(1, {{kUsersGroupIdKey, groupId}});
}

void initUserGroups(SpecialData& data) {
    if (data.traits().editorCode != PropertyTypeCode::SalesmanagerEditor)
        return;
    std::vector<SpecialBlock> blocks = data.blocks();
    for (const FixedGroup& fixed : kFixedGroups) {
        const auto isThisGroup = [&](const SpecialBlock& block) {
            return block.kind == kUsersGroupKind && block.pairs.value(kUsersGroupIdKey) == fixed.id;
        };
        if (std::ranges::any_of(blocks, isThisGroup))
            continue;
        // The reference holds only until the next emplace_back may move the blocks, so each round
        // takes a new one.
        SpecialBlock& group = blocks.emplace_back(data.createBlock({}, kUsersGroupKind));
        group.pairs.setValue(kEditorNameKey, fixed.name);
        setUserGroupId(group, fixed.id);
    }
    // With false the project is not marked as modified, and a list that gained no group does not
    // even emit a change.
    data.setBlocks(std::move(blocks), false);
}

} // namespace tessarine::level
