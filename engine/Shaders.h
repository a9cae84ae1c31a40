#pragma once

#include <GLES2/gl2.h>

#include "engine/Renderer.h"

// How the graphics card colours pixels: for Renderer.cpp alone.
namespace engine {

struct Program {
    GLuint name = 0;
    GLint place = -1;  // of the uniform that puts vertices on the surface: a factor and a shift
};
// Of each vertex.
enum Attribute : GLuint { kPosition, kTexel, kColor };

Program makeProgram(Shader shader);

// Colours arrive multiplied by their alpha.
void setBlend(Blend blend);
bool isLight(Blend blend);
Blend simplified(Blend blend);  // the usual one where that does the same, so that fewer calls differ

}  // namespace engine
