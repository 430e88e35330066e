// For SDL_VIDEO_EGL_DRIVER: libEGL as on a card that knows no OpenGL ES 3, unless the processor draws in its place.
#include <EGL/egl.h>
#include <cstdlib>
#include <dlfcn.h>

static bool processorDraws = false;

template<class Function> static Function* real(const char* name) {
    return reinterpret_cast<Function*>(dlsym(RTLD_NEXT, name));
}

extern "C" EGLBoolean eglInitialize(EGLDisplay display, EGLint* major, EGLint* minor) {
    processorDraws = std::getenv("LIBGL_ALWAYS_SOFTWARE");  // Mesa, too, reads it here
    return real<decltype(eglInitialize)>("eglInitialize")(display, major, minor);
}

extern "C" EGLContext eglCreateContext(EGLDisplay display, EGLConfig config, EGLContext shared, const EGLint* wanted) {
    return processorDraws ? real<decltype(eglCreateContext)>("eglCreateContext")(display, config, shared, wanted)
                          : EGL_NO_CONTEXT;
}
