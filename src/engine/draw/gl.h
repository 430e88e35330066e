/// The little that the pictures need from OpenGL ES 3.
#pragma once
#include "engine/data/picture.h"
#include "engine/draw/area.h"
#include "engine/space/tint.h"
#include <GLES3/gl3.h>
#include <functional>
#include <glm/glm.hpp>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

/// Compiled from shaders/NAME.vert and shaders/NAME.frag; `defines` makes variants, for a software rasteriser pays for
/// both sides of every `if`.
class Program {
public:
    Program(const std::string& vertex, const std::string& fragment, const std::string& defines = "");
    Program(const Program&) = delete;
    ~Program() { glDeleteProgram(id); }
    /// Compiled when it is first asked for, and kept as long as the renderer.
    static Program& shared(const std::string& vertex, const std::string& fragment, const std::string& defines = "");
    static void releaseShared();

    void use() const { glUseProgram(id); }
    GLint at(const char* uniform);
    void set(const char* uniform, const glm::mat4& m) { glUniformMatrix4fv(at(uniform), 1, GL_FALSE, &m[0][0]); }
    void set(const char* uniform, glm::vec4 v) { glUniform4fv(at(uniform), 1, &v[0]); }
    void set(const char* uniform, glm::vec3 v) { glUniform3fv(at(uniform), 1, &v[0]); }
    void set(const char* uniform, glm::vec2 v) { glUniform2fv(at(uniform), 1, &v[0]); }
    void set(const char* uniform, float f) { glUniform1f(at(uniform), f); }
    void set(const char* uniform, int i) { glUniform1i(at(uniform), i); }

private:
    GLuint id;
    std::unordered_map<std::string, GLint> places;
};

/// One or four bytes a texel; gone with its owner.
class Texture {
public:
    Texture() = default;
    Texture(int width, int height, const void* data, int bytes = 4);
    explicit Texture(const Picture& picture);
    Texture(Texture&& other) noexcept : width(other.width), height(other.height), id(std::exchange(other.id, 0)) {}
    Texture& operator=(Texture&& other) noexcept {
        std::swap(id, other.id);
        width = other.width;
        height = other.height;
        return *this;
    }
    ~Texture() { glDeleteTextures(1, &id); }
    explicit operator bool() const { return id; }
    int width = 0, height = 0;
    GLuint name() const { return id; }
    void bind(int unit) const;
    void replace(const void* data) const;  ///< by as many pixels of four bytes

private:
    friend struct Target;
    void make(int width, int height, const void* data, int bytes);
    GLuint id = 0;
};

struct Attribute {
    int parts;
    GLenum type;
    bool normalised;
};
/// Vertices and indices on the graphics card.
struct Mesh {
    Mesh() = default;
    Mesh(const Mesh&) = delete;
    ~Mesh();
    GLuint array = 0, vertices = 0, indices = 0;
    size_t bytes = 0;
    void make(const void* data, size_t size, int stride, const std::vector<Attribute>& attributes,
              const std::vector<uint32_t>& index, bool changes = false);
    void draw(uint32_t first, uint32_t count) const;       ///< so many indices
    void draw(const std::vector<uint32_t>& chosen) const;  ///< these indices in place of its own

private:
    bool wideIndices = false;
};

/// A picture to draw into.
struct Target {
    Target() = default;
    Target(const Target&) = delete;
    ~Target() { release(); }
    GLuint frame = 0, samplesColour = 0, depth = 0;  ///< `colour` or, with several samples, `samplesColour`
    Texture colour;
    int width = 0, height = 0;
    void make(int width, int height, bool withDepth, int samples = 0);  ///< in place of what it held
    void release();
    void clear(glm::vec4 colour) const;  ///< binds it, too
    void bind() const {
        glBindFramebuffer(GL_FRAMEBUFFER, frame);
        glViewport(0, 0, width, height);
    }
    Area all() const { return {0, 0, width, height}; }
    std::vector<glm::u8vec4> read() const;  ///< top row first
};
/// Copies one part of a picture, and resolves its samples.
void copy(const Target& from, const Target& to, Area area, GLbitfield what = GL_COLOR_BUFFER_BIT,
          glm::ivec2 movedBy = {});
void clearTo(glm::vec4 colour);  ///< the bound target, and its depth
void only(Area area);            ///< later drawing stays inside
void everywhere();

/// Colours are not multiplied by their cover. `solid` writes depth, the others do not.
void useBlend(Blend blend);
/// Else the processor draws, and every pixel counts. GASKET_CARD=1 or 0 in the environment has the last word.
bool hasGraphicsCard();
void fillTarget();  ///< one triangle over all of it, for programs of "screen.vert"
