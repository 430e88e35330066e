/*
 * Divides the room of a widget among the children in `flow`, as a row, a column or lines of a
 * grid. Without `put` the functions only find the height that the content needs; with it they also
 * give the children corner and extent. A child's width is settled before heightIn() is asked,
 * since its height may depend on it.
 */
#include "engine/ui/widgets/layout.h"
#include <algorithm>

COMPONENT(Box);
COMPONENT(Row);
COMPONENT(Column);
COMPONENT(Grid);

static float gapsBetween(const std::vector<Widget*>& children, float gap) {
    // The test for empty matters: size() is unsigned, so 0 - 1 would wrap to a huge number.
    return children.empty() ? 0 : gap * float(children.size() - 1);
}

float Widget::widthInRow() const {
    float sum = gapsBetween(flow, gap) + padding().both().x;
    for (Widget* child : flow) sum += child->wanted();
    return sum;
}

// What is left after gaps and wanted widths goes in equal parts to the children of kind rest. If
// it is negative, those that give way shrink in proportion: with `free` -30 and `soft` 120 each
// keeps 0.75 of its width, so 80 becomes 60.
float Widget::arrangeInRow(float width, float height, bool put) {
    Insets around = padding();
    vec2 room = vec2(width, height) - around.both();
    auto givesWay = [](const Widget* child) { return child->w.kind != Length::fixed && child->shrinks(); };
    float free = room.x - gapsBetween(flow, gap), soft = 0;
    int sharing = 0;
    for (Widget* child : flow) {
        if (child->w.kind == Length::rest) {
            ++sharing;
            continue;
        }
        free -= child->wanted();
        if (givesWay(child)) soft += child->wanted();
    }

    float x = around.left + (sharing ? 0 : std::max(0.f, free) * sideShare().x), tallest = 0;
    for (Widget* child : flow) {
        vec2 own(child->wanted(), 0);
        if (child->w.kind == Length::rest) own.x = std::max(0.f, free) / sharing;
        else if (free < 0 && soft > 0 && givesWay(child)) own.x *= std::max(0.f, 1 + free / soft);
        // While measuring there is no height to fill, so a child of kind rest counts with what its
        // content needs.
        own.y = put && child->h.kind == Length::rest ? room.y : child->heightIn(own.x);
        if (put) child->place({x, around.top + (room.y - own.y) * sideShare().y}, own);
        tallest = std::max(tallest, own.y);
        x += own.x + gap;
    }
    return tallest + around.both().y;
}

float Widget::arrangeInColumn(float width, float height, bool put) {
    Insets around = padding();
    vec2 room = vec2(width, height) - around.both();
    auto widthOf = [&](const Widget* child) {
        if (child->w.kind == Length::fixed) return child->w.units;
        return child->w.kind == Length::fit ? std::min(child->wanted(), room.x) : room.x;
    };
    float taken = gapsBetween(flow, gap);
    int sharing = 0;
    for (Widget* child : flow) {
        // Rest heights are left out only when placing, where they share what the others leave. In
        // measuring they count like any other child.
        if (put && child->h.kind == Length::rest) ++sharing;
        else taken += child->heightIn(widthOf(child));
    }
    if (!put) return taken + around.both().y;

    // `free` may be negative here: with a share of 0.5 an overfull column hangs out equally at top
    // and bottom.
    float free = room.y - taken, y = around.top + (sharing ? 0 : free * sideShare().y);
    for (Widget* child : flow) {
        vec2 own(widthOf(child), 0);
        own.y = child->h.kind == Length::rest ? std::max(0.f, free) / sharing : child->heightIn(own.x);
        child->place({around.left + (room.x - own.x) * sideShare().x, y}, own);
        y += own.y + gap;
    }
    return height;
}

float Grid::contentWidth() { return cell > 0 ? cell + padding().both().x : widthInRow(); }

float Grid::arrange(float width, float, bool put) {
    Insets around = padding();
    float room = width - around.both().x, y = around.top;
    // The last column has no gap after it, hence `room + gap`. A room of 500 with gap 16 and cell
    // 150 gives 516 / 166, so 3 columns, each 156 wide. In a room narrower than a cell, one column
    // takes it all.
    int columns = cell > 0 ? std::max(1, int((room + gap) / (cell + gap))) : 0;
    auto widthOf = [&](const Widget* child) {
        return columns ? (room + gap) / columns - gap : std::min(room, child->wanted());
    };
    for (size_t first = 0, end; first < flow.size(); first = end) {
        float used = -gap, tallest = 0;
        for (end = first; end < flow.size(); ++end) {
            float own = widthOf(flow[end]);
            // A line takes at least one child, however wide, or the outer loop would never move
            // on. The half unit absorbs rounding when columns fill the room exactly.
            if (end > first && used + gap + own > room + 0.5f) break;
            used += gap + own;
            tallest = std::max(tallest, flow[end]->heightIn(own));
        }
        float x = around.left + (columns ? 0 : (room - used) * sideShare().x);
        // Placing waits for the end of the line, because each child in it gets the height of the
        // tallest.
        for (size_t i = first; put && i < end; ++i) {
            flow[i]->place({x, y}, {widthOf(flow[i]), tallest});
            x += widthOf(flow[i]) + gap;
        }
        y += tallest + gap;
    }
    // Each line has added a gap below it; the last one is taken back.
    return (flow.empty() ? y : y - gap) + around.bottom;
}
