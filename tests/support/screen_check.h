#pragma once
#include "support/loaded_game.h"

/// Opens a screen in several languages and sizes, and names its texts without room and its keys out of reach.
///     EXPECT_EQ(flawsOf("_Popup/GameSettingPopup"), "");
///     EXPECT_EQ(flawsOf([](LoadedGame& game) { game.reachLevel(5); return openPopup("_Popup/GameTaskPopup"); }), "");
/// It makes its own games, so the test must have none. One line for each flaw, with where it was first seen.
using OpenScreen = std::function<Ref<Node>(LoadedGame&)>;
using Languages = std::vector<std::string>;

inline const Languages allLanguages = {"en", "zh", "tw", "ja", "ko", "ru", "fr", "it", "de", "es", "pt"};
inline const Languages hardLanguages = {"en", "de", "ru", "fr", "ja", "zh"};

std::string flawsOf(const OpenScreen& open, const Languages& languages = hardLanguages);
std::string flawsOf(const std::string& path, const Languages& languages = hardLanguages);
