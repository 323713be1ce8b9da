#pragma once

#include "textcomposer/base/tree/TTextDirectory.h"

namespace tessarine::texts {

enum class FindMode { Text, Id, Name };

struct FindRequest {
    FindMode mode = FindMode::Text;
    QString text;
    bool caseSensitive = false;
    /// A value must equal the text, not just hold it.
    bool wholeText = false;
    bool forward = true;
    /// The search begins after this item; without one, at the first or the last item of the tree.
    const TTreeItem* start = nullptr;
};

/// Searches the records of a tree, depth first.
class ItemFinder {
public:
    explicit ItemFinder(FindRequest request) : m_request(std::move(request)) {}

    [[nodiscard]] bool matches(const TTreeItem& item) const;
    /// Null when nothing more matches.
    [[nodiscard]] TTreeItem* findNext(const TTextDirectory& root) const;

private:
    [[nodiscard]] bool matches(const QString& value) const;
    [[nodiscard]] bool matchesContent(const TTreeItem& record) const;

    FindRequest m_request;
};

} // namespace tessarine::texts
