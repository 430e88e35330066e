// Plays the shipped chats on the real phone, with real touches.
#include "core/cars/repair.h"
#include "core/tables/order_tables.h"
#include "core/tables/progress_tables.h"
#include "messages/chat/answers.h"
#include "messages/chat/reward_panel.h"
#include "messages/phone_game.h"
#include "messages/rules/line_rules.h"
#include <map>
#include <set>

namespace {
using Lines = std::set<std::string>;
// Each chat starts from this balance, so playToItsEnd reads the pay as the difference to it. Near
// two million a float moves in steps of 0.125, well within the tolerance of 1.
constexpr float startingCash = 2'000'000;

// Collects the ids that can be reached from one line, depth first. The set doubles as the mark of
// visited lines, so a chat that leads back to an earlier line does not recurse forever. An id
// without a line is not collected.
void addLinesFrom(const std::string& id, Lines& lines) {
    const DialogLine* line = GameData::DialogLineDic.find(id);
    if (!line || !lines.insert(id).second) return;
    for (const DialogSelect& way : line->SelectList) addLinesFrom(way.Content, lines);
    if (const LineFacts* facts = GameData::lineFacts.find(id)) addLinesFrom(facts->nextJob, lines);
}

/// Steers each chat towards lines that it has not read yet, and does the jobs in no time.
class Reader : public PhoneGame {
public:
    Lines seen;
    bool explores = true;               ///< false: always the same willing answers
    bool fidgets = false;               ///< taps everything twice and keeps pressing the back key, but stays
    std::function<void()> atEveryStep;  ///< a line has begun, or money has moved
    MessagePtr order;

    explicit Reader(const std::string& language) : PhoneGame(language) {
        reachLevel(5);
        world.clocks.scale = 12;
    }

    // Wipes what an earlier chat has left behind in messages, cars, cash and fame. The order is
    // added last, when the player already has his car, cash and level, so that each chat begins
    // from the same state.
    void prepare(const std::string& group) {
        Messages::CleanMessages();
        Messages::NeedAddMessages = "[]";
        Messages::DelayMessageId = "";
        GameData::SaveData->AllCarDic.clear();
        LoadedGame::ownCar();
        ZubKeys::SetCurrency("Gold", startingCash);
        reachLevel(5);
        order = Messages::AddMessage(group);
    }

    // Plays the order on the phone until step reports the end, then checks the pay. A fatal
    // assertion leaves only this function, so callers wrap the call in ASSERT_NO_FATAL_FAILURE to
    // stop as well.
    void playToItsEnd() {
        redPacks = 0;
        newest = nullptr;
        if (!phone()) openPopup("_Popup/ComDialogPopup");
        ASSERT_TRUE(playUntil([] { return phone()->handleBackEvent; }));
        phone()->ProcessStartDialog(order);
        // step is the condition that playUntil polls, so the taps happen as a side effect of
        // asking whether the chat is over.
        ASSERT_TRUE(playUntil([this] { return !step(); }, 60)) << "it hangs behind " << lastLine;
        if (phone()) phone()->ClosePopup();
        ASSERT_TRUE(playUntil([] { return !phone() && !GameManager::InLoading; }));
        EXPECT_FALSE(Messages::isListed(order->DialogGroup));
        // Only an order that ends with State 1 may change the cash. With a reward of 5000 and a
        // red pack of -800 the player must be 4200 richer; with another end the balance must be as
        // before, whatever packs were shown.
        float promised = order->State == 1 ? float(order->RewardDic.valueOr("Gold")) + redPacks : 0;
        EXPECT_NEAR(cash() - startingCash, promised, 1) << "ending at " << lastLine;
    }

private:
    static void reachLevel(int level) {
        ZubKeys::SetCurrency("Popularity", float(GameData::AllPopularityLvDic.at(level).CarPopularity));
    }

    /// False when the chat is over.
    bool step() {
        if (!phone() || !phone()->handleBackEvent || !phone()->chatIsOpen()) return false;
        noteProgress();
        if (phone()->isAwayForJob()) {
            if (!GameManager::InLoading) doJob();
        } else if (Ref<Node> key = nextKey(); key && ui::takesTouches()) {
            auto answer = key->findAbove<ConDialogSelectItem>();
            if (auto point = ui::reach(*key); point && !(answer && answer->isWaiting())) {
                checkTexts();
                tapAt(*point);
                if (fidgets) tapAt(*point);
            }
        } else if (fidgets && world.random.share() < 0.3f) {
            // The back key may ask whether to leave; nextKey looks for StayBtn first, so the chat
            // goes on.
            run("back");
        }
        return true;
    }

    void noteProgress() {
        bool moved = std::exchange(lastCash, cash()) != cash();
        auto items = phone()->LineRoot->node().findAll<ComDialogLineItem>();
        // Starts behind the newest line already noted, so that no red pack is added to the
        // promised sum twice.
        for (auto item = newest ? std::ranges::find(items, newest.get(), &Ref<ComDialogLineItem>::get) + 1
                                : items.begin();
             item < items.end(); ++item) {
            const DialogLine& line = (*item)->SelfLine;
            seen.insert(lastLine = line.Id);
            if (line.Type == DialogType::RedPack) redPacks += LineRules::redPackOf(line).amount;
            moved = true;
        }
        newest = items.empty() ? nullptr : items.back();
        if (moved && atEveryStep) atEveryStep();
    }

    void checkTexts() {
        for (auto& text : phone()->node().findAll<Text>()) {
            if (!text->active()) continue;
            // These characters belong to placeholders in the tables, such as [车名替换] for the car's
            // name. Finding them on the screen means that one was not filled in.
            EXPECT_EQ(text->words().find("替换"), std::string::npos) << text->words();
            EXPECT_TRUE(text->fits()) << text->words();
        }
    }

    // Finds what has to be pressed now, or null if there is nothing yet. Popups are looked for
    // before the answers of the chat. An answer is pressed on its OkBtn if that is active, else on
    // its RvBtn.
    Ref<Node> nextKey() {
        Node& screen = *ZubDialogManager::uiParent();
        if (auto stay = screen.findNode("StayBtn")) return stay;
        if (auto retry = screen.findBelow<ComDialogQuestionPopup>()) return retry->node().findNode("CloseBtn");
        if (auto reward = screen.findBelow<ComDialogMessageReward>(); reward && reward->ShouldWait)
            return reward->node().findNode("ClaimBtn");
        if (auto only = screen.findBelow<ComBtnHandler>()) return &only->OkBtn->node();
        auto answers = screen.findAll<ConDialogSelectItem>();
        if (answers.empty()) return nullptr;
        auto best = std::ranges::max(answers, {}, [this](auto& answer) { return appeal(answer->SelfSelect); });
        return best->OkBtn->active() ? &best->OkBtn->node() : &best->RvBtn->node();
    }

    // Ranks an answer. While exploring, unread lines ahead are worth 2 and willingness 1: a
    // refusal that leads to something new scores 2 and beats a willing answer whose lines are all
    // read. Otherwise willingness is worth 2, so the video only decides between answers that are
    // equally willing.
    int appeal(const DialogSelect& answer) {
        DialogType type = GameData::DialogLineDic.at(answer.Content).Type;
        bool willing = type != DialogType::EndRefuse && type != DialogType::WrongAnswer;
        // Before the job a video, which must be remembered; after it none, for a game that has ended watches none.
        if (!explores) return 2 * willing + (LineRules::takesVideo(answer) == Messages::isListed(order->DialogGroup));
        Lines ahead;
        addLinesFrom(answer.Content, ahead);
        return willing + 2 * std::ranges::any_of(ahead, [this](auto& id) { return !seen.contains(id); });
    }

    void doJob() {
        if (order->Type == PhoneMessageType::FindCar) order->SelfCar = LoadedGame::newCar(order->CarType);
        if (order->Type == PhoneMessageType::Refit) {
            // While exploring, about half of the tunings miss the wish on purpose, to reach the
            // lines for a displeased customer too.
            bool pleases = !explores || world.random.share() < 0.5f, done = false;
            Repair::PartChangeDic.clear();
            if (pleases)  // some customers want two new parts
                for (const char* id : {"30005", "40001"}) Repair::PartChangeDic[id] = GameData::PartDataAllDic.at(id);
            if (order->DialogGroup == "R_Modify_car") Messages::TotalScore = pleases ? 3 : 1;
            // The callback writes to a local, so the answer has to come before this call returns.
            // If it is false, the job stays open and a later step tries again with a new draw.
            phone()->CheckDialogFinished([&](bool answer) { done = answer; });
            if (!done) return;
        }
        phone()->ProcessFinishTask(true);
    }

    Ref<ComDialogLineItem> newest;
    std::string lastLine;
    float redPacks = 0, lastCash = 0;
};

std::vector<std::string> allGroups() {
    std::vector<std::string> groups;
    for (auto& [id, group] : GameData::DialogGroupDic) groups.push_back(id);
    return groups;
}

// Repeats a chat, at most 200 times, until the lines that its start and end can lead to have all
// been read. seen is cleared per group and not per round, so that a round can steer to what is
// left. includes needs sorted ranges, which sets are.
void readEveryLine(const std::string& language) {
    Reader reader(language);
    for (const std::string& group : allGroups()) {
        SCOPED_TRACE(group);
        Lines lines;
        addLinesFrom(GameData::DialogGroupDic.at(group).StartDialog, lines);
        addLinesFrom(GameData::DialogGroupDic.at(group).EndDiaglog, lines);
        reader.seen.clear();
        for (int round = 0; round < 200 && !std::ranges::includes(reader.seen, lines); ++round) {
            reader.prepare(group);
            ASSERT_NO_FATAL_FAILURE(reader.playToItsEnd());
        }
        for (const std::string& id : lines) EXPECT_TRUE(reader.seen.contains(id)) << id << " is never reached";
    }
    EXPECT_EQ(reader.faults(), 0);
}

// The default initialisers read the running game, so Fortune{} is a snapshot of the moment at
// which it is built.
struct Fortune {
    float cash = PhoneGame::cash(), fame = PhoneGame::fame();
    size_t cars = GameData::SaveData->AllCarDic.size();
};

struct CutOffChat {
    struct Save {
        std::map<std::string, std::string> files;
        Lines seen;
    };
    std::string group;
    Fortune before, after = {};
    std::vector<Save> saves = {};
};

/// The order that was loaded asks for no video again that has led to one of these lines.
void expectVideosAreRemembered(MessagePtr order, const Lines& seen) {
    LineRules::beginChat(order);
    for (auto& [id, line] : GameData::DialogLineDic)
        for (const DialogSelect& answer : line.SelectList)
            if (answer.Type == ZubKeys::DialogSelect_Rv && seen.contains(answer.Content))
                EXPECT_EQ(LineRules::takesVideo(answer), !order->hasJob()) << answer.Content;
}
}

TEST(SlowEveryChat, ReachesAllItsLinesAndPaysWhatItShowsInEnglish) { readEveryLine("en"); }
TEST(SlowEveryChat, ReachesAllItsLinesAndPaysWhatItShowsInChinese) { readEveryLine("zh"); }

TEST(SlowEveryChat, FitsThePhoneInEachTranslation) {
    for (const char* language : {"tw", "ko", "fr", "de", "es", "pt"}) {
        SCOPED_TRACE(language);
        Reader reader(language);
        reader.explores = false;
        // Proves that the translation is loaded; with the English words still in place the loop
        // would pass without testing the language.
        EXPECT_NE(GameData::DialogLineDic.at("R_Fix_wash_1_2").DialogTxt, "Can you find my car under there?");
        for (const std::string& group : allGroups()) {
            reader.prepare(group);
            ASSERT_NO_FATAL_FAILURE(reader.playToItsEnd()) << group;
        }
    }
}

TEST(SlowEveryChat, DoubleTapsAndTheBackKeyChangeNothingOfThePay) {
    Reader reader("en");
    reader.explores = false;
    reader.fidgets = true;
    for (const std::string& group : allGroups()) {
        SCOPED_TRACE(group);
        reader.prepare(group);
        ASSERT_NO_FATAL_FAILURE(reader.playToItsEnd());
    }
    EXPECT_EQ(reader.faults(), 0);
}

TEST(SlowEveryChat, LosesNeitherOrderNorCarNorCashToAFingerThatTapsOnAtOnePlace) {
    constexpr vec2 onLastAnswer{384, 1300}, onTheOneAbove{384, 1175};
    Reader reader("en");
    reader.world.clocks.scale = 1;
    for (vec2 place : {onLastAnswer, onTheOneAbove})
        for (const std::string& group : allGroups()) {
            SCOPED_TRACE(formatText("{0} at {1}", group, place.y));
            reader.prepare(group);
            if (!Reader::phone()) openPopup("_Popup/ComDialogPopup");
            ASSERT_TRUE(reader.playUntil([] { return Reader::phone()->handleBackEvent; }));
            Reader::phone()->ProcessStartDialog(reader.order);
            for (int tap = 0; tap < 40 && Reader::phone() && Reader::phone()->chatIsOpen(); ++tap) {
                reader.tapAt(place);
                reader.play(0.9);
                if (Reader::phone() && Reader::phone()->isAwayForJob()) break;
            }
            // Blind tapping may leave the order open or complete it, but must not make it vanish
            // unpaid.
            EXPECT_TRUE(Messages::isListed(group) || reader.order->State == 1);
            EXPECT_FALSE(ZubDialogManager::uiParent()->findBelow<ComDialogQuestionPopup>()) << "a wrong answer";
            EXPECT_GE(Reader::cash(), startingCash);
            EXPECT_FALSE(GameData::SaveData->AllCarDic.empty()) << "his car is sold";
            reader.finishLoading();
            if (Reader::phone()) Reader::phone()->ForceClosePopup();
            if (Reader::phone()) Reader::phone()->DestroyPopup();
            reader.play(1);
        }
}

TEST(SlowEveryChat, EndedAtAnyLineItIsEitherUntouchedOrPaidInFull) {
    std::vector<CutOffChat> chats;
    {
        Reader reader("en");
        reader.explores = false;
        // Saves into the last entry of chats, so that entry must be pushed before the chat is
        // played.
        reader.atEveryStep = [&] {
            auto& save = chats.back().saves.emplace_back();
            for (const char* file : {"PlayerDatas.data", GameData::CarRecordFile, GameData::MessageRecFile})
                save.files[file] = reader.savedFile(file);
            save.seen = reader.seen;
        };
        for (const std::string& group : allGroups()) {
            reader.prepare(group);
            reader.seen.clear();
            chats.push_back({group, Fortune{}});
            ASSERT_NO_FATAL_FAILURE(reader.playToItsEnd()) << group;
            // One more save after the phone has closed, so that the final state is tested even if
            // the last step moved nothing.
            reader.atEveryStep();
            chats.back().after = Fortune{};
        }
    }
    for (const CutOffChat& chat : chats)
        for (size_t step = 0; step < chat.saves.size(); ++step) {
            SCOPED_TRACE(formatText("{0}, step {1}", chat.group, step));
            StoredGame game;
            for (auto& [file, content] : chat.saves[step].files) savedFiles().write(file, content);
            // The files are written first, then what is in memory is dropped, so that InitGame
            // finds only the saved state, as after a new launch.
            game.forgetBooks();
            GameData::InitGame();
            // The order decides which fortune is due: while it is listed nothing may have been
            // paid, and once it is gone the pay must be complete. A save with the pay in it and
            // the order still listed would let the player earn twice.
            Fortune found, expected = Messages::isListed(chat.group) ? chat.before : chat.after;
            EXPECT_NEAR(found.cash, expected.cash, 1);
            EXPECT_EQ(found.fame, expected.fame);
            EXPECT_EQ(found.cars, expected.cars);
            for (const MessagePtr& order : GameData::MessageItemList)
                expectVideosAreRemembered(order, chat.saves[step].seen);
        }
}
