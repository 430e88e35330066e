/*
 * Checks that saving a template while the game runs rebuilds the screen without disturbing the
 * game underneath. The test opens a popup, replaces text in two templates, reloads, and opens the
 * popup again to find the new words.
 */
#include "engine/script/opening.h"
#include "support/yard_game.h"

/// What the window of `./play --open PATH --dev` does when a template is saved.
TEST(SavedTemplate, OpensTheScreenAnewAndLeavesTheGameStanding) {
    const std::string path = "_Popup/GameSettingPopup", open = "open " + path + "\n wait popup GameSettingPopup";
    YardGame game;
    game.openYard();
    const std::string cash = game.text("BtnMainStoreGold");
    ASSERT_EQ(game.script(open), "");
    // Swaps the first occurrence of a text and adds the result under the same file name. The check
    // that it occurs matters, because replace would throw on npos.
    auto save = [&](const std::string& file, const std::string& was, const std::string& is) {
        std::string text;
        ASSERT_TRUE(resources().read(file, text));
        ASSERT_NE(text.find(was), text.npos);
        game.addFile(file, text.replace(text.find(was), was.size(), is));
    };
    save(path + ".xml", "ui_set_title", "Choices");
    save("_Hud/Main.xml", "ui_hud_buy_cars", "Cars!");
    EXPECT_TRUE(ui::reload());
    // True means that the popup was open and should be opened again; after it has been closed with
    // back, the same call gives false.
    EXPECT_TRUE(clearAfterLooking(path));
    EXPECT_EQ(game.script(open + "\n expect text \"Choices\" \n back \n wait gone GameSettingPopup"), "");
    EXPECT_FALSE(clearAfterLooking(path)) << "what has been closed is opened again";

    // The yard's own template was changed too, so its rebuilt label must show the same balance as
    // before.
    EXPECT_EQ(game.text("BtnMainStoreGold"), cash);
    EXPECT_EQ(game.script("expect reachable TaskBtn"), "");
    EXPECT_EQ(game.faults(), 0);
}
