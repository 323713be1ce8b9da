#pragma once

#include "common/files/Result.h"
#include "viewer/media/images/Bitmap.h"

#include <functional>
#include <list>
#include <memory>

namespace tessarine::viewer {
class Engine;
} // namespace tessarine::viewer

namespace tessarine::viewer::social {

class ICacheService;

/// Turns an address into an image resource, from the cache or from its server. Decoding is done beside the game.
class GUrlLoader {
public:
    static constexpr int kLargestSide = 2048;
    static constexpr float kTimeoutSeconds = 15;
    /// Why there is no picture. A server's refusal is given as its HTTP status instead.
    enum Error { NoAnswer = 1, NoPicture = 2 };
    struct Listener {
        /// Whoever hears this owns the image.
        std::function<void(int clipId)> loaded;
        std::function<void(int errorCode)> failed;
    };

    GUrlLoader(Engine& engine, ICacheService& cache);
    ~GUrlLoader();

    /// The listener hears of it in a later frame. In an engine without a network it never does.
    void load(const std::string& url, int minutesInCache, Listener listener);
    /// A PNG or a JPEG.
    static Result<Bitmap> decode(std::string_view bytes);

private:
    class Load;

    Engine& m_engine;
    ICacheService& m_cache;
    std::list<std::shared_ptr<Load>> m_loads;
};

} // namespace tessarine::viewer::social
