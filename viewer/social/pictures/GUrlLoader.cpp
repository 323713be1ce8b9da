#include "viewer/social/pictures/GUrlLoader.h"

#include "viewer/core/Engine.h"
#include "viewer/core/services/NetworkService.h"
#include "viewer/media/images/IGResImg.h"
#include "viewer/media/images/ImageDecoders.h"
#include "viewer/social/pictures/ICacheService.h"

namespace tessarine::viewer::social {

/// One picture on its way.
class GUrlLoader::Load final : public std::enable_shared_from_this<Load>, private IGHTTPHandler {
public:
    Load(GUrlLoader& loader, INetwork& network, std::string url, int minutesInCache, Listener listener)
        : m_loader(loader), m_network(network), m_url(std::move(url)), m_minutesInCache(minutesInCache),
          m_listener(std::move(listener)) {}

    void start() {
        if (std::optional<std::string> cached = m_loader.m_cache.read(m_url))
            return decodeInBackground(std::move(*cached));
        m_client = m_network.createHttp();
        m_client->setHandler(this);
        m_client->open(m_url, kTimeoutSeconds);
        m_client->send();
    }

private:
    struct Decoding {
        std::string bytes;
        Result<Bitmap> picture = Failure{};
    };

    void OnError() override { leave()->m_listener.failed(NoAnswer); }

    void OnComplete(IGHTTP& client) override {
        if (client.succeeded())
            decodeInBackground(std::string(client.getData()));
        else
            leave()->m_listener.failed(client.status());
    }

    void decodeInBackground(std::string bytes) {
        const auto decoding = std::make_shared<Decoding>(Decoding{std::move(bytes)});
        m_network.runInBackground([decoding] { decoding->picture = decode(decoding->bytes); },
                                  [decoding, weak = weak_from_this()] {
                                      if (const std::shared_ptr<Load> load = weak.lock())
                                          load->finish(*decoding);
                                  });
    }

    void finish(Decoding& decoding) {
        const bool downloaded = m_client != nullptr;
        if (!decoding.picture && downloaded)
            return leave()->m_listener.failed(NoPicture);
        if (!decoding.picture) {
            m_loader.m_cache.invalidate(m_url);
            return start();
        }
        if (downloaded)
            m_loader.m_cache.store(m_url, decoding.bytes, m_minutesInCache);
        const int px = decoding.picture->width / 2;
        const int py = decoding.picture->height / 2;
        const int clip = m_loader.m_engine.images.addImage(std::move(*decoding.picture), px, py);
        leave()->m_listener.loaded(clip);
    }

    /// Takes this load off the list. It lives as long as the result does.
    [[nodiscard]] std::shared_ptr<Load> leave() {
        std::shared_ptr<Load> self = shared_from_this();
        m_loader.m_loads.remove(self);
        return self;
    }

    GUrlLoader& m_loader;
    INetwork& m_network;
    std::string m_url;
    int m_minutesInCache;
    Listener m_listener;
    std::unique_ptr<IGHTTP> m_client;
};

GUrlLoader::GUrlLoader(Engine& engine, ICacheService& cache) : m_engine(engine), m_cache(cache) {}

GUrlLoader::~GUrlLoader() = default;

void GUrlLoader::load(const std::string& url, int minutesInCache, Listener listener) {
    if (const auto* service = m_engine.services.find<NetworkService>()) {
        m_loads.push_back(std::make_shared<Load>(*this, service->network, url, minutesInCache, std::move(listener)));
        m_loads.back()->start();
    }
}

Result<Bitmap> GUrlLoader::decode(std::string_view bytes) {
    const PictureLimits limits{.longestSide = kLargestSide};
    return decodePicture(bytes, limits);
}

} // namespace tessarine::viewer::social
