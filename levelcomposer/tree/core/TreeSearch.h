#pragma once

// Walks over the rows of the project tree.

#include "levelcomposer/tree/core/TreeRows.h"
#include "project/storage/resources/ResourceBase.h"

#include <functional>

namespace tessarine::level {

enum class SearchMode {
    NamePrefix = 0,
    Id = 1,
    Unchecked = 2,
    /// The modes from here on look at the objects whose type is `text`, or at all for `kAllTypes`.
    SetValue = 3,
    ReplaceValue = 4,
    /// Matches nothing, and appends each value to `value` after a ";".
    CollectValues = 5,
    ValueContains = 6,
};

inline const QString kAllTypes = QStringLiteral("ALL");

struct ItemSearchCriteria {
    SearchMode mode = SearchMode::NamePrefix;
    bool forward = true;
    bool caseSensitive = false;
    /// The two modes that write go on through the whole tree and match nothing.
    bool replaceAll = false;
    QString text;
    QString propertyId;
    QString value;
    QString newValue;
    /// When valid, the walk continues after this row.
    QModelIndex start;
    /// When set, the modes that look at values pass over the objects that it refuses.
    std::function<bool(const SceneObject&)> accepts;
};

/// The next or the previous row in the order of the fully expanded tree; null at either end.
[[nodiscard]] TreeItem* nextItem(const TreeItem& item, bool forward);

/// The first row that matches, from `criteria.start` or else from one end; invalid when there is none. The row at that
/// end is passed over when it is `from`.
[[nodiscard]] QModelIndex findRow(const TreeRows& rows, const ItemSearchCriteria& criteria, const QModelIndex& from,
                                  const std::function<bool(const TreeItem&)>& matches);
/// What the writing modes change is an edit like any other: it is marked and can be undone.
QModelIndex findItem(const TreeRows& rows, ItemSearchCriteria& criteria, const QModelIndex& from = {});
/// The next object that uses the image, sound, video or font whose resource id is `text`.
[[nodiscard]] QModelIndex findResource(const TreeRows& rows, const ItemSearchCriteria& criteria, const IdMap& fontIdMap,
                                       const QModelIndex& from = {});
[[nodiscard]] QModelIndex findTextResource(const TreeRows& rows, const ItemSearchCriteria& criteria,
                                           const QModelIndex& from = {});

/// Aligns the pivots of the pictures of each hidden object at or below the row. The caller saves the base.
void recalculateHiddenObjectPivotsBelow(const TreeItem& item, ResourceBase& base);

} // namespace tessarine::level
