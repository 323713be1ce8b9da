#pragma once

#include "viewer/media/images/AtlasLoader.h"
#include "viewer/media/images/ClipTable.h"

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace tessarine::viewer {

/// Decides which atlases are in memory. A static one stays while a loaded screen needs any of its frames; dynamic ones
/// come when they are drawn and share a budget, in which the one drawn longest ago makes room. Only a budget that the
/// game sets keeps a picture out.
class AtlasResidency {
public:
    static constexpr int kDefaultBudget = 24 * 1024 * 1024;

    AtlasResidency(GRes& res, IGRender& render, ClipTable& clips, AtlasLoader& loader, std::optional<int> budget)
        : m_res(res), m_render(render), m_clips(clips), m_loader(loader), m_budget(budget.value_or(kDefaultBudget)),
          m_isLimit(budget.has_value()) {}

    void loadResources(std::span<const int> videoClips, std::span<const int> ramClips);
    void unloadResources(std::span<const int> videoClips, std::span<const int> ramClips);
    /// For whatever is about to be drawn: whether its atlas is in video memory. Asks for a dynamic one that is not.
    [[nodiscard]] bool drawable(Atlas& atlas, int clip, int image);
    /// Gives back the budget of the dynamic atlases that are neither loaded nor queued.
    void refundDropped();
    /// Takes an atlas out of memory and out of the queue.
    void release(Atlas& atlas);
    [[nodiscard]] bool holdsDynamicAtlases() const { return !m_charges.empty(); }
    [[nodiscard]] std::string report() const;

private:
    enum class Memory { Video, Ram };
    struct Charge {
        Atlas* atlas;
        std::int64_t bytes;
    };

    void requestTexture(Atlas& atlas, int clip, int image);
    void addUse(int clipId, Memory memory);
    /// How many atlases that released.
    int removeUse(int clipId, Memory memory);
    void releaseUnused(int clipId, ImageFrame& frame);
    [[nodiscard]] bool unloadSpace(std::int64_t bytes);
    [[nodiscard]] std::int64_t used() const;
    [[nodiscard]] std::vector<const Atlas*> atlasesInVram(bool dynamic) const;
    [[nodiscard]] std::string reportAtlases(bool dynamic) const;

    GRes& m_res;
    IGRender& m_render;
    ClipTable& m_clips;
    AtlasLoader& m_loader;
    int m_budget;
    bool m_isLimit;
    std::vector<Charge> m_charges;
};

} // namespace tessarine::viewer
