/*
 * Shortens large amounts to a few digits and a unit, and reads such text back into a number. The
 * work is done on the decimal text by cutting it into digit groups, and the unit comes from the
 * list that fits the game's language.
 */
#include "config/localization.h"
#include "core/zub_keys.h"
#include "engine/data/text.h"

const std::vector<std::string> ZubKeys::EnNumArray =
    splitText("K M B C D E F G H I J L N O P Q R S T U V W X Y Z A "
              "AA AB AC AD AE AF AG AH AI AJ AK AL AM AN AO AP AQ AR AS AT AU AV AW AX AY AZ",
              ' ');
const std::vector<std::string> ZubKeys::CnNumArray{"万", "亿", "沟", "涧"};
const std::vector<std::string> ZubKeys::CHTNumArray{"萬", "億", "溝", "澗"};

const std::vector<std::string>& ZubKeys::NumUnit() {
    if (!GameLocalization::isChinese()) return EnNumArray;
    return GameLocalization::gameLanguage == GameLanguage::ChineseTraditional ? CHTNumArray : CnNumArray;
}

static const std::string& unitAt(int index) {
    // An amount beyond the last unit keeps that unit instead of reading past the list.
    return ZubKeys::NumUnit()[std::clamp(index, 0, int(ZubKeys::NumUnit().size()) - 1)];
}

std::string ZubKeys::GetStringStr(double pNum) {
    std::string digits = formatText("{0:F0}", pNum);
    if (pNum < 1000) return digits;
    return replaceText(GetEnStringStr(digits, GameLocalization::isChinese() ? 4 : 3, 2, 5), ".00", "");
}

// Traced for "1234567" with groups of three: two groups, one leading digit, "123" kept, giving
// "1.23M". With groups of four it is one group and three leading digits, giving "123.45万".
std::string ZubKeys::GetEnStringStr(Name pNum, int pFirst, int pLast, int pMax) {
    int length = int(pNum.size()), groups = (length - 1) / pFirst;
    if (groups < 1) return pNum;
    int lead = length - groups * pFirst;
    std::string kept = pNum.substr(0, std::max(0, std::min(lead + pLast, pMax)));
    return kept.insert(std::min<size_t>(lead, kept.size()), ".") + unitAt(groups - 1);
}

std::string ZubKeys::GetStringStr(Name pNum, int) {
    size_t comma = pNum.find(',');
    if (pNum.size() < 8 || comma == std::string::npos) return pNum;
    // "1,234,567" has three parts and becomes "1,234K"; a fourth part moves it on to M.
    return pNum.substr(0, comma + 4) + unitAt(int(splitText(pNum, ',').size()) - 3);
}

// In English "1.5M" passes K at a factor of 1000 and stops at M with 1,000,000. Text without a
// unit is parsed as it stands, and unreadable digits count as 0.
float ZubKeys::GetValueFromStr(Name pTxt) {
    std::string text = lowerCaseText(pTxt);
    double factor = 1;
    for (auto& unit : NumUnit()) {
        factor *= 1000;
        if (size_t at = text.find(lowerCaseText(unit)); at != std::string::npos)
            return float(parseFloat(text.substr(0, at)).value_or(0) * factor);
    }
    return parseFloat(text).value_or(0);
}
