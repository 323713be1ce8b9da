/*
 * Finds, checks and loads a catalogue file, then answers look-ups by tag, display name or property
 * id from it. loadSets picks the file and checks its version, and loadTypes has a CatalogueReader
 * fill a separate Catalogue, which replaces the current one only when that is allowed. References
 * and pointers from the look-ups lead into the current Catalogue, so a load that replaces it ends
 * their validity.
 */
#include "project/model/types/ObjectTypeSets.h"

#include "common/environment/Folders.h"
#include "common/environment/XmlDocuments.h"
#include "project/model/Messages.h"
#include "project/model/types/CatalogueReader.h"

namespace tessarine::level {
namespace {

// Empty only when the element is missing; text that is not a number gives 0.
std::optional<int> versionOf(const XmlElement& root) {
    const XmlElement* version = root.child("sets_version");
    return version ? std::optional(version->text().toInt()) : std::nullopt;
}

// For a build that needs 12, a file of 12 passes, one of 11 passes only with olderAllowed, and one
// of 13 is refused with a message.
bool acceptsVersion(int fileVersion, bool olderAllowed, Prompts& prompts) {
    if (fileVersion == editorSetsVersion() || (olderAllowed && fileVersion < editorSetsVersion()))
        return true;
    showError(prompts, QStringLiteral("Sets version is different from LevelComposer version, please use the correct "
                                      "version of the sets file\nCurrent LevelComposer ver: %1\nCurrent Sets ver: %2")
                           .arg(editorSetsVersion())
                           .arg(fileVersion));
    return false;
}

/// A build with a suffix takes the types of the plain catalogue when both have the same version.
std::unique_ptr<XmlElement> openPlainCatalogue(const QString& setsName, int version, Prompts& prompts) {
    const QString suffix = getAppNameSuffix();
    if (suffix.isEmpty())
        return nullptr;
    // The name is cut where the suffix begins: with the suffix "_X", "Sets_X" gives "Sets.sets". A
    // name without the suffix stays whole, as left() returns everything for -1.
    const QString path = systemDir() + setsName.left(setsName.indexOf(suffix)) + ".sets";
    auto root = checkFileExists(path, prompts) ? openXmlDocument(path, prompts) : nullptr;
    return root && versionOf(*root) == version ? std::move(root) : nullptr;
}

} // namespace

// A version "1.2.34" gives 34; one with fewer than three parts gives 0.
int editorSetsVersion() {
    return toolkitVersion().section('.', 2, 2).toInt();
}

bool ObjectTypeSets::loadSets(Prompts& prompts, const QString& setsName, const QString& version) {
    if (m_loaded && setsName == m_setsName && version.isEmpty())
        return true;

    // For a build that needs 12, version "11" leads to the file name with "_11" added, while "12"
    // leads to the plain name. Any differing number counts as older here; a file that turns out to
    // be newer is refused by acceptsVersion.
    const bool older = !version.isEmpty() && version.toInt() != editorSetsVersion();
    const QString path =
        systemDir() + setsName + (older ? '_' + QString::number(version.toInt()) : QString()) + ".sets";
    if (!checkFileExists(path, prompts))
        return false;
    std::unique_ptr<XmlElement> root = openXmlDocument(path, prompts, IfMissing::Warn, getAppNameSuffix());
    if (!root)
        return false;

    // A catalogue without a version skips both the check and the search for a plain catalogue.
    const std::optional<int> fileVersion = versionOf(*root);
    if (fileVersion) {
        if (!acceptsVersion(*fileVersion, older, prompts))
            return false;
        if (auto plain = openPlainCatalogue(setsName, *fileVersion, prompts))
            root = std::move(plain);
    }
    // Looked up only now, because replacing root destroys the first document and all pointers into
    // it.
    const XmlElement* types = root->child("types");
    if (!types || !loadTypes(*types, prompts))
        return false;

    // Set only after success, so that a failed load leaves the name and version of the catalogue
    // in use.
    m_setsName = setsName;
    if (fileVersion)
        m_loadedVersion = QString::number(*fileVersion);
    return true;
}

// Reads into a local catalogue, so a failure cannot spoil one already loaded. Before the first
// success even a partial result is kept, which has at least the error type, and m_loaded stays
// false so that loadSets tries again.
bool ObjectTypeSets::loadTypes(const XmlElement& types, Prompts& prompts) {
    Catalogue catalogue;
    const bool ok = CatalogueReader(catalogue, prompts).readTypes(types);
    if (ok || !m_loaded)
        m_catalogue = std::move(catalogue);
    m_loaded |= ok;
    return ok;
}

const ObjectTypeDef* ObjectTypeSets::getObjectTypeInfo(const QString& tag) const {
    const auto type = m_catalogue.types.constFind(tag);
    return type == m_catalogue.types.constEnd() ? nullptr : &*type;
}

const PropertyDef& ObjectTypeSets::getPropertyDef(const QString& tag, const QString& id,
                                                  const QStringList& path) const {
    const ObjectTypeDef* type = getObjectTypeInfo(tag);
    if (!type)
        return undefinedDef();
    const PropertyDefList* level = &type->properties;
    // A step that the current level lacks is passed over. A step equal to id ends the search: for
    // the path a, b and the id b the result is b itself, not something among its children.
    for (const QString& step : path) {
        if (const PropertyDef* def = level->findDirect(step)) {
            if (step == id)
                return *def;
            level = &def->children;
        }
    }
    const PropertyDef* def = level->find(id);
    return def ? *def : undefinedDef();
}

// Tags and setup keys share this look-up, and a default list wins over a setup list of the same
// key. An unknown key gives an empty list.
PropertyList ObjectTypeSets::getDefaultProperties(const QString& key) const {
    const auto list = m_catalogue.defaultLists.constFind(key);
    return list != m_catalogue.defaultLists.constEnd() ? *list : m_catalogue.setupLists.value(key);
}

// Knows only types of scene objects: a tag found only among the stages gives an empty name, though
// getObjectTypeInfo knows it.
QString ObjectTypeSets::getPairValue(const QString& tag) const {
    for (const ObjectTypeEntry& entry : objectTypes()) {
        if (entry.tag == tag)
            return entry.name;
    }
    return {};
}

// When several types share a display name, the one read first is found.
QString ObjectTypeSets::getPairKey(const QString& name) const {
    for (const ObjectTypeEntry& entry : objectTypes()) {
        if (entry.name == name)
            return entry.tag;
    }
    return {};
}

} // namespace tessarine::level
