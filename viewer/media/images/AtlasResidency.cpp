/*
 * Counts which clip images need their atlas in video memory or RAM, queues atlases that are
 * missing and releases those that no image needs. Static atlases follow the load and unload lists;
 * dynamic ones are asked for when drawn and paid for with a charge against the budget. A charge
 * lasts from the request until release() or refundDropped() removes it, so it also marks an atlas
 * as already asked for. Textures leave video memory through release(), which keeps the loader's
 * queue, the renderer and the charges in step.
 */
#include "viewer/media/images/AtlasResidency.h"

#include "viewer/base/Log.h"
#include "viewer/media/render/IGRender.h"
#include "viewer/media/resources/GRes.h"

#include <algorithm>
#include <cinttypes>
#include <utility>

namespace tessarine::viewer {
namespace {

void logUnloadList(const char* memory, std::span<const int> clips) {
    logMessage("\nIGResImg::unloadResources from %s (%zu): ", memory, clips.size());
    for (const int clip : clips)
        logMessage("%d; ", clip);
    logMessage("\n");
}

} // namespace

void AtlasResidency::loadResources(std::span<const int> videoClips, std::span<const int> ramClips) {
    logMessage("\nIGResImg::loadResources: before load in vram atlases: %d\n\n", m_render.statistics().liveTextures);
    logMessage("\nIGResImg::loadResources in Video (%zu): ", videoClips.size());
    logMessage("\nIGResImg::loadResources in RAM (%zu): ", ramClips.size());
    for (const int clip : videoClips) {
        // An id out of range is only logged; addUse() finds no clip for it and does nothing.
        if (!m_clips.inRange(clip))
            logWithConsole("\nIGResImg::loadResources: Invalid clipID=%d\n", clip);
        addUse(clip, Memory::Video);
    }
    for (const int clip : ramClips)
        addUse(clip, Memory::Ram);
    // Comes after both lists, so that the total printed below covers the RAM requests too.
    m_loader.restartProgress();

    logMessage("\n");
    logMessage("\nIGResImg::loadResources atlases queue (%d): ", m_loader.queuedCount());
    for (const auto& [atlas, clip, image, wantVideo, wantRam] : m_loader.requests()) {
        logMessage("\nIGResImg::loadResources atlas: fid=%d (%s) clip=%d im=%d vram=%d ram=%d; ", atlas->fid,
                   atlas->name.c_str(), clip, image, wantVideo, wantRam);
    }
    logMessage("\n");
}

// An image counts its uses, while its atlas counts the images in use. If two screens load a clip
// with three images on one static atlas, each image reaches 2 but videoFrames stays at 3.
void AtlasResidency::addUse(int clipId, Memory memory) {
    ImageClip* clip = m_clips.find(clipId);
    const bool video = memory == Memory::Video;
    for (int image = 0; clip && image < std::ssize(clip->images); ++image) {
        ImageFrame& frame = clip->images[image];
        const bool firstUse = ++(video ? frame.vramUses : frame.ramUses) == 1;
        Atlas* atlas = frame.texture;
        // A dynamic atlas takes no video count, since drawing brings it in. The image's own count
        // has already risen here, and removeUse() lowers it before the same test, which keeps the
        // two in balance.
        if (!atlas || (video && atlas->dynamic))
            continue;
        if (firstUse)
            ++(video ? atlas->videoFrames : atlas->ramFrames);
        // Asked of the atlas and not of the counts, since an earlier request may have been cancelled.
        if (!clip->dynamic && !(video ? atlas->inVram : atlas->inRam()))
            m_loader.queue({atlas, clipId, image, video, !video});
    }
}

void AtlasResidency::unloadResources(std::span<const int> videoClips, std::span<const int> ramClips) {
    logUnloadList("VIDEO", videoClips);
    logUnloadList("RAM", ramClips);
    int released = 0;
    for (const int clip : ramClips)
        released += removeUse(clip, Memory::Ram);
    for (const int clip : videoClips)
        released += removeUse(clip, Memory::Video);
    logMessage("\nIGResImg::unloadResources: unloaded atlases %d\n", released);
    logMessage("\nIGResImg::unloadResources: after unload in vram atlases: %d\n", m_render.statistics().liveTextures);
}

int AtlasResidency::removeUse(int clipId, Memory memory) {
    if (!m_clips.inRange(clipId))
        logMessage("\nIGResImg::unloadResources ERROR wrong clip id = %d", clipId);
    ImageClip* clip = m_clips.find(clipId);
    if (!clip)
        return 0;
    const bool video = memory == Memory::Video;
    int released = 0;
    for (ImageFrame& frame : clip->images) {
        int& uses = video ? frame.vramUses : frame.ramUses;
        Atlas* atlas = frame.texture;
        // The order of the tests matters: a count of zero is skipped before it could go negative,
        // and only the step from 1 to 0 goes on to the atlas's own count.
        if (uses == 0 || --uses > 0 || !atlas || (video && atlas->dynamic))
            continue;
        --(video ? atlas->videoFrames : atlas->ramFrames);
        // The RAM copy can go while the texture stays for images that still need it in video
        // memory.
        if (atlas->ramFrames == 0 && atlas->inRam()) {
            atlas->ramData = {};
            logMessage("\nIGResImg::unloadResources: UNLOAD_FROM_RAM v:    0, r:    0 --- %5d ", clipId);
        }
        // A dynamic atlas is left alone here; unloadSpace() takes it when the budget needs the
        // room.
        if (atlas->useCount() == 0 && !atlas->dynamic) {
            releaseUnused(clipId, frame);
            ++released;
        }
    }
    return released;
}

void AtlasResidency::releaseUnused(int clipId, ImageFrame& frame) {
    Atlas& atlas = *frame.texture;
    release(atlas);
    // The atlas of a dynamic clip leaves the file table as well. The frame's pointer is cleared
    // before removeFile(), and the atlas reference is not used after it.
    if (m_clips.find(clipId)->dynamic) {
        m_res.removeFile(std::exchange(frame.texture, nullptr)->fid);
        logMessage("\nIGResImg::unloadResources: UNLOAD_FROM_VIDEO v:    0, r:    0 clip: %d", clipId);
    } else {
        logMessage("\nIGResImg::unloadResources: UNLOAD_FROM_VIDEO v:    0, r:    0 atlas: fid=%d (%s)", atlas.fid,
                   atlas.name.c_str());
    }
}

void AtlasResidency::release(Atlas& atlas) {
    // Dropped from the queue first, so that no later step goes on filling an atlas that has been
    // given up.
    m_loader.drop(atlas);
    m_render.releaseTexture(std::exchange(atlas.rendererSlot, kNoTexture));
    atlas.inVram = false;
    // Pixels that some image still needs in RAM survive the loss of the texture.
    if (atlas.ramFrames == 0)
        atlas.ramData = {};
    std::erase_if(m_charges, [&](const Charge& charge) { return charge.atlas == &atlas; });
}

bool AtlasResidency::drawable(Atlas& atlas, int clip, int image) {
    // Stamped even when the atlas is not loaded yet, so that its age is right once unloadSpace()
    // compares it.
    atlas.lastDrawnFrame = m_render.frameCount();
    if (!atlas.inVram)
        requestTexture(atlas, clip, image);
    return atlas.inVram;
}

void AtlasResidency::requestTexture(Atlas& atlas, int clip, int image) {
    // A charge means loaded or already asked for, so drawing the atlas on every frame while it
    // loads does not queue it again.
    if (!atlas.dynamic || atlas.broken || std::ranges::count(m_charges, &atlas, &Charge::atlas) > 0)
        return;
    const std::int64_t size = atlas.videoBytes();
    if (m_isLimit && size > m_budget) {
        logMessage("\nIGResImg::DynamicTextureManager::requestTexture ERROR fid:%d(%s) textureSize(%" PRId64
                   ")>dynamicBufferSize(%d), so you have to change GameMemory->DYNAMIC_TEXTURES parameter",
                   atlas.fid, atlas.name.c_str(), size, m_budget);
        return;
    }
    // Asks for the overrun, but at least for the atlas's own size. With a budget of 24 MB, 20 in
    // use and 8 wanted, the overrun is 4 and 8 is asked for; with 30 in use, possible only without
    // a limit, it is 14. Without a limit a failure is ignored and the atlas goes over the budget.
    if (used() + size > m_budget && !unloadSpace(std::max(size, used() + size - m_budget)) && m_isLimit) {
        logMessage("\nIGResImg::DynamicTextureManager::requestTexture ERROR can't unload %" PRId64 " space", size);
        return;
    }
    // Charged at the request and not when loaded, so that several requests in one frame cannot
    // count on the same room.
    m_charges.push_back({&atlas, size});
    logMessage("\nIGResImg::DynamicTextureManager::requestTexture fid:%d(%s),bufSize:%" PRId64 ", bufMaxSize:%d",
               atlas.fid, atlas.name.c_str(), used(), m_budget);
    m_loader.queue({&atlas, clip, image, true, false});
}

bool AtlasResidency::unloadSpace(std::int64_t bytes) {
    logMessage("\nIGResImg::DynamicTextureManager::unloadSpace %" PRId64, bytes);
    // A copy, because release() erases from m_charges during the loop.
    std::vector<Charge> oldestFirst = m_charges;
    std::ranges::stable_sort(oldestFirst, {}, [](const Charge& charge) { return charge.atlas->lastDrawnFrame; });
    std::int64_t freed = 0;
    for (const auto& [atlas, charged] : oldestFirst) {
        // Its pixels for RAM are still to come, and release() would drop that request from the
        // queue too.
        const bool awaitsPixels = atlas->ramFrames > 0 && !atlas->inRam();
        // Without a limit, what the last frame has shown is not taken away to come back at once.
        const int framesAgo = m_render.frameCount() - atlas->lastDrawnFrame;
        // With the frame count at 100, an atlas last drawn in frame 99 may go under a limit but
        // stays without one. What has been released stays so even if the total falls short.
        if (freed >= bytes || !atlas->inVram || awaitsPixels || framesAgo < (m_isLimit ? 1 : 2))
            continue;
        logMessage("\nIGResImg::DynamicTextureManager::unloadSpace unload texture fid:%d(%s)", atlas->fid,
                   atlas->name.c_str());
        release(*atlas);
        freed += charged;
    }
    return freed >= bytes;
}

void AtlasResidency::refundDropped() {
    const std::vector<AtlasLoader::Request> queued = m_loader.requests();
    // An atlas that left the queue without reaching video memory loses its charge, so the next
    // draw can ask for it again unless it is marked broken.
    std::erase_if(m_charges, [&](const Charge& charge) {
        return !charge.atlas->inVram && std::ranges::count(queued, charge.atlas, &AtlasLoader::Request::texture) == 0;
    });
}

std::int64_t AtlasResidency::used() const {
    std::int64_t bytes = 0;
    for (const Charge& charge : m_charges)
        bytes += charge.bytes;
    return bytes;
}

std::vector<const Atlas*> AtlasResidency::atlasesInVram(bool dynamic) const {
    std::vector<const Atlas*> atlases;
    for (const auto& [fid, file] : m_res.files()) {
        // The table holds more than atlases; the cast gives null for the rest.
        const auto* atlas = dynamic_cast<const Atlas*>(file.get());
        if (atlas && atlas->inVram && atlas->dynamic == dynamic)
            atlases.push_back(atlas);
    }
    return atlases;
}

std::string AtlasResidency::report() const {
    std::int64_t staticBytes = 0;
    for (const Atlas* atlas : atlasesInVram(false))
        staticBytes += atlas->videoBytes();
    const int textures = m_render.statistics().liveTextures;
    // Cleared first, since reportAtlases() adds to the same console lines while it builds the
    // HTML.
    consoleLines().clear();
    // The dynamic share is the sum of the charges, so it includes atlases still in the queue,
    // which the lists below leave out.
    consoleLog("Textures: %d, VRAM memory: %" PRId64 " \n", textures, staticBytes + used());

    std::string html = "<H1>Render info: </H1>\n";
    html +=
        formatText("<H2>Textures in VRAM Count: %d, VRAM memory: %" PRId64 " </H2>\n", textures, staticBytes + used());
    html += formatText("<UL>\n<LI><B></B> Static textures VRAM memory: %" PRId64 ": </UL>\n", staticBytes);
    html += reportAtlases(false);
    html += formatText("<UL>\n<LI><B></B> Dynamic textures VRAM memory: %" PRId64 ", VRAM memory maximum: %d: </UL>\n",
                       used(), m_budget);
    return html + reportAtlases(true);
}

std::string AtlasResidency::reportAtlases(bool dynamic) const {
    std::string html = "<UL>\n";
    for (const Atlas* atlas : atlasesInVram(dynamic)) {
        html += formatText("<UL>\n<LI><B></B> [%s] \n"
                           "fid=%d, w=%d, h=%d, refCount=%d, dataInRam=%d\n, drawBPF=0, lastFrame=%d</UL>\n",
                           atlas->name.c_str(), atlas->fid, atlas->width, atlas->height, atlas->useCount(),
                           atlas->inRam(), atlas->lastDrawnFrame);
        consoleLog("[%s] fid=%d, w=%d, h=%d, useCount=%d, dataInRam=%d, drawBPF=0, lastFrame=%d", atlas->name.c_str(),
                   atlas->fid, atlas->width, atlas->height, atlas->useCount(), atlas->inRam(), atlas->lastDrawnFrame);
    }
    return html + "</UL>\n";
}

} // namespace tessarine::viewer
