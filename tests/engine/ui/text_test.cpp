/*
 * Lays out text on a test screen and checks where lines break, how letters are sized and coloured,
 * which glyphs the fonts have and how fields take typed and drafted words. The layout tests show a
 * text, run frames so that its letters are placed, and then read these letters or the extent. The
 * font tests ask the fonts directly, character by character, and gather what fails in a string, so
 * that one failure names all the characters at once. Language and lookup are shared beyond a
 * single text, so order matters where a test changes them.
 */
#include "engine/core/missing.h"
#include "engine/ui/canvas/unicode.h"
#include "support/screen_test.h"
#include <filesystem>

class Texts : public ScreenTest {
protected:
    // The words are set on the component and not in the markup, so tags, line ends and broken
    // bytes reach the text as they are. The frames must come after that, or a caller would read
    // letters placed for the old words.
    Ref<Text> write(const std::string& words, const std::string& attributes = "") {
        auto text = show("<Box><Text " + attributes + "/></Box>")->findBelow<Text>();
        text->text = words;
        game.frames();
        return text;
    }
    /// A bar for each end of a line.
    static std::string linesOf(const Text& text) {
        std::u32string all;
        // A letter adds one bar at most, however far its line number jumps. So "a||b" comes out
        // only if a line end, too, is among the placed letters and changes the line; it is counted
        // here but not written.
        for (int line = 0; auto& letter : text.placedLetters()) {
            if (std::exchange(line, letter.line) != letter.line) all += U'|';
            if (letter.code != U'\n') all += letter.code;
        }
        return unicode::encode(all);
    }
};

TEST_F(Texts, BreakWhereAReaderExpects) {
    const std::pair<const char*, const char*> cases[] = {
        {"one two three four", "one two |three four"},
        {"a\n\nb", "a||b"},
        {"修好这辆车，好吗", "修好这辆|车，好吗"},                // five signs fit, but no line begins with a comma
        {"工場前の車・車庫", "工場前の|車・車庫"},                // nor with a dot between names
        {"这辆车洗干净再卖掉它吧", "这辆车洗|干净再卖|掉它吧"},   // no sign ends a text alone
        {"修好\u200b这辆车，\u200b好吗", "修好|这辆车，|好吗"},   // words are marked
        {"修好这辆车再卖掉它\u200b吧", "修好这辆车|再卖掉它吧"},  // a word longer than a line
        {"修好了！\u200b再\u200b卖掉它", "修好了！|再卖掉它"},    // a sentence on each line
        {"修好了！\u200b再\u200b卖掉这辆车", "修好了！再|卖掉这辆车"},  // but no line more for it
        {"one twoo I see", "one twoo |I see"},
        {"one two 10\u00a0km", "one two |10\u00a0km"},
        {"one two-threefour", "one two-|threefour"},
        {"one two-mmm\u00a0!", "one |two-mmm\u00a0!"},  // no line begins with the tail of a word
        {"one two thr<color=#FF0000>ee</color>", "one two |three"},
    };
    // Five East Asian signs of size 30 take 150 of the 152; a sixth would need 180.
    for (auto& [words, lines] : cases) EXPECT_EQ(linesOf(*write(words, R"(w="152" size="30")")), lines);
    // At a width of 10 not even one sign fits, so a line has to take a letter that is too wide,
    // and the rule against a lone last sign gives way.
    EXPECT_EQ(linesOf(*write("车 i", R"(w="10" size="30")")), "车 |i") << "nothing can keep it company";
}

TEST_F(Texts, LabelsShrinkBeforeTheyWrapAndTellWhenNothingHelps) {
    // Measured without a width, this is the room the label needs at its full size of 36. With 0.8
    // of it the letters come to about 28.8, which is within 1 of the 28 expected below.
    float whole = write("Verkaufen Sie", R"(kind="key")")->extent.x;
    auto shrunk = write("Verkaufen Sie", formatText(R"(kind="key" w="{0:F0}")", whole * 0.8f));
    EXPECT_EQ(linesOf(*shrunk), "Verkaufen Sie");
    EXPECT_NEAR(shrunk->placedLetters()[0].size, 28, 1);
    EXPECT_TRUE(shrunk->fits());
    auto sizeIn = [&](const char* room) { return write("Verkaufen Sie alles", room)->placedLetters()[0].size; };
    EXPECT_EQ(sizeIn(R"(kind="key" w="200" h="100")"), 36) << "two lines have room at full size";
    EXPECT_LT(sizeIn(R"(kind="key" w="200" h="60")"), 26);
    // Shrinking has an end: one word too wide for its room and a text too long for its box both
    // have to own up instead of becoming ever smaller.
    EXPECT_FALSE(write("Geschwindigkeit", R"(kind="key" w="80")")->fits());
    EXPECT_FALSE(write("a b c d e f g h i j k l m n o p", R"(w="60" h="40")")->fits());
}

TEST_F(Texts, TagsColourAndSizeLettersAndAllElseStands) {
    auto text = write("a<color=#FF0000>b<size=60>c</size></color><icon=star>1<2 <size=x>\xff");
    EXPECT_EQ(text->words(), "abc\u20011<2 <size=x>\uFFFD");
    auto& letters = text->placedLetters();
    EXPECT_FALSE(letters[0].left);
    EXPECT_EQ(letters[2].left, Colour(0xFF0000));
    EXPECT_EQ(letters[2].size, 60);
    // Letter 4 is the 1 after the icon, where the closed tags no longer apply and the usual size
    // is back.
    EXPECT_EQ(letters[4].size, 34);
    // The largest letter sets the height of the line: 60 times 1.2.
    EXPECT_FLOAT_EQ(text->extent.y, 72);
}

TEST_F(Texts, StayCrispWhenTheyFlyInMuchEnlargedUnlessThatTakesLargeMasks) {
    struct {
        // The last number is how many pixels a texel may cover. Size 30 at scale 5 is drawn from a
        // larger mask, at scale 0.2 still from one of full size, and size 200 at scale 5 is simply
        // stretched, as its mask would pass the 256 texels allowed.
        float size, scale, mostStretched;
    } cases[] = {{30, 1, 1.01f}, {30, 5, 1.4f}, {30, 0.2f, 0.21f}, {200, 5, 5.1f}};
    for (auto [size, scale, mostStretched] : cases) {
        SCOPED_TRACE(testing::Message() << size << " times " << scale);
        auto text = write("H", formatText(R"(kind="body" size="{0:F0}")", size));
        text->node().scale = vec3(scale);
        Canvas canvas;
        canvas.begin(ui::screen().size);
        ui::draw(canvas);
        canvas.end();
        const Canvas::Quad& letter = canvas.quads().back();
        // Texture coordinates are shares of the atlas, so its side turns them into texels.
        const float texels = (letter[3].texel.y - letter[0].texel.y) * Atlas::side;
        EXPECT_LE((letter[3].pixel.y - letter[0].pixel.y) / texels, mostStretched);
        EXPECT_LE(texels, 256);
    }
}

TEST_F(Texts, KeysFollowTheLanguage) {
    std::string greeting = "Hello {1}, {0:N0}";
    // The lookup refers to greeting instead of copying it, so the test can change the translation
    // later, and the old lookup must be back before greeting is gone. The text itself keeps the
    // key.
    auto before = texts::useLookup([&](auto& key) { return key == "greet" ? std::optional(greeting) : std::nullopt; });
    auto text = write("greet", R"(with="7|Pip")");
    EXPECT_EQ(text->words(), "Hello Pip, 7");

    greeting = "骨";  // written differently in China and Japan
    auto signIn = [&](const char* language) {
        texts::setLanguage(language);
        game.frames();
        return text->placedLetters().at(0).glyph.index;
    };
    // The same character must get another glyph once the language changes, though neither the key
    // nor the component does.
    EXPECT_NE(signIn("ja"), signIn("zh"));
    texts::useLookup(before);
}

TEST_F(Texts, ABrokenFontStillTakesRoom) {
    logs::Capture log;
    game.addFile("fonts/NotoSans-CondensedBold.ttf", "no font");
    EXPECT_GT(write("Hello")->extent.x, 50);
    // One report is enough, though five letters needed the font.
    EXPECT_EQ(missingThings().size(), 1);
}

// When this fails, art/fonts/cut_east_asian.py makes the font anew.
TEST_F(Texts, EveryCharacterOfTheGamesTextsHasAGlyph) {
    int tables = 0;
    for (auto& file : std::filesystem::recursive_directory_iterator(programFolder() + "/generated")) {
        std::string name = file.path().filename(), bytes;
        bool isChats = name.find("对话") != name.npos;
        if (!(isChats || name.starts_with("language_")) || !DiskFiles(file.path().parent_path()).read(name, bytes))
            continue;
        // Counts only tables that were really read, so that the check at the end fails if the
        // folder is empty or its names have changed.
        ++tables;
        std::u32string all = unicode::decode(bytes), lacking;
        std::set<char32_t> characters(all.begin(), all.end());
        // The set is sorted, so this takes out everything from U+1F000 upwards.
        if (isChats) characters.erase(characters.lower_bound(U'\U0001F000'), characters.end());  // emoji are pictures
        for (char32_t character : characters)
            for (char32_t form : {character, unicode::capital(character)})
                if (!fonts::has(form, Font::Text) || !fonts::has(form, Font::Display)) lacking += form;
        EXPECT_EQ(unicode::encode(lacking), "") << name;
    }
    EXPECT_GE(tables, 30);
}

// Whole alphabets, also what is only seen while a word is typed, and the ends of each standard's everyday characters.
TEST_F(Texts, NamesHaveAllTheirLetters) {
    const std::pair<char32_t, char32_t> alphabets[] = {
        {U'\u00a1', U'\u017f'}, {U'Ё', U'ґ'},       {U'Ạ', U'ỹ'},   {U'\u0300', U'\u0323'}, {U'\u3000', U'〟'},
        {U'ぁ', U'ゖ'},         {U'\u3099', U'ヿ'}, {U'ㄅ', U'ㄯ'}, {U'ㄱ', U'ㆎ'},         {U'ㆠ', U'ㆻ'},
        {U'가', U'힣'},         {U'！', U'～'},     {U'｡', U'ﾟ'}};
    // In UTF-32 each character is one element, even 𠮷, which lies beyond U+FFFF.
    std::u32string typed = U"ˉˊˇˋ˙·—…‘’“”−￥￦"
                           U"啊座亍齄祎翀镕曌囧"              // China
                           U"一乙台灣籲喆堃珮姵瑀峮妡頔嘅糭"  // Taiwan and Hong Kong
                           U"亜腕弌熙髙﨑邉𠮷祐"              // Japan
                           U"伽詰乭";                         // Korea
    for (auto [first, last] : alphabets)
        for (char32_t letter = first; letter <= last; ++letter) typed += letter;
    std::u32string lacking;
    for (char32_t letter : typed)
        if (!fonts::has(letter, Font::Text) || !fonts::has(letter, Font::Display)) lacking += letter;
    EXPECT_EQ(unicode::encode(lacking), "");
}

// Each of these is written otherwise for an English player, also where it stands alone, as "。" does after a number.
// Some letters are everyday, some rare, and 鷗 is from the list for names alone.
TEST_F(Texts, LettersAndSignsHaveTheirCountrysForms) {
    const std::pair<const char*, std::u32string_view> written[] = {{"zh", U"…"},
                                                                   {"ja", U"辻逢凜禪邉濵鷗：！…"},
                                                                   {"tw", U"骨黃潢琤逯瀞慤。，、：！…"},
                                                                   {"ko", U"韓祐祿令逸婷：！"}};
    for (auto [language, letters] : written) {
        std::u32string same;
        for (char32_t letter : letters) {
            // Shapes the letter by itself, with no neighbours that could hint at a language. Equal
            // glyph indices mean that the language has no form of its own.
            auto in = [&](const char* code) {
                fonts::setLanguage(code);
                return fonts::shape({&letter, 1}, Font::Text)[0].index;
            };
            if (in("en") == in(language)) same += letter;
        }
        EXPECT_EQ(unicode::encode(same), "") << language;
        EXPECT_EQ(fonts::shape(U"レ・", Font::Text)[1].advance, 1) << language;
    }
    // The language of the fonts outlives this test, so the next ones would inherit it.
    fonts::setLanguage("en");
}

TEST_F(Texts, AFieldTakesWhatIsTypedUntilTheFingerGoesElsewhere) {
    show(R"(<Column><Field name="Amount" numbers="true" longest="4" hint="How many?"/></Column>)");
    std::vector<std::string> ended;
    the<TextField>("Amount")->onEndEdit.add(nodeOf("Amount"), [&](auto value) { ended.push_back(value); });
    // No field is being edited yet, so the 9 goes nowhere and the hint stays.
    game.type("9");
    EXPECT_TRUE(game.sees("How many?"));
    ASSERT_TRUE(game.tap("Amount"));
    // The letter is refused, 1234 fills the four places, the 5 no longer fits and the backspace
    // takes the 4.
    game.type("1a2345\b");
    EXPECT_EQ(game.text("Amount"), "123");
    game.tapAt({5, 5});
    EXPECT_FALSE(ui::typing());
    EXPECT_EQ(ended, std::vector<std::string>{"123"});

    ASSERT_TRUE(game.tap("Amount"));
    // 123 loses its 3 and gains a 4. Quitting must end the edit just as a tap elsewhere does, or
    // the last change would be lost.
    game.type("\b4");
    world().appQuit();
    EXPECT_EQ(ended, (std::vector<std::string>{"123", "124"}));
}

TEST_F(Texts, AFieldShowsWhatAnInputMethodHoldsAndKeepsItWhenItIsLeft) {
    show(R"(<Column><Field name="Name" longest="6"/></Column>)");
    ASSERT_TRUE(game.tap("Name"));
    game.type("Pip");
    // Each draft replaces the one before. It is shown behind the value but does not belong to it
    // until it is typed or the field is left.
    for (auto draft : {"ㅎ", "하", "한"}) ui::draft(draft);
    game.frames(2);
    EXPECT_EQ(game.text("Name"), "Pip한");
    EXPECT_EQ(the<TextField>("Name")->value, "Pip");
    ui::type("한");
    ui::draft("글");
    game.tapAt({5, 5});
    EXPECT_EQ(the<TextField>("Name")->value, "Pip한글");

    ASSERT_TRUE(game.tap("Name"));
    ui::draft("さくら");
    for (auto typed : {"\n", "さくら"}) ui::type(typed);  // the method hears the enter key, too, and types its draft
    game.frames(2);
    // The value had five signs and may have six, so only the first of the three finds room.
    EXPECT_EQ(the<TextField>("Name")->value, "Pip한글さ");
}
