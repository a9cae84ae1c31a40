/*
 * Builds the OpenGL ES programs that draw tinted pictures and sets how their pixels mix with those
 * already on the surface. makeProgram joins the one vertex shader with a fragment shader chosen by
 * number and fixes the attribute slots before linking. The blend functions expect colours already
 * multiplied by their alpha, so setBlend and isLight both treat a source of SrcAlpha like One.
 */
#include "engine/Shaders.h"

#include "engine/Log.h"

namespace engine {

namespace {

const char* const kVertexShader = R"(
    attribute vec2 position;
    attribute vec2 texel;
    attribute vec4 color;
    uniform vec4 place;
    varying vec4 tint;
    varying vec2 point;
    void main() {
        gl_Position = vec4(position * place.xy + place.zw, 0.0, 1.0);
        tint = color;
        point = texel;
    }
)";

// Repeating textures need more than 10 bits for their coordinates.
const char* const kFragmentHead = R"(
    #ifdef GL_FRAGMENT_PRECISION_HIGH
    precision highp float;
    #else
    precision mediump float;
    #endif
    uniform sampler2D picture;
    varying vec4 tint;
    varying vec2 point;
)";

// The value of Shader is the index here, so both must keep the same order. The weights of the grey
// one add up to 1, so white stays white.
const char* const kFragmentShaders[] = {"void main() { gl_FragColor = texture2D(picture, point) * tint; }",
                                        R"(void main() {
        vec4 color = texture2D(picture, point) * tint;
        gl_FragColor = vec4(vec3(dot(color.rgb, vec3(0.299, 0.587, 0.114))), color.a);
    })"};

GLenum glFactor(BlendFactor factor) {
    switch (factor) {
        case BlendFactor::Zero:
            return GL_ZERO;
        case BlendFactor::One:
            return GL_ONE;
        case BlendFactor::SrcColor:
            return GL_SRC_COLOR;
        case BlendFactor::OneMinusSrcColor:
            return GL_ONE_MINUS_SRC_COLOR;
        case BlendFactor::SrcAlpha:
            return GL_SRC_ALPHA;
        case BlendFactor::OneMinusSrcAlpha:
            return GL_ONE_MINUS_SRC_ALPHA;
        case BlendFactor::DstAlpha:
            return GL_DST_ALPHA;
        case BlendFactor::OneMinusDstAlpha:
            return GL_ONE_MINUS_DST_ALPHA;
    }
    return GL_ONE;
}

GLuint compile(GLenum kind, const std::string& source) {
    GLuint shader = glCreateShader(kind);
    const char* text = source.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    GLint good = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (!good) {
        // Starts as an empty string so that there is something to log even if the driver writes
        // nothing; longer messages are cut to 511 characters.
        char why[512] = "";
        glGetShaderInfoLog(shader, sizeof why, nullptr, why);
        log("Renderer: a shader does not compile: %s", why);
    }
    return shader;
}

// Both mean the same once colours are multiplied by their alpha.
bool isPlain(BlendFactor source) {
    return source == BlendFactor::SrcAlpha || source == BlendFactor::One;
}

}  // namespace

Program makeProgram(Shader shader) {
    Program program;
    program.name = glCreateProgram();
    const GLuint parts[] = {
        compile(GL_VERTEX_SHADER, kVertexShader),
        compile(GL_FRAGMENT_SHADER, std::string(kFragmentHead) + kFragmentShaders[size_t(shader)])};
    // An attached shader that is marked for deletion lives as long as the program needs it, so its
    // name need not be kept.
    for (GLuint part : parts) {
        glAttachShader(program.name, part);
        glDeleteShader(part);
    }
    // Slots count from the next link on, so they are bound before it. The same ones in every
    // program let one vertex layout serve them all.
    glBindAttribLocation(program.name, kPosition, "position");
    glBindAttribLocation(program.name, kTexel, "texel");
    glBindAttribLocation(program.name, kColor, "color");
    glLinkProgram(program.name);
    program.place = glGetUniformLocation(program.name, "place");
    return program;
}

void setBlend(Blend blend) {
    const GLenum source = blend.source == BlendFactor::SrcAlpha ? GL_ONE : glFactor(blend.source);
    // Adding changes the colours only: the surface keeps its own alpha (0 * source + 1 *
    // destination).
    if (blend.destination == BlendFactor::One)
        glBlendFuncSeparate(source, GL_ONE, GL_ZERO, GL_ONE);
    else
        glBlendFunc(source, glFactor(blend.destination));
}

bool isLight(Blend blend) {
    return isPlain(blend.source) && blend.destination == BlendFactor::One;
}

// Light is what covers nothing: the usual blend adds it where alpha is 0.
Blend simplified(Blend blend) {
    return isLight(blend) || (isPlain(blend.source) && blend.destination == BlendFactor::OneMinusSrcAlpha)
               ? Blend()
               : blend;
}

}  // namespace engine
