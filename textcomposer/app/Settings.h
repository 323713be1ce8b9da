#pragma once

#include "common/environment/Programs.h"

#include <QSettings>

namespace tessarine::texts {

/// The program's own settings store.
class Settings : public QSettings {
public:
    Settings() : QSettings(kOrganisationName, "Text composer") {}
};

/// One value of that store.
template <typename T>
struct Setting {
    const char* key;
    T fallback;

    [[nodiscard]] T get() const { return Settings().value(key, fallback).template value<T>(); }
    void set(const T& value) const { Settings().setValue(key, value); }
};

namespace settings {
inline const Setting<bool> kLoadLevelComposerTheme{"load_lc_theme", true};
inline const Setting<QString> kStyleSheet{"editor_stylesheet", "none"};
inline const Setting<bool> kDeleteRecordWarning{"deleterecord_warning", true};
inline const Setting<QString> kDictionaryPath{"dict_path", {}};
inline const Setting<bool> kAutosaveWarning{"autosave_warning", true};
inline const Setting<int> kAutosaveMinutes{"autosave_time", 10};
inline const Setting<QString> kLastFile{"last_file", {}};
inline const Setting<QString> kLastProject{"last_project", {}};
} // namespace settings

[[nodiscard]] QString shippedDictionaryConfig();
/// The dictionary configuration: the chosen one, else that in the program's folder, else the one that ships.
[[nodiscard]] QString dictionaryConfigPath();

/// What the program takes over from the LevelComposer beside it, so that both look alike.
struct EditorOptions {
    QString styleSheet;
    QString customSystemPath;

    [[nodiscard]] static EditorOptions readEditorOptions();
    /// This style sheet, or the program's own.
    void applyTheme(bool levelComposerTheme = settings::kLoadLevelComposerTheme.get()) const;
};

} // namespace tessarine::texts
