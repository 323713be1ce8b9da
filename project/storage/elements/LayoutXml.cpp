#include "project/storage/elements/LayoutXml.h"

#include "common/environment/Log.h"
#include "common/environment/LogLevels.h"
#include "project/storage/elements/ElementNames.h"

namespace tessarine::level {

namespace {

/// How one kind of profile is stored.
struct ProfileNames {
    const char* list;
    const char* entry;
    const char* value;
};
constexpr ProfileNames kPackNames{"packs", "pack", "p"};
constexpr ProfileNames kPreloadNames{"preload_profiles", "preload_profile", "nextscr"};

template <typename Profile, typename ToText>
void writeProfileList(XmlElement& parent, ProfileNames names, const QList<Profile>& profiles, ToText toText) {
    XmlElement& list = parent.ensureChild(names.list);
    list.removeChildren();
    for (const auto& [name, values] : profiles) {
        XmlElement& entry = list.append(names.entry);
        entry.setAttribute("name", name);
        for (auto value = values.cbegin(); value != values.cend(); ++value) {
            XmlElement& screen = entry.append(kScreenType);
            screen.setAttribute(xml::kId, value.key());
            screen.setAttribute(names.value, toText(*value));
        }
    }
}

template <typename Profile, typename FromText>
QList<Profile> readProfileList(const Layout& layout, const XmlElement& parent, ProfileNames names, FromText fromText) {
    QList<Profile> profiles;
    const XmlElement* list = parent.child(names.list);
    if (!list)
        return profiles;
    for (const XmlElement* entry : list->children(names.entry)) {
        profiles.append({entry->attribute("name"), {}});
        auto& [name, values] = profiles.last();
        for (const XmlElement* screen : entry->children(kScreenType)) {
            if (const int id = screen->intAttribute(xml::kId); layout.getScreenById(id))
                values.insert(id, fromText(screen->attribute(names.value)));
            else
                writeLog(kFailureLogLevel, QString("Can't find screen with id %1").arg(id));
        }
    }
    return profiles;
}

/// Ids and pack numbers are integers in the mirror.
void saveProfileElement(Saver& saver, const XmlElement& element) {
    saver.startElement(element.name());
    for (const auto& [name, value] : element.attributes()) {
        const bool isNumber = name == xml::kId || name == kPackNames.value;
        saver.writeAttribute(name, value, isNumber ? Saver::ValueKind::Integer : Saver::ValueKind::Text);
    }
    for (const auto& child : element.children())
        saveProfileElement(saver, *child);
    saver.endElement();
}

} // namespace

void saveLayoutElement(Saver& saver, const ProjectDocument& document, const Layout& layout, WriteOptions options) {
    ElementWriter writer(saver, std::move(options));
    saver.startElement("layout");
    saver.startElement("stages");
    for (const Scene* scene : layout.getScenes())
        writer.saveSceneElement(*scene);
    saver.endElement();

    saver.startElement("screens");
    for (Screen* screen : document.screensInTreeOrder(layout))
        writer.saveScreenElement(*screen);
    saver.endElement();

    saver.startElement("cursors");
    saver.writeAttribute(xml::kIds, writer.cursorIds().join(','));
    saver.endElement();

    XmlElement profiles("layout");
    writeProfiles(layout, profiles);
    for (const auto& list : profiles.children())
        saveProfileElement(saver, *list);
    for (const auto& unknown : layout.unknownXml().children)
        saver.writeElement(*unknown);
    saver.endElement();
}

void writeProfiles(const Layout& layout, XmlElement& parent) {
    writeProfileList(parent, kPackNames, layout.getPackProfiles(), [](int pack) { return QString::number(pack); });
    writeProfileList(parent, kPreloadNames, layout.getPreloadProfiles(), intListToString);
}

void readProfiles(Layout& layout, const XmlElement& parent) {
    layout.setPackProfiles(
        readProfileList<PackProfile>(layout, parent, kPackNames, [](const QString& pack) { return pack.toInt(); }));
    layout.setPreloadProfiles(readProfileList<PreloadProfile>(layout, parent, kPreloadNames, idListFromText));
}

void keepUnknownChildren(Layout& layout, const XmlElement& parent) {
    const QStringList known{"stages", "screens", "cursors", kPackNames.list, kPreloadNames.list};
    UnknownXml unknown = layout.unknownXml();
    for (const auto& child : parent.children()) {
        if (!known.contains(child->name()))
            unknown.children.push_back(child->clone());
    }
    layout.setUnknownXml(std::move(unknown));
}

} // namespace tessarine::level
