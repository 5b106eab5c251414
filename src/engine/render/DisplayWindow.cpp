#include "engine/render/DisplayWindow.h"

#include <cstdlib>
#include <fstream>

#include <SDL2/SDL.h>
// Must follow SDL's header, which declares an older version of OpenGL's names.
#include <epoxy/gl.h>

#include "engine/base/Log.h"
#include "engine/render/AbsoluteMouse.h"
#include "engine/render/DesktopEnd.h"
#include "engine/render/SdlDesktop.h"
#include "engine/render/X11Window.h"
#include "engine/render/gl/GlDevice.h"
#include "engine/world/FramePacer.h"
#include "engine/world/World.h"

namespace Engine {

namespace {
/// Removes the environment variables that choose a driver of Mesa. Guides for other programs recommend drivers that may
/// not work here. Returns true if there were any.
bool ForgetChosenDriver() {
    bool wasChosen = false;
    for (const char* variable : {"GALLIUM_DRIVER", "MESA_LOADER_DRIVER_OVERRIDE"}) {
        wasChosen |= std::getenv(variable) != nullptr;
        ::unsetenv(variable);
    }
    return wasChosen;
}
}  // namespace

struct NativeWindow {
    explicit NativeWindow(const WindowOptions& options) {
        ::unsetenv("LIBGL_ALWAYS_INDIRECT");  // for old programs: OpenGL 4.5 is always direct
        // The program handles signals itself.
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
        SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "0");
        if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
            const std::string reason = Reason();
            // SDL_VIDEODRIVER may be meant for another desktop, such as "wayland" on X11.
            SDL_setenv("SDL_VIDEODRIVER", "", true);  // SDL 3 wouldn't notice unsetenv
            if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) throw NoDisplay(reason);
        }
        if (!options.unseen && !CanBeSeen()) {
            SDL_QuitSubSystem(SDL_INIT_VIDEO);
            throw NoDisplay("there is no display for a window");
        }
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 4);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 5);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
        SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
        Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
        if (options.fullScreen) flags |= SDL_WINDOW_FULLSCREEN_DESKTOP;
        SDL_Rect area{SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, options.width, options.height};
        if (options.adaptsToScreen) area = AdaptToScreen(area);
        // SDL tries OpenGL here, which fails if the graphics card's driver was updated since the computer started.
        IgnoreX11Errors([&] {
            do {
                window = SDL_CreateWindow(options.title.c_str(), area.x, area.y, area.w, area.h, flags);
            } while (!window && ForgetChosenDriver());
        });
        if (!window) {
            std::string reason = Reason();
            SDL_QuitSubSystem(SDL_INIT_VIDEO);
            throw std::runtime_error(reason);
        }
        if (!options.icon.pixels.empty()) SetIcon(options.icon);
    }
    ~NativeWindow() {
        SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }
    NativeWindow(const NativeWindow&) = delete;

    /// Without a desktop, SDL falls back to a driver that draws into memory. That counts as visible only if the driver
    /// was chosen with SDL_VIDEODRIVER.
    static bool CanBeSeen() {
        const std::string_view driver = SDL_GetCurrentVideoDriver();
        const char* chosen = SDL_getenv("SDL_VIDEODRIVER");
        return (driver != "offscreen" && driver != "dummy") || (chosen && *chosen);
    }

    /// Returns the area for a window of this size: larger on large screens, and in the middle of what the desktop's
    /// panels leave free.
    static SDL_Rect AdaptToScreen(const SDL_Rect& window) {
        constexpr int UsualWidth = 1920, UsualHeight = 1080;
        // The desktop adds the frame after the window has opened.
        constexpr int Borders = 10, TitleBar = 40;
        SDL_Rect screen, free;
        if (SDL_GetDisplayBounds(0, &screen) != 0) return window;
        if (SDL_GetDisplayUsableBounds(0, &free) != 0 || SDL_RectEmpty(&free)) free = screen;
        // Wayland doesn't tell where panels are, and chooses the position itself.
        constexpr int UnknownPanels = 50;
        if (SDL_GetCurrentVideoDriver() == std::string_view("wayland")) free.h -= UnknownPanels;
        const float scale = std::max(std::min(float(screen.w) / UsualWidth, float(screen.h) / UsualHeight), 1.0f);
        const int width = std::min(int(float(window.w) * scale), free.w - Borders);
        const int height = std::min(int(float(window.h) * scale), free.h - TitleBar);
        return {free.x + (free.w - Borders - width) / 2, free.y + (free.h - TitleBar - height) / 2, width, height};
    }

    void SetIcon(const Picture& icon) {
        SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, icon.width, icon.height, 32, SDL_PIXELFORMAT_RGBA32);
        if (!surface) return;
        for (int y = 0; y < icon.height; ++y) {
            const uint32_t* row = &icon.pixels[size_t(icon.height - 1 - y) * size_t(icon.width)];
            std::copy_n(row, icon.width,
                        reinterpret_cast<uint32_t*>(static_cast<char*>(surface->pixels) + y * surface->pitch));
        }
        SDL_SetWindowIcon(window, surface);
        SDL_FreeSurface(surface);
    }

    static std::string Reason() { return std::string("can't open a window: ") + SDL_GetError(); }

    SDL_Window* window = nullptr;
    const DesktopClaim desktop;
};

namespace {
struct WindowSlot {
    std::unique_ptr<DisplayWindow> window;
};
WorldLocal<WindowSlot> windowSlot;

/// The OpenGL context of a window. The graphics device owns it.
class WindowContext final : public GlContext {
public:
    WindowContext(World& world, const WindowOptions& options) : native(options.window), world(world) {
        if (!native) native = std::make_shared<NativeWindow>(options);
        context = SDL_GL_CreateContext(native->window);
        if (!context && ForgetChosenDriver()) OpenAgain(options);
        if (!context) DrawWithProcessor(options);
        window = native->window;
        SDL_GL_SetSwapInterval(options.vsync);
    }
    ~WindowContext() override { SDL_GL_DeleteContext(context); }

    void MakeCurrent() override {
        if (SDL_GL_GetCurrentContext() != context) SDL_GL_MakeCurrent(window, context);
    }
    bool HasWindow() const override { return true; }
    void Present(uint32_t framebuffer, int width, int height) override { drawn = {true, framebuffer, width, height}; }
    /// Shows the finished image. With vsync this waits for the display, so it is called while waiting for the next
    /// frame and doesn't count as drawing time.
    void Show() override {
        if (!drawn.isNew) return;
        const DesktopCall call(world);
        MakeCurrent();
        if (drawn.framebuffer) {
            glBlitNamedFramebuffer(drawn.framebuffer, 0, 0, 0, drawn.width, drawn.height, 0, 0, drawn.width,
                                   drawn.height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
        }
        SDL_GL_SwapWindow(window);
        drawn = {};
    }
    /// Shows the image if the driver finishes it within the given time.
    void ShowWithin(double seconds) {
        if (!drawn.isNew) return;
        MakeCurrent();
        GLsync finished = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
        if (glClientWaitSync(finished, 0, GLuint64(seconds * 1e9)) != GL_TIMEOUT_EXPIRED) Show();
        glDeleteSync(finished);
    }
    DisplayFacts Facts() const {
        DisplayFacts facts;
        SDL_GL_GetDrawableSize(window, &facts.width, &facts.height);
        int display = std::max(SDL_GetWindowDisplayIndex(window), 0);
        SDL_DisplayMode mode;
        if (SDL_GetCurrentDisplayMode(display, &mode) == 0 && mode.refresh_rate > 0)
            facts.refreshRate = float(mode.refresh_rate);
        if (float dpi = 0; SDL_GetDisplayDPI(display, &dpi, nullptr, nullptr) == 0 && dpi > 0) facts.dotsPerInch = dpi;
        return facts;
    }

    std::shared_ptr<NativeWindow> native;
    SDL_Window* window = nullptr;

private:
    /// Replaces the window by a new one. Drivers are chosen when the first window opens.
    void OpenAgain(const WindowOptions& options) {
        native.reset();
        native = std::make_shared<NativeWindow>(options);
        context = SDL_GL_CreateContext(native->window);
    }
    /// Opens the window again with the software driver, which has the OpenGL version that some graphics cards lack.
    void DrawWithProcessor(const WindowOptions& options) {
        ::setenv("LIBGL_ALWAYS_SOFTWARE", "1", true);
        ::setenv("__GLX_VENDOR_LIBRARY_NAME", "mesa", true);  // not the driver of the card's maker
        OpenAgain(options);
        if (context) {
            return Log(LogLevel::Warning,
                       "The graphics card has no OpenGL 4.5, so the processor draws. If the card's driver was just "
                       "updated, restart the computer.");
        }
        const std::string reason = NativeWindow::Reason();
        // SDL's messages have no letters but those of English.
        const char* message =
            "This game needs OpenGL 4.5, which neither your graphics card nor the software driver has.\n"
            "If the card's driver was just updated, restart the computer.";
        if (!options.unseen) {
            SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, options.title.c_str(), message, nullptr);
        }
        throw std::runtime_error(reason);
    }

    World& world;
    SDL_GLContext context = nullptr;
    struct {
        /// True until the image has been shown.
        bool isNew = false;
        uint32_t framebuffer = 0;
        int width = 0, height = 0;
    } drawn;
};

/// Returns the seconds until the next frame is due, or plenty after a slow frame: another slow one may follow, for
/// example while a scene loads, and the player should see the current image, such as a loading screen, until then.
double TimeLeft(const Clock& clock, double frameBegan) {
    const double elapsed = clock.RealSinceStart() - frameBegan;
    if (clock.TargetFrameRate() <= 0 || elapsed > 0.1) return 10;
    return std::max(1.0 / clock.TargetFrameRate() - elapsed, 0.0);
}

class SdlWindow final : public DisplayWindow {
public:
    SdlWindow(World& world, WindowContext& context, GlDevice& device)
        : world(world), context(context), device(device) {}

    /// Returns Clock::RealSinceStart() at the beginning of this frame.
    double FrameBegan() const { return frameBegan; }

    void FetchEvents() {
        frameBegan = world.Time().RealSinceStart();
        SDL_Event event;
        const auto fetch = [&] {
            const DesktopCall call(world);
            return SDL_PollEvent(&event);
        };
        while (fetch()) {
            if (event.type == SDL_WINDOWEVENT) {
                switch (event.window.event) {
                    case SDL_WINDOWEVENT_FOCUS_GAINED:
                        SDL_DisableScreenSaver();
                        world.OnFocus(true);
                        break;
                    case SDL_WINDOWEVENT_FOCUS_LOST:
                        SDL_EnableScreenSaver();  // also lets the computer sleep
                        world.OnFocus(false);
                        break;
                    case SDL_WINDOWEVENT_MINIMIZED:
                        SetPaused(true);
                        break;
                    case SDL_WINDOWEVENT_RESTORED:  // also sent when the window was maximised
                        SetPaused(false);
                        break;
                    case SDL_WINDOWEVENT_SIZE_CHANGED:
                    case SDL_WINDOWEVENT_MOVED:
                        device.SetDisplay(context.Facts());
                        break;
                    default:
                        break;
                }
            }
            OnEvent(event);
            if (event.type == SDL_QUIT) world.Quit();
        }
    }

    const std::shared_ptr<NativeWindow>& Native() const override { return context.native; }
    void SetSize(int width, int height) override {
        SDL_SetWindowSize(context.window, width, height);
        device.SetDisplay(context.Facts());
    }
    void SetTitle(const std::string& title) override { SDL_SetWindowTitle(context.window, title.c_str()); }
    bool FullScreen() const override {
        return SDL_GetWindowFlags(context.window) & (SDL_WINDOW_FULLSCREEN | SDL_WINDOW_FULLSCREEN_DESKTOP);
    }
    void SetFullScreen(bool value) override {
        SDL_SetWindowFullscreen(context.window, value ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
        device.SetDisplay(context.Facts());
    }
    bool HasFocus() const override { return SDL_GetWindowFlags(context.window) & SDL_WINDOW_INPUT_FOCUS; }
    bool SetMouseCaptured(bool value) override {
        if (!value) {
            LetGoOfMouse();
            return false;
        }
        if (!CanCaptureMouse()) return false;
        SDL_GetMouseState(&pointer.x, &pointer.y);
        if (MustShowPointer()) {
            SDL_SetWindowMouseGrab(context.window, SDL_TRUE);
        } else {
            SDL_SetRelativeMouseMode(SDL_TRUE);
        }
        return true;
    }
    bool Minimized() const { return paused; }

private:
    bool CanCaptureMouse() const { return HasFocus() && !IsPointerOutOfReach() && !IsMouseTaken(); }
    static bool HasWayland() { return SDL_getenv("WAYLAND_DISPLAY") != nullptr; }
    /// Wayland's desktops let a window hold the pointer only if the pointer is in it.
    bool IsPointerOutOfReach() const { return HasWayland() && SDL_GetMouseFocus() != context.window; }
    /// Returns true if another program holds the mouse. SDL would wait five seconds for it and then never try again.
    bool IsMouseTaken() const { return !IsButtonHeld() && !IsMouseFree(context.window); }
    /// Returns true if the player has pressed a mouse button in the window and still holds it.
    static bool IsButtonHeld() {
        // SDL misses it if the button was released over another window.
        return SDL_GetMouseState(nullptr, nullptr) & SDL_GetGlobalMouseState(nullptr, nullptr);
    }
    static bool HasAbsoluteMouse() {
        std::ifstream file("/proc/bus/input/devices");
        return ListsAbsoluteMouse(std::string(std::istreambuf_iterator<char>(file), {}));
    }
    /// While a window has captured the mouse, Wayland's desktops pass on only movements, which a mouse that reports
    /// positions doesn't have. Then the pointer can only be kept in the window. It has to stay visible, because
    /// Xwayland captures a hidden one.
    static bool MustShowPointer() { return HasWayland() && HasAbsoluteMouse(); }
    void LetGoOfMouse() {
        SDL_SetWindowMouseGrab(context.window, SDL_FALSE);
        if (!SDL_GetRelativeMouseMode()) return;
        // With Wayland, the pointer hasn't moved since, but SDL has counted the movements.
        SDL_WarpMouseInWindow(context.window, pointer.x, pointer.y);
        SDL_SetRelativeMouseMode(SDL_FALSE);
        if (!HasFocus()) return;
        int width = 0, height = 0;
        SDL_GetWindowSize(context.window, &width, &height);
        SDL_WarpMouseInWindow(context.window, width / 2, height / 2);
    }
    void SetPaused(bool value) {
        if (std::exchange(paused, value) != value) world.OnPause(value);
    }

    World& world;
    WindowContext& context;
    GlDevice& device;
    bool paused = false;
    double frameBegan = 0;
    /// Position of the mouse pointer when it was captured, in the window's own coordinates.
    SDL_Point pointer{};
};
}  // namespace

DisplayWindow& DisplayWindow::Open(World& world, const WindowOptions& options) {
    auto context = std::make_unique<WindowContext>(world, options);
    WindowContext& shown = *context;
    GlDevice& device = GlDevice::Install(world, std::move(context), shown.Facts());
    auto window = std::make_unique<SdlWindow>(world, shown, device);
    InsertSystem(world.Loop(), typeid(Phase::PollInput), LoopPlace::Before,
                 {typeid(SdlWindow), [raw = window.get()] { raw->FetchEvents(); }, {}});
    // With the software driver, showing an image waits until the driver's threads have drawn it. If the next frame is
    // due first, they continue while the game computes that frame, and the device shows the image later.
    InsertSystem(world.Loop(), typeid(Phase::WaitForFrame), LoopPlace::Before,
                 {typeid(WindowContext),
                  [&world, &shown, raw = window.get(), software = device.Facts().software] {
                      if (software) return shown.ShowWithin(TimeLeft(world.Time(), raw->FrameBegan()));
                      const double before = world.Time().RealSinceStart();
                      shown.Show();
                      FramePacer::Of(world).HandleDisplayWait(world.Time().RealSinceStart() - before);
                  },
                  {}});
    // A minimised window is invisible. It still draws once a second, for code that waits for a new image.
    auto& draw = FindSystem(world.Loop(), typeid(Phase::FinishRendering))->update;
    draw = [&world, draw, raw = window.get(), last = 0.0]() mutable {
        const double now = world.Time().RealSinceStart();
        if (raw->Minimized() && now - last < 1) return;
        last = now;
        draw();
    };
    return Install(world, std::move(window));
}

DisplayWindow& DisplayWindow::Install(World& world, std::unique_ptr<DisplayWindow> window) {
    return *(windowSlot.Get(world).window = std::move(window));
}

DisplayWindow* DisplayWindow::Of(World& world) {
    return windowSlot.Get(world).window.get();
}

}  // namespace Engine
