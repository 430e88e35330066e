// The hands for the tools that work on the car's body.
#include "debug/hands/hand.h"
#include "operations/body/bumper_tool.h"
#include "operations/body/dent_tool.h"
#include "operations/body/spot_tools.h"
#include "operations/body/wash_tools.h"
#include "operations/body/wheel_tool.h"

namespace {
/// Where the finger must be for the tool to work on a point of the world.
vec2 fingerFor(const ComOpeBase& tool, vec3 point) { return Hand::at(point) - vec2(0, tool.OffsetScreenY); }

/// To and fro over the work, row by row. Each call takes other rows. False when there was no need.
bool scrub(PaintTool& tool, Hand& hand, vec2 reach, int rows) {
    hand.waitUntil([&] { return tool.CurStep == PaintTool::playing; });
    if (tool.FinishBtn->shown()) {
        hand.wait(0.35f);  // it pops in
        if (auto key = Hand::key("FinishBtn")) hand.tap(*key);
        return false;
    }
    vec2 middle = fingerFor(tool, tool.workMiddle());
    float shift = std::sin(float(world().clocks.game) * 7) / float(rows);
    hand.press(middle + vec2(-reach.x, reach.y));
    for (int row = 0; row <= rows && !tool.FinishBtn->shown(); ++row) {
        float height = 1 - 2 * float(row) / float(rows) + shift;
        hand.moveTo(middle + reach * vec2(row % 2 ? -1 : 1, height), 0.55f);
    }
    return true;
}

void wash(WashTool& tool, Hand& hand) {
    if (!scrub(tool, hand, {290, 150}, 7) || tool.FinishBtn->shown()) return;
    hand.moveTo(Hand::middle() + vec2(375, -tool.OffsetScreenY), 0.3f);
    hand.wait(0.8f);
}

void rubSpot(SpotTool& tool, Hand& hand) { scrub(tool, hand, {320, 170}, 10); }

/// A fast finger runs out of screen, and goes up again without letting go.
void pullDent(ComOpeBaseSheetMatel& tool, Hand& hand) {
    hand.waitUntil([&] { return tool.CurStep == tool.pulling; });
    vec2 top = Hand::middle() + vec2(200, 0);
    hand.press(top);
    while (true) {
        hand.moveTo(top + tool.TipOffset, 1.3f);
        if (tool.CurStep != tool.pulling) return;
        hand.moveTo(top, 0.3f);
    }
}

void drillNail(ComOpeBaseChangeWheel& tool, Hand& hand) {
    auto onNail = [&] { return tool.CurStep == tool.drillingOut || tool.CurStep == tool.drivingIn; };
    hand.waitUntil(onNail);
    hand.press(Hand::middle() - vec2(0, 400));
    hand.waitUntil([&] { return !onNail(); });
}

void knockBumper(ComOpeBaseChangeBumper& tool, Hand& hand) {
    if (!tool.UseNewLogic) {
        auto key = Hand::key("OpeCtrl");
        if (key && tool.MiniGameCanvas->lineIsInZone()) hand.tap(*key);
        return;
    }
    hand.press(fingerFor(tool, worldPosition(tool.MoveRoot)));
    for (float side = 1; tool.CurStep == tool.knocking; side = -side) {
        hand.moveTo(fingerFor(tool, tool.faceOfBumper()) + vec2(side * 70, 0), 0.5f);
        hand.wait(0.3f);
    }
}

void changeBumper(ComOpeBaseChangeBumper& tool, Hand& hand) {
    if (tool.CurStep == tool.knocking) return knockBumper(tool, hand);
    if (tool.CurStep != tool.dragging) return;
    hand.wait(0.3f);
    hand.press(Hand::at(worldPosition(tool.Bumper)));
    hand.moveTo(Hand::at(tool.seatInWorld()), 0.8f);
}

const ToolHand<WashTool> foam(OpeType::Bubble, wash), water(OpeType::Water, wash);
const ToolHand<SpotTool> rust(OpeType::Rust, rubSpot), scratch(OpeType::Scratch, rubSpot);
const ToolHand<ComOpeBaseSheetMatel> dent(OpeType::SheetMetal, pullDent);
const ToolHand<ComOpeBaseChangeWheel> wheel(OpeType::ChangeWheel, drillNail);
const ToolHand<ComOpeBaseChangeBumper> bumper(OpeType::ChangeBumper, changeBumper);
}
