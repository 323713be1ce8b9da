#pragma once

#include "viewer/core/GObject.h"
#include "viewer/media/resources/GResFile.h"
#include "viewer/media/video/IGVideoPlayer.h"

namespace tessarine::viewer {

/// Shows a video clip, and switches the objects of "nst" when it ends or those of "nstErr" when it fails. One that
/// has no "nstErr" goes on as at the end.
class GVideo : public GObject, private IGVideoEventListener {
public:
    static constexpr ClassInfo kClass{"GVideo", "video", TypeCode{38}};
    enum class State { Idle, First, Play, Pause, Resume, Stop };

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    /// Keeps the player, and its place in the clip, while the files stay the same.
    void start() override;
    void timer(float dt) override;
    void draw(IGRender& render) override;
    void sayToAll(Broadcast message) override;
    /// Before its start and after its end, what lies below is seen and takes the clicks.
    bool hitTest(GVec2f point) override;
    /// What lies in a clip that is not drawn as an image is seen along with its pictures only.
    bool hasFadedOut() const override { return !m_player || !m_player->hasFrame() || GObject::hasFadedOut(); }

    /// Null without a clip.
    [[nodiscard]] const IGVideoPlayer* player() const { return m_player.get(); }

protected:
    void readParams() override;
    void onShownAgain() override;
    void enterState(int code) override;
    void onDestroy() override { m_player.reset(); }

private:
    /// A clip's loose file, and its place in the packed data.
    struct Source {
        std::string path;
        int fid = 0;
        int pack = 0;
    };

    bool isSeen() const override;
    void onPlayEnd() override;
    void onPlayError(std::string_view message) override;
    [[nodiscard]] Source findSource(std::string_view resourceKey, std::string_view fileKey) const;
    /// Empty, after logging it, for a clip that is not there.
    [[nodiscard]] std::string bytesOf(const Source& source) const;
    [[nodiscard]] bool openPlayer();
    void enterFirstState();
    void preparePlayer();
    void noteStart(bool started);
    [[nodiscard]] GRect windowArea() const;

    /// Shared, since the end of a clip may cause the `init` that replaces its player.
    std::shared_ptr<IGVideoPlayer> m_player;
    Source m_colour;
    Source m_alpha;
    /// Whether it was asked to play and not only to show its first picture.
    bool m_isToEnd = false;
    /// Since it was last asked to play.
    bool m_hasEnded = false;
    bool m_startFailed = false;
    /// The next tick reports the failure.
    bool m_isErrorDue = false;
};

} // namespace tessarine::viewer
