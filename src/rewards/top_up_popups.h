#pragma once
#include "framework/ads/video_button.h"
#include "framework/popups/popup.h"

// The popups for a player who is short. `framework/currency/payment.h` opens them and leaves the note `TopUp`.

/// A fixed amount for a video or for coins, at most once.
class TopUpPopup : public ZubPopupBase {
public:
    std::string CurrencyKey;
    int CurrencyValue = 0, GemCost = 0;
    BIND(Text, NumText, ADCountText, GemText);
    BIND(ZubAdsBtnRv, RvBtn);

    void ProcessAwake() override;
    void ClickChildBtn(std::string pName) override;

protected:
    /// How analytics name this offer.
    struct Labels {
        const char *shown, *videoTapped, *videoKey, *videoPlace, *forVideo, *gemsSpent, *forGems;
    };
    void offer(const Labels& labels, int gemCost);
    void showVideosLeft(int left, int aDay);
    virtual void countVideo() = 0;
    virtual void handOver(vec2 from, const char* reason) = 0;

private:
    void buyWithGems();
    void deliver(const char* reason);

    Labels names{};
    bool delivered = false;
};

class GameCurrencyNotEnoughPopup : public TopUpPopup {
public:
    BIND(Text, DesText);

    void ProcessAwake() override;
    void ProcessStart() override;

private:
    void countVideo() override;
    void handOver(vec2 from, const char* reason) override;
};

class GameDriveOilNotEnoughPopup : public TopUpPopup {
public:
    void ProcessStart() override;

private:
    void countVideo() override;
    void handOver(vec2 from, const char* reason) override;
};

/// Says that cash or coins are short, and leads to the shop.
class GameCurrencyDeficitPopup : public ZubPopupBase {
public:
    std::string Currency;
    BIND(Text, PopupTitle, DesText);
    BIND(Image, IconImage);

    void ProcessAwake() override;
    void ProcessStart() override;
    void ClickChildBtn(std::string pName) override;
};
