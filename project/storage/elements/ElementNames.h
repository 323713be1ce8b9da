#pragma once

// The tags and attributes of items that no catalogue defines.

#include "project/model/types/PropertyDef.h"

namespace tessarine::level::xml {

inline const QString kId = QStringLiteral("id");
inline const QString kType = QStringLiteral("type");
inline const QString kLock = QStringLiteral("lock");
inline const QString kVisible = QStringLiteral("vis");
/// Tells apart the items to which two clones of a project have given one id.
inline const QString kBirthmark = QStringLiteral("birthmark");
inline const QString kPivotX = QStringLiteral("px");
inline const QString kPivotY = QStringLiteral("py");
inline const QString kIds = QStringLiteral("ids");
inline const QString kIdsOff = QStringLiteral("idsOff");

inline const QString kObject = QStringLiteral("obj");
inline const QString kState = QStringLiteral("st");
inline const QString kComment = QStringLiteral("com");
inline const QString kNextScreens = QStringLiteral("nextscr");
inline const QString kImages = QStringLiteral("images");
inline const QString kFonts = QStringLiteral("fonts");

/// The type of the objects whose images every screen loads.
inline const QString kOptionsType = QStringLiteral("options");

/// False for the pairs of a main list that only stand for a group or a button.
[[nodiscard]] inline bool holdsValue(const PropertyDef& def) {
    return def.code != PropertyTypeCode::Group && def.code != PropertyTypeCode::Add && !isSpecialEditor(def.code);
}

} // namespace tessarine::level::xml
