/*
 * Turns the X11 key presses that SDL hands on as system events into RawPress, and finds out
 * whether an input method can send keys back. SDL must have these events enabled, which
 * CanKeysComeBack checks before it reads the environment. Keys are told apart by keycode where
 * they edit text, and by the character they type otherwise.
 */
#include "engine/input/RawKeys.h"

#include <SDL.h>
#include <SDL_syswm.h>

#include "engine/base/X11Headers.h"
// Saved before the macro goes, because Xlib's KeyPress would replace that word in the code below
// as well.
constexpr int PressOfX11 = KeyPress;
#undef KeyPress
#undef KeyRelease

namespace Engine {

std::optional<RawPress> RawPressOf(const SDL_Event& event) {
    if (event.type != SDL_SYSWMEVENT || event.syswm.msg->subsystem != SDL_SYSWM_X11) return {};
    if (event.syswm.msg->msg.x11.event.type != PressOfX11) return {};
    XKeyEvent press = event.syswm.msg->msg.x11.event.xkey;
    RawPress raw{.holdsControl = (press.state & ControlMask) != 0, .holdsShift = (press.state & ShiftMask) != 0};
    constexpr std::pair<unsigned, Key> keys[] = {{9, Key::Escape},    {22, Key::Backspace},  {23, Key::Tab},
                                                 {36, Key::Enter},    {104, Key::Enter},     {110, Key::Home},
                                                 {111, Key::UpArrow}, {113, Key::LeftArrow}, {114, Key::RightArrow},
                                                 {115, Key::End},     {116, Key::DownArrow}, {119, Key::Delete}};
    for (auto& [code, key] : keys) {
        if (code == press.keycode) raw.key = key;
    }
    char typed[8];
    KeySym symbol = NoSymbol;
    const int length = XLookupString(&press, typed, sizeof typed, &symbol, nullptr);
    raw.isModifier = IsModifierKey(symbol);
    if (symbol == XK_Escape) raw.key = Key::Escape;  // some players swap it with Caps Lock
    // Ctrl+A gives the control character 1, which lies below the space, so the text stays empty
    // and only `holdsControl` tells of it.
    if (!raw.key && length == 1 && typed[0] >= ' ' && typed[0] <= '~') raw.text = typed[0];
    return raw;
}

bool CanKeysComeBack() {
    const char* driver = SDL_GetCurrentVideoDriver();
    if (!driver || std::string_view(driver) != "x11" || SDL_GetEventState(SDL_SYSWMEVENT) != SDL_ENABLE) return false;
    const char* modifiers = SDL_getenv("XMODIFIERS");
    const std::string_view method = modifiers ? modifiers : "";
    // SDL reaches IBus and Fcitx without the X server.
    const auto names = [method](std::string_view name) { return method.find(name) != std::string_view::npos; };
    // Looks for parts of the text, so "@im=fcitx5" is excluded along with "@im=fcitx". An unset
    // variable gives false.
    return names("@im=") && !names("@im=none") && !names("@im=local") && !names("@im=ibus") && !names("@im=fcitx");
}

}  // namespace Engine
