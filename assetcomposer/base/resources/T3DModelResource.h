#pragma once

#include "assetcomposer/base/models/ModelFiles.h"
#include "assetcomposer/base/resources/TBaseResource.h"
#include "assetcomposer/base/resources/TFrame.h"

namespace tessarine::assets {

/// A 3D model: its geometry in the project's viewer.db, its texture in the base.
class T3DModelResource : public TBaseResource {
public:
    using TBaseResource::TBaseResource;

    /// From an ".obj" or a ".group" file.
    [[nodiscard]] bool create(const SourceFile& file);
    /// Takes over another base's element, with the geometry and the pivot of an ".obj" file.
    [[nodiscard]] bool createFromElement(const XmlElement& element, const QString& objPath, const SourceFile& texture);

    /// Gives the model another texture, and the texture's name unless a file of that name lies here already.
    /// False, after telling the user, when nothing has changed.
    bool replaceFile(const SourceFile& texture);

    /// Another program may have given the texture, which a model wears whole, another size.
    void noteNewTexture();

    /// Nothing, after a warning, when the database lacks the model.
    [[nodiscard]] std::optional<ModelPivot> readPivots() const;
    /// Moves the pivot to that point, and the vertices the other way.
    void setPivots(int x, int y, int z);

    [[nodiscard]] bool alphaEnabled() const { return m_alphaEnabled; }
    /// Writes the element and requests a save.
    void setAlphaEnabled(bool enabled);

    [[nodiscard]] ItemType type() const override { return ItemType::Model; }
    [[nodiscard]] QString iconName() const override { return "model"; }
    [[nodiscard]] TFrame* previewFrame() override { return m_texture.src.isEmpty() ? nullptr : &m_texture; }
    /// That of the texture.
    [[nodiscard]] QString fileName() const override { return m_texture.src; }
    [[nodiscard]] bool fileExists() const override;
    void readXml(XmlElement& element) override;
    void writeXml() override;

protected:
    void OnDelete(Files files) override;

private:
    /// Stores the rows and the texture, or neither. Gives the id that the rows have.
    [[nodiscard]] std::optional<int> storeModel(const QString& modelPath, ModelFormat format,
                                                const SourceFile& texture);
    void setTexture(const SourceFile& texture);

    TFrame m_texture{*this};
    bool m_alphaEnabled = false;
};

} // namespace tessarine::assets
