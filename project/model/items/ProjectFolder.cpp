/*
 * Builds folders of the type "fld" and copies them; a copy gets its new id first, so that a
 * failure leaves nothing half made.
 */
#include "project/model/items/ProjectFolder.h"

namespace tessarine::level {

ProjectFolder::ProjectFolder(ModelContext& context, int id, const QString& name)
    : PropertyOwner(context, ItemKind::Folder, id, QStringLiteral("fld"), name) {}

std::unique_ptr<ProjectFolder> ProjectFolder::createCopy() const {
    const int copyId = context().createID();
    if (copyId < 0)
        return nullptr;
    auto copy = std::make_unique<ProjectFolder>(context(), copyId, getName());
    copy->setComment(getComment());
    return copy;
}

} // namespace tessarine::level
