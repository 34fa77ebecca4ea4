#pragma once

#include <functional>

#include "engine/ui/Control.h"

namespace Engine {

class Ui;

// Plays the game as a player would, by the names of elements: `ui.Press("closeButton")`. A name may tell
// whose part is meant: "TradeScreen/closeButton". What can't be done raises a failure that says why.
class UiDriver {
public:
    explicit UiDriver(Container& scope);

    // With a finger: it must show, be usable and not lie behind something.
    void Press(std::string_view name);
    void LongPress(std::string_view name, double seconds = 1);
    // Over the window, in its pixels from the top left.
    void Swipe(glm::vec2 from, glm::vec2 to, double seconds);
    // Presses a thing in the world, where the main camera sees its middle.
    void Tap(const Node& thing);
    void Tap(std::string_view name);
    // By units of the canvas, or pixels for things in the world; upwards positive, over some frames.
    void Drag(std::string_view name, glm::vec2 by, int frames = 8);
    // Selects the field and writes into it in place of what it holds.
    void Type(std::string_view name, const std::string& text);
    void Back();

    // What a text, button, field or other element says; without markup.
    std::string Read(std::string_view name);
    bool Visible(std::string_view name);
    bool CanPress(std::string_view name);
    // The first one that shows, or any.
    Node* Find(std::string_view name) const;
    template <class T>
    T& Get(std::string_view name) const {
        Node* node = Find(name);
        T* found = node ? node->Get<T>() : nullptr;
        if (!found) Fail(name, "is not there");
        return *found;
    }
    // All that shows, a line each.
    std::string Dump();

    // Lets a frame pass while a finger is down. Whoever plays more than the scene says how.
    std::function<void(double seconds)> step;

private:
    [[noreturn]] static void Fail(std::string_view name, const char* why);
    // Where to touch it, in the window's pixels. Scrolls it into sight.
    glm::vec2 Reach(std::string_view name);
    glm::vec2 Look(const Node& thing);
    glm::vec2 Place(std::string_view name);
    void Move(glm::vec2 from, glm::vec2 to, double seconds);
    // Players are slower than a frozen moment between two taps.
    void AwaitInput();
    void Send(glm::vec2 at, PointerEvent::Phase phase);
    void Dump(const Node& node, int depth, std::string& text) const;

    Ui& _ui;
};

}  // namespace Engine
