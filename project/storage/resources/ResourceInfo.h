#pragma once

// The records of a resource base: plain values whose id is the key they are stored under.

#include "common/formats/xml/XmlElement.h"

#include <QList>
#include <QMap>
#include <QSize>

namespace tessarine::level {

/// What every kind of resource has.
struct BaseResourceInfo {
    int use = 0;
    /// The downloadable pack that holds the resource; 0 for none.
    int pack = 0;
    /// Below the base's folder, with a trailing "/".
    QString dir;
    QString src;
    QString name;

    /// The slot of the file in a packed resource file; -1 for none.
    int fid = -1;
    QString timestamp;
    /// False when an export finds the file at `alternateDir` and `alternateSrc`.
    bool standalone = true;
    QString alternateDir;
    QString alternateSrc;

    [[nodiscard]] QString fileName() const { return dir + src; }

    void readXml(const XmlElement& element);
    /// Appends an element with the common attributes; -1 leaves out "id" or "fid".
    XmlElement& writeXml(XmlElement& parent, const QString& tag, int id, int fileId) const;
};

/// An outline that clicks are tested against.
struct ShapeInfo {
    enum class Kind { Rectangle = 1, Vertices = 2, Mask = 3 };

    Kind kind = Kind::Rectangle;
    QString value;

    bool operator==(const ShapeInfo&) const = default;
};

/// An image, a frame of an animation, or the texture of a model or a particle effect.
struct ImageResourceInfo : BaseResourceInfo {
    int bss = 0;
    /// The border around the content in a texture.
    int bs = 0;
    /// The content within the untrimmed picture.
    int cx = 0;
    int cy = 0;
    int cw = 0;
    int ch = 0;
    /// The content's place within the stored picture or its atlas.
    int tx = 0;
    int ty = 0;
    /// The stored picture's size. Invalid if it was cut out, and then holds only the content and the border.
    QSize fileSize;
    /// The size of the canvas from which it was cut out; -1 each when unknown. Null in an old record, which may show
    /// any part of its file.
    QSize canvas{0, 0};
    /// The pivot, from the content's top left corner.
    int px = 0;
    int py = 0;
    /// Turned in its atlas.
    int r = 0;
    /// The texture mode; -1 for none.
    int tm = -1;
    bool rm = false;
    bool dyn = false;
    bool dynNotAnim = false;
    bool hasMask = false;
    QList<ShapeInfo> shapes;

    /// An export has put the image into an atlas, with this quality and optimisation.
    bool placed = false;
    int quality = -1;
    int optimization = -1;

    /// The settings of the platform with this tag win over the common ones.
    void readXml(const XmlElement& element, const QString& platformTag = {});
    /// `hitMaskId` is the file number of the mask; -1 leaves it out.
    XmlElement& writeXml(XmlElement& parent, int id, int fileId, int hitMaskId = -1) const;
    /// Appends "shapes" unless there are none.
    void writeShapes(XmlElement& element) const;
};

struct AnimationResourceInfo : BaseResourceInfo {
    int fps = 0;
    int loop = 0;
    int tm = -1;
    bool rm = false;
    /// All frames must lie on one atlas page.
    bool alwaysOne = false;
    /// As that of an image, for all frames.
    QSize canvas{0, 0};
    int offpx = 0;
    int offpy = 0;
    QString framesOrder;
    QString framesDuration;
    QList<ImageResourceInfo> frames;
    bool placed = false;

    /// Below the base's folder: frames lie in a folder named after the animation.
    [[nodiscard]] QString frameFileName(const ImageResourceInfo& frame) const {
        return name.isEmpty() ? frame.fileName() : QString(dir + name + '/' + frame.src);
    }

    void readXml(const XmlElement& element, const QString& platformTag = {});
};

struct SoundResourceInfo : BaseResourceInfo {
    bool dyn = false;

    void readXml(const XmlElement& element, const QString& platformTag = {});
};

struct VideoResourceInfo : BaseResourceInfo {
    bool dyn = false;
    double priority = 0;

    void readXml(const XmlElement& element, const QString& platformTag = {});
};

struct ConfigResourceInfo : BaseResourceInfo {};

struct FontResourceInfo : BaseResourceInfo {
    /// The number that font properties hold; not the resource id.
    int fntid = 0;
    /// Size factors: the default under "koef", the others under their locale's name.
    QMap<QString, double> koef;

    void readXml(const XmlElement& element);
};

struct ModelResourceInfo : BaseResourceInfo {
    ImageResourceInfo texture;
    bool alphaEnabled = false;

    void readXml(const XmlElement& element, const QString& platformTag = {});
};

/// A particle effect; its own file is the effect's configuration.
struct MagicPaticlesResourceInfo : BaseResourceInfo {
    ImageResourceInfo particleImage;

    void readXml(const XmlElement& element);
};

/// A folder whose images are packed into atlases with settings of its own.
struct ContainerInfo {
    QString name;
    bool useTexture = true;
    int textureSize = 0;
    int quality = 0;
    int optimization = 0;
    bool dynamic = false;
    QString timestamp;

    void readXml(const XmlElement& element, const QString& platformTag = {});
};

/// A pack of resources that the game downloads.
struct PackInfo {
    QString url;
    QString md5;

    bool operator==(const PackInfo&) const = default;
};

} // namespace tessarine::level
