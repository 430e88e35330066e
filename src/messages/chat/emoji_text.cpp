/*
 * Replaces emoji in texts by picture tags or by their written tags, and icon tags by pictures.
 * onCreate splits the table into emoji and icons once, and the other methods read these two lists.
 * Emoji go through replaceEmoji, which is told which field of the entry to put in; icons are a
 * plain replacement of their tags.
 */
#include "messages/chat/emoji_text.h"
#include <algorithm>
#include <charconv>

COMPONENT(EmojiItem);
COMPONENT(EmojiTextManager);
COMPONENT(TestShow);

namespace {
std::string pictureTag(const std::string& sprite) { return "<sprite=" + sprite + ">"; }

std::string utf8Of(uint32_t point) {
    if (point < 0x80) return {char(point)};
    constexpr uint32_t leads[] = {0, 0xC0, 0xE0, 0xF0};
    // The number of bytes after the first, which also picks the lead. 1F642 has 3 of them and
    // becomes F0 9F 99 82, six bits in each following byte.
    int following = point < 0x800 ? 1 : point < 0x10000 ? 2 : 3;
    std::string bytes{char(leads[following] | point >> 6 * following)};
    while (following--) bytes += char(0x80 | (point >> 6 * following & 0x3F));
    return bytes;
}
}

Ref<EmojiTextManager> EmojiTextManager::Instance() {
    if (!instance) instance = create<EmojiTextManager>("Emoji/Table", &world().root());
    return instance;
}

void EmojiTextManager::onCreate() {
    for (auto& item : node().findAll<EmojiItem>()) {
        std::string characters = GetConvertedString(item->emojiFileNames);
        // An entry whose name gives no characters counts as an icon. This also keeps empty strings
        // out of emoji, which replaceEmoji relies on.
        if (characters.empty()) icons.push_back(item);
        else emoji.push_back({characters, item->textTag, pictureTag("Emoji/" + item->emojiFileNames)});
    }
    // The search takes the first entry that fits. Were 2764 before 2764-fe0f, the fe0f would be
    // left over in the text.
    std::ranges::stable_sort(emoji, std::greater{}, [](const Emoji& each) { return each.characters.size(); });
}

std::string EmojiTextManager::GetConvertedString(const std::string& codePoints) {
    std::string characters;
    for (const std::string& digits : splitText(codePoints, '-')) {
        uint32_t point = 0;
        if (std::from_chars(digits.data(), digits.data() + digits.size(), point, 16).ec != std::errc{}) return "";
        characters += utf8Of(point);
    }
    return characters;
}

std::string EmojiTextManager::replaceEmoji(std::string_view text, std::string Emoji::* replacement) const {
    std::string result;
    while (!text.empty()) {
        // Compares at every byte, which is sound in UTF-8, as no character begins inside another.
        // Each round removes at least one byte, because no entry has empty characters.
        auto found = std::ranges::find_if(emoji, [&](const Emoji& each) { return text.starts_with(each.characters); });
        bool isEmoji = found != emoji.end();
        result += isEmoji ? std::string_view((*found).*replacement) : text.substr(0, 1);
        text.remove_prefix(isEmoji ? found->characters.size() : 1);
    }
    return result;
}

void EmojiTextManager::SetUITextThatHasEmoji(Text& textToEdit, const std::string& inputString) const {
    textToEdit.verbatim = true;
    textToEdit.text = replaceEmoji(inputString, &Emoji::picture);
}

void EmojiTextManager::SetChatTextEmoji(Text& textToEdit, std::string inputString, const std::string& idStr) const {
    for (const std::string& id : splitText(idStr, '|')) {
        // An empty id ends the list: "1||5" turns only the first tag. An id that the table lacks
        // is passed over and its tag stays in the text.
        if (id.empty()) break;
        auto found = std::ranges::find(emoji, "{emoji:" + id + "}", &Emoji::tag);
        if (found != emoji.end()) inputString = replaceText(inputString, found->tag, found->characters);
    }
    SetUITextThatHasEmoji(textToEdit, inputString);
}

void EmojiTextManager::SetUITextThatHasIconByAtlas(Text& textToEdit, std::string inputString, int atlasType) const {
    // Icons of other sets keep their tags, and emoji are not replaced here.
    for (auto& icon : icons)
        if (icon->type == atlasType) inputString = replaceText(inputString, icon->textTag, pictureTag(icon->sprite));
    textToEdit.verbatim = true;
    textToEdit.text = inputString;
}

std::string EmojiTextManager::ConvertInputFieldText(const std::string& inputString) const {
    return replaceEmoji(inputString, &Emoji::tag);
}
