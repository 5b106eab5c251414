#include "engine/input/RawKeys.h"

#include <SDL.h>
// Includes the headers of X11, whose macros have common names.
#include <SDL_syswm.h>
constexpr int PressOfX11 = KeyPress, ReleaseOfX11 = KeyRelease;
#undef None
#undef Always
#undef Success
#undef Status
#undef Bool
#undef True
#undef False
#undef KeyPress
#undef KeyRelease

namespace Engine {

std::optional<KeyChange> RawKey(const SDL_Event& event) {
    if (event.type != SDL_SYSWMEVENT || event.syswm.msg->subsystem != SDL_SYSWM_X11) return {};
    const XEvent& raw = event.syswm.msg->msg.x11.event;
    if (raw.type != PressOfX11 && raw.type != ReleaseOfX11) return {};
    constexpr std::pair<unsigned, Key> keys[] = {
        {23, Key::Tab},        {36, Key::Enter},       {104, Key::Enter}, {110, Key::Home},      {111, Key::UpArrow},
        {113, Key::LeftArrow}, {114, Key::RightArrow}, {115, Key::End},   {116, Key::DownArrow}, {119, Key::Delete}};
    for (auto& [code, key] : keys) {
        if (code == raw.xkey.keycode) return KeyChange{key, raw.type == PressOfX11};
    }
    return {};
}

}  // namespace Engine
