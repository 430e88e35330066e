#pragma once
#include <vector>

/// Says after which frames a picture is due: as often as the player has asked, and twenty times a second while the
/// player does nothing and only decoration moves.
class PicturePacer {
public:
    explicit PicturePacer(int picturesPerSecond);

    void stir();  ///< a touch, a move of the camera, a change of scene: the full rate for the next few seconds
    bool due(int newFrames);
    /// What share of the screen that picture has changed. A large movement begins at the full rate; one that goes on
    /// and on is decoration.
    void noteChange(float share);

private:
    double framesPerPicture, framesUnshown = 0;
    int livelyFor = 0, sinceLargeChange = 0;  ///< frames
};

/// Keeps the gaps between pictures even. Some take twice as long to draw as their neighbours, and if each was shown as
/// soon as it is ready, movement would stutter though none is late.
class ShowingPace {
public:
    /// Both in seconds after the picture's beat: when it is ready, and when to show it.
    double showAfter(double ready);

private:
    double slowest = 0;  ///< of late, seconds after the beat
};

/// Chooses how large a moving 3D view is drawn: smaller only while pictures are late.
class ViewScaler {
public:
    explicit ViewScaler(int picturesPerSecond) : budget(1.0 / picturesPerSecond) {}

    void notePicture(double seconds);  ///< what a picture of a moving view has taken, with its logic
    float scale() const;

private:
    double limitOf(size_t step) const;  ///< seconds beyond which the next smaller step is taken

    double budget;
    std::vector<double> latest;
    /// For each step taken: the seconds that made it necessary, and how many times dearer the one before has proved.
    struct Step {
        double cause, dearer = 0;
    };
    std::vector<Step> taken;
};
