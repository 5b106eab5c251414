#pragma once

#include <memory>

namespace Engine {

/// An OpenGL 4.5 context, and the window that shows its images if there is one.
class GlContext {
public:
    virtual ~GlContext() = default;
    virtual void MakeCurrent() = 0;
    /// Returns true if framebuffer 0 is a window. Its content then stays until the next image is drawn.
    virtual bool HasWindow() const { return false; }
    /// Marks the image in a framebuffer as finished. It is shown at the latest when Show is called.
    virtual void Present(uint32_t framebuffer, int width, int height) { (void)framebuffer, (void)width, (void)height; }
    virtual void Show() {}

    /// Creates a context without a display. Throws if the machine doesn't support that.
    static std::unique_ptr<GlContext> MakeOffscreen();
};

}  // namespace Engine
