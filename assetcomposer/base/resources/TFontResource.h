#pragma once

#include "assetcomposer/base/resources/TFileResource.h"

#include <QMap>

namespace tessarine::assets {

/// A TrueType file, the id by which texts choose it, and its size coefficients.
class TFontResource : public TFileResource {
public:
    /// "koef" holds the default, "koef_" followed by a locale that locale's value.
    using Coefficients = QMap<QString, double>;

    using TFileResource::TFileResource;

    [[nodiscard]] int fontId() const { return m_fontId; }
    /// Takes any id; `changeFontId` is the one that keeps them apart.
    void setFontId(int id);
    /// False, after telling the user, when another font of the project has that id.
    bool changeFontId(int id);

    [[nodiscard]] const Coefficients& coefficients() const { return m_coefficients; }
    /// Keys that `values` lacks stay. Writes the element and requests a save.
    void applyCoefficients(const Coefficients& values);

    [[nodiscard]] ItemType type() const override { return ItemType::Font; }
    [[nodiscard]] QString iconName() const override;
    void readXml(XmlElement& element) override;
    void writeXml() override;

protected:
    void OnDelete(Files files) override;

private:
    int m_fontId = 0;
    Coefficients m_coefficients;
};

/// `wanted` when no font of the project has that id, else the lowest that none has.
[[nodiscard]] int freeFontId(TProject& project, int wanted = 0);

} // namespace tessarine::assets
