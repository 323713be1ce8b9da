#pragma once

#include "viewer/app/ScreenSwitcher.h"
#include "viewer/app/loading/LoadingIndicator.h"
#include "viewer/media/resources/GResTxt.h"
#include "viewer/media/sound/ISoundManager.h"

#include <deque>

namespace tessarine::viewer {

/// Brings a project from its file to a running screen, one short step in each frame.
class ProjectLoader {
public:
    using SoundFactory = std::function<std::unique_ptr<ISoundManager>()>;

    ProjectLoader(Player& player, SceneStore& scenes, ScreenSwitcher& screens, LoadingIndicator& indicator,
                  SoundFactory createSoundManager);

    /// Runs the current step's handler once.
    void processLoadStep();
    /// Gives the image store its share of this frame.
    void updateBackgroundLoading();
    /// Builds the player's layout anew over the next frames.
    void reloadProject();
    /// Drops the sound manager, after every object has gone.
    void close();

private:
    void loadProject();
    void openResources();
    void loadProgressResources();
    void loadTexts();
    void loadLayout();
    void beginGlobalScreens();
    void initGlobalScreens();
    void prepareGlobalScreen();
    void loadScreenResources();
    void loadError(const std::string& message);

    Player& m_player;
    Engine& m_engine;
    SceneStore& m_scenes;
    ScreenSwitcher& m_screens;
    LoadingIndicator& m_indicator;
    SoundFactory m_createSoundManager;
    std::unique_ptr<ISoundManager> m_sound;
    GResTxt m_texts;
    /// Those that are still to be initialised; the first may be partly done.
    std::deque<GScreen*> m_globalScreens;
    bool m_globalScreenBegun = false;
    std::size_t m_stagesTotal = 0;
    std::size_t m_stagesDone = 0;
    bool m_layoutLoadedBefore = false;
};

} // namespace tessarine::viewer
