#pragma once
#include "core/cars/part_data.h"
#include "core/events.h"
#include "engine/engine.h"

class GameDissolveTipsPopup;

/// `<Tuning.Part/>`: the picture, grade and name of a part, and how many are owned.
class PartFace : public Component {
public:
    BIND(Widget, Card);
    void show(const PartData& part);

private:
    BIND(Image, ImageIcon, TextStar);
    BIND(Text, TextName, TextAmount);
};

/// A part on the shelf. A tap offers to melt it or, in select mode, ticks it.
class GameLotteryUiItem : public Component {
public:
    PartPtr SelfData;
    bool IsSelect = false;
    BIND(PartFace, Face);

    static Ref<GameLotteryUiItem> Create(PartPtr part, Node* parent);
    void SetSelectState(bool on);
    void ClickBtn(std::string name);
    ACTIONS(ClickBtn);

private:
    void SelectChange(bool state);
    void DissolveSelf();
    bool IsDissove() const { return bool(question); }  ///< whether it is being asked how many to melt

    BIND(Node, SelectMode, SelectMaskImage);
    bool SelectState = false;
    Ref<GameDissolveTipsPopup> question;
};

std::string shelfIconOf(const PartData& part);
void showShelfAnew();  ///< after the owned amounts have changed
