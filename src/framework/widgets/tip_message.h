#pragma once
#include "engine/engine.h"

/// A short message that rises and fades above everything: `ZubTipMessage::Show("txt_not_enough_gold", "Gold")`.
class ZubTipMessage : public Component {
public:
    BIND(Widget, BgCanvas, BgRectTrans);
    BIND(Text, TipText);
    BIND(Node, IconImage);  ///< holds a token for each currency, by its name

    /// `pTxt`: a key of the texts, or words. `pType`: "Gold", "Gem" or "Popularity" put their token before it.
    static void Show(const std::string& pTxt, const std::string& pType = "", float pStartY = 300);
    void ShowMessage(const std::string& pTxt, const std::string& pType, float pStartY);
};
