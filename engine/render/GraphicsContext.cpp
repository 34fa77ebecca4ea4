/*
 * Opens an OpenGL ES 3 context, in a window or through EGL without a surface, and keeps track of
 * the GL objects made in it. Each context gets a number, and a handle remembers the number it was
 * made under, so it can tell when its context is gone. Dropping a handle only queues its id;
 * Present and the context's destructor empty that queue with the GL calls.
 */
#include "engine/render/GraphicsContext.h"

#include "engine/core/Log.h"
#include "engine/render/Gl.h"
#include "engine/render/Texture.h"
#include "engine/render/Window.h"

#define EGL_NO_X11
#include <EGL/egl.h>
#include <EGL/eglext.h>

namespace Engine {

namespace {

// Zero when no context is there; each new one gets the next number.
std::atomic<uint32_t> current{0};
// Only ever counts up, so a handle from an earlier context does not match a later one.
uint32_t contexts = 0;

// Guards `dropped`, and in the handle's destructor the comparison with `current` as well.
std::mutex droppedMutex;
std::vector<std::pair<GpuHandle::Kind, uint32_t>> dropped;

// Must run on the thread where the context is current, since the delete calls act on that one.
void FreeDropped() {
    std::lock_guard lock(droppedMutex);
    for (auto& [kind, id] : dropped) switch (kind) {
            case GpuHandle::Kind::Texture:
                glDeleteTextures(1, &id);
                break;
            case GpuHandle::Kind::Buffer:
                glDeleteBuffers(1, &id);
                break;
            case GpuHandle::Kind::VertexArray:
                glDeleteVertexArrays(1, &id);
                break;
            case GpuHandle::Kind::Framebuffer:
                glDeleteFramebuffers(1, &id);
                break;
            case GpuHandle::Kind::Renderbuffer:
                glDeleteRenderbuffers(1, &id);
                break;
            case GpuHandle::Kind::Program:
                glDeleteProgram(id);
                break;
        }
    dropped.clear();
}

// GLSL wants the version line before all else, so it goes in as the first of two strings, which GL
// joins. A shader that failed is still returned and has an id.
uint32_t CompileShader(GLenum kind, const char* source) {
    const char* parts[] = {"#version 300 es\nprecision highp float;\n", source};
    uint32_t shader = glCreateShader(kind);
    glShaderSource(shader, 2, parts, nullptr);
    glCompileShader(shader);
    GLint good = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (!good) {
        char log[1024] = "";
        glGetShaderInfoLog(shader, sizeof log, nullptr, log);
        Log::Error(std::string("Shader: ") + log);
    }
    return shader;
}

}  // namespace

GpuHandle::GpuHandle(Kind kind) : _context(current), _kind(kind) {
    switch (kind) {
        case Kind::Texture:
            glGenTextures(1, &_id);
            break;
        case Kind::Buffer:
            glGenBuffers(1, &_id);
            break;
        case Kind::VertexArray:
            glGenVertexArrays(1, &_id);
            break;
        case Kind::Framebuffer:
            glGenFramebuffers(1, &_id);
            break;
        case Kind::Renderbuffer:
            glGenRenderbuffers(1, &_id);
            break;
        case Kind::Program:
            _id = glCreateProgram();
            break;
    }
}

GpuHandle::~GpuHandle() {
    // Zero for a handle that was never filled or was moved into a new one, as the move swaps in
    // the empty id.
    if (!_id) return;
    // Comparing under the lock leaves two outcomes at shutdown: the id is queued before the last
    // FreeDropped gets the lock, or `current` has already changed and the id is dropped.
    std::lock_guard lock(droppedMutex);
    if (_context == current) dropped.emplace_back(_kind, _id);
}

bool GpuHandle::IsAlive() const { return _id && _context == current; }
bool GpuHandle::HasContext() { return current != 0; }

GpuHandle Gl::Program(const char* vertex, const char* fragment) {
    GpuHandle program(GpuHandle::Kind::Program);
    for (auto [kind, source] : {std::pair{GL_VERTEX_SHADER, vertex}, {GL_FRAGMENT_SHADER, fragment}}) {
        uint32_t shader = CompileShader(kind, source);
        glAttachShader(program.Id(), shader);
        // An attached shader is only marked here; GL frees it once the program is deleted.
        glDeleteShader(shader);
    }
    glLinkProgram(program.Id());
    return program;
}

struct GraphicsContext::Offscreen {
    EGLDisplay display = EGL_NO_DISPLAY;
    EGLContext context = EGL_NO_CONTEXT;

    // The reason when it fails.
    const char* Open() {
        // The function belongs to an EGL extension, so its address has to be asked for at run
        // time.
        auto getDisplay =
            reinterpret_cast<PFNEGLGETPLATFORMDISPLAYEXTPROC>(eglGetProcAddress("eglGetPlatformDisplayEXT"));
        if (!getDisplay) return "EGL knows no displays without a window";
        display = getDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
        if (!display || !eglInitialize(display, nullptr, nullptr)) return "EGL has no driver here";
        // A surface type of 0 is spelled out because EGL otherwise looks for configs that can draw
        // to windows.
        const EGLint wanted[] = {EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT, EGL_SURFACE_TYPE, 0, EGL_NONE};
        EGLConfig config = nullptr;
        EGLint count = 0;
        eglChooseConfig(display, wanted, &config, 1, &count);
        const EGLint version[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_NONE};
        eglBindAPI(EGL_OPENGL_ES_API);
        context = eglCreateContext(display, count ? config : nullptr, EGL_NO_CONTEXT, version);
        if (!context || !eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, context))
            return "EGL has no OpenGL ES 3";
        return nullptr;
    }
    ~Offscreen() {
        if (!display) return;
        // A context that is still current would not be destroyed at once, so it is released first.
        eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
        if (context) eglDestroyContext(display, context);  // the next one finds the driver loaded
    }
};

std::unique_ptr<GraphicsContext> GraphicsContext::Create(Window& window, std::string& error) {
    if (!window.CreateContext(error)) return nullptr;
    return std::unique_ptr<GraphicsContext>(new GraphicsContext(&window, nullptr, window.Size()));
}

std::unique_ptr<GraphicsContext> GraphicsContext::CreateOffscreen(glm::ivec2 size, std::string& error) {
    auto offscreen = std::make_unique<Offscreen>();
    if (const char* reason = offscreen->Open()) {
        error = std::string("No drawing: ") + reason;
        return nullptr;
    }
    return std::unique_ptr<GraphicsContext>(new GraphicsContext(nullptr, std::move(offscreen), size));
}

GraphicsContext::GraphicsContext(Window* window, std::unique_ptr<Offscreen> offscreen, glm::ivec2 size)
    : _window(window), _offscreen(std::move(offscreen)) {
    // Set before the target is made, so that handles created from here on carry this context's
    // number.
    current = ++contexts;
    _screen = Texture::CreateTarget(size, 4);
}

GraphicsContext::~GraphicsContext() {
    // Let go while `current` still matches, so that handles freed along with it are queued and
    // then deleted below. `_offscreen` is destroyed only after this body, so its context is still
    // there for those calls.
    _screen = nullptr;
    current = 0;  // first, so that no other thread leaves something for the next context
    FreeDropped();
}

bool GraphicsContext::HasGraphicsCard() const {
    // llvmpipe and softpipe are Mesa's renderers that run on the processor.
    const std::string_view name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    return name.find("llvmpipe") == name.npos && name.find("softpipe") == name.npos;
}

void GraphicsContext::Present() {
    if (_window) {
        glm::ivec2 from = _screen->Size(), to = _window->Size();
        glBindFramebuffer(GL_READ_FRAMEBUFFER, _screen->Framebuffer());
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
        // The scissor rectangle would clip the blit as well.
        glDisable(GL_SCISSOR_TEST);
        // The target's y runs from to.y down to 0, which flips the picture: row 0 of the screen
        // lands at the top of the window, whose own rows count from the bottom.
        glBlitFramebuffer(0, 0, from.x, from.y, 0, to.y, to.x, 0, GL_COLOR_BUFFER_BIT,
                          from == to ? GL_NEAREST : GL_LINEAR);
        _window->SwapBuffers();
        // Done after the blit, so the finished frame is shown stretched once and the next one has
        // the new size. A window with a zero side keeps the old screen.
        if (from != to && to.x > 0 && to.y > 0) _screen = Texture::CreateTarget(to, 4);
    }
    FreeDropped();
}

}  // namespace Engine
