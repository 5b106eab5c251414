#include "engine/render/SdlDesktop.h"

#include <memory>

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

class SdlDesktop final : public Desktop {
public:
    bool OpenBrowser(const std::string& url) override {
        return SDL_OpenURL(url.c_str()) == 0;  // starts xdg-open without a shell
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
