#pragma once
#include "core/tables/dialog_tables.h"
#include "engine/engine.h"

class ComCarCreateRT;
class ComDialogPopup;

/// One line of a chat: it is typed, pops in as a bubble, photo or red pack, and waits for the player's answer.
/// A line that shows nothing takes no room.
class ComDialogLineItem : public Component {
public:
    BIND(Node, Body, ScaleRoot);
    BIND(Node, Typing, Bubble, PictureFrame, RewardRoot, RedPackFrame);  ///< one of these is shown
    BIND(Image, IconImage, TextureImage, BlurImage);
    BIND(Text, NameText, DialogText, RedPackText);
    SETTING(float, pictureWidth, 420);
    SETTING(float, sampleWidth, 256);  ///< of a picture that is only a colour
    DialogLine SelfLine;
    std::string CurSelectLine;  ///< where the chat goes on once `ShowEffect` has ended; empty ends it

    void InitUi(ComDialogPopup* pPop, const DialogLine& pLine);
    Routine ShowEffect();
    void ClickChildBtn(std::string pName);
    ACTIONS(ClickChildBtn);

private:
    Routine showContent();
    Routine showText();
    Routine showCarPhoto();
    Routine showPicture();
    Routine showCheckList();
    Routine showRedPack();
    Routine showQuizResult();
    Routine showExperience();

    Routine ShowInputEffect();
    Routine popIn(Ref<Node> content);
    Routine waitForAnswer();
    bool offerAnswers();  ///< false when the line has none
    void OnSelectEvent(const std::string& pNextDialog);
    bool isPlayers() const;

    Ref<ComDialogPopup> DialogPopup;
    Ref<ComCarCreateRT> CarRt;
    bool SelectFinished = false;
};

/// Lets the bar of a currency count to an amount that is booked already, with icons that fly there from a node.
void showGain(const std::string& currency, float amount, const Node* from);
