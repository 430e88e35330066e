// Scenes for trying the layers of a car's paint. Nothing in the game opens them; see docs/dormant.md.
#include "debug/paint/test_car.h"
#include "engine/space/pose.h"

namespace {
/// Fires each of its painters at the surface in front of it.
class TestPaintChange : public Component {
public:
    BIND(TestCar, CarModel);
    BIND(Node, PaintDecalRoot);

    void onFirstFrame() override {
        PaintDecals = PaintDecalRoot->findAll<TestPainter>();
        CarModel->standUp({OpeType::Bubble});
    }
    void EnablePaint() {
        for (auto& painter : PaintDecals)
            if (auto hit = CarModel->cast({worldPosition(&painter->node()), forwardOf(&painter->node())}))
                painter->paintAt(*CarModel, *hit);
    }
    void EnableClean() {}
    ACTIONS(EnablePaint, EnableClean);

private:
    RefList<TestPainter> PaintDecals;
};
COMPONENT(TestPaintChange);

/// Paints a ball around the point that a finger touches.
class TestFillPain : public Component {
public:
    BIND(TestCar, Model);
    BIND(TestPainter, PaintSphere);

    void onFirstFrame() override { Model->standUp({OpeType::Bubble}); }
    void onFrame() override {
        constexpr float reach = 50;
        if (auto hit = Model->underFinger(reach)) PaintSphere->paintAt(*Model, *hit);
    }
};
COMPONENT(TestFillPain);

/// A damaged car and the four tools for it. All its surfaces share one picture by themselves.
class TestSceneManager : public Component {
public:
    SETTING(bool, TestPaintCode, true);  ///< a clean car, and `TestPaintTool` until another is chosen
    SETTING(bool, UseOneUv, true);       ///< else: with dirt over the rust
    BIND(TestCar, CarModel);
    BIND(Node, PaintTool_Bubble, PaintTool_Water, PaintTool_Rust, PaintTool_Scratch, TestPaintTool);

    void onFirstFrame() override {
        using enum OpeType;
        if (TestPaintCode) TestDecals = TestPaintTool->findAll<TestPainter>();
        if (TestPaintCode) CarModel->standUp({Bubble});
        else if (UseOneUv) CarModel->standUp({Bubble, Water, Rust, Scratch});
        else CarModel->standUp({Bubble, Rust, Scratch});
    }

    void onFrame() override {
        if (auto hit = CarModel->underFinger())
            for (auto& painter : TestDecals) painter->paintAt(*CarModel, *hit);
    }

    void ClickBtn(std::string pName) {
        const std::map<std::string, Ref<Node>> tools{{"BubbleBtn", PaintTool_Bubble},
                                                     {"WaterBtn", PaintTool_Water},
                                                     {"RustBtn", PaintTool_Rust},
                                                     {"ScratchBtn", PaintTool_Scratch}};
        if (!tools.contains(pName)) return;
        for (auto& [key, tool] : tools) tool->show(key == pName);
        TestDecals = tools.at(pName)->findAll<TestPainter>();
    }
    ACTIONS(ClickBtn);

private:
    RefList<TestPainter> TestDecals;
};
COMPONENT(TestSceneManager);
}
