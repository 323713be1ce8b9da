#pragma once

#include "project/model/types/ObjectTypeSets.h"

#include <QMap>

namespace tessarine::level {

/// Turns the "types" element of a catalogue into definitions and default lists.
class CatalogueReader {
public:
    CatalogueReader(Catalogue& catalogue, Prompts& prompts) : m_catalogue(catalogue), m_prompts(prompts) {}

    /// False when anything is missing or wrong. A faulty type ends its section; the other sections are still read.
    bool readTypes(const XmlElement& types);

private:
    /// Where the default pairs of the properties that are being read go.
    struct Defaults {
        /// Null inside an "add", whose pairs are made when a block is added.
        PropertyList* list = nullptr;
        /// Several types describe the same list, which takes each pair once.
        bool withoutRepeats = false;

        void append(const Property& pair) const;
    };

    bool readObjects(const XmlElement& section, bool areSceneObjects);
    bool readType(const XmlElement& element, bool isSceneObject);
    void extendEarlierChildren(const XmlElement& element, const QString& name);
    bool readProperties(const XmlElement& parent, PropertyDefList& definitions, Defaults defaults);
    bool readProperty(const XmlElement& element, PropertyDefList& definitions, Defaults defaults);
    bool addErrorObject();

    Catalogue& m_catalogue;
    Prompts& m_prompts;
    QHash<QString, const XmlElement*> m_typeElements;
    /// Name to tag of the types that have a "parentobj".
    QMap<QString, QString> m_childTypes;
    int m_groupCounter = 0;
};

} // namespace tessarine::level
