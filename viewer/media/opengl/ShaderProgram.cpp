/*
 * Builds a shader program from two source files in a folder and passes numbers to it. The
 * constructor attaches both shaders, then links, and `m_linked` records the outcome. Failures are
 * logged rather than thrown, and `setUniform` does nothing unless linking succeeded.
 */
#include "viewer/media/opengl/ShaderProgram.h"

#include "viewer/base/Log.h"

#include <array>

namespace tessarine::viewer {
namespace {

// Serves shaders and programs, whose log functions have the same signature. A log longer than
// 10239 characters is cut.
void printLog(PFNGLGETSHADERINFOLOGPROC getInfoLog, GLuint object) {
    std::array<char, 10240> text{};
    GLsizei length = 0;
    getInfoLog(object, text.size(), &length, text.data());
    if (length > 0)
        logMessage("\nGRenderOGL::ShaderProgram::printLog %s", text.data());
}

} // namespace

ShaderProgram::ShaderProgram(const GLEntryPoints& gl, const DataFolders& folders, const std::string& name)
    : m_gl(gl), m_program(gl.createProgram()) {
    const std::string folder = "shaders/" + name;
    if (!attach(GL_VERTEX_SHADER, folders, folder + "/vertex.txt") ||
        !attach(GL_FRAGMENT_SHADER, folders, folder + "/fragment.txt"))
        return;
    gl.linkProgram(m_program);
    printLog(gl.getProgramInfoLog, m_program);
    GLint linked = GL_FALSE;
    gl.getProgramiv(m_program, GL_LINK_STATUS, &linked);
    m_linked = linked == GL_TRUE;
    if (!m_linked)
        logError("GRenderOGL::ShaderProgram::load ERROR %s fail", folder.c_str());
}

bool ShaderProgram::attach(GLenum kind, const DataFolders& folders, const std::string& path) {
    // A file that cannot be read and an empty one are treated alike.
    const std::string source = readDataFile(folders, path).value_or("");
    if (source.empty()) {
        logError("GRenderOGL::ShaderProgram::load ERROR %s fail", path.c_str());
        return false;
    }
    const GLuint shader = m_gl.createShader(kind);
    const char* text = source.c_str();
    // Without lengths, OpenGL reads up to the terminating zero that c_str provides.
    m_gl.shaderSource(shader, 1, &text, nullptr);
    m_gl.compileShader(shader);
    // The compile status is not asked for, but a shader that did not compile makes the link fail.
    printLog(m_gl.getShaderInfoLog, shader);
    m_gl.attachShader(m_program, shader);
    // OpenGL keeps an attached shader until its program lets go of it, so this only gives up our
    // hold.
    m_gl.deleteShader(shader);
    return true;
}

// The program must be in use, since glUniform1fv acts on the current one.
void ShaderProgram::setUniform(const std::string& name, float value) const {
    if (m_linked)
        m_gl.uniform1fv(m_gl.getUniformLocation(m_program, name.c_str()), 1, &value);
}

} // namespace tessarine::viewer
