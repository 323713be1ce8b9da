/*
 * Looks up by name the OpenGL functions that the renderer and its shader programs call through
 * pointers. A missing one does not end the search, so a single run logs all that are missing.
 */
#include "viewer/media/opengl/GLEntryPoints.h"

#include "viewer/base/Log.h"

namespace tessarine::viewer {

bool GLEntryPoints::load(const Loader& loader) {
    bool complete = true;
    // The pointer type is deduced from the member that is passed, so the address from the loader
    // is cast to the matching signature. A context must be current, since a failed lookup also
    // reads the OpenGL error.
    const auto fetch = [&]<typename Function>(Function& function, const char* name) {
        function = reinterpret_cast<Function>(loader(name));
        if (!function)
            logMessage("\nLoading extension '%s' fail (%u)\n", name, glGetError());
        complete &= function != nullptr;
    };
    fetch(compressedTexImage2D, "glCompressedTexImage2D");
    // OpenGL 2 has it as an extension only.
    fetch(generateMipmap, loader("glGenerateMipmap") ? "glGenerateMipmap" : "glGenerateMipmapEXT");
    fetch(createProgram, "glCreateProgram");
    fetch(deleteProgram, "glDeleteProgram");
    fetch(linkProgram, "glLinkProgram");
    fetch(useProgram, "glUseProgram");
    fetch(getProgramiv, "glGetProgramiv");
    fetch(getProgramInfoLog, "glGetProgramInfoLog");
    fetch(createShader, "glCreateShader");
    fetch(deleteShader, "glDeleteShader");
    fetch(shaderSource, "glShaderSource");
    fetch(compileShader, "glCompileShader");
    fetch(attachShader, "glAttachShader");
    fetch(getShaderInfoLog, "glGetShaderInfoLog");
    fetch(getUniformLocation, "glGetUniformLocation");
    fetch(uniform1fv, "glUniform1fv");
    return complete;
}

} // namespace tessarine::viewer
