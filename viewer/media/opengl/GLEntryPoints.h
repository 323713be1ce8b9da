/*
 * Holds pointers to OpenGL functions that are fetched at run time, once a context exists. They are
 * null before `load`, and a function that was not found is null after it, so they may be called
 * only when `load` returned true.
 */
#pragma once

#include <functional>

#include <GL/gl.h>
#include <GL/glext.h>

namespace tessarine::viewer {

/// The functions beyond OpenGL 1.1, which a context hands out by name.
struct GLEntryPoints {
    using Loader = std::function<void*(const char* name)>;

    /// False, after logging each one, when any is missing.
    [[nodiscard]] bool load(const Loader& loader);

    PFNGLCOMPRESSEDTEXIMAGE2DPROC compressedTexImage2D = nullptr;
    // Works on the texture that is bound, not on one passed by name.
    PFNGLGENERATEMIPMAPPROC generateMipmap = nullptr;
    PFNGLCREATEPROGRAMPROC createProgram = nullptr;
    PFNGLDELETEPROGRAMPROC deleteProgram = nullptr;
    PFNGLLINKPROGRAMPROC linkProgram = nullptr;
    PFNGLUSEPROGRAMPROC useProgram = nullptr;
    PFNGLGETPROGRAMIVPROC getProgramiv = nullptr;
    PFNGLGETPROGRAMINFOLOGPROC getProgramInfoLog = nullptr;
    PFNGLCREATESHADERPROC createShader = nullptr;
    PFNGLDELETESHADERPROC deleteShader = nullptr;
    PFNGLSHADERSOURCEPROC shaderSource = nullptr;
    PFNGLCOMPILESHADERPROC compileShader = nullptr;
    PFNGLATTACHSHADERPROC attachShader = nullptr;
    PFNGLGETSHADERINFOLOGPROC getShaderInfoLog = nullptr;
    // Gives -1 for a name that the linked program does not use, and `uniform1fv` ignores that
    // location.
    PFNGLGETUNIFORMLOCATIONPROC getUniformLocation = nullptr;
    PFNGLUNIFORM1FVPROC uniform1fv = nullptr;
};

} // namespace tessarine::viewer
