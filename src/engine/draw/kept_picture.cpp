#include "engine/draw/kept_picture.h"

KeptPicture::KeptPicture(int width, int height) {
    picture.make(width, height, false);
    glGenTextures(1, &depth);
    glBindTexture(GL_TEXTURE_2D, depth);
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH_COMPONENT24, width, height);
    for (GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
        glTexParameteri(GL_TEXTURE_2D, filter, GL_NEAREST);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, depth, 0);
}

void KeptPicture::take(const Target& from) {
    copy(from, picture, picture.all());
    glBlitFramebuffer(0, 0, from.width, from.height, 0, 0, from.width, from.height, GL_DEPTH_BUFFER_BIT, GL_NEAREST);
}

void KeptPicture::restore() const {
    Program& program = Program::shared("screen", "restore");
    program.use();
    program.set("uDepth", 1);
    glActiveTexture(GL_TEXTURE1);
    glBindTexture(GL_TEXTURE_2D, depth);
    picture.colour.bind(0);
    useBlend(Blend::solid);
    glDisable(GL_CULL_FACE);
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_ALWAYS);
    glBindVertexArray(0);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    glDepthFunc(GL_LESS);
}
