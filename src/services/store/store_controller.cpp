/*
 * Stands between the game and whichever StoreBackEnd lies below the service object. InitService
 * fills the product table and starts the back end, whose answer sets m_Inited; until then the
 * getters return their fallbacks and nothing can be paid. A payment goes out through pay and comes
 * back through endPayment, which tells the rest of the game by events. Purchases left open by an
 * earlier run take the same way back. The paying flag keeps a second payment from starting
 * meanwhile.
 */
#include "services/store/store_controller.h"
#include "core/events.h"
#include "core/game_data.h"
#include "framework/game/game_manager.h"
#include "framework/single_instance.h"
#include "framework/widgets/tip_message.h"

COMPONENT(ZubStoreController);

namespace {
constexpr const char* notReady = "not ready";

// The member pointer picks the field, so the text getters share one path for a missing product.
// Before the store is ready, GetTitle("a") gives "a" and GetLocalizedPrice("a") gives "not ready".
std::string wordsOf(const std::string& id, std::string StoreProduct::* which, const std::string& otherwise) {
    auto product = ZubStoreController::GetProduct(id);
    return product ? (*product).*which : otherwise;
}
}

void ZubStoreController::InitService() {
    if (!becomeInstance(this)) return;
    backEnd = node().findBelow<StoreBackEnd>();
    if (!backEnd) return OnInitializeFailed("PurchasingUnavailable", "no store stands below the service object");
    // Listeners and product table must both stand before start: its answer arrives through these
    // events, and endPayment looks products up in that table.
    backEnd->becameReady.add(this, &ZubStoreController::OnInitialized);
    backEnd->failedToStart.add(this, &ZubStoreController::OnInitializeFailed);
    backEnd->paymentEnded.add(this, &ZubStoreController::endPayment);
    LoadProducts();
    backEnd->start();
}

void ZubStoreController::LoadProducts() {
    // Begins with an empty table so that no product of an earlier load remains. If an id came
    // twice, the later entry would win.
    GameData::StoreDataDic = {};
    for (const StoreConfigData& product : backEnd->catalogue()) GameData::StoreDataDic[product.StoreId] = product;
}

void ZubStoreController::OnInitialized() {
    // Set before the events go out, because listeners such as the buy buttons ask sells, which is
    // false until then.
    m_Inited = true;
    ZubEvents::initBillingResultEvent(true);
    ZubEvents::refreshStoreItemEvent();
    deliverOpenPurchases();
}

void ZubStoreController::OnInitializeFailed(const std::string& error, const std::string& message) {
    m_Inited = false;
    logs::warning(formatText("the store is not available: {0}: {1}", error, message));
    ZubEvents::initBillingResultEvent(false);
}

/// Not before the game is entered: by then the save is the one that will be played, and the player sees the tip.
Routine ZubStoreController::deliverOpenPurchases() {
    std::vector<std::string> open = backEnd->openPurchases();
    if (open.empty()) co_return;
    // Makes canPay false, so no new payment can start while the old goods wait to be handed over.
    paying = true;
    co_await until([] { return GameManager::GameEntered && !GameManager::InLoading; });
    // The list was copied before the wait, so closing a purchase does not disturb the loop. Two
    // open purchases give two results, one straight after the other.
    for (const std::string& id : open) endPayment(id, PaymentEnd::paid);
}

std::optional<StoreProduct> ZubStoreController::GetProduct(const std::string& pStoreId) {
    if (!isReady()) return {};
    auto product = Instance->backEnd->product(pStoreId);
    if (!product) logs::warning("the store has no product " + pStoreId);
    return product;
}

std::string ZubStoreController::GetTitle(const std::string& pStoreId) {
    return wordsOf(pStoreId, &StoreProduct::title, pStoreId);
}

std::string ZubStoreController::GetDescription(const std::string& pStoreId) {
    return wordsOf(pStoreId, &StoreProduct::description, pStoreId);
}

std::string ZubStoreController::GetLocalizedPrice(const std::string& pStoreId) {
    return wordsOf(pStoreId, &StoreProduct::priceText, notReady);
}

std::string ZubStoreController::GetISOCurrencySymbol(const std::string& pStoreId) {
    return wordsOf(pStoreId, &StoreProduct::currency, notReady);
}

double ZubStoreController::GetLocalizedPriceDecimal(const std::string& pStoreId) {
    // 499 cents become 4.99; without a product the default of 0 cents gives 0.
    return GetProduct(pStoreId).value_or(StoreProduct{}).cents / 100.0;
}

// The order matters: sells is false without an Instance, so the dereference after it is not
// reached.
bool ZubStoreController::canPay(const std::string& id) { return sells(id) && !Instance->paying; }

void ZubStoreController::pay(const std::string& id) {
    if (!canPay(id)) return;
    Instance->paying = true;
    Instance->backEnd->pay(id);
}

void ZubStoreController::endPayment(const std::string& id, PaymentEnd end) {
    // Cleared before the events, so that a key redrawn by them finds the store free again.
    paying = false;
    const StoreConfigData* product = GameData::GetStoreConfigData(id);
    // Leaves before closePurchase, so a paid purchase remains in the back end's list and comes up
    // again at a later start.
    if (!product) return logs::warning("a purchase of " + id + " stays open: the catalogue no longer has it");
    bool paid = end == PaymentEnd::paid;
    if (paid) backEnd->closePurchase(id);  // in the frame of the grant, so the two are stored together
    ZubEvents::purchaseResultEvent(backEnd->chargesMoney(), *product, paid);
    ZubEvents::refreshStoreItemEvent();
    if (!paid) ZubTipMessage::Show("ui_shop_failed");
}
