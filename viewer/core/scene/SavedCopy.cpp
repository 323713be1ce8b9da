#include "viewer/core/scene/SavedCopy.h"

#include "viewer/base/FileExists.h"
#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/core/scene/DesignMark.h"

#include "common/files/Paths.h"

namespace tessarine::viewer {

std::filesystem::path SavedCopy::path() const {
    return m_object.engine().host.userFolder() / formatText("obj_%d.xml", m_object.id());
}

void SavedCopy::restore() const {
    if (!isKept() || !fileExists(path()))
        return;
    GData copy;
    if (const LoadResult loaded = copy.load(path()); !loaded)
        logError("GObject::init cannot load %s: %s", pathToUtf8(path()).c_str(), loaded.error.c_str());
    else if (isOfSameDesign(copy, m_object.params()))
        m_object.params() = std::move(copy);
}

void SavedCopy::save() const {
    if (isKept())
        (void)m_object.params().save(path());
}

void SavedCopy::forget() const {
    if (std::error_code ignored; isKept())
        std::filesystem::remove(path(), ignored);
}

} // namespace tessarine::viewer
