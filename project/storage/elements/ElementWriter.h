#pragma once

#include "project/model/items/Layout.h"
#include "project/objects/LinkNotes.h"
#include "project/storage/elements/ScreenResources.h"
#include "project/storage/elements/XmlSaver.h"

#include <optional>

namespace tessarine::level {

struct WriteOptions {
    /// Leaves out what is for the editor only, and numbers each script's commands so that JSON keeps their order.
    bool forExport = false;
    /// For an export: the numbers of the files of each image and animation.
    QMap<int, QList<int>> resourceFileIds;
    /// Given to all who write the same state of a layout.
    std::shared_ptr<ScreenResources> screenResources = std::make_shared<ScreenResources>();
};

/// Writes items as the elements that `ElementReader` reads.
class ElementWriter {
public:
    explicit ElementWriter(Saver& saver, WriteOptions options = {}) : m_saver(saver), m_options(std::move(options)) {}

    void saveObjectElement(const SceneObject& object);
    void saveSceneElement(const Scene& scene, const QString& tag = kSceneType);
    /// Also brings the screen's preload lists up to date.
    void saveScreenElement(Screen& screen, const QString& tag = kScreenType);

private:
    /// The pairs of a list from `begin` up to `end`.
    struct Span {
        const PropertyList& pairs;
        int begin;
        int end;
    };

    void saveSceneObject(const SceneObject& object, const QString& tag);
    void saveState(const PropertyOwner& state);
    template <typename Item>
    void saveBirthmark(const Item& item);
    void saveMainList(const PropertyOwner& item);
    void saveValue(const Property& pair, const PropertyDef* def);
    /// For the element whose values have just been written.
    void saveLinkNote();
    void saveCommentAndBlocks(const PropertyOwner& item);
    void saveBlocks(Span span, const PropertyDefList& definitions, bool numbered);
    void saveBlockValues(Span span, const PropertyDefList& definitions);
    void saveUnknownChildren(const PropertyOwner& item);
    void saveResourceLists(Screen& screen);

    Saver& m_saver;
    WriteOptions m_options;
    LinkNotes m_links;
};

/// The whole text of a split project's file for the item.
[[nodiscard]] QByteArray splitFileText(const Scene& scene, const WriteOptions& options = {});
[[nodiscard]] QByteArray splitFileText(Screen& screen, const WriteOptions& options = {});

} // namespace tessarine::level
