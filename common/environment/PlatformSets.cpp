/*
 * Reads the target platforms from XML into a list that keeps the file's order, and finds them by
 * position or id. `load` stops at the first fault but returns what it has, so a non-empty list
 * alone proves nothing: callers have to ask `isValid`.
 */
#include "common/environment/PlatformSets.h"

#include "common/environment/XmlDocuments.h"

#include <QFileInfo>

#include <algorithm>

namespace tessarine {

QString PlatformTypeDef::tag() const {
    // Skipping empty parts keeps stray blanks from doubling the separator: " a  b " gives "a_b".
    return os.split(' ', Qt::SkipEmptyParts).join('_');
}

PlatformSets PlatformSets::load(const QString& systemFolder, Prompts& prompts, Reader reader,
                                const QString& buildSuffix) {
    PlatformSets sets;
    const QString path = systemFolder + "Platform.sets";
    // This reader insists on the plain file, even where one with the build suffix would be read.
    if (reader == Reader::AssetComposer && !QFileInfo::exists(path)) {
        prompts.warn(QObject::tr("Error"), QObject::tr("fail to find platformsets file") + '\n' + path);
        return sets;
    }
    if (!checkFileExists(preferSuffixedFile(path, buildSuffix), prompts))
        return sets;
    const auto root = openXmlDocument(path, prompts, IfMissing::Warn, buildSuffix);
    const XmlElement* list = root ? root->child("platform_types") : nullptr;
    if (!list)
        return sets;

    for (const XmlElement* entry : list->children("platform_type")) {
        const int id = entry->intAttribute("id");
        // Ids have to be unique, as `platformById` returns the first match. Entries before the
        // duplicate stay, but `m_valid` is still false.
        if (sets.platformById(id)) {
            prompts.warn(QObject::tr("Error"), QObject::tr("Platform manager.") + '\n' +
                                                   QObject::tr("Double platform id found for %1").arg(id));
            return sets;
        }
        sets.m_platforms.push_back(
            {id, entry->attribute("nm"), entry->attribute("os"), entry->attribute("pv"), entry->attribute("stores")});
    }
    sets.m_valid = !sets.m_platforms.empty();
    return sets;
}

const PlatformTypeDef* PlatformSets::platformAt(int index) const {
    return index >= 0 && index < platformCount() ? &m_platforms[static_cast<std::size_t>(index)] : nullptr;
}

const PlatformTypeDef* PlatformSets::platformById(int id) const {
    // The pointer leads into `m_platforms` and lasts no longer than that list.
    const auto found = std::ranges::find(m_platforms, id, &PlatformTypeDef::id);
    return found != m_platforms.end() ? &*found : nullptr;
}

} // namespace tessarine
