#pragma once

#include <array>
#include <vector>

struct SDL_Window;

/// The least that drawing turned sprites can cost: one vertex array and one draw call, in a window of its own. It
/// shares no code with the engine, so that it can judge it.
class BareSprites {
public:
    BareSprites(int width, int height, int count);
    ~BareSprites();
    BareSprites(const BareSprites&) = delete;
    BareSprites& operator=(const BareSprites&) = delete;

    /// Until this is called again, or for another window, OpenGL draws here.
    void makeCurrent();
    void frame();

private:
    /// x, y, u, v
    using Corner = std::array<float, 4>;

    SDL_Window* m_window;
    void* m_context;
    std::vector<Corner> m_corners;
};
