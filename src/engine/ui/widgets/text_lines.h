#pragma once
#include "engine/ui/canvas/canvas.h"

/// Words with tags, turned into letters and broken into lines. The tags are `<color=#RRGGBB>` or a colour's name,
/// `<size=40>`, `<icon=star>` and `<sprite=Icons/smile>`; `<b>` and `<i>` are dropped. All else stands as it is
/// written. Languages without blanks have zero-width spaces between their words, where lines end if they can.
class TextLines {
public:
    TextLines() = default;
    TextLines(const std::string& marked, Font font, float size, bool capitals);

    /// `scale` shrinks all letters. `lineHeight` is in ems of a line's largest letter.
    void breakAt(float width, float scale, float lineHeight);
    /// The letters at their places in a room; `side`: share of the free room that lies before them.
    std::vector<Letter> placedIn(glm::vec2 corner, glm::vec2 room, float side) const;

    const std::string& words() const { return plain; }  ///< without tags
    glm::vec2 size() const { return measured; }
    bool wraps() const { return wrapped; }         ///< there are more lines than the words ask for
    bool splitsWord() const { return splitWord; }  ///< one word alone was wider than a line

private:
    struct Line {
        size_t first, end;
        float width, largest;
    };
    Line lineFrom(size_t first, float width);
    enum Place { nowhere, anywhere, betweenWords };
    Place placeBefore(size_t letter) const;  ///< what a line would end at

    std::string plain;
    std::vector<Letter> letters;
    std::vector<size_t> wordStarts;  ///< as the text itself marks them
    std::vector<Line> lines;
    float ownSize = 0, shrunk = 1, leading = 1;
    glm::vec2 measured{0};
    bool wrapped = false, splitWord = false;
};
