#pragma once

#include "common/environment/Prompts.h"
#include "common/formats/xml/XmlElement.h"
#include "project/model/PropertyList.h"
#include "project/model/types/PropertyDef.h"

#include <QHash>
#include <QStringList>

namespace tessarine::level {

/// The type of an object whose own type the catalogue lacks.
inline const QString kErrorObjectType = QStringLiteral("errorObject");
inline const QString kDefaultSetsName = QStringLiteral("LevelComposer_en_US");

/// The catalogue version that this build needs: the third number of its own version.
[[nodiscard]] int editorSetsVersion();

/// A type that a scene object can have.
struct ObjectTypeEntry {
    QString tag;
    QString name;
    QString group;
    QString selection; ///< "m" or "s"
    bool single = false;
};

struct ObjectTypeDef {
    QString name;
    QString group;
    QString selection; ///< "m" or "s"
    QString parentobj;
    bool single = false;
    bool saved = false; ///< Saved games know its objects by their ids.
    PropertyDefList properties;
};

/// Everything that a catalogue defines.
struct Catalogue {
    QHash<QString, ObjectTypeDef> types;
    QHash<QString, PropertyList> defaultLists;
    QHash<QString, PropertyList> setupLists;
    QList<ObjectTypeEntry> objectTypes;
};

/// The registry of object types. What it hands out stays valid until the next load.
class ObjectTypeSets {
public:
    /// Reads `setsName`.sets of the system folder, unless it is the one in use; with a version, the older catalogue
    /// that is kept for projects of that version. A catalogue that cannot replace the one in use leaves it as it is.
    bool loadSets(Prompts& prompts, const QString& setsName = kDefaultSetsName, const QString& version = {});
    /// Reads the "types" element of a catalogue.
    bool loadTypes(const XmlElement& types, Prompts& prompts);

    [[nodiscard]] const QString& loadedSetsVersion() const { return m_loadedVersion; }
    [[nodiscard]] const QString& currentSetsName() const { return m_setsName; }

    /// Null for an unknown tag.
    [[nodiscard]] const ObjectTypeDef* getObjectTypeInfo(const QString& tag) const;
    /// The definition of `id` inside the definitions that `path` names, outermost first; else `undefinedDef()`.
    [[nodiscard]] const PropertyDef& getPropertyDef(const QString& tag, const QString& id,
                                                    const QStringList& path = {}) const;
    /// The list that a new item of a tag or a setup key starts with.
    [[nodiscard]] PropertyList getDefaultProperties(const QString& key) const;

    [[nodiscard]] const QList<ObjectTypeEntry>& objectTypes() const { return m_catalogue.objectTypes; }
    /// The display name of a tag, or empty.
    [[nodiscard]] QString getPairValue(const QString& tag) const;
    /// The tag of a display name, or empty.
    [[nodiscard]] QString getPairKey(const QString& name) const;

private:
    Catalogue m_catalogue;
    QString m_setsName;
    QString m_loadedVersion;
    bool m_loaded = false;
};

} // namespace tessarine::level
