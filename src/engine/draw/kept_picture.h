#pragma once
#include "engine/draw/gl.h"
#include <array>

/// All that lies still, with its depth, put aside at one sample a pixel: a quarter of the memory that smooth edges are
/// drawn in. It knows, band by band, which parts of it are still to be drawn.
class KeptPicture {
public:
    KeptPicture(int width, int height);
    ~KeptPicture() { glDeleteTextures(1, &depth); }

    void spoil(Area area);    ///< it is wrong there, and must be drawn before it is used
    void roughen(Area area);  ///< it will do there, and is to be drawn better when there is time
    void noteDrawn(Area area, bool smooth);
    Area spoiltAround(Area area) const;  ///< what must be drawn before that area is used
    /// What is spoilt or rough: in all bands, or in the first one outside `busy` that has any, from the middle
    /// outwards, and there only the lowest part of its height.
    Area unfinished() const;
    Area nextUnfinished(Area busy, float partOfBand) const;

    /// Colour and depth, into every sample of the bound target, which begins at `shift` of this picture.
    void restore(glm::ivec2 shift) const;

    Target picture;

private:
    struct Band {
        Area whole, spoilt, rough;
        Area unfinished() const;
    };

    std::array<Band, 8> bands;
    GLuint depth = 0;
};
