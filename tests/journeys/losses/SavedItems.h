#pragma once

#include <QMap>
#include <QString>

namespace tessarine::test {

/// A screen, scene or object of a split project.
struct SavedItem {
    int parent = 0;
    /// Of an object. In these tests it only ever grows.
    int x = 0;
};

/// By id.
using SavedItems = QMap<int, SavedItem>;

/// All that the project file leads to in each layout, by the layout's name.
[[nodiscard]] QMap<QString, SavedItems> savedItemsIn(const QString& projectFile);

/// The item and all that it holds.
[[nodiscard]] QList<int> withContent(int id, const SavedItems& items);

} // namespace tessarine::test
