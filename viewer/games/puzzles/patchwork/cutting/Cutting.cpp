/*
 * Turns a patchwork's picture into portions, one for each child image or one for each area of a
 * template. With a template, the pictures are fetched and checked first, the template is split
 * into fragments, a portion is made for each, and only then are the images cut and the portions
 * given their places. A portion's index is its place in the list and also the number of its
 * fragment, and neighbours are looked up by it. All that can fail comes before the first portion
 * is made, so a failure leaves no children behind.
 */
#include "viewer/games/puzzles/patchwork/cutting/Cutting.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/games/puzzles/patchwork/GPatchwork.h"
#include "viewer/games/puzzles/patchwork/cutting/Stencil.h"
#include "viewer/media/images/IGResImg.h"

namespace tessarine::viewer::patchwork {
namespace {

using Layer = PortionLook::Layer;

/// The engine has no figures of its memory to put there.
constexpr const char* kMemoryFigures = "v:    0, r:    0";
// Bounds each side, as every pixel of such a shadow costs a hit test: 4096 by 4096 already makes
// 16,777,216 of them.
constexpr int kLargestShadow = 4096;

struct Pictures {
    Bitmap pattern;
    Bitmap front;
    /// May be empty.
    Bitmap back;
};

// The index is taken before the portion joins the list, so the first gets 0. It serves as z too,
// so no two portions start with the same one.
Portion& addPortion(GPatchwork& game, Portions& portions) {
    auto& portion = game.engine().create<Portion>(nullptr, game);
    portion.index = static_cast<int>(portions.size());
    portion.z = static_cast<float>(portion.index);
    game.addChild(portion);
    portions.push_back(&portion);
    return portion;
}

// No template tells which pixels a child image fills, so its clip is asked pixel by pixel. Pixel
// (x, y) stands for the clip's point (x, y) less the pivot. A portion with a side under one pixel
// or over the limit gets no shadow.
void addShadow(Portion& portion, const GClip& image, std::uint8_t alpha) {
    if (portion.w < 1 || portion.h < 1 || portion.w > kLargestShadow || portion.h > kLargestShadow)
        return;
    Bitmap pixels(truncateToInt(portion.w), truncateToInt(portion.h));
    const GVec2f pivot{image.getDx(), image.getDy()};
    for (int y = 0; y < pixels.height; ++y) {
        for (int x = 0; x < pixels.width; ++x) {
            if (image.hitTest(GVec2f{static_cast<float>(x), static_cast<float>(y)} - pivot))
                pixels.pixel(x, y)[Bitmap::kAlpha] = alpha;
        }
    }
    portion.look.make(Layer::Shadow, std::move(pixels), pivot, 0);
}

/// Rings that rotate in place touch the next smaller and the next larger one.
void linkByWidth(Portions portions) {
    // Sorts its own copy, as the caller's list has to stay in index order. Widths of 100, 300 and
    // 200 become 100, 200, 300, so the one of 200 gets both others as neighbours and the outer two
    // get one each.
    std::ranges::stable_sort(portions, {}, &Portion::w);
    for (std::size_t next = 1; next < portions.size(); ++next) {
        portions[next - 1]->neighbours.emplace_back(portions[next]);
        portions[next]->neighbours.emplace_back(portions[next - 1]);
    }
}

Portions cutByChildren(GPatchwork& game) {
    logMessage("GPatchwork::cut() - cut by child;\n");
    Portions portions;
    game.forEachChild([&](GObject& child) {
        if (child.getType() != TypeCode::Image)
            return;
        Portion& portion = addPortion(game, portions);
        portion.source = &child;
        portion.w = std::trunc(child.w);
        portion.h = std::trunc(child.h);
        portion.homes.fill(child.position());
        portion.setPosition(child.position());
        portion.look.borrow(Layer::Front, child.clip.res());
        if (game.settings().shadows)
            addShadow(portion, child.clip, game.settings().shadowAlpha);
        // The child is hidden, not removed, because the portion keeps a pointer to it.
        child.visible = false;
        logMessage("\nGPatchwork::cutImgByChildObj: Portion: %d, size: %d x %d pos: x=%f, y=%f", portion.index,
                   truncateToInt(portion.w), truncateToInt(portion.h), child.x, child.y);
    });
    if (game.settings().mix == PatchworkSettings::Mix::Rotate)
        linkByWidth(portions);
    return portions;
}

Result<Pictures> fetchPictures(const GPatchwork& game) {
    const IGResImg& images = game.engine().images;
    const int back = game.getParamInt("resBack", kNoId);
    Pictures pictures{images.getTexture(game.getParamInt("resT")), images.getTexture(game.getParamInt("res")),
                      back >= 0 ? images.getTexture(back) : Bitmap()};
    // Each pixel of the template is looked up in the pictures, so a front of 800 x 599 fails for a
    // template of 800 x 600. Larger ones pass.
    const auto isTooSmall = [&](const Bitmap& picture) {
        return picture.width < pictures.pattern.width || picture.height < pictures.pattern.height;
    };
    if (pictures.pattern.empty())
        return Failure{"no template in memory"};
    if (pictures.front.empty())
        return Failure{"no main image in memory"};
    // Having no back is a valid choice; only one that was named and cannot be had is a failure.
    if (back >= 0 && pictures.back.empty())
        return Failure{"no back image in memory"};
    if (isTooSmall(pictures.front) || (back >= 0 && isTooSmall(pictures.back)))
        return Failure{"the template is larger than a picture"};
    return pictures;
}

void logStep(const char* step) {
    logMessage("\nGPatchwork::cutImgByMask::%s - current RAM used: 0 bytes; maximum RAM used: 0 bytes; %s", step,
               kMemoryFigures);
}

void logStart(const char* step) {
    logMessage("\nGPatchwork::cutImgByMask::%s start", step);
}

/// Each image is uploaded as soon as it is cut, so that only one is in memory at a time.
template <typename CutImage>
void makeLayer(const Portions& portions, const FragmentMap& map, Layer layer, const char* step, CutImage cutImage) {
    logStart(step);
    // The pivot is the portion's px and py, so these must be set before any layer is made.
    for (Portion* portion : portions)
        portion->look.make(layer, cutImage(Stencil(map, portion->index)), {portion->px, portion->py}, Stencil::kMargin);
    logStep(step);
}

void makeImages(const GPatchwork& game, const Portions& portions, const FragmentMap& map, const Pictures& pictures) {
    const PatchworkSettings& settings = game.settings();
    logStart("createFrontPortions");
    logStep("createFrontPortions");
    makeLayer(portions, map, Layer::Front, "sendToVideoFrontPortions",
              [&](const Stencil& stencil) { return stencil.front(pictures.front, game.getParamInt("smB", 1)); });
    logMessage("\nGPatchwork:: portions loaded;");
    if (settings.contours && pictures.back.empty()) {
        makeLayer(portions, map, Layer::Contour, "createContours",
                  [&](const Stencil& stencil) { return stencil.contour(pictures.front); });
        logMessage("\nGPatchwork:: contours loaded;");
    }
    if (settings.shadows)
        makeLayer(portions, map, Layer::Shadow, "createShadows",
                  [&](const Stencil& stencil) { return stencil.shadow(settings.shadowAlpha); });
    // Fragment numbers serve as indexes into the list here, which is right only while both have
    // the same order.
    for (Portion* portion : portions) {
        for (const int neighbour : map.fragments[portion->index].neighbours)
            portion->neighbours.emplace_back(portions[neighbour]);
    }
    logMessage("\nGPatchwork:: neighbors identified;");
    if (!pictures.back.empty())
        makeLayer(portions, map, Layer::Back, "sendToVideoBackPortions",
                  [&](const Stencil& stencil) { return stencil.back(pictures.back, settings.turnsSideways); });
}

void layOut(GPatchwork& game, Portion& portion, const Fragment& fragment) {
    // With a game 800 wide, a fragment whose left is 100 and a px of 53, x is 53 - 400 + 100 =
    // -247. The second home mirrors this about the middle: x is 247 if turned sideways, or else y
    // is negated.
    const GVec2f front{portion.px - game.w / 2 + static_cast<float>(fragment.left),
                       portion.py - game.h / 2 + static_cast<float>(fragment.top)};
    portion.homes = {front, game.settings().turnsSideways ? GVec2f{-front.x, front.y} : GVec2f{front.x, -front.y}};
    portion.fixed = fragment.white;
    // A white portion keeps its angle and side and draws no random numbers. Whether there is a
    // back to show is known only once its image is made, so the layers have to come first.
    if (!portion.fixed) {
        Random& random = game.engine().random;
        portion.angle = game.settings().randomAngle(random);
        if (portion.look[Side::Back].hasImage())
            portion.side = static_cast<Side>(random.below(2));
    }
    logMessage("\nGPatchwork::createChildObjects Portion: %d, size: %d x %d leftTopPos:(%d;%d), rightButPos: (%d;%d), "
               "white=%d;\n",
               portion.index, truncateToInt(portion.w), truncateToInt(portion.h), fragment.left, fragment.top,
               fragment.right, fragment.bottom, fragment.white);
}

Result<Portions> cutByTemplate(GPatchwork& game) {
    const Result<Pictures> pictures = fetchPictures(game);
    if (!pictures)
        return pictures.failure();
    logMessage("\nGPatchwork::cut - cut by mask; %s", kMemoryFigures);
    const Result<FragmentMap> map = findFragments(pictures->pattern);
    if (!map)
        return map.failure();
    logMessage("\nGPatchwork:: found %zu fragments\n", map->fragments.size());
    flushLog();
    logStep("imgColoring");

    Portions portions;
    // Each round adds one portion, so the list's own growth ends the loop, and the new index names
    // the fragment for the stencil.
    while (portions.size() < map->fragments.size()) {
        Portion& portion = addPortion(game, portions);
        const Stencil stencil(*map, portion.index);
        portion.w = static_cast<float>(stencil.width());
        portion.h = static_cast<float>(stencil.height());
        portion.px = portion.w / 2;
        portion.py = portion.h / 2;
    }
    makeImages(game, portions, *map, *pictures);
    logStart("createChildObjects");
    for (Portion* portion : portions)
        layOut(game, *portion, map->fragments[portion->index]);
    logStep("createChildObjects");
    logMessage("\nGPatchwork::cutImgByMask end.");
    return portions;
}

} // namespace

bool canCut(const GPatchwork& game) {
    // Other ways of cutting are not held up here, as they use none of these pictures.
    return game.settings().cut != PatchworkSettings::Cut::ByTemplate || fetchPictures(game);
}

Portions cut(GPatchwork& game) {
    logMessage("\nGPatchwork::cut %s", kMemoryFigures);
    if (game.settings().cut == PatchworkSettings::Cut::ByChildren)
        return cutByChildren(game);
    // Parameters that are not set are no failure: nothing is cut and no error is logged.
    if (game.settings().cut != PatchworkSettings::Cut::ByTemplate || game.getParamInt("resT", kNoId) < 0 ||
        game.getParamInt("res", kNoId) < 0)
        return {};
    const Result<Portions> portions = cutByTemplate(game);
    if (!portions)
        logMessage("\nGPatchwork::cut ERROR: - %s;\n", portions.reason().c_str());
    return portions.valueOr({});
}

} // namespace tessarine::viewer::patchwork
