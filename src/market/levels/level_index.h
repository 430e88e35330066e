#pragma once
#include "core/tables/market_tables.h"
#include "engine/engine.h"

/// The number of one level, below the cards; a tap brings its card.
class GameCurIndexItem : public Component {
public:
    BIND(Text, IndexID);
    BIND(Widget, SelectBg);
    /// In another chapter, in the chosen one, out of reach, chosen.
    SETTING(std::vector<std::string>, TextColors);
    CurGLD SelfCur;

    static Ref<GameCurIndexItem> Create(Node* tParent, const CurGLD& curGLD);
    void SelectCurItem();
    ACTIONS(SelectCurItem);

private:
    void ChangeColor();
};

/// The numbers of one chapter, under its title.
class GameCurIndexParentItem : public Component {
public:
    BIND(Text, CurTitleTxt, LockLevelTxt);
    BIND(Widget, ItemParent);
    BIND(Node, LockState);
    // Each for a chapter within reach, for the chosen one, and for one out of reach.
    SETTING(std::vector<std::string>, BgLooks);
    SETTING(std::vector<std::string>, TextColors);

    static Ref<GameCurIndexParentItem> Create(Node* tParent, std::vector<CurGLD> curGLDs);
    int chapter() const { return number; }

private:
    void ChangeUIState();
    int number = 0;
};
