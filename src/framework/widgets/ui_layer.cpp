/*
 * Lifts widgets above others and puts them back. A layer registers itself by id and by group when
 * it is created, and the static calls find it there. Its home order is noted once, at its first
 * frame or before the first change of order, whichever comes first. `RaisedLayer` pairs each raise
 * of a group with one lowering.
 */
#include "framework/widgets/ui_layer.h"

COMPONENT(ZubUiLayer);

void ZubUiLayer::onCreate() {
    if (!UnqueId.empty()) (*UiLayerDic)[UnqueId] = this;
    if (!GroupId.empty()) (*UiLayerGroupDic)[GroupId].push_back(this);
}

void ZubUiLayer::onDestroy() {
    UiLayerDic->erase(UnqueId);
    if (!GroupId.empty())
        std::erase_if((*UiLayerGroupDic)[GroupId], [this](auto& layer) { return layer.get() == this; });
}

/// Also before a raise that comes earlier than its first frame, which would otherwise be taken for home.
void ZubUiLayer::noteHome() {
    if (std::exchange(homeKnown, true)) return;
    auto canvas = node().find<Widget>();
    canvas->order = canvas->drawOrder();
    // With an order of 20 and an offset of 5 this keeps 15, and `SetDefaultLayer` comes back to 15
    // + 5 = 20.
    OldLayer = *canvas->order - OffsetLayer;
}

void ZubUiLayer::SetLayer(int pLayer) {
    noteHome();
    node().find<Widget>()->order = pLayer + OffsetLayer;
}

void ZubUiLayer::SetDefaultLayer() {
    noteHome();
    SetLayer(OldLayer);
}

void ZubUiLayer::SetAsTopLayerById(const std::string& pId, int pLayer) {
    if (UiLayerDic->contains(pId)) UiLayerDic->at(pId)->SetLayer(pLayer);
}

void ZubUiLayer::SetAsLowLayerById(const std::string& pId) {
    if (UiLayerDic->contains(pId)) UiLayerDic->at(pId)->SetDefaultLayer();
}

void ZubUiLayer::SetAsTopLayerByGroup(const std::string& pGroup, int pLayer) {
    if (!UiLayerGroupDic->contains(pGroup)) return;
    ++*AsTopCount;
    for (auto& layer : UiLayerGroupDic->at(pGroup)) layer->SetLayer(pLayer);
}

void ZubUiLayer::SetAsLowLayerByGroup(const std::string& pGroup) {
    if (!UiLayerGroupDic->contains(pGroup) || --*AsTopCount > 0) return;
    for (auto& layer : UiLayerGroupDic->at(pGroup)) layer->SetDefaultLayer();
}

void RaisedLayer::raise(const std::string& group, int order) {
    // An unknown group leaves `held` empty, so `lower` will not count down a raise that never
    // counted up.
    if (!held.empty() || !ZubUiLayer::UiLayerGroupDic->contains(group)) return;
    held = group;
    ZubUiLayer::SetAsTopLayerByGroup(group, order);
}

void RaisedLayer::lower() {
    // `held` is emptied in the same step, so the destructor does nothing after an explicit
    // `lower`.
    if (!held.empty()) ZubUiLayer::SetAsLowLayerByGroup(std::exchange(held, {}));
}
