#include "engine/render/SdlDesktop.h"

#include <memory>
#include <string_view>
#include <thread>
#include <utility>

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <SDL2/SDL.h>

#include "engine/render/X11Window.h"
#include "engine/world/Desktop.h"

namespace Engine {
namespace {

/// Returns whether SDL 2 is only a layer above SDL 3, as on newer systems. SDL 3 reports the events of keyboard and
/// input method in the right order.
bool IsLayerAboveSdl3() {
    constexpr int FirstPatchOfLayer = 50;
    SDL_version version;
    SDL_GetVersion(&version);
    return version.patch >= FirstPatchOfLayer;
}

/// Starts the program that opens the player's browser. It gets a session of its own and none of the game's files, so
/// that the browser goes on when the game or its terminal ends. Returns false if there is no such program.
bool StartBrowser(std::string url) {
    std::vector<char*> variables;
    for (char** variable = environ; *variable; ++variable) {
        // Launchers of games add libraries with this variable, which keep some browsers from starting.
        if (!std::string_view(*variable).starts_with("LD_PRELOAD=")) variables.push_back(*variable);
    }
    variables.push_back(nullptr);
    std::string program = "xdg-open";
    char* arguments[] = {program.data(), url.data(), nullptr};
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSID);
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    for (const int file : {0, 1, 2}) posix_spawn_file_actions_addopen(&files, file, "/dev/null", O_RDWR, 0);
    posix_spawn_file_actions_addclosefrom_np(&files, 3);
    pid_t child = 0;
    const int problem = posix_spawnp(&child, program.c_str(), &files, &attributes, arguments, variables.data());
    posix_spawn_file_actions_destroy(&files);
    posix_spawnattr_destroy(&attributes);
    if (problem != 0) return false;
    std::thread([child] { ::waitpid(child, nullptr, 0); }).detach();  // it may run as long as the browser
    return true;
}

class SdlDesktop final : public Desktop {
public:
    bool OpenBrowser(const std::string& url) override {
        // On Wayland, the browser may only come to the front with the desktop's permission, which SDL 3 passes on.
        return IsLayerAboveSdl3() ? SDL_OpenURL(url.c_str()) == 0 : StartBrowser(url);
    }

    void SetClipboard(const std::string& text) override { SDL_SetClipboardText(text.c_str()); }
    std::string Clipboard() override {
        const std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
        return text ? text.get() : "";
    }

    int Ask(const std::string& title, const std::string& message, const std::vector<std::string>& buttons) override {
        std::vector<SDL_MessageBoxButtonData> data;
        for (auto& text : buttons) data.push_back({0, int(data.size()), text.c_str()});
        if (!data.empty()) data.front().flags = SDL_MESSAGEBOX_BUTTON_RETURNKEY_DEFAULT;
        const SDL_MessageBoxData box{SDL_MESSAGEBOX_INFORMATION, nullptr,     title.c_str(), message.c_str(),
                                     int(data.size()),           data.data(), nullptr};
        int pressed = -1;
        return SDL_ShowMessageBox(&box, &pressed) == 0 ? pressed : -1;
    }

    void SetCursor(CursorShape shape) override {
        constexpr SDL_SystemCursor Shapes[] = {SDL_SYSTEM_CURSOR_ARROW, SDL_SYSTEM_CURSOR_HAND,
                                               SDL_SYSTEM_CURSOR_IBEAM};
        SDL_Cursor*& cursor = cursors[size_t(shape)];
        if (!cursor) cursor = SDL_CreateSystemCursor(Shapes[size_t(shape)]);
        SDL_SetCursor(cursor);
    }

    void SetCaret(const std::optional<Rect>& value) override {
        const bool isNew = std::exchange(caret, value) != value;
        // SDL itself switches text input on when it opens the window.
        if (caret.has_value() != bool(SDL_IsTextInputActive())) {
            caret ? SDL_StartTextInput() : SDL_StopTextInput();
            if (!IsLayerAboveSdl3()) {
                SDL_EventState(SDL_SYSWMEVENT, caret ? SDL_ENABLE : SDL_DISABLE);  // see InputMethodKeys
            }
        }
        if (!caret || !isNew) return;
        SDL_Window* window = SDL_GetKeyboardFocus();
        int width = 0, height = 0, pixelWidth = 0, pixelHeight = 0;
        if (!window) return;
        SDL_GetWindowSize(window, &width, &height);
        SDL_GetWindowSizeInPixels(window, &pixelWidth, &pixelHeight);
        const float scale = pixelWidth > 0 ? float(width) / float(pixelWidth) : 1;
        const SDL_Rect area{int(caret->x * scale), int((float(pixelHeight) - caret->Top()) * scale),
                            int(caret->width * scale), int(caret->height * scale)};
        SDL_SetTextInputRect(&area);
    }

    void BringWindowToFront() override {
        for (Uint32 id = 1; id < 10; ++id) {  // SDL numbers windows from 1
            SDL_Window* window = SDL_GetWindowFromID(id);
            if (!window) continue;
            if (ActivateX11Window(window)) return;
            if (SDL_GetWindowFlags(window) & SDL_WINDOW_MINIMIZED) SDL_RestoreWindow(window);
            return SDL_RaiseWindow(window);
        }
    }

private:
    SDL_Cursor* cursors[size_t(CursorShape::Count)] = {};
    std::optional<Rect> caret;
};

int windows = 0;
std::unique_ptr<SdlDesktop> desktop;
}  // namespace

DesktopClaim::DesktopClaim() {
    if (windows++ > 0) return;
    desktop = std::make_unique<SdlDesktop>();
    Desktop::SetCurrent(desktop.get());
}
DesktopClaim::~DesktopClaim() {
    if (--windows > 0) return;
    Desktop::SetCurrent(nullptr);
    desktop.reset();
}

}  // namespace Engine
