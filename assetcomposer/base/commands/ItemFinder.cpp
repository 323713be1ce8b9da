/*
 * Walks the resource tree with each item before its children, and finds the next item that fits a
 * search. `findItem` chooses where to begin and then steps with `nextItem` until `matches` agrees
 * or the tree ends; it does not start over at the other end. The project is the root of the walk
 * but never a result.
 */
#include "assetcomposer/base/commands/ItemFinder.h"

#include "assetcomposer/base/resources/TAnimationResource.h"

namespace tessarine::assets {

namespace {

TTreeItem* lastDescendant(TTreeItem* item) {
    while (item->childCount() > 0)
        item = item->child(item->childCount() - 1);
    return item;
}

bool nameMatches(const QString& name, const TFindParams& params, Qt::CaseSensitivity sensitivity) {
    switch (params.match) {
    case TFindParams::Match::Contains:
        return name.contains(params.text, sensitivity);
    case TFindParams::Match::EndsWith:
        return name.endsWith(params.text, sensitivity);
    case TFindParams::Match::Equals:
        return name.compare(params.text, sensitivity) == 0;
    case TFindParams::Match::StartsWith:
        break;
    }
    return name.startsWith(params.text, sensitivity);
}

// An animation has one name for each frame. Types without a branch here yield none, so a search by
// file name never finds them.
QStringList searchedFileNames(const TTreeItem& item) {
    QStringList names;
    if (const auto* animation = dynamic_cast<const TAnimationResource*>(&item)) {
        for (int index = 0; index < animation->frameCount(); ++index)
            names << animation->frame(index)->src;
    } else if (item.type() == ItemType::Image || item.type() == ItemType::Sound || item.type() == ItemType::Video) {
        names << static_cast<const TBaseResource&>(item).fileName();
    }
    return names;
}

bool matches(const TTreeItem& item, const TFindParams& params) {
    const Qt::CaseSensitivity sensitivity = params.caseSensitive ? Qt::CaseSensitive : Qt::CaseInsensitive;
    if (params.mode == TFindParams::Mode::Name)
        return nameMatches(item.name(), params, sensitivity);
    if (params.mode == TFindParams::Mode::FileName)
        return searchedFileNames(item).contains(params.text, sensitivity);
    bool isNumber = false;
    const int id = params.text.toInt(&isNumber);
    const auto* resource = dynamic_cast<const TBaseResource*>(&item);
    // Text that is not wholly a number, such as "12a", matches nothing.
    return isNumber && resource && resource->id() == id;
}

} // namespace

TTreeItem* nextItem(const TTreeItem& item, bool forward) {
    if (!item.parent())
        return nullptr;
    if (!forward) {
        // Relies on `child` giving null for row -1. If A holds A1 and A2, and B follows A, the
        // step back from B leads to A2, not to A.
        if (TTreeItem* previous = item.parent()->child(item.row() - 1))
            return lastDescendant(previous);
        return item.parent()->parent() ? item.parent() : nullptr;
    }
    if (item.childCount() > 0)
        return item.child(0);
    // Climbs until some ancestor has a next sibling: from A2, the last child of A, it goes up to A
    // and on to B.
    for (const TTreeItem* done = &item; done->parent(); done = done->parent()) {
        if (TTreeItem* sibling = done->parent()->child(done->row() + 1))
            return sibling;
    }
    return nullptr;
}

TTreeItem* findItem(TProject& project, const TFindParams& params, const TTreeItem* current) {
    if (project.childCount() == 0)
        return nullptr;
    TTreeItem* item = params.start;
    // An upward search of the whole tree begins at its very last item, however deep that lies.
    if (!item)
        item = params.down ? project.child(0) : lastDescendant(&project);
    if (params.start || item == current)
        item = nextItem(*item, params.down);
    while (item && !matches(*item, params))
        item = nextItem(*item, params.down);
    return item;
}

} // namespace tessarine::assets
