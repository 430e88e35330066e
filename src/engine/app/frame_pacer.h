#pragma once

/// Turns the machine's time into frames of logic, sixty a second whatever the pictures cost.
class FramePacer {
public:
    explicit FramePacer(double now) : due(now) {}

    /// How many frames are to be played now. After a long hitch the game goes on from where it was, without a rush.
    int framesDue(double now);
    double nextFrameAt() const { return due; }  ///< seconds

private:
    double due;
};
