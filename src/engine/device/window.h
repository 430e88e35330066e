#pragma once
#include <algorithm>
#include <glm/vec2.hpp>
#include <glm/vec4.hpp>
#include <optional>
#include <string>
#include <vector>

struct Picture;
struct SDL_Rect;
struct SDL_Window;

/// A window with a graphics context. Throws std::runtime_error, which says why, when the machine has none to give.
class Window {
public:
    struct OffScreen {};
    explicit Window(OffScreen);  ///< only the context: needs no display
    /// Of that size, or smaller in the same shape where the display has no room for it.
    Window(const std::string& title, glm::ivec2 size);
    ~Window();
    Window(const Window&) = delete;

    void setIcon(const Picture& icon);
    void bringBack() const;  ///< if it is put away or covered
    bool isPutAway() const;  ///< minimised
    static bool hasDisplay();
    glm::ivec2 size() const;    ///< in the units of the mouse
    glm::ivec2 pixels() const;  ///< more than `size` on fine displays
    /// The game's part of a window of that size, in its middle: the screens and places are made for upright devices.
    static glm::ivec2 pictureIn(glm::ivec2 size) { return {std::min(size.x, size.y * 3 / 4), size.y}; }
    void swap();  ///< shows what the graphics context has drawn

    /// Pixels that the display reads directly, as 0xRRGGBB. They stay from picture to picture, until a resize.
    struct Memory {
        glm::ivec2 size;
        uint32_t* first;
        int stride;
        uint32_t* row(int fromTop) const { return first + std::ptrdiff_t(fromTop) * stride; }
    };
    std::optional<Memory> memory();                         ///< none where the display has no such thing
    void showMemory(const std::vector<glm::ivec4>& parts);  ///< each: left, top, width, height

private:
    void open(const std::string& title, glm::ivec4 place, unsigned flags);
    void translate(const SDL_Rect& part);

    std::vector<uint32_t> untranslated;  ///< what `memory` gives where the display has another format, such as 16 bits
    SDL_Window* window = nullptr;
    void* context = nullptr;
};
