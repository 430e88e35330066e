#pragma once
#include <optional>

/// One attempt at the pour game. Holding tips the bottle; while the stream runs, a marker moves along a line. Let go,
/// it coasts on a reserve, and where it comes to rest decides.
class PourRule {
public:
    static constexpr float LineLength = 600;
    static constexpr float greenFrom = 375, greenTo = 525;  ///< both ends are outside
    enum class Verdict { open, good, spilled };

    explicit PourRule(bool pressEmptiesReserve = true) : pressEmptiesReserve(pressEmptiesReserve) {}

    void press();
    void release();
    void step(float seconds);  ///< also after the verdict: the bottle rights itself and the stream dries up

    static Verdict verdictAt(float restingPlace);
    Verdict verdict() const { return outcome; }
    float marker() const { return place; }
    float restingPlace() const;  ///< of the marker, if the finger lifted now
    bool held() const { return EnablePress; }
    float tilt() const { return tilted; }   ///< of the bottle, 0 to 1
    float flow() const { return flowing; }  ///< how much of the stream shows, 0 to 1
    bool running() const { return stream == Stream::running; }

private:
    enum class Stream { off, starting, running, ending };
    void moveMarker(float seconds);
    void moveBottle(float seconds);
    void moveStream(float seconds);

    bool pressEmptiesReserve;
    bool EnablePress = false, tipping = false;
    std::optional<float> untilReturn;  ///< seconds for which the bottle stays tipped after the release
    float CollectPower = 0;            ///< the reserve, seconds
    float place = 0, tilted = 0, flowing = 0;
    Stream stream = Stream::off;
    Verdict outcome = Verdict::open;
};
