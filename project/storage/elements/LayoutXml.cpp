/*
 * Writes a whole layout as XML or as its JSON mirror, and moves pack and preload profiles between
 * the layout and their elements. Both formats share one routine, which first collects the parts as
 * tagged functions and then runs them, in file order for XML and sorted by tag for JSON. Profiles
 * are built as an element tree first, so the same code serves any parent element. Children of
 * unknown tags are kept in the layout when read and written back as further parts.
 */
#include "project/storage/elements/LayoutXml.h"

#include "common/environment/Log.h"
#include "common/environment/LogLevels.h"
#include "project/storage/elements/ElementNames.h"
#include "project/storage/elements/JsonSaver.h"

#include <algorithm>

namespace tessarine::level {

namespace {

/// How one kind of profile is stored.
struct ProfileNames {
    const char* list;
    const char* entry;
    // The attribute of a screen's element that carries its value: for packs, screen 7 in pack 2
    // gets the id 7 and p 2.
    const char* value;
};
constexpr ProfileNames kPackNames{"packs", "pack", "p"};
constexpr ProfileNames kPreloadNames{"preload_profiles", "preload_profile", "nextscr"};

template <typename Profile, typename ToText>
void writeProfileList(XmlElement& parent, ProfileNames names, const QList<Profile>& profiles, ToText toText) {
    XmlElement& list = parent.ensureChild(names.list);
    // Entries from an earlier write are dropped, so writing twice into the same parent does not
    // double the profiles.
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

// Needs the layout's screens to be there already: a value for a screen that the layout lacks is
// logged and dropped, while the rest of its profile is kept. Without the list element the result
// is empty.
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
        // Of the attributes that `writeProfileList` sets, the name and the preload ids stay text.
        const bool isNumber = name == xml::kId || name == kPackNames.value;
        saver.writeAttribute(name, value, isNumber ? Saver::ValueKind::Integer : Saver::ValueKind::Text);
    }
    for (const auto& child : element.children())
        saveProfileElement(saver, *child);
    saver.endElement();
}

// The function runs later than it is made and refers to locals of `saveLayoutElement`, so a part
// must not outlive that call.
struct LayoutPart {
    QString tag;
    std::function<void()> save;
};
// `JsonSaver` opens a new array whenever the tag changes. Unknown children tagged x, y, x would
// open "_x" twice in file order; sorting brings them together.
enum class PartOrder { OfTheFile, ByTag };

void saveLayoutElement(Saver& saver, PartOrder order, const ProjectDocument& document, const Layout& layout,
                       const WriteOptions& options) {
    ElementWriter writer(saver, options);
    const QList<Screen*> screens = document.screensInTreeOrder(layout);
    // Holds the profile elements that the parts below refer to, so it has to stay alive until the
    // last part is saved.
    XmlElement profiles("layout");
    writeProfiles(layout, profiles);

    std::vector<LayoutPart> parts;
    parts.push_back({"stages", [&] {
                         saver.startList("stages");
                         for (const Scene* scene : layout.getScenes())
                             writer.saveSceneElement(*scene);
                         saver.endElement();
                     }});
    parts.push_back({"screens", [&] {
                         saver.startList("screens");
                         for (Screen* screen : screens)
                             writer.saveScreenElement(*screen);
                         saver.endElement();
                     }});
    parts.push_back({"cursors", [&] {
                         saver.startElement("cursors");
                         // Worked out when the part runs, which is after the screens in file order
                         // but before them when sorted by tag.
                         saver.writeAttribute(xml::kIds, options.screenResources->cursorImages(layout, screens));
                         saver.endElement();
                     }});
    for (const auto& list : profiles.children())
        parts.push_back({list->name(), [&] { saveProfileElement(saver, *list); }});
    for (const auto& unknown : layout.unknownXml().children)
        parts.push_back({unknown->name(), [&] { saver.writeElement(*unknown); }});
    // Sorted, the known parts run as cursors, packs, preload_profiles, screens, stages. The sort
    // is stable so that unknown children with the same tag keep their order. No part may therefore
    // depend on another having been written before it.
    if (order == PartOrder::ByTag)
        std::ranges::stable_sort(parts, {}, &LayoutPart::tag);

    // The layout is a list rather than an element, so that its parts are passed on as they are
    // written and not gathered whole in memory.
    saver.startList("layout");
    for (const LayoutPart& part : parts)
        part.save();
    saver.endElement();
}

} // namespace

void saveLayoutXml(const TextSink& sink, const ProjectDocument& document, const Layout& layout,
                   const WriteOptions& options) {
    XmlSaver saver(sink);
    saveLayoutElement(saver, PartOrder::OfTheFile, document, layout, options);
}

void saveLayoutJson(const TextSink& sink, const ProjectDocument& document, const Layout& layout,
                    const WriteOptions& options) {
    JsonSaver saver(sink);
    saveLayoutElement(saver, PartOrder::ByTag, document, layout, options);
}

void writeProfiles(const Layout& layout, XmlElement& parent) {
    writeProfileList(parent, kPackNames, layout.getPackProfiles(), [](int pack) { return QString::number(pack); });
    writeProfileList(parent, kPreloadNames, layout.getPreloadProfiles(), intListToString);
}

// Replaces both kinds of profile, so a parent without the lists leaves the layout with none. Call
// it once the screens are in the layout.
void readProfiles(Layout& layout, const XmlElement& parent) {
    layout.setPackProfiles(
        readProfileList<PackProfile>(layout, parent, kPackNames, [](const QString& pack) { return pack.toInt(); }));
    layout.setPreloadProfiles(readProfileList<PreloadProfile>(layout, parent, kPreloadNames, idListFromText));
}

void keepUnknownChildren(Layout& layout, const XmlElement& parent) {
    // Has to name every tag that `saveLayoutElement` writes by itself. One that is missing here
    // would be kept as unknown too, and the next save would write it twice.
    const QStringList known{"stages", "screens", "cursors", kPackNames.list, kPreloadNames.list};
    // Starts from what the layout already keeps and adds to it, so a second call with the same
    // parent would store its unknown children again. They are cloned because the parent keeps its
    // own.
    UnknownXml unknown = layout.unknownXml();
    for (const auto& child : parent.children()) {
        if (!known.contains(child->name()))
            unknown.children.push_back(child->clone());
    }
    layout.setUnknownXml(std::move(unknown));
}

} // namespace tessarine::level
