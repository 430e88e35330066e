/*
 * Decides what a line of the chat says, which line follows it, and what the current order takes
 * from it. beginChat resets the state in Messages (score, wish, tale, drawn variants) that the
 * other functions read and change, so it has to run first. Text draws a variant once and keeps it
 * for the chat, and filled then puts the car's name and the sums into it. Where neither a button
 * nor the coin of nextLine decides, judgedWay finds the way on. The functions that look ahead
 * follow judgedWay too and remember the lines they passed, so a ring of lines can't trap them.
 */
#include "messages/rules/line_rules.h"
#include "config/localization.h"
#include "core/cars/car_stock.h"
#include "core/cars/repair.h"
#include "core/draws.h"
#include "core/messages/single_chats.h"
#include "core/tables/order_tables.h"
#include "core/tables/progress_tables.h"
#include "core/zub_keys.h"
#include "engine/data/text.h"
#include "messages/rules/line_sums.h"
#include <regex>
#include <set>

namespace {
template<class Value> using ByLine = OrderedMap<std::string, Value>;
using Lines = std::set<std::string>;

// The market reads it as a score.
const ByLine<int> discountOfChoice{{SingleChat::halfPrice, 2}, {SingleChat::fifthOff, 1}};
// Once one of these lines has been shown, afterBubble writes the model into the order's CarType,
// which startDiscount reads for the market.
const ByLine<std::string> carAskedFor{{SingleChat::quickRacer, "1011000"}, {SingleChat::cheapRacer, "1012000"}};
// The key is the Tag of a variant. A tag that is missing here stands for no part, and isPaidFor
// lets it through.
const OrderedMap<std::string, PartType> partOfTale{
    {"1", PartType::Color},      {"2", PartType::Decal},  {"3", PartType::FrontBumper},
    {"4", PartType::Empennage},  {"5", PartType::Cover},  {"6", PartType::WheelHub},
    {"7", PartType::Suspension}, {"8", PartType::Engine}, {"9", PartType::ExhaustPipe},
};
// The first marks variants that fit whatever tale is being told; the second is the fallback of
// taleOf.
constexpr const char *tagOfEveryTale = "999", *taleOfSuspension = "7";

/// Nobody wishes for a part that his order doesn't pay.
bool isPaidFor(const std::string& tale) {
    const MessageItem& order = *Messages::CurMessage;
    // Only a tuning order is checked. There a variant with tag "8" passes if the order pays for an
    // engine; in other orders each tag passes.
    const PartType* wish = order.DialogGroup == SingleChat::tuning ? partOfTale.find(tale) : nullptr;
    return !wish || Messages::paysFor(order, *wish);
}

/// Older builds forgot the tale with the end of the game. A part that the player has paid since he took the job tells
/// what the customer wished for; else he would have to pay for another wish.
std::string taleOf(const MessageItem& order) {
    if (!order.Tale.empty() || order.DialogGroup != SingleChat::tuning || !order.holdsPaidParts()) return order.Tale;
    // The first match in the table wins: with both paint and engine paid, the tale is "1", not
    // "8".
    for (auto& [tale, wish] : partOfTale)
        if (order.SelfCar->hasPaidPart(groupKey(wish))) return tale;
    // Reached if the order holds paid parts but none of them belongs to a group in the table.
    return taleOfSuspension;
}

/// The same of several at each opening of the order.
int wordsOfOrder(const std::vector<int>& variants) {
    // An order with Index 7 and three variants gets number 1 each time. The list must not be
    // empty, or this divides by zero; both callers make sure of that.
    return variants[size_t(Messages::CurMessage->Index) % variants.size()];
}

// Gives positions in variants, not lines. An empty tale finds the variants without a tag.
std::vector<int> ofTale(const std::vector<DialogLine>& variants, const std::string& tale) {
    std::vector<int> found;
    for (int index = 0; index < int(variants.size()); ++index)
        if (variants[size_t(index)].Tag == tale) found.push_back(index);
    return found;
}

/// One of the tales that this order has not told lately: the latest half of them rest. The order keeps to it from now
/// on: who leaves to get the part that the customer wishes for comes back to the same wish.
int beginTale(const std::vector<DialogLine>& variants) {
    MessageItem& order = *Messages::CurMessage;
    Saved<std::string> stored("RecentTales_" + order.DialogGroup);
    std::vector<std::string> recent;
    if (stored.isStored()) fromJson(stored.get(), recent, "the saved tales of " + order.DialogGroup);
    // paid holds the variants whose part the order pays for, fresh those of them whose tale is not
    // among the recent ones.
    std::vector<int> fresh, paid;
    for (int index = 0; index < int(variants.size()); ++index) {
        if (!isPaidFor(variants[size_t(index)].Tag)) continue;
        paid.push_back(index);
        if (!std::ranges::count(recent, variants[size_t(index)].Tag)) fresh.push_back(index);
    }
    // If all the paid tales are resting, one of them is told again. If none is paid, the draw
    // below takes any variant, so a line always has words.
    if (fresh.empty()) fresh = paid;
    int drawn = fresh.empty() ? drawBetween(0, int(variants.size()) - 1) : drawOne(fresh);

    order.Tale = variants[size_t(drawn)].Tag;
    // Saved at once, so the wish is still the same if the game ends before the chat does.
    GameData::SaveMessages();
    recent.insert(recent.begin(), order.Tale);
    // The newest stands in front, so the cut drops the oldest: of nine variants the latest four
    // tags are kept, of a single one none.
    recent.resize(std::min(recent.size(), variants.size() / 2));
    stored = toJson(recent);
    // The draw has settled only the tale. Which of its variants is spoken follows from the order's
    // Index, so a reopened chat, which goes through drawVariant with the stored tale, finds the
    // same words.
    return wordsOfOrder(ofTale(variants, order.Tale));
}

/// Among the variants of the chat's tale; else among those that fit every tale. Without either, a tale begins.
int drawVariant(const std::vector<DialogLine>& variants) {
    const std::string& tale = Messages::CurRandomLineTag;
    if (tale.empty()) return beginTale(variants);
    if (auto told = ofTale(variants, tale); !told.empty()) return wordsOfOrder(told);
    // Nothing here belongs to the tale itself, so the variants with the common tag and those with
    // no tag go into one draw.
    std::vector<int> ofEveryTale = ofTale(variants, tagOfEveryTale);
    std::ranges::copy(ofTale(variants, ""), std::back_inserter(ofEveryTale));
    return ofEveryTale.empty() ? beginTale(variants) : drawOne(ofEveryTale);
}

/// Writers cannot know whether the name behind their article begins with a vowel. In French all cars are ladies.
std::string withCarName(std::string words) {
    // `\b` takes an accent for the end of a word. Accented letters have two bytes, the first from C3 on.
    const std::string wordBegins = R"((^|[^\w\x80-\xBF]|[^\xC3-\xDF][\x80-\xBF]))";
    // Takes a plain, a no-break or a narrow no-break space. The name's tag is only looked at, not
    // consumed, so it is still there for the replacement at the end.
    const std::string blankAndName = R"(( |\xC2\xA0|\xE2\x80\xAF)(?=\[车名替换\]))";
    auto fit = [&](const std::string& article, const char* beforeVowel) {
        words = std::regex_replace(words, std::regex(wordBegins + article + blankAndName), beforeVowel);
    };
    const std::regex beginsWithVowel("^([AEIOU]|À|Â|Ä|Å|Æ|É|È|Ê|Ë|Î|Ï|Ô|Ö|Œ|Ø|Û|Ü)");
    // The tag is replaced on its own to see how the name begins. The articles have to be fitted
    // while the tag still marks the place in the words.
    if (std::regex_search(ZubKeys::GetDialgTxtReplace(ZubKeys::CarNameTag), beginsWithVowel)) {
        // $1 is what stands before the article, $2 the article and $3 the blank, so "a Audi"
        // becomes "an Audi".
        if (GameLocalization::chatsAreEnglish()) fit("([Aa])", "$1$2n$3");
        if (GameLocalization::gameLanguage == GameLanguage::French) {
            // Drops the vowel and the blank: "de Audi" becomes "d'Audi".
            fit("([LlDd])[ae]", "$1$2'");
            // Keeps the blank: "ma Audi" becomes "mon Audi".
            fit("([MmTtSs])a", "$1$2on$3");
        }
    }
    return ZubKeys::GetDialgTxtReplace(words);
}

std::string filled(const std::string& words, std::optional<float> cash) {
    const MessageItem& order = *Messages::CurMessage;
    std::string text = withCarName(words);
    // Without a sum the cash tag stays in the text as it is.
    if (cash) text = replaceText(text, ZubKeys::CashTag, ZubKeys::GetStringStr(*cash));
    if (order.SelfCar) text = replaceText(text, ZubKeys::StarTag, std::to_string(order.SelfCar->Stars()));
    return replaceText(text, ZubKeys::ExpTag, ZubKeys::GetStringStr(float(order.RewardDic.valueOr(ZubKeys::PopKey))));
}

// A tuple of references: assigning to it writes the three values together, and payAhead uses it to
// save and restore them.
auto wish() { return std::tie(Messages::hasWish, Messages::RefitType, Messages::RefitId); }

void noteWish(const std::string& line) {
    const LineFacts* facts = GameData::lineFacts.find(line);
    if (facts && facts->wish != PartType::None) wish() = std::tuple(true, facts->wish, facts->part);
    // The wish follows from the tale of the chat: "8" asks for an engine, and a tag outside the
    // table falls back to paint. It names no particular part.
    if (line == SingleChat::tuningWish)
        wish() = std::tuple(true, partOfTale.valueOr(Messages::CurRandomLineTag, PartType::Color), "");
}

// The engine line compares the wish with the part type. The others count the parts that were
// changed: one is enough for pleasedByOnePart, the rest need two.
bool refitPleases(const std::string& line) {
    if (line == SingleChat::pleasedByEngine) return Messages::RefitType == PartType::Engine;
    return Repair::PartChangeDic.size() >= (line == SingleChat::pleasedByOnePart ? 1 : 2);
}

/// The way on that the game takes by its own judgement.
std::string judgedWay(const DialogLine& line) {
    if (line.SelectList.empty()) return "";
    bool first = true;
    // Lines other than the two kinds of verdict take their first choice. At the tuning verdict a
    // score of 2 leads to the first choice, a score of 1 to the second.
    if (line.Type == DialogType::RefitResult) first = refitPleases(line.Id);
    if (line.Type == DialogType::CheckScore && line.Id == SingleChat::tuningVerdict) first = Messages::TotalScore >= 2;
    // With a single choice a bad verdict also takes it, as there is no second to go to.
    return line.SelectList[first || line.SelectList.size() < 2 ? 0 : 1].Content;
}
}

void LineRules::beginChat(MessagePtr order) {
    Messages::CurMessage = std::move(order);
    Messages::SkipByRv = false;
    Messages::TotalScore = 0;
    Messages::RewardFactor = 1;
    Messages::RewardWaitTime = 3;
    Messages::RefitExpFactor = 1;
    wish() = std::tuple(false, PartType::Color, "");
    // Without this a second round would repeat the variants of the first, since Text prefers what
    // is already drawn.
    Messages::RandomTxtDic.clear();
    // Chat and order start from the same tale. If it is empty, the first line with variants begins
    // one.
    Messages::CurRandomLineTag = Messages::CurMessage->Tale = taleOf(*Messages::CurMessage);
}

std::string LineRules::Text(const DialogLine& line) {
    const auto* variants = GameData::RandomLineDic.find(line.RandomTxt);
    if (!variants || variants->empty()) return line.DialogTxt;
    // The same line may be asked for by a button, a bubble and a look ahead. The stored index
    // gives all of them the same words.
    if (const int* drawn = Messages::RandomTxtDic.find(line.Id)) return variants->at(size_t(*drawn)).DialogTxt;
    int index = drawVariant(*variants);
    Messages::RandomTxtDic[line.Id] = index;
    // The tag of the drawn variant steers the draws of the lines that follow.
    Messages::CurRandomLineTag = (*variants)[size_t(index)].Tag;
    return (*variants)[size_t(index)].DialogTxt;
}

std::string LineRules::bubbleText(const DialogLine& line) {
    // Has to come before noteWish: drawing the words may begin the tale that the wish is read
    // from.
    std::string words = Text(line);
    if (line.Type == DialogType::RefitList) return GameLocalization::Get("dialog_refit_temp_rep");
    noteWish(line.Id);
    noteBill(line.Id, BillMoment::bubble);
    return filled(words, cashInBubble(line.Id));
}

std::string LineRules::buttonText(const DialogSelect& choice) {
    noteBill(choice.Content, BillMoment::button);
    // A choice without words of its own shows those of the line it leads to. That line must exist,
    // which isButton checks.
    std::string words = choice.SelectTxt.empty() ? Text(GameData::DialogLineDic.at(choice.Content)) : choice.SelectTxt;
    return filled(words, cashOnButton(choice.Content));
}

// Words for the key that hands the order over: the first choice of the closing line if it has its
// own text, else the closing line itself, else a common text chosen by the type of job.
std::string LineRules::handOverText() {
    const MessageItem& order = *Messages::CurMessage;
    const DialogLine* line = GameData::DialogLineDic.find(order.CurGroup().EndDiaglog);
    if (!line) {
        bool delivers = order.Type == PhoneMessageType::CarRace || order.Type == PhoneMessageType::FindCar;
        return GameLocalization::Get(delivers ? "main_btn_discount_finish" : "dialog_commit_car_fixed");
    }
    bool hasOwnWords = !line->SelectList.empty() && !line->SelectList[0].SelectTxt.empty();
    return filled(hasOwnWords ? line->SelectList[0].SelectTxt : Text(*line), cashInBubble(line->Id));
}

std::string LineRules::pictureOf(const DialogLine& line) {
    std::string name = line.DialogTxt;
    // The table may name the picture with its file ending, while the path is built without one.
    for (const char* ending : {".png", ".jpeg", ".jpg"}) name = replaceText(name, ending, "");
    return "_dialog/" + name;
}

CarPtr LineRules::carOf(const DialogLine& photo) {
    const MessageItem& order = *Messages::CurMessage;
    const LineFacts* facts = GameData::lineFacts.find(photo.Id);
    size_t further = facts ? size_t(facts->furtherCar) : 0;
    // furtherCar counts from 1: 2 means TempCars[1]. With 0, or a number past the end, the photo
    // shows the order's own car.
    if (further > 0 && further <= order.TempCars.size()) return order.TempCars[further - 1];
    bool isWorkedOn = order.Type == PhoneMessageType::Repair || order.Type == PhoneMessageType::Refit;
    // The job changes the car, so for a repair or a refit the photo shows it in the state in which
    // it came.
    return order.SelfCar && isWorkedOn ? CarStock::asItCame(*order.SelfCar) : order.SelfCar;
}

// Follows judgedWay, so at a fork it looks down one branch. A photo on another branch is made by
// photoFor when it is asked for.
std::vector<const DialogLine*> LineRules::photosAhead(const std::string& firstLine) {
    std::vector<const DialogLine*> photos;
    Lines passed;
    // insert reports false for a line that was already passed, which ends the walk where the chat
    // leads back to itself.
    for (auto* line = GameData::DialogLineDic.find(firstLine); line && passed.insert(line->Id).second;
         line = GameData::DialogLineDic.find(judgedWay(*line)))
        if (line->Type == DialogType::ShowCarTexture || line->Type == DialogType::ShowCarModel) photos.push_back(line);
    return photos;
}

bool LineRules::isButton(const DialogLine& line, const DialogSelect& choice) {
    // At these two the game judges by itself, so their choices are ways on and not buttons.
    if (line.Type == DialogType::RefitResult || line.Type == DialogType::CheckScore) return false;
    return choice.Type != ZubKeys::DialogSelect_Auto && GameData::DialogLineDic.has(choice.Content);
}

// A video is asked for once: after it has been watched for this line, or once the car is bought
// and a discount comes too late, the choice is free.
bool LineRules::takesVideo(const DialogSelect& choice) {
    const MessageItem& order = *Messages::CurMessage;
    bool comesTooLate = discountOfChoice.has(choice.Content) && !order.CarBuyNum.empty();  // the car is bought
    return choice.Type == ZubKeys::DialogSelect_Rv && !comesTooLate &&
           !std::ranges::count(order.WatchedLines, choice.Content);
}

/// A deal that is closed within the chat begins anew with it.
void LineRules::noteVideo(const std::string& targetLine) {
    if (!Messages::CurMessage->hasJob()) return;
    Messages::CurMessage->WatchedLines.push_back(targetLine);
    Messages::saveWork();
}

bool LineRules::offersSkip(const DialogLine& line) {
    const LineFacts* facts = GameData::lineFacts.find(line.Id);
    // The line's facts are tested first, so SelfCar is touched only for lines that may be skipped.
    // Such an order must have a car.
    return facts && facts->maySkip && !Messages::CurMessage->SelfCar->IsClear();
}

void LineRules::skipRepair() {
    for (const OpePtr& operation : Messages::CurMessage->SelfCar->AllOpeList) operation->IsFinished = true;
    // StartDialog reads this after the last line and goes straight to the hand-over instead of the
    // workshop.
    Messages::SkipByRv = true;
    Messages::noteJobDone();
}

// What the player must have before he picks this line: the first red pack on the way decides.
float LineRules::cashNeededFor(const std::string& targetLine) {
    Lines passed;
    for (auto* line = GameData::DialogLineDic.find(targetLine); line && passed.insert(line->Id).second;
         line = GameData::DialogLineDic.find(judgedWay(*line))) {
        // A negative amount is what the player pays: -500 means he needs 500, while +500 needs
        // nothing.
        if (line->Type == DialogType::RedPack) return std::max(-redPackOf(*line).amount, 0.f);
        // Behind the next button the player decides again, so what comes after it is no part of
        // this choice.
        if (!line->SelectList.empty() && isButton(*line, line->SelectList[0])) break;
    }
    return 0;
}

void LineRules::choose(const std::string& targetLine) {
    noteBill(targetLine, BillMoment::choice);
    // A line that offers no discount keeps the score as it was; halfPrice sets it to 2 and
    // fifthOff to 1.
    Messages::TotalScore = discountOfChoice.valueOr(targetLine, Messages::TotalScore);
    noteWish(targetLine);
    // Takes effect later, when experienceOf multiplies by it.
    if (targetLine == SingleChat::tuningFilmed) Messages::RefitExpFactor = 2;
}

void LineRules::afterBubble(const DialogLine& line) {
    if (line.Type == DialogType::AddScore) ++Messages::TotalScore;
    if (const std::string* model = carAskedFor.find(line.Id)) Messages::CurMessage->CarType = *model;
}

std::string LineRules::nextLine(const DialogLine& line) {
    if (line.Type != DialogType::ShowSelection || line.SelectList.size() < 2) return judgedWay(line);
    // The order itself is the coin: who puts a talk off finds the same one when he comes back.
    return line.SelectList[std::hash<std::string>{}(Messages::CurMessage->Id() + line.Id) % 2].Content;
}

/// With another number the order is another coin. It is stored: who leaves now comes back to the new question.
void LineRules::tossAnew() {
    Messages::CurMessage->Index = MessageItem::CurMessageIndex;
    // Moves the shared counter on, so the number just given to this order isn't handed out again
    // by the next toss.
    MessageItem::CurMessageIndex += 1;
    GameData::SaveMessages();
}

int LineRules::experienceOf(const DialogLine& line) {
    if (line.Id != SingleChat::tuningPopularity) return 0;
    // With a score of 3, a RewardExp of 10 and a watched video this gives 3 * 10 * 2 = 60.
    return Messages::TotalScore * GameData::LevelGld()->RewardExp * Messages::RefitExpFactor;
}

// Adds up what the chat will pay from this line on, for a player who takes the first choice that
// costs no video. To get the sums right it changes the real score, factor and wish on the way and
// puts them back at the end.
OrderedMap<std::string, float> LineRules::payAhead(const std::string& firstLine) {
    auto values = std::tuple_cat(std::tie(Messages::TotalScore, Messages::RefitExpFactor), wish());
    // A copy of the values, while the tuple above holds references to them.
    const std::tuple<int, int, bool, PartType, std::string> before = values;
    OrderedMap<std::string, float> pay;
    Lines passed;
    for (auto* line = GameData::DialogLineDic.find(firstLine); line && passed.insert(line->Id).second;) {
        noteBill(line->Id, BillMoment::bubble);
        // Counts the score as afterBubble does, but without calling it, since that could change
        // the order's CarType.
        if (line->Type == DialogType::AddScore) ++Messages::TotalScore;
        if (line->Type == DialogType::RedPack)
            if (RedPack pack = redPackOf(*line); pack.isBooked) pay[ZubKeys::GoldKey] += pack.amount;
        if (int experience = experienceOf(*line)) pay[ZubKeys::PopKey] += float(experience);

        std::string next = judgedWay(*line);
        if (!line->SelectList.empty() && isButton(*line, line->SelectList[0])) {
            // If each choice asks for a video, judgedWay's choice stands.
            auto free = std::ranges::find_if_not(line->SelectList, takesVideo);
            if (free != line->SelectList.end()) next = free->Content;
            noteBill(next, BillMoment::button);
            // Later lines depend on what is chosen here: a discount changes the score, and a wish
            // may change the verdict on the refit.
            choose(next);
        }
        line = GameData::DialogLineDic.find(next);
    }
    // Writes through the references into Messages. A return before this line would leave the chat
    // with the score and wish of the look ahead.
    values = before;
    return pay;
}
