/*
 * Builds an OpenGL ES program from the common vertex shader and a fragment shader that is joined
 * to the common picture reader, then sets its uniforms for drawing. The constructor fixes the
 * texture units and looks up the locations once. Use has to come before SetPicture and SetMasking,
 * since glUniform writes to whichever program is current.
 */
#include "engine/stage/ShaderProgram.h"

#include "engine/stage/Texture.h"

#include <array>
#include <span>
#include <stdexcept>
#include <string>

namespace Engine
{

namespace
{

// The locations are the contract with whoever supplies the vertices. Position gets a 1 as its
// third part, so the last column of View moves it, and w stays 1, so Depth causes no perspective.
constexpr char vertexShader[] = R"(#version 300 es
uniform mat3x2 View;
layout(location = 0) in vec2 Position;
layout(location = 1) in vec2 Uv;
layout(location = 2) in vec4 Light;
layout(location = 3) in float GradientRow;
layout(location = 4) in float Swelling;
layout(location = 5) in float Depth;
out vec2 PictureUv;
out vec4 PictureLight;
out float Row;
out float PictureSwelling;

void main()
{
    gl_Position = vec4(View * vec3(Position, 1), Depth, 1);
    PictureUv = Uv;
    PictureLight = Light;
    Row = GradientRow;
    PictureSwelling = Swelling;
}
)";

// Reads a picture. One that is pressed together along one side, like the middle of a frame, stays sharp
// along the other. An edge becomes as soft as one pixel of the screen, in whatever size it is shown.
constexpr char pictureReader[] = R"(#version 300 es
precision mediump float;
uniform mediump sampler2D Picture;
uniform float EdgeReach; // 0 when the picture holds colours
uniform mediump sampler2D Masks;
uniform vec4 MaskChannel;
uniform float WithoutMask;
in highp vec2 PictureUv;
in float PictureSwelling;

float Opening()
{
    return WithoutMask + dot(texelFetch(Masks, ivec2(gl_FragCoord.xy), 0), MaskChannel);
}

vec4 Texel()
{
    highp vec2 size = vec2(textureSize(Picture, 0));
    highp float across = length(dFdx(PictureUv) * size);
    highp float down = length(dFdy(PictureUv) * size);
    vec4 texel = textureLod(Picture, PictureUv, log2(min(across, down)));
    if (EdgeReach == 0.0)
        return texel;
    float inside = (texel.r - 0.5) * 2.0 * EdgeReach + PictureSwelling;
    return vec4(clamp(0.5 + inside / min(across, 2.0 * EdgeReach), 0.0, 1.0));
}
)";

// The texts are compiled as if they were one, each ending at its null character. Throws with the
// compiler's log, cut to fit the buffer.
GLuint Compile(GLenum kind, std::span<const char* const> texts)
{
    const GLuint shader = glCreateShader(kind);
    glShaderSource(shader, GLsizei(texts.size()), texts.data(), nullptr);
    glCompileShader(shader);
    GLint isCompiled = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &isCompiled);
    if (!isCompiled)
    {
        char reason[1000] = "";
        glGetShaderInfoLog(shader, sizeof reason, nullptr, reason);
        throw std::runtime_error(std::string("A shader cannot be compiled: ") + reason);
    }
    return shader;
}

} // namespace

ShaderProgram::ShaderProgram(const char* fragmentShader)
    : _name(glCreateProgram())
{
    // The reader comes first because it holds the #version line, which must open the source; the
    // given fragment shader therefore must not have its own.
    const GLuint shaders[] = {Compile(GL_VERTEX_SHADER, std::array{vertexShader}),
                              Compile(GL_FRAGMENT_SHADER, std::array{pictureReader, fragmentShader})};
    for (const GLuint shader : shaders)
        glAttachShader(_name, shader);
    glLinkProgram(_name);
    // Attached shaders are only marked here and live on until the program lets go of them.
    for (const GLuint shader : shaders)
        glDeleteShader(shader);
    GLint isLinked = 0;
    glGetProgramiv(_name, GL_LINK_STATUS, &isLinked);
    if (!isLinked)
        throw std::runtime_error("A shader program cannot be linked.");
    // The units are kept in the program, so setting them once is enough, but it has to be current
    // for that.
    glUseProgram(_name);
    glUniform1i(Uniform("Picture"), PictureUnit);
    glUniform1i(Uniform("Gradient"), GradientUnit);
    glUniform1i(Uniform("Masks"), MaskUnit);
    _view = Uniform("View");
    _edgeReach = Uniform("EdgeReach");
    _maskChannel = Uniform("MaskChannel");
    _withoutMask = Uniform("WithoutMask");
}

void ShaderProgram::Use(const Projection& projection) const
{
    glUseProgram(_name);
    // Reads six floats in a row from X.x on, two for each column, so the layout of Projection must
    // match.
    glUniformMatrix3x2fv(_view, 1, GL_FALSE, &projection.X.x);
}

void ShaderProgram::SetPicture(const Texture* texture) const
{
    // A reach of 0, also for no texture, makes Texel return the colours as they are. Otherwise red
    // counts as a distance: 0.5 without swelling lies on the edge and gives 0.5.
    glUniform1f(_edgeReach, texture && texture->Filtering() == Filter::Edges ? EdgeReach : 0);
}

// Opening adds WithoutMask to the weighted mask. For a mask value of 0.3, Inside gives 0 + 0.3,
// None gives 1 + 0, and any other masking gives 1 - 0.3 = 0.7. The channel is counted across
// textures, and only its place within one is used here.
void ShaderProgram::SetMasking(Masking masking, int channel) const
{
    float channels[RenderQueue::ChannelsInTexture] = {};
    if (masking != Masking::None)
        channels[channel % RenderQueue::ChannelsInTexture] = masking == Masking::Inside ? 1 : -1;
    glUniform4fv(_maskChannel, 1, channels);
    glUniform1f(_withoutMask, masking == Masking::Inside ? 0 : 1);
}

} // namespace Engine
