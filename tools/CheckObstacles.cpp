#include "engine/base/Files.h"
#include "engine/base/ParseNumber.h"
#include "engine/stage/Content.h"
#include "engine/stage/DataReader.h"
#include "tools/bot/PetObstacles.h"

#include <exception>
#include <iostream>
#include <stdexcept>
#include <string>
#include <vector>

// Finds obstacles on pet boards that stand in nobody's way: the same games go on without them.

using namespace Vorsk;

namespace
{

constexpr std::string_view usage =
    "check-obstacles [LEVEL...]\n"
    "Plays these levels, or all that have a pet, once more without each of their obstacles, and tells how "
    "many of\n"
    "the games change.\n";

constexpr Bot::BotBatch batch{.GamesPerLevel = 200, .Threads = 4, .Pet = Bot::PetPlay::Aim};

std::filesystem::path FileOf(int number)
{
    return Engine::ContentFolder() / "levels" / (std::to_string(number) + ".json");
}

std::vector<int> ChooseLevels(const std::vector<std::string>& texts)
{
    std::vector<int> numbers;
    for (const std::string& text : texts)
        if (const auto number = Engine::ParseNumber<int>(text); number && exists(FileOf(*number)))
            numbers.push_back(*number);
        else
            throw std::invalid_argument("No such level: " + text);
    for (int number = 1; texts.empty() && exists(FileOf(number)); ++number)
        numbers.push_back(number);
    return numbers;
}

// Answers how many obstacles change too little.
int Check(int number, const Switcher::LevelTuning& tuning)
{
    Switcher::LevelData level = Switcher::ReadLevel(*Engine::ReadFile(FileOf(number)));
    if (!level.Config->ZandorMode)
        return 0;
    level.TutorialConfig->TutorialSteps.clear(); // the bot can't follow lessons
    int idle = 0;
    std::cout << number << ':';
    for (const Bot::ObstacleWeight& obstacle : WeighObstacles(level, tuning, batch))
    {
        const bool isIdle = obstacle.ChangedGames < Bot::FewestChangedGames;
        std::cout << (isIdle ? " !" : " ") << obstacle.Name << ' ' << obstacle.ChangedGames << ',';
        idle += isIdle;
    }
    std::cout << std::endl;
    return idle;
}

} // namespace

int main(int count, char** arguments)
{
    try
    {
        const std::vector<int> numbers = ChooseLevels({arguments + 1, arguments + count});
        Engine::Assets assets;
        const auto tuning = Engine::ReadRecordFile<Switcher::LevelTuning>(Engine::ContentFolder(),
                                                                          "tuning/rules.json", assets);
        int idle = 0;
        for (const int number : numbers)
            idle += Check(number, tuning);
        std::cout << idle << " obstacles stand in nobody's way\n";
        return idle == 0 ? 0 : 1;
    }
    catch (const std::invalid_argument& error)
    {
        std::cerr << error.what() << '\n' << usage;
    }
    catch (const std::exception& error)
    {
        std::cerr << error.what() << '\n';
    }
    return 2;
}
