/*
 * Fills the resource base, the clip table and the model list from a resource index. Files are
 * registered first, then images, animations and models become clips whose frames point to the
 * atlases found by file id. In a last pass the atlases get pointers back to the frames that lie on
 * them. Most bad entries are reported and skipped or given a default, while an index without
 * files, or with more images than ids, ends the reading early.
 */
#include "viewer/media/images/ImageIndexReader.h"

#include "common/formats/ImageLength.h"
#include "viewer/base/GData.h"
#include "viewer/base/Log.h"
#include "viewer/media/images/ClipTable.h"
#include "viewer/media/images/IGResModelManager.h"
#include "viewer/media/images/PageSpreader.h"
#include "viewer/media/resources/GRes.h"

#include <algorithm>
#include <numeric>

namespace tessarine::viewer {
namespace {

constexpr int kDefaultAtlasSide = 1024;
// Bounds the size of the clip table, whatever number the index announces.
constexpr int kMaxResourceId = 4'000'000;

int lengthOf(const GData& element, std::string_view name, int fallback = 0) {
    return clampedImageLength(element.getInt(name, fallback));
}

// The case of the extension does not matter: "a.PNG" gives `Png`. An extension that is not in the
// table gives `Unknown`.
AtlasFormat formatOfName(const std::string& name) {
    static const std::map<std::string, AtlasFormat> formats{
        {"jpg", AtlasFormat::Jpeg}, {"jpeg", AtlasFormat::Jpeg},       {"png", AtlasFormat::Png},
        {"bpg", AtlasFormat::Bpg},  {"pvr", AtlasFormat::Pvr},         {"etc1", AtlasFormat::Etc1},
        {"bc3", AtlasFormat::Dxt5}, {"pvr_8888", AtlasFormat::Pvr8888}};
    const auto found = formats.find(toLower(getFileExt(name)));
    return found == formats.end() ? AtlasFormat::Unknown : found->second;
}

// Called for atlases that name an alpha file; `alpha` is null when that file was not found. A JPEG
// changes its format even then, the other formats stay as they are. For PVR and ETC1 the extension
// of the alpha file decides: "etc1" with "pvr_a8" gives `Etc1WithPvrAlpha`, and an extension other
// than the two below gives `Unknown`.
AtlasFormat withAlphaChannel(AtlasFormat format, const GResFile* alpha) {
    if (format == AtlasFormat::Jpeg)
        return AtlasFormat::JpegWithAlpha;
    if (format == AtlasFormat::Png && alpha)
        return AtlasFormat::PngWithAlpha;
    const bool isPvr = format == AtlasFormat::Pvr;
    if (!alpha || (!isPvr && format != AtlasFormat::Etc1))
        return format;
    const std::string extension = toLower(getFileExt(alpha->name));
    if (extension == "png")
        return isPvr ? AtlasFormat::PvrWithPngAlpha : AtlasFormat::Etc1WithPngAlpha;
    if (extension == "pvr_a8")
        return isPvr ? AtlasFormat::PvrWithPvrAlpha : AtlasFormat::Etc1WithPvrAlpha;
    return AtlasFormat::Unknown;
}

void describe(GResFile& file, const GData& element) {
    file.name = element.getStr("nm");
    file.dir = element.getStr("dir");
    file.fid = element.getInt("fid");
    file.pack = element.getInt("p");
    file.id = element.getInt("id");
}

std::vector<ImageShape> readShapes(const GData& image) {
    std::vector<ImageShape> shapes;
    for (const GDataPtr& element : image.getGroupAt("shapes.shape")) {
        // A radius wins over a list of points, and an element with neither adds no shape.
        if (element->findAttr("r")) {
            shapes.push_back({ImageShape::Type::Circle, element->getFloat("r")});
        } else if (const std::string* text = element->findAttr("v")) {
            ImageShape& polygon = shapes.emplace_back(ImageShape{ImageShape::Type::Polygon});
            const std::vector<float> numbers = parseFloatList(*text);
            // Numbers are taken in pairs, and an odd one at the end is dropped: five numbers give
            // two points. Written as i + 1 < size, the test also holds for an empty list, where
            // size - 1 would wrap around.
            for (std::size_t i = 0; i + 1 < numbers.size(); i += 2)
                polygon.points.push_back({numbers[i], numbers[i + 1]});
        }
    }
    return shapes;
}

// Without an order the images play as they are listed. Positions outside the list are removed, so
// the rest can index `images` directly: with 3 images, 0, 2, 5 becomes 0, 2.
std::vector<int> readOrder(const GData& animation, int imageCount) {
    std::vector<int> order = animation.getIntArray("frames_order");
    if (order.empty()) {
        order.resize(imageCount);
        std::iota(order.begin(), order.end(), 0);
    }
    if (std::erase_if(order, [&](int image) { return image < 0 || image >= imageCount; }) > 0)
        logError("IGResImg::loadDB: animation %d orders frames that it does not have", animation.getInt("id"));
    return order;
}

struct IndexReader {
    const GData& index;
    GRes& res;
    ClipTable& clips;
    IGResModelManager& models;
    std::vector<std::string>& errors;

    void read() {
        if (!index.findChild("files")) {
            errors.emplace_back("GRes::loadDB files doesn't exist");
            return;
        }
        // The alpha files must come before the atlases, since `readAtlas` looks them up to choose
        // a format. All files come before the clips, whose frames look up their atlases.
        readFiles("files.alphas.alpha", GResFile::Kind::AlphaChannel);
        for (const GDataPtr& atlas : index.getGroupAt("files.atlases.atl"))
            readAtlas(*atlas);
        readFiles("files.hitmasks.msk", GResFile::Kind::HitMask);
        readFiles("files.videos.video", GResFile::Kind::Video);

        // Ids run from 0 up to and including the maximum, so a maximum of 10 needs 11 places.
        clips.reset(std::clamp(index.getInt("max_int_id"), 0, kMaxResourceId) + 1);
        readClips();
        // Only now, since a clip that repeats an id replaces the earlier one.
        for (int id = 0; id < clips.size(); ++id) {
            if (ImageClip* clip = clips.find(id))
                linkFrames(*clip);
        }
    }

    void readFiles(std::string_view path, GResFile::Kind kind) {
        for (const GDataPtr& element : index.getGroupAt(path)) {
            auto file = std::make_unique<GResFile>(kind);
            describe(*file, *element);
            res.addFile(std::move(file));
        }
    }

    void readAtlas(const GData& element) {
        auto atlas = std::make_unique<AtlasPage>();
        describe(*atlas, element);
        atlas->dynamic = element.getBool("dyn");
        // 0 counts as a file id here; -1 stands for no alpha file.
        atlas->alphaFid = element.getInt("aid", -1);
        atlas->format = formatOfName(atlas->name);
        if (atlas->alphaFid >= 0)
            atlas->format =
                withAlphaChannel(atlas->format, res.findFile(atlas->alphaFid, GResFile::Kind::AlphaChannel));
        const int width = lengthOf(element, "rw", kDefaultAtlasSide);
        const int height = lengthOf(element, "rh", kDefaultAtlasSide);
        // A missing size silently becomes 1024. One that is given as zero or less is logged and
        // then replaced by the same default, so the sides are positive from here on.
        if (width <= 0 || height <= 0)
            logMessage("\nIGResImg::loadDB: ERROR atlas %d has zero size", atlas->fid);
        atlas->width = width > 0 ? width : kDefaultAtlasSide;
        atlas->height = height > 0 ? height : kDefaultAtlasSide;
        res.addFile(std::move(atlas));
    }

    void readClips() {
        const GDataGroup images = index.getGroupAt("images.img");
        // Stops before the animations and models too, so the table stays empty.
        if (std::ssize(images) > clips.size()) {
            errors.emplace_back("loadDB> count of img more then max_int_id  ");
            return;
        }
        for (const GDataPtr& image : images) {
            // A still image is a clip with a single frame, and the only kind that gets shapes
            // here.
            ImageClip clip{.images = {readFrame(*image, 0)}, .order = {0}};
            clip.images.front().shapes = readShapes(*image);
            store(*image, std::move(clip));
        }
        for (const GDataPtr& animation : index.getGroupAt("animations.animation")) {
            ImageClip clip{animation->getFloat("fps"), animation->getBool("loop")};
            // "bs" is the position for frames without their own: with "bs" 2 and no "tx", the
            // frame starts at x = 2. A given "tx" or "ty" takes precedence.
            for (const GDataPtr& image : animation->findGroup("img"))
                clip.images.push_back(readFrame(*image, lengthOf(*image, "bs")));
            // Has to follow the loop above, as the order is checked against the number of images
            // read.
            clip.order = readOrder(*animation, static_cast<int>(clip.images.size()));
            store(*animation, std::move(clip));
        }
        for (const GDataPtr& model : index.getGroupAt("models.mdl")) {
            ImageClip clip;
            // The frames of a model hold nothing but their atlas, so the clip lists the atlases
            // that the model names under its id.
            for (const GDataPtr& image : model->findGroup("img"))
                clip.images.push_back({.texture = atlasOf(*image)});
            // A model whose id was refused is not announced either, which keeps the model list in
            // line with the clip table.
            if (store(*model, std::move(clip)))
                models.addModel(model->getInt("id"));
        }
    }

    [[nodiscard]] Atlas* atlasOf(const GData& image) const {
        // The cast relies on the requested kind: the files of kind `Texture` must be atlases. A
        // file id that is not found leaves the frame without a texture.
        return static_cast<Atlas*>(res.findFile(image.getInt("fid"), GResFile::Kind::Texture));
    }

    // Sizes below zero become 0, while the pivot may be negative and so lie outside the frame.
    [[nodiscard]] ImageFrame readFrame(const GData& image, int border) const {
        return {.texture = atlasOf(image),
                .tx = lengthOf(image, "tx", border),
                .ty = lengthOf(image, "ty", border),
                .cw = std::max(lengthOf(image, "cw"), 0),
                .ch = std::max(lengthOf(image, "ch"), 0),
                .px = lengthOf(image, "px"),
                .py = lengthOf(image, "py"),
                .rotated = image.getInt("r") != 0,
                .hid = image.getInt("hid", -1)};
    }

    // False when the id has no place in the table; the clip is then dropped and reading goes on.
    // For a repeated id the later clip stays, so an animation replaces an image and a model
    // replaces both.
    bool store(const GData& element, ImageClip clip) {
        const int id = element.getInt("id");
        if (!clips.inRange(id)) {
            errors.push_back("loadDB> wrong id=" + std::to_string(id));
            return false;
        }
        clips.put(id, std::move(clip));
        return true;
    }

    static void linkFrames(ImageClip& clip) {
        // The atlases keep the addresses of these frames. From here on `images` must not grow, nor
        // the clip be replaced, while an atlas still refers to it.
        for (ImageFrame& frame : clip.images) {
            if (auto* page = dynamic_cast<AtlasPage*>(frame.texture))
                page->places.push_back({&frame, frame.tx, frame.ty});
            // A frame with a hit mask is also listed at its atlas. Without an atlas there is
            // nowhere to list it, so it is passed over.
            if (frame.hid >= 0 && frame.texture)
                frame.texture->maskedImages.push_back(&frame);
        }
    }
};

} // namespace

void readImageIndex(const GData& index, GRes& res, ClipTable& clips, IGResModelManager& models,
                    std::vector<std::string>& errors) {
    IndexReader{index, res, clips, models, errors}.read();
}

} // namespace tessarine::viewer
