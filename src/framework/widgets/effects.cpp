/*
 * Changes how texts and pictures look after they are laid out. A letter effect hooks into its
 * text's letter event and edits the placed letters there, so a changed setting shows only after
 * `refresh` has the text placed again. The picture's gradient is instead written anew each late
 * frame.
 */
#include "framework/widgets/effects.h"
#include "engine/ui/canvas/unicode.h"

COMPONENT(TextWriterTool);
COMPONENT(TextSpacing);
COMPONENT(TextGradient);
COMPONENT(ComImageGradient);

void LetterEffect::onCreate() {
    auto text = node().find<Text>();
    if (!text) return logs::error("Missing Text component");
    text->onLetters.add(this, [this](std::vector<Letter>& letters) {
        if (enabled) ModifyMesh(letters);
    });
    refresh();
}

void LetterEffect::refresh() {
    if (auto text = node().find<Text>()) text->refresh();
}

void TextWriterTool::Init(int pStart, int pMax) {
    maxLength = pMax;
    Finished = false;
    SetIndex(pStart);
}

void TextWriterTool::SetIndex(int pIndex) {
    curIndex = pIndex;
    refresh();
}

void TextWriterTool::ModifyMesh(std::vector<Letter>& letters) {
    // A negative index hides all letters.
    for (size_t i = std::max(0, curIndex); i < letters.size(); ++i) letters[i].shown = false;
    Finished = curIndex >= int(letters.size());
}

void TextSpacing::ModifyMesh(std::vector<Letter>& letters) {
    for (size_t i = 1, column = 0; i < letters.size(); ++i) {
        // The column starts again at 0 on each line: with a spacing of 2 the letters move by 0, 2,
        // 4 and so on.
        column = letters[i].line == letters[i - 1].line ? column + 1 : 0;
        letters[i].pen.x += _textSpacing * column;
    }
}

void TextGradient::ApplyGradient() {
    if (auto text = node().find<Text>()) colouredWords = text->words();
    refresh();
}

std::vector<Colour> TextGradient::GetGradients(Colour start, Colour end, int steps) {
    std::vector<Colour> stops;
    // Three steps give start, the middle and end. The first is taken as it is, since a single step
    // would divide 0 by 0.
    for (int i = 0; i < steps; ++i) stops.push_back(i ? mix(start, end, float(i) / (steps - 1)) : start);
    return stops;
}

void TextGradient::ModifyMesh(std::vector<Letter>& letters) {
    if (colouredWords != node().find<Text>()->words()) return;
    // One stop more than letters: each letter ends in the colour with which the next begins.
    auto stops = GetGradients(topLeft, topRight, int(letters.size()) + 1);
    for (size_t i = 0; i < letters.size(); ++i) {
        letters[i].left = stops[i];
        letters[i].right = stops[i + 1];
    }
}

void showDots(Text* text, const std::string& words, size_t dots) {
    text->text = words + "...";
    // All three dots are laid out and only the count shown changes. "Wait" with one dot has 7
    // characters and shows 4 + 1 = 5. `dots` must not exceed 3.
    text->letters = int(unicode::decode(text->words()).size() + dots) - 3;
}

void ComImageGradient::ModifyMesh(Image& image) const {
    if (!enabled) return;
    image.tint = {};
    image.top = topColor;
    image.bottom = bottomColor;
}
