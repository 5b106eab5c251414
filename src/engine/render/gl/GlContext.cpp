/*
 * Creates an OpenGL 4.5 core context through EGL for drawing without a window. The constructor
 * tries two displays in turn. The first one that gets a context current wins, and its handles stay
 * in the object until the destructor releases them.
 */
#include "engine/render/gl/GlContext.h"

#include <epoxy/egl.h>

#include <stdexcept>

namespace Engine {
namespace {
/// Draws only into textures. Tries a Mesa display without a surface first, then a tiny hidden surface.
class OffscreenContext final : public GlContext {
public:
    OffscreenContext() {
        if (Start(epoxy_has_egl_extension(EGL_NO_DISPLAY, "EGL_MESA_platform_surfaceless")
                      ? eglGetPlatformDisplayEXT(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr)
                      : EGL_NO_DISPLAY))
            return;
        if (Start(eglGetDisplay(EGL_DEFAULT_DISPLAY))) return;
        throw std::runtime_error("this machine has no OpenGL 4.5 for drawing without a display");
    }
    ~OffscreenContext() override {
        // EGL delays the destruction of a context that is still current, so it is released first.
        if (eglGetCurrentContext() == context) eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
        if (surface != EGL_NO_SURFACE) eglDestroySurface(display, surface);
        eglDestroyContext(display, context);
    }
    void MakeCurrent() override {
        if (eglGetCurrentContext() != context) eglMakeCurrent(display, surface, surface, context);
    }

private:
    bool Start(EGLDisplay candidate) {
        // A failed attempt can leave old handles in the members. The next attempt overwrites them,
        // and if that one fails too, the constructor throws, so the destructor never sees them.
        if (candidate == EGL_NO_DISPLAY || !eglInitialize(candidate, nullptr, nullptr)) return false;
        display = candidate;
        eglBindAPI(EGL_OPENGL_API);
        // Asks for pbuffer support although the first try below uses no surface, because the
        // fallback creates its surface from the same config.
        const EGLint wanted[] = {EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_RENDERABLE_TYPE, EGL_OPENGL_BIT, EGL_NONE};
        EGLConfig config = EGL_NO_CONFIG_KHR;
        EGLint count = 0;
        eglChooseConfig(display, wanted, &config, 1, &count);
        const EGLint version[] = {
            EGL_CONTEXT_MAJOR_VERSION,           4,       EGL_CONTEXT_MINOR_VERSION, 5, EGL_CONTEXT_OPENGL_PROFILE_MASK,
            EGL_CONTEXT_OPENGL_CORE_PROFILE_BIT, EGL_NONE};
        context = eglCreateContext(display, config, EGL_NO_CONTEXT, version);
        if (context == EGL_NO_CONTEXT) return false;
        // Works only if the driver accepts a context without a surface. Otherwise a pbuffer of 1 ×
        // 1 pixels is enough.
        if (eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, context)) return true;
        const EGLint tiny[] = {EGL_WIDTH, 1, EGL_HEIGHT, 1, EGL_NONE};
        surface = eglCreatePbufferSurface(display, config, tiny);
        if (surface != EGL_NO_SURFACE && eglMakeCurrent(display, surface, surface, context)) return true;
        if (surface != EGL_NO_SURFACE) eglDestroySurface(display, surface);
        surface = EGL_NO_SURFACE;
        eglDestroyContext(display, context);
        return false;
    }

    EGLDisplay display = EGL_NO_DISPLAY;
    EGLContext context = EGL_NO_CONTEXT;
    EGLSurface surface = EGL_NO_SURFACE;
};
}  // namespace

std::unique_ptr<GlContext> GlContext::MakeOffscreen() {
    return std::make_unique<OffscreenContext>();
}

}  // namespace Engine
