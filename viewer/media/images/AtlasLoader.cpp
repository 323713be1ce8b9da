/*
 * Loads atlas pictures in small steps, so that a caller can spread the work over time. Each
 * loadStep takes the newest packet and advances it by one state: reading, decoding, adding a
 * separate alpha channel, enlarging, making hit masks, keeping a copy in memory, creating the
 * texture, and ending. Alpha and enlarging are skipped where the format does not need them, the
 * texture where it is not wanted or already there. The packet carries the file bytes and then the
 * pixels from step to step. A failure marks the atlas as broken and removes its packet.
 */
#include "viewer/media/images/AtlasLoader.h"

#include "viewer/base/Log.h"
#include "viewer/media/images/Dxt5.h"
#include "viewer/media/images/ImageDecoders.h"
#include "viewer/media/images/PageSpreader.h"
#include "viewer/media/render/IGRender.h"
#include "viewer/media/resources/GRes.h"

#include <algorithm>
#include <chrono>
#include <utility>

namespace tessarine::viewer {
namespace {

/// How each state of a packet shows in the log, and which of the timings it counts for. The memory figures of these
/// lines are not measured on the desktop.
struct StateInfo {
    const char* logFormat;
    std::size_t timing;
};
constexpr const char* kLoadLine = "\nGResImg::LoadPacket::LOAD_IMG \t\tv:    0, \tr:    0 --- %5d (%d): \t%s";
// Indexed by the value of State, so the rows must keep the order of that enumeration. Each format
// takes the clip, the file number and the name, as loadStep passes them.
constexpr StateInfo kStates[]{
    {kLoadLine, 2},
    {kLoadLine, 3},
    {kLoadLine, 3},
    {kLoadLine, 4},
    {"\nGResImg::LoadPacket::CREATE_MASK v:    0, r:    0 --- %5d(%d) : %s :", 5},
    {"\nGResImg::LoadPacket::CREATE_MEM_IMAGE v:    0, r:    0 --- %5d(%d) : %s :", 6},
    {"\nGResImg::LoadPacket::CREATE_2D_IMAGE v:    0, r:    0 --- %5d(%d) : %s", 7},
    {"\nGResImg::LoadPacket::END v:    0, r:    0 --- %5d(%d) : %s", 8},
};

constexpr const char* kStreamOwner = "GResImg::updateBackgroundLoadind";

/// All pictures together; the largest games stay far below it.
constexpr std::int64_t kMostBytes = std::int64_t{1} << 30;

// A picture held both in memory and as a texture counts twice. Pixels still travelling in a packet
// are not counted.
std::int64_t bytesInUse(const GRes& res) {
    std::int64_t bytes = 0;
    for (const auto& [fid, file] : res.files()) {
        if (file->kind != GResFile::Kind::Texture)
            continue;
        // The cast relies on files of kind Texture being Atlas objects.
        const auto& atlas = static_cast<const Atlas&>(*file);
        bytes += static_cast<std::int64_t>(atlas.ramData.data.size()) + (atlas.inVram ? atlas.videoBytes() : 0);
    }
    return bytes;
}

Result<Bitmap> decodeAs(AtlasFormat format, std::string_view bytes, const PictureLimits& limits) {
    switch (format) {
    case AtlasFormat::Png:
    case AtlasFormat::PngWithAlpha:
    case AtlasFormat::Jpeg:
    case AtlasFormat::JpegWithAlpha:
        return decodePicture(bytes, limits);
    case AtlasFormat::Dxt5:
        return readDxt5(bytes);
    case AtlasFormat::Pvr8888:
        return readPvr8888(bytes);
    default:
        return Failure{"this kind of image is not supported on the desktop"};
    }
}

// DXT5 stores a block of 4 x 4 pixels in 16 bytes, which makes one byte per pixel; that size is
// what marks compressed data here.
bool isCompressed(const Bitmap& pixels) {
    return pixels.bytesPerPixel == Bitmap::kGrey;
}

TextureFormat textureFormatOf(const Bitmap& pixels) {
    if (isCompressed(pixels))
        return TextureFormat::Dxt5;
    return pixels.bytesPerPixel == Bitmap::kRgb ? TextureFormat::Rgb : TextureFormat::Rgba;
}

Bitmap arranged(Bitmap pixels, Atlas& atlas, int longestSide) {
    auto* page = dynamic_cast<AtlasPage*>(&atlas);
    return page ? spreadPage(std::move(pixels), *page, longestSide) : enlargedToPowerOfTwo(std::move(pixels));
}

} // namespace

// Asks for a picture, or adds the wishes to a packet that already waits for it. New packets go to
// the back, where loadStep works, so they overtake older ones, even half-finished ones.
void AtlasLoader::queue(const Request& request) {
    // A packet that is past keeping its pixels cannot take on more.
    const auto waiting = std::ranges::find_if(m_queue, [&](const LoadPacket& packet) {
        return packet.texture == request.texture && packet.state <= State::CreateMemImage;
    });
    if (waiting == m_queue.end()) {
        m_queue.push_back({request});
        return;
    }
    waiting->wantVideo |= request.wantVideo;
    waiting->wantRam |= request.wantRam;
}

// Removed packets count as loaded, so that progress still adds up: with 3 of 10 loaded, dropping
// one gives 4 and leaves 6.
void AtlasLoader::drop(const Atlas& atlas) {
    m_loadedCount +=
        static_cast<int>(std::erase_if(m_queue, [&](const auto& packet) { return packet.texture == &atlas; }));
}

void AtlasLoader::cancel() {
    m_queue.clear();
    m_loadedCount = 0;
}

void AtlasLoader::restartProgress() {
    m_loadedCount = 0;
    m_queuedCount = static_cast<int>(m_queue.size());
}

void AtlasLoader::restartTimings() {
    // Clears the slowest picture and its time but keeps the label of the step.
    for (StepTiming& timing : m_timings)
        timing = {timing.step};
}

// Returns false both for an empty queue and for a failed step; after a failure, the next call goes
// on with the remaining packets.
bool AtlasLoader::loadStep() {
    if (m_queue.empty())
        return false;
    LoadPacket& packet = m_queue.back();
    Atlas& atlas = *packet.texture;
    // Copied because advance moves the packet on. The test below needs the state that was just
    // carried out, so a packet leaves only after its End step has been logged.
    const State state = packet.state;
    const StateInfo& info = kStates[static_cast<std::size_t>(state)];
    logMessage(info.logFormat, packet.clip, atlas.fid, atlas.name.c_str());

    const auto start = std::chrono::steady_clock::now();
    const Status status = advance(packet);
    const auto elapsed = (std::chrono::steady_clock::now() - start) / std::chrono::milliseconds(1);
    // Only the slowest picture of each step is kept. Times are cut to whole milliseconds, so a
    // step below 1 ms never replaces the initial entry if that is 0.
    if (StepTiming& timing = m_timings[info.timing]; elapsed > timing.slowestMs)
        timing = {timing.step, atlas.name, static_cast<int>(elapsed)};

    atlas.broken = !status;
    if (!status)
        logError("GResImg: cannot load the image %s%s: %s", atlas.dir.c_str(), atlas.name.c_str(),
                 status.reason().c_str());
    // `packet` refers into the queue and must not be used once it has been popped.
    if (!status || state == State::End) {
        m_queue.pop_back();
        ++m_loadedCount;
    }
    return status.ok();
}

// Carries out one state and sets the next one. A step that returns a failure relies on loadStep to
// remove the packet.
Status AtlasLoader::advance(LoadPacket& packet) {
    switch (packet.state) {
    case State::ReadFile:
        return readFile(packet);
    case State::Decode:
        return decode(packet);
    case State::AddAlpha:
        return addAlpha(packet);
    case State::Enlarge:
        packet.pixels = arranged(std::move(packet.pixels), *packet.texture, m_render.longestTextureSide());
        packet.state = State::CreateMask;
        break;
    case State::CreateMask:
        // All masks of the atlas are made in this one step. A missing or short mask is logged and
        // does not fail the picture.
        for (ImageFrame* frame : packet.texture->maskedImages)
            createMask(packet, *frame);
        packet.state = State::CreateMemImage;
        break;
    case State::CreateMemImage:
        createMemImage(packet);
        break;
    case State::Create2dImage:
        return create2dImage(packet);
    case State::End:
        break;
    }
    return {};
}

Status AtlasLoader::readFile(LoadPacket& packet) {
    Result<std::string> bytes = packet.texture->format == AtlasFormat::Png
                                    ? m_res.readStreamed(*packet.texture, kStreamOwner)
                                    : m_res.read(*packet.texture);
    if (!bytes)
        return bytes.failure();
    packet.bytes = std::move(*bytes);
    packet.state = State::Decode;
    return {};
}

Status AtlasLoader::decode(LoadPacket& packet) {
    const AtlasFormat format = packet.texture->format;
    // The limit shrinks as pictures fill the total: with 900 MB in use, 124 MB remain. The smaller
    // of this and the limit for a single texture applies.
    const std::int64_t room = kMostBytes - bytesInUse(m_res);
    const PictureLimits limits{.textureBytes = std::min(room, PictureLimits::kMostTextureBytes)};
    // Taking the bytes out of the packet frees the file's contents as soon as decoding is done,
    // before any further pixels are made.
    Result<Bitmap> pixels = decodeAs(format, std::exchange(packet.bytes, {}), limits);
    if (!pixels && room < PictureLimits::kMostTextureBytes)
        return Failure{pixels.reason() + "; the other pictures in use leave room for " + std::to_string(room >> 20) +
                       " MB"};
    if (!pixels)
        return pixels.failure();
    packet.pixels = std::move(*pixels);
    const auto* page = dynamic_cast<const AtlasPage*>(packet.texture);
    // The blocks of a compressed page run across its frames, and give clear pixels a colour that edges would take on.
    if (format == AtlasFormat::Dxt5 && ((page && page->places.size() > 1) || !isOpaqueDxt5(packet.pixels)))
        packet.pixels = decompressDxt5(packet.pixels);
    // Decompressed pages are no longer one byte per pixel and so take the Enlarge step like other
    // pictures. Data that stays compressed skips it and keeps its size.
    if (format == AtlasFormat::JpegWithAlpha || format == AtlasFormat::PngWithAlpha)
        packet.state = State::AddAlpha;
    else
        packet.state = isCompressed(packet.pixels) ? State::CreateMask : State::Enlarge;
    return {};
}

// Merges the opacity from a second file into the decoded picture. This has to come before Enlarge,
// which may change the size that both must share.
Status AtlasLoader::addAlpha(LoadPacket& packet) {
    const GResFile* file = m_res.findFile(packet.texture->alphaFid, GResFile::Kind::AlphaChannel);
    if (!file)
        return Failure{"the index does not list its alpha channel"};
    const Result<std::string> bytes = m_res.readStreamed(*file, kStreamOwner);
    const Result<Bitmap> alpha = bytes ? decodeAlphaPlane(*bytes) : bytes.failure();
    if (!alpha)
        return Failure{"alpha channel " + file->name + ": " + alpha.reason()};
    if (alpha->width != packet.pixels.width || alpha->height != packet.pixels.height)
        return Failure{"its alpha channel " + file->name + " has another size"};

    // The loop writes to every pixel's alpha byte, so the pixels need four channels first. The
    // size check above lets one index serve both pictures.
    packet.pixels = convertedToRgba(std::move(packet.pixels));
    for (std::size_t i = 0; i < alpha->data.size(); ++i)
        packet.pixels.data[i * Bitmap::kRgba + Bitmap::kAlpha] = alpha->data[i];
    packet.state = State::Enlarge;
    return {};
}

// Gives a frame its hit mask unless it already has one, which makes loading the same atlas again
// cheap. Errors are only logged, and the frame then stays without a mask.
void AtlasLoader::createMask(const LoadPacket& packet, ImageFrame& frame) {
    if (frame.mask)
        return;
    const GResFile* file = m_res.findFile(frame.hid, GResFile::Kind::HitMask);
    if (!file) {
        logError("GResImg::loadPacketCREATE_MASK_FROM_FILE ERROR alpha mask file doesn't exists for clip %d, img %d",
                 packet.clip, packet.image);
        return;
    }
    logMessage("\nGResImg::LoadPacket::CREATE_MASK \tv:    0, \tr:    0 --- x=%d,y=%d,w=%d,h=%d (%d): \t%s", frame.tx,
               frame.ty, frame.cw, frame.ch, frame.hid, file->name.c_str());
    // A mask is packed together with its atlas.
    std::optional<std::string> packed = m_res.getResData(packet.texture->pack, frame.hid);
    Result<std::string> bytes = packed ? std::move(*packed) : m_res.read(*file);
    if (!bytes) {
        logError("GResImg::LoadPacket::CREATE_MASK ERROR: %s", bytes.reason().c_str());
        return;
    }
    frame.mask = HitMask::fromFile(frame.cw, frame.ch, std::move(*bytes));
    if (!frame.mask)
        logError("GResImg::LoadPacket::CREATE_MASK ERROR: %s is too short for its image", file->name.c_str());
}

void AtlasLoader::createMemImage(LoadPacket& packet) {
    Atlas& atlas = *packet.texture;
    // These are the dimensions after enlarging, not those in the file.
    atlas.width = packet.pixels.width;
    atlas.height = packet.pixels.height;
    if (packet.wantRam && !atlas.inRam()) {
        // The copy in memory is always uncompressed. The packet's pixels are copied and not moved,
        // because the texture step may still need them.
        atlas.ramData = isCompressed(packet.pixels) ? decompressDxt5(packet.pixels) : packet.pixels;
        logMessage("\nGResImg::LoadPacket::LOAD_TO_RAM v:    0, r:    0 --- %5d(%d) : %s : ", packet.clip, atlas.fid,
                   atlas.name.c_str());
    }
    packet.state = packet.wantVideo && !atlas.inVram ? State::Create2dImage : State::End;
}

Status AtlasLoader::create2dImage(LoadPacket& packet) {
    Atlas& atlas = *packet.texture;
    packet.state = State::End;
    // Checked again because a newer packet for the same atlas may have created the texture since
    // createMemImage chose this state.
    if (!atlas.inVram)
        atlas.rendererSlot = m_render.createTexture(textureFormatOf(packet.pixels), packet.pixels, atlas.fid);
    atlas.inVram = atlas.rendererSlot != kNoTexture;
    return atlas.inVram ? Status() : Failure{"the graphics driver does not take it"};
}

} // namespace tessarine::viewer
