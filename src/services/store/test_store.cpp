// The store of a machine that has none: it asks in a dialog of its own, and takes a test credit in place of money.
#include "core/game_data.h"
#include "engine/core/missing.h"
#include "engine/data/files.h"
#include "framework/popups/popup.h"
#include "services/store/store_back_end.h"
#include "services/store/test_account.h"
#include <algorithm>

namespace {
constexpr const char* catalogueFile = "StoreCatalogue.json";
// The first delays the answer to start, the second the answer to a payment that went through.
constexpr float startTime = 0.2f, answerTime = 0.4f;  // seconds

// The products on offer and the credit to buy them with, as read from the catalogue file. Amounts
// are whole cents; they become a decimal figure just for display.
struct Catalogue {
    struct Product {
        std::string id;
        int type = 0;  ///< see `StoreConfigData::ConsumableType`
        int cents = 0;
        MEMBERS(id, type, cents);
    };
    bool enabled = true;
    std::string currency, currencySign;
    int creditCents = 0;
    std::vector<Product> products;
    MEMBERS(enabled, currency, currencySign, creditCents, products);

    // Gives the first entry with the id, or null. The pointer leads into products and holds until
    // that vector changes.
    const Product* find(const std::string& id) const {
        auto found = std::ranges::find(products, id, &Product::id);
        return found == products.end() ? nullptr : &*found;
    }
    // With the sign "$", 499 cents read "$4.99".
    std::string priceText(int64_t cents) const { return formatText("{0}{1:N2}", currencySign, double(cents) / 100); }

    /// Empty when it is sound.
    std::string read() {
        std::string text;
        // Parsing writes straight into this object, so a file that fails may leave some fields
        // set. The caller must go by the returned text and not by the fields.
        if (!resources().read(catalogueFile, text) || !fromJson(text, *this, catalogueFile)) return "it cannot be read";
        if (currency.empty() || products.empty()) return "it needs a currency and products";
        for (const Product& product : products) {
            if (product.id.empty() || product.cents <= 0) return "\"" + product.id + "\" needs an id and a price";
            // find returns the first entry with this id, so a second one gets an address that is
            // not its own. With the ids a, b, a the third product is found at the first place and
            // reported.
            if (find(product.id) != &product) return product.id + " is there twice";
        }
        return "";
    }
};

// Shows the offer and passes the tap on by buyTapped; whether it may be paid is decided by the
// store, which then closes the dialog or calls refuse.
class TestStoreDialog : public ZubPopupBase {
public:
    BIND(Image, PackImage);
    BIND(Text, PackText, PriceText, CreditText, RefusalText);
    BIND(Node, Notice, Refusal, Choices, OkBtn);
    Event<> buyTapped;

    // Swaps the choices for the reason and an OK button, so a refused offer is not simply tried
    // again in the same dialog.
    void refuse(const std::string& reason) {
        RefusalText->text = reason;
        Notice->hide();
        Choices->hide();
        Refusal->show();
        OkBtn->show();
    }
    void ClickChildBtn(std::string pName) override {
        if (pName == "PayBtn" && handleBackEvent) buyTapped();
    }
};
COMPONENT(TestStoreDialog);

// Holds no account in memory: each question about purchases reads the TestAccount file, so what
// was bought before a restart is known again after it.
class TestStore : public StoreBackEnd {
public:
    std::vector<StoreConfigData> catalogue() override {
        // The flaw is kept here and told later by start, so catalogue has to run first.
        flaw = shelf.read();
        // An unsound catalogue sells nothing at all, even if a single entry is at fault, and
        // product then finds none.
        if (!flaw.empty()) shelf.products.clear();
        std::vector<StoreConfigData> all;
        for (auto& product : shelf.products) all.push_back({.StoreId = product.id, .ConsumableType = product.type});
        return all;
    }

    void start() override {
        // The delay keeps the answer out of the call to start, as StoreBackEnd demands. A flaw is
        // named before the switch, since the switch comes from the same file.
        after(startTime, [this] {
            if (!flaw.empty()) failedToStart("NoProductsAvailable", formatText("{0}: {1}", catalogueFile, flaw));
            else if (!shelf.enabled)
                failedToStart("PurchasingUnavailable", formatText("{0} switches it off", catalogueFile));
            else becameReady();
        });
    }

    std::optional<StoreProduct> product(const std::string& id) const override {
        const Catalogue::Product* found = shelf.find(id);
        if (!found) return {};
        const GameStoreGLD* pack = GameData::AllGameStoreGLDDic.find(id);
        // A product without a pack in the game's tables is still sold, with its id as title and
        // description.
        return StoreProduct{.title = pack ? pack->GetName() : id,
                            .description = pack ? pack->GetCommodityTypeDes() : id,
                            .priceText = shelf.priceText(found->cents),
                            .currency = shelf.currency,
                            .cents = found->cents};
    }

    bool chargesMoney() const override { return false; }
    void pay(const std::string& id) override { askAndPay(id); }
    std::vector<std::string> openPurchases() const override { return TestAccount::read().openPurchases(); }
    void closePurchase(const std::string& id) override { TestAccount::read().close(id); }

private:
    /// None: there is no limit.
    std::optional<int64_t> creditLeft() const {
        // Having no value means no limit, which is not the same as a credit of 0.
        if (developmentBuild) return {};
        // If the catalogue's credit was lowered below what is already spent, say 1000 against
        // 1200, the rest is 0 and not -200.
        return std::max<int64_t>(shelf.creditCents - TestAccount::read().spentCents(), 0);
    }

    // The id is taken by value, because this routine goes on after pay has returned and a
    // reference could be dead by then.
    Routine askAndPay(std::string id) {
        auto dialog = openDialog(id);
        // Set in advance to what holds if nobody taps the pay button: a dialog closed without
        // paying counts as cancelled, and one that could not be opened as failed. A tap overwrites
        // it through charge.
        outcome = dialog ? PaymentEnd::cancelled : PaymentEnd::failed;
        co_await gone(dialog);
        // The purchase is already in the file during this pause. If the game ends here,
        // openPurchases still lists it at the next start. The other ends wait one frame, so that
        // no answer comes inside pay.
        if (outcome == PaymentEnd::paid) co_await realSeconds(answerTime);
        else co_await nextFrame();
        paymentEnded(id, outcome);
    }

    Ref<TestStoreDialog> openDialog(const std::string& id) {
        auto dialog = ZubDialogManager::CreatePopup<TestStoreDialog>("_Store/TestStoreDialog");
        if (!dialog) return {};
        // Needs an id from the catalogue; ZubStoreController::pay sees to that by asking canPay.
        StoreProduct offer = *product(id);
        std::optional<int64_t> credit = creditLeft();
        if (sprites::find(id)) dialog->PackImage->sprite = id;
        dialog->PackText->text = offer.title;
        dialog->PriceText->text = offer.priceText;
        dialog->CreditText->text = credit ? shelf.priceText(*credit) : "ui_store_no_limit";
        // The price is copied, so the amount charged is the one the dialog shows. A refusal leaves
        // the dialog open, and askAndPay reports the outcome once it is gone.
        dialog->buyTapped.add(this, [this, dialog, id, cents = offer.cents] {
            outcome = charge(id, cents);
            if (outcome == PaymentEnd::declined) dialog->refuse("ui_store_declined");
            else if (outcome == PaymentEnd::failed) dialog->refuse("ui_store_unsaved");
            else dialog->ClosePopup();
        });
        return dialog;
    }

    PaymentEnd charge(const std::string& id, int cents) const {
        // Without a limit the price stands in for the credit, and nothing is declined. A credit of
        // 499 just pays for 499 cents; 498 does not.
        if (creditLeft().value_or(cents) < cents) return PaymentEnd::declined;
        return TestAccount::read().open(id, cents) ? PaymentEnd::paid : PaymentEnd::failed;
    }

    Catalogue shelf;
    std::string flaw;      ///< of the catalogue
    PaymentEnd outcome{};  ///< of the running payment, so far
};
COMPONENT(TestStore);
}
