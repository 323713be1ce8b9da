#include "project/settings/LoadingPictures.h"

#include "project/settings/IniFile.h"

namespace tessarine::level {
namespace {

constexpr const char* kSection = "Progress";

QString fileIn(const QString& projectFolder) {
    return projectFolder + "/app.icf";
}

} // namespace

LoadingPictures LoadingPictures::read(const QString& projectFolder) {
    const IniFile file(fileIn(projectFolder));
    LoadingPictures pictures;
    for (std::size_t i = 0; i < kKeys.size(); ++i)
        pictures.ids[i] = file.getInt(kSection, kKeys[i]);
    return pictures;
}

Status LoadingPictures::save(const QString& projectFolder) const {
    IniFile file(fileIn(projectFolder));
    for (std::size_t i = 0; i < kKeys.size(); ++i)
        file.setInt(kSection, kKeys[i], ids[i]);
    return file.save();
}

} // namespace tessarine::level
