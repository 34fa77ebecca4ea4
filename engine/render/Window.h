#pragma once

#include "engine/render/InputEvent.h"

#include <memory>
#include <vector>

namespace Engine {

class Window {
public:
    // Null when there is no display; the reason is then in `error`.
    static std::unique_ptr<Window> Open(const std::string& title, glm::ivec2 size, std::string& error);
    ~Window();

    // What happened since the last call; valid until the next one.
    // The mouse acts as a finger; with Ctrl held a second finger mirrors it about the middle.
    const std::vector<InputEvent>& Poll();

    glm::ivec2 Size() const;
    bool Minimized() const;
    float DotsPerInch() const;
    std::string Clipboard() const;
    void SetClipboard(const std::string& text);

    // For the graphics context.
    bool CreateContext(std::string& error);
    void SwapBuffers();

private:
    struct State;

    explicit Window(std::unique_ptr<State> state);

    std::unique_ptr<State> _state;
};

}  // namespace Engine
