#pragma once
#include "framework/popups/popup.h"
#include "services/cloud/cloud_sync.h"

/// One of the two games, in short.
class RecordData : public Component {
public:
    BIND(Text, DesText, LvText, CashText, GemText);
    BIND(Widget, LvImage);

    void show(int level, double popularity, double cash, double coins);
};

/// Asks which game to keep, this device's or the cloud's, and then whether the player is sure.
class SocialRecordSelectPopup : public ZubPopupBase {
public:
    enum Choice { later, local, cloud };
    PulledGame inCloud;
    Event<int> SelectResAc;  ///< a `Choice`, once, as the popup closes

    BIND(RecordData, LocalData, ServerData);
    BIND(Node, SelectPanel, ConformPanel, UnreadableNote);
    BIND(Text, ConfirmDesText);

    void ProcessStart() override;
    void ProcessShowFinished() override;
    void ClickChildBtn(std::string pName) override;
    void ClosePopup() override;
    bool ProcessBackKeyEvent() override;

private:
    void takeBackKey();
    void showCloudSide();
    void select(Choice choice);

    Choice m_SelectState = later;
    bool confirmed = false;
};
