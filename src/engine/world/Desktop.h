#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Math.h"

namespace Engine {

enum class CursorShape : uint8_t { Arrow, Hand, Text, Count };

/// Services of the player's desktop for programs with a window. Main thread only.
class Desktop {
public:
    virtual ~Desktop() = default;

    /// Returns null if the program has no window. The code that opens a window sets it, so that programs without one
    /// don't load the libraries for it.
    static Desktop* Current() { return current; }
    static void SetCurrent(Desktop* value) { current = value; }

    virtual bool OpenBrowser(const std::string& url) = 0;
    virtual void SetClipboard(const std::string& text) = 0;
    /// Returns the text that was last copied in any program.
    virtual std::string Clipboard() = 0;
    /// Shows a dialog and waits for the answer. Returns the index of the pressed button, or -1 if the player closes the
    /// dialog.
    virtual int Ask(const std::string& title, const std::string& message, const std::vector<std::string>& buttons) = 0;
    virtual void SetCursor(CursorShape shape) = 0;
    /// Sets where the player is typing, in pixels from the lower left corner of the window. Input methods show their
    /// suggestions there. Without a caret they are off, so that all keys reach the game.
    virtual void SetCaret(const std::optional<Rect>& caret) = 0;
    virtual void BringWindowToFront() = 0;

private:
    static inline Desktop* current = nullptr;  // one for the whole program, because there is only one display
};

}  // namespace Engine
