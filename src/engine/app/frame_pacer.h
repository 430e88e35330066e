#pragma once

/// Turns the machine's time into frames of logic, sixty a second whatever the pictures cost.
class FramePacer {
public:
    explicit FramePacer(double now) : due(now) {}

    /// How many frames are to be played now. After a long hitch the game goes on from where it was, without a rush.
    /// That is for the player's eyes: with a graphics card, a display may take one picture a second of a window that
    /// nobody sees, and while he is at another one the game plays all frames between them.
    int framesDue(double now, bool playerIsHere = true);
    double nextFrameAt() const { return due; }  ///< seconds

private:
    double due;
};
