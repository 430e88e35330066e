// The catalogue of all car models. Only the older level map opens it.
#include "core/cars/car_types.h"
#include "core/game_data.h"
#include "core/tables/car_tables.h"
#include "core/zub_keys.h"
#include "framework/currency/payment.h"
#include "framework/popups/popup.h"

namespace {
/// One model. Once it can be met in the game, it pays a few coins.
class GamePictorialItem : public Component {
public:
    BIND_LIST(Node, BtnState);  ///< the note, the key
    BIND(Text, RewardTxt, stateTxt, NameText);
    BIND(Image, IconImage, LevelIcon, LevelIconBG);
    SETTING(int, reward, 10);

    // `model` and `available` come first, because `state`, `LevelType` and `SetBtnState` all read
    // them.
    void Init(const CarConfiguration& type, bool canBeMet) {
        model = &type;
        available = canBeMet;
        node().name = "Model_" + type.Type;
        NameText->text = type.NameKey();
        IconImage->sprite = "cars/ico_" + type.Type;
        LevelIcon->sprite = type.GetLevelSpritePath();
        LevelIconBG->sprite = "_carlevel/bg_item_titBar_" + LevelType();
        RewardTxt->text = std::to_string(reward);
        // Only an unseen model moves on, so one whose coins were taken stays `claimed` however
        // often the catalogue is opened.
        if (available && state() == unseen) state() = unclaimed;
        SetBtnState();
    }

    // Filters are compared with the first letter alone: "A" shows both "A" and "A+", while a
    // filter "A+" would match nothing.
    void ShowType(const std::string& Type) { node().show(Type == "All" || Type == LevelType()); }

    void ClickBtn(std::string) {
        if (state() != unclaimed) return;
        // Set before the coins fly, so that a second tap fails the test above and is not paid
        // again.
        state() = claimed;
        payWithIcons(ZubKeys::GemKey, reward, Money::unreported, BtnState[1]);
        SetBtnState();
    }
    ACTIONS(ClickBtn);

private:
    // These numbers are what gets saved for each model; a new order would give old saves another
    // meaning.
    enum State { unseen, unclaimed, claimed };

    // Hands out the saved entry itself, not a plain number, so assigning to the result stores it.
    // Needs `model`, whose type makes the key.
    Saved<int> state() const { return Saved<int>(formatText("PictorialCarStateKey_{0}", model->Type)); }
    std::string LevelType() const { return model->Level.substr(0, 1); }  ///< "A" for "A+", "S" for "SSS"

    // Shows the note or the key, never both: the note for a model that cannot be met yet or is
    // already paid, the key while its coins wait. An available model still `unseen` would get
    // neither, which `Init` rules out by moving it to `unclaimed` first.
    void SetBtnState() {
        IconImage->grey = !available;
        stateTxt->text = available ? "txt_com_already_get" : "txt_com_not_unlock";
        BtnState[0]->show(!available || state() == claimed);
        BtnState[1]->show(available && state() == unclaimed);
    }

    const CarConfiguration* model = nullptr;
    bool available = false;
};
COMPONENT(GamePictorialItem);

class GamePictorialPopup : public ZubPopupBase {
public:
    BIND(Node, ItemParent);
    BIND(Choice, Btns);
    SETTING(std::vector<std::string>, filters);  ///< of the tabs

    void ProcessStart() override {
        ZubPopupBase::ProcessStart();
        std::vector<std::string> toBeMet = CarTypeList();
        for (auto& [type, model] : GameData::AllCarConfigurationDic) {
            GamePictorialItemList.push_back(create<GamePictorialItem>("_Popup/GamePictorialItem", ItemParent));
            GamePictorialItemList.back()->Init(model, std::ranges::count(toBeMet, type) > 0);
        }
        // `filters` needs an entry for each tab, in the order of the tabs, as `at` throws on a
        // missing one.
        Btns->onChange.add(this, [this](int tab) { SelectGameCarList(filters.at(tab)); });
    }

private:
    void SelectGameCarList(const std::string& Type) {
        for (auto& item : GamePictorialItemList) item->ShowType(Type);
        // A shorter selection could otherwise leave the view scrolled past its end.
        ItemParent->findAbove<Scroll>()->scrollTo(0);
    }

    RefList<GamePictorialItem> GamePictorialItemList;
};
COMPONENT(GamePictorialPopup);
}
