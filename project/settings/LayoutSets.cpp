/*
 * Loads three lists of definitions from one XML file and reports the first id that stands twice.
 * load opens the document and passes each list to readKind, whose false result ends the reading;
 * what was filled so far stays in the returned object, and isValid tells whether it is complete.
 */
#include "project/settings/LayoutSets.h"

#include "common/environment/XmlDocuments.h"

#include <algorithm>

namespace tessarine::level {

namespace {

/// False when an id stands twice.
template <typename Def>
bool readKind(const XmlElement& root, const QString& tag, const QString& duplicateText, std::vector<Def>& defs,
              Prompts& prompts) {
    // The list element has the plural of the tag, such as "layout_types" around "layout_type". Its
    // absence is not reported here; load notices it by the empty vector.
    const XmlElement* list = root.child(tag + 's');
    if (!list)
        return true;
    for (const XmlElement* entry : list->children(tag)) {
        Def def{entry->intAttribute("id"), entry->attribute("nm")};
        if constexpr (std::is_same_v<Def, LayoutTypeDef>) {
            def.w = entry->attribute("w").toFloat();
            def.h = entry->attribute("h").toFloat();
        }
        if (std::ranges::count(defs, def.id, &Def::id) > 0) {
            prompts.warn(QObject::tr("Error"), QObject::tr("Layout manager.") + '\n' + duplicateText.arg(def.id));
            return false;
        }
        defs.push_back(def);
    }
    return true;
}

} // namespace

LayoutSets LayoutSets::load(const QString& systemFolder, Prompts& prompts, const QString& buildSuffix) {
    LayoutSets sets;
    const QString path = preferSuffixedFile(systemFolder + "Layout.sets", buildSuffix);
    const auto root = checkFileExists(path, prompts) ? openXmlDocument(path, prompts) : nullptr;
    const auto read = [&](const QString& tag, const QString& duplicateText, auto& defs) {
        return readKind(*root, tag, duplicateText, defs, prompts);
    };
    // The order counts: root is tested before read dereferences it, and a list that fails keeps
    // the later ones from being read.
    sets.m_valid =
        root && read("layout_type", QObject::tr("Double layout id found for %1"), sets.m_layoutTypes) &&
        read("market_type", QObject::tr("Double market id found for %1"), sets.m_marketTypes) &&
        read("distribution_type", QObject::tr("Double distribution id found for %1"), sets.m_distributionTypes) &&
        !sets.m_layoutTypes.empty() && !sets.m_marketTypes.empty() && !sets.m_distributionTypes.empty();
    return sets;
}

} // namespace tessarine::level
