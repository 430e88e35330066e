#pragma once
#include "engine/ui/ui.h"
#include "racing/lobby/ladder.h"

/// A level on the lobby's map, with the piece of road that leads to it.
class GameDriveCarLevelItem : public Component {
public:
    BIND(Node, Line, LockLine, UnlockLine, RaceCarGo, UnlockCarGo, AnimImage, MarketTag);
    BIND(Widget, RaceCarIcon, RaceStateImage, RaceNumImage, ItemStateImage);
    BIND(Text, RaceNumText, RaceLevelText, RaceStateText, LevelText, ItemNameText, ItemStateText);
    BIND(Image, LevelImage, CarImage, IconImage);
    BIND(Stars, StarParent);
    SETTING(std::vector<std::string>, RaceBtnSprites);     ///< looks: locked, open
    SETTING(std::vector<std::string>, LableImageSprites);  ///< looks of the labels, by the node's state

    const RaceLevel* m_RaceLevel = nullptr;
    Ladder::State m_State = Ladder::locked;
    Event<GameDriveCarLevelItem*> OnClickCallback;  ///< a race is picked, or a prize has been claimed

    void Init(int pLevelId);
    bool Refresh(int pCurLevelId, bool pPlayAnim);  ///< true when it plays its unlocking
    void OnClick();
    ACTIONS(OnClick);

    void onShow() override;

private:
    Routine playUnlock();
    void showState();
    void showRace();
    void showWins();
    void showPrize();
    void claim();

    int m_LevelId = 0;  ///< the reached level
    Routine unlocking;
};
