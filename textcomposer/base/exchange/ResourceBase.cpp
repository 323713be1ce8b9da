/*
 * Reads the image list of a resource base, arranges it as a tree of folders that can be ticked,
 * and makes a text record for each chosen image. Frames go from readFrames to resourceTree, and
 * the ticked tree goes to fillFromResources or addTextRecords. The number of an image is what ties
 * a record to it, and commonImages finds the numbers that two bases share.
 */
#include "textcomposer/base/exchange/ResourceBase.h"

#include "common/files/LinkGuard.h"
#include "common/files/qt/QtFiles.h"
#include "textcomposer/base/storage/TextsReader.h"

#include <QFileInfo>

#include <algorithm>

namespace tessarine::texts {

namespace {

void addImageRecord(TTextsFile& base, TTextDirectory& folder, const TFrame& image, bool attach) {
    TTextRecord& record = base.addTextRecord(image.name, folder);
    record.setText(kEnglish, Word, image.name, base.now());
    if (attach)
        record.addResource(image.id);
}

// An unticked folder adds nothing itself, but its name stays in the path. With only "icons" ticked
// inside "ui", the images go to "/ui/icons".
void fillFolder(TTextsFile& base, const ResourceFolder& source, const QString& path) {
    if (source.checked) {
        TTextDirectory& folder = base.folderByPath(base.rootFolder(), path);
        for (const TFrame& image : source.images) {
            if (!image.name.contains('+'))
                addImageRecord(base, folder, image, true);
        }
    }
    for (const ResourceFolder& inner : source.folders)
        fillFolder(base, inner, path + '/' + inner.name);
}

} // namespace

QString TFrame::filePath() const {
    // The two parts are joined as they are, so `dir` has to bring its own slash at the end.
    return containedPath(baseFolder, dir + fileName).value_or(QString());
}

std::optional<std::vector<TFrame>> readFrames(const QString& path, Prompts& prompts) {
    // The texts may be a stranger's, and name a base anywhere.
    confineNamedFolder(toPath(QFileInfo(path).absolutePath()));
    const std::unique_ptr<XmlElement> root = readXmlOrWarn(path, prompts);
    if (!root)
        return std::nullopt;
    const QString folder = QFileInfo(path).absolutePath();
    std::vector<TFrame> frames;
    for (const XmlElement* image : root->ensureChild("images").children("img")) {
        const auto number = [image](const char* name) { return image->intAttribute(name); };
        // The values follow the order of the fields in TFrame, so a field added in between must be
        // added here too.
        frames.push_back({number("id"),
                          image->attribute("nm"),
                          folder,
                          image->attribute("dir"),
                          image->attribute("src"),
                          {number("cw"), number("ch")}});
    }
    return frames;
}

QSet<int> commonImages(const QString& path, const QString& otherPath, Prompts& prompts) {
    // Checked first, so that a missing file does not lead to the warning of readFrames.
    if (!isStored(path) || !isStored(otherPath))
        return {};
    QHash<int, QString> names;
    for (const TFrame& image : readFrames(path, prompts).value_or(std::vector<TFrame>()))
        names.insert(image.id, image.dir + image.name);
    QSet<int> common;
    for (const TFrame& image : readFrames(otherPath, prompts).value_or(std::vector<TFrame>())) {
        // The number alone proves nothing: folder and name must agree too. Image 7 is common if
        // both bases have it as "ui/ok", but not if one has "ui/no" there.
        if (names.value(image.id) == image.dir + image.name)
            common << image.id;
    }
    return common;
}

ResourceFolder resourceTree(const std::vector<TFrame>& frames) {
    ResourceFolder root{"root"};
    for (const TFrame& frame : frames) {
        ResourceFolder* folder = &root;
        // A `dir` of "ui/icons/" splits into "ui", "icons" and an empty name, which ends the walk.
        // An empty `dir` leaves the image at the root. The limit also bounds the recursion of the
        // functions that walk the tree.
        for (const QString& name : frame.dir.split('/').mid(0, kDeepestPath)) {
            if (name.isEmpty())
                break;
            const auto found = std::ranges::find(folder->folders, name, &ResourceFolder::name);
            folder = found != folder->folders.end() ? &*found : &folder->folders.emplace_back(ResourceFolder{name});
        }
        folder->images.push_back(frame);
    }
    return root;
}

void fillFromResources(TTextsFile& base, const ResourceFolder& root) {
    const TTreeModel::Batch batch(base.model());
    fillFolder(base, root, {});
}

void addTextRecords(TTextsFile& base, TTextDirectory& target, const ResourceFolder& root, bool attachImages) {
    const TTreeModel::Batch batch(base.model());
    // An unticked folder is passed over, and ticked ones inside it go straight into `target`. With
    // only "icons" ticked inside "ui", "icons" is added without "ui", unlike in fillFolder.
    TTextDirectory& folder = root.checked ? base.addDirectory(root.name, target) : target;
    if (root.checked) {
        for (const TFrame& image : root.images)
            addImageRecord(base, folder, image, attachImages);
    }
    // Each level opens a batch of its own inside that of its caller, so batches must be able to
    // nest.
    for (const ResourceFolder& inner : root.folders)
        addTextRecords(base, folder, inner, attachImages);
}

} // namespace tessarine::texts
