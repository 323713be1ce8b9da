#pragma once

#include "textcomposer/base/Vocabulary.h"
#include "textcomposer/base/tree/TRecord.h"

namespace tessarine::texts {

/// A link, with one address for each platform.
class TUrlRecord : public TRecord {
public:
    explicit TUrlRecord(QString name) : TRecord(ItemKind::UrlRecord, std::move(name)) {}

    [[nodiscard]] QString iconName() const override { return "url"; }
    [[nodiscard]] bool isDraggable() const override { return true; }

    std::array<QString, kPlatformCount> urls;
};

} // namespace tessarine::texts
