/*
 * Keeps a still picture with its depth and tracks, in eight horizontal bands, what is spoilt or
 * merely rough. Changes mark areas through `spoil` and `roughen`, `nextUnfinished` hands out work,
 * and `noteDrawn` takes it off the list. `restore` then puts colour and depth into the bound
 * target.
 */
#include "engine/draw/kept_picture.h"
#include <cmath>

KeptPicture::KeptPicture(int width, int height) {
    picture.make(width, height, false);
    glGenTextures(1, &depth);
    glBindTexture(GL_TEXTURE_2D, depth);
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH_COMPONENT24, width, height);
    for (GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
        glTexParameteri(GL_TEXTURE_2D, filter, GL_NEAREST);
    // Relies on `make` having left its frame bound. Depth is a texture here, so that `restore` can
    // read it.
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, depth, 0);

    const int count = int(bands.size());
    for (int i = 0; i < count; ++i) {
        // For eight bands the rows come as 3, 4, 2, 5, 1, 6, 0, 7.
        int row = count / 2 + (i % 2 ? i / 2 : -1 - i / 2);  // the eye is in the middle
        bands[i].whole = bands[i].spoilt = {0, height * row / count, width, height * (row + 1) / count};
    }
}

Area KeptPicture::Band::unfinished() const {
    Area both = spoilt;
    both.add(rough);
    return both;
}

void KeptPicture::spoil(Area area) {
    for (Band& band : bands) band.spoilt.add(area.within(band.whole));
}

void KeptPicture::roughen(Area area) {
    for (Band& band : bands) band.rough.add(area.within(band.whole));
}

void KeptPicture::noteDrawn(Area area, bool smooth) {
    for (Band& band : bands)
        for (Area* wrong : {&band.spoilt, &band.rough})
            if (*wrong = wrong->above(area); wrong->empty()) *wrong = {};
    // Comes after the loop, which would take the mark away again.
    if (!smooth) roughen(area);
}

Area KeptPicture::spoiltAround(Area area) const {
    Area all;
    for (const Band& band : bands)
        if (band.spoilt.overlaps(area)) all.add(band.spoilt);
    return all;
}

Area KeptPicture::unfinished() const {
    Area all;
    for (const Band& band : bands) all.add(band.unfinished());
    return all;
}

Area KeptPicture::nextUnfinished(Area busy, float partOfBand) const {
    for (const Band& band : bands)
        if (Area area = band.unfinished(); !area.empty() && !area.overlaps(busy)) {
            // A band 100 high with a part of 0.25 gives at most 25 rows.
            area.y1 = std::min(area.y1, area.y0 + int(std::ceil(float(band.whole.height()) * partOfBand)));
            return area;
        }
    return {};
}

void KeptPicture::restore(glm::ivec2 shift) const {
    Program& program = Program::shared("screen", "restore");
    program.use();
    program.set("uShift", glm::vec2(shift));
    program.set("uDepth", 1);
    glActiveTexture(GL_TEXTURE1);
    glBindTexture(GL_TEXTURE_2D, depth);
    picture.colour.bind(0);
    useBlend(Blend::solid);
    glDisable(GL_CULL_FACE);
    // Depth is only written while the test is on, so it is on and lets everything pass.
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_ALWAYS);
    glBindVertexArray(0);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    glDepthFunc(GL_LESS);
}
