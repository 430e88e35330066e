/*
 * Plays the ignition: holds the start key until the needle is in the green or the dashboard is
 * gone, then lingers briefly, less at higher speed.
 */
#include "debug/hands/hand.h"
#include "operations/ignition.h"

namespace {
void startEngine(ComOpeBaseIgnition& tool, Hand& hand) {
    auto dashboard = tool.EnginePop;
    auto key = Hand::key("BtnEngineStart");
    if (!dashboard || dashboard->Success || !key) return;
    hand.press(*key);
    hand.waitUntil([dashboard] { return !dashboard || dashboard->needleInGreen(); });
    hand.wait(0.1f / hand.pace.speed);
}

const ToolHand<ComOpeBaseIgnition> ignition(OpeType::Ignition, startEngine);
}
