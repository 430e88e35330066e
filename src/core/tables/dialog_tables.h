#pragma once
#include "engine/data/ordered_map.h"
#include "engine/data/saved.h"
#include <vector>

/// A person who writes to the player.
struct CustomerData {
    std::string Id, Name;
    bool IsMale = false;
    std::string DesTxt;
    int Group = 0;  ///< 1 and 2 are the pools from which roles are cast
    std::string NameCht, Car;

    std::string GetAvatar() const { return "role/" + Id; }
    std::string GetName() const;
};

/// A conversation.
struct DialogGroup {
    std::string Id;
    std::string Tag;                         ///< the kind of order, as a word of the sheet
    std::string StartDialog, EndDiaglog;     ///< the first line, and the first after the job
    std::string ContentTxt;                  ///< shown in the list of messages
    std::vector<std::string> CustomerArray;  ///< its roles; the first is the customer
    bool IsStory = false;

    Saved<int> AppearedCount() const { return Saved<int>("dialog_group_finish_" + Id); }  ///< orders made from it
    const std::string& GetContent() const { return ContentTxt; }
};

enum class DialogType {
    CreateCar = 10,
    ShowText = 20,
    ShowCarTexture = 30,
    ShowCarModel = 31,
    ShowSpeTexture = 32,
    ShowSelection = 40,
    RefitResult = 41,
    CheckList = 51,
    RefitList = 52,
    CostCurrency = 60,
    EndReceive = 70,
    EndRefuse = 80,
    RedPack = 81,
    WrongPop = 91,
    RightPop = 92,
    AddScore = 100,
    SubScore = 101,
    CheckScore = 102,
    WrongAnswer = 110,
    RightAnswer = 111,
    RandomTxt = 1000
};

/// A way on from a line.
struct DialogSelect {
    std::string Type;      ///< one of ZubKeys::DialogSelect_…
    std::string DialogId;  ///< the line it belongs to
    std::string Content;   ///< the line it leads to
    std::string SelectTxt;
    int Order = 0;  ///< from 0

    std::string Id() const { return DialogId + "_" + std::to_string(Order); }
    const std::string& GetSelectTxt() const { return SelectTxt; }
};

/// A line of a conversation, in the player's language.
struct DialogLine {
    std::string Id, Tag;
    DialogType Type = DialogType::ShowText;
    std::string Role;
    std::string RandomTxt;  ///< key of its variants in `GameData::RandomLineDic`
    std::string DialogTxt;
    std::vector<DialogSelect> SelectList;

    // optional: the lines stand in the dialog sheets, not among the texts
    std::string GetDialogKey() const { return "txt_dialog_" + Id; }
    const std::string& GetDialogTxt() const { return DialogTxt; }
    /// Who speaks, given an order's `CustomerDic`; null when that is nobody of the sheet.
    const CustomerData* GetRoleData(const OrderedMap<std::string, std::string>& pDic) const;
};
