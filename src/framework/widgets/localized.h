#pragma once
#include "config/localization.h"
#include "engine/engine.h"

/// Puts a text by its key on the label of its object, or on its image the picture that the text names. A `Text` finds
/// its own words; this is for pictures by language, and for a text drawn from several.
class GameUILocalizeView : public Component {
public:
    SETTING(std::string, key);                   ///< the label's own text unless set
    SETTING(std::vector<std::string>, PosStrs);  ///< endings of the key; one is drawn

    void onCreate() override { OnLocalize(); }

private:
    void OnLocalize();
    void show(const std::string& value);
};

/// Shows its object only in the listed languages, or only in all others.
class GameActiveByLocalization : public Component {
public:
    SETTING(bool, ActiveByList);
    SETTING(std::vector<GameLanguage>, LangList);

    void onFirstFrame() override;
};
