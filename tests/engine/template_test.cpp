/*
 * Builds node trees from XML and checks what arrives in them: settings handed through nested
 * files, the order of first calls, reloading, and the exact messages for faulty input. Sign makes
 * settings readable as text and Worker writes down its calls, so the tests compare plain strings.
 * The fixture captures the log for the whole of a test, so counts of lines cover everything the
 * test did.
 */
#include "engine/core/missing.h"
#include "engine/test/driver.h"
#include <gtest/gtest.h>

namespace {
class Sign : public Component {
public:
    SETTING(std::string, says);
};
COMPONENT(Sign);

class Worker : public Component {
public:
    std::string calls;
    void onCreate() override { calls += "create "; }
    void onShow() override { calls += "show "; }
    void onHide() override { calls += "hide "; }
    // Waits a frame before it adds its word, so the word shows that the routine outlived the
    // moment in which it was started.
    Routine work() {
        co_await nextFrame();
        calls += "worked ";
    }
};

COMPONENT(Worker);

/// Works on its children before they have had their own first calls.
class Foreman : public Component {
public:
    BIND(Worker, Busy, Idle, Moved);
    void onCreate() override {
        Busy->work();
        Idle->node().hide();
        Moved->node().setParent(&world().root());
    }
};
COMPONENT(Foreman);

class Templates : public testing::Test {
protected:
    // Joins the texts in the order in which findAll gives the signs, so one string checks number,
    // order and content.
    std::string signsIn(Node* node) {
        std::string all;
        for (auto& sign : node->findAll<Sign>()) all += sign->says + ";";
        return all;
    }
    TestGame game;
    logs::Capture log;
};

TEST_F(Templates, SettingsAndContentPassThroughNestedFiles) {
    // A default follows the colon and ends at the space: without top the first sign says "blank
    // $$5", with top="tall" it says "tall $$5".
    game.addFile("_Kit/Post.xml", R"(<node><Sign says="$top:blank $$5"/><Sign says="$bottom"/><content/></node>)");
    game.addFile("_Kit/TallPost.xml", R"(<Post top="tall" scale="1 2 1"/>)");
    game.addFile("Street.xml", R"(<node><Post/><TallPost name="B" bottom="$name2"><Sign says="$name2 too"/></TallPost>
                                        <TallPost top="mine" scale="3" name="C"/></node>)");
    auto street = createTemplate("Street", nullptr, {{"name2", "Elm"}});
    // TallPost never mentions bottom, yet Elm reaches the Post inside it, and so does the extra
    // Sign through content. In the last post "mine" beats TallPost's own "tall". A sign whose
    // $bottom nobody gives has no entry in this list.
    EXPECT_EQ(signsIn(street), "blank $$5;tall $$5;Elm;Elm too;mine $$5;");
    EXPECT_EQ(street->name, "Street");
    EXPECT_EQ(street->findPath("B")->scale, vec3(1, 2, 1));
    EXPECT_EQ(street->findPath("C")->scale, vec3(3));
    EXPECT_EQ(log.text, "");
}

TEST_F(Templates, AParentMayUseItsChildrenAsItIsCreated) {
    game.addFile("Crew.xml", R"(<Foreman><Worker name="Busy"/><Worker name="Idle"/><Worker name="Moved"/></Foreman>)");
    auto foreman = create<Foreman>("Crew");
    game.frames();
    // Busy was set to work before its own creation and still gets its first calls in order. Idle
    // was hidden in time to get none, and Moved gets them although it has left the crew.
    EXPECT_EQ(foreman->Busy->calls, "create show worked ");
    EXPECT_EQ(foreman->Idle->calls, "");
    EXPECT_EQ(foreman->Moved->calls, "create show ");
}

TEST_F(Templates, MoreThanAreKeptInMemoryStillStand) {
    constexpr int many = 200;
    for (int i = 0; i < many; ++i)
        game.addFile("House" + std::to_string(i) + ".xml", "<node><Sign says=\"" + std::to_string(i) + "\"/></node>");
    // By the second round 199 other houses have come between, so the answer must be the same
    // whether a template was kept or is read again.
    for (int round = 0; round < 2; ++round)
        for (int i = 0; i < many; ++i)
            ASSERT_EQ(signsIn(createTemplate("House" + std::to_string(i))), std::to_string(i) + ";");
}

TEST_F(Templates, ABrokenFileGivesOneMessageWithItsLine) {
    game.addFile("Torn.xml", "<node>\n<Sign says=\"a\">\n</node>");
    EXPECT_FALSE(createTemplate("Torn"));
    EXPECT_FALSE(createTemplate("Torn"));
    EXPECT_TRUE(log.has("Torn.xml:3"));
    EXPECT_EQ(std::ranges::count(log.text, '\n'), 1);
}

TEST_F(Templates, AWrongSettingIsToldWithThePlaceWhereItIsWritten) {
    game.addFile("_Kit/Frame.xml", R"(<Box code="$code:Sign" w="$w:9"><content/></Box>)");
    game.addFile("_Kit/WideFrame.xml", R"(<Frame w="8"/>)");
    // The word broad replaces WideFrame's 8, goes through Frame and fails at the Box. The message
    // therefore names two places: the line that uses the value and the line that wrote it.
    game.addFile("Siren.xml", "<Frame code=\"Siren Worker\">\n<WideFrame w=\"broad\"/></Frame>");
    createTemplate("Siren");
    // Made from code, the wrong value has no line in a file, so the message begins with "created
    // by code" instead.
    createTemplate("_Kit/Frame", nullptr, {{"code", "Bell"}});
    EXPECT_EQ(
        log.text,
        "Siren.xml:1: Frame asks for the component Siren, but no source file has COMPONENT(Siren); left out\n"
        "_Kit/Frame.xml:1: Box cannot take w=\"broad\" from Siren.xml:2; left out\n"
        "created by code: _Kit/Frame asks for the component Bell, but no source file has COMPONENT(Bell); left out\n");
}

TEST_F(Templates, OneThatUsesItselfEnds) {
    // Mirror holds itself as a child, while Echo is itself at its very root; both must end in a
    // message and still give a node.
    game.addFile("_Kit/Mirror.xml", "<node><Mirror/></node>");
    game.addFile("_Kit/Echo.xml", R"(<Echo at="1 1"/>)");
    EXPECT_TRUE(createTemplate("_Kit/Mirror"));
    EXPECT_TRUE(createTemplate("_Kit/Echo"));
    EXPECT_TRUE(log.has("Mirror uses itself"));
    EXPECT_TRUE(log.has("Echo uses itself"));
}

TEST_F(Templates, WhatIsSavedHoldsForWhatIsMadeNextUnlessItIsBroken) {
    // The order matters, as each version is saved over the one before. A cut or empty file leaves
    // the last good one in use, and the first save counts as no reload because no Board has been
    // made yet.
    const struct {
        const char *saved, *shows;
        bool takenIn;
    } versions[] = {{R"(<Sign says="old"/>)", "old;", false},
                    {R"(<Sign says="ne)", "old;", false},
                    {"", "old;", false},
                    {R"(<Sign says="new"/>)", "new;", true},
                    {R"(<Sign says="ne)", "new;", false}};
    for (auto& [saved, shows, takenIn] : versions) {
        game.addFile("Board.xml", saved);
        EXPECT_EQ(reloadTemplates(), takenIn) << saved;
        // A change is dealt with once, even a broken one, so asking again at once finds nothing
        // new.
        EXPECT_FALSE(reloadTemplates());
        EXPECT_EQ(signsIn(createTemplate("Board")), shows) << saved;
    }
    EXPECT_EQ(std::ranges::count(log.text, '\n'), 2) << log.text;
}
}

TEST(MissingTemplate, InsideAnotherGivesOneMessageAndForDevelopersAStandIn) {
    for (bool developing : {true, false}) {
        TestGame game;
        logs::Capture log;
        developmentBuild = developing;
        game.addFile("Shelf.xml", R"(<Box><use template="_Shop/Gone" name="Pack" icon="car"/></Box>)");
        // The empty node keeps the name Pack, so code that looks for it still finds something.
        EXPECT_TRUE(createTemplate("Shelf")->findNode("Pack"));
        game.frames(2);
        EXPECT_EQ(log.text,
                  "Shelf.xml:1: use is no component, and _Shop/Gone.xml is missing or broken; an empty node is used\n");
        EXPECT_EQ(game.sees("_Shop/Gone.xml?"), developing);
    }
}

TEST(ComponentClassDeathTest, ASecondClassOfOneNameStopsTheProgram) {
    // In this style the child process starts the test program afresh instead of going on from a
    // fork, which is the sounder way once threads exist.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    ComponentClass twin{.name = "Text"};
    EXPECT_DEATH(ComponentClass::enter(twin), "two components named Text");
}
