// The scripted player under the bonnet. It goes by what the screen shows: the ring, the gauge, the markers.
#include "debug/hands/hand.h"
#include "operations/bay/air_filter.h"
#include "operations/bay/battery.h"
#include "operations/bay/fluids.h"
#include "operations/bay/oil_filter.h"

namespace {
vec2 on(const Node* part) { return Hand::at(worldPosition(part)); }

// Returns untouched when the ring is not turning, so callers may call it at any step. The press
// comes first because circle() takes its radius from where the finger already is: 190 units above
// the middle gives an arm of 190.
void turn(ScrewRing& ring, Hand& hand) {
    if (!ring.turning()) return;
    hand.press(ring.middle() + vec2(0, 190));
    hand.circle(ring.middle(), ring.turningWay() == ScrewRing::Way::on ? 1.6f : -1.6f, 1.3f);
}

void pour(PouringTool& tool, Hand& hand) {
    if (!tool.pouring()) return;
    hand.press(on(tool.Bottle));
    // The verdict is asked for restingPlace(), so the finger holds on until letting go would no
    // longer leave the verdict open.
    hand.waitUntil([&] { return PourRule::verdictAt(tool.pour.restingPlace()) != PourRule::Verdict::open; });
    // wait() ignores the pace, so the division is done here: at speed 2 the finger lets go 0.06 s
    // late instead of 0.12 s.
    hand.wait(0.12f / hand.pace.speed);
    hand.release();
    hand.wait(0.6f);
}

// Both strokes are tried on each call. The one that is not due returns without a touch, so no step
// has to be checked here.
void topUp(CappedFluidTool& tool, Hand& hand) {
    turn(*tool.CapRing, hand);
    pour(tool, hand);
}

void changeOilFilter(ComOpeBaseChangeOilChip& tool, Hand& hand) { turn(*tool.FilterRing, hand); }

void changeAirFilter(ComOpeBaseChangeAirChip& tool, Hand& hand) {
    if (tool.CurStep == tool.lidShut) return hand.tap(on(tool.CoverCollider));
    if (tool.CurStep != tool.draggingOut && tool.CurStep != tool.draggingIn) return;
    // The finger is still down on return; the next call begins with the finger up.
    hand.press(on(tool.ChipCollider));
    hand.moveTo(ui::screenPositionAt(ui::placeOf(&tool.TipCanvas->node())), 0.6f);
}

void chargeBattery(ComOpeBaseAddElectricity& tool, Hand& hand) {
    // A clip is dragged only while the step is attaching. In other cases the key is held for 1.5
    // s, or nothing is done if no finger gets to it.
    if (auto clip = tool.nextClip(); clip && tool.CurStep == tool.attaching) {
        hand.press(on(clip->Grip));
        hand.moveTo(on(clip->Terminal), 0.7f);
    } else if (auto key = Hand::key("ElectricRightBtn")) {
        hand.press(*key);
        hand.wait(1.5f);
    }
}

const ToolHand<CappedFluidTool> oil(OpeType::AddOil, topUp), coolant(OpeType::AntiFreeze, topUp);
const ToolHand<PouringTool> washerFluid(OpeType::GlassWater, pour);
const ToolHand<ComOpeBaseChangeOilChip> oilFilter(OpeType::ChangeOilChip, changeOilFilter);
const ToolHand<ComOpeBaseChangeAirChip> airFilter(OpeType::ChangeAirChip, changeAirFilter);
const ToolHand<ComOpeBaseAddElectricity> battery(OpeType::AddElectricity, chargeBattery);
}
