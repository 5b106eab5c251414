#pragma once

#include <memory>

namespace Engine {

/// An OpenGL 4.5 context and where its pictures are shown.
class GlContext {
public:
    virtual ~GlContext() = default;
    virtual void MakeCurrent() = 0;
    /// Whether framebuffer 0 is a window's picture, which stays there until the next one is drawn.
    virtual bool HasWindow() const { return false; }
    /// A picture that lies in a framebuffer is to be shown, at the latest when Show is called.
    virtual void Present(uint32_t framebuffer, int width, int height) { (void)framebuffer, (void)width, (void)height; }
    virtual void Show() {}

    /// Without a display. Throws when the machine can't.
    static std::unique_ptr<GlContext> MakeOffscreen();
};

}  // namespace Engine
