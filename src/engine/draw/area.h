#pragma once
#include <algorithm>
#include <vector>

/// A rectangle of the screen in pixels, y upwards.
struct Area {
    int x0 = 1 << 20, y0 = 1 << 20, x1 = -(1 << 20), y1 = -(1 << 20);

    bool empty() const { return x1 <= x0 || y1 <= y0; }
    int width() const { return x1 - x0; }
    int height() const { return y1 - y0; }
    size_t size() const { return empty() ? 0 : size_t(width()) * height(); }
    void add(Area o) {
        if (!o.empty()) *this = {std::min(x0, o.x0), std::min(y0, o.y0), std::max(x1, o.x1), std::max(y1, o.y1)};
    }
    Area within(Area o) const {
        return {std::max(x0, o.x0), std::max(y0, o.y0), std::min(x1, o.x1), std::min(y1, o.y1)};
    }
    bool overlaps(Area o) const { return !within(o).empty(); }
    bool holds(Area o) const { return within(o).size() == o.size(); }
    /// The rest, if that is one rectangle with the same sides; else all of it.
    Area above(Area o) const {
        const bool cutsOff = o.x0 <= x0 && o.x1 >= x1 && o.y0 <= y0 && o.y1 > y0;
        return cutsOff ? Area{x0, o.y1, x1, y1} : *this;
    }
};

/// A few rectangles around all that was added, of which no two overlap. Each has a price of its own, so near ones
/// become one.
class Areas {
public:
    /// `price`: as many pixels as cost the same as one more rectangle.
    Areas(size_t price, size_t most) : price(price), most(most) {}

    void add(Area area);
    bool empty() const { return all.empty(); }
    const std::vector<Area>& list() const { return all; }

private:
    size_t price, most;
    std::vector<Area> all;
};
