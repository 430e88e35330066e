/*
 * Wraps programs, textures, meshes and pictures to draw into, so that they own their graphics
 * names and delete them when they go. They work through the context's global state: bindings,
 * scissor, blending and depth mask stay as the last call left them. A drawing binds a `Target`,
 * clears it, uses a `Program`, sets its uniforms and then draws a `Mesh` or calls `fillTarget`.
 * Creating, drawing and deleting need a current context. Shaders that do not compile or link, and
 * incomplete targets, throw `std::runtime_error`.
 */
#include "engine/draw/gl.h"
#include "engine/data/files.h"
#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <map>
#include <sstream>
#include <stdexcept>

/// The newest that some shader has a use for.
static const char* shaderVersion() {
    GLint minor = 0;
    glGetIntegerv(GL_MINOR_VERSION, &minor);
    return minor >= 2 ? "#version 320 es\n" : "#version 300 es\n";
}

Program::Program(const std::string& vertex, const std::string& fragment, const std::string& defines)
    : id(glCreateProgram()) {
    for (auto [name, kind] :
         {std::pair(vertex + ".vert", GL_VERTEX_SHADER), std::pair(fragment + ".frag", GL_FRAGMENT_SHADER)}) {
        std::string source;
        if (!resources().read("shaders/" + name, source)) throw std::runtime_error("no shader shaders/" + name);
        std::stringstream body;
        body << shaderVersion() << "precision highp float;\n" << defines << "#line 1\n" << source;
        std::string text = body.str();
        const char* start = text.c_str();
        GLuint shader = glCreateShader(kind);
        glShaderSource(shader, 1, &start, nullptr);
        glCompileShader(shader);
        GLint fine;
        glGetShaderiv(shader, GL_COMPILE_STATUS, &fine);
        if (!fine) {
            char log[2000];
            glGetShaderInfoLog(shader, sizeof log, nullptr, log);
            throw std::runtime_error(name + ": " + log);
        }
        glAttachShader(id, shader);
        glDeleteShader(shader);  // goes with the program
    }
    glLinkProgram(id);
    GLint fine;
    glGetProgramiv(id, GL_LINK_STATUS, &fine);
    if (!fine) {
        char log[2000];
        glGetProgramInfoLog(id, sizeof log, nullptr, log);
        throw std::runtime_error(fragment + ": " + log);
    }
    glReleaseShaderCompiler();  // or it holds seven megabytes; for the next program it is back in three milliseconds
}

static std::map<std::string, Program>& sharedPrograms() {
    static auto* all = new std::map<std::string, Program>;  // at the program's end there is no context to delete in
    return *all;
}

Program& Program::shared(const std::string& vertex, const std::string& fragment, const std::string& defines) {
    // The defines are part of the key, so each variant is a program of its own. Entries of a map
    // do not move, so the reference holds until `releaseShared`; a constructor that throws leaves
    // no entry behind.
    return sharedPrograms().try_emplace(vertex + ' ' + fragment + defines, vertex, fragment, defines).first->second;
}

void Program::releaseShared() { sharedPrograms().clear(); }

GLint Program::at(const char* uniform) {
    auto [place, fresh] = places.try_emplace(uniform, -1);
    // A uniform that the program lacks is remembered as -1, which the `glUniform` calls ignore. So
    // a caller may set one that a variant has dropped. The setters reach the program in use, so
    // `use` comes first.
    if (fresh) place->second = glGetUniformLocation(id, uniform);
    return place->second;
}

Texture::Texture(int width, int height, const void* data, int bytes) { make(width, height, data, bytes); }

Texture::Texture(const Picture& picture) { make(picture.width, picture.height, picture.pixels.data(), 4); }

void Texture::bind(int unit) const {
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(GL_TEXTURE_2D, id);
}

void Texture::replace(const void* data) const {
    // Takes over unit 0 and leaves it active.
    bind(0);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, data);
}

// Overwrites `id` without deleting it, so it is for a fresh object only.
void Texture::make(int w, int h, const void* data, int bytes) {
    width = w;
    height = h;
    glGenTextures(1, &id);
    bind(0);
    glTexStorage2D(GL_TEXTURE_2D, 1, bytes == 1 ? GL_R8 : GL_RGBA8, width, height);
    // Rows of one-byte texels follow each other without padding. With the default alignment of 4,
    // a picture 5 wide would be read in steps of 8 bytes.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    if (data)
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, width, height, bytes == 1 ? GL_RED : GL_RGBA, GL_UNSIGNED_BYTE, data);
    for (GLenum what : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) glTexParameteri(GL_TEXTURE_2D, what, GL_LINEAR);
    for (GLenum what : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, what, GL_CLAMP_TO_EDGE);
}

Mesh::~Mesh() {
    // Deleting the name 0 does nothing, so a mesh that was never filled may go as well.
    glDeleteVertexArrays(1, &array);
    glDeleteBuffers(1, &vertices);
    glDeleteBuffers(1, &indices);
}

void Mesh::make(const void* data, size_t size, int stride, const std::vector<Attribute>& attributes,
                const std::vector<uint32_t>& index, bool changes) {
    // A second call keeps the names and replaces the contents.
    if (!array) {
        glGenVertexArrays(1, &array);
        glGenBuffers(1, &vertices);
        glGenBuffers(1, &indices);
    }
    // Bound before the rest, because the vertex array records the attribute pointers and the index
    // buffer.
    glBindVertexArray(array);
    glBindBuffer(GL_ARRAY_BUFFER, vertices);
    glBufferData(GL_ARRAY_BUFFER, size, data, changes ? GL_DYNAMIC_DRAW : GL_STATIC_DRAW);
    size_t offset = 0;
    for (GLuint i = 0; i < attributes.size(); i++) {
        const Attribute& a = attributes[i];
        glEnableVertexAttribArray(i);
        glVertexAttribPointer(i, a.parts, a.type, a.normalised, stride, reinterpret_cast<void*>(offset));
        // Attributes lie packed in the order of the list, and their place in it is their location
        // in the shader. Three floats and then four bytes start at 0 and 12. Any type but float
        // and unsigned short counts as one byte a part.
        offset += size_t(a.parts) * (a.type == GL_FLOAT ? 4 : a.type == GL_UNSIGNED_SHORT ? 2 : 1);
    }
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
    // Two bytes reach index 65535, just enough for 65536 vertices; one more makes the indices
    // wide. `narrow` then stays empty.
    wideIndices = size / stride > 65536;
    std::vector<uint16_t> narrow(index.begin(), wideIndices ? index.begin() : index.end());
    size_t indexBytes = index.size() * (wideIndices ? 4 : 2);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, indexBytes, wideIndices ? (const void*)index.data() : narrow.data(),
                 GL_STATIC_DRAW);
    bytes = size + indexBytes;
}

void Mesh::draw(uint32_t first, uint32_t count) const {
    if (!count) return;
    glBindVertexArray(array);
    // The start is given in bytes: `first` 6 is byte 12 with narrow indices and byte 24 with wide
    // ones.
    glDrawElements(GL_TRIANGLES, GLsizei(count), wideIndices ? GL_UNSIGNED_INT : GL_UNSIGNED_SHORT,
                   reinterpret_cast<void*>(size_t(first) * (wideIndices ? 4 : 2)));
}

void Mesh::draw(const std::vector<uint32_t>& chosen) const {
    if (chosen.empty()) return;
    GLuint passing;
    glGenBuffers(1, &passing);
    // The index buffer's binding belongs to the vertex array, so the array is bound first and gets
    // its own buffer back at the end. Otherwise later draws of this mesh would miss their indices.
    glBindVertexArray(array);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, passing);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(chosen.size() * sizeof(uint32_t)), chosen.data(), GL_STREAM_DRAW);
    glDrawElements(GL_TRIANGLES, GLsizei(chosen.size()), GL_UNSIGNED_INT, nullptr);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
    glDeleteBuffers(1, &passing);
}

void Target::make(int w, int h, bool withDepth, int samples) {
    // Frees what an earlier call made, so a target can change its size. The new frame stays bound,
    // but the viewport is not set until `bind`.
    release();
    width = w;
    height = h;
    glGenFramebuffers(1, &frame);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    auto store = [&](GLuint& buffer, GLenum format, GLenum place) {
        glGenRenderbuffers(1, &buffer);
        glBindRenderbuffer(GL_RENDERBUFFER, buffer);
        // Colour and depth must have the same number of samples to make a complete frame; 0 gives
        // plain storage, as goes with a texture.
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, w, h);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
    };
    if (samples) store(samplesColour, GL_RGBA8, GL_COLOR_ATTACHMENT0);
    else {
        colour = Texture(w, h, nullptr);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, colour.id, 0);
    }
    if (withDepth) store(depth, GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT);
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        throw std::runtime_error("picture cannot be drawn into");
}

void Target::release() {
    if (!frame) return;
    glDeleteFramebuffers(1, &frame);
    glDeleteRenderbuffers(1, &samplesColour);
    glDeleteRenderbuffers(1, &depth);
    frame = samplesColour = depth = 0;
    width = height = 0;
    // Move assignment swaps the names, so the temporary takes the old texture and deletes it.
    colour = {};
}

void Target::clear(glm::vec4 with) const {
    bind();
    clearTo(with);
}

std::vector<glm::u8vec4> Target::read() const {
    std::vector<glm::u8vec4> pixels(size_t(width) * height);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    // OpenGL delivers the bottom row first. Of 5 rows, 0 and 4 then 1 and 3 change places, and row
    // 2 stays. The target must have no samples, since `glReadPixels` refuses those.
    for (int y = 0; y < height / 2; y++)
        std::swap_ranges(&pixels[size_t(y) * width], &pixels[size_t(y + 1) * width],
                         &pixels[size_t(height - 1 - y) * width]);
    return pixels;
}

void copy(const Target& from, const Target& to, Area a, GLbitfield what, glm::ivec2 by) {
    // A scissor would cut the copy, too. It stays off afterwards, even if the area is empty.
    everywhere();
    if (a.empty()) return;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from.frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to.frame);
    // Depth can only be copied with `GL_NEAREST`. When samples are resolved, `by` must be zero,
    // for OpenGL ES demands equal rectangles there.
    for (GLbitfield each : {GL_COLOR_BUFFER_BIT, GL_DEPTH_BUFFER_BIT})
        if (what & each)
            glBlitFramebuffer(a.x0, a.y0, a.x1, a.y1, a.x0 + by.x, a.y0 + by.y, a.x1 + by.x, a.y1 + by.y, each,
                              GL_NEAREST);
}

void clearTo(glm::vec4 colour) {
    // `glClear` obeys the depth mask, which `useBlend` leaves off for all but `solid`. It obeys
    // the scissor as well, so after `only` just that area is cleared.
    glDepthMask(GL_TRUE);
    glClearColor(colour.r, colour.g, colour.b, colour.a);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}

void only(Area a) {
    glEnable(GL_SCISSOR_TEST);
    // A negative size would be an error that keeps the old scissor; 0 lets nothing through.
    glScissor(a.x0, a.y0, std::max(0, a.x1 - a.x0), std::max(0, a.y1 - a.y0));
}
void everywhere() { glDisable(GL_SCISSOR_TEST); }

void useBlend(Blend blend) {
    glDepthMask(blend == Blend::solid);
    if (blend == Blend::solid) return glDisable(GL_BLEND);
    glEnable(GL_BLEND);
    if (blend == Blend::add) glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE);
    else glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

bool hasGraphicsCard() {
    // An empty value counts as unset; otherwise only the first character matters.
    if (const char* told = std::getenv("GASKET_CARD"); told && *told) return *told != '0';
    auto* name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    return name && !std::strstr(name, "llvmpipe") && !std::strstr(name, "softpipe");
}

void fillTarget() {
    // These stay off, so whoever draws solid things next has to turn the depth test on again. No
    // vertex buffer is read; the vertex shader has to find the corners from the vertex number.
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glDisable(GL_BLEND);
    glBindVertexArray(0);
    glDrawArrays(GL_TRIANGLES, 0, 3);
}
