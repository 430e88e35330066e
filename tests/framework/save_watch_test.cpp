#include "core/store/save_check.h"
#include "engine/test/play_script.h"
#include "support/launched_game.h"
#include "support/screen_check.h"
#include <gtest/gtest.h>

TEST(SaveWatch, TellsAtTheTitleThatTheSaveWentBack) {
    {
        LaunchedGame game;
        SaveCheck::wentBack = true;
        world().openScene("_Scene/Init");
        EXPECT_EQ(playScript(game, "boot \n wait popup SaveWentBackPopup \n tap OkBtn \n launch"), "");
    }
    EXPECT_EQ(flawsOf("_Popup/SaveWentBackPopup"), "");
}

TEST(SaveWatch, ShowsOneTipWhenTheDiskBeginsToRefuse) {
    struct FullDisk : MemoryFiles {
        bool isBehind() const override { return true; }
    } full;
    LaunchedGame game;
    game.launch();
    useFiles(resources(), full);
    EXPECT_EQ(playScript(game, "wait text \"can't be saved\" \n wait not text \"can't be saved\""), "");
}
