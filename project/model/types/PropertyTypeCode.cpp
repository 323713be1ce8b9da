/*
 * Translates between the type keywords of the catalogue and PropertyTypeCode through one constant
 * table, which is searched from the top in both directions. A row that also has a setup key marks
 * a special editor, so the same table tells which types are editors and which setup list their
 * nested properties go to. The table is constant, so the functions share no changing state and may
 * be called in any order.
 */
#include "project/model/types/PropertyTypeCode.h"

namespace tessarine::level {
namespace {

using enum PropertyTypeCode;

struct Keyword {
    const char* text;
    PropertyTypeCode code;
    // Null for a type that is no special editor. isSpecialEditor tests just this pointer, so the
    // row of a new editor needs a key here to be recognised as one.
    const char* setupKey = nullptr;
};

constexpr Keyword kKeywords[] = {
    {"int", Int},
    {"float", Float},
    {"bool", Bool},
    {"string", String},
    {"enum", Enum},
    {"resid", ResId},
    {"resids", ResIds},
    {"sndid", SndId},
    {"videoid", VideoId},
    {"strid", StrId},
    {"strids", StrIds},
    {"scrid", ScrId},
    {"objid", ObjId},
    {"sm_editor", StatesEditor, "states"},
    {"ec_editor", EconomicsEditor, "ec_setup"},
    {"salesmanager_editor", SalesmanagerEditor, "sales_setup"},
    {"to_editor", TaskOrganizerEditor, "to_setup"},
    {"isomap_editor", IsomapEditor, "isomap_setup"},
    {"split_editor", SplitEditor, "split_setup"},
    {"group", Group},
    {"add", Add},
    {"statename", StateName},
    {"color", Color},
    {"colora", ColorA},
    {"nodeid", NodeId},
    {"spline_editor", SplineEditor},
    {"fontid", FontId},
    {"objparam", ObjParam},
    {"file", File},
    {"pet_editor", PetEditor, "pet_setup"},
    {"events_editor", EventsEditor, "events_editor"},
    {"checkbox", Checkbox},
    {"magicpid", MagicPId},
    {"script", Script},
    {"animations_editor", AnimationsEditor, "animations_setup"},
    {"azone_editor", ActiveZoneEditor, "azone_setup"},
    {"effect_editor", EffectEditor, "effect_setup"},
    {"objids", ObjIds},
    {"hidcfg", HidCfg},
    {"hidrids", HidRIds},
    {"hidtids", HidTIds},
    {"undefprop", Undefined},
    {"strduplicateids", StrDuplicateIds},
    {"builder_editor", BuilderEditor, "builder_setup"},
    {"config", Config},
};

Keyword keywordOf(PropertyTypeCode code) {
    for (const Keyword& keyword : kKeywords) {
        if (keyword.code == code)
            return keyword;
    }
    // None and ObjectType have no row and end here. QLatin1String takes a null pointer as empty
    // text, so getTypeKeyword and setupKeyOf then return an empty string.
    return {nullptr, code};
}

} // namespace

std::optional<PropertyTypeCode> typeCodeOf(const QString& keyword) {
    for (const Keyword& known : kKeywords) {
        // The comparison is case sensitive: "int" gives Int, while "Int" gives nothing.
        if (keyword == QLatin1String(known.text))
            return known.code;
    }
    return std::nullopt;
}

QString getTypeKeyword(PropertyTypeCode code) {
    return QLatin1String(keywordOf(code).text);
}

QString setupKeyOf(PropertyTypeCode code) {
    return QLatin1String(keywordOf(code).setupKey);
}

bool isSpecialEditor(PropertyTypeCode code) {
    return keywordOf(code).setupKey != nullptr;
}

} // namespace tessarine::level
