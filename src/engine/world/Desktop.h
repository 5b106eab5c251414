#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Engine {

enum class CursorShape : uint8_t { Arrow, Hand, Text, Count };

/// What the player's desktop does for a program that shows a window. Main thread only.
class Desktop {
public:
    virtual ~Desktop() = default;

    /// Null while the program has no window. Whoever opens one sets it, so that programs without windows don't load
    /// what windows need.
    static Desktop* Current() { return current; }
    static void SetCurrent(Desktop* value) { current = value; }

    virtual bool OpenBrowser(const std::string& url) = 0;
    virtual void SetClipboard(const std::string& text) = 0;
    /// What was copied last, in any program.
    virtual std::string Clipboard() = 0;
    /// Waits for the number of the pressed button: -1 when the player closes the dialog.
    virtual int Ask(const std::string& title, const std::string& message, const std::vector<std::string>& buttons) = 0;
    virtual void SetCursor(CursorShape shape) = 0;
    virtual void BringWindowToFront() = 0;

private:
    static inline Desktop* current = nullptr;  // of the whole program, like the display
};

}  // namespace Engine
