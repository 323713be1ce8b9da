/*
 * Maps a fixed list of picture ids to number entries in one section of the project's settings
 * files. Reading and saving go through a short-lived IniFile, and ids[i] belongs to kKeys[i]
 * throughout.
 */
#include "project/settings/LoadingPictures.h"

#include "project/settings/IniFile.h"

namespace tessarine::level {
namespace {

constexpr const char* kSection = "Progress";

QString fileIn(const QString& projectFolder) {
    return projectFolder + "/app.icf";
}

LoadingPictures picturesIn(const IniFile& file) {
    LoadingPictures pictures;
    for (std::size_t i = 0; i < LoadingPictures::kKeys.size(); ++i)
        pictures.ids[i] = file.getInt(kSection, LoadingPictures::kKeys[i]);
    return pictures;
}

} // namespace

LoadingPictures LoadingPictures::read(const QString& projectFolder) {
    return picturesIn(IniFile(fileIn(projectFolder)));
}

QList<int> LoadingPictures::allIn(const QString& projectFolder) {
    QList<int> all;
    for (const QString& path : {fileIn(projectFolder), projectFolder + "/platform.icf"}) {
        for (const int id : picturesIn(IniFile(path)).ids) {
            // getInt gives -1 for a missing key, so 0 still counts as an id.
            if (id >= 0 && !all.contains(id))
                all << id;
        }
    }
    return all;
}

Status LoadingPictures::save(const QString& projectFolder) const {
    IniFile file(fileIn(projectFolder));
    for (std::size_t i = 0; i < kKeys.size(); ++i)
        file.setInt(kSection, kKeys[i], ids[i]);
    // Called here because the destructor of IniFile would only log a failure.
    return file.save();
}

} // namespace tessarine::level
