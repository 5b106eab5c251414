#include "engine/render/DisplayWindow.h"

#include <SDL2/SDL.h>
// After SDL, which has an older copy of OpenGL's names.
#include <epoxy/gl.h>

#include "engine/render/SdlDesktop.h"
#include "engine/render/gl/GlDevice.h"
#include "engine/world/World.h"

namespace Engine {

struct NativeWindow {
    explicit NativeWindow(const WindowOptions& options) {
        // Closing and interrupting is the program's business.
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
        SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "0");
        if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) throw NoDisplay(Reason());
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
        window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, options.width,
                                  options.height, flags);
        if (!window) {
            std::string reason = Reason();
            SDL_QuitSubSystem(SDL_INIT_VIDEO);
            throw std::runtime_error(reason);
        }
    }
    ~NativeWindow() {
        SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }
    NativeWindow(const NativeWindow&) = delete;

    /// Without a desktop the library draws into memory. Whoever names that driver wants it.
    static bool CanBeSeen() {
        const std::string_view driver = SDL_GetCurrentVideoDriver();
        return (driver != "offscreen" && driver != "dummy") || SDL_getenv("SDL_VIDEODRIVER");
    }

    static std::string Reason() { return std::string("can't open a window: ") + SDL_GetError(); }
    [[noreturn]] static void Fail() { throw std::runtime_error(Reason()); }

    SDL_Window* window = nullptr;
    const DesktopClaim desktop;
};

namespace {
struct WindowSlot {
    std::unique_ptr<DisplayWindow> window;
};
WorldLocal<WindowSlot> windowSlot;

/// The OpenGL context of a window; ends with the device.
class WindowContext final : public GlContext {
public:
    explicit WindowContext(const WindowOptions& options)
        : native(options.window ? options.window : std::make_shared<NativeWindow>(options)), window(native->window) {
        context = SDL_GL_CreateContext(window);
        if (!context) NativeWindow::Fail();
        SDL_GL_SetSwapInterval(options.vsync);
    }
    ~WindowContext() override { SDL_GL_DeleteContext(context); }

    void MakeCurrent() override {
        if (SDL_GL_GetCurrentContext() != context) SDL_GL_MakeCurrent(window, context);
    }
    bool HasWindow() const override { return true; }
    void Present(uint32_t framebuffer, int width, int height) override { drawn = {true, framebuffer, width, height}; }
    /// Waits for the display, if it is to. That belongs to the wait for the next frame, not to the drawing of this one.
    void Show() override {
        if (!drawn.isNew) return;
        MakeCurrent();
        if (drawn.framebuffer) {
            glBlitNamedFramebuffer(drawn.framebuffer, 0, 0, 0, drawn.width, drawn.height, 0, 0, drawn.width,
                                   drawn.height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
        }
        SDL_GL_SwapWindow(window);
        drawn = {};
    }
    /// Shows a picture if it is finished within so many seconds.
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
    SDL_Window* window;

private:
    SDL_GLContext context = nullptr;
    struct {
        /// Not shown yet.
        bool isNew = false;
        uint32_t framebuffer = 0;
        int width = 0, height = 0;
    } drawn;
};

/// Seconds until the next frame is due. Plenty after a long one, for another that loads something may follow, and what
/// it is about to hide or to announce should be seen until then.
double TimeLeft(const Clock& clock) {
    const double elapsed = clock.RealSinceStart() - clock.UnscaledNow();
    if (clock.TargetFrameRate() <= 0 || elapsed > 0.1) return 10;
    return std::max(1.0 / clock.TargetFrameRate() - elapsed, 0.0);
}

class SdlWindow final : public DisplayWindow {
public:
    SdlWindow(World& world, WindowContext& context, GlDevice& device)
        : world(world), context(context), device(device) {}

    void FetchEvents() {
        SDL_Event event;
        while (SDL_PollEvent(&event)) {
            if (event.type == SDL_WINDOWEVENT) {
                switch (event.window.event) {
                    case SDL_WINDOWEVENT_FOCUS_GAINED:
                        world.OnFocus(true);
                        break;
                    case SDL_WINDOWEVENT_FOCUS_LOST:
                        world.OnFocus(false);
                        break;
                    case SDL_WINDOWEVENT_MINIMIZED:
                        SetPaused(true);
                        break;
                    case SDL_WINDOWEVENT_RESTORED:  // also after it filled the screen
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
    bool Vsync() const override { return SDL_GL_GetSwapInterval() != 0; }
    void SetVsync(bool value) override { SDL_GL_SetSwapInterval(value); }
    void SetMouseCaptured(bool value) override { SDL_SetRelativeMouseMode(value ? SDL_TRUE : SDL_FALSE); }
    bool Minimized() const { return paused; }

private:
    void SetPaused(bool value) {
        if (std::exchange(paused, value) != value) world.OnPause(value);
    }

    World& world;
    WindowContext& context;
    GlDevice& device;
    bool paused = false;
};
}  // namespace

DisplayWindow& DisplayWindow::Open(World& world, const WindowOptions& options) {
    auto context = std::make_unique<WindowContext>(options);
    WindowContext& shown = *context;
    GlDevice& device = GlDevice::Install(world, std::move(context), shown.Facts());
    auto window = std::make_unique<SdlWindow>(world, shown, device);
    InsertSystem(world.Loop(), typeid(Phase::PollInput), LoopPlace::Before,
                 {typeid(SdlWindow), [raw = window.get()] { raw->FetchEvents(); }, {}});
    // Whoever shows the software driver's picture waits until its threads have drawn it. When there is no time for
    // that, they go on while the game computes what happens next, and the device shows it later.
    InsertSystem(world.Loop(), typeid(Phase::WaitForFrame), LoopPlace::Before,
                 {typeid(WindowContext),
                  [&world, &shown, software = device.Facts().software] {
                      software ? shown.ShowWithin(TimeLeft(world.Time())) : shown.Show();
                  },
                  {}});
    // Nobody sees a minimised window. A picture now and then is for those who wait for one.
    auto& draw = FindSystem(world.Loop(), typeid(Phase::FinishRendering))->update;
    draw = [&world, draw, raw = window.get(), last = 0.0]() mutable {
        const double now = world.Time().RealSinceStart();
        if (raw->Minimized() && now - last < 1) return;
        last = now;
        draw();
    };
    auto& place = windowSlot.Get(world).window;
    place = std::move(window);
    return *place;
}

DisplayWindow* DisplayWindow::Of(World& world) {
    return windowSlot.Get(world).window.get();
}

}  // namespace Engine
