#pragma once
#include "core/messages/messages.h"

/// What a red pack holds.
struct RedPack {
    float amount = 0;         ///< cash; negative when the player pays
    bool isBooked = true;     ///< false: it only shows a sum that the sale of a car has brought already
    bool isCarPrice = false;  ///< the order's car remembers it as what was paid
};

/// The words, sums and branches that the sheets leave to the game. Most go by the id of a line. All of them read and
/// write the values of the running chat in `Messages`, and none shows anything.
struct LineRules {
    static void BeginChat(MessagePtr order);

    /// With its random variant, which stays the same for the whole chat. Placeholders are left in.
    static std::string Text(const DialogLine& line);
    /// These two fill the placeholders, and note what the line asks for: a part, a paint, a price.
    static std::string BubbleText(const DialogLine& line);
    static std::string ButtonText(const DialogSelect& choice);
    static std::string HandOverText();  ///< of the key that ends a job
    static std::string PictureOf(const DialogLine& line);
    static CarPtr CarOf(const DialogLine& photo);
    static std::vector<const DialogLine*> PhotosAhead(const std::string& firstLine);  ///< on the way of first answers

    static bool IsButton(const DialogLine& line, const DialogSelect& choice);
    static bool OffersSkip(const DialogLine& line);
    static void SkipRepair();
    static float CashNeededFor(const std::string& targetLine);  ///< 0 for nearly all
    static void Choose(const std::string& targetLine);
    static void AfterBubble(const DialogLine& line);
    static std::string NextLine(const DialogLine& line);  ///< unless the player chooses; empty ends the chat

    static RedPack RedPackOf(const DialogLine& line);
    static int ExperienceOf(const DialogLine& line);  ///< popularity that comes with a bubble; 0 for nearly all
    static int SalePrice();                           ///< what a customer pays for one of the player's cars

    /// Cash and popularity that the lines from here on bring, with the first answer to every question.
    /// It changes nothing.
    static OrderedMap<std::string, float> PayAhead(const std::string& firstLine);
};
