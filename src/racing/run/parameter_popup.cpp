/*
 * Builds one text field for each number of the parameter record and carries values between the
 * fields, the record and the car. Showing goes from car to record to fields, applying goes the
 * other way, and saving writes the record as JSON. World time stops once the popup has finished
 * showing and runs again when it goes.
 */
#include "racing/run/parameter_popup.h"
#include "engine/data/files.h"

COMPONENT(DebugCarParamentPopup);

void DebugCarParamentPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    // Has to precede showValues, which dereferences the pointer.
    if (!CarCtrlV3) (CarCtrlV3 = &bench)->fit({});
    CarParas.members([this](const std::string& name, int&) {
        createTemplate("_Racing/Parameter", FieldRoot, {{"text", name}, {"field", "Text_" + name}});
    });
    showValues();
}

TextField& DebugCarParamentPopup::fieldOf(const std::string& name) const {
    return *FieldRoot->findNode("Text_" + name)->find<TextField>();
}

void DebugCarParamentPopup::showValues() {
    CarParas.ReadFromCar(*CarCtrlV3);
    CarParas.members([this](const std::string& name, int& value) { fieldOf(name).value = std::to_string(value); });
}

void DebugCarParamentPopup::ProcessShowFinished() {
    ZubPopupBase::ProcessShowFinished();
    world().clocks.scale = 0;
}

void DebugCarParamentPopup::ClosePopup() {
    if (handleBackEvent) world().clocks.scale = 1;
    ZubPopupBase::ClosePopup();
}

void DebugCarParamentPopup::onDestroy() {
    // Covers a popup that goes without ClosePopup, for instance with its scene; otherwise the
    // clocks would stay at 0.
    world().clocks.scale = 1;
    ZubPopupBase::onDestroy();
}

void DebugCarParamentPopup::ClickChildBtn(std::string pName) {
    if (pName == "Apply") apply();
    if (pName == "Save") save();
}

/// A field that holds no whole number keeps its value.
void DebugCarParamentPopup::apply() {
    CarParas.members([this](const std::string& name, int& value) {
        if (int typed = 0; fromText(fieldOf(name).value, typed)) value = typed;
    });
    CarParas.ApplyToCar(*CarCtrlV3);
    // Fills the fields from the car again, so text that was no number gives way to the car's
    // value.
    showValues();
}

void DebugCarParamentPopup::save() {
    // Takes what the car holds now, so typed numbers that were not applied are not saved.
    CarParas.ReadFromCar(*CarCtrlV3);
    std::string file = ComCarParaments::fileOf(CarId);
    bool written = savedFiles().write(file, toJson(CarParas));
    node().findNode("SavedText")->find<Text>()->text = (written ? "Saved as " : "Could not write ") + file;
}
