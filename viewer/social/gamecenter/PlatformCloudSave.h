#pragma once

#include "viewer/social/common/SaveRecord.h"
#include "viewer/social/gamecenter/IGCService.h"

namespace tessarine::viewer::social {

/// Keeps the options in the game service's cloud, in one copy for all players of the device. Where the current one has
/// come further in the copy than here, it replaces his game, once he has agreed to that.
class PlatformCloudSave {
public:
    explicit PlatformCloudSave(GObject& owner) : m_owner(owner) {}

    /// `service` is null where there is no such cloud. It is used only with the parameter "cloud_major".
    void setUp(IGCService* service);
    /// False when the cloud is not used, is switched off or cannot be reached.
    bool startCloudLoad();
    /// At most once in two minutes, and only over a copy that may be replaced.
    void saveToCloud();
    void handle(const CloudEvent& event);

    /// The player's choices.
    void accept();
    void switchOff();
    void askAgain();
    /// A copy that came after the player had agreed waits for this moment.
    void onScreenChange();

private:
    /// As "cloud_state.dat" holds it.
    enum class CloudState { Ask = 0, Apply = 1, Off = 2 };

    void setCloudState(CloudState state);
    void onLoad(const CloudEvent& event);
    void cloudDataCame(const GDataPtr& record);
    /// Looks for the game of another player who has taken over.
    void followPlayer();
    void resolveCloudSave(const CloudEvent& conflict);
    void applyCloudData(bool reload);
    /// The current player's, or null for a record that does not parse.
    [[nodiscard]] PlayerGame gameIn(const GDataPtr& record) const;
    [[nodiscard]] Standing ownStanding() const;
    [[nodiscard]] std::int64_t interval() const;
    [[nodiscard]] std::filesystem::path userFile(const char* name) const;

    GObject& m_owner;
    /// Null while the cloud is not used.
    IGCService* m_service = nullptr;
    std::string m_majorPath;
    CloudState m_state = CloudState::Ask;
    /// What the cloud holds, as far as this run has seen it.
    GDataPtr m_copy;
    GDataPtr m_pending;
    bool m_isAsked = false;
    /// Whose game was compared with the copy.
    int m_player = kNoId;
    std::int64_t m_lastSave = 0;
    /// A load that failed is tried again after the interval.
    std::optional<std::int64_t> m_lastLoad;
    bool m_loadRequested = false;
    KnownRecord m_known;
};

} // namespace tessarine::viewer::social
