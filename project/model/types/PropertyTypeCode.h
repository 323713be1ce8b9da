#pragma once

#include <QString>

#include <optional>

namespace tessarine::level {

/// What a property holds, and so how it is edited and what it refers to.
enum class PropertyTypeCode {
    None = 0,
    Int = 1,
    Float = 2,
    Bool = 3,
    String = 4,
    Enum = 5,
    ResId = 6,
    ResIds = 7,
    SndId = 8,
    VideoId = 9,
    StrId = 10,
    StrIds = 11,
    ScrId = 12,
    ObjId = 13,
    ObjectType = 14,
    StatesEditor = 15,
    EconomicsEditor = 16,
    SalesmanagerEditor = 17,
    TaskOrganizerEditor = 18,
    IsomapEditor = 19,
    SplitEditor = 20,
    Group = 21,
    Add = 22,
    StateName = 24,
    Color = 25,
    ColorA = 26,
    NodeId = 27,
    SplineEditor = 28,
    FontId = 29,
    ObjParam = 30,
    File = 31,
    PetEditor = 32,
    EventsEditor = 33,
    Checkbox = 34,
    MagicPId = 35,
    Script = 36,
    AnimationsEditor = 37,
    ActiveZoneEditor = 38,
    EffectEditor = 39,
    ObjIds = 40,
    HidCfg = 41,
    HidRIds = 42,
    HidTIds = 43,
    Undefined = 44,
    StrDuplicateIds = 45,
    BuilderEditor = 46,
    Config = 47,
};

/// The code of a catalogue keyword.
[[nodiscard]] std::optional<PropertyTypeCode> typeCodeOf(const QString& keyword);
/// Empty for a code that has no keyword.
[[nodiscard]] QString getTypeKeyword(PropertyTypeCode code);

/// The type of object states, and the id of the definition that describes them.
inline const QString kStatesType = QStringLiteral("states");

/// The setup list that the properties nested in a special editor go to ("states", "ec_setup", ...); else empty.
[[nodiscard]] QString setupKeyOf(PropertyTypeCode code);
/// Whether the property is only a button that opens the states editor or the editor of special data.
[[nodiscard]] bool isSpecialEditor(PropertyTypeCode code);

} // namespace tessarine::level
