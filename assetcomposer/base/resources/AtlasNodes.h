#pragma once

#include "assetcomposer/base/TResourcesDir.h"
#include "assetcomposer/base/resources/TBaseResource.h"
#include "assetcomposer/base/resources/TFrame.h"

namespace tessarine::assets {

/// An atlas texture of an exported base, with the pictures packed into it as its children.
class TResourcesAtlass : public TResourcesDir {
public:
    TResourcesAtlass(const XmlElement& entry, TTreeItem* parent);

    [[nodiscard]] TFrame& frame() { return m_frame; }

    [[nodiscard]] ItemType type() const override { return ItemType::Atlas; }
    [[nodiscard]] QString iconName() const override;
    [[nodiscard]] QString path() const override { return parent()->path(); }
    bool setName(const QString&) override { return true; }
    [[nodiscard]] bool canDrag() const override { return false; }
    [[nodiscard]] bool canEdit() const override { return false; }
    [[nodiscard]] bool canDelete() const override { return false; }

protected:
    void OnDelete(Files) override {}

private:
    TFrame m_frame{*this};
};

/// A node that only shows what an export made. Nothing of it is written, moved or deleted.
class TExportedItem : public TBaseResource {
public:
    using TBaseResource::TBaseResource;

    void writeXml() override {}
    bool setName(const QString&) override { return true; }
    [[nodiscard]] bool canDrag() const override { return false; }
    [[nodiscard]] bool canEdit() const override { return false; }
    [[nodiscard]] bool canDelete() const override { return false; }

protected:
    void OnDelete(Files) override {}
};

/// An image or an animation frame inside its atlas.
class TImageResourceAtlass : public TExportedItem {
public:
    TImageResourceAtlass(const QString& name, XmlElement& element, TResourcesAtlass& atlas);

    /// The values of the packed picture.
    [[nodiscard]] TFrame& frame() { return m_frame; }
    /// The whole atlas texture.
    [[nodiscard]] TFrame* previewFrame() override { return &m_atlas.frame(); }

    [[nodiscard]] ItemType type() const override { return ItemType::PackedImage; }
    [[nodiscard]] QString iconName() const override;

private:
    TResourcesAtlass& m_atlas;
    TFrame m_frame{*this};
};

/// Stands beside an image of the edited base and shows the atlas of the last export that holds it.
class TResourcesAtlassImg : public TExportedItem {
public:
    /// `directory` is where the export keeps the texture.
    TResourcesAtlassImg(const XmlElement& entry, QString directory, TTreeItem* parent);

    [[nodiscard]] TFrame* previewFrame() override { return &m_frame; }
    [[nodiscard]] QString framesDirectory() const override { return m_directory; }

    [[nodiscard]] ItemType type() const override { return ItemType::Atlas; }
    [[nodiscard]] QString iconName() const override;

private:
    QString m_directory;
    TFrame m_frame{*this};
};

} // namespace tessarine::assets
