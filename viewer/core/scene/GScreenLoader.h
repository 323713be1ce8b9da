#pragma once

#include "viewer/core/scene/GScreen.h"
#include "viewer/core/services/IGService.h"

namespace tessarine::viewer {

/// Holds the images of one screen at a time.
class GScreenLoader : public IGService {
public:
    explicit GScreenLoader(Engine& engine) : m_engine(engine) {}

    /// Starts loading. What only the last screen needs goes once this one is loaded, since it is on display till then.
    void setScreen(GScreen& screen);
    /// Notices when the image store has finished.
    void step();
    /// Loads an image that something shows unforeseen, and holds it as long as those of the screen.
    void addImage(int id) { add({.video = {id}}); }
    /// The same for all that an object needs by now, such as another level of a game.
    static void addImagesOf(GObject& object);

    [[nodiscard]] bool isLoaded() const { return m_loaded; }
    [[nodiscard]] int stepCount() const { return m_steps; }
    [[nodiscard]] const std::string& screenName() const { return m_screenName; }

private:
    void add(ResourceLists wanted);

    Engine& m_engine;
    Handle<GScreen> m_screen;
    std::string m_screenName;
    /// The last is the present screen's.
    std::vector<ResourceLists> m_held;
    int m_steps = 0;
    bool m_loaded = false;
};

} // namespace tessarine::viewer
