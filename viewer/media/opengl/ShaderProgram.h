#pragma once

#include "viewer/media/DataFolders.h"
#include "viewer/media/opengl/GLEntryPoints.h"

#include <string>

namespace tessarine::viewer {

/// The GLSL program of "shaders/<name>/vertex.txt" and "fragment.txt".
class ShaderProgram {
public:
    /// A program that is missing or does not link is logged, and using it then changes nothing.
    ShaderProgram(const GLEntryPoints& gl, const DataFolders& folders, const std::string& name);
    ~ShaderProgram() { m_gl.deleteProgram(m_program); }
    ShaderProgram(const ShaderProgram&) = delete;
    ShaderProgram& operator=(const ShaderProgram&) = delete;

    void use() const { m_gl.useProgram(m_linked ? m_program : 0); }
    /// While the program is in use. A name that it does not have is skipped.
    void setUniform(const std::string& name, float value) const;

private:
    bool attach(GLenum kind, const DataFolders& folders, const std::string& path);

    const GLEntryPoints& m_gl;
    GLuint m_program;
    bool m_linked = false;
};

} // namespace tessarine::viewer
