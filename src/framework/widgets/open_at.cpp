#include "framework/widgets/open_at.h"
#include <algorithm>

namespace {
/// As laid out, whatever still moves on its way in.
float upperEdge(const Node& inner, const Widget& list) {
    float edge = 0;
    for (const Widget* each = inner.find<Widget>().get(); each != &list; each = each->above()) edge += each->corner.y;
    return edge;
}
}

void openListAt(const Node& first, const Node& last) {
    constexpr float margin = 40;  // signs hang out of cells, and lists fade towards their lower edge
    auto list = first.findAbove<Scroll>();
    ui::layout();
    float tooLow = upperEdge(last, *list) + last.find<Widget>()->extent.y + margin - list->extent.y;
    list->scrollTo(list->scrolled + std::min(std::max(tooLow, 0.f), upperEdge(first, *list) - margin));
}
