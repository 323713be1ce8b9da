#pragma once

#include "viewer/core/services/IGService.h"
#include "viewer/widgets/basic/displays/GCounter.h"

namespace tessarine::viewer {

/// Keeps the scripts' requests for content packs, and tells their objects how each download goes.
class GCustomPackageDownloaderHandler : public IGService, public IDownloads {
public:
    explicit GCustomPackageDownloaderHandler(Engine& engine) : m_engine(engine) {}

    void request(DownloadInfo info) override { m_requests.push_back(std::move(info)); }
    /// Only a counter is taken.
    void setProgressObject(int objectId) override;

    void onStarted(const std::string& packName);
    void onProgress(const std::string& packName, float fraction);
    void onLoaded(const std::string& packName);
    void onError(const std::string& packName, int errorType);

private:
    void tell(const StateTarget& target) const;
    void fillProgress() const;

    Engine& m_engine;
    std::vector<DownloadInfo> m_requests;
    Handle<GCounter> m_progress;
};

} // namespace tessarine::viewer
