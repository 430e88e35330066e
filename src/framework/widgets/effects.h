#pragma once
#include "engine/engine.h"

/// Changes the letters of the text on its node whenever they are placed, while it is enabled.
class LetterEffect : public Component {
public:
    virtual void ModifyMesh(std::vector<Letter>& letters) = 0;
    void onCreate() override;

protected:
    void refresh();
};

/// A typewriter: shows the first `curIndex` characters. Tags do not count.
class TextWriterTool : public LetterEffect {
public:
    int curIndex = 0, maxLength = 0;
    bool Finished = false;  ///< the last layout showed the whole text

    void Init(int pStart, int pMax);
    void SetIndex(int pIndex);
    void ModifyMesh(std::vector<Letter>& letters) override;
};

/// Moves each character of a line further right than the one before.
class TextSpacing : public LetterEffect {
public:
    SETTING(float, _textSpacing, 1);

    void ModifyMesh(std::vector<Letter>& letters) override;
};

/// Colours the words that its text has in its first frame, from left to right. Later words stay plain.
class TextGradient : public LetterEffect {
public:
    SETTING(Colour, topLeft);
    SETTING(Colour, topRight);

    void ApplyGradient();
    static std::vector<Colour> GetGradients(Colour start, Colour end, int steps);
    void ModifyMesh(std::vector<Letter>& letters) override;
    void onFirstFrame() override { ApplyGradient(); }

private:
    std::optional<std::string> colouredWords;
};

/// The words with 0 to 3 dots behind them. They keep their place as the dots come and go.
void showDots(Text* text, const std::string& words, size_t dots);

/// Two colours over the picture on its node, in place of its tint.
class ComImageGradient : public Component {
public:
    SETTING(Colour, topColor, Colour(0xFFFFFF));
    SETTING(Colour, bottomColor, Colour(0x000000));

    void ModifyMesh(Image& image) const;
    void onShow() override { onLateFrame(); }
    void onLateFrame() override { ModifyMesh(*node().find<Image>()); }
};
