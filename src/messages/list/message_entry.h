#pragma once
#include "core/message_item.h"
#include "engine/engine.h"

class ComDialogPopup;

/// An order in a list. Its object is named after the order's chat.
class ComDialogMessageItem : public Component {
public:
    BIND(Image, Avatar);
    BIND(Text, NameText, InfoText);
    BIND(Stars, StarRow);
    BIND(Node, RewardRoot, ViewBtn, RedPoint);
    BIND_OPTIONAL(Node, FinishUi);
    Event<ComDialogMessageItem*> ViewBtnClickAc;
    Ref<ComDialogPopup> DialogPopup;  ///< null in the list of another screen
    MessagePtr SelfMessage;

    void Init(ComDialogPopup* pPopup, MessagePtr pMessage);
    void UpdateState(const std::string& pId);
    void ClickChildBtn(std::string pName);
    ACTIONS(ClickChildBtn);
};
