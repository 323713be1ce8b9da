#pragma once

#include "assetcomposer/base/PlatformValue.h"
#include "assetcomposer/base/SourceFile.h"
#include "assetcomposer/base/TTreeItem.h"

#include <QPoint>
#include <QRect>

#include <optional>

namespace tessarine::assets {

/// What a picture lies on, where that is known, with the place of its pivot there.
struct Canvas {
    QSize size;
    QPoint pivot;
};

/// One picture file of a resource and all that the base stores about it. The fields are named like their attributes.
struct TFrame {
    explicit TFrame(TTreeItem& owner);

    [[nodiscard]] QString folder() const { return owner->framesDirectory(); }
    /// None when its name leads out of its folder, as a stranger's may.
    [[nodiscard]] QString filePath() const;

    void readXml(const XmlElement& element);
    /// Reads the entry of an exported atlas texture.
    void readAtlasXml(const XmlElement& element);
    /// While a platform is chosen, the four values that it may override are left alone.
    void writeXml(XmlElement& element, int useCount);
    void writePlatformOverrides(XmlElement& element);
    /// Written with the next `writeXml`.
    void setDynCont(bool dynamic) { m_newDynCont = dynamic; }

    /// Makes a picture file this frame's own: cropped when asked, inside a border, stored in the frame's folder.
    /// Gives the size of the source. Gives nothing, after telling the user, when file and frame stay as they were.
    std::optional<QSize> takeFile(const SourceFile& file, int border, bool crop);
    /// Puts a texture into the frame's folder, whole and without a border. False after telling the user.
    [[nodiscard]] bool storeTexture(const SourceFile& file) const;
    /// Replaces the border in the file by one of another size. False after telling the user.
    bool setBorder(int border);
    /// Takes the sizes from the file as it lies on disk: all within its border is shown.
    void refreshSizes();
    /// Shows what another program has saved into the file since. By its size, that is the picture as it was cut out,
    /// the whole canvas, or another version of either. The pivot keeps its place, also on the canvas. Gives the canvas
    /// at the scale of the new version; nothing when the frame stays as it was.
    std::optional<Canvas> takeNewVersion(QSize canvas);
    /// Where the visible picture lies in its file, which has this size.
    [[nodiscard]] QRect visibleIn(QSize file) const;
    /// Where the project's options put the pivot of this picture, cropped from one of `sourceSize`.
    [[nodiscard]] QPoint defaultPivot(QSize sourceSize) const;

    TTreeItem* owner;
    QString name;
    /// The file name.
    QString src;
    /// The pivot, from the top left of the visible picture.
    int px = 0;
    int py = 0;
    /// Where the visible picture lay in the source picture.
    int cx = 0;
    int cy = 0;
    /// The size of the visible picture.
    int cw = 0;
    int ch = 0;
    /// The border around the visible picture in the file.
    int bs = 0;
    /// The border size is the frame's own, not the project's.
    bool bss = false;
    /// Where the visible picture starts in the file.
    int tx = 0;
    int ty = 0;
    /// "fw" and "fh": the size of that file. Unknown for old records that show a part of it.
    QSize fileSize;
    bool hasmask = false;
    /// The texture mode for packing; -1 for none.
    PlatformValue<int> tm{QStringLiteral("tm"), PlatformValue<int>::Omitted, -1};
    /// Not to be rotated when packed.
    PlatformValue<bool> rm{QStringLiteral("rm"), PlatformValue<bool>::Written};
    /// Not to be packed into an atlas.
    PlatformValue<bool> dyn{QStringLiteral("dyn"), PlatformValue<bool>::Omitted};
    PlatformValue<bool> dynNotAnim{QStringLiteral("dynNotAnim"), PlatformValue<bool>::Omitted};

private:
    [[nodiscard]] QRect shown() const { return {tx, ty, cw, ch}; }
    [[nodiscard]] int borderInFile() const;
    /// The size of a file that holds only what is shown, and the border.
    [[nodiscard]] QSize cutOutSize() const { return QSize(cw, ch) + 2 * QSize(borderInFile(), borderInFile()); }
    /// A JPEG shows all that it holds, whatever an old record says.
    [[nodiscard]] bool startsAtBorder() const;
    void setVisibleSize(QSize size, int border);

    std::optional<bool> m_newDynCont;
};

} // namespace tessarine::assets
