#pragma once
#include "engine/test/driver.h"
#include <gtest/gtest.h>

/// For tests of widgets: a game with screens that the test writes itself.
class ScreenTest : public testing::Test {
protected:
    /// Laid out, and past its first frame.
    Ref<Node> show(const std::string& xml) {
        std::string path = "Screen" + std::to_string(++screens);
        game.addFile(path + ".xml", xml);
        auto screen = createTemplate(path);
        game.frames(2);
        return screen;
    }
    template<class T = Widget> Ref<T> the(const std::string& name) {
        return world().root().findNode(name)->findBelow<T>();
    }
    Node* nodeOf(const std::string& name) { return world().root().findNode(name); }
    /// Left, top, width and height on the canvas.
    glm::vec4 rectOf(const std::string& name) {
        auto [low, high] = ui::poseOf(*the(name)).around(vec2(0), the(name)->extent);
        return glm::round(glm::vec4(low, high - low));
    }
    void TearDown() override { EXPECT_EQ(game.faults(), 0); }

    TestGame game;

private:
    int screens = 0;
};

namespace glm {
inline void PrintTo(const vec4& v, std::ostream* out) { *out << v.x << " " << v.y << " " << v.z << " " << v.w; }
inline void PrintTo(const vec2& v, std::ostream* out) { *out << v.x << " " << v.y; }
}
