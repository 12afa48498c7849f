/*
 * Owns the window with its OpenGL ES context and keeps a copy of the drawing state, so that
 * SetDrawState can skip calls that change nothing. OpenWindow must succeed before anything is
 * drawn; until then HasDisplay is false and the drawing functions return early. Code that changes
 * the graphics state directly makes the copy wrong, and ForgetDrawState discards it. The rest
 * moves pictures between files, memory and the current render target.
 */
#include "engine/draw/context.h"

#include "engine/base/log.h"
#include "engine/draw/png.h"
#include "engine/draw/texture.h"

#include <epoxy/gl.h>
#include <filesystem>
#include <fstream>
#include <SDL.h>
#include <SDL_image.h>

namespace engine {

namespace {
constexpr Vec2 PhoneSize{720, 1440};

// The program's only window. It is not a service, because it survives a restart of the game. It has no destructor:
// when the display ends first, X11 calls exit() with its lock held, and closing the window would wait for this lock
// forever.
struct Window {
    SDL_Window* Handle = nullptr;
    SDL_GLContext Context = nullptr;
    Vec2 Size = PhoneSize;
    DrawState State;
    // While this is false, `State` says nothing about the context, and the next SetDrawState sends
    // everything.
    bool IsStateKnown = false;
    std::string OpenError; // reason why the window did not open
};
Window window;
}

namespace detail {
int DrawCallCount = 0;
uint32_t UsedProgram = 0;
}

bool OpenWindow(const WindowOptions& options)
{
    const Vec2 size{float(options.Width), float(options.Height)};
    // Set before the window opens, so that WindowSize returns the requested size even if there is
    // no display.
    window.Size = size;
    if (window.Context) {
        SDL_SetWindowSize(window.Handle, options.Width, options.Height);
        return true;
    }
    window.OpenError.clear();
    if (!SDL_WasInit(SDL_INIT_VIDEO) && SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
        window.OpenError = SDL_GetError();
        Log(Level::Info, "no display: {0}", window.OpenError);
        return false;
    }
    // Without a screen, SDL selects its "offscreen" driver by itself, and the game would run invisibly: treat this as
    // an error.
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    // An "offscreen" driver that was requested through the hint is accepted; only SDL's own choice
    // of it counts as a missing screen.
    if (driver == "dummy" || (driver == "offscreen" && !SDL_GetHint(SDL_HINT_VIDEODRIVER))) {
        window.OpenError = "there is no screen";
        return false;
    }
    IMG_Init(IMG_INIT_PNG); // IMG_Init is not thread-safe, and several threads decode pictures later
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
    SDL_GL_SetAttribute(SDL_GL_DOUBLEBUFFER, 1);
    const uint32_t flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI |
                           (options.IsHidden ? SDL_WINDOW_HIDDEN : SDL_WINDOW_SHOWN);
    window.Handle = SDL_CreateWindow(options.Title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                     options.Width, options.Height, flags);
    if (window.Handle) window.Context = SDL_GL_CreateContext(window.Handle);
    if (!window.Context) {
        window.OpenError = SDL_GetError();
        Log(Level::Warning, "no display: {0}", window.OpenError);
        // Also removes a window whose context could not be created. It resets the size to the
        // default, so the requested size is stored again afterwards.
        CloseWindow();
        window.Size = size;
        return false;
    }
    SDL_GL_SetSwapInterval(1);
    // A new context starts with OpenGL's defaults, so the copy of the state and the program in use
    // no longer apply.
    ForgetDrawState();
    return true;
}

std::string WindowError() { return window.OpenError; }

void CloseWindow()
{
    if (window.Context) SDL_GL_DeleteContext(window.Context);
    if (window.Handle) SDL_DestroyWindow(window.Handle);
    window.Context = nullptr;
    window.Handle = nullptr;
    window.Size = PhoneSize; // default size for the next run without a window
    detail::DrawCallCount = 0;
}

bool HasDisplay() { return window.Context != nullptr; }

bool HasGraphicsCard()
{
    // The driver's name for the renderer reveals software rendering, for example a text that
    // contains "llvmpipe". An unknown name counts as a graphics card.
    const auto* name = HasDisplay() ? reinterpret_cast<const char*>(glGetString(GL_RENDERER)) : nullptr;
    const std::string_view drawnBy = name ? name : "";
    for (const char* software : {"llvmpipe", "softpipe", "SwiftShader"}) {
        if (drawnBy.find(software) != drawnBy.npos) return false;
    }
    return HasDisplay();
}

Vec2 WindowSize()
{
    if (!HasDisplay()) return window.Size;
    int width = 0, height = 0;
    // The window allows high pixel densities, so its size in screen units can be smaller than its
    // size in pixels.
    SDL_GL_GetDrawableSize(window.Handle, &width, &height);
    return {float(width), float(height)};
}

void ShowFrame()
{
    // Reset without a display too, so that the count covers one frame in both cases.
    detail::DrawCallCount = 0;
    if (HasDisplay()) SDL_GL_SwapWindow(window.Handle);
}

void ForgetDrawState()
{
    window.IsStateKnown = false;
    detail::UsedProgram = 0;
    if (!HasDisplay()) return;
    glFrontFace(GL_CW); // the world's coordinate system is left-handed
    // Rows in memory are packed without gaps. With OpenGL's default of 4, a row of 3 one-byte
    // pixels would be expected to take 4 bytes.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
}

void SetDrawState(const DrawState& state)
{
    if (!HasDisplay() || (window.IsStateKnown && window.State == state)) return;
    const auto enable = [](GLenum what, bool isOn) { isOn ? glEnable(what) : glDisable(what); };
    enable(GL_BLEND, state.Blend != Blend::None);
    // GL_MAX ignores the blend factors, which is why Blend::Max sets none below.
    glBlendEquation(state.Blend == Blend::Max ? GL_MAX : GL_FUNC_ADD);
    switch (state.Blend) {
    case Blend::None:
    case Blend::Max: break;
    case Blend::Alpha:
        // Alpha has its own factors, so that coverage adds up in a render target: 0.5 over 0.5
        // gives 0.5 + 0.5 · 0.5 = 0.75. With GL_SRC_ALPHA for both, it would stay at 0.5.
        glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        break;
    case Blend::Premultiplied: glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA); break;
    // Add and Multiply change the colour only; the factors GL_ZERO and GL_ONE keep the target's
    // alpha.
    case Blend::Add: glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE); break;
    case Blend::Multiply: glBlendFuncSeparate(GL_DST_COLOR, GL_ZERO, GL_ZERO, GL_ONE); break;
    }
    // OpenGL writes no depth while the test is off, so WriteOnly needs it enabled as well.
    enable(GL_DEPTH_TEST, state.Depth != Depth::None);
    glDepthMask(state.Depth == Depth::Write || state.Depth == Depth::WriteOnly);
    const GLboolean hasColor = state.Depth != Depth::WriteOnly;
    glColorMask(hasColor, hasColor, hasColor, hasColor);
    // GL_LEQUAL lets a surface pass at exactly its own depth, so an object can be drawn again over
    // a WriteOnly pass. GL_GREATER passes only where something nearer has already written depth.
    glDepthFunc(state.Depth == Depth::Behind ? GL_GREATER : GL_LEQUAL);
    enable(GL_CULL_FACE, state.Cull != Cull::None);
    glCullFace(state.Cull == Cull::Front ? GL_FRONT : GL_BACK);
    window.State = state;
    window.IsStateKnown = true;
}

void SetScissor(const PixelRect* rect)
{
    if (!HasDisplay()) return;
    if (!rect) {
        glDisable(GL_SCISSOR_TEST);
        return;
    }
    glEnable(GL_SCISSOR_TEST);
    // OpenGL rejects negative sizes and would keep the previous rectangle. A size of 0 hides
    // everything instead.
    glScissor(rect->X, rect->Y, std::max(rect->Width, 0), std::max(rect->Height, 0));
}

void Clear(const Color* color, bool withDepth)
{
    if (!HasDisplay()) return;
    // glClear obeys the depth and colour masks. After a state such as Depth::Test, the depth
    // buffer would otherwise keep its old content. An active scissor rectangle limits the clearing
    // too.
    SetDrawState({Blend::None, Depth::Write});
    if (color) glClearColor(color->R, color->G, color->B, color->A);
    glClear((color ? GL_COLOR_BUFFER_BIT : 0) | (withDepth ? GL_DEPTH_BUFFER_BIT : 0));
}

Picture Picture::Read(std::string_view bytes)
{
    // The 1 makes SDL_image close the reader, even on failure. The bytes are read in place, so
    // they must stay valid during this call.
    SDL_Surface* plain = IMG_Load_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), 1);
    if (!plain) Fail("the picture cannot be decoded: {0}", IMG_GetError());
    if (plain->format->format != SDL_PIXELFORMAT_RGBA32) {
        // The exchange keeps the old surface at hand, so that it is freed before a failed
        // conversion throws.
        SDL_Surface* read = std::exchange(plain, SDL_ConvertSurfaceFormat(plain, SDL_PIXELFORMAT_RGBA32, 0));
        SDL_FreeSurface(read);
        if (!plain) Fail("the picture cannot be decoded: {0}", SDL_GetError());
    }
    Picture picture{plain->w, plain->h, {}};
    const size_t row = size_t(plain->w) * 4;
    picture.Pixels.reserve(row * size_t(plain->h));
    for (int y = 0; y < plain->h; ++y) {
        // A surface's rows can be longer than width · 4 because of padding, so each row is found
        // by its pitch and copied without the padding.
        const auto* pixels = static_cast<const uint8_t*>(plain->pixels) + size_t(y) * size_t(plain->pitch);
        picture.Pixels.insert(picture.Pixels.end(), pixels, pixels + row);
    }
    SDL_FreeSurface(plain);
    return picture;
}

Picture ReadPicture()
{
    const Vec2 size = RenderTarget::CurrentSize();
    Picture picture{int(size.X), int(size.Y), {}};
    const size_t row = size_t(picture.Width) * 4, rows = size_t(picture.Height);
    picture.Pixels.resize(row * rows);
    // Without a display the picture still has the right size, and all its bytes are 0.
    if (!HasDisplay()) return picture;
    std::vector<uint8_t> pixels(row * rows); // the driver returns the bottom row first
    glReadPixels(0, 0, picture.Width, picture.Height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    // Turns the rows round to the order that Picture requires: with 3 rows, row 0 comes from row 2
    // of the driver's data.
    for (size_t y = 0; y < rows; ++y) std::copy_n(&pixels[(rows - 1 - y) * row], row, &picture.Pixels[y * row]);
    return picture;
}

bool SavePng(const Picture& picture, const std::string& file)
{
    std::error_code ignored; // if the folder cannot be created, opening the file fails too
    std::filesystem::create_directories(std::filesystem::path(file).parent_path(), ignored);
    std::ofstream out(file, std::ios::binary);
    out << WritePng(picture.Width, picture.Height, picture.Pixels.data(), 1);
    // The flush brings out write errors that buffering would hide, such as a full disk. It also
    // fails if the file did not open.
    if (out.flush()) return true;
    Log(Level::Error, "{0} cannot be written", file);
    return false;
}

int DrawCalls() { return detail::DrawCallCount; }

}
