#pragma once

#include "assetcomposer/base/resources/TAnimationResource.h"

#include <QTableWidget>

namespace tessarine::assets {

/// An animation's play order, a row for each step. A row knows its frame by index, since names may repeat.
class FrameOrderTable : public QTableWidget {
    Q_OBJECT

public:
    explicit FrameOrderTable(QWidget* parent = nullptr);

    /// Without signalling.
    void showOrder(const TAnimationResource& animation);
    [[nodiscard]] std::vector<TAnimationResource::Step> order() const;

    /// Appends a step for each of these frames and selects the new rows.
    void appendFrames(const TAnimationResource& animation, const QList<int>& frames);
    void removeSelectedRows();

signals:
    void orderEdited();

private:
    void appendStep(const TAnimationResource& animation, TAnimationResource::Step step);
};

} // namespace tessarine::assets
