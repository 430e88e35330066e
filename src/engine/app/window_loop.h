#pragma once
#include "engine/app/frame_pacer.h"
#include "engine/app/picture_pacer.h"
#include "engine/app/window_input.h"
#include "engine/device/rumble.h"
#include "engine/device/speaker.h"
#include "engine/draw/presenter.h"
#include "engine/draw/renderer.h"
#include "engine/draw/scene_loader.h"

/// The current world in a window, in real time: input, frames of logic, pictures and sound.
class WindowLoop {
public:
    WindowLoop(Window& window, Renderer& renderer, int picturesPerSecond);
    ~WindowLoop();

    void run();        ///< until the game quits
    void playFrame();  ///< waits until one is due, plays it, and shows it unless the next is due already

    /// A picture that was due.
    struct Shown {
        double seconds;  ///< that it took, with the frames of logic before it
        double gap;      ///< seconds since the picture before; 0 when that was not due, or looked the same
        float scale;     ///< of its 3D view
        bool isNew;      ///< or the window holds one like it already
    };
    std::function<void(Shown)> onShown;
    std::function<void()> onTemplateSaved;  ///< only in a development build
    static double secondsNow();

private:
    void awaitFrames();
    void restWhileHidden();
    void followWindowSize();
    void noticeLife();
    void show();
    void awaitMoment();
    void playSound();

    Window& window;
    Renderer& renderer;
    Presenter presenter{window};
    WindowInput input{window};
    SceneLoader loader;  ///< only here: scripts must take the same frames on every machine
    FramePacer pacer{secondsNow()};
    PicturePacer pictures;
    ViewScaler scaler;
    ShowingPace pace;
    std::optional<Speaker> speaker;
    std::optional<Rumble> rumble;

    int framesDue = 0, framesPlayed = 0;  ///< in this turn
    double turnBegan = 0, lastPicture = secondsNow();
    double waited = 0;                  ///< seconds, with a picture that was ready
    std::optional<double> lastShownAt;  ///< none when the last turn showed nothing new
    glm::ivec2 pixels{0};
    std::optional<View> view;
};
