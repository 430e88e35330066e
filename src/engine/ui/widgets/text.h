#pragma once
#include "engine/ui/widget.h"
#include "engine/ui/widgets/text_lines.h"

/// Words in the player's language, coloured by what they lie on. Too long for their room, labels shrink to 70 % (never
/// below 22) and then wrap; body texts wrap at once. Tags: see `TextLines`.
class Text : public Widget {
public:
    SETTING(std::string, text);  ///< a key of the texts, or words
    SETTING(std::string, with);  ///< for {0}, {1}, between bars; these may be keys too
    SETTING(std::string, kind, "body");
    SETTING(float, size);  ///< 0: that of the kind
    SETTING(std::string, colour);
    SETTING(bool, capitals);
    SETTING(float, leading, 1.2f);  ///< height of a line, in ems
    SETTING(bool, verbatim);        ///< `text` is no key, whatever it reads like
    int letters = -1;               ///< how many are shown, when not all

    // All of these answer at once for the text just set.
    const std::string& words();  ///< translated, filled in, without tags
    float contentWidth() override;
    float contentHeight(float width);
    float sizeNow() const;

    /// One for each character, blanks and line feeds too, in the text's own units. Valid after layout.
    const std::vector<Letter>& placedLetters() const { return placed; }
    /// Raised whenever the letters have been placed anew; listeners may move, colour or hide them.
    Event<std::vector<Letter>&> onLetters;
    void refresh() { placedFor.reset(); }  ///< has them placed anew at the next layout
    bool fits() const { return roomy; }    ///< false: a word is split, or lines hang out

    float arrange(float width, float height, bool put) override;
    void paint(Canvas&, const Ground&) override;
    bool takesSide() const override { return true; }

private:
    struct Source {
        std::string text, with, kind;
        float size = 0, leading = 0;
        bool capitals = false;
        unsigned generation = 0;
    };
    void read();
    void fitInto(vec2 room);

    Source source;
    TextLines lines;
    vec2 unbroken{0};                                      // size with all the room
    std::optional<std::pair<float, float>> wrappedHeight;  // the last width asked for, and its answer
    bool roomy = true;
    std::optional<glm::vec4> placedFor;  // room, side and first padding
    std::vector<Letter> placed;
};

/// Counts from one number to another; `format` as in `formatText`.
Tween countTo(Text* text, float from, float to, const std::string& format = "{0:F0}", float seconds = 0.6f);
