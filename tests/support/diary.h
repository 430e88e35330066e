#pragma once
#include "support/career.h"

/// What a player earned and spent, and when he met something for the first time.
class Diary : public Living {
public:
    /// Follows the whole career, from its first launch.
    explicit Diary(Career& career);

    struct News {
        double played;  ///< seconds of play until then
        DateTime day;
        std::string what;
    };
    std::vector<News> news;

    struct LevelReached {
        int level;
        double played, sales;  ///< seconds of play, and Gold from sold cars, until then
    };
    std::vector<LevelReached> levelsReached;
    LevelReached wayToNextLevel() const;  ///< as far as he has come

    double longestGap(double from, double until) const;  ///< seconds of play without news

    bool isLoud = false;  ///< prints news as they come, and the sums at each new level
    void printSums() const;
    void printDullDays() const;  ///< for a player who comes every day

private:
    void book(const Money::Entry& entry);
    void lookAround();
    void countRaces();
    void note(const std::string& what);

    Career& career;
    std::set<std::string> known;
    int level = 1;
    double sales = 0;
    std::map<std::string, double> cash, coins;  ///< by reason, at this level; cash in prices of the level's first car
    std::map<std::string, int> seconds;         ///< by scene or popup
    struct Races {
        int run, won;
    };
    std::map<int, Races> races;  ///< by level of the ladder; -1 are those for fun
    int racesRun = 0, winBalance = 0;
    int frames = 0;
};
