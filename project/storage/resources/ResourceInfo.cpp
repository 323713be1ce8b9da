/*
 * Turns XML elements into resource records, and images and the common attributes back into XML. A
 * kind first lets `BaseResourceInfo` read what it shares with the others and then reads its own
 * attributes, sometimes replacing a shared one. Settings that may differ between platforms go
 * through `platformSetting`. One table of image numbers serves both directions, so a number added
 * there is read and written alike. The id is not part of a record: it is passed in for writing.
 */
#include "project/storage/resources/ResourceInfo.h"

#include "common/formats/ImageLength.h"

#include <algorithm>
#include <array>
#include <type_traits>

namespace tessarine::level {

namespace {

struct ImageNumber {
    QString attribute;
    int ImageResourceInfo::*member;
};

// Built at the first call and then shared, since a `QString` table cannot be a compile-time
// constant here. The order is that in which the attributes are written.
const std::array<ImageNumber, 10>& imageNumbers() {
    using Image = ImageResourceInfo;
    static const std::array<ImageNumber, 10> numbers{{{"bss", &Image::bss},
                                                      {"bs", &Image::bs},
                                                      {"cx", &Image::cx},
                                                      {"cy", &Image::cy},
                                                      {"cw", &Image::cw},
                                                      {"ch", &Image::ch},
                                                      {"tx", &Image::tx},
                                                      {"ty", &Image::ty},
                                                      {"px", &Image::px},
                                                      {"py", &Image::py}}};
    return numbers;
}

struct ShapeAttribute {
    ShapeInfo::Kind kind;
    const char* name;
};
// The order is also the precedence: a shape that has both "r" and "m" is read as a rectangle.
constexpr std::array<ShapeAttribute, 3> kShapeAttributes{
    {{ShapeInfo::Kind::Rectangle, "r"}, {ShapeInfo::Kind::Vertices, "v"}, {ShapeInfo::Kind::Mask, "m"}}};

/// A setting that a child element named after the platform may replace.
template <typename Number = int>
Number platformSetting(const XmlElement& element, const QString& platformTag, const QString& name,
                       Number fallback = {}) {
    // The type of the fallback picks the accessor: 0.0 reads a double, -1 an int.
    const auto read = [&name](const XmlElement& from, Number otherwise) -> Number {
        if constexpr (std::is_floating_point_v<Number>)
            return from.doubleAttribute(name, otherwise);
        else
            return from.intAttribute(name, otherwise);
    };
    // The common value is the fallback for the platform's element. With tm="2" on the element, a
    // platform child without "tm" gives 2, and one with tm="0" gives 0. Without a tag or such a
    // child the common value stands.
    const Number common = read(element, fallback);
    const XmlElement* platform = platformTag.isEmpty() ? nullptr : element.child(platformTag);
    return platform ? read(*platform, common) : common;
}

QList<ShapeInfo> readShapes(const XmlElement& list) {
    QList<ShapeInfo> shapes;
    for (const XmlElement* shape : list.children("shape")) {
        // The first attribute that matches ends the search, so an element gives one shape at most.
        // One with none of the three gives no shape.
        for (const auto& [kind, name] : kShapeAttributes) {
            if (shape->hasAttribute(name)) {
                shapes.append({kind, shape->attribute(name)});
                break;
            }
        }
    }
    return shapes;
}

// Whoever reads the attribute must fall back on the same `unwritten` value, or a record would
// change on its way through the file.
void setUnless(XmlElement& element, const QString& name, int value, int unwritten) {
    if (value != unwritten)
        element.setAttribute(name, value);
}

} // namespace

// Assigns these fields whether the attributes are there or not, so nothing of an earlier reading
// remains in them. Where an export keeps a file (`standalone` and the alternate names) does not
// come from the XML and is left alone.
void BaseResourceInfo::readXml(const XmlElement& element) {
    use = element.intAttribute("use");
    pack = element.intAttribute("p");
    dir = element.attribute("dir");
    src = element.attribute("src");
    name = element.attribute("nm");
    fid = element.intAttribute("fid", -1);
    timestamp = element.attribute("timestamp");
}

// The slot comes from `fileId`, not from the record's own `fid`, so the caller decides which file
// the element points to. The element is returned for a kind to add its own attributes. The
// timestamp is not written.
XmlElement& BaseResourceInfo::writeXml(XmlElement& parent, const QString& tag, int id, int fileId) const {
    XmlElement& element = parent.append(tag);
    setUnless(element, "fid", fileId, -1);
    setUnless(element, "id", id, -1);
    setUnless(element, "p", pack, 0);
    element.setAttribute("use", use);
    element.setAttribute("dir", dir);
    element.setAttribute("src", src);
    element.setAttribute("nm", name);
    return element;
}

void ImageResourceInfo::readXml(const XmlElement& element, const QString& platformTag) {
    BaseResourceInfo::readXml(element);
    for (const auto& [attribute, member] : imageNumbers())
        this->*member = clampedImageLength(element.intAttribute(attribute));
    // Without "fw" and "fh" this is QSize(-1, -1), which Qt calls invalid: the mark of a picture
    // that was cut out.
    fileSize = {element.intAttribute("fw", -1), element.intAttribute("fh", -1)};
    canvas = {element.intAttribute("sw"), element.intAttribute("sh")};
    r = element.intAttribute("r");
    tm = platformSetting(element, platformTag, "tm", -1);
    rm = platformSetting(element, platformTag, "rm") != 0;
    dyn = platformSetting(element, platformTag, "dyn") != 0;
    dynNotAnim = platformSetting(element, platformTag, "dynNotAnim") != 0;
    hasMask = element.intAttribute("hasmask") != 0;
    const XmlElement* list = element.child("shapes");
    // Without a list the shapes are emptied, so a record that is read again keeps no old outline.
    shapes = list ? readShapes(*list) : QList<ShapeInfo>();
}

// The numbers of the table are written even when they are 0, whereas the settings that go through
// `setUnless` are left out at their default. The file size and the canvas are not written.
XmlElement& ImageResourceInfo::writeXml(XmlElement& parent, int id, int fileId, int hitMaskId) const {
    XmlElement& element = BaseResourceInfo::writeXml(parent, "img", id, fileId);
    for (const auto& [attribute, member] : imageNumbers())
        element.setAttribute(attribute, this->*member);
    setUnless(element, "r", r, 0);
    setUnless(element, "tm", tm, -1);
    element.setAttribute("rm", rm);
    // A bool counts as 0 or 1 here, so a set flag is written as 1 and an unset one is left out.
    setUnless(element, "dyn", dyn, 0);
    setUnless(element, "dynNotAnim", dynNotAnim, 0);
    setUnless(element, "hasmask", hasMask, 0);
    setUnless(element, "hid", hitMaskId, -1);
    writeShapes(element);
    return element;
}

void ImageResourceInfo::writeShapes(XmlElement& element) const {
    for (const ShapeInfo& shape : shapes) {
        // The result of the search is used unchecked, so a new `Kind` needs its entry in
        // `kShapeAttributes` before a shape of it may be written.
        const char* attribute = std::ranges::find(kShapeAttributes, shape.kind, &ShapeAttribute::kind)->name;
        // The list element is asked for inside the loop, so an image without shapes gets no empty
        // "shapes".
        element.ensureChild("shapes").append("shape").setAttribute(attribute, shape.value);
    }
}

void AnimationResourceInfo::readXml(const XmlElement& element, const QString& platformTag) {
    BaseResourceInfo::readXml(element);
    fps = element.intAttribute("fps");
    loop = element.intAttribute("loop");
    tm = platformSetting(element, platformTag, "tm", -1);
    rm = platformSetting(element, platformTag, "rm") != 0;
    alwaysOne = element.intAttribute("alwaysOne") != 0;
    canvas = {element.intAttribute("sw"), element.intAttribute("sh")};
    offpx = element.intAttribute("offpx");
    offpy = element.intAttribute("offpy");
    framesOrder = element.attribute("frames_order");
    framesDuration = element.attribute("frames_duration");
    // Without this a second reading would append the frames to the old ones.
    frames.clear();
    for (const XmlElement* frame : element.children("img")) {
        frames.append(ImageResourceInfo());
        frames.last().readXml(*frame, platformTag);
        // The animation's canvas holds for its frames and replaces what the frame's own element
        // gave. It must come after `readXml`, which sets the field.
        frames.last().canvas = canvas;
    }
}

void SoundResourceInfo::readXml(const XmlElement& element, const QString& platformTag) {
    BaseResourceInfo::readXml(element);
    dyn = platformSetting(element, platformTag, "dyn") != 0;
}

void VideoResourceInfo::readXml(const XmlElement& element, const QString& platformTag) {
    BaseResourceInfo::readXml(element);
    dyn = platformSetting(element, platformTag, "dyn") != 0;
    // The fallback 0.0 makes this a double; with a plain 0 the fraction of a priority would be
    // lost.
    priority = platformSetting(element, platformTag, "priority", 0.0);
}

void FontResourceInfo::readXml(const XmlElement& element) {
    BaseResourceInfo::readXml(element);
    // Whatever "p" says, a font counts as belonging to no pack.
    pack = 0;
    fntid = element.intAttribute("fntid");
    koef.clear();
    // The default factor is stored only when the file has one, so its absence can be told from a
    // value. koef="1.5" with a locale "de" of 2 gives the entries koef=1.5 and de=2.
    if (element.hasAttribute("koef"))
        koef.insert("koef", element.doubleAttribute("koef"));
    for (const XmlElement* locale : element.children("locale"))
        koef.insert(locale->attribute("name"), locale->doubleAttribute("koef"));
}

void ModelResourceInfo::readXml(const XmlElement& element, const QString& platformTag) {
    BaseResourceInfo::readXml(element);
    alphaEnabled = element.intAttribute("alphaEnabled") != 0;
    // Without an "img" child the texture stays as it was, which is all defaults in a new record.
    if (const XmlElement* image = element.child("img"))
        texture.readXml(*image, platformTag);
    // A model's texture is stored whole, without a border.
    texture.bs = texture.tx = texture.ty = 0;
}

void MagicPaticlesResourceInfo::readXml(const XmlElement& element) {
    BaseResourceInfo::readXml(element);
    // The file named here replaces the common `dir` and `src`, so it must be read after them. A
    // configuration without "fid" keeps the slot of the outer element.
    if (const XmlElement* configuration = element.child("mpcfg")) {
        dir = configuration->attribute("dir");
        src = configuration->attribute("src");
        fid = configuration->intAttribute("fid", fid);
    }
    if (const XmlElement* image = element.child("mpimg"))
        particleImage.readXml(*image);
}

// A container has no `BaseResourceInfo`, so name and timestamp are read here. They are the same
// for all platforms, while the five settings may be replaced.
void ContainerInfo::readXml(const XmlElement& element, const QString& platformTag) {
    name = element.attribute("nm");
    timestamp = element.attribute("timestamp");
    useTexture = platformSetting(element, platformTag, "ut") != 0;
    textureSize = platformSetting(element, platformTag, "ts");
    quality = platformSetting(element, platformTag, "q");
    optimization = platformSetting(element, platformTag, "o");
    dynamic = platformSetting(element, platformTag, "dyn") != 0;
}

} // namespace tessarine::level
