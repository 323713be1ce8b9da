#pragma once

#include "assetcomposer/base/resources/TBaseResource.h"
#include "assetcomposer/base/resources/TFrame.h"

namespace tessarine::assets {

/// A Magic Particles effect: its configuration file and, maybe, a texture.
class TMPResource : public TBaseResource {
public:
    using TBaseResource::TBaseResource;

    [[nodiscard]] bool create(const SourceFile& config, const SourceFile& texture);
    /// Takes other files, and the configuration's name. Without a texture the old one stays.
    /// False, after telling the user, when nothing has changed.
    bool replaceFiles(const SourceFile& config, const SourceFile& texture);

    [[nodiscard]] ItemType type() const override { return ItemType::Particles; }
    [[nodiscard]] QString iconName() const override { return "particles"; }
    [[nodiscard]] TFrame* previewFrame() override { return m_image.src.isEmpty() ? nullptr : &m_image; }
    /// That of the configuration file.
    [[nodiscard]] QString fileName() const override { return m_configFile; }
    [[nodiscard]] QStringList ownedFiles() const override;
    [[nodiscard]] bool usesFile(const QString& fileName) const override;
    bool setName(const QString& name) override;
    void readXml(XmlElement& element) override;
    void writeXml() override;

private:
    [[nodiscard]] bool takeFiles(const SourceFile& config, const SourceFile& texture);

    TFrame m_image{*this};
    QString m_configFile;
};

} // namespace tessarine::assets
