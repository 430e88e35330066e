/*
 * Lets a displayed amount run after the stored one. Bars enter a shared map under their own name
 * when created, and the static calls find them there. A change moves the target and, unless told
 * otherwise, books the money at once; the frame step then walks the shown number to the target. A
 * forced init drops the walk and shows what is stored. The two labels below don't count: they
 * redraw when an event names their currency.
 */
#include "framework/currency/currency_bar.h"
#include "core/events.h"
#include "core/money.h"
#include "core/zub_keys.h"
#include "framework/widgets/ui_layer.h"
#include <limits>

COMPONENT(ZubCurrencyBarControl);
COMPONENT(ComCurrencyChangeHandler);
COMPONENT(RvTicketChangeHandler);

namespace {
constexpr float countsPerSecond = 1.2f;  // whole ways from the shown amount to the new one
}

Ref<ZubCurrencyBarControl> ZubCurrencyBarControl::GetCurrencyBar(const std::string& pName) {
    auto found = ExistCurrencyBar->find(pName);
    return found == ExistCurrencyBar->end() ? nullptr : found->second;
}

bool ZubCurrencyBarControl::AddCurrency(const std::string& pName, double pValue, bool pSave, float pEffectDelay) {
    if (auto bar = GetCurrencyBar(pName)) {
        bar->AddValue(pValue, pSave, pEffectDelay);
        return true;
    }
    // Who asks not to save has stored the amount already.
    if (pSave) Money::addUnbooked(pName, pValue);
    logs::error(formatText("货币增加失败： {0}   {1}", pName, pValue));
    return false;
}

void ZubCurrencyBarControl::AddValue(double pValue, bool pSave, float pEffectDelay) {
    m_ToValue = std::clamp<double>(m_ToValue + pValue, 0, std::numeric_limits<float>::max());
    // The speed grows with the distance, so a count takes about 0.83 seconds whatever its size:
    // from 100 to 600 it runs at 500 * 1.2 = 600 units a second. A change in mid-count starts from
    // the number then shown.
    m_AddSpeed = std::abs(m_ToValue - m_CurValue) * countsPerSecond;
    m_TimeCount = world().clocks.game + pEffectDelay;
    if (pSave) Money::book(CurrencyName, pValue);
}

// With 150 stored, a target of 100 and a gain of 80, it counts up by 50. If Init has already taken
// the gain in, nothing is left to add.
void ZubCurrencyBarControl::showStoredGain(const std::string& name, double gain, float delay) {
    if (auto bar = GetCurrencyBar(name))
        bar->AddValue(std::min(gain, ZubKeys::GetCurrency(bar->CurrencyName) - bar->m_ToValue), false, delay);
}

void ZubCurrencyBarControl::onCreate() {
    if (GetCurrencyBar(SelfName)) logs::error("ZubCurrencyBarControl 已经存在名为[" + SelfName + "]的货币条");
    else (*ExistCurrencyBar)[SelfName] = this;
}

void ZubCurrencyBarControl::onFirstFrame() {
    Init();
    ZubEvents::CurrencyForceInitAc.add(this, &ZubCurrencyBarControl::Init);
}

void ZubCurrencyBarControl::Init() {
    m_CurValue = m_ToValue = ZubKeys::GetCurrency(CurrencyName);
    UpdateText(m_CurValue);
}

void ZubCurrencyBarControl::onFrame() {
    if (m_CurValue == m_ToValue || m_TimeCount >= world().clocks.game || world().clocks.frame == 0) return;
    double step = world().clocks.frame * m_AddSpeed, left = m_ToValue - m_CurValue;
    double next = m_CurValue + std::copysign(step, left);
    // The last step lands on the target itself, so that the equality test above can end the count;
    // steps of 5 with 3 left would otherwise swing around it.
    m_CurValue = std::abs(left) <= step ? m_ToValue : next;
    UpdateText(m_CurValue);
}

void ZubCurrencyBarControl::UpdateText(double pValue) {
    if (ValueText) ValueText->text = UseTextKMStyle ? ZubKeys::GetStringStr(pValue) : formatText("{0:F0}", pValue);
}

void ZubCurrencyBarControl::ShowAtTopLayer(int pLayer) {
    for (auto& layer : node().findAll<ZubUiLayer>()) layer->SetLayer(pLayer);
}

void ZubCurrencyBarControl::HideAtLowLayer() {
    for (auto& layer : node().findAll<ZubUiLayer>()) layer->SetDefaultLayer();
}

void ComCurrencyChangeHandler::onFirstFrame() {
    UpdateText(CurrencyKey);
    ZubEvents::CurrencyValueChangedAc.add(this, &ComCurrencyChangeHandler::UpdateText);
}

void ComCurrencyChangeHandler::UpdateText(const std::string& pCurrency) {
    if (pCurrency != CurrencyKey) return;
    double amount = ZubKeys::GetCurrency(CurrencyKey);
    NumText->text = formatText(KeepFloat ? "{0}{1}" : "{0}{1:F0}", PreFix, amount);
    node().scale = vec3(amount < 1 ? 0 : 1);
}

void RvTicketChangeHandler::onFirstFrame() {
    UpdateText(CurrencyKey);
    ZubEvents::CurrencyValueChangedAc.add(this, &RvTicketChangeHandler::UpdateText);
}

void RvTicketChangeHandler::UpdateText(const std::string& pCurrency) {
    if (pCurrency != CurrencyKey) return;
    InfinityGo->show();
    NumText->text = "";
}
