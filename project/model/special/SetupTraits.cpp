/*
 * Keeps one table with a row for each kind of special data and finds rows by their setup id. The
 * pointers handed out lead into that static table, so they stay valid while the program runs. The
 * search through a property list follows the order of the list, not of the table, and stops at the
 * first match.
 */
#include "project/model/special/SetupTraits.h"

#include <span>

namespace tessarine::level {

namespace {

std::span<const SetupTraits> allSetupTraits() {
    using enum PropertyTypeCode;
    // Built once, on the first call, and before the table, whose rows copy it.
    static const QString runtimeNameKey = QStringLiteral("nm");
    // The rows without field names depend on the order of the members in SetupTraits. Fields left
    // out keep the defaults given there.
    static const SetupTraits traits[] = {
        {"ec_setup", EconomicsEditor, "economics", 2, kEditorNameKey},
        {"azone_setup", ActiveZoneEditor, "activezone", 2, kEditorNameKey},
        {"sales_setup", SalesmanagerEditor, "salesmanager", 3, kEditorNameKey},
        {"pet_setup", PetEditor, "pet", 2, kEditorNameKey},
        {"animations_setup", AnimationsEditor, "animations_setup", 2, kEditorNameKey},
        {"isomap_setup", IsomapEditor, "isomap", 1, {}},
        {"split_setup", SplitEditor, "splitmanager", 3, runtimeNameKey},
        {.setupId = "to_setup",
         .editorCode = TaskOrganizerEditor,
         .name = "taskorganizer",
         .depth = 2,
         .nameKey = kEditorNameKey,
         .nestedNameKey = runtimeNameKey},
        {.setupId = "events_editor",
         .editorCode = EventsEditor,
         .name = "stat",
         .depth = 2,
         .nameKey = kEditorNameKey,
         .shortParticleLine = false,
         .shortConfigLine = false,
         .wrapperElement = "events"},
        {.setupId = "effect_setup",
         .editorCode = EffectEditor,
         .name = "effect",
         .depth = 4,
         .nameKey = runtimeNameKey,
         .shortParticleLine = false},
        {.setupId = "builder_setup",
         .editorCode = BuilderEditor,
         .name = "builder",
         .depth = 3,
         .nameKey = runtimeNameKey,
         .lineWithObjectId = false},
    };
    return traits;
}

} // namespace

const SetupTraits* findSetupTraits(const QString& setupId) {
    for (const SetupTraits& traits : allSetupTraits()) {
        if (traits.setupId == setupId)
            return &traits;
    }
    return nullptr;
}

const SetupTraits* findSetupTraits(const PropertyList& properties) {
    // Asked for every object that is read, and nearly every id is shorter than any setup id.
    constexpr int kShortestSetupId = 8;
    for (const Property& pair : properties) {
        // The limit must not exceed the shortest id in the table: "ec_setup" and "to_setup" have
        // exactly 8 characters and still pass, but a new id of 7 would never be found here.
        if (const SetupTraits* traits = pair.id.size() < kShortestSetupId ? nullptr : findSetupTraits(pair.id))
            return traits;
    }
    return nullptr;
}

} // namespace tessarine::level
