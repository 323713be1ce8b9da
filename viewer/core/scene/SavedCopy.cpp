#include "viewer/core/scene/SavedCopy.h"

#include "common/files/Entries.h"
#include "viewer/base/FileExists.h"
#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/SaveObstacle.h"
#include "viewer/core/scene/DesignMark.h"

#include "common/files/Paths.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

/// No element is replaced as a whole, since each belongs to an object.
void restoreElement(GData& element, GData saved, SavedCopy::Kind kind, bool isOfSameDesign) {
    const GDataGroup children = element.findGroup("obj");
    if (kind != SavedCopy::Kind::Own) {
        for (const GDataPtr& savedChild : saved.findGroup("obj")) {
            const auto child = std::ranges::find(children, savedChild->getStr("id"),
                                                 [](const GDataPtr& each) { return each->getStr("id"); });
            if (child != children.end())
                restoreElement(**child, std::move(*savedChild), SavedCopy::Kind::OwnAndChildren, isOfSameDesign);
        }
    }
    if (kind == SavedCopy::Kind::Children)
        return;
    if (!isOfSameDesign)
        return takeChanges(element, saved);
    saved.removeChildren("obj");
    for (const GDataPtr& child : children)
        saved.appendChild(child);
    element = std::move(saved);
}

} // namespace

bool SavedCopy::isKept() const {
    const ObjectTable& objects = m_object.engine().objects;
    // The id of a clone may be another clone's at the next start.
    return m_kind != Kind::None && objects.isSceneId(m_object.id()) && objects.at(m_object.id()) == &m_object;
}

std::filesystem::path SavedCopy::path() const {
    return m_object.engine().host.userFolder() / formatText("obj_%d.xml", m_object.id());
}

void SavedCopy::restore() const {
    if (!isKept() || !fileExists(path()))
        return;
    GData copy;
    const Result<std::string> text = SaveObstacle::read(m_object.engine(), path());
    if (const LoadResult loaded = text ? copy.loadFromString(*text) : LoadResult{text.reason(), {}}; !loaded)
        return logError("GObject::init cannot load %s: %s", pathToUtf8(path()).c_str(), loaded.error.c_str());
    // After an update of the game, only what the game has changed is taken over.
    const bool isSame = isOfSameDesign(copy, m_object.params());
    restoreElement(m_object.params(), std::move(copy), m_kind, isSame);
}

void SavedCopy::save() const {
    // Without a file an object begins as it was designed, which most still are. Each file costs a wait for the disk.
    if (!isKept() || SaveObstacle::keeps(m_object.engine(), path()) ||
        (!fileExists(path()) && isAsDesigned(m_object.params())))
        return;
    const auto* designs = m_object.engine().services.find<KeptDesigns>();
    if (const GDataPtr design = designs ? designs->of(m_object.id()) : nullptr)
        markChanges(m_object.params(), *design);
    (void)m_object.params().save(path());
}

void SavedCopy::forget() const {
    if (std::error_code ignored; isKept())
        removeEntry(path(), ignored);
}

} // namespace tessarine::viewer
