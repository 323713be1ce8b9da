/*
 * Fills a resource base from the XML of its file and answers lookups and edits on the filled maps.
 * Reading runs section by section: `entriesOf` finds the elements, `recordOf` turns each into a
 * record, and a local helper stores it or notes a doubled id. Records are added to what is there
 * already, so reading a second file merges it into the first. The font, pivot and pack methods
 * work on the maps alone and need no XML.
 */
#include "project/storage/resources/ResourceBase.h"

#include "project/model/Messages.h"

namespace tessarine::level {

namespace {

// A section that the file leaves out gives an empty list, so the callers need no check of their
// own.
std::vector<XmlElement*> entriesOf(const XmlElement& root, const QString& section, const QString& tag) {
    const XmlElement* list = root.child(section);
    return list ? list->children(tag) : std::vector<XmlElement*>();
}

template <typename Record>
Record recordOf(const XmlElement& element, const QString& platformTag) {
    Record record;
    // Decided at compile time: configs, fonts and particle effects have only the one-argument
    // `readXml`, so the platform tag is dropped for them.
    if constexpr (requires { record.readXml(element, platformTag); })
        record.readXml(element, platformTag);
    else
        record.readXml(element);
    return record;
}

} // namespace

QStringList ResourceBase::read(const XmlElement& root, const QString& platformTag) {
    QStringList problems;
    // Ids 5, 5 and 7 give two records and one message; the second record 5 is dropped, not merged.
    const auto add = [&](auto& records, int id, const auto& record, Message doubled) {
        if (records.contains(id))
            problems << message(doubled).arg(id);
        else
            records.insert(id, record);
    };
    const auto readSection = [&]<typename Record>(const char* section, const char* tag, QMap<int, Record>& records,
                                                  Message doubled) {
        for (const XmlElement* entry : entriesOf(root, section, tag))
            add(records, entry->intAttribute("id"), recordOf<Record>(*entry, platformTag), doubled);
    };

    // The higher counter stays, since ids up to it are taken: with 40 held and 25 in the file it
    // remains 40. `validExport` below is simply that of the file read last.
    maxIntId = std::max(maxIntId, root.intAttribute("max_int_id"));
    validExport = root.intAttribute("valid_export") == 1;
    for (const XmlElement* pack : entriesOf(root, "downloadables", "pack"))
        add(packs, pack->intAttribute("p"), PackInfo{pack->attribute("url"), pack->attribute("md5")},
            Message::DoublePackId);
    // Containers have no id, so nothing is checked here, and reading the same file twice would
    // list them twice.
    for (const XmlElement* container : entriesOf(root, "containers", "container"))
        containers << recordOf<ContainerInfo>(*container, platformTag);
    readSection("images", "img", images, Message::DoubleImageId);
    readSection("animations", "animation", animations, Message::DoubleAnimationId);
    readSection("sounds", "snd", sounds, Message::DoubleSoundId);
    readSection("videos", "video", videos, Message::DoubleVideoId);
    readSection("configs", "cfg", configs, Message::DoubleParticlesId);
    readSection("magicparticles", "mparticle", particles, Message::DoubleParticlesId);
    readSection("fonts", "fnt", fonts, Message::DoubleFontId);
    readSection("models", "mdl", models, Message::DoubleModelId);
    return problems;
}

QStringList ResourceBase::getFontsList() const {
    QStringList choices{"None=-1"};
    for (const FontResourceInfo& font : fonts)
        choices << font.name + '=' + QString::number(font.fntid);
    return choices;
}

// If two fonts share a font id, the higher resource id wins, because the map runs upwards and
// `insert` replaces.
QMap<int, int> ResourceBase::getFontIdMap() const {
    QMap<int, int> resourceIds;
    for (auto font = fonts.cbegin(); font != fonts.cend(); ++font)
        resourceIds.insert(font->fntid, font.key());
    return resourceIds;
}

void ResourceBase::alignImagePivot(int sourceImageId, int targetImageId) {
    // This also keeps `operator[]` below from inserting an empty record for an unknown id.
    if (!images.contains(sourceImageId) || !images.contains(targetImageId))
        return;
    const ImageResourceInfo source = images[sourceImageId];
    ImageResourceInfo& target = images[targetImageId];
    // The sum of c and p is the pivot in the untrimmed picture. A source with cx=10 and px=5 has
    // it at 15; a target with cx=8 then gets px=7.
    target.px = source.cx + source.px - target.cx;
    target.py = source.cy + source.py - target.cy;
}

void ResourceBase::setDownloadables(const QStringList& packIds, const QStringList& links) {
    packs.clear();
    for (int i = 0; i < packIds.size(); ++i) {
        // An id that is no number becomes 0, and a pack without a link at its index gets an empty
        // one. The md5 stays empty.
        if (const int id = packIds[i].toInt(); !packs.contains(id))
            packs.insert(id, {links.value(i), {}});
    }
}

} // namespace tessarine::level
