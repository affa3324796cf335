#pragma once

#include "engine/base/Vector.h"
#include "engine/stage/Projection.h"

#include <GLES3/gl3.h>

namespace Engine
{

class Texture;

// Draws the vertices of a RenderQueue. Programs differ in what they make of a picture's colours: their text
// finds these with Texel(), the light of the vertices in PictureLight and Row, and with Opening() how much
// masks let through.
class ShaderProgram
{
public:
    // Where its samplers "Picture", "Gradient" and "Masks" look for their textures.
    static constexpr int PictureUnit = 0;
    static constexpr int GradientUnit = 1;
    static constexpr int MaskUnit = 2;

    explicit ShaderProgram(const char* fragmentShader);
    ~ShaderProgram() { glDeleteProgram(_name); }
    ShaderProgram(const ShaderProgram&) = delete;
    ShaderProgram& operator=(const ShaderProgram&) = delete;

    GLint Uniform(const char* name) const { return glGetUniformLocation(_name, name); }

    void Use(const Projection& projection) const;
    // While it is used: what the texture that is bound as the picture holds.
    void SetPicture(const Texture* texture) const;
    // And how it minds the masks that are bound.
    void SetMasking(Masking masking, int channel) const;

private:
    GLuint _name;
    GLint _view;
    GLint _edgeReach;
    GLint _maskChannel;
    GLint _withoutMask;
};

} // namespace Engine
