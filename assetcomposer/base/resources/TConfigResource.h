#pragma once

#include "assetcomposer/base/resources/TFileResource.h"

namespace tessarine::assets {

/// A configuration file of the game.
class TConfigResource : public TFileResource {
public:
    using TFileResource::TFileResource;

    /// Takes another file with its name; the old one stays.
    bool replaceFile(const SourceFile& file) override { return takeFile(file) && setName(file.baseName()); }

    /// The ids of the images that were made from this file, with commas between them.
    [[nodiscard]] const QString& resIds() const { return m_resIds; }
    /// Writes the element; requests no save.
    void setResIds(const QString& ids);

    [[nodiscard]] ItemType type() const override { return ItemType::Config; }
    [[nodiscard]] QString iconName() const override { return "config"; }
    void readXml(XmlElement& element) override;
    void writeXml() override;

private:
    QString m_resIds;
};

} // namespace tessarine::assets
