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
    static void beginChat(MessagePtr order);

    /// With its random variant, which stays the same for the whole chat. Placeholders are left in.
    static std::string Text(const DialogLine& line);
    /// These two fill the placeholders, and note what the line asks for: a part, a paint, a price.
    static std::string bubbleText(const DialogLine& line);
    static std::string buttonText(const DialogSelect& choice);
    static std::string handOverText();  ///< of the key that ends a job
    static std::string pictureOf(const DialogLine& line);
    static CarPtr carOf(const DialogLine& photo);
    static std::vector<const DialogLine*> photosAhead(const std::string& firstLine);  ///< on the way of first answers

    static bool isButton(const DialogLine& line, const DialogSelect& choice);
    static bool takesVideo(const DialogSelect& choice);
    static void noteVideo(const std::string& targetLine);  ///< watched: the order's chat asks for it no more
    static bool offersSkip(const DialogLine& line);
    static void skipRepair();
    static float cashNeededFor(const std::string& targetLine);  ///< 0 for nearly all
    static void choose(const std::string& targetLine);
    static void afterBubble(const DialogLine& line);
    static std::string nextLine(const DialogLine& line);  ///< unless the player chooses; empty ends the chat
    static void tossAnew();  ///< for a quiz that is asked again: until then it keeps to its question

    static RedPack redPackOf(const DialogLine& line);
    static int experienceOf(const DialogLine& line);  ///< popularity that comes with a bubble; 0 for nearly all
    static int salePrice();                           ///< what a customer pays for one of the player's cars

    /// Cash and popularity that the lines from here on bring, with the first answer to every question that needs no
    /// video. It changes nothing.
    static OrderedMap<std::string, float> payAhead(const std::string& firstLine);
};
