#pragma once

#include "common/files/Result.h"
#include "viewer/media/images/ImageRecords.h"

#include <array>
#include <string>
#include <vector>

namespace tessarine::viewer {

class GRes;
class IGRender;

/// Brings queued atlases into memory in short steps, the newest first, so that loading spreads over frames.
class AtlasLoader {
public:
    /// What is wanted of an atlas, and the frame that asked.
    struct Request {
        Atlas* texture = nullptr;
        int clip = 0;
        int image = 0;
        bool wantVideo = false;
        bool wantRam = false;
    };
    /// The file that took longest over a step.
    struct StepTiming {
        const char* step;
        std::string slowestFile;
        int slowestMs = 0;
    };

    AtlasLoader(GRes& res, IGRender& render) : m_res(res), m_render(render) {}

    /// Joins the atlas's earlier request, when that is still waiting.
    void queue(const Request& request);
    void drop(const Atlas& atlas);
    void cancel();
    /// Starts the count of progress anew with what is queued now.
    void restartProgress();
    /// Forgets how long each step has taken.
    void restartTimings();
    bool loadStep();

    [[nodiscard]] bool hasPendingLoads() const { return !m_queue.empty(); }
    [[nodiscard]] std::vector<Request> requests() const { return {m_queue.begin(), m_queue.end()}; }
    [[nodiscard]] int loadedCount() const { return m_loadedCount; }
    [[nodiscard]] int queuedCount() const { return m_queuedCount; }
    [[nodiscard]] const std::array<StepTiming, 9>& loadSteps() const { return m_timings; }

private:
    enum class State { ReadFile, Decode, AddAlpha, Enlarge, CreateMask, CreateMemImage, Create2dImage, End };
    struct LoadPacket : Request {
        State state = State::ReadFile;
        std::string bytes;
        Bitmap pixels;
    };

    Status advance(LoadPacket& packet);
    Status readFile(LoadPacket& packet);
    Status decode(LoadPacket& packet);
    Status addAlpha(LoadPacket& packet);
    void createMask(const LoadPacket& packet, ImageFrame& frame);
    void createMemImage(LoadPacket& packet);
    Status create2dImage(LoadPacket& packet);

    GRes& m_res;
    IGRender& m_render;
    std::vector<LoadPacket> m_queue;
    int m_loadedCount = 0;
    int m_queuedCount = 0;
    std::array<StepTiming, 9> m_timings{{{"TEXTURE_INIT"},
                                         {"TEXTURE_FILE_OPENED"},
                                         {"TEXTURE_INFO_READ"},
                                         {"TEXTURE_IMAGE_READ"},
                                         {"BITMAP_TO_POWER_2"},
                                         {"CREATE_MASK"},
                                         {"CREATE_MEM_IMAGE"},
                                         {"CREATE_2D_IMAGE"},
                                         {"END"}}};
};

} // namespace tessarine::viewer
