#pragma once

#include "assetcomposer/base/resources/ImageParameters.h"
#include "assetcomposer/base/resources/TBaseResource.h"
#include "assetcomposer/base/resources/TFrame.h"

#include <QImage>

namespace tessarine::assets {

/// One picture file with its hit mask. The image of id 0 is the project's system image.
class TImageResource : public TBaseResource {
public:
    static constexpr int kSystemImageId = 0;

    using TBaseResource::TBaseResource;

    [[nodiscard]] bool create(const SourceFile& file, const ImageParameters& parameters);
    /// Takes over another base's element, whose file has been copied here as `fileName`.
    void createFromElement(const XmlElement& element, const QString& fileName);
    /// Takes another file and its name. Shapes, settings and border stay, so does the pivot's place on the canvas when
    /// that has the same size, and a mask is made again.
    /// False, after telling the user, when the image stays as it was.
    bool replaceImage(const SourceFile& file, ImageParameters parameters = {});
    /// Takes a new pivot, and size and mask from the image's own file as it is now.
    void keepPicture(QPoint pivot);
    /// As `TFrame::takeNewVersion`. False when the image stays as it was. Afterwards, call `keepPicture`.
    [[nodiscard]] bool takeNewVersion();
    /// Reads the image's own file anew, with the project's defaults.
    bool updateCurrentImg();

    /// After changing its fields, call `writeImageXml`.
    [[nodiscard]] TFrame& frame() { return m_frame; }
    [[nodiscard]] const TFrame& frame() const { return m_frame; }
    /// Unless `quiet`, the image counts as modified and the chosen platform gets its overrides.
    void writeImageXml(bool quiet = false);

    // A new value is written, and a save requested.
    void setTextureMode(int mode);
    void setRotationMode(bool fixed);
    void setDynamic(bool dynamic);
    void setNotAnimated(bool notAnimated);
    /// Creates or removes the mask file with the flag.
    void setHasMask(bool hasMask);
    /// Rewrites the file, and the element; requests no save.
    bool setBorderSize(int size);

    /// "sw" and "sh": the size of the picture that the image was cut out of; -1 each when unknown.
    [[nodiscard]] QSize canvas() const { return m_canvas; }
    [[nodiscard]] bool modified() const { return m_modified; }
    /// A tile set's image, whose settings are not the user's to change.
    [[nodiscard]] bool texture() const { return m_texture; }
    [[nodiscard]] const QString& sourceLink() const { return m_sourceLink; }
    /// Makes this the texture of the tile set that names its picture `sourceLink`.
    void markAsTileset(const QString& sourceLink);

    /// What of its file the image shows; a null image when that cannot be read.
    [[nodiscard]] QImage shownPicture() const;
    [[nodiscard]] QString maskPath() const;
    /// The mask in black and white; a null image, after a warning, when there is no mask file.
    [[nodiscard]] QImage readMask() const;
    /// Whether the mask file has the size that the picture file asks for.
    [[nodiscard]] bool hasValidMask() const;
    /// Whether the mask file was made from another picture. False while the picture file cannot be read.
    [[nodiscard]] bool hasOutdatedMask() const;
    /// Takes the sizes from the picture file, keeps the mask as ".bak" and makes it again.
    void repairMask();

    [[nodiscard]] ItemType type() const override { return ItemType::Image; }
    [[nodiscard]] QString iconName() const override;
    [[nodiscard]] TFrame* previewFrame() override { return &m_frame; }
    [[nodiscard]] QString fileName() const override { return m_frame.src; }
    [[nodiscard]] QStringList ownedFiles() const override;
    [[nodiscard]] bool usesFile(const QString& fileName) const override;
    [[nodiscard]] bool fileExists() const override;
    [[nodiscard]] QPoint pivot() const override { return {m_frame.px, m_frame.py}; }
    void setPivotX(int x, bool save) override;
    void setPivotY(int y, bool save) override;
    bool setName(const QString& name) override;
    void readXml(XmlElement& element) override;
    void writeXml() override { writeImageXml(true); }

protected:
    void OnDelete(Files files) override;

private:
    [[nodiscard]] bool takeFile(const SourceFile& file, const ImageParameters& parameters);
    /// Whether it was imported whole, with transparent margins, which some games need.
    [[nodiscard]] bool showsMargins() const;
    /// Where a picture of this size begins in the source picture, if it is what the image shows, with or without that
    /// one's margins.
    [[nodiscard]] std::optional<QPoint> placeOfSamePicture(QSize size) const;
    /// For a picture whose file begins at `start` on the former canvas.
    void keepOnCanvas(QSize canvas, QPoint start);
    /// They are measured from the picture's corner, and stay in their place in the game when the pivot does.
    void moveShapes(QPoint offset);
    void refreshSizes();
    [[nodiscard]] Result<QByteArray> maskOfPicture() const;
    bool writeMask();
    void removeMask();
    void saveIf(bool changed);

    TFrame m_frame{*this};
    QSize m_canvas;
    QString m_sourceLink;
    bool m_modified = false;
    bool m_texture = false;
};

} // namespace tessarine::assets
