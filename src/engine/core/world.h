#pragma once
#include "engine/core/class_wide.h"
#include "engine/core/keyboard.h"
#include "engine/core/mailbox.h"
#include "engine/core/node.h"
#include "engine/core/random.h"
#include "engine/core/routine.h"
#include "engine/core/tween.h"
#include "engine/data/date_time.h"

/// The four clocks. Tests set them; nothing else in the program asks the machine for the time.
struct Clocks {
    static constexpr double slack = 1e-6;  ///< seconds; so that six frames count as 0.1 s in spite of rounding

    double game = 0;          ///< seconds of play since launch; a pause stops them
    double real = 0;          ///< seconds since launch
    float frame = 1 / 60.0f;  ///< length of this frame in game time
    float scale = 1;          ///< 0 pauses the game
    std::function<DateTime()> device = [] { return DateTime::machineNow(); };
};

/// The tree of live objects and the order of a frame. One at a time; tests make a fresh one each.
class World {
public:
    static constexpr double frameLength = 1 / 60.0;

    World();
    ~World();
    static bool exists();
    void frame();

    Node& root() { return *top; }  ///< what stands directly below it outlives scenes
    Node& scene() { return *sceneNode; }
    /// Replaces the scene by a template, at the start of the first frame for which all that it needs is loaded.
    /// `co_await` goes on in that frame, when the new one stands.
    Wait openScene(const std::string& path);
    const std::string& sceneName() const { return nameOfScene; }  ///< "Init" for "_Scene/Init"
    bool sceneLoading() const { return bool(sceneOpened); }
    float sceneProgress() const { return progress; }  ///< 0 to 1; 1 while nothing is being loaded

    Clocks clocks;
    Routines routines;
    Tweens tweens;
    Random random;
    Keyboard keys;
    Mailbox mailbox;
    std::vector<std::function<void()>> input;  ///< what fingers and keys did since the last frame
    int inputLocks = 0;
    uint64_t number = 0;  ///< counts the worlds of this process
    uint64_t frameNumber = 0;

    Event<bool> appPaused;  ///< true when the player puts the game away, false when it comes back
    Event<> appQuit;        ///< the last moment to save; a killed game does not get it

    // Set by the layers above; any may be missing.
    std::function<void()> physics;  ///< one step of `clocks.frame` seconds; not called in a pause
    std::function<void()> layout, render;
    /// Asked in each frame while a scene loads: what share of the template's files is ready?
    std::function<float(const std::string& path)> preloadScene;

private:
    friend class Node;
    friend class Component;
    struct Starting {
        Ref<Component> component;
        uint64_t createdInFrame;
    };
    void takeInput();
    void firstSteps();
    void stepPhysics();
    void destroyDoomed();
    void loadScene();

    std::vector<Starting> starting;
    std::vector<Ref<Component>> physicsStepping, stepping, lateStepping;
    std::vector<Ref<Node>> doomed;
    std::vector<Ref<Component>> doomedParts;
    std::unique_ptr<Node> top;
    Node* sceneNode = nullptr;
    std::string nameOfScene, nextScene;
    std::shared_ptr<Ending> sceneOpened;
    float progress = 1;
};
World& world();

/// While one lives, touches reach nothing. In a routine it is given back even if the routine is stopped.
class InputLock {
public:
    InputLock() : worldNumber(world().number) { ++world().inputLocks; }
    ~InputLock() {
        if (World::exists() && world().number == worldNumber) --world().inputLocks;
    }
    InputLock(const InputLock&) = delete;

private:
    uint64_t worldNumber;
};
