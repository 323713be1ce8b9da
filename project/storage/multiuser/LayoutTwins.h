#pragma once

#include "project/storage/StorageContext.h"

namespace tessarine::level {

/// One layout's copy of a screen or scene.
template <typename Item>
struct Twin {
    const Layout* layout = nullptr;
    Item* item = nullptr;
};

/// The copies that the layouts of a shared project hold of one screen or scene, in memory. Which layout a user happens
/// to be in says nothing about where the latest work is, so each screen and scene has a lead that the others follow.
class LayoutTwins {
public:
    explicit LayoutTwins(StorageContext& context) : m_context(context) {}

    /// `Item` is `Screen` or `Scene`. That of the current layout comes first.
    template <typename Item>
    [[nodiscard]] std::vector<Twin<Item>> twinsOf(int id) const;
    /// The copy with changes that no file holds yet, else the one read from the newest file. Empty without any copy.
    template <typename Item>
    [[nodiscard]] Twin<Item> leadOf(int id) const;
    /// To be called when a file has been read into a copy that was like its own file before.
    template <typename Item>
    void noteNews(const Layout& layout, const Item& item, const CopyParts& former);

    /// Whether the copy has a file, and changes for the other layouts that are not in it.
    [[nodiscard]] bool isUnsaved(const Twin<Scene>& scene) const;
    [[nodiscard]] bool isUnsaved(const Twin<Screen>& screen) const;

    /// Gives the other copies the lead's synchronised objects. True when that has changed any.
    bool follow(const Twin<Scene>& lead);
    /// Gives every layout the screen with the lead's list of scenes. True when that has changed any.
    bool follow(const Twin<Screen>& lead);
    /// What a merge has given to more than one object of a layout, as far as this program has read it.
    [[nodiscard]] const QSet<int>& sharedIds();
    /// Gives ids of their own to the scene's objects that share one, also with those of other scenes, whose ids are
    /// `taken`. True when there were any.
    bool tellApart(int sceneId, const QSet<int>& taken);

private:
    /// Where files that were written together differ in what is new: git has merged the work of colleagues who had not
    /// all got each layout. Everybody's is in the first one. Empty where none differ.
    template <typename Item>
    [[nodiscard]] Twin<Item> leadOfMerge(const std::vector<Twin<Item>>& twins) const;

    StorageContext& m_context;
};

} // namespace tessarine::level
