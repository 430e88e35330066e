#include "engine/engine.h"
#include "engine/ui/canvas/unicode.h"

namespace {
/// As wide as its longest line. A box keeps all the room that its words had before they wrapped.
class ChatBubble : public Widget {
public:
    float arrange(float width, float height, bool put) override {
        float needed = Widget::arrange(width, height, put);
        if (!put) return needed;
        float used = 0, room = 0;
        for (Widget* child : flow) {
            room = std::max(room, child->extent.x);
            if (auto words = dynamic_cast<Text*>(child)) used = std::max(used, longestLine(*words));
        }
        float free = std::max(0.f, room - std::ceil(used));
        extent.x -= free;
        corner.x += free * sideShare().x;
        return needed;
    }

private:
    static float longestLine(const Text& words) {
        float end = 0;
        for (const Letter& letter : words.placedLetters())
            if (!unicode::isBlank(letter.code)) end = std::max(end, letter.pen.x + letter.width());
        return end;
    }
};
COMPONENT(ChatBubble);
}
