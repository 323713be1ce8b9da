#pragma once

#include <QLayout>

#include <memory>
#include <vector>

namespace tessarine {

/// Lays its items side by side, and goes on in a further row where there is no more room.
class WrappingRow : public QLayout {
public:
    WrappingRow() = default;
    ~WrappingRow() override;

    /// As a row within it; `addWidget` adds a single control.
    void addLayout(QLayout* layout);

    void addItem(QLayoutItem* item) override { m_items.emplace_back(item); }
    [[nodiscard]] int count() const override { return static_cast<int>(m_items.size()); }
    [[nodiscard]] QLayoutItem* itemAt(int index) const override;
    QLayoutItem* takeAt(int index) override;

    [[nodiscard]] Qt::Orientations expandingDirections() const override { return {}; }
    [[nodiscard]] bool hasHeightForWidth() const override { return true; }
    [[nodiscard]] int heightForWidth(int width) const override;
    [[nodiscard]] QSize minimumSize() const override;
    /// That of a single row.
    [[nodiscard]] QSize sizeHint() const override;
    void setGeometry(const QRect& place) override;

private:
    using Row = std::vector<QLayoutItem*>;
    [[nodiscard]] std::vector<Row> rowsFor(int width) const;
    [[nodiscard]] QSize withMargins(QSize content) const;

    std::vector<std::unique_ptr<QLayoutItem>> m_items;
};

} // namespace tessarine
