#pragma once

#include "project/model/ProjectDocument.h"

namespace tessarine::level {

/// A row under an item. A row outside the item's list stands for the end.
struct TreePlace {
    QPointer<PropertyOwner> parent;
    int row = -1;
};

/// An item outside the project tree, with all that lies below it. Dropping it frees whatever it owns.
struct DetachedItem {
    /// A scene object, a scene or a folder.
    [[nodiscard]] static DetachedItem of(std::unique_ptr<PropertyOwner> item);
    [[nodiscard]] static DetachedItem of(DetachedScreen screen);
    /// A scene that the layout has already, for one more screen to show.
    [[nodiscard]] static DetachedItem link(Scene& scene);

    QPointer<PropertyOwner> item;
    std::unique_ptr<PropertyOwner> owned;
    /// The screen itself, or those of the folder.
    std::vector<DetachedScreen> screens;
};

/// The current layout seen as one tree of folders, screens, scenes and objects, and the three edits of that tree.
/// Each edit marks the project and is announced when it is complete. Nothing is recorded or written here.
class ProjectStructure : public QObject {
    Q_OBJECT

public:
    explicit ProjectStructure(ProjectDocument& document) : m_document(document) {}

    [[nodiscard]] ProjectDocument& document() const { return m_document; }
    [[nodiscard]] QList<PropertyOwner*> childrenOf(const PropertyOwner& parent) const;
    /// -1 for what is no child.
    [[nodiscard]] int rowOf(const PropertyOwner& item, const PropertyOwner& parent) const;
    /// Whether the kinds fit, no object would come to lie below itself, and no screen would show a scene twice.
    [[nodiscard]] bool canInsert(const PropertyOwner& item, const PropertyOwner& parent) const;
    [[nodiscard]] bool canMove(const PropertyOwner& item, const PropertyOwner& from, const PropertyOwner& to) const;

    /// Gives the item's row, and empties `item`. When refused, gives -1 and leaves `item` as it is.
    int insert(DetachedItem& item, const TreePlace& place);
    /// Empty for what is no child. A scene that other screens show stays in the layout.
    [[nodiscard]] DetachedItem take(PropertyOwner& item, PropertyOwner& parent);
    /// The row of `to` counts without the item. Gives the item's new row, or -1 when refused.
    int move(PropertyOwner& item, PropertyOwner& from, const TreePlace& to);

signals:
    void inserted(tessarine::level::PropertyOwner* item, const tessarine::level::TreePlace& place);
    void removed(tessarine::level::PropertyOwner* item, const tessarine::level::TreePlace& place);
    void moved(tessarine::level::PropertyOwner* item, const tessarine::level::TreePlace& from,
               const tessarine::level::TreePlace& to);

private:
    ProjectDocument& m_document;
};

} // namespace tessarine::level
