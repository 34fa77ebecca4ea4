/*
 * Plain values for what the user and the window send in, gathered in one variant so that a
 * receiver can handle them through a single type.
 */
#pragma once

#include <glm/vec2.hpp>

#include <cstdint>
#include <string>
#include <variant>

namespace Engine {

// Positions are in pixels from the window's top left corner.
struct PointerEvent {
    enum class Phase : uint8_t { Began, Moved, Ended, Cancelled };
    int id;
    glm::vec2 position;
    Phase phase;
    // Positions are compared exactly, without tolerance.
    bool operator==(const PointerEvent&) const = default;
};

struct WheelEvent {
    glm::vec2 position, delta;
};

enum class Key : uint8_t {
    // clang-format off
    Unknown, Back, Enter, Tab, Backspace, Delete, Left, Right, Up, Down, Home, End, PageUp, PageDown, Space,
    // F1 to F12 and A to Z are unbroken runs, so keys can be computed by offset.
    F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    // clang-format on
};

struct KeyEvent {
    Key key;
    bool down, repeated, control, shift;
};

struct TextEvent {
    std::string text;
};

struct FocusEvent {
    bool focused;
};

struct ResizeEvent {
    glm::ivec2 size;
};

// Carries nothing; its type is the message.
struct QuitEvent {};

using InputEvent =
    std::variant<PointerEvent, WheelEvent, KeyEvent, TextEvent, FocusEvent, ResizeEvent, QuitEvent>;

}  // namespace Engine
