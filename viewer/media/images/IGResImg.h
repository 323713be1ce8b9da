#pragma once

#include "viewer/media/images/AtlasLoader.h"
#include "viewer/media/images/AtlasResidency.h"
#include "viewer/media/images/ClipTable.h"
#include "viewer/media/images/IGResModelManager.h"
#include "viewer/media/render/TextureBuffer.h"

#include <optional>
#include <span>
#include <string>
#include <vector>

namespace tessarine::viewer {

class GameConfig;
class GData;
class GRes;

/// The image resources by their id ("clip") and frame number. An id or frame that does not exist draws nothing,
/// measures 0 and is never hit. The resource base and the renderer must outlive it.
class IGResImg {
public:
    using Clip = ImageClip;
    using Image = ImageFrame;
    using Shape = ImageShape;
    using Texture = Atlas;

    IGResImg(GRes& res, IGRender& render, const GameConfig& config);
    ~IGResImg();
    IGResImg(const IGResImg&) = delete;
    IGResImg& operator=(const IGResImg&) = delete;

    /// Reads the files, images, animations and models of a resource index, for `GRes::loadDB`.
    void loadDB(const GData& index, std::vector<std::string>& errors);
    /// Forgets every image and frees its atlas.
    void releaseAllTextures();

    /// Null when there is none.
    [[nodiscard]] const Clip* findClip(int clip) const { return m_clips.find(clip); }
    [[nodiscard]] const Image* findImage(int clip, int frame) const;
    [[nodiscard]] int frameCount(int clip) const;
    [[nodiscard]] float w(int clip, int frame = 0) const;
    [[nodiscard]] float h(int clip, int frame = 0) const;
    [[nodiscard]] float px(int clip, int frame = 0) const;
    [[nodiscard]] float py(int clip, int frame = 0) const;
    /// The point is relative to the pivot.
    [[nodiscard]] bool hitTest(int clip, int frame, float x, float y) const;
    /// Those of the first frame.
    [[nodiscard]] std::span<const Shape> getShapes(int clip) const;
    /// Whether the image was made while the game runs.
    [[nodiscard]] bool dynamic(int clip) const;
    /// A copy of the first frame's pixels as RGBA; empty unless the image was loaded into main memory.
    [[nodiscard]] Bitmap getTexture(int clip) const;
    /// The file of a video resource, or null.
    [[nodiscard]] const GResFile* findVideo(int id) const;
    [[nodiscard]] IGResModelManager& models() { return m_models; }

    /// With the pivot at the origin.
    void draw(int clip, int frame, IGRender& render, const CornerColors& colors = {});
    /// Draws the part `source` of the frame with its top left corner at (x - px, y - py).
    void drawEx(int clip, int frame, IGRender& render, GRect source, int x, int y, const CornerColors& colors = {});
    /// Stretches the part (srcX, 0, srcW, srcH) of the frame over four points.
    void drawQuad(int clip, int frame, IGRender& render, int srcX, int srcW, int srcH, const QuadPoints& points,
                  const CornerColors& colors = {});
    void drawFrameRect(int clip, int frame, IGRender& render) const;

    /// Counts a use of each image and queues the atlases that are missing. `unloadResources` takes the uses back.
    void loadResources(std::span<const int> videoClips, std::span<const int> ramClips = {});
    void unloadResources(std::span<const int> videoClips, std::span<const int> ramClips = {});
    [[nodiscard]] bool hasPendingLoads() const { return m_loader.hasPendingLoads(); }
    [[nodiscard]] bool holdsDynamicAtlases() const { return m_residency.holdsDynamicAtlases(); }
    /// Does one short step of loading; false when there was none to do or it ended a failed load.
    bool loadStep();
    /// Drops what is queued. Use counts stay, and the next `loadResources` that names an image queues it again.
    void cancelBackgroundLoading();
    void restartLoadTimings() { m_loader.restartTimings(); }
    /// For the progress of loading, and its slowest steps.
    [[nodiscard]] const AtlasLoader& loader() const { return m_loader; }
    /// The part of the debug report on textures, as HTML. Also lists them on the console.
    [[nodiscard]] std::string writeRenderInfo() const { return m_residency.report(); }

    /// Makes an image of the pixels without their `border`, and gives its id. `destroyClip` ends it.
    [[nodiscard]] int addImage(Bitmap pixels, int px = 0, int py = 0, int border = 0, Mipmaps mipmaps = Mipmaps::On);
    /// Replaces an area of an image from `addImage` with the same area of RGBA `pixels`. Fastest without mipmaps.
    void updateImage(int clip, const Bitmap& pixels, GRect area);
    void destroyClip(int clip);
    /// Enters a clip under a free id, without a resource index. Its atlases must be files of the resource base.
    void putClip(int id, Clip clip) { m_clips.put(id, std::move(clip)); }

    /// What is drawn between these two becomes the capture.
    void beginCapture();
    void endCapture();
    /// Draws a part of the capture at the origin.
    void drawCapture(float x, float y, float w, float h);
    void releaseCapture();

private:
    [[nodiscard]] const Image* measured(int clip, int frame, const char* operation) const;
    /// The frame when its atlas can be drawn now; otherwise asks for the atlas.
    [[nodiscard]] const Image* drawable(int clip, int frame);

    GRes& m_res;
    IGRender& m_render;
    ClipTable m_clips;
    AtlasLoader m_loader;
    AtlasResidency m_residency;
    IGResModelManager m_models;
    std::optional<TextureBuffer> m_capture;
};

} // namespace tessarine::viewer
