#pragma once

#include <QString>

namespace tessarine::texts {

class TTextDirectory;

enum class ItemKind { Folder = 1, TextRecord = 2, UrlRecord = 3, UntranslatableFolder = 4, SystemFolder = 5 };

/// A folder or a record of a texts base.
class TTreeItem {
public:
    virtual ~TTreeItem() = default;
    TTreeItem(const TTreeItem&) = delete;
    TTreeItem& operator=(const TTreeItem&) = delete;

    [[nodiscard]] ItemKind kind() const { return m_kind; }
    [[nodiscard]] bool isFolder() const { return m_kind != ItemKind::TextRecord && m_kind != ItemKind::UrlRecord; }

    [[nodiscard]] const QString& name() const { return m_name; }
    void setName(const QString& name) { m_name = name; }

    [[nodiscard]] TTextDirectory* parentItem() const { return m_parent; }
    /// The place among the parent's children; 0 without a parent.
    [[nodiscard]] int row() const;
    /// The names of the folders above, outermost first, each followed by "/".
    [[nodiscard]] QString path() const;

    [[nodiscard]] virtual QString iconName() const = 0;
    [[nodiscard]] virtual QString toolTip() const { return {}; }
    [[nodiscard]] virtual bool isDraggable() const { return false; }

protected:
    TTreeItem(ItemKind kind, QString name) : m_kind(kind), m_name(std::move(name)) {}

private:
    friend class TTextDirectory;

    ItemKind m_kind;
    QString m_name;
    TTextDirectory* m_parent = nullptr;
    /// Where the item last stood; renewed for all siblings when it is found to be stale.
    mutable int m_row = 0;
};

} // namespace tessarine::texts
