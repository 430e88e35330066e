#pragma once
#include "engine/ui/widget.h"

/// Children over one another, in the middle.
class Box : public Widget {};

/// Children side by side.
class Row : public Widget {
public:
    Row() { gap = 16; }
    float contentWidth() override { return widthInRow(); }
    float arrange(float width, float height, bool put) override { return arrangeInRow(width, height, put); }
    bool takesSide() const override { return true; }
};

/// Children below each other, as wide as the column.
class Column : public Widget {
public:
    float arrange(float width, float height, bool put) override { return arrangeInColumn(width, height, put); }
    bool takesSide() const override { return true; }
};

/// As many columns as fit with cells at least `cell` wide. Without `cell`, a row that goes on in the next line.
class Grid : public Widget {
public:
    SETTING(float, cell);

    Grid() { gap = 16; }
    float contentWidth() override;
    float arrange(float width, float height, bool put) override;
    bool takesSide() const override { return true; }
};
