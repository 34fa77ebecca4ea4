#pragma once

#include <glm/vec2.hpp>

#include <memory>
#include <string>

namespace Engine {

class Texture;
class Window;

// OpenGL ES 3, in a window or without any. A frame is drawn into Screen() either way. One at a time.
class GraphicsContext {
public:
    // Null when there is none to be had; the reason is then in `error`.
    static std::unique_ptr<GraphicsContext> Create(Window& window, std::string& error);
    static std::unique_ptr<GraphicsContext> CreateOffscreen(glm::ivec2 size, std::string& error);
    ~GraphicsContext();

    const std::shared_ptr<Texture>& Screen() const { return _screen; }
    // Else the processor draws.
    bool HasGraphicsCard() const;
    // Ends the frame: shows Screen() in the window, and takes on the window's size.
    void Present();

private:
    struct Offscreen;

    GraphicsContext(Window* window, std::unique_ptr<Offscreen> offscreen, glm::ivec2 size);

    Window* _window;
    std::unique_ptr<Offscreen> _offscreen;
    std::shared_ptr<Texture> _screen;
};

}  // namespace Engine
