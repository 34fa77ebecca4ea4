/*
 * Opens an SDL window for OpenGL ES 3.0 and turns SDL's events into the engine's own. Poll()
 * empties SDL's queue through State::Take(), which appends to one list that the next Poll()
 * clears. Mouse and touch both become pointer events, in pixels of the drawing surface rather than
 * window units. After Open(), CreateContext() has to succeed before anything is drawn or
 * SwapBuffers() is called.
 */
#include "engine/render/Window.h"

#define SDL_MAIN_HANDLED
#include <SDL2/SDL.h>

namespace Engine {

struct Window::State {
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    std::vector<InputEvent> events;
    glm::vec2 mouse{0, 0};
    bool pressed = false, mirrored = false, control = false;

    // The context goes before its window, and SDL last. The checks are for an Open() that failed
    // halfway, whose state ends here too.
    ~State() {
        if (context) SDL_GL_DeleteContext(context);
        if (window) SDL_DestroyWindow(window);
        SDL_Quit();
    }

    glm::ivec2 Size() const {
        glm::ivec2 size;
        SDL_GL_GetDrawableSize(window, &size.x, &size.y);
        return size;
    }

    // The mouse is finger 0, its mirror image finger 1; real fingers count from 2.
    void SetMouse(glm::vec2 position, bool press, bool mirror,
                  PointerEvent::Phase end = PointerEvent::Phase::Ended) {
        auto report = [&](int id, glm::vec2 at, bool was, bool is) {
            using enum PointerEvent::Phase;
            // The phase follows from the state before and after: up to down is Began, down to down
            // Moved, down to up `end`. Up to up reports nothing, so a mouse that hovers makes no
            // events.
            if (was || is) events.emplace_back(PointerEvent{id, at, !was ? Began : is ? Moved : end});
        };
        mirror = mirror && press;
        report(0, position, pressed, press);
        // Mirrored through the window's centre, for gestures with two fingers: in a window of 1000
        // x 800, a mouse at (300, 200) puts finger 1 at (700, 600).
        report(1, glm::vec2(Size()) - position, mirrored, mirror);
        mouse = position;
        // Changed after both reports, which compare with the old values.
        pressed = press;
        mirrored = mirror;
    }

    static Key KeyOf(SDL_Keycode code) {
        // Relies on both SDL's codes and Key running on without gaps in the same order: SDLK_c
        // lies 2 after SDLK_a and becomes the key 2 after Key::A.
        auto within = [code](SDL_Keycode first, SDL_Keycode last, Key to) {
            return code >= first && code <= last ? Key(int(to) + code - first) : Key::Unknown;
        };
        if (Key key = within(SDLK_a, SDLK_z, Key::A); key != Key::Unknown) return key;
        if (Key key = within(SDLK_F1, SDLK_F12, Key::F1); key != Key::Unknown) return key;
        static constexpr std::pair<SDL_Keycode, Key> kKeys[] = {
            {SDLK_ESCAPE, Key::Back},    {SDLK_AC_BACK, Key::Back},  {SDLK_RETURN, Key::Enter},
            {SDLK_KP_ENTER, Key::Enter}, {SDLK_TAB, Key::Tab},       {SDLK_BACKSPACE, Key::Backspace},
            {SDLK_DELETE, Key::Delete},  {SDLK_LEFT, Key::Left},     {SDLK_RIGHT, Key::Right},
            {SDLK_UP, Key::Up},          {SDLK_DOWN, Key::Down},     {SDLK_HOME, Key::Home},
            {SDLK_END, Key::End},        {SDLK_PAGEUP, Key::PageUp}, {SDLK_PAGEDOWN, Key::PageDown},
            {SDLK_SPACE, Key::Space},
        };
        for (auto& [from, to] : kKeys)
            if (from == code) return to;
        return Key::Unknown;
    }

    void Take(const SDL_Event& event) {
        glm::vec2 size = Size();
        glm::ivec2 logical;
        SDL_GetWindowSize(window, &logical.x, &logical.y);
        // SDL gives the mouse in window units, which on dense screens are larger than pixels: a
        // window 800 wide with 1600 pixels turns x = 100 into 200. The minimum of 1 avoids a
        // division by zero.
        glm::vec2 scale = size / glm::vec2(glm::max(logical, 1));
        switch (event.type) {
            case SDL_QUIT:
                events.emplace_back(QuitEvent{});
                break;
            case SDL_MOUSEBUTTONDOWN:
            case SDL_MOUSEBUTTONUP:
                // SDL also makes mouse events out of touches. Those are left out here and for
                // motion, or a finger would be reported twice.
                if (event.button.button == SDL_BUTTON_LEFT && event.button.which != SDL_TOUCH_MOUSEID)
                    SetMouse(glm::vec2(event.button.x, event.button.y) * scale,
                             event.type == SDL_MOUSEBUTTONDOWN, control);
                break;
            case SDL_MOUSEMOTION:
                if (event.motion.which != SDL_TOUCH_MOUSEID)
                    SetMouse(glm::vec2(event.motion.x, event.motion.y) * scale, pressed, control);
                break;
            case SDL_FINGERDOWN:
            case SDL_FINGERMOTION:
            case SDL_FINGERUP: {
                using enum PointerEvent::Phase;
                auto phase = event.type == SDL_FINGERDOWN ? Began
                             : event.type == SDL_FINGERUP ? Ended
                                                          : Moved;
                // The remainder keeps the number small and the 2 leaves 0 and 1 to the mouse: id
                // 1003 becomes finger 5. Touches come as a share of the window, 0 to 1, so they
                // take the size and not the scale.
                events.emplace_back(PointerEvent{int(2 + event.tfinger.fingerId % 1000),
                                                 glm::vec2(event.tfinger.x, event.tfinger.y) * size, phase});
                break;
            }
            case SDL_MOUSEWHEEL:
                // The event is placed where SetMouse() last saw the mouse.
                events.emplace_back(WheelEvent{mouse, {event.wheel.preciseX, event.wheel.preciseY}});
                break;
            case SDL_KEYDOWN:
            case SDL_KEYUP: {
                auto& key = event.key;
                // Control makes no key event of its own; it shows as a flag on other keys. While
                // the mouse is down it starts or ends finger 1 at once, without waiting for a
                // movement.
                if (key.keysym.sym == SDLK_LCTRL || key.keysym.sym == SDLK_RCTRL) {
                    control = event.type == SDL_KEYDOWN;
                    if (pressed) SetMouse(mouse, true, control);
                } else {
                    events.emplace_back(KeyEvent{KeyOf(key.keysym.sym), event.type == SDL_KEYDOWN,
                                                 key.repeat != 0, (key.keysym.mod & KMOD_CTRL) != 0,
                                                 (key.keysym.mod & KMOD_SHIFT) != 0});
                }
                break;
            }
            case SDL_TEXTINPUT:
                events.emplace_back(TextEvent{event.text.text});
                break;
            case SDL_WINDOWEVENT:
                switch (event.window.event) {
                    case SDL_WINDOWEVENT_SIZE_CHANGED:
                        events.emplace_back(ResizeEvent{size});
                        break;
                    case SDL_WINDOWEVENT_FOCUS_GAINED:
                        events.emplace_back(FocusEvent{true});
                        break;
                    case SDL_WINDOWEVENT_FOCUS_LOST:
                        // The releases of the button and of Control may go to another window, so
                        // both are taken as up. The fingers end as Cancelled, so that this doesn't
                        // count as a finished tap.
                        control = false;
                        SetMouse(mouse, false, false, PointerEvent::Phase::Cancelled);
                        events.emplace_back(FocusEvent{false});
                        break;
                }
                break;
        }
    }
};

// Returns null with the reason in `error`. The state exists before SDL starts, so its destructor
// also cleans up after a failure.
std::unique_ptr<Window> Window::Open(const std::string& title, glm::ivec2 size, std::string& error) {
    auto state = std::make_unique<State>();
    // SDL_MAIN_HANDLED leaves main() to the program, and SDL wants to be told so before
    // SDL_Init().
    SDL_SetMainReady();
    // Asks for EGL instead of GLX on X11. It has to be set before the window is made.
    SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");
    bool found = SDL_Init(SDL_INIT_VIDEO) == 0;
    // Without a display SDL falls back to windows that nobody can see.
    if (found && !getenv("SDL_VIDEODRIVER"))
        for (const char* unseen : {"offscreen", "dummy", "evdev"})
            if (!strcmp(SDL_GetCurrentVideoDriver(), unseen)) {
                // Sets SDL's own error, so that the message below reads the same way for each
                // failure. Who names a driver in SDL_VIDEODRIVER gets it, even an unseen one.
                SDL_SetError("no display is connected");
                found = false;
            }
    if (found) {
        // The attributes count for windows made after them.
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
        state->window =
            SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y,
                             SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    }
    if (!state->window) {
        error = std::string("No window: ") + SDL_GetError();
        return nullptr;
    }
    // Without this, typed text might not arrive as SDL_TEXTINPUT; key events alone don't tell
    // which characters were meant.
    SDL_StartTextInput();
    return std::unique_ptr<Window>(new Window(std::move(state)));
}

Window::Window(std::unique_ptr<State> state) : _state(std::move(state)) {}
Window::~Window() = default;

// The list belongs to the window and holds until the next call, so events that are needed longer
// have to be copied.
const std::vector<InputEvent>& Window::Poll() {
    _state->events.clear();
    SDL_Event event;
    while (SDL_PollEvent(&event)) _state->Take(event);
    return _state->events;
}

glm::ivec2 Window::Size() const { return _state->Size(); }

bool Window::Minimized() const { return SDL_GetWindowFlags(_state->window) & SDL_WINDOW_MINIMIZED; }

float Window::DotsPerInch() const {
    float dots = 0;
    int display = SDL_GetWindowDisplayIndex(_state->window);
    // An unknown display (a negative index) is taken as the first one, and a density that is
    // missing or zero as 96.
    return SDL_GetDisplayDPI(std::max(display, 0), &dots, nullptr, nullptr) == 0 && dots > 0 ? dots : 96.f;
}

std::string Window::Clipboard() const {
    // SDL hands over the text, which has to go back through SDL_free.
    std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
    return text ? text.get() : "";
}

void Window::SetClipboard(const std::string& text) { SDL_SetClipboardText(text.c_str()); }

// May be called again: a context that exists is kept, and one that failed is tried anew.
bool Window::CreateContext(std::string& error) {
    if (!_state->context) _state->context = SDL_GL_CreateContext(_state->window);
    if (!_state->context) error = std::string("No drawing: ") + SDL_GetError();
    // Swaps wait for the screen's refresh. The setting belongs to the current context, which a new
    // one becomes when it is made.
    SDL_GL_SetSwapInterval(1);
    return _state->context;
}

void Window::SwapBuffers() { SDL_GL_SwapWindow(_state->window); }

}  // namespace Engine
