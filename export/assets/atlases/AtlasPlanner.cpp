/*
 * Decides for each selected resource whether it joins an atlas, stays single or is merely
 * reported. The ids start out open, and a rule claims those it wants, so the order of the rules is
 * their priority: containers, singles, scenes and screens, then numbered groups. What is still
 * open at the end is listed as unprocessed. Without a current layout the scene rules are skipped.
 * Besides making the plan, the container rule changes the exported records.
 */
#include "export/assets/atlases/AtlasPlanner.h"

#include "common/formats/PictureLimits.h"
#include "export/assets/selection/ResourceSelection.h"
#include "project/model/scans/PropertyWalk.h"

#include <algorithm>

namespace tessarine::exporting {

namespace {

// Group numbers of a resource: -1 leaves the choice to the scene rules, 0 keeps it single, and a
// number above 0 puts it together with the others of that number.
constexpr int kAutomaticGroup = -1;
constexpr int kNoAtlasGroup = 0;
// The largest page has exactly as many pixels as the largest picture: 8192 * 8192 = 67108864.
// Changing one limit alone stops the compilation.
static_assert(std::int64_t{kLargestPageSide} * kLargestPageSide == kMostPicturePixels);

/// Hands each selected resource to the first rule that claims it.
class AtlasPlanner {
public:
    explicit AtlasPlanner(ExportContext& context)
        : m_context(context), m_base(context.state.exported), m_ids(context.state.selection.images),
          m_layout(context.document.currentLayout()), m_open(m_ids.begin(), m_ids.end()) {}

    // Callable on a temporary only, since it uses up the open ids and moves the plan out: a
    // planner plans once.
    AtlasPlan plan() && {
        // The system image is never claimed this way, nor reported as unprocessed.
        m_open.remove(kSystemImageId);
        for (const int id : m_ids) {
            m_groups.insert(id, groupOf(id));
            if (isCarriedOver(id))
                m_open.remove(id);
        }
        for (const level::ContainerInfo& container : m_context.resources.base.containers)
            planContainer(container);
        // Has to run before planSingles(), which claims the shared ids found here, and before
        // planScenes(), which reads the lists per scene.
        if (m_layout)
            groupByScene();
        planSingles();
        if (m_layout)
            planScenes();
        planGroups();
        // Goes through m_ids and not m_open, whose order is not fixed, so that the report keeps
        // the order of the selection.
        std::ranges::copy_if(m_ids, std::back_inserter(m_plan.unprocessed),
                             [&](int id) { return m_open.contains(id); });
        return std::move(m_plan);
    }

private:
    /// True once for each resource.
    bool claim(int id) { return m_open.remove(id); }

    // Models and ids without a record count as automatic.
    [[nodiscard]] int groupOf(int id) const {
        if (const auto* image = level::findRecord(m_base.images, id))
            return image->tm;
        const auto* animation = level::findRecord(m_base.animations, id);
        return animation ? animation->tm : kAutomaticGroup;
    }

    // True if a table holds the id with a record that is not standalone. The test for presence
    // comes first, because the iterator of an absent id must not be dereferenced.
    [[nodiscard]] bool isCarriedOver(int id) const {
        const auto carried = [id](const auto& records) {
            return records.contains(id) && !records.constFind(id)->standalone;
        };
        return carried(m_base.images) || carried(m_base.animations) || carried(m_base.models);
    }

    [[nodiscard]] AtlasSet newSet(AtlasSet::Kind kind, int number) const {
        const ExportSettings& settings = m_context.settings;
        return {kind, QString::number(number), settings.textureSize, settings.textureQuality,
                settings.textureOptimization};
    }

    // Drops empty sets, so the callers may make one for each scene or screen without asking
    // whether anything joined it.
    void keep(AtlasSet set) {
        if (!set.ids.isEmpty())
            m_plan.sets.push_back(std::move(set));
    }

    // Takes a copy, because forced settings replace the container's own for this export and the
    // project must keep its values.
    void planContainer(level::ContainerInfo container) {
        if (m_context.settings.forceContainerSettings) {
            container.quality = m_context.settings.textureQuality;
            container.optimization = m_context.settings.textureOptimization;
        }
        QList<int> ids = applyContainer(container);
        // The test claims as it filters, so it must run once per id: a second claim of the same id
        // would fail. Ids that an earlier container took, or that were not open at all, drop out.
        ids.erase(std::remove_if(ids.begin(), ids.end(), [&](int id) { return !claim(id); }), ids.end());
        // A container size of 16384 becomes 8192, a smaller one stays.
        const int side = std::min(container.textureSize, kLargestPageSide);
        if (container.useTexture)
            keep({AtlasSet::Kind::Container, container.name, QSize(side, side), container.quality,
                  container.optimization, ids});
        else
            m_plan.looseContainers.emplace_back(container, ids);
    }

    /// Gives the resources that the container looks after.
    QList<int> applyContainer(const level::ContainerInfo& container) {
        // The slash keeps similar names apart: the container "ui" holds "ui/icons" but not
        // "ui2/icons".
        const auto holds = [prefix = QString(container.name + '/')](const level::BaseResourceInfo& record) {
            return record.dir.startsWith(prefix) || record.alternateDir.startsWith(prefix);
        };
        QList<int> ids;
        for (auto image = m_base.images.begin(); image != m_base.images.end(); ++image) {
            if (image.key() == kSystemImageId || !holds(*image))
                continue;
            // A container can make a picture dynamic, but never takes the flag away.
            image->dyn |= container.dynamic;
            if (image->dyn) {
                image->quality = container.quality;
                image->optimization = container.optimization;
            }
            // A packing container that is not dynamic leaves out images that are dynamic by
            // themselves. They have its quality settings already and stay open for the later
            // rules.
            if (!container.useTexture || container.dynamic || !image->dyn)
                ids << image.key();
        }
        for (auto animation = m_base.animations.begin(); animation != m_base.animations.end(); ++animation) {
            if (!holds(*animation))
                continue;
            for (level::ImageResourceInfo& frame : animation->frames)
                frame.dyn |= container.dynamic;
            animation->tm = container.useTexture ? kAutomaticGroup : kNoAtlasGroup;
            ids << animation.key();
        }
        for (auto model = m_base.models.begin(); model != m_base.models.end(); ++model) {
            if (!holds(*model))
                continue;
            model->texture.dyn |= container.dynamic;
            ids << model.key();
        }
        return ids;
    }

    /// The pictures of "options" objects are shown anywhere in the game, like those that several scenes use.
    void shareOptionsImages(const level::Scene& scene) {
        for (const auto& child : scene.childObjects()) {
            if (child->type() != "options")
                continue;
            level::walkOwnValues(*child, [&](const level::WalkedValue& walked) {
                if (level::referenceTypeOf(walked.def.code).kind != level::ReferenceKind::Image)
                    return;
                for (const int id : level::idListFromText(walked.value)) {
                    // Images with a group of their own keep it. An id that is not selected has no
                    // entry in m_groups, so value() gives 0 and it is passed over too.
                    if (m_groups.value(id) == kAutomaticGroup && !m_base.animations.contains(id))
                        m_shared.add(id);
                }
            });
        }
    }

    // Sorts automatic resources by the scenes that use them. One used by scene 4 alone goes to the
    // list of that scene, one used by scenes 4 and 7 becomes shared.
    void groupByScene() {
        QHash<int, QList<int>> scenesOfResource;
        for (const level::Scene* scene : m_layout->getScenes()) {
            shareOptionsImages(*scene);
            level::ResIds used;
            level::getResIds(*scene, used);
            for (const int id : used.images)
                scenesOfResource[id] << scene->id();
        }
        // The cursor of a screen belongs to none of its scenes.
        level::ResIds cursors;
        for (const level::Screen* screen : m_layout->getScreens())
            level::getResIds(*screen, cursors);
        for (const int id : cursors.images) {
            if (m_groups.value(id) == kAutomaticGroup)
                m_shared.add(id);
        }
        for (const int id : m_ids) {
            const QList<int> scenes = scenesOfResource.value(id);
            // A resource that no scene uses stays open here, and so ends up as unprocessed unless
            // it is shared.
            if (m_groups.value(id) != kAutomaticGroup || scenes.isEmpty() || m_shared.contains(id))
                continue;
            if (scenes.size() > 1)
                m_shared.add(id);
            else
                (m_base.animations.contains(id) ? m_sceneAnimations : m_sceneImages)[scenes.first()] << id;
        }
    }

    [[nodiscard]] bool isImageOrAnimation(int id) const {
        return m_base.images.contains(id) || m_base.animations.contains(id);
    }

    void planSingles() {
        for (const int id : m_shared) {
            // The kind is tested before the claim, since a claim cannot be taken back: a shared
            // model stays open.
            if (isImageOrAnimation(id) && claim(id))
                m_plan.singles << id;
        }
        for (const int id : m_ids) {
            if (m_groups.value(id) == kNoAtlasGroup && claim(id))
                m_plan.singles << id;
        }
    }

    void addScene(AtlasSet& set, int sceneId) {
        const bool shared = set.kind == AtlasSet::Kind::SharedScene;
        for (const int id : m_sceneImages.value(sceneId)) {
            const auto* image = level::findRecord(m_base.images, id);
            // The claim comes before the last test, so some ids are used up without joining the
            // set: a dynamic image of a scene that is not shared, and a model in a shared scene.
            // They keep their own files and are not reported as unprocessed.
            if ((image || shared) && claim(id) && image && (shared || !image->dyn))
                set.ids << id;
        }
        for (const int id : m_sceneAnimations.value(sceneId)) {
            if (claim(id))
                set.ids << id;
        }
    }

    // Scenes that are not shared fill the one set of their screen, while a shared scene has its
    // own. If a second screen shows the same shared scene, its ids are claimed already, and the
    // empty set is dropped.
    void planScenes() {
        std::vector<AtlasSet> screenSets;
        for (const level::Screen* screen : m_layout->getScreens()) {
            screenSets.push_back(newSet(AtlasSet::Kind::Screen, screen->id()));
            for (const level::Scene* scene : screen->getScenes()) {
                AtlasSet own = newSet(AtlasSet::Kind::SharedScene, scene->id());
                // For a scene that is not shared `own` stays empty, and keep() drops it.
                addScene(scene->isShared() ? own : screenSets.back(), scene->id());
                keep(std::move(own));
            }
        }
        // Added after the loop, so the plan lists shared scenes before screens.
        for (AtlasSet& set : screenSets)
            keep(std::move(set));
    }

    void planGroups() {
        level::IdList groups;
        QHash<int, QList<int>> members;
        for (const int id : m_ids) {
            // The group is tested first, so that ids outside numbered groups are not claimed. If
            // 10 and 12 have group 3, they form one set with the owner "3".
            if (const int group = m_groups.value(id); group > kNoAtlasGroup && claim(id)) {
                groups.add(group);
                members[group] << id;
            }
        }
        // Goes through the separate list because the hash has no fixed order.
        for (const int group : groups) {
            AtlasSet set = newSet(AtlasSet::Kind::Group, group);
            set.ids = members.value(group);
            keep(std::move(set));
        }
    }

    const ExportContext& m_context;
    level::ResourceBase& m_base;
    const level::IdList& m_ids;
    const level::Layout* m_layout;
    // Selected ids that no rule has taken yet. It is initialised from m_ids and so must be
    // declared after it.
    QSet<int> m_open;
    /// As the project has them, before any container changes the records.
    QHash<int, int> m_groups;
    // Ids used by several scenes, by a screen's cursor or by "options" objects. planSingles()
    // keeps the images and animations among them out of the atlases.
    level::IdList m_shared;
    QHash<int, QList<int>> m_sceneImages;
    QHash<int, QList<int>> m_sceneAnimations;
    AtlasPlan m_plan;
};

} // namespace

AtlasPlan planAtlases(ExportContext& context) {
    return AtlasPlanner(context).plan();
}

} // namespace tessarine::exporting
