#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

class GStage;

/// The root of what is shown: the stages that its "stg" elements name. A stage may be named by several screens and
/// belongs to the one that was initialised last.
class GScreen : public GObject {
public:
    static constexpr ClassInfo kClass{"GScreen", "scr", TypeCode::Screen};

    GScreen(Engine& engine, GDataPtr params);
    const ClassInfo& classInfo() const override { return kClass; }

    /// Begins a whole visit at once: `initScreen`, every `setChildrenStep`, `finishInit`. The inherited `init`, which
    /// scripts can reach, only reads the screen's own parameters.
    void beginVisit();
    /// Loads the fonts, then attaches the stages and all below. False for a "memo" screen that was initialised before.
    bool initScreen();
    /// Initialises the next stage; true when none is left.
    bool setChildrenStep();
    void finishInit();
    /// Takes back the stages that other screens have taken, and leaves them as they are.
    void attachStages();

    void getResources(ResourceLists& lists) override;
    void draw(IGRender& render) override;
    bool mouseOver(const PointerEvent& event) override;
    bool hitTest(GVec2f) override { return false; }
    void sayToAll(Broadcast message) override;

    [[nodiscard]] std::vector<int> stageIds() const;
    [[nodiscard]] IGColor backgroundColor() const;
    /// Initialised at the start and kept, so that every screen can use its objects.
    [[nodiscard]] bool isGlobal() const { return getParamInt("gl") > 0; }
    /// Shown first when the game starts again or comes back from being minimised.
    [[nodiscard]] bool isWelcome() const { return getParamInt("gl") == kWelcome; }
    /// Whether what lies there is the current player's: from the beginning of a visit until he leaves, and always on a
    /// global screen. Only then are its saved copies written.
    [[nodiscard]] bool isInPlay() const { return m_isVisited || isGlobal(); }

    /// The screens that are likely to follow this one.
    void resetNextScrIds();
    void addNextScrId(int id);
    [[nodiscard]] bool isNextScrId(int id) const;

    /// What the window shows, in this screen's coordinates.
    GRectf visibleArea;

private:
    static constexpr int kWelcome = 2;

    [[nodiscard]] std::vector<int> listedIds(std::string_view group) const;
    void loadFonts();

    std::vector<Handle<GObject>> m_stages;
    std::size_t m_nextStage = 0;
    std::vector<int> m_nextScreenIds;
    bool m_isVisited = false;
};

/// Whether an object lies on a screen that is.
[[nodiscard]] bool isInPlay(GObject& object);

} // namespace tessarine::viewer
