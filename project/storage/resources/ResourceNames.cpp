/*
 * Looks up fonts by their font id and gives the name behind a reference of some kind.
 */
#include "project/storage/resources/ResourceNames.h"

namespace tessarine::level {

// Of two fonts with the same font id the one with the higher resource id stays.
QMap<int, FontResourceInfo> fontsByFontId(const ResourceBase& base) {
    QMap<int, FontResourceInfo> fonts;
    for (const FontResourceInfo& font : base.fonts)
        fonts.insert(font.fntid, font);
    return fonts;
}

std::optional<QString> nameOf(const ProjectResources& resources, ReferenceKind kind, int id) {
    std::optional<QString> name;
    visitRecords(resources, kind, [&](const auto& records) {
        // Several maps may come by, and the first hit counts: images go before animations and
        // models. The name is copied, since the font map lives only during the visit.
        if (const auto* record = findRecord(records, id); record && !name)
            name = record->name;
    });
    return name;
}

} // namespace tessarine::level
