#pragma once
#include "engine/core/node.h"
#include "engine/core/random.h"
#include "engine/core/routine.h"
#include "engine/core/tween.h"
#include "engine/data/date_time.h"

/// The four clocks. Tests set them; nothing else in the program asks the machine for the time.
struct Clocks {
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
    void frame();

    Node& root() { return *top; }  ///< what stands directly below it outlives scenes
    Node& scene() { return *sceneNode; }
    /// Replaces the scene at the end of this frame. `co_await` goes on in the next, when the new one stands.
    Wait openScene(const std::string& path);
    Clocks clocks;
    Routines routines;
    Tweens tweens;
    Random random;
    std::vector<std::function<void()>> input;  ///< what fingers did since the last frame; calls may add more
    std::function<void()> layout, render;      ///< set by the layers above; none in headless runs
    int inputLocks = 0;
    uint64_t number = 0;  ///< of this world, for ClassWide
    uint64_t frameNumber = 0;

private:
    friend class Node;
    friend class Component;
    void firstSteps();
    void destroyDoomed();
    void replaceScene();
    std::vector<std::pair<Ref<Component>, uint64_t>> starting;  // with the frame of their creation
    std::vector<Ref<Component>> stepping, lateStepping;
    std::vector<Ref<Node>> doomed;
    std::vector<Ref<Component>> doomedParts;
    std::unique_ptr<Node> top;
    Node* sceneNode = nullptr;
    std::string nextScene;
    std::shared_ptr<Ending> sceneOpened;
};
World& world();

/// While one lives, touches reach nothing. In a routine it is given back even if the routine is stopped.
class InputLock {
public:
    InputLock() { ++world().inputLocks; }
    ~InputLock() { --world().inputLocks; }
    InputLock(const InputLock&) = delete;
};

/// A class-wide variable that starts afresh with every world, so that tests do not see each other.
template<class T> class ClassWide {
public:
    ClassWide(T initial = {}) : initial(initial), value(initial) {}
    T& operator*() {
        if (number != world().number) {
            number = world().number;
            value = initial;
        }
        return value;
    }
    T* operator->() { return &**this; }
    operator T&() { return **this; }
    T& operator=(T next) { return **this = std::move(next); }

private:
    T initial, value;
    uint64_t number = 0;
};
