#pragma once

#include "project/storage/StorageContext.h"

namespace tessarine::level {

/// What one layout has of a screen or scene.
template <typename Item>
struct Twin {
    const Layout* layout = nullptr;
    Item* item = nullptr;
};

/// The twins that the layouts of a shared project hold of one screen or scene, in memory. Each screen and scene has a
/// lead that the others follow: the first layout's, which every save writes first, and which a merge by git has put
/// everybody's work into, since a new layout comes last.
class LayoutTwins {
public:
    explicit LayoutTwins(StorageContext& context) : m_context(context) {}

    /// `Item` is `Screen` or `Scene`. In the order of the layouts.
    template <typename Item>
    [[nodiscard]] std::vector<Twin<Item>> twinsOf(int id) const;
    /// The twin with changes that no file holds yet, else the first that has a file. Empty without any twin.
    template <typename Item>
    [[nodiscard]] Twin<Item> leadOf(int id) const;

    /// Whether the twin has a file, and changes for the other layouts that are not in it.
    [[nodiscard]] bool isUnsaved(const Twin<Scene>& scene) const;
    [[nodiscard]] bool isUnsaved(const Twin<Screen>& screen) const;

    /// Gives the other twins the lead's synchronised objects. True when that has changed any.
    bool follow(const Twin<Scene>& lead);
    /// Gives every layout the screen with the lead's list of scenes. True when that has changed any.
    bool follow(const Twin<Screen>& lead);

private:
    StorageContext& m_context;
};

} // namespace tessarine::level
