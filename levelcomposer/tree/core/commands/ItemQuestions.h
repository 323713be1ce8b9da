#pragma once

#include "project/model/items/Layout.h"

#include <optional>

namespace tessarine::level {

struct NewItem {
    QString name;
    /// Of a scene.
    float width = 0;
    float height = 0;
};

/// Asks the user what a new folder, screen or scene is to be like.
class ItemQuestions {
public:
    virtual ~ItemQuestions() = default;
    /// Nothing when the user has cancelled.
    [[nodiscard]] virtual std::optional<NewItem> askNewItem(ItemKind kind, const Layout& layout) = 0;
};

} // namespace tessarine::level
