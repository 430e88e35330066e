#pragma once
#include "engine/engine.h"

/// The first screen of every launch: asks for the consents that are still open, signs in and opens the game.
class GameInitSceneManager : public Component {
public:
    /// The moment to sign in to the games service and to start what reports on ads; those services listen.
    static inline Event<> signInAc;

    BIND(Widget, SplashCanvas);
    BIND(Node, InitFailedUi, GameRoot);
    BIND_OPTIONAL(Node, SplashUiIOS);
    BIND(Text, InitErrorText);

    static void takeConsentsAsGiven();  ///< for tests and scripts that are about something else

    void onCreate() override;
    void onFirstFrame() override;

private:
    Routine ProcessStartGame();
    void OnGameInitFailedEvent(const std::string& pError, const std::string& pMsg);
};
