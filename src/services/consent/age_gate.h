#pragma once
#include "engine/engine.h"
#include <map>

/// A day, month or year on a wheel.
struct AgeData {
    int Order = 0, AgeValue = 0;
    std::string AgeText;
};

/// One wheel of the birth date.
class GameAgeScroll : public Component {
public:
    enum Kind { day, month, year };
    static inline Event<GameAgeScroll*> ChangeAc;  ///< a wheel has come to rest

    BIND(Scroll, TargeScroller);
    SETTING(std::string, CellPrefab, "_Consent/WheelCell");
    SETTING(int, AgeType);  ///< a `Kind`
    std::vector<AgeData> DataList;
    std::map<int, int> DataDic;  ///< from a value to its place in the list
    int CurIndex = 0;

    const AgeData& GetCurData() const { return DataList.at(CurIndex); }
    int GetCurValue() const { return GetCurData().AgeValue; }
    void turnTo(int value);
    void ClickPreBtn() { step(-1); }
    void ClickNextBtn() { step(1); }
    ACTIONS(ClickPreBtn, ClickNextBtn);

    void onFirstFrame() override;
    void onFrame() override;

private:
    void fill();
    void step(int by);
    bool turning = false;
};

/// A cell of a wheel: the further from the middle, the smaller and paler.
class GameAgeItem : public Component {
public:
    BIND(Text, ValueText);
    void onLateFrame() override;
};

/// Asks for the birth date, and lets only those pass who are old enough.
class GameAgePopup : public Component {
public:
    static constexpr int AgeLimit = 16;
    static inline const Saved<int> passed{"GameAgeSelect"};
    static const Saved<DateTime> birthDate;

    BIND(Node, PageRoot_1, PageRoot_2);  ///< the wheels; too young
    BIND(GameAgeScroll, DayScroll, MonthScroll, YearScroll);
    BIND(Text, AgeTitleDes);

    static Ref<GameAgePopup> Create();  ///< only in English, and until it has been passed
    void ClickChildBtn(std::string pName);
    ACTIONS(ClickChildBtn);

    void onFirstFrame() override;

private:
    int daysOfMonth() const;
    void OnScrollChanged(GameAgeScroll*);
    void checkAge();
    void showRefusal(bool refused);
};
