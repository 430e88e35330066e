#pragma once
#include "engine/engine.h"

/// One entry of the table "Emoji/Table": an emoji, or with `type` an icon that only its tag stands for.
class EmojiItem : public Component {
public:
    SETTING(std::string, emojiFileNames);  ///< its code points in hexadecimal, joined by "-"; also its picture's name
    SETTING(std::string, textTag);         ///< "{emoji:1}"
    SETTING(std::string, sprite);          ///< of an icon
    SETTING(int, type);                    ///< the set that an icon belongs to
};

/// The fonts have no emoji: this writes texts with a picture in the place of each.
class EmojiTextManager : public Component {
public:
    static Ref<EmojiTextManager> Instance();  ///< made at its first use; it outlives scenes

    void SetUITextThatHasEmoji(Text& textToEdit, const std::string& inputString) const;
    /// First turns the tags of these ids, which stand between bars, into their emoji.
    void SetChatTextEmoji(Text& textToEdit, std::string inputString, const std::string& idStr) const;
    void SetUITextThatHasIconByAtlas(Text& textToEdit, std::string inputString, int atlasType) const;
    std::string ConvertInputFieldText(const std::string& inputString) const;  ///< emoji become their tags
    static std::string GetConvertedString(const std::string& codePoints);     ///< "1f642" becomes that character

    void onCreate() override;

private:
    struct Emoji {
        std::string characters, tag, picture;
    };
    std::string replaceEmoji(std::string_view text, std::string Emoji::* replacement) const;

    static inline Ref<EmojiTextManager> instance;
    std::vector<Emoji> emoji;  ///< the longest first, since one may begin with another
    RefList<EmojiItem> icons;
};

/// Shows the words of its text with their emoji: a sample for the gallery.
class TestShow : public Component {
public:
    BIND(Text, inputEmoji);

    void onFirstFrame() override { EmojiTextManager::Instance()->SetUITextThatHasEmoji(*inputEmoji, inputEmoji->text); }
};
