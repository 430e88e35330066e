#pragma once

/// What only one chat does, chat by chat: the ids of the chats and lines for which the code has a rule. They stand in
/// `content/story/rules.txt`, too, so that the build checks that they exist.
struct SingleChat {
    // The tutorial calls the player to these two, and the end of each moves it on.
    static constexpr const char *firstCustomer = "S_Old_Jatta", *secondCustomer = "S_Wash_wuling";

    // Everyday orders with a time of their own.
    static constexpr const char* firstSale = "R_Car_Lumbra2";  ///< once out of turn, when the player can sell a car
    static constexpr const char* dailySale = "R_Car_order2";   ///< once a day, beside the list's usual three
    static constexpr const char* dustyCar = "R_Car_sell2";     ///< not before the end of the tutorial

    // The discount comes by a clock of its own. Its yes starts the sale task.
    static constexpr const char* discount = "R_Car_Discount";
    static constexpr const char* discountToken = "R_Car_Discount_1_4";  ///< drops the task's token into the chat
    static constexpr const char* discountNow = "R_Car_Discount_2_5";    ///< takes it away, and leads to the market
    static constexpr const char* discountLater = "R_Car_Discount_2_6";  ///< only takes it away
    static constexpr const char* noDiscount = "R_Car_Discount_3_1";     ///< so does this one

    // The bargain sends the player to the market, where he pays less.
    static constexpr const char *bargain = "R_Car_sell", *halfPrice = "R_Car_sell_1_2", *fifthOff = "R_Car_sell_2_1";

    // The tuning order. Its tale's tag is the part that the customer wishes for. Who leaves without it loses the order.
    static constexpr const char *tuning = "R_Modify_car", *tuningWish = "R_Modify_car_1_1";
    static constexpr const char* tuningVerdict = "R_Modify_car_2_1";      ///< two new parts please him
    static constexpr const char* tuningPopularity = "R_Modify_car_1_12";  ///< for each new part
    static constexpr const char* tuningFilmed = "R_Modify_car_1_8";       ///< doubles that

    // Two verdicts of stories. All others ask for two new parts, too.
    static constexpr const char* pleasedByEngine = "S_GTR_3_3";  ///< if the player has chosen an engine
    static constexpr const char* pleasedByOnePart = "S_Modify_86_3_99";

    // A car for which its owner has paid too much. It is valued after the repair.
    static constexpr const char* overpricedCar = "S_R8";

    // Stories for whose beginning the sheets have no words.
    static constexpr const char *racer = "S_Race", *jesko = "S_Buy_Jesko";  ///< after races
    static constexpr const char* reunion = "S_Orsun_reunion";               ///< with a king car
    static constexpr const char* ending = "S_Final_Challenge";              ///< after the last race, or near the end

    // The answers of `racer`: each asks for another car.
    static constexpr const char *cheapRacer = "S_Race_3_2", *quickRacer = "S_Race_3_3";

    // One line each.
    static constexpr const char *paintSample = "S_911_1_9", *otherPaintSample = "S_911_1_14";  ///< small pictures
    static constexpr const char *blurredPicture = "S_Beatles_4_1", *clearsThePicture = "S_Beatles_4_2";
    static constexpr const char* anotherTake = "Q_Car_Ad_6_4";        ///< begins the chat anew
    static constexpr const char* forgottenPrice = "S_Dont_chat_2_4";  ///< the bought car doesn't remember it
    static constexpr const char* robotTest = "Q_mouheqi";             ///< a key ends it before the reward
};
