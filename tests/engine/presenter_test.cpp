/*
 * Shows a picture in an off-screen window, with and without multisampling, and reads a pixel back
 * from the window's own framebuffer. The attributes come before the window, because SDL applies
 * them when the window and its context are made.
 */
#include "engine/draw/presenter.h"
#include "engine/test/driver.h"
#include <SDL.h>
#include <gtest/gtest.h>

TEST(Presenter, FillsEveryBufferOfTheWindowWhateverItsDriverMakesOfIt) {
    const Window first{Window::OffScreen()};
    TestGame game;
    for (int samples : {0, 4}) {
        SDL_GL_SetAttribute(SDL_GL_ALPHA_SIZE, 8);
        SDL_GL_SetAttribute(SDL_GL_MULTISAMPLEBUFFERS, samples > 0);
        SDL_GL_SetAttribute(SDL_GL_MULTISAMPLESAMPLES, samples);
        Window window{Window::OffScreen()};
        Target picture;
        picture.make(16, 16, false);
        picture.clear({0, 0.2, 1, 0});
        Presenter presenter(window);
        for (bool isWhole : {false, false, true, true}) EXPECT_EQ(presenter.showAll(picture), isWhole);
        glm::u8vec4 shown;
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        glReadPixels(15, 15, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &shown);
        // The picture was cleared with an alpha of 0, but the window has to end up opaque; 0.2 of
        // 255 is 51.
        EXPECT_EQ(shown, glm::u8vec4(0, 51, 255, 255)) << samples << " samples";
        EXPECT_EQ(glGetError(), GLenum(GL_NO_ERROR));
        Program::releaseShared();
    }
}
