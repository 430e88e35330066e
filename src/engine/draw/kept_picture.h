#pragma once
#include "engine/draw/gl.h"

/// A smooth picture with its depth, put aside at one sample a pixel: a quarter of the memory that it was drawn in.
class KeptPicture {
public:
    KeptPicture(int width, int height);
    ~KeptPicture() { glDeleteTextures(1, &depth); }

    void take(const Target& from);
    void restore() const;  ///< into the bound target, colour and depth

    Target picture;

private:
    GLuint depth = 0;
};
