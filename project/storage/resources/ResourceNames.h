#pragma once

// What the ids of resources and texts stand for.

#include "project/model/scans/PropertyWalk.h"
#include "project/storage/resources/ProjectResources.h"

namespace tessarine::level {

[[nodiscard]] QMap<int, FontResourceInfo> fontsByFontId(const ResourceBase& base);

/// Calls `visit` with each map, by id, of the records to which references of a kind lead.
template <typename Visit>
void visitRecords(const ProjectResources& resources, ReferenceKind kind, Visit visit) {
    switch (kind) {
    case ReferenceKind::Image:
        visit(resources.base.images);
        visit(resources.base.animations);
        return visit(resources.base.models);
    case ReferenceKind::Sound:
        return visit(resources.base.sounds);
    case ReferenceKind::Video:
        return visit(resources.base.videos);
    case ReferenceKind::Particles:
        return visit(resources.base.particles);
    case ReferenceKind::Config:
        return visit(resources.base.configs);
    case ReferenceKind::Font:
        return visit(fontsByFontId(resources.base));
    case ReferenceKind::Text:
        return visit(resources.texts.texts);
    default:
        return;
    }
}

/// Nothing when there is no such resource or text. A font is named by its font id.
[[nodiscard]] std::optional<QString> nameOf(const ProjectResources& resources, ReferenceKind kind, int id);

} // namespace tessarine::level
