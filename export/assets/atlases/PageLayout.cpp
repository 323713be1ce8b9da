/*
 * Packs frames in rounds until no resource that must stay on one page is spread over several. A
 * round packs the groups one after another and moves split resources out into a new group. If that
 * happened, its pages are dropped and the groups are packed again.
 */
#include "export/assets/atlases/PageLayout.h"

#include "common/files/qt/QtFiles.h"

#include <QHash>
#include <set>

namespace tessarine::exporting {

namespace {

using Group = std::vector<AtlasFrame>;

std::set<int> splitResources(const std::vector<AtlasPage>& pages, const QSet<int>& onePageIds) {
    QHash<int, int> pageOfResource;
    std::set<int> split;
    for (const AtlasPage& page : pages) {
        for (const AtlasFrame& frame : page.frames()) {
            if (!onePageIds.contains(frame.imageId))
                continue;
            // The default is the page at hand, so the first frame of a resource never counts as a
            // split.
            if (pageOfResource.value(frame.imageId, page.index()) != page.index())
                split.insert(frame.imageId);
            pageOfResource.insert(frame.imageId, page.index());
        }
    }
    return split;
}

/// At least one resource stays, so that every attempt has more groups than the one before and the attempts end.
Status moveOut(Group& group, std::set<int> ids, Group& target) {
    if (std::ranges::all_of(group, [&](const AtlasFrame& frame) { return ids.contains(frame.imageId); })) {
        // If 5 and 7 are the whole group and both are split, 5 stays and 7 leaves. If 5 is alone,
        // another page would not help, so it fails.
        if (ids.size() == 1)
            return failure(QString("The frames of the animation (id=%1) do not fit on one texture.\n%2")
                               .arg(*ids.begin())
                               .arg(group.front().path));
        ids.erase(ids.begin());
    }
    for (const int id : ids)
        std::ranges::copy_if(group, std::back_inserter(target),
                             [id](const auto& frame) { return frame.imageId == id; });
    std::erase_if(group, [&](const AtlasFrame& frame) { return ids.contains(frame.imageId); });
    return {};
}

} // namespace

Result<std::vector<AtlasPage>> layOutPages(const AtlasPacker& packer, Group frames, PackMode mode,
                                           const QSet<int>& onePageIds) {
    for (std::vector<Group> groups{std::move(frames)};;) {
        std::vector<AtlasPage> result;
        Group added;
        for (Group& group : groups) {
            // Page numbers go on across groups: after a group with pages 0 and 1 the next starts
            // at 2.
            std::vector<AtlasPage> pages = packer.pack(group, mode, static_cast<int>(result.size()));
            if (const std::set<int> split = splitResources(pages, onePageIds); split.empty())
                std::ranges::move(pages, std::back_inserter(result));
            else if (Status moved = moveOut(group, split, added); !moved)
                return moved.failure();
        }
        if (added.empty())
            return result;
        groups.push_back(std::move(added));
    }
}

} // namespace tessarine::exporting
