#include "benchmarks/sprites/BareSprites.h"

#include <cmath>
#include <numbers>
#include <random>

#include <SDL.h>
#include <SDL_opengl.h>

BareSprites::BareSprites(int width, int height, int count)
    : m_window(SDL_CreateWindow("Bare sprites", 0, 0, width, height, SDL_WINDOW_OPENGL)),
      m_context(SDL_GL_CreateContext(m_window)) {
    constexpr int kSide = 32;
    std::mt19937 random;
    const auto upTo = [&](double end) {
        return std::uniform_real_distribution<float>(0, static_cast<float>(end))(random);
    };
    for (int i = 0; i < count; ++i) {
        const float x = upTo(width);
        const float y = upTo(height);
        const float angle = upTo(2 * std::numbers::pi);
        const float sine = std::sin(angle) * kSide / 2;
        const float cosine = std::cos(angle) * kSide / 2;
        const Corner topLeft{x - cosine + sine, y - sine - cosine, 0, 0};
        const Corner bottomLeft{x - cosine - sine, y - sine + cosine, 0, 1};
        const Corner bottomRight{x + cosine - sine, y + sine + cosine, 1, 1};
        const Corner topRight{x + cosine + sine, y + sine - cosine, 1, 0};
        m_corners.insert(m_corners.end(), {topLeft, bottomLeft, bottomRight, topLeft, bottomRight, topRight});
    }

    const std::vector<std::array<GLubyte, 4>> pixels(kSide * kSide, {200, 120, 40, 160});
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, kSide, kSide, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glEnable(GL_TEXTURE_2D);
    glEnable(GL_BLEND);
    glBlendFunc(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
    glOrtho(0, width, height, 0, -1, 1);
    glEnableClientState(GL_VERTEX_ARRAY);
    glEnableClientState(GL_TEXTURE_COORD_ARRAY);
    glVertexPointer(2, GL_FLOAT, sizeof(Corner), &m_corners.front()[0]);
    glTexCoordPointer(2, GL_FLOAT, sizeof(Corner), &m_corners.front()[2]);
}

BareSprites::~BareSprites() {
    SDL_GL_DeleteContext(m_context);
    SDL_DestroyWindow(m_window);
}

void BareSprites::makeCurrent() {
    SDL_GL_MakeCurrent(m_window, m_context);
}

void BareSprites::frame() {
    glClear(GL_COLOR_BUFFER_BIT);
    glDrawArrays(GL_TRIANGLES, 0, static_cast<GLsizei>(m_corners.size()));
    SDL_GL_SwapWindow(m_window);
}
