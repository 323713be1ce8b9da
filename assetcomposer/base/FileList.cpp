/*
 * Builds the "files" element anew from the resource sections, with an entry of folder, name and id
 * for each file, and writes the same id into the element that owns the file. One counter runs
 * through all lists, so the ids follow the order of the calls: images, animation frames and model
 * textures, then hit masks, then the remaining sections. The builder keeps references into the
 * document, so the "files" element has to stay in place while it works.
 */
#include "assetcomposer/base/FileList.h"

#include "assetcomposer/base/XmlDocument.h"
#include "common/files/qt/QtFiles.h"

#include <QSet>

namespace tessarine::assets {

namespace {

/// Writes the entries of one file list and counts their ids.
class FileListBuilder {
public:
    FileListBuilder(XmlElement& files, QSet<QString> dynamicContainers)
        : m_files(files), m_atlases(files.append("atlases")), m_dynamicContainers(std::move(dynamicContainers)) {}

    [[nodiscard]] int nextId() const { return m_nextId; }

    void addPicture(XmlElement& picture) { addPicture(picture, picture.attribute("dir")); }

    void addPicture(XmlElement& picture, const QString& dir) {
        // The id is written before addEntry, which gives the same number to the entry and then
        // counts on. The other two methods that add entries keep this order, too.
        picture.setAttribute("fid", m_nextId);
        XmlElement& entry = addEntry(m_atlases, QStringLiteral("atl"), dir, picture.attribute("src"));

        bool dynamic = picture.hasAttribute("dyn") || picture.hasAttribute("dynCont");
        // Only the first folder of the path decides: a picture in "ui/buttons/" belongs to the
        // container "ui".
        if (!dynamic && !m_dynamicContainers.isEmpty() && m_dynamicContainers.contains(dir.section('/', 0, 0))) {
            picture.setAttribute("dynCont", 1);
            dynamic = true;
        }
        if (dynamic)
            describeDynamic(entry, picture);
    }

    void addHitMasks(const XmlElement::Children& images) {
        XmlElement& list = m_files.append("hitmasks");
        for (const auto& image : images) {
            // An image without a mask loses the id of an earlier run, which could by now belong to
            // another file.
            if (image->attribute("hasmask") != "1") {
                image->removeAttribute("hid");
                continue;
            }
            image->setAttribute("hid", m_nextId);
            // The mask is listed in the folder of its picture, under the same name with another
            // suffix: "hero.msk" for "hero.png".
            addEntry(list, "msk", image->attribute("dir"), replaceSuffix(image->attribute("src"), "msk"));
        }
    }

    void addFiles(const XmlElement& resources, const QString& section, const QString& entryName) {
        XmlElement& list = m_files.append(section);
        for (const auto& element : elementsOf(resources, section)) {
            element->setAttribute("fid", m_nextId);
            addEntry(list, entryName, element->attribute("dir"), element->attribute("src"))
                .setAttribute("id", element->attribute("id"));
        }
    }

private:
    XmlElement& addEntry(XmlElement& list, const QString& entryName, const QString& dir, const QString& fileName) {
        XmlElement& entry = list.append(entryName);
        entry.setAttribute(QStringLiteral("dir"), dir);
        entry.setAttribute(QStringLiteral("nm"), fileName);
        entry.setAttribute(QStringLiteral("fid"), m_nextId++);
        return entry;
    }

    static void describeDynamic(XmlElement& entry, const XmlElement& picture) {
        // "bs" counts for both sides: with 2 there and a "cw" of 60, the width is 64. The sum is
        // made in 64 bits, so large numbers from the document do not overflow.
        const qint64 borders = qint64{2} * picture.intAttribute("bs");
        const QString width = QString::number(borders + picture.intAttribute("cw"));
        const QString height = QString::number(borders + picture.intAttribute("ch"));
        entry.setAttribute("dyn", 1);
        entry.setAttribute("rw", width);
        entry.setAttribute("rh", height);
        entry.setAttribute("vw", width);
        entry.setAttribute("vh", height);
    }

    XmlElement& m_files;
    XmlElement& m_atlases;
    QSet<QString> m_dynamicContainers;
    int m_nextId = 1;
};

QSet<QString> dynamicContainers(const XmlElement& resources) {
    QSet<QString> names;
    for (const auto& container : elementsOf(resources, "containers")) {
        // The attribute's presence decides, whatever its value.
        if (container->hasAttribute("dyn"))
            names << container->attribute("nm");
    }
    return names;
}

} // namespace

std::vector<ModelTexture> buildFileList(XmlElement& resources, bool applyContainers) {
    // Without this, a repeated call would leave the old list beside the new one.
    resources.removeChildren("files");
    FileListBuilder list(resources.append("files"), applyContainers ? dynamicContainers(resources) : QSet<QString>());

    for (const auto& image : elementsOf(resources, "images"))
        list.addPicture(*image);
    for (const auto& animation : elementsOf(resources, "animations")) {
        // What a frame says of its folder may have been written by hand, or by a program that names this one.
        const QString dir = animation->attribute("dir") + animation->attribute("nm") + '/';
        // `dir` is joined with no slash between folder and name, so the folder has to end with
        // one: "units/" and "run" give "units/run/".
        for (const auto& frame : animation->children())
            list.addPicture(*frame, dir);
    }
    std::vector<ModelTexture> textures;
    for (const auto& model : elementsOf(resources, "models")) {
        for (const auto& texture : model->children()) {
            // The id is read before addPicture uses it up. Afterwards nextId() would already be
            // that of the next file.
            textures.push_back({model->intAttribute("id"), list.nextId()});
            list.addPicture(*texture);
        }
    }
    list.addHitMasks(elementsOf(resources, "images"));
    for (const auto& [section, entryName] :
         {std::pair{"sounds", "snd"}, {"videos", "video"}, {"fonts", "fnt"}, {"configs", "cfg"}})
        list.addFiles(resources, section, entryName);

    // One more than the highest id given, and 1 when there are no files.
    resources.setAttribute("max_int_fid", list.nextId());
    return textures;
}

} // namespace tessarine::assets
