#pragma once

// The fixed user groups of a sales manager's special data.

#include "project/model/special/SpecialData.h"

namespace tessarine::level {

inline const QString kUsersGroupKind = QStringLiteral("users_group");
inline const QString kUsersGroupIdKey = QStringLiteral("_gr_id_");

/// The id stands right after the name, also when the catalogue does not define it.
void setUserGroupId(SpecialBlock& group, const QString& groupId);

/// Appends each fixed group that the data lacks, and marks nothing. Special data of another setup is left alone.
void initUserGroups(SpecialData& data);

} // namespace tessarine::level
