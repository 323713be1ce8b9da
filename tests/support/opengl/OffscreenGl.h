#pragma once

#include "tests/support/files/TestFolders.h"
#include "tests/support/media/TestFiles.h"
#include "viewer/media/render/IGRender.h"
#include "viewer/media/render/StillFrames.h"
#include "viewer/platform/window/OWindow.h"

#include <cstdlib>
#include <memory>
#include <stdexcept>
#include <string_view>

namespace tessarine::test {

/// The real renderer on a real OpenGL context, in a window that needs no display. One at a time, up to 1024 x 768.
class OffscreenGl {
    template <typename T>
    static T required(Result<T> result) {
        if (!result)
            throw std::runtime_error(result.reason());
        return std::move(*result);
    }

public:
    /// Not on Windows, whose tests have no screen. What needs it is skipped there for this reason.
    [[nodiscard]] static bool isAvailable() { return std::string_view(std::getenv("SDL_VIDEODRIVER")) != "dummy"; }
    static constexpr char kAbsence[] = "Windows has no OpenGL without a screen.";

    OffscreenGl(int width, int height)
        : window(required(viewer::OWindow::create({width, height}))),
          device(required(window->createRenderer({binFolder()}))) {
        render.init(width, height);
    }

    /// Of the frame that is being drawn.
    [[nodiscard]] viewer::IGColor pixel(int x, int y) { return colorAt(render.readPixels(), x, y); }

    std::unique_ptr<viewer::OWindow> window;
    std::unique_ptr<viewer::GRenderOGL> device;
    viewer::StillFrames frames{*device};
    viewer::IGRender render{frames};
};

} // namespace tessarine::test
