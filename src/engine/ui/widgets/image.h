#pragma once
#include "engine/ui/widget.h"

/// A picture. Without `w` and `h` it is as large as its pixels; with one of them it keeps its form. A path that leads
/// nowhere shows a stand-in: where "none" is a normal answer, ask `sprites::find` first.
class Image : public Widget {
public:
    SETTING(std::string, sprite);     ///< path without ".png" or ".jpg"; empty shows nothing
    std::shared_ptr<Sprite> picture;  ///< made in memory or filmed by a camera; while set, `sprite` is not looked at
    SETTING(float, round);            ///< radius of the corners
    SETTING(bool, stretches);         ///< to the widget's form
    SETTING(bool, covers);            ///< fills the widget, and what is too much is cut off
    Canvas::Cut part;                 ///< of the picture; all of it unless set
    Colour top, bottom;               ///< multiply the picture from edge to edge, beside `tint`

    void show(Picture pixels) { picture = std::make_shared<Sprite>(std::move(pixels)); }
    const std::shared_ptr<Sprite>& shown();  ///< null when there is nothing
    vec2 nativeSize();
    void setNativeSize();  ///< fixes `w` and `h` at the pixels of what it shows now

    float contentWidth() override;
    float arrange(float width, float height, bool put) override;
    void paint(Canvas&, const Ground&) override;

private:
    std::shared_ptr<Sprite> loaded;
    std::string loadedPath;
    unsigned loadedGeneration = 0;
};

/// A sign of the icon font, by its name in Styles.xml. What is no such name is written in display letters: "$", "?".
class Icon : public Widget {
public:
    SETTING(std::string, is);
    SETTING(float, size);          ///< 0: goes with the text beside it
    SETTING(std::string, colour);  ///< one, or two from top to bottom
    SETTING(int, outline);
    SETTING(std::string, under);  ///< colour of a copy 3 lower; the icon then shines at the top

    float contentWidth() override { return sizeNow(); }
    float arrange(float width, float height, bool put) override;
    bool shrinks() const override { return false; }
    void paint(Canvas&, const Ground&) override;

private:
    float sizeNow();

    std::string shapedFor;
    std::vector<Letter> letters;
};
