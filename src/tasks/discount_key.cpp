#include "core/market/market_visit.h"
#include "core/scene_id.h"
#include "core/tasks/tasks.h"
#include "engine/engine.h"
#include "framework/game/game_manager.h"
#include "tasks/sale_texts.h"

namespace {
/// Holds the main screen's key of a customer's discount, and ends a discount whose time is up.
class DiscountKey : public Component {
public:
    BIND(Node, SaleBtn, RedPoint_Sale);
    BIND(Image, SaleCarIcon);
    BIND(Text, CarSaleTimerText, CarSaleNumText);

    void onFrame() override {
        CarSale& sale = Tasks::CarSaleTask;
        if (mayEnd() && sale.hasRunOut()) {
            sale.State = 0;
            Tasks::saleEndedAc();
        }
        SaleBtn->show(sale.State == 1);
        if (!SaleBtn->shown()) return;
        SaleCarIcon->sprite = "cars/ico_" + sale.CarType.get();
        CarSaleNumText->text = countText(sale);
        CarSaleTimerText->text = clockText(sale);
        RedPoint_Sale->show(sale.isComplete());
    }

private:
    /// Not in the market, nor on the way there: the deposit was paid for the price on the card.
    static bool mayEnd() { return GameManager::inScene(SceneId::CarsSell) && MarketVisit::deposit <= 0; }
};
COMPONENT(DiscountKey);
}
